/*
 * Plays one battle from the search for an opponent to the reward, and cuts the connection on the
 * way. UntilBattle keeps the scene states moving while it waits, and IsQuiet tells when the replay
 * has caught up with the server. The main loop waits for a quiet turn of its own, has PlayOne make
 * one move, and ends the turn when no move is found. Experience in the account is the sign that
 * the battle is over.
 */
#include "battle/core/fight_controller.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/pvp_super_skill_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "tests/battle/no_pictures.h"
#include "tests/login/login_flow.h"

namespace Game {
namespace {

using PVP::SceneState;
using PVP::TeamType;

/// A whole battle over real sockets: the client without pictures plays what it may, the server's rival
/// answers.
class WholeBattle : public LoginFlow {
 protected:
  WholeBattle() {
    servers.battle_times.pace = 0;
    LogIn();
  }

  int Me() const { return Singleton<PlayerModel>::Ref().AccountInfo.userId; }
  void FindOpponent() {
    Protocol::request1443 request;
    request.set_itype(1);
    request.set_battletype(1);
    Singleton<PBNetMgr>::Ref().SendMessage(1443, request);
  }
  bool UntilBattle(const std::function<bool()>& there) {
    return Until(
        [&] {
          // The replay moves on through these updates, so a wait without them would not see the
          // battle change.
          states->Update();
          return there();
        },
        0.2f);
  }
  bool IsQuiet() const {
    return !Singleton<FightModel>::Ref().HasFrameMsg() && states->GetState() == SceneState::PostMsg;
  }
  void BeginOpening() {
    Singleton<PvpNCardController>::Ref().Start();
    states->SetState(SceneState::PostMsg, false);
    EXPECT_TRUE(Singleton<PvpInitCardController>::Ref().InitCards());
  }
  /// Something that the client thinks possible; false when it finds nothing.
  bool PlayOne() {
    for (const PVP::RolePtr& role : battle.GetMyTeam()->Roles) {
      if (!role->IsAlive() || !role->IsAngerFull() || !role->SuperSkillData ||
          role->GetStateTypeCount("LE25"))
        continue;
      const auto targets =
          controller.ShowSuerSkillTargetAction(role->SuperSkillData->SuperSkillCardType, role, true);
      if (targets.empty()) continue;
      role->SuperSkillData->ExecuteSuperSkill(targets.front());
      return true;
    }
    for (const PVP::CardPtr& card : cards.GetCards(TeamType::My)) {
      const PVP::RolePtr owner = battle.GetRole(card->OwnerCellId);
      const int cost = Singleton<PvpCardBuffController>::Ref().ResetCardPower(*card, TeamType::My);
      // The skill type decides which state bars the card: LE23 for type 1, LE24 for the others. A
      // card without a role as its owner is not barred.
      const char* forbidden = card->CfgSkillType == 1 ? "LE23" : "LE24";
      if (!battle.CheckPower(cost) || (owner && owner->GetStateTypeCount(forbidden))) continue;
      const PVP::CardType kind = controller.GetCardType(*card);
      const auto targets = controller.ShowHeroTargetAction(kind, card->Owner, true);
      // A card of kind SkillAll needs no target and is sent with empty ids; the others are passed
      // over when nobody can be hit.
      if (kind != PVP::CardType::SkillAll && targets.empty()) continue;
      // The card and its cost are booked before the server answers, so the next call cannot spend
      // them a second time.
      cards.TryRemoveCard(card);
      battle.UseClientPower(cost);
      controller.ReqUseCardEvent(card->Id, battle.GetMyTeam()->TeamId, card->OwnerCellId,
                                 targets.empty() ? "" : targets.front()->TeamId,
                                 targets.empty() ? "" : targets.front()->CellId);
      return true;
    }
    return false;
  }
  /// What the last battle has left in the account.
  int Applause() {
    // The accounts belong to the servers, so they are read inside their loop.
    return servers.loop.Do([&] { return servers.accounts.Find(Me())->player->active().allexp(); });
  }

  PvpSceneModel& battle = Battle();
  PvpCardModel& cards = Cards();
  PvpSceneController& controller = Singleton<PvpSceneController>::Ref();
  NoPictures stage;
  PVP::SceneStates* states = stage.states;
};

TEST_F(WholeBattle, IsPlayedAgainstTheRivalInSpiteOfALostConnection) {
  ASSERT_TRUE(UntilTold("in "));
  const int begun = battle.ClientBattleUID;
  FindOpponent();
  ASSERT_TRUE(UntilBattle([&] { return battle.IsBattleExist; }));
  EXPECT_EQ(battle.GetMyTeam()->Roles.size(), 4u);
  EXPECT_EQ(battle.GetOtherTeam()->Roles.size(), 3u);  // a first rival
  EXPECT_GE(cards.InitCards[TeamType::My].size(), 3u);
  BeginOpening();
  controller.ReqDiscardEvent({cards.InitCards[TeamType::My][0].uid()});

  int plays = 0;
  int turns = 0;
  while (turns < 60) {
    // The battle can also end during the rival's turn. Without the look at the account this would
    // then wait for a turn that does not come.
    ASSERT_TRUE(UntilBattle(
        [&] { return (battle.halfRoundNum >= 0 && battle.CheckTurnMe() && IsQuiet()) || Applause(); }));
    if (Applause()) break;
    if (PlayOne()) {
      ++plays;
    } else if (++turns == 3) {
      // The third time no move is left, the turn is not ended but the connection is cut, and the
      // same turn goes on after the return.
      servers.game.CloseAll();
      ASSERT_TRUE(UntilLater([&] { return told.find("back ") != told.npos; }));
    } else {
      controller.ReqEndRoundEvent();
      // Set at once, or the loop could take the turn for its own until the server names the next
      // team.
      battle.SetTurnMe(false);
    }
    int frames = 0;
    ASSERT_TRUE(UntilBattle([&] { return ++frames > 3; }));  // each waits until the server has answered
  }
  EXPECT_GT(Applause(), 0) << "somebody has won";
  EXPECT_GT(plays, 5);
  // One for the battle as it was found, one for the reconnect.
  EXPECT_EQ(battle.ClientBattleUID - begun, 2) << "it was built anew on the way back";
}

}  // namespace
}  // namespace Game
