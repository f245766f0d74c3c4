#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "net/download_model.h"

namespace engine {
class Component;
}

namespace Game {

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

}  // namespace Game
