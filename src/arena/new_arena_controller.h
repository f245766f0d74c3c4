#pragma once

#include <vector>

#include "engine/core/event.h"
#include "foundation/constant.h"
#include "model/arena_events.h"
#include "model/new_arena_model.h"
#include "net/reply_action.h"
#include "protocol/battle_type.h"

namespace Protocol {
class CAwardMsg;
class response1441;
class response1442;
class response1443;
class response1444;
class response1446;
class response1447;
class response1448;
class response1449;
class response1450;
}  // namespace Protocol

namespace Game {

/// Matching, the results of rated battles, the star road and the seasons: `Singleton<NewArenaController>`.
class NewArenaController {
 public:
  using MatchType = NewArenaModel::MatchType;
  using DuelReward = NewArenaModel::DuelReward;
  template <class T>
  using Repeated = google::protobuf::RepeatedPtrField<T>;

  static constexpr int PID1441 = 1441, PID1442 = 1442, PID1443 = 1443, PID1444 = 1444, PID1445 = 1445,
                       PID1446 = 1446, PID1447 = 1447, PID1448 = 1448, PID1449 = 1449, PID1450 = 1450;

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

  NewArenaController();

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
  static bool CheckHaveDuelReward();
  static bool CheckHaveStandardReward();
  static bool CheckFightCount();

  /// What an award of the tables brings.
  static std::vector<NewArenaModel::DuelRewardItem> CreateDuelRewardItemList(int awardId);
  /// What the ranks of the running season earn, and what this record says of it.
  static void ParseDuelRewards(std::vector<DuelReward>& rewards, const Protocol::Ranking& record,
                               int battleType);
  static void RefreshDuelRewards(std::vector<DuelReward>& rewards, const Protocol::Ranking& record);
  static void RefreshRewardStatus(DuelReward& reward, const Protocol::Ranking& record);

 private:
  void OnRsp1441(const Protocol::response1441& push);
  void OnRsp1442(const Protocol::response1442& reply);
  void OnRsp1443(const Protocol::response1443& reply);
  void OnRsp1444(const Protocol::response1444& push);
  void OnRsp1446(const Protocol::response1446& reply);
  void OnRsp1447(const Protocol::response1447& reply);
  void OnRsq1448(const Protocol::response1448&) {}
  void OnRsq1449(const Protocol::response1449& reply);
  void OnRsq1450(const Protocol::response1450& push);

  void ParseBattleInfo(const Protocol::response1444& push);
  void UpdateRoleLevel();
  void ShowAward(const Repeated<Protocol::CAwardMsg>& awards);
  void IsAddEventTotalVictoryRound(int total);

  std::vector<int> TotalVictoryRounds;  // wins in all that are reported; read once from the settings
};

}  // namespace Game
