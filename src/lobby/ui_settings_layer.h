#pragma once

#include <optional>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Sound, picture, language and recording. In the lobby also what concerns the account; in a battle
/// ("IsFight") the ways out of it.
class UISettingsLayer : public BaseDialogLayer {
 public:
  static constexpr auto kIsFight = DialogExtra::kInBattle;

  void OnEnter(const IntentPtr& intent) override;
  void OnDestroy() override;

  void OnValueChangeMusic(float value);
  void OnValueChangeSound(float value);
  void OnValueChangeResolution(float value);
  void OnClickFPS();
  void OnClickRecordBtn(int sign);  // 1: a button to record with, 2: off, 3: every battle

  void OnClickUserCenter();
  void OnClickSwitchAccount();
  void OnClickCustomer();
  void OnClickGameRule();
  void OnClickLeave();
  void OnClickSurrenderButton();
  void OnClickExitTrialMode();
  void OnClickExit();
  void OnClickSkipTutorial();  // its button is hidden: for those who test
  void OnCloseLayer() { CloseSelf(); }

 private:
  void Init();
  void ShowWaysOut();
  void OnClickLang(int index);
  void OnClickVLang(int index);
  void OnResetRecordBtnTxt(int sign);

  bool fight_ = false;
  std::optional<float> resolution_;  // chosen, and drawn at once this has closed

  engine::Ref<engine::Slider> SliderMusic, SliderSound, SliderResolution;
  engine::Ref<engine::Toggle> SwitchFps;
  engine::Ref<engine::Dropdown> SwitchLang, SwitchVLang;
  engine::Ref<engine::Object> LobbyForm, BattleForm, VoicesRow;
  engine::Ref<engine::Text> TextPlayer, TextBattle;
  engine::Ref<engine::Object> BtnSurrender, BtnTrial, BtnExit, BtnGameRule, BtnUserCenter, BtnCustomer,
      Prompter;
  // One in each form.
  std::vector<engine::Ref<engine::Object>> BtnPlayRecordOff, BtnPlayRecordOn, BtnAutoRecordOff,
      BtnAutoRecordOn;

  DESCRIBE(UISettingsLayer, BaseDialogLayer,
           FIELDS(SliderMusic, SliderSound, SliderResolution, SwitchFps, SwitchLang, SwitchVLang, LobbyForm,
                  BattleForm, VoicesRow, TextPlayer, TextBattle, BtnSurrender, BtnTrial, BtnExit, BtnGameRule,
                  BtnUserCenter, BtnCustomer, Prompter, BtnPlayRecordOff, BtnPlayRecordOn, BtnAutoRecordOff,
                  BtnAutoRecordOn),
           METHODS(OnValueChangeMusic, OnValueChangeSound, OnValueChangeResolution, OnClickFPS,
                   OnClickRecordBtn, OnClickUserCenter, OnClickSwitchAccount, OnClickCustomer,
                   OnClickGameRule, OnClickLeave, OnClickSurrenderButton, OnClickExitTrialMode, OnClickExit,
                   OnClickSkipTutorial, OnCloseLayer))
};

}  // namespace Game
