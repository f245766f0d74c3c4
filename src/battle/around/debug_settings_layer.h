/*
 * Declares the testers' dialog, whose handlers take the new state of a switch or the text typed in
 * and apply it at once, with no step to confirm. It holds only references to its controls, so the
 * settings outlast it and are read again when it opens.
 */
#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// For testers: hides parts of a battle, changes how often frames are drawn, and ends the battle one way or
/// another.
class UIDebugSettingsLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;

  void OnClickClose() { CloseSelf(); }
  void OnClickLogButton();
  void OnClickSurrenderButton();
  void OnClickWin();
  void OnClickExitWatch();

  void OnClickToggleShowPlayer(bool on);
  void OnClickToggleShowScene(bool on);
  void OnClickToggleShowCard(bool on);
  void OnClickToggleShowFx(bool on);
  void OnClickToggleShowBattleUI(bool on);
  void OnClickToggleShowFPS(bool on);
  // Frames of the display for one of ours; 0 doesn't wait for it.
  void OnClickToggleDontVSync(bool on) { SetVSync(on, 0); }
  // On a display of 60 Hz this means 30 frames a second.
  void OnClickToggleVSyncSec(bool on) { SetVSync(on, 2); }
  void OnClickToggleVSyncBlank(bool on) { SetVSync(on, 1); }
  void OnSubmitFPS(const std::string& text);

 private:
  // Shows the settings in force; it must not change them.
  void InitDebugUI();
  // Static because the pace belongs to the whole engine and not to this dialog.
  static void SetVSync(bool on, int count);

  // Like the controls below, these are OPTIONAL, so code that uses one has to test it first.
  engine::Ref<engine::Button> BtnWin, BtnExit, BtnExitWatch, BtnLog;
  engine::Ref<engine::Toggle> ToggleShowPlayer, ToggleShowScene, ToggleShowCard, ToggleShowFx,
      ToggleShowBattleUI, ToggleShowFPS;
  engine::Ref<engine::Toggle> ToggleDontVSync, ToggleVSyncSec, ToggleVSyncBlank;
  engine::Ref<engine::InputField> InputFPS;

  DESCRIBE(UIDebugSettingsLayer, BaseDialogLayer,
           OPTIONAL(BtnWin, BtnExit, BtnExitWatch, BtnLog, ToggleShowPlayer, ToggleShowScene, ToggleShowCard,
                    ToggleShowFx, ToggleShowBattleUI, ToggleShowFPS, ToggleDontVSync, ToggleVSyncSec,
                    ToggleVSyncBlank, InputFPS),
           METHODS(OnClickClose, OnClickLogButton, OnClickSurrenderButton, OnClickWin, OnClickExitWatch,
                   OnClickToggleShowPlayer, OnClickToggleShowScene, OnClickToggleShowCard,
                   OnClickToggleShowFx, OnClickToggleShowBattleUI, OnClickToggleShowFPS,
                   OnClickToggleDontVSync, OnClickToggleVSyncSec, OnClickToggleVSyncBlank, OnSubmitFPS))
};

}  // namespace Game
