/*
 * Runs the dialogs for exchanging the opening hand, for taking one of the offered cards, for a
 * short notice and for giving up. The opening hand has a countdown: OnEnter reads its end time,
 * Tick compares that with the server's clock once a second, and both the button and the clock
 * finish in OnClickOk, which confirmed_ lets through once. The cards are not kept here; the
 * dialogs tell their controllers what was confirmed or hidden. The notice runs its action and the
 * surrender sends its request before the dialog closes.
 */
#include "battle/control/choice_dialogs.h"

#include <string>

#include "battle/control/pvp_control_ui_layer.h"
#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/view/pvp_base_card_view.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "foundation/audio_mgr.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/player/teacher.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(InitCardDialogLayer)
DESCRIBED(ChooseCardDialogLayer)
DESCRIBED(HardBattleDialogLayer)
DESCRIBED(SurrenderLayer)

namespace {

constexpr int kShownSeconds = 15;
constexpr const char* kTimer = "timer";

int Now() {
  return static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
}
void Show(const engine::Component& widget, bool show) {
  widget.Object().SetActive(show);
}

}  // namespace

// ---------------------------------------------------------------- the opening hand

void InitCardDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  Clock->SetActive(false);
  finish_time_ = Cards().InitEndTime;
  CheckInitCardFinsh();
  CheckFOLD();
  // Comes last, because CheckInitCardFinsh may just have shown the buttons that a spectator must
  // not get.
  WatchUI();
}

void InitCardDialogLayer::OnExit() {
  BaseDialogLayer::OnExit();
  StopTimer();
  Teacher::Get().CloseHint(true);
}

void InitCardDialogLayer::OnDestroy() {
  StopCountdownSound();
  BaseDialogLayer::OnDestroy();
}

void InitCardDialogLayer::CheckInitCardFinsh() {
  const bool confirmed = Singleton<PvpInitCardController>::Ref().CheckInitSelectCardFinish() || Battle().IsTv;
  const bool too_late = finish_time_ <= Now();  // as in lessons, whose hands are chosen
  Show(*BtnOk, !confirmed && !too_late);
  Show(*BtnHide, !confirmed);  // as after his own tap: it would bring the other back
  SetTitle(confirmed || too_late);
  if (confirmed) return;
  // The clock starts even when the time is up: Tick then finds nothing left and confirms the hand
  // itself.
  StartTimer();
  if (!Battle().IsSpectator() && !too_late) Teacher::Get().Explain(TutorialType::InitHandCards);
}

void InitCardDialogLayer::CheckFOLD() {
  const bool first = Battle().CheckTurnMe();
  // For the first player the picture already in place stays.
  if (!first) ImgFOLD->sprite = SpriteSecondIcon;
  TextFOLD->SetText(LanguageMgr::LanguageUI(first ? "battle_init_card_4" : "battle_init_card_5"));
}

void InitCardDialogLayer::WatchUI() {
  if (!Battle().IsSpectator()) return;
  Show(*BtnOk, false);
  Show(*BtnHide, false);
}

void InitCardDialogLayer::SetTitle(bool confirmed) {
  Show(*TextTips, !confirmed);
  TextTitle->SetText(LanguageMgr::LanguageUI(confirmed ? "battle_init_card_1" : "battle_init_card_2"));
}

void InitCardDialogLayer::OnClickOk() {
  // A tap and the clock may both arrive here; the discards are sent for the first of them only.
  if (confirmed_) return;
  confirmed_ = true;
  PvpCardModel& cards = Cards();
  Singleton<PvpSceneController>::Ref().ReqDiscardEvent(cards.GetDiscard());
  Show(*BtnOk, false);
  Show(*BtnHide, false);
  StopTimer();
  SetTitle(true);
  for (const PVP::CardPtr& card : cards.GetCards(PVP::TeamType::My))
    if (card->CardView) card->CardView->ShowLightEffect(false);
  Singleton<PvpInitCardController>::Ref().SelectCardFinish = true;
}

void InitCardDialogLayer::OnClickHide() {
  hidden_ = !hidden_;
  ImgHide->sprite = hidden_ ? SpriteUpIcon : SpriteDownIcon;
  HideAll(hidden_);
}

void InitCardDialogLayer::HideAll(bool hide) {
  ImgTitle->SetActive(!hide);
  Show(*TextTips, !hide);
  Show(*BtnOk, !hide && !Battle().IsSpectator());
  // The text stays empty until the last fifteen seconds. Bringing the dialog back with 40 seconds
  // left therefore shows no clock, and with 10 left it does.
  Clock->SetActive(!hide && !TextTimer->text.empty());
  Singleton<PvpNCardController>::Ref().HideCardArea(hide);
  MessageCenter::DispatchMessage(PVP::CardEvent::EventHideInitCard, hide);
}

void InitCardDialogLayer::StartTimer() {
  TextTimer->SetText("");
  Invoke(kTimer, 1, 1, [this] { Tick(); }, engine::Clock::Real);
  // Shows the number without waiting for the first second to pass. It has to follow Invoke: when
  // the time is up, Tick cancels the timer, which must exist by then.
  Tick();
}

void InitCardDialogLayer::Tick() {
  // With an end time of 100, a tick at 98 shows 2. At 100 nothing is left and the hand is
  // confirmed half a second later; at 101 the rest is -1 and it is confirmed at once.
  const int left = finish_time_ - Now();
  if (left > 0) return SetTime(left);
  CancelInvoke(kTimer);
  if (left < 0) return OnClickOk();
  // The cards come back into sight before they are exchanged.
  StopCountdownSound();
  if (std::exchange(hidden_, false)) HideAll(false);
  Invoke("confirm", 0.5f, 0, [this] { OnClickOk(); }, engine::Clock::Real);
}

void InitCardDialogLayer::SetTime(int left) {
  if (left > kShownSeconds) return;
  TextTimer->SetText(std::to_string(left));
  if (left <= 5) TextTimer->color = FontTime2;
  // The text is set even while the dialog is hidden, so that HideAll finds a number to show. The
  // clock and its sound wait for a tick in sight.
  if (hidden_) return;
  Clock->SetActive(true);
  if (counting_ < 0) counting_ = FmodComponent::PlayAudioByKey("CountDown");
}

void InitCardDialogLayer::StopTimer() {
  CancelInvoke(kTimer);
  CancelInvoke("confirm");
  Clock->SetActive(false);
  StopCountdownSound();
}

void InitCardDialogLayer::StopCountdownSound() {
  // A negative counting_ means that no sound is running, so a second call does nothing.
  if (counting_ >= 0) FmodComponent::StopAudio(counting_);
  counting_ = -1;
}

// ---------------------------------------------------------------- one of three

static void Darken(bool dark) {
  if (auto* screen = engine::World::Get().FindComponent<PvpControlUILayer>()) screen->DarkenStage(dark);
}

void ChooseCardDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  AudioMgr::PlayEffect("CardSelectInterface");
  Show(*btn, !intent->Extras().Get(kIsHideButton) && !Battle().IsSpectator());
  BtnTxt->SetText(LanguageMgr::LanguageUI("ui_battle_13"));
  // Follows the button as it was just set: a spectator, or a caller who passes kIsHideButton, gets
  // no dark stage.
  Darken(btn->Object().ActiveSelf());
}

void ChooseCardDialogLayer::OnExit() {
  BaseDialogLayer::OnExit();
  Darken(false);
}

void ChooseCardDialogLayer::OnClickHide() {
  // It begins as true, so the first tap hides the cards and lifts the darkness, and the second
  // brings both back.
  shown_ = !shown_;
  BtnTxt->SetText(LanguageMgr::LanguageUI(shown_ ? "ui_battle_13" : "ui_battle_14"));
  Singleton<PvpChooseCardController>::Ref().ShowOrHideChooseCards(PVP::TeamType::My, shown_);
  Darken(shown_);
}

// ---------------------------------------------------------------- notices

void HardBattleDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  action_ = intent->Extras().Get(kAction);
  // The setting is divided as a whole number, which drops the rest: 2500 gives 2 seconds, 900
  // gives 0.
  const int seconds = LoadConfigMgr::GetGlobalInt("hardBattleStartShowTime") / 1000;
  Invoke("close", static_cast<float>(seconds), 0, [this] { OnClose(); }, engine::Clock::Real);
}

void HardBattleDialogLayer::OnDestroy() {
  // A notice destroyed before OnClose drops its action without running it.
  action_ = nullptr;
  BaseDialogLayer::OnDestroy();
}

void HardBattleDialogLayer::OnClose() {
  CancelInvoke("close");
  // Emptied before the call, so that the action runs at most once, even if a tap and the timer
  // both come.
  if (const Action action = std::exchange(action_, nullptr)) action();
  CloseSelf();
}

void SurrenderLayer::OnSurrender() {
  Singleton<PvpSceneController>::Ref().OnReq1113(1);
  CloseSelf();
}
void SurrenderLayer::OnCancel() {
  CloseSelf();
}

}  // namespace Game
