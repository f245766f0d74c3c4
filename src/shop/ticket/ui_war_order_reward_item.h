#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/active_task_model.h"

namespace Game {

/// One reward of the season ticket: of a level, in its free or its gilded row. A tap claims it, or tells what
/// it is.
class UIWarOrderRewardItem : public engine::Component {
 public:
  using Reward = ActiveTaskModel::ActiveLevelReward;
  using AwardType = ActiveTaskModel::AwardType;
  enum Style { InColumn, Milestone };  // a milestone only shows what is to come

  void OnInit(const Reward& entry, AwardType awardType, Style style);
  bool IsRewardReceived() const { return _rewardReceived; }
  /// Nothing for an empty cell.
  void SetRewardReceived(bool received);
  /// For levels that have been reached: what was claimed is stamped.
  void OnRewardsReceivedEvent();

  void OnRewardsClicked();

 private:
  using AwardState = ActiveTaskModel::AwardState;

  const Cfg_ActiveReward_JsonData* Row() const;
  bool IsBig() const;
  bool IsFortune() const;
  const engine::Ref<engine::Image>& Icon() const { return IsBig() ? ImgSkinIcon : ImgSmallIcon; }
  void SetRewardsState(AwardState state);
  void LoadNormalRewardIcon();
  void ShowTips() const;
  void QueueFlight(int firstItem) const;
  void Claim();

  engine::Ref<engine::Image> ImgBg, ImgHighlight, ImgSmallIcon, ImgSkinIcon, SkinSheet;
  engine::Ref<engine::Object> HighlightObj, DisabledObj, SmallObj, SkinObj, Fortune;
  engine::Ref<engine::Text> TextNum;

  Reward _activeLevelReward;
  AwardType _awardType = AwardType::Normal;
  Style _specType = InColumn;
  int _level = 0;  // 0: an empty cell
  AwardState _awardState = AwardState::None;
  bool _rewardReceived = false;

  DESCRIBE(UIWarOrderRewardItem, engine::Component,
           FIELDS(ImgBg, ImgHighlight, ImgSmallIcon, ImgSkinIcon, SkinSheet, HighlightObj, DisabledObj,
                  SmallObj, SkinObj, Fortune, TextNum),
           METHODS(OnRewardsClicked))
};

}  // namespace Game
