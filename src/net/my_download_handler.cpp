#include "net/my_download_handler.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "engine/core/log.h"

namespace Game {

MyDownloadHandler::MyDownloadHandler(std::filesystem::path path) : _localFilePath(std::move(path)) {
  std::error_code failure;
  std::filesystem::create_directories(_localFilePath.parent_path(), failure);
  _stream.reset(std::fopen(_localFilePath.c_str(), "ab"));
  if (!_stream) {
    Fail(errno);
    return;
  }
  std::setvbuf(_stream.get(), nullptr, _IONBF, 0);  // every piece is on disk before the next one comes
  std::fseek(_stream.get(), 0, SEEK_END);
  _received = std::ftell(_stream.get());
}

void MyDownloadHandler::ReceiveStatus(int status) {
  constexpr int kPartialContent = 206;
  if (status == kPartialContent || _received == 0 || !_stream) return;
  // Asked for the rest, the server sends the whole file.
  if (ftruncate(fileno(_stream.get()), 0) != 0) return Fail(errno);
  _received = 0;
}

void MyDownloadHandler::ReceiveContentLength(uint64_t length) {
  _contentLength = static_cast<int64_t>(std::min<uint64_t>(length, INT64_MAX - _received)) + _received;
}

bool MyDownloadHandler::ReceiveData(std::span<const char> data) {
  if (data.empty()) {
    engine::LogInfo("ReceiveData - received a null/empty buffer");
    return false;
  }
  if (!_stream) return false;
  if (std::fwrite(data.data(), 1, data.size(), _stream.get()) != data.size()) {
    Fail(errno);
    return false;
  }
  _received += static_cast<int64_t>(data.size());
  return true;
}

void MyDownloadHandler::CompleteContent() {
  if (!_stream) return;
  if (std::fclose(_stream.release()) != 0) return Fail(errno);
  if (_localFilePath.extension() != ".tmp") return;
  std::filesystem::path complete = _localFilePath;
  complete.replace_extension();
  std::error_code failure;
  std::filesystem::rename(_localFilePath, complete, failure);  // replaces an older one
  if (failure)
    engine::LogWarning("cannot rename {}: {}", _localFilePath.string(), failure.message());
  else
    _localFilePath = complete;
}

float MyDownloadHandler::GetProgress() {
  const int64_t whole = std::max(_contentLength, _received);
  return whole < 1 ? 0 : static_cast<float>(static_cast<double>(_received) / static_cast<double>(whole));
}

void MyDownloadHandler::Dispose() {
  _stream.reset();
}

void MyDownloadHandler::Fail(int code) {
  isError = true;
  error = code == ENOSPC ? "Disk full" : std::strerror(code);
  _stream.reset();
}

}  // namespace Game
