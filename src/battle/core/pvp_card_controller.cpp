/*
 * Guards the player's hand: it passes a play on to the server, tells from the lock bits whether
 * cards may be touched, and lights up the hero whose card is being dragged. PlayCard only sends
 * the request and changes nothing in the model itself. Locks are set and freed by the callers, and
 * the hook at the end of a battle stops the sound and frees them all.
 */
#include "battle/core/pvp_card_controller.h"

#include "battle/core/battle_card.h"
#include "battle/core/battle_events.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "foundation/battle_end.h"
#include "foundation/fmod_component.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"

namespace Game {

namespace {

const AtBattleEnd kLetGo("PvpCardController", [] {
  Hand().StopDragCardAudio();
  Hand().UnLockAll();
});

}  // namespace

bool PvpCardController::CheckLockCardTouch() const {
  // Bits 16 and 32: locks_ of 48 gives 0, so looking is allowed, while 48 + 2 leaves 2 and forbids
  // it.
  constexpr auto kMayLook = static_cast<uint8_t>(HandLock::Hidden) | static_cast<uint8_t>(HandLock::Turn);
  return locks_ & ~kMayLook;
}

bool PvpCardController::CheckGameFinish() const {
  return Battle().battleStatus != PVP::BattleStatus::None && !Battle().IsTv;
}

void PvpCardController::PlayCard(const PVP::CardPtr& card, const PVP::RolePtr& touchRole) {
  if (!card || !PVP::Stage::Scene().IsLive()) return;
  // A card without an owner, or a play without a target, sends empty strings in place of team and
  // cell.
  const PVP::RolePtr owner = card->Owner ? Battle().GetRole(card->OwnerCellId) : nullptr;
  const auto team = [](const PVP::RolePtr& role) { return role ? role->TeamId : std::string(); };
  const auto cell = [](const PVP::RolePtr& role) { return role ? role->CellId : std::string(); };
  Singleton<PvpSceneController>::Ref().ReqUseCardEvent(card->Id, team(owner), cell(owner), team(touchRole),
                                                       cell(touchRole));
}

void PvpCardController::ShowHeroReadyAction(int roleId, int teamIndex) {
  if (roleId == 0 || !PVP::Stage::Scene().IsLive()) return;
  const PVP::RolePtr role = Battle().GetRole(roleId, teamIndex);
  if (!role) return;
  if (role->Pos < 0 || role->Pos >= PVP::kHeroPlaces) {
    engine::LogWarning("hero roleid = {0}, position is {1}, out of range!", roleId, role->Pos);
    return;
  }
  if (!role->IsAlive()) return;
  // First, so that the hero lit before goes dark and his sound is stopped before making_ready_ is
  // overwritten.
  HideAllHeroReadyAction();
  PVP::Stage::Heroes().ShowReadyFx2(role, true);
  making_ready_ = FmodComponent::PlayAudioByKey("UiCardDrag");
}

void PvpCardController::HideAllHeroReadyAction() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team || !PVP::Stage::Scene().IsLive()) return;
  for (const PVP::RolePtr& role : team->Roles) {
    PVP::Stage::Heroes().ShowReadyFx1(role, false);
    PVP::Stage::Heroes().ShowReadyFx2(role, false);
  }
  StopDragCardAudio();
}

void PvpCardController::StopDragCardAudio() {
  // -1 means that no sound is held; 0 counts as one.
  if (making_ready_ >= 0) FmodComponent::StopAudio(making_ready_, FmodManager::StopMode::Immediate);
  making_ready_ = -1;
}

void PvpCardController::CheckCardPower() {
  if (Battle().CheckTurnMe()) MessageCenter::DispatchMessage(PVP::CardEvent::CardPowerFull);
}
void PvpCardController::HideCardPower() {
  MessageCenter::DispatchMessage(PVP::CardEvent::CardPowerHide);
}

}  // namespace Game
