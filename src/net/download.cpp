/*
 * Keeps one routine and one request at a time for a downloader and tells its callback how things
 * stand. A routine started through Begin can await Fetch for a file and then ask Judge how it
 * ended; Judge reads the request and handler that Fetch has left, so it must come before Release.
 */
#include "net/download.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "net/my_download_handler.h"

namespace Game {

using Status = DownloadModel::Status;

void FileDownload::Begin(engine::Component* host, Callback callback, engine::Routine routine) {
  running_.Stop();
  callback_ = std::move(callback);
  IsStop = false;
  running_ = host->Run(std::move(routine));
}

void FileDownload::StopDownload() {
  // The routine goes first, so that the abort cannot wake it to go on.
  running_.Stop();
  Release();
}

void FileDownload::Release() {
  IsStop = true;
  if (!downloadHandlerFile_) return;
  webRequest_.Abort();
  downloadHandlerFile_->Dispose();
  downloadHandlerFile_ = nullptr;
  webRequest_ = {};
}

void FileDownload::Report(Status status, const std::string& text) {
  if (const Callback callback = callback_) callback(status, text);  // it may start anew
}

int64_t FileDownload::GetCurrentLength() {
  return downloadHandlerFile_ ? downloadHandlerFile_->GetLength() + localFileLength_ : 0;
}

engine::Routine FileDownload::Fetch(std::string address, std::string partial, int64_t there, int64_t size,
                                    float timeout) {
  engine::LogInfo("Download:{} ===> {}", address, partial);
  // With 400 of 1000 bytes there, the request asks for "bytes=400-". With 1000 of 1000, or a size
  // of 0, the partial file is removed and everything is fetched again.
  const bool goes_on = there > 0 && there < size;
  std::error_code ignored;
  if (!goes_on) std::filesystem::remove(partial, ignored);

  downloadHandlerFile_ = std::make_shared<MyDownloadHandler>(partial);
  downloadHandlerFile_->waits = filesWait_;
  webRequest_ = engine::WebRequest::Get(std::move(address));
  constexpr int64_t kRoom = 1 << 20;  // a little too much is a damaged file, more of it an attack on the disk
  webRequest_.SetTimeout(timeout).SetMost(size > 0 ? size + kRoom : 0).ToHandler(downloadHandlerFile_);
  if (goes_on) {
    engine::LogUsual("Range:{} , _localFileLength: {}", there, localFileLength_ + there);
    webRequest_.SetHeader("Range", "bytes=" + std::to_string(there) + "-");
  }
  const double began = engine::World::Get().Time.real_now;
  Report(Status::DownloadStart);
  webRequest_.Send(this);
  co_await webRequest_;
  const double now = engine::World::Get().Time.real_now;
  engine::LogInfo("end download...{}, {}", now - began, now);
  // Comes after a failure as well: only Judge tells whether the file is complete.
  Report(Status::DownloadEnd);
}

FileDownload::Outcome FileDownload::Judge() const {
  const engine::WebReply& reply = webRequest_.Reply();
  // Looked at first, so that trouble with the file counts as IOError even if the request has
  // failed too. Of the failures, only a network error is marked resumable.
  if (downloadHandlerFile_ && downloadHandlerFile_->isError)
    return {Status::IOError, downloadHandlerFile_->error, downloadHandlerFile_->error};
  if (reply.network_error) return {Status::Error, reply.error, reply.error, true};
  if (reply.http_error)
    return {Status::Error, "responseCode:" + std::to_string(reply.status), std::to_string(reply.status)};
  return {};
}

}  // namespace Game
