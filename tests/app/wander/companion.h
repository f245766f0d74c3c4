#pragma once

#include "sandbox/evenings/voice.h"

namespace Game {

/// A friend in the same house: takes up every challenge, gives one now and then, and gives up in his first
/// turn.
class Companion {
 public:
  /// Both follow each other from now on.
  Companion(sandbox::Sandbox& servers, int friend_id);

  void Challenge();
  /// Answers whatever he has been told.
  void Listen();
  bool IsGone() const { return voice_.is_closed; }

 private:
  sandbox::Voice voice_;
  const int friend_;
};

}  // namespace Game
