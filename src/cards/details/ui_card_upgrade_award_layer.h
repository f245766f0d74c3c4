#pragma once

#include "cards/details/card_growth.h"
#include "foundation/extra.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

/// One level more: what it brings and what it costs.
class UICardUpgradeAwardLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> IDKey{"UICardUpgradeAwardLayer.ID"};
  static constexpr Extra<bool> PreviewKey{"UICardUpgradeAwardLayer.Preview"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  void OnClickUpgrade();
  /// While something is missing.
  void OnClickPreview();
  /// The answer to his tap may have been lost: then the card has this level.
  void OnReconnected();
  void OnClose() { CloseSelf(); }

 private:
  void ShowGains();
  void CreateAwardItemList(int awardID);
  std::string Missing(const LevelPrice& price) const;

  CardModel::Card baseCard_;
  float AwardScale = 0.765f;
  engine::Ref<engine::Object> AwardTrans, AwardTitle, CardTrans;
  engine::Ref<engine::Button> UpgradeButton, PreviewButton;
  engine::Ref<engine::Text> UpgradeConsumeNum, PreviewConsumeNum, CurLevel, NextLevel, MissingTxt;
  engine::Ref<UICardAttribute> HpGain, AttackGain;
  engine::Ref<CommonCardItem> card_;

  DESCRIBE(UICardUpgradeAwardLayer, BaseDialogLayer,
           FIELDS(AwardScale, AwardTrans, AwardTitle, UpgradeButton, PreviewButton, UpgradeConsumeNum,
                  PreviewConsumeNum, CurLevel, NextLevel, HpGain, AttackGain, MissingTxt, CardTrans),
           METHODS(OnClickUpgrade, OnClickPreview, OnClose), EVENTS(OnReconnected, kReconnected))
};

}  // namespace Game
