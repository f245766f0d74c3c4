#pragma once

#include <vector>

#include "engine/core/routine.h"
#include "foundation/extra.h"
#include "tasks/interludes.h"

namespace Game {

class UICardDetailCell;

/// A card that has been won: it turns upright and shines.
class UITutorialLevelRewardItem : public engine::Component {
 public:
  static constexpr float ALPHA_FADE_TIME = 0.3f, ROTATE_TIME = 0.3f;

  void Init(const CardDetailPtr& cardDetail);
  void PlayRewardAnim();

 private:
  engine::Ref<engine::Object> CardDetailTrans, EffectObj;
  engine::Ref<engine::CanvasGroup> CanvasGrp;

  DESCRIBE(UITutorialLevelRewardItem, engine::Component, FIELDS(CardDetailTrans, EffectObj, CanvasGrp))
};

/// All that he has won, in one row.
class UITutorialLevelRewardLayer : public UITutorialInterlude {
 public:
  static constexpr Extra<TutorialController::Cards> CardDetailListKey{"CardDetailListKey"};
  static constexpr float CREATE_ITEM_AFTER_SECONDS = 0.1f, ITEM_ANIM_TIME = 0.4f;

  void OnEnter(const IntentPtr& intent) override;
  void OnContinueGame() { CloseSelf(); }

 private:
  void OnReconnectEvent() override {}  // all acts are won: nobody asks for another, and he may look on
  engine::Routine ShowCards(TutorialController::Cards cards);
  void ShowButton();

  engine::Ref<engine::CanvasGroup> CanvasGrp;
  engine::Ref<engine::Object> Grid, RewardItemPrefab, TitleTrans;
  engine::Ref<engine::Button> ContinueButton;
  engine::Ref<engine::Text> ContinueButtonTxt;

  DESCRIBE(UITutorialLevelRewardLayer, UITutorialInterlude,
           FIELDS(CanvasGrp, Grid, RewardItemPrefab, TitleTrans, ContinueButton, ContinueButtonTxt),
           METHODS(OnContinueGame))
};

}  // namespace Game
