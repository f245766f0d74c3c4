#pragma once

#include <memory>

#include "sandbox/evenings/headless_client.h"

namespace Game {

/// A friend in the same house: takes up every challenge, gives one now and then, and lets the other one play.
/// When his line has broken he comes back, and gives up.
class Companion {
 public:
  /// Both follow each other from now on.
  Companion(sandbox::Sandbox& servers, int friend_id);

  void Challenge();
  /// Answers whatever he has been told.
  void Listen();

 private:
  static constexpr const char* kName = "Bram";

  sandbox::Sandbox& servers_;
  std::unique_ptr<sandbox::HeadlessClient> client_;
  const int friend_;
};

}  // namespace Game
