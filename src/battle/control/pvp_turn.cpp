// The turn half of PvpControlUILayer: who may act, from when, and until when.

#include "battle/control/pvp_control_ui_layer.h"
#include "battle/control/super_skill_tap.h"
#include "battle/core/fight_controller.h"
#include "battle/core/once.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_card_sort_controller.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "battle/perform/hero_chat_tips_controller.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "battle/view/camera_controller.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "engine/motion/animator.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/teacher.h"
#include "model/player/tutorial_model.h"
#include "ui/dialogs/toast.h"
#include "ui/parts/animator_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

constexpr const char* kTheirTurnEffect = "UI_Battle_TurnTheirsEffect";
// The count must exceed this, so from 0 the sixth tick reports the player as idle.
constexpr int kIdleLimit = 5;  // seconds

/// The sign on the button turns over once, whoever says so first.
void TurnSign(engine::Animator& sign, const char* side) {
  // A state already under way is left alone. OnClickTurn turns the sign to the rival, and
  // PlayTurnAction asking for the same side later does not restart it.
  if (sign.StateName() != side || sign.NormalizedTime() == 0) sign.Play(side);
}

}  // namespace

// --- a turn begins

void PvpControlUILayer::OnRspTurn() {
  // The opening words belong to the first half round, and are not spoken again after a reconnect.
  if (!Battle().IsReconnect && Battle().halfRoundNum == 0) PlayHeroChat();
  PlayTurnAction();
  DoFxCountDownEffect(false);
}

/// Nobody may act before the turn is told.
void PvpControlUILayer::OnRebuilt() {
  // Stays false until PlayTurnAnimation starts my turn or OnTurnGoesOn gives it back.
  IsUIInControl = false;
  FinishHeroChat();  // who was speaking has gone with the old battle
  EnableTurnButton(false);
  DoFxCountDownEffect(false);
  Refresh();
  OnWatchersChanged();
  for (const auto& glow : {Fx_ManaFlowEffect, Fx_BlueBackLightEffect, Fx_RedBackLightEffect})
    glow->SetActive(false);
}

void PvpControlUILayer::OnReConnectInitTurn() {
  LayerManager::CloseDownTo(LayerType::AlertDialogLayer);
  OnRspTurn();
}

void PvpControlUILayer::PlayTurnAction() {
  // While the scene is not live, nothing changes here, neither the locks nor the control flag.
  if (!PVP::Stage::Scene().IsLive()) return;
  const bool mine = Battle().CheckTurnMe();
  if (auto* camera = engine::World::Get().FindComponent<CameraController>())
    camera->MoveTo(camera->Radius, {0, mine ? 5 : -5, 0}, 0.75f);
  Singleton<HeroVoiceTipsController>::Ref().ResetTime();
  PlayTurnAnimation(mine);
  Refresh();
  SuperSkillTap::RefreshTurnOfAll();
  Net().HideAllHeroReadyEffect();
  RefreshAllFx();
  ImgTimeBar->Object().SetActive(mine);
  TurnSign(*AnimTurn, mine ? "TurnMe" : "TurnEnemy");
}

void PvpControlUILayer::PlayTurnAnimation(bool mine) {
  AudioMgr::PlayEffect("BattleTurn");
  // "It's not your turn" is no longer so.
  if (const auto* said = engine::World::Get().FindComponent<GameManaTips>(); said && said->ToastAnim)
    said->ToastAnim->DestoryAnimator();
  MessageCenter::DispatchMessage(PVP::CardEvent::ExitCard);
  auto& touches = Singleton<PVPCardSortController>::Ref();
  if (mine) {
    MessageCenter::DispatchMessage(PvpSceneController::PrepareMyTurnEvent);
    // Control opens before the announcement, but the turn button waits for FinishTurnAnimation.
    IsUIInControl = true;
    Hand().UnLock(HandLock::Answer);  // to the last turn: it never came
    Hand().UnLock(HandLock::Turn);
    Hand().CheckCardPower();
    touches.StopSort();
    CheckCardLibraryNum();
  } else {
    IsUIInControl = false;
    Hand().HideCardPower();
    // Released when my turn begins, or by OnTurnGoesOn.
    Hand().Lock(HandLock::Turn);
    touches.StartSort();
    EnableTurnButton(false);
  }
  Net().ClearAllTargetAction();
  PlayTurnAnim(mine, [this, mine] { FinishTurnAnimation(mine); });
}

void PvpControlUILayer::PlayTurnAnim(bool mine, std::function<void()> finished) {
  // My turn waits for its announcement, and begins without it when that cannot be shown or is cut short.
  // Nothing waits for theirs.
  const PVP::Once done(this, std::move(finished));
  // A return still pending from OnCardsLost belongs to the old announcement; left alone, it would
  // switch on the new one.
  CancelInvoke("announce");
  if (announcement_) announcement_->DestoryAnimator();  // the last turn was short
  const std::string path =
      LoadConfigMgr::GetResourceCode(mine ? PvpCardModel::RoundTurnPath : kTheirTurnEffect);
  AnimatorTools* effect = path.empty() ? nullptr
                          : mine       ? AnimatorTools::CreateAnimatorEvent(path, {done})
                                       : AnimatorTools::Create(path);
  announcement_ = effect;
  if (effect) {
    effect->Object().SetParent(arrwoArea.Get());
    effect->Object().ResetLocal();
  }
  // For theirs, the callback runs at once, while the effect may still be playing. For mine, done
  // was handed to the effect.
  if (!mine) done();
}

/// They lie where a turn is announced, and are read first: it is announced anew when they fold.
void PvpControlUILayer::OnCardsLost() {
  constexpr float kRead = 0.5f;
  // An announcement hidden by an earlier call is inactive but still waiting to return, hence the
  // second test. One that is neither active nor waiting is left alone.
  if (!announcement_ || !(announcement_->Object().Active() || IsInvoking("announce"))) return;
  announcement_->Object().SetActive(false);
  Invoke("announce", kRead, 0, [this] {
    if (announcement_) announcement_->Object().SetActive(true);
  });
}

void PvpControlUILayer::FinishTurnAnimation(bool mine) {
  // The turn may have passed meanwhile.
  if (mine && !IsUIInControl) return;
  // Started only now, so the time of the announcement does not count as idle. In the rival's turn
  // the call merely ends the old watch.
  StartBattleIdleMonitor();
  EnableTurnButton(mine);
  Singleton<HeroVoiceTipsController>::Ref().DoSuperSkillReadyVoiceByTurn(mine);
  if (mine)
    MessageCenter::DispatchMessage(PvpSceneController::PlayMyTurnAnimEvent);
  else
    Teacher::Get().Explain(TutorialType::DefensivePosition);
}

// --- and ends

void PvpControlUILayer::OnClickTurn() {
  // Nothing is changed until all these checks have passed, so a refused click leaves the turn as
  // it was.
  if (Battle().IsSpectator() || !IsUIInControl || Hand().CheckGameFinish()) return;
  if (!Singleton<PvpChooseCardController>::Ref().CanTouchUI()) return;
  if (Teacher::Get().HoldsBack()) return;
  // Closed before the request goes out, so a second click fails at the first check and the end of
  // the turn is asked for once.
  IsUIInControl = false;
  EnableTurnButton(false);
  Hand().Lock(HandLock::Turn);
  Hand().HideCardPower();
  Net().ReqEndRoundEvent();
  // The idle watch reads this at its next tick and ends itself.
  Battle().SetTurnMe(false);
  DoFxCountDownEffect(false);
  // PVPRoundTimer listens to this and cancels its countdown, so it does not report a time-out for
  // a turn already given up.
  MessageCenter::DispatchMessage(PVP::RoleEvent::RoundTimerStop);
  TurnSign(*AnimTurn, "TurnEnemy");
  MessageCenter::DispatchMessage(PvpSceneController::ClickEndTurnEvent);
}

// Undoes what OnClickTurn closed: the turn flag, control, the button, the hand's lock and the
// sign. The clock is not started here; PVPRoundTimer takes the turn up on its own event.
void PvpControlUILayer::OnTurnGoesOn() {
  Battle().SetTurnMe(true);
  IsUIInControl = true;
  EnableTurnButton(true);
  Hand().UnLock(HandLock::Turn);
  Hand().CheckCardPower();
  TurnSign(*AnimTurn, "TurnMe");
}

bool PvpControlUILayer::MayAct() const {
  // The button's state already carries the conditions of RefreshTurnButton, as they stood when it
  // last ran.
  return btnTurn->interactable && Singleton<FightController>::Ref().IsAtRest() &&
         !Battle().battleResult.HasResult;
}

void PvpControlUILayer::OnEnableSkillAction(bool enabled) {
  // Turned round on purpose: the glow means nothing is left to do, so enabled skills put it out.
  DoFxCountDownEffect(!enabled);
}

void PvpControlUILayer::EnableTurnButton(bool enable) {
  // This and nothing_left_ are stored apart and joined in RefreshTurnButton, so the two setters
  // may be called in either order. With nothing_left_ set and the turn not endable, the glow stays
  // off.
  turn_may_end_ = enable;
  RefreshTurnButton();
}

void PvpControlUILayer::DoFxCountDownEffect(bool show) {
  nothing_left_ = show;
  RefreshTurnButton();
}

/// Lit only when a press ends the turn. It glows when nothing else is left to do.
void PvpControlUILayer::RefreshTurnButton() {
  const bool lit =
      turn_may_end_ && !Battle().IsSpectator() && Singleton<PvpChooseCardController>::Ref().CanTouchUI();
  btnTurn->interactable = lit;
  Fx_CountDownEffect->SetActive(lit && nothing_left_);
}

void PvpControlUILayer::StartBattleIdleMonitor() {
  // Cancelled before the checks, so an old watch never outlives a call that starts no new one.
  CancelInvoke("idle");
  if (!Constant::TURORIAL || Battle().IsWatch || !Battle().CheckTurnMe()) return;
  Invoke("idle", 1, 1, [this] {
    // BattleIdleTime is kept in the scene model and is not reset here, so the watch goes on from
    // the value it finds. It ends itself after reporting once, or when the turn is no longer mine.
    const bool mine = Battle().CheckTurnMe(), idle = ++Battle().BattleIdleTime > kIdleLimit;
    if (!mine || idle) CancelInvoke("idle");
    if (mine && idle) MessageCenter::DispatchMessage(PVP::RoleEvent::BattleIdleEvent);
  });
}

// --- the heroes' opening words

/// They talk on while the first turn goes its way.
void PvpControlUILayer::PlayHeroChat() {
  // Set before Play, whose callback clears it: the other way round, a chat that ends at once would
  // be marked as still running.
  chat_runs_ = true;
  if (BtnSkipHeroChat)
    BtnSkipHeroChat->Object().SetActive(!Battle().IsSpectator() &&
                                        !Singleton<TutorialModel>::Ref().IsTutorialLevel());
  Singleton<HeroChatTipsController>::Ref().Play({this, [this] { FinishHeroChat(); }});
}

void PvpControlUILayer::FinishHeroChat() {
  chat_runs_ = false;
  if (BtnSkipHeroChat) BtnSkipHeroChat->Object().SetActive(false);
}

void PvpControlUILayer::OnClickSkipHeroChat() {
  // The click itself stops nothing. It sends my team's id, and the words go on until they end or
  // OnBothSkipChat comes.
  if (const PVP::TeamPtr team = Battle().GetMyTeam()) Net().Req1123(team->TeamId);
}

void PvpControlUILayer::OnOneSkipsChat(const std::string& teamId) {
  if (!BtnSkipHeroChat || !TextSkipHeroChat) return;
  const bool mine = Battle().IsMyTeam(teamId);
  TextSkipHeroChat->SetText(LanguageMgr::LanguageUI(mine ? "ui_battle_45" : "ui_battle_46"));
  if (mine) BtnSkipHeroChat->interactable = false;
  if (auto* animator = BtnSkipHeroChat->Get<engine::Animator>()) animator->Play(mine ? "still" : "asked");
}

void PvpControlUILayer::OnBothSkipChat() {
  // The words may have ended by themselves already, and then there is nothing to stop.
  if (!chat_runs_) return;
  FinishHeroChat();
  Singleton<HeroChatTipsController>::Ref().Stop({});
}

}  // namespace Game
