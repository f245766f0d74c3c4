#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/component.h"
#include "engine/services/web_request.h"
#include "net/download_model.h"

namespace Game {

class MyDownloadHandler;

/// A downloader as the update screen sees it. Every failure ends the run; StartDownload goes on from there.
class Download {
 public:
  using Callback = std::function<void(DownloadModel::Status, const std::string& text)>;
  virtual ~Download() = default;

  virtual void StopDownload() {}
  virtual void StartDownload(engine::Component* host, Callback callback) {}
  virtual void RemoveDownloadFailFiles() {}
  virtual void OnDownloadFinish() {}
  virtual float GetProcess() { return 0; }
  virtual int64_t GetCurrentLength() { return 0; }
  virtual int64_t GetLength() { return 0; }

  /// Nothing is on its way, and no progress to show.
  bool IsStop = true;
};

/// What both downloaders do alike: fetch one file at a time into "file.tmp", going on behind what an earlier
/// attempt has left there. Its routines end with it.
class FileDownload : public Download, public engine::Tracked {
 public:
  void StopDownload() override;
  int64_t GetCurrentLength() override;
  int64_t GetLength() override { return downloadFileSize_; }

 protected:
  /// How a request has ended: DownloadEnd when the file is complete, else Error or IOError.
  struct Outcome {
    DownloadModel::Status status = DownloadModel::Status::DownloadEnd;
    std::string text;  // for the player
    std::string log;   // for the user centre
    bool resumable = false;
  };

  void Begin(engine::Component* host, Callback callback, engine::Routine routine);
  /// `there` bytes of `size` are in the partial file; it starts anew when that is none or too many.
  engine::Routine Fetch(std::string address, std::string partial, int64_t there, int64_t size, float timeout);
  Outcome Judge() const;
  void Report(DownloadModel::Status status, const std::string& text = {});
  /// Lets go of the latest request.
  void Release();

  engine::WebRequest webRequest_;
  std::shared_ptr<MyDownloadHandler> downloadHandlerFile_;
  bool filesWait_ = false;        // keep their names "file.tmp" when they are complete
  int64_t downloadFileSize_ = 0;  // of everything that this run is to bring
  int64_t localFileLength_ = 0;   // of it, in files that are complete

 private:
  engine::RoutineHandle running_;
  Callback callback_;
};

}  // namespace Game
