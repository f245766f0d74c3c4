/*
 * Decides when a hero's super skill can be cast, keeps the button and the anger bar in step with
 * that, and opens the choice of targets on a tap. Init ties a tap to a hero and a bar; after that,
 * turns and the events for anger, status and states lead to the same few checks. The answer is
 * kept in can_cast_ and, for the player's own heroes, in the role's CanActionSuperskill.
 */
#include "battle/control/super_skill_tap.h"

#include <algorithm>
#include <vector>

#include "battle/core/battle_state.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/role.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(SuperSkillTap)

using PVP::RolePtr;
using PVP::StateType;

namespace {

std::vector<SuperSkillTap*> g_taps;  // of all bars

}  // namespace

void SuperSkillTap::Init(const RolePtr& role, AngerBar* heroBarMp) {
  // Init may run again on the same bar, and a second entry would refresh it twice each turn.
  if (std::ranges::find(g_taps, this) == g_taps.end()) g_taps.push_back(this);
  role_ = role;
  bar_ = heroBarMp;
  ShowButton(false);
  CheckRoleAnger();
}

void SuperSkillTap::OnDestroy() {
  std::erase(g_taps, this);
}

bool SuperSkillTap::IsMine() const {
  return role_ && Battle().IsMyTeam(role_->TeamId);
}
bool SuperSkillTap::IsFull() const {
  return role_ && role_->IsAngerFull();
}

bool SuperSkillTap::CheckButtonAll() const {
  return role_ && role_->IsAlive() && IsFull() && role_->GetStateTypeCount(StateType::NoSuperSkill) == 0;
}

// More than a question: it also writes the answer into the role. Heroes of the other side are left
// untouched and give false.
bool SuperSkillTap::CheckButton() {
  if (!IsMine()) return false;
  return role_->CanActionSuperskill = CheckButtonAll();
}

void SuperSkillTap::ShowButton(bool show) {
  BtnSuperSkill->Object().SetActive(show);
}
void SuperSkillTap::EnableSuperSkillButton(bool enable) {
  BtnSuperSkill->SetEnabled(enable);
}

void SuperSkillTap::ShowAnger() {
  if (!bar_ || !role_) return;
  // Three looks: not full, ready to be tapped, and full but not to be cast now, as in the other
  // side's turn or under NoSuperSkill.
  if (!IsFull())
    bar_->MpTextNotFull();
  else if (IsMine() && Battle().CheckTurnMe() && CheckButton())
    bar_->MpTextTouch();
  else
    bar_->MpTextMax();
}

void SuperSkillTap::CheckRoleAnger() {
  ShowAnger();
  // Outside the player's turn the button and can_cast_ stay as they are; RefreshTurn hides the
  // button when the turn changes.
  if (!Battle().CheckTurnMe() || !IsMine()) return;
  ShowButton(IsFull() && role_->IsAlive());
  can_cast_ = CheckButton();
}

void SuperSkillTap::RefreshTurn() {
  ShowAnger();
  if (!Battle().CheckTurnMe()) return ShowButton(false);
  if (!IsFull() || !role_->IsAlive()) return;
  ShowButton(true);
  can_cast_ = CheckButton();
}

void SuperSkillTap::RefreshTurnOfAll() {
  // Walks a copy, so that a change to g_taps during a refresh does not upset the loop.
  for (SuperSkillTap* tap : std::vector(g_taps))
    if (tap->IsMine()) tap->RefreshTurn();
}

void SuperSkillTap::MaskTapButton(bool isDie) {
  if (!isDie) return CheckRoleAnger();
  ShowButton(false);
  if (role_) role_->CanActionSuperskill = false;
}

void SuperSkillTap::OnUpdateAnger(const RolePtr& role) {
  // The events reach every tap, so each one picks out its own hero by CellId.
  if (!role || !role_ || role->CellId != role_->CellId) return;
  CheckRoleAnger();
  // The voice is for anger that has risen, and only in the turn of the hero's own side, be it mine
  // or theirs.
  if (role->ChangeAnger >= 1 && IsMine() == Battle().CheckTurnMe() && CheckButtonAll())
    Singleton<HeroVoiceTipsController>::Ref().DoSuperSkillReadyVoice(role->CellId);
}

void SuperSkillTap::OnUpdateRoleStatus(const RolePtr& role) {
  if (!role || !role_ || role->CellId != role_->CellId) return;
  can_cast_ = CheckButton();
  ShowAnger();
}

void SuperSkillTap::OnUpdateBuff(const PVP::StateEventInfo*, const PVP::StatePtr& state) {
  if (!state || !role_ || state->Owner != role_->CellId) return;
  can_cast_ = CheckButton();
  ShowAnger();
}

// ---------------------------------------------------------------- the tap

void SuperSkillTap::OnClickSuperSkill() {
  const PvpCardModel& cards = Cards();
  if (Battle().IsSpectator() || Hand().CheckGameFinish() || Battle().IsRoundTimeOut ||
      cards.GetCurChooseCard() || cards.UseDirectivityCard || !IsMine())
    return;
  if (const IntentPtr top = LayerManager::GetCurLayerIntent();
      top && top->LayerType.Name() == LayerType::ChooseCardDialogLayer.Name())
    return;
  // Has to come before can_cast_, which this state makes false: the tap would then end silently,
  // without the lock and the message.
  if (role_->GetStateTypeCount(StateType::NoSuperSkill) > 0) {
    ForbidAnim->Object().SetActive(true);
    ForbidAnim->SetTrigger("run");
    return Refuse("ui_battle_12", true);
  }
  if (!can_cast_) return;
  // can_cast_ dates from the last refresh, so turn, life and anger are asked again here.
  if (!Battle().CheckTurnMe()) return Refuse("ui_battle_10", false);
  if (!role_->IsAlive()) return;
  if (!IsFull()) return Refuse("ui_battle_11", true);
  AudioMgr::PlayEffect("UiFinalAttack");
  MessageCenter::DispatchMessage(PVP::RoleEvent::ClickSuperSkillEvent);
  ShowSelectTarget(role_);
}

void SuperSkillTap::Refuse(const char* text, bool sound) {
  if (sound) AudioMgr::PlayEffect("UiCardError");
  if (auto* tip = dynamic_cast<GameManaTips*>(ToastManage::Play(ToastManage::GameManaTips)))
    tip->text->SetText(LanguageMgr::LanguageUI(text));
}

void SuperSkillTap::ShowSelectTarget(const RolePtr& role) {
  if (!role || !role->SuperSkillData) return;
  PvpSceneController& net = Singleton<PvpSceneController>::Ref();
  PvpSuperSkillModel::SetSelectSkill(role->SuperSkillData);
  auto roles = net.ShowSuerSkillTargetAction(role->SuperSkillData->SuperSkillCardType, role, true);
  // The targets are stored before the caster joins the list. With targets A and B and caster C, A
  // and B may be chosen, while all three are handed on as the selected roles.
  PvpSuperSkillModel::SetSelectTargets(roles);
  if (std::ranges::find(roles, role) == roles.end()) roles.push_back(role);
  PvpSuperSkillModel::SetSelectRoles(std::move(roles));
  PvpSuperSkillModel::SetRoleLayer();
  net.ReadySuperSkill(role->CellId);
  // Shown last, because the dialog reads the stored targets as it opens.
  PVP::Stage::Screens().Show(PVP::Screen::SuperSkill, {{"role", engine::Value(role)}});
}

}  // namespace Game
