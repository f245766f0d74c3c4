/*
 * Carries the arena's traffic with the server: the controller's methods send requests and open
 * screens, and the Hear functions take in what comes back. Each FromServer constant ties a
 * response number to its function. These functions generally write to the models first and then
 * dispatch a message, so that listeners find the new values. Response 1444, the end of a battle,
 * is the longest path: it settles the battle, then hands out the awards, then updates scores and
 * seasons. Star rewards may take two rounds, 1446 to claim and 1447 to name the chosen item.
 */
#include "arena/new_arena_controller.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "arena/rank_controller.h"
#include "battle/core/battle_events.h"
#include "battle/core/fight_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "engine/core/log.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/battles/peak_model.h"
#include "model/battles/requests.h"
#include "model/cards/card_model.h"
#include "model/cards/team_lineup_model.h"
#include "model/offers/active_task_model.h"
#include "model/player/player_events.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "publisher/sdk_manager.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

NewArenaModel& Model() {
  return Singleton<NewArenaModel>::Ref();
}

// Decides in ShowRoadAward whether a lone award may simply fly to its counter.
bool IsCurrency(int itemId) {
  return itemId == Constant::CoinItemId || itemId == Constant::DiamondItemId ||
         itemId == Constant::AppearanceItemId;
}

}  // namespace

void NewArenaController::OnReq1442(const std::string& month, int battleType, ReplyAction callback) {
  Protocol::request1442 request;
  request.set_month(month);
  request.set_battletype(battleType);
  Ask(request, std::move(callback), Loading::Icon);
}

void NewArenaController::OnReq1443(MatchType matchType, PVP::BattleType battleType, ReplyAction callback) {
  SearchRival(matchType, battleType, std::move(callback));
}

void NewArenaController::OnReq1446(NewArenaModel::AreanRewardType module, int star, ReplyAction callback) {
  // Remembered before asking, because HearStarReward reads both to build the follow-up request
  // 1447.
  Model().starNumOfArenaReward = star;
  Model().saveArenaRewardType = module;
  Protocol::request1446 request;
  request.set_module(static_cast<int>(module));
  request.set_param(star);
  Ask(request, std::move(callback), Loading::Icon);
}

void NewArenaController::OnReq1447(NewArenaModel::AreanRewardType module, int star, int itemID,
                                   Constant::EnumAnimType animType, ReplyAction callback) {
  Protocol::request1447 request;
  request.set_module(static_cast<int>(module));
  request.set_param(star);
  request.set_sitemid(itemID);
  request.set_animtype(static_cast<int>(animType));
  AskOnce(request, std::move(callback));
}

void NewArenaController::OnReq1448(int type, ReplyAction callback) {
  Protocol::request1448 request;
  request.set_type(type);
  Ask(request, std::move(callback));
}

void NewArenaController::OnReq1449(int type, int battleType, int id, ReplyAction callback) {
  engine::LogUsual("OnReq1449 type:{}, battleType:{}, id:{}", type, battleType, id);
  Protocol::request1449 request;
  request.set_module(type);
  request.set_battletype(battleType);
  request.set_id(id);
  AskOnce(request, std::move(callback));
}

void NewArenaController::ShowPVPMatchLayer(PVP::BattleType battleType) {
  LayerManager::ShowLayer(LayerType::Ux_PVP_Match_Prefab,
                          Intent::ACTION_DONOT_STORE | Intent::ACTION_MASK_ALL | Intent::ACTION_ANIM_NONE |
                              Intent::ACTION_BG_NONE | Intent::ACTION_TOUCH_BLOCK,
                          Bundle().Put(PVP::ScreenStage::kBattleType, static_cast<int>(battleType)));
}

void NewArenaController::ShowNewArenaStarRewardLayer() {
  LayerManager::ShowLayer(LayerType::StarReward, LayerKind::Screen);
}

void NewArenaController::ShowNewArenaNormalRankLayer() {
  RankController::ShowRankLayer(0);
}

void NewArenaController::ShowNewArenaGameResuleLayer() {
  LayerManager::ShowLayer(LayerType::UI_Battle_Star_Prefab, LayerKind::Dialog);
}

void NewArenaController::OnChangeMainBackground(const std::string& path) {
  MessageCenter::DispatchMessage(ChangeLobbyMainLayerBg, path);
}

bool NewArenaController::CheckFightCount() {
  // No ranking data yet counts as no free battles.
  return Model().ranking && Model().ranking->freetimes() > 0;
}

namespace {

void UpdateRoleLevel() {
  const auto& road = Model().newArena;
  // Reports only a real change of star level. It belongs after ParseNewArena, as it compares the
  // two levels that the road then holds.
  if (!road || road->lastStarLv == road->starLv) return;
  SDKManager::GetInstance().EventRoleLevel(road->lastStarLv, road->starLv);
  SDKManager::AddSDKEvents("reportStarlevel", static_cast<float>(road->starLv));
  SDKManager::AddSDKEvents("reportStarUpGrade");
}

/// What he had before the battle. After a lost connection the login has already told the new score.
int ScoreBefore(const NewArenaModel::RankingPtr& held, const Protocol::response1444& push) {
  int score = held ? held->score() : 0;
  // If the held score already equals the new one, the stars won are taken off again: 120 held, 120
  // told and 20 won give 100. If 100 is still held, it is the old score as it stands.
  if (score == push.ranking().score())
    for (const Protocol::GrStar& side : push.result().star()) score -= side.tfstars();
  return score;
}

void ParseBattleInfo(const Protocol::response1444& push) {
  const std::vector<int> lables(push.lables().begin(), push.lables().end());
  // In each mode the old score is saved before the parse overwrites it; the other way round the
  // result would show no change.
  switch (static_cast<PVP::BattleType>(push.battletype())) {
    case PVP::BattleType::Ranking:
      // A season without a rank is taken as not sent, so neither score nor labels are touched.
      if (push.ranking().rank() <= 0) break;
      Model().SaveLastRankScore(ScoreBefore(Model().ranking, push));
      Model().ParseRanking(push.ranking());
      Model().SaveLables(lables);
      break;
    case PVP::BattleType::Peak: {
      PeakModel& peak = Singleton<PeakModel>::Ref();
      // A first run, or one without a ranking, has no earlier score, and lastScore stays as it
      // was.
      if (peak.NewPeak && peak.NewPeak->has_ranking()) peak.lastScore = peak.NewPeak->ranking().score();
      if (push.has_newpeak()) peak.SetNewPeak(push.newpeak());
      break;
    }
    case PVP::BattleType::Standard:
      if (push.standard().rank() <= 0) break;
      Model().SaveLastStandardScore(ScoreBefore(Model().standard, push));
      Model().ParseStandard(push.standard());
      Model().SaveLables(lables);
      break;
    default:
      break;
  }
  if (push.has_newarena()) Model().ParseNewArena(push.newarena());
  UpdateRoleLevel();
  // Sent last, when the season, the road and the level are all up to date.
  MessageCenter::DispatchMessage(kStarsWon);
}

void ShowRoadAward(const Awards& awards) {
  if (awards.empty()) return;
  // A single currency award just flies; several awards, or one of another kind, are presented on a
  // screen.
  if (awards.size() == 1 && IsCurrency(awards[0].realaward().bagitem().itemid())) {
    Award(awards).Keep().LetFly();
    return;
  }
  Award(awards).Present();
}

void ReportVictories(int total) {
  const std::vector<int> reported = LoadConfigMgr::GetGlobalInts("totalVictoryRound");
  // Only the totals listed in the configuration are reported, so most battles send nothing.
  if (total != 0 && std::ranges::find(reported, total) != reported.end())
    SDKManager::AddSDKEvents("reportVictoryTotal", static_cast<float>(total));
}

void HearArenaRecord(const Protocol::response1441& push) {
  // The parts are optional, and one that is missing leaves its model unchanged. The message goes
  // out in either case.
  if (push.has_newarena()) Model().ParseNewArena(push.newarena());
  if (push.has_rank()) Model().ParseRanking(push.rank());
  if (push.has_standard()) Model().ParseStandard(push.standard());
  if (push.has_newpeak()) Singleton<PeakModel>::Ref().SetNewPeak(push.newpeak());
  MessageCenter::DispatchMessage(kArenaTold);
  UpdateRoleLevel();
}
const FromServer kArenaRecord(1441, HearArenaRecord);

void HearArenaRanks(const Protocol::response1442& reply) {
  // The ranks must be in the model before the message tells listeners to show them.
  Model().ParseNewArenaRank(reply);
  MessageCenter::DispatchMessage(NewArenaController::ProtRsp1442);
}
const FromServer kArenaRanks(1442, HearArenaRanks);

void HearRivalSearch(const Protocol::response1443& reply) {
  engine::LogUsual("OnRsp1443 Itype:{}, BattleType:{}, HaveBattle:{}", reply.itype(), reply.battletype(),
                   reply.havebattle());
  // Nothing is stored here; whoever listens gets the three values with the message.
  MessageCenter::DispatchMessage(kMatching, reply.itype(), reply.battletype(), reply.havebattle());
}
const FromServer kRivalSearch(1443, HearRivalSearch);

void HearBattleEnd(const Protocol::response1444& received) {
  engine::LogUsual("OnRsp1444 : {}", received.battleresult());
  // After a lost connection it may come again. What it has brought came with the login.
  if (PVP::Stage::Screens().IsBattleScene() && Battle().battleResult.HasResult) return;
  // A copy, because the season may have to be moved to another field and the received message is
  // const.
  Protocol::response1444 push = received;
  const auto type = static_cast<PVP::BattleType>(push.battletype());
  // Once moved, the season can be handled by the Standard branch of ParseBattleInfo. If none came,
  // `standard` is cleared; its rank then reads 0 and that branch leaves the model alone.
  if (type == PVP::BattleType::Standard) {  // the season of the mode just played always comes in `ranking`
    if (push.has_ranking())
      *push.mutable_standard() = push.ranking();
    else
      push.clear_standard();
  }
  const bool won = push.battleresult() == 1;

  // The log, the status and the results are all in the battle model before FightController is told
  // that the battle is over.
  PvpSceneModel& battle = Battle();
  battle.ParseBattleShowLog(push.showlogs());
  battle.battleStatus = won ? PVP::BattleStatus::GameWin : PVP::BattleStatus::GameLose;
  battle.SetBattleResult(won, push.endtype() == 2, type);
  battle.SetBattleGameResult(push.result(), {push.difficultupstars().begin(), push.difficultupstars().end()});
  FightController::BattleResult(push.missed());
  engine::LogUsual("OnRsp1444:{}", push.result().ShortDebugString());
  // A battle marked as watched or on TV ends here: what follows changes the player's own cards,
  // awards and scores.
  if (battle.IsWatch || battle.IsTv) return;

  if (push.has_lineup()) {
    TeamLineupModel& lineups = Singleton<TeamLineupModel>::Ref();
    lineups.UpdateTeamLineup(lineups.ParseTeamLineup(push.lineup()));
  }
  Singleton<CardModel>::Ref().ParseCardInfo(push.cards());
  if (push.has_active()) Singleton<ActiveTaskModel>::Ref().ParseActive(push.active());
  Award(push.awards()).Take();
  // Takes the copy with the season already in its proper field, not the message as received.
  ParseBattleInfo(push);
  if (push.has_cheese()) Singleton<PlayerModel>::Ref().ParseCheese(push.cheese());
  Singleton<CardModel>::Ref().InitUnActiveCardItem();
  MessageCenter::DispatchMessage(PVP::RoleEvent::BattleEndEvent);
  Model().SetContinuousField(won, push.battletype());
  // All four parts must be there, since a missing one would count as 0 and give too small a total.
  // For example, 40, 30, 20 and 10 wins make 100.
  if (push.has_newarena() && push.has_standard() && push.has_newpeak() && push.has_ranking())
    ReportVictories(push.newarena().winbattlecount() + push.standard().winbattlecount() +
                    push.newpeak().accwins() + push.ranking().winbattlecount());
}
const FromServer kBattleEnd(1444, HearBattleEnd);

void HearStarReward(const Protocol::response1446& reply) {
  enum RewardType { kGiven = 1, kChooseCard, kChooseItem, kUnlocked };
  if (reply.has_newarena()) Model().ParseNewArena(reply.newarena());
  if (reply.has_rank()) Model().ParseRanking(reply.rank());

  // A new login may empty the model before he has chosen.
  const auto claim = [type = Model().saveArenaRewardType,
                      star = Model().starNumOfArenaReward](Constant::EnumAnimType anim) {
    // Type, star and animation are held by value in the returned function; only the item is still
    // open until he chooses.
    return [=](int itemId) { Singleton<NewArenaController>::Ref().OnReq1447(type, star, itemId, anim); };
  };
  // For the first-win reward only the models are updated; no award is shown from here.
  if (reply.module() != static_cast<int>(NewArenaModel::AreanRewardType::FirstWinReward)) {
    switch (reply.rewardtype()) {
      case kGiven:
        ShowRoadAward(reply.awards());
        MessageCenter::DispatchMessage(kStarRewardTaken);
        break;
      // For cards, the message that the reward is taken is left to the callback given to the
      // layer, while the choice itself leads to request 1447.
      case kChooseCard:
        AwardController::ShowSelectAwardLayer(
            0, reply.items(), [] { MessageCenter::DispatchMessage(kStarRewardTaken); },
            claim(Constant::EnumAnimType::Merge), "", true, true);
        break;
      // Choosing an item sends no message from here; kStarRewardChosen follows through the reply
      // to 1447.
      case kChooseItem:
        AwardController::ShowSelectItemLayer(reply.items(), claim(Constant::EnumAnimType::None));
        break;
      case kUnlocked:
        // The opened function is announced before the reward is declared taken.
        MessageCenter::DispatchMessage(kFunctionOpened, reply.unlock());
        MessageCenter::DispatchMessage(kStarRewardTaken);
        SDKManager::AddSDKEvents("reportUnlockTask", static_cast<float>(reply.unlock()));
        break;
      default:
        break;
    }
  }
  UpdateRoleLevel();
}
const FromServer kStarReward(1446, HearStarReward);

void HearChosenStarReward(const Protocol::response1447& reply) {
  // Must be read before ParseNewArena brings in the new road, where this reward may no longer be
  // the available one. Without a road or a due reward the ID is 0.
  const auto due = Model().newArena ? Model().newArena->GetAvailableStarReward() : nullptr;
  const int awardId = due ? due->cfg->commonAward : 0;
  if (reply.has_newarena()) Model().ParseNewArena(reply.newarena());
  if (reply.has_rank()) Model().ParseRanking(reply.rank());
  // The closing message is handed over as an action, so AwardController decides when it is sent.
  Singleton<AwardController>::Ref().ShowSegmentedAwards(
      awardId, reply.itemid(), reply.showawards(), reply.secondawards(), reply.awards(),
      [] { MessageCenter::DispatchMessage(kStarRewardChosen); });
  UpdateRoleLevel();
}
const FromServer kChosenStarReward(1447, HearChosenStarReward);

void HearSeasonReward(const Protocol::response1449& reply) {
  const auto type = static_cast<PVP::BattleType>(reply.battletype());
  // Both seasons arrive in the same field, so the battle type alone decides which model they
  // belong to.
  if (type == PVP::BattleType::Ranking && reply.has_ranking()) Model().ParseRanking(reply.ranking());
  if (type == PVP::BattleType::Standard && reply.has_ranking()) Model().ParseStandard(reply.ranking());
  if (type == PVP::BattleType::Peak && reply.has_newpeak())
    Singleton<PeakModel>::Ref().SetNewPeak(reply.newpeak());
  Award(reply.awards()).Present();
  MessageCenter::DispatchMessage(kSeasonRewardTaken);
}
const FromServer kSeasonReward(1449, HearSeasonReward);

void HearFreeBattles(const Protocol::response1450& push) {
  // Only the two counts change, and the rest of the ranking stays. CheckFightCount reads the first
  // of them. Without a ranking they are dropped, but the message still goes out.
  if (Model().ranking) {
    Model().ranking->set_freetimes(push.freetimes());
    Model().ranking->set_totaltimes(push.totaltimes());
  }
  MessageCenter::DispatchMessage(kFreeBattlesTold);
}
const FromServer kFreeBattles(1450, HearFreeBattles);

}  // namespace

}  // namespace Game
