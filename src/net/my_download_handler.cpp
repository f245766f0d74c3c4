/*
 * Appends a response body to a file on disk and counts the bytes in it, so that a later attempt
 * can go on where an earlier one stopped. The constructor opens the file and takes its size as the
 * starting count. The status has to be handled before the content length, because it may empty the
 * file and reset the count to which the length is added. Completion closes the file and may rename
 * it; a failed file operation goes through Fail, which drops the stream, and later data is then
 * refused.
 */
#include "net/my_download_handler.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "engine/core/log.h"

namespace Game {

MyDownloadHandler::MyDownloadHandler(std::filesystem::path path) : localFilePath_(std::move(path)) {
  std::error_code failure;
  std::filesystem::create_directories(localFilePath_.parent_path(), failure);
  // Append mode keeps the bytes of earlier attempts. A directory that could not be made shows up
  // here as a failed open.
  stream_.reset(std::fopen(localFilePath_.c_str(), "ab"));
  if (!stream_) {
    Fail(errno);
    return;
  }
  std::setvbuf(stream_.get(), nullptr, _IONBF, 0);  // every piece is on disk before the next one comes
  std::fseek(stream_.get(), 0, SEEK_END);
  received_ = std::ftell(stream_.get());
}

void MyDownloadHandler::ReceiveStatus(int status) {
  constexpr int kPartialContent = 206;
  if (status == kPartialContent || received_ == 0 || !stream_) return;
  // Asked for the rest, the server sends the whole file.
  if (ftruncate(fileno(stream_.get()), 0) != 0) return Fail(errno);
  // No seek is needed after the truncation: in append mode each write goes to the current end, now
  // 0.
  received_ = 0;
}

void MyDownloadHandler::ReceiveContentLength(uint64_t length) {
  // The length counts only what is still to come: with 300 bytes in the file and 700 announced,
  // the whole is 1000. The cap keeps the sum within int64_t.
  contentLength_ = static_cast<int64_t>(std::min<uint64_t>(length, INT64_MAX - received_)) + received_;
}

bool MyDownloadHandler::ReceiveData(std::span<const char> data) {
  if (data.empty()) {
    engine::LogInfo("ReceiveData - received a null/empty buffer");
    return false;
  }
  if (!stream_) return false;
  if (std::fwrite(data.data(), 1, data.size(), stream_.get()) != data.size()) {
    Fail(errno);
    return false;
  }
  received_ += static_cast<int64_t>(data.size());
  return true;
}

void MyDownloadHandler::CompleteContent() {
  if (!stream_) return;
  // The stream is released first because fclose ends its life even on failure; the deleter must
  // not close it again.
  if (std::fclose(stream_.release()) != 0) return Fail(errno);
  if (waits || localFilePath_.extension() != ".tmp") return;
  std::filesystem::path complete = localFilePath_;
  // Without an argument this removes the extension: "data.bin.tmp" becomes "data.bin".
  complete.replace_extension();
  std::error_code failure;
  std::filesystem::rename(localFilePath_, complete, failure);  // replaces an older one
  if (failure)
    engine::LogWarning("cannot rename {}: {}", localFilePath_.string(), failure.message());
  else
    localFilePath_ = complete;
}

float MyDownloadHandler::GetProgress() {
  // While the length is unknown contentLength_ is -1, so the received bytes count as the whole:
  // progress is 0 for an empty file and 1 otherwise. With 250 of 1000 bytes it is 0.25.
  const int64_t whole = std::max(contentLength_, received_);
  return whole < 1 ? 0 : static_cast<float>(static_cast<double>(received_) / static_cast<double>(whole));
}

void MyDownloadHandler::Dispose() {
  stream_.reset();
}

void MyDownloadHandler::Fail(int code) {
  isError = true;
  error = code == ENOSPC ? "Disk full" : std::strerror(code);
  stream_.reset();
}

}  // namespace Game
