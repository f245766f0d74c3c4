#pragma once

namespace Game {

/// The lists of the best: `Singleton<RankController>`.
class RankController {
 public:
  /// Opens on the list of a mode: 0 standard, 1 the arena, 2 ranked.
  static void ShowRankLayer(int currentSelectLobby);
};

}  // namespace Game
