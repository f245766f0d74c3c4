#pragma once

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/services/web_request.h"

namespace Game {

/// Writes a body into "file.tmp", behind what an earlier request has left there, and gives it its true name
/// once it is complete, unless it is to wait for others.
class MyDownloadHandler : public engine::DownloadHandler {
 public:
  explicit MyDownloadHandler(std::filesystem::path path);

  void ReceiveStatus(int status) override;
  void ReceiveContentLength(uint64_t length) override;
  bool ReceiveData(std::span<const char> data) override;
  void CompleteContent() override;
  float GetProgress() override;

  /// Closes the file; what it holds stays for the next attempt.
  void Dispose();
  /// Bytes in the file, those of earlier attempts included.
  int64_t GetLength() const { return received_; }

  bool waits = false;
  bool isError = false;  // of the file, not of the network
  std::string error;

 private:
  void Fail(int code);

  std::filesystem::path localFilePath_;
  struct Close {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };
  std::unique_ptr<std::FILE, Close> stream_;
  int64_t contentLength_ = -1;  // of the whole file
  int64_t received_ = 0;        // in the file
};

}  // namespace Game
