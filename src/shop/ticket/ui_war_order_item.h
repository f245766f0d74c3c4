#pragma once

#include "shop/ticket/ui_war_order_reward_item.h"

namespace Game {

/// A level of the season ticket: its free reward above its gilded one.
class UIWarOrderItem : public engine::Component {
 public:
  /// None: the column hides.
  void Init(const ActiveTaskModel::ActiveLevelReward* entry, UIWarOrderRewardItem::Style style);
  UIWarOrderRewardItem& Cell(ActiveTaskModel::AwardType awardType) const {
    return awardType == ActiveTaskModel::AwardType::Normal ? *NormalAwardObj : *GoldAwardObj;
  }

 private:
  engine::Ref<engine::Text> TextLevel;
  engine::Ref<UIWarOrderRewardItem> NormalAwardObj, GoldAwardObj;

  DESCRIBE(UIWarOrderItem, engine::Component, FIELDS(TextLevel, NormalAwardObj, GoldAwardObj))
};

/// Behind the last level: what more applause still earns.
class UIWarOrderExtraItem : public engine::Component {
 public:
  void Refresh();
  void OnClickExtraAward();

 private:
  engine::Ref<engine::Text> TextLevel, TextWhat;
  engine::Ref<engine::Object> ReceiveAwardObj, RedPointTran;

  DESCRIBE(UIWarOrderExtraItem, engine::Component, FIELDS(TextLevel, TextWhat, ReceiveAwardObj, RedPointTran),
           METHODS(OnClickExtraAward))
};

}  // namespace Game
