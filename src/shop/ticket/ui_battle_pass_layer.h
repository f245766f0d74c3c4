/*
 * Declares the season ticket's panel and the rows of its level list. The base row draws the free
 * and the paid reward of one level and handles their taps; the small and big rows add counts or
 * names by overriding its hooks. The panel creates rows by prefab name, hands each its reward and
 * later stamps it when a claim is confirmed. The DESCRIBE blocks name the fields, click methods
 * and events, so a renamed member must be changed there too.
 */
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/offers/active_task_model.h"
#include "model/offers/task_events.h"
#include "net/connection_events.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// A level in the season ticket's panel: a tap claims what has been reached, or tells what it will be.
class UIBattlePassRewardItemBase : public engine::Component {
 public:
  using AwardType = ActiveTaskModel::AwardType;

  // Keeps a copy of the reward, so the row does not depend on the model's list staying in place.
  void SetActiveLevelReward(const ActiveTaskModel::ActiveLevelReward& reward);
  void OnNormalRewardsClicked() { OnClicked(AwardType::Normal); }
  void OnForPayRewardsClicked() { OnClicked(AwardType::ForPay); }
  /// It was claimed.
  void Stamp(AwardType type);

 protected:
  // These are the hooks for the derived rows. The overrides call the base version first and then
  // add their own part.
  virtual void InitUI();
  virtual void LoadRewardIcon(engine::Image& rewardIcon, const std::string& iconPath);
  virtual void Reset();

  ActiveTaskModel::ActiveLevelReward reward_;

 private:
  const Cfg_ActiveReward_JsonData* RowOf(AwardType type) const;
  void Show(AwardType type);
  void OnClicked(AwardType type);

  // Same order as the widget lists below: free, then paid. Reset clears both, Show sets them from
  // the model and Stamp sets one.
  std::array<bool, 2> received_{};
  engine::Ref<engine::Text> LevelText;
  // The free one, then the paid one.
  std::vector<engine::Ref<engine::Object>> RewardObj, NormalObj, HighlightObj, DisabledObj;
  // Each of these lists needs two entries, as the code indexes 0 and 1 without checking the size.
  std::vector<engine::Ref<engine::Image>> RewardIcon;

  DESCRIBE(UIBattlePassRewardItemBase, engine::Component,
           FIELDS(LevelText, RewardObj, NormalObj, HighlightObj, DisabledObj, RewardIcon),
           METHODS(OnNormalRewardsClicked, OnForPayRewardsClicked))
};

/// Rewards that are told by their number.
class UIBattlePassSmallRewardItem : public UIBattlePassRewardItemBase {
 protected:
  void InitUI() override;
  // Keeps the designed width and adapts the height to the picture.
  void LoadRewardIcon(engine::Image& rewardIcon, const std::string& iconPath) override;
  void Reset() override;

 private:
  // Two texts, free and paid, filled from the reward's `param1` and `param2`.
  std::vector<engine::Ref<engine::Text>> NumText;
  DESCRIBE(UIBattlePassSmallRewardItem, UIBattlePassRewardItemBase, FIELDS(NumText))
};

/// Rewards that have a name.
class UIBattlePassBigRewardItem : public UIBattlePassRewardItemBase {
 protected:
  void InitUI() override;
  void Reset() override;

 private:
  // Two texts in the same order, filled with the description of each track's reward.
  std::vector<engine::Ref<engine::Text>> NameText;
  DESCRIBE(UIBattlePassBigRewardItem, UIBattlePassRewardItemBase, FIELDS(NameText))
};

/// The season ticket as a panel for a part of a screen.
class UIBattlePassLayer : public UIView<UIBattlePassLayer> {
 public:
  static constexpr std::string_view kViewPath = "UI_Lobby_BattlePass_Prefab";
  static constexpr const char *UI_BATTLEPASS_REWARD_ITEM_SMALL = "UI_BattlePass_RewardItem_Small",
                              *UI_BATTLEPASS_REWARD_ITEM_BIG = "UI_BattlePass_RewardItem_Big";
  static constexpr int PASS_RECHARGE_ID = -1000;
  // The countdown shows days and hours only, so a refresh every ten minutes is enough.
  static constexpr float COUNTING_REPEAT_RATE = 600;  // seconds

  void Awake() override;
  void OnEnter(const BundlePtr& bundle) override;

  void OnLevelExpTipsClicked();
  void OnBuyBattlePassClicked();
  void OnJumpButtonClicked();

  void OnRsp2061();
  void OnRsp2064(int level, int awardType);
  void OnRsp2065(std::shared_ptr<const Protocol::response2065> reply);
  void OnRsp2066();

 private:
  void InitUI();
  void Reset();
  void SetLevel(int level, int exp);
  void SetForPayPassState(bool activated);
  void RefreshCountDownText();
  void ShowResetPromptIfNeed();
  // A routine: it returns before the list is filled, and its handle is kept in `building_`.
  engine::Routine BuildList();
  void InitRewardsListView();
  void RefreshRewardsListView();
  void JumpToLatestItem();
  int LatestItem() const;
  void HideJumpButtons();
  engine::Routine PlaceJumpButtons();

  // True while the experience numbers are shown in place of the level.
  bool isLevelTipsToggleOn_ = false;
  // The running routines are kept so that they can be stopped before another one starts or, for
  // `placing_`, when a drag begins or the panel is reset.
  engine::RoutineHandle building_, placing_;

  engine::Ref<engine::Object> LevelObj, LevelTipsObj, PassIconObj, LeftJumpBtn, RightJumpBtn;
  engine::Ref<engine::Text> LevelTipsText, LevelText, CountDownText, PassText;
  engine::Ref<engine::Image> ExpBar, PassIcon;
  engine::Ref<engine::ListView> LevelList;

  // OnRsp2061 is listed twice: news of the ticket and a restored connection both rebuild the whole
  // panel.
  DESCRIBE(UIBattlePassLayer, IUIView,
           FIELDS(LevelObj, LevelTipsObj, PassIconObj, LeftJumpBtn, RightJumpBtn, LevelTipsText, LevelText,
                  CountDownText, PassText, ExpBar, PassIcon, LevelList),
           METHODS(OnLevelExpTipsClicked, OnBuyBattlePassClicked, OnJumpButtonClicked),
           EVENTS(OnRsp2061, kWarOrderTold, OnRsp2061, kReconnected, OnRsp2064, kLevelRewardTaken, OnRsp2065,
                  kLevelRewardChosen, OnRsp2066, kWarOrderPaid))
};

}  // namespace Game
