#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Game {

/// What the lower floors ask of the battle that runs, without knowing it: `battle` answers. Without it there
/// is none.
class RunningBattle {
 public:
  /// What a trial lets the player choose from.
  struct Talents {
    int in_use = 0;
    std::function<std::string(int talent)> describe = {};  // for the hero as he stands there; may be none
  };

  virtual ~RunningBattle() = default;
  static RunningBattle& Get();
  /// `battle` does it once.
  static void AnsweredBy(RunningBattle& battle);

  /// While watching or replaying, the side that is watched.
  virtual bool IsMyTeam(std::string_view team) { return false; }
  virtual Talents TalentsOf(int hero) { return {}; }
  /// The player only looks on.
  virtual bool IsWatched() { return false; }
  /// From here on the player is himself again, not whom he has watched.
  virtual void StopWatching() {}
  virtual void Leave() {}
};

}  // namespace Game
