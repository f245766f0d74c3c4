/*
 * Replaces whatever battle is held with the one in the server's record. DoBattleReconnect clears
 * the old fight, fills the models, sets the turn unless the opening choice is still open, and then
 * has RefreshBattle put heroes, states and cards on the stage, at once or when the scene has
 * started. The models must be complete before RefreshBattle runs, because it takes nothing from
 * the response and reads only them.
 */
#include "battle/core/battle_reconnect_controller.h"

#include "battle/core/battle_events.h"
#include "battle/core/fight_controller.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "proto/proto_Response/BattleResponse.pb.h"

namespace Game {

using PVP::Stage;
using PVP::TeamType;

static const AtStart<BattleReconnectController> kStartBattleReconnectController("BattleReconnectController");

bool BattleReconnectController::IsBattleScene() {
  return Stage::Screens().IsBattleScene();
}

void BattleReconnectController::DoBattleReconnect(const Protocol::response1111& response) {
  // Has to come before Init: it empties the battle model that Init fills.
  ClearFight();
  Battle().Init(response);
  // While the opening cards are still being chosen no turn is running, so there is neither a
  // deadline nor a turn to restore.
  if (!Singleton<PvpInitCardController>::Ref().CheckInitSelectCard()) {
    InitRoundTime(response);
    InitTurnRound(response);
  }
  if (IsBattleScene())
    RefreshBattle();
  else
    Singleton<PvpSceneController>::Ref().StartBattle([this] { RefreshBattle(); });
}

void BattleReconnectController::ClearFight() {
  Stage::Scene().ShowPlainBackground();
  Singleton<PvpSceneController>::Ref().ClearAllTargetAction();
  Singleton<PvpNCardController>::Ref().ClearCardArea();
  Singleton<PvpHistoryCardController>::Ref().ClearHistoryCardArea();
  Battle().ClearAllBattle();
  Singleton<FightController>::Ref().ExitFight();
  Singleton<PvpInitCardController>::Ref().ClearInitCard();
  // What the old battle was waiting for will not come any more.
  Stage::Scene().Clear();
}

void BattleReconnectController::InitRoundTime(const Protocol::response1111& response) {
  // The model gets the deadline first, so that listeners of RoundTimer find it there already.
  Battle().SetRoundTimeOut(response.teamid(), response.roundendtime());
  MessageCenter::DispatchMessage(PVP::RoleEvent::RoundTimer, response.teamid(), response.roundendtime());
}

void BattleReconnectController::InitTurnRound(const Protocol::response1111& response) {
  PvpSceneModel& battle = Battle();
  const bool isTurnMe = battle.IsMyTeam(response.teamid());
  // Servers that don't say who has begun count as if it was the player.
  const std::string& first = response.firstteamid();
  const bool isFirst = first.empty() ? isTurnMe : first == response.teamid();
  battle.RoundNum = response.roundidx();
  // Counts turns of either side: in round 3 the side that began has 6, the other 7. If the server
  // names no beginner, the player's turn gives 6 and the rival's 7.
  battle.halfRoundNum = 2 * response.roundidx() + (isFirst ? 0 : 1);
  battle.SetCurrentTeamID(response.teamid());
  // Locks left from the old battle go first; then only the one for the rival's turn is set, if it
  // is his.
  Hand().UnLockAll();
  if (!isTurnMe) Hand().Lock(HandLock::Turn);
}

void BattleReconnectController::RefreshBattle() {
  // First: cards that are dealt below return to the state that they have found.
  if (Stage::Scene().GetState() == PVP::SceneState::None)
    Stage::Scene().SetState(PVP::SceneState::PostMsg, false);
  Singleton<PvpSceneController>::Ref().CancelSuperSkill();
  Singleton<PvpNCardController>::Ref().Start();
  // Whatever of it cannot be shown, the player gets his hand and his turn.
  engine::Guard(RebuiltEvent.name, [] { MessageCenter::DispatchMessage(RebuiltEvent); });
  // Heroes come before their states, since CreateStateEffect4Role gives up on a hero without a
  // heroPos.
  InitRoles();
  InitRoleBuffs();
  InitCard(TeamType::Other);
  engine::Guard("played cards", [] { Singleton<PvpHistoryCardController>::Ref().ShowHistoryCards(); });
  if (Singleton<PvpInitCardController>::Ref().CheckInitSelectCard()) {
    // The player's own hand isn't laid out here in this case; the event has the opening hands
    // dealt instead.
    MessageCenter::DispatchMessage(PVP::RoleEvent::ReConnectInitCard);
  } else {
    InitCard(TeamType::My);
    MessageCenter::DispatchMessage(PVP::RoleEvent::ReConnectInitTurn);
    Singleton<PvpNCardController>::Ref().DoEnableSkillAction();
  }
}

void BattleReconnectController::InitRoles() {
  for (const PVP::RolePtr& role : Battle().GetAllRoles()) {
    // Places run from 0 to kHeroPlaces - 1. A hero with another place is logged and left out, and
    // the rest are still loaded.
    if (role->Pos >= 0 && role->Pos < PVP::kHeroPlaces)
      engine::Guard(role->Name, [&] { Stage::Heroes().ReLoadRole(role); });
    else
      engine::LogWarning("role id: {0}, teamId {1}, has wrong position:{2}", role->Id, role->TeamId,
                         role->Pos);
  }
}

void BattleReconnectController::InitRoleBuffs() {
  for (const PVP::RolePtr& role : Battle().GetAllRoles()) {
    for (const PVP::StatePtr& buff : role->Buffs) {
      PvpBuffController::CreateStateEffect4Role(buff);
      PvpBuffController::CreateStateEffect4CardOfRole(buff);
    }
  }
}

void BattleReconnectController::InitCard(TeamType side) {
  PvpNCardController& controller = Singleton<PvpNCardController>::Ref();
  // A list of its own, so that making views cannot disturb the loop.
  const PVP::Cards hand = Cards().GetCards(side);
  for (const PVP::CardPtr& card : hand) controller.CreateCardView(card, side);
  // One call for the last card is enough, because its callback puts the whole side in order. An
  // empty hand has no last card.
  if (!hand.empty())
    Stage::Cards().PlayNoMoveAddCardAnimNoEffect(
        hand.back(), side, [side] { Singleton<PvpNCardController>::Ref().ReOrderCardSibling(side); });
}

}  // namespace Game
