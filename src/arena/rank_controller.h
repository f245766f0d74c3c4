#pragma once

#include <memory>
#include <string>

#include "engine/core/event.h"

namespace Protocol {
class response3000;
}

namespace Game {

struct BaseCard;

/// The lists of the best: `Singleton<RankController>`.
class RankController {
 public:
  /// Any list has come; whoever shows one redraws.
  static constexpr engine::Event<std::shared_ptr<const Protocol::response3000>> EventRefreshRank{
      "RankController.EventRefreshRank"};

  /// `rankType`: a Protocol::EnumRankType. `month`: one of the last reply's; empty: the running season.
  void OnReq3000(int rankType, int rankId, const std::string& month);

  static int GetRankType(const BaseCard& card);
  static int GetRankType(int lobbyType);  // a MainUIModel::PVPType

  /// Opens on the list of a mode: 0 standard, 1 the arena, 2 ranked.
  static void ShowRankLayer(int currentSelectLobby);
};

}  // namespace Game
