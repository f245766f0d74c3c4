#pragma once

#include <functional>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The opening hand: the player taps the cards that he wants exchanged, and confirms; or the clock does.
class InitCardDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnDestroy() override;

  void OnClickOk();
  void OnClickHide();

 private:
  void CheckInitCardFinsh();
  void CheckFOLD();
  void WatchUI();
  void SetTitle(bool confirmed);
  void HideAll(bool hide);
  void StartTimer();
  void Tick();
  void SetTime(int left);
  void StopTimer();
  void StopCountdownSound();

  engine::Ref<engine::Text> TextTitle, TextTips, TextTimer, TextFOLD;
  engine::Ref<engine::Object> Clock;  // holds the timer's number
  engine::Ref<engine::Button> BtnOk, BtnHide;
  engine::Ref<engine::Image> ImgFOLD, ImgHide;
  engine::Ref<engine::Object> ImgTitle;
  engine::SpritePtr SpriteSecondIcon, SpriteUpIcon, SpriteDownIcon;
  engine::Color FontTime2;  // of the last five seconds

  int finish_time_ = 0;  // server time in seconds
  bool confirmed_ = false;
  bool hidden_ = false;
  int counting_ = -1;  // the sound of the clock

  DESCRIBE(InitCardDialogLayer, BaseDialogLayer,
           FIELDS(TextTitle, TextTips, TextTimer, TextFOLD, Clock, BtnOk, BtnHide, ImgFOLD, ImgHide, ImgTitle,
                  SpriteSecondIcon, SpriteUpIcon, SpriteDownIcon, FontTime2),
           METHODS(OnClickOk, OnClickHide))
};

/// Behind the cards of which the player has to take one. Its button moves them out of the way.
class ChooseCardDialogLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<bool> kIsHideButton{"isHideButton"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickHide();

 private:
  engine::Ref<engine::Text> BtnTxt;
  engine::Ref<engine::Button> btn;
  bool shown_ = true;

  DESCRIBE(ChooseCardDialogLayer, BaseDialogLayer, FIELDS(BtnTxt, btn), METHODS(OnClickHide))
};

/// A notice that goes by itself.
class HardBattleDialogLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> kAction{"action"};

  void OnEnter(const IntentPtr& intent) override;
  void OnDestroy() override;
  void OnClose();

 private:
  std::function<void()> action_;

  DESCRIBE(HardBattleDialogLayer, BaseDialogLayer, METHODS(OnClose))
};

/// "Give up?"
class SurrenderLayer : public BaseDialogLayer {
 public:
  void OnSurrender();
  void OnCancel();

  DESCRIBE(SurrenderLayer, BaseDialogLayer, METHODS(OnSurrender, OnCancel))
};

}  // namespace Game
