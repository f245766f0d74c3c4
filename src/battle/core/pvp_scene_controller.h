#pragma once

namespace Game {

/// The way into a battle and out of it: `Singleton<PvpSceneController>`.
class PvpSceneController {
 public:
  /// Leaves a battle, and every listener of the message bus with it: screens register theirs when they are
  /// next shown.
  void ExitFight();
};

}  // namespace Game
