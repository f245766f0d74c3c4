/*
 * Connects the testers' dialog to the things it controls. On entry the switches are filled from
 * the debug model, the engine's frame pace and the battle's spectator state; afterwards each
 * handler passes its change straight on, to the model, the pace or the debug controller. The
 * dialog stores no settings itself.
 */
#include "battle/around/debug_settings_layer.h"

#include "battle/around/sample_battle.h"
#include "battle/control/debug_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "engine/core/value.h"
#include "engine/window/window.h"
#include "foundation/debug_model.h"
#include "foundation/singleton.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIDebugSettingsLayer)

namespace {

const ShotOf kDebugSettingsShot("UI_Common_Debug_Dialog_Prefab", [] {
  BeginSampleBattle();
  LayerManager::ShowLayer(LayerType::UI_Debug_Dialog_Prefab, LayerKind::PopUpTapOutside);
});

DebugModel& Model() {
  return Singleton<DebugModel>::Ref();
}
DebugController& Menu() {
  return Singleton<DebugController>::Ref();
}

// Sets the switch without calling its handler, so filling the dialog doesn't write settings back.
// A switch the layout lacks is passed over.
void Set(const engine::Ref<engine::Toggle>& toggle, bool on) {
  if (toggle) toggle->SetOnSilently(on);
}

}  // namespace

void UIDebugSettingsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  InitDebugUI();
}

void UIDebugSettingsLayer::InitDebugUI() {
  Set(ToggleShowPlayer, Model().IsShowPlayer());
  Set(ToggleShowScene, Model().IsShowScene());
  Set(ToggleShowCard, Model().IsShowCard());
  Set(ToggleShowFx, Model().IsShowFx());
  Set(ToggleShowBattleUI, Model().IsShowBattleUI());
  Set(ToggleShowFPS, Model().IsShowFPS());
  // At most one of the three is on; a count other than 0, 1 or 2 leaves them all off.
  const int vsync = engine::Pace().vsync;
  Set(ToggleDontVSync, vsync == 0);
  Set(ToggleVSyncSec, vsync == 2);
  Set(ToggleVSyncBlank, vsync == 1);
  if (InputFPS) InputFPS->SetTextSilently(std::to_string(engine::Pace().rate));
  // A spectator can only stop watching, a player can only leave the battle, so one of the two
  // buttons shows.
  const bool watches = Battle().IsSpectator();
  if (BtnExit) BtnExit->Object().SetActive(!watches);
  if (BtnExitWatch) BtnExitWatch->Object().SetActive(watches);
}

void UIDebugSettingsLayer::OnClickLogButton() {
  Menu().ShowFightLog();
}
void UIDebugSettingsLayer::OnClickSurrenderButton() {
  Menu().OnClickExit();
}
void UIDebugSettingsLayer::OnClickWin() {
  Menu().OnClickWin();
}
void UIDebugSettingsLayer::OnClickExitWatch() {
  Menu().OnClickExitWatch();
}

void UIDebugSettingsLayer::OnClickToggleShowPlayer(bool on) {
  Model().SetIsShowPlayer(on);
}
void UIDebugSettingsLayer::OnClickToggleShowScene(bool on) {
  Model().SetIsShowScene(on);
}
void UIDebugSettingsLayer::OnClickToggleShowCard(bool on) {
  Model().SetIsShowCard(on);
}
void UIDebugSettingsLayer::OnClickToggleShowFx(bool on) {
  Model().SetIsShowFx(on);
}
void UIDebugSettingsLayer::OnClickToggleShowBattleUI(bool on) {
  Model().SetIsShowBattleUI(on);
}
void UIDebugSettingsLayer::OnClickToggleShowFPS(bool on) {
  Model().SetIsShowFPS(on);
}

void UIDebugSettingsLayer::SetVSync(bool on, int count) {
  // Switching off is ignored: when another choice is made, the call for the old one mustn't undo
  // the new count, whichever comes first.
  if (on) engine::Pace().vsync = count;
}

void UIDebugSettingsLayer::OnSubmitFPS(const std::string& text) {
  int64_t rate = 0;
  // Text that is no number leaves the rate as it was.
  if (engine::ParseText(text, rate)) engine::Pace().rate = static_cast<int>(rate);
}

}  // namespace Game
