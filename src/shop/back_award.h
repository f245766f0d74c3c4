#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/task_events.h"
#include "ui/award/award_layers.h"

namespace Game {

/// The lobby's way to the award for players who return: there while it can be claimed, with the time left.
/// Hides its child "Icon", not itself, since it has to go on counting.
class UIBackAwardIcon : public engine::Component {
 public:
  void Start() override { Init(); }
  void OnClickAward();
  void OnGetAward() { Init(); }

 private:
  void Init();
  void RefreshUI();

  engine::Ref<engine::Object> Icon;
  engine::Ref<engine::Text> TextTime;

  DESCRIBE(UIBackAwardIcon, engine::Component, FIELDS(Icon, TextTime), METHODS(OnClickAward),
           EVENTS(OnGetAward, kReturnAwardTaken))
};

/// Welcomes a player back.
class UIBackAwardLayer : public AwardChainLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickAwardTips();
  void OnClickAward();

 private:
  void ShowAwardIcon();

  engine::Ref<engine::Image> ImgIcon;
  engine::Ref<engine::Text> AwardNum;

  DESCRIBE(UIBackAwardLayer, AwardChainLayer, FIELDS(ImgIcon, AwardNum),
           METHODS(OnClickAwardTips, OnClickAward))
};

}  // namespace Game
