#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "model/battles/new_arena_model.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A thing that a rank earns. A tap tells what it is.
class UIShowRankRewardIconTips : public engine::Component {
 public:
  void Init(const NewArenaModel::DuelRewardItem& item, bool taken);
  void OnClick();

 private:
  int itemID = 0;
  engine::Ref<engine::Image> AwardIcon;
  engine::Ref<engine::Text> AwardNum;

  DESCRIBE(UIShowRankRewardIconTips, engine::Component, FIELDS(AwardIcon, AwardNum), METHODS(OnClick))
};

/// One step of the ladder: a rank, and what it earns.
class RankStep : public engine::Component {
 public:
  /// `pointsToGo`: 0: not the next one.
  void Show(const NewArenaModel::DuelReward& reward, int pointsToGo);

 private:
  engine::Ref<engine::Image> ImgRankIcon;
  engine::Ref<engine::Text> TextRankName, TextTips;
  std::vector<engine::Ref<UIShowRankRewardIconTips>> AwardObj;
  engine::Ref<engine::Object> Claimable, TextClick, ImgFinish, TipsObj;
  std::vector<engine::Color> NameTextColors;  // of the name; of what has been taken
  int shown_ = 0;                             // the reward, and whether it had been taken
  bool was_taken_ = false;

  DESCRIBE(RankStep, engine::Component,
           FIELDS(ImgRankIcon, TextRankName, TextTips, AwardObj, Claimable, TextClick, ImgFinish, TipsObj,
                  NameTextColors))
};

/// What the ranks of this season earn, five to a page. They are taken from the lowest up.
class RankDesDialogLayer : public BaseDialogLayer {
 public:
  /// With `MatchLevelModel::BattleTypeKey` (5 or 7).
  void OnEnter(const IntentPtr& intent) override;

  void OnClickLeft() { TurnTo(curPage - 1); }
  void OnClickRight() { TurnTo(curPage + 1); }
  void OnClickTips(int index);
  void OnClickClose() { CloseSelf(); }

 private:
  static constexpr int everyPageCount = 5;

  const std::vector<NewArenaModel::DuelReward>& Rewards() const;
  NewArenaModel::RankingPtr RankData() const;
  void TurnTo(int page);
  void RefreshUIStatus();

  engine::Ref<engine::Text> TitleInfo;
  engine::Ref<engine::Object> BtnLeft, BtnRight, Steps;
  std::vector<engine::Ref<RankStep>> ObjRankAward;
  int curPage = 0, totalPage = 0;
  int battleType = 5;

  DESCRIBE(RankDesDialogLayer, BaseDialogLayer, FIELDS(TitleInfo, BtnLeft, BtnRight, Steps, ObjRankAward),
           METHODS(OnClickLeft, OnClickRight, OnClickTips, OnClickClose),
           EVENTS(RefreshUIStatus, kArenaTold, RefreshUIStatus, kSeasonRewardTaken))
};

}  // namespace Game
