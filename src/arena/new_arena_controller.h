/*
 * Declares the requests, events and screen openers for matching, star rewards and seasons. The
 * request methods belong to the instance that the singleton holds, and each takes an optional
 * callback as its last argument. The screen openers and the checks for red points are static, so a
 * screen can call them without that instance. Two of those checks read NewArenaModel on the spot,
 * so they answer by what the model holds at that moment.
 */
#pragma once

#include <vector>

#include "engine/core/event.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "model/battles/arena_events.h"
#include "model/battles/new_arena_model.h"
#include "net/reply_action.h"
#include "protocol/battle_type.h"

namespace Protocol {
class Ranking;
}

namespace Game {

/// Matching, the results of rated battles, the star road and the seasons: `Singleton<NewArenaController>`.
class NewArenaController {
 public:
  using MatchType = NewArenaModel::MatchType;

  static constexpr int PID1441 = 1441, PID1442 = 1442, PID1443 = 1443, PID1444 = 1444, PID1445 = 1445,
                       PID1446 = 1446, PID1447 = 1447, PID1448 = 1448, PID1449 = 1449, PID1450 = 1450;

  // Most events here only take over a constant defined outside the class, so code that includes
  // just the event constants can work with the same ones. Rsp1442 and the background change are
  // defined here in full.
  static constexpr auto ProtRsp1441 = kArenaTold;
  static constexpr engine::Event<> ProtRsp1442{"Rsp1442"};
  static constexpr auto ProtRsp1446 = kStarRewardTaken;
  static constexpr auto ProtRsp1447 = kStarRewardChosen;
  static constexpr auto ProtRsp1449 = kSeasonRewardTaken;
  static constexpr auto ProtRsp1450 = kFreeBattlesTold;
  /// Its path.
  static constexpr engine::Event<std::string> ChangeLobbyMainLayerBg{
      "NewArenaController.ChangeLobbyMainLayerBg"};
  static constexpr auto StarRewardRedPointEvent = kStarsWon;

  void OnReq1442(const std::string& month, int battleType, ReplyAction callback = {});
  /// Looks for a rival, or stops looking.
  void OnReq1443(MatchType matchType, PVP::BattleType battleType, ReplyAction callback = {});
  void OnReq1446(NewArenaModel::AreanRewardType module, int star, ReplyAction callback = {});
  void OnReq1447(NewArenaModel::AreanRewardType module, int star, int itemID, Constant::EnumAnimType animType,
                 ReplyAction callback = {});
  void OnReq1448(int type, ReplyAction callback = {});
  void OnReq1449(int type, int battleType, int id, ReplyAction callback = {});

  static void ShowPVPMatchLayer(PVP::BattleType battleType);
  static void ShowNewArenaStarRewardLayer();
  static void ShowNewArenaNormalRankLayer();
  static void ShowNewArenaGameResuleLayer();
  static void OnChangeMainBackground(const std::string& path);

  // For the lobby's red points.
  static bool CheckHaveDuelReward() { return Singleton<NewArenaModel>::Ref().HasReward(); }
  // Nothing is stored here: a red point has to ask again after the model has changed.
  static bool CheckHaveStandardReward() { return Singleton<NewArenaModel>::Ref().HasStandardReward(); }
  static bool CheckFightCount();
};

}  // namespace Game
