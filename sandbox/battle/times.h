#pragma once

namespace sandbox::battle {

/// How long things take in a battle, in seconds.
struct Times {
  float pace = 1;  // of all pauses that only let people watch; tests set it to 0
  int opening = 25, turn = 60, choice = 15;
  int film = 0;  // may run before anybody sees the opening hands
};

}  // namespace sandbox::battle
