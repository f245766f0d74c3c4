#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/offers/task_events.h"
#include "model/player/player_events.h"
#include "net/connection_events.h"
#include "shop/ticket/ui_war_order_item.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// The season ticket: how far the player has come, what each level brings, and what the gilded row would add.
///
/// With "CallBuyBattlePass" it opens the choice of paid tickets at once.
class UIWarOrderLayer : public TitledLayer {
 public:
  static constexpr auto kCallBuyBattlePass = DialogExtra::kOffersTicket;

  static constexpr const char *kColumn = "UI_WarOrder_Item", *kExtraColumn = "UI_WarOrder_ExtraItem";

  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;

  void OnBuyBattlePassClicked();
  void OnClickBuyLevel();
  void OnLevelExpTipsClicked();
  void OnJumpButtonClicked();
  void OnScrollValueChanged(engine::Vec2 position);

 private:
  using AwardType = ActiveTaskModel::AwardType;

  void InitUI();
  void SetLevel(int level, int exp);
  void OfferLevel();
  void SetForPayPassState(bool activated);
  void ShowSeason();
  void AskToBeginSeason();
  engine::Routine CountDown();
  engine::Routine ShowLevels();

  // the list of levels
  engine::Object* MakeColumn(engine::ListView& list, int index);
  UIWarOrderItem* ColumnOf(int level) const;  // none while it is out of sight
  int TargetIndex() const;
  void HideJumpButtons();
  void ShowJumpButtons();
  void ShowMilestone();
  void TakeReward(int level, AwardType awardType);

  void OnSeasonChanged();
  void OnLevelRewardTaken(int level, int awardType) { TakeReward(level, static_cast<AwardType>(awardType)); }
  void OnLevelRewardChosen(std::shared_ptr<const Protocol::response2065> reply);
  void OnPaid();
  void OnLevelBought();
  void OnExtraAwardTaken();
  void OnExpChanged();

  engine::Ref<engine::Image> ImgBanner, ImgExp, ImgPass, ImgDiamond, ImgApplause;
  engine::Ref<engine::Text> TextLevel, TextExp, TextYear, TextMonth, TextTime, TextPass, TextPrice;
  engine::Ref<engine::Object> SeasonMark, ExtraBarObj, LevelObj, NoPassObj, NextSeasonTime, BtnLeft, BtnRight;
  engine::Ref<engine::Object> LeftBound, RightBound;  // where rewards still count as seen
  engine::Ref<engine::Button> BtnBuyLevel, BtnPass;
  engine::Ref<engine::ListView> LevelList;
  engine::Ref<UIWarOrderItem> SpecWarOrderItem;  // the next milestone
  engine::Ref<engine::Object> Lanterns;          // hang in its place when there is none

  int _recordIndex = 0;        // the milestone shown; 0: none
  float _scrollBarValue = -1;  // the last position that was acted on
  engine::RoutineHandle countdown_;

  DESCRIBE(UIWarOrderLayer, TitledLayer,
           FIELDS(ImgBanner, ImgExp, ImgPass, ImgDiamond, ImgApplause, TextLevel, TextExp, TextYear,
                  TextMonth, TextTime, TextPass, TextPrice, SeasonMark, ExtraBarObj, LevelObj, NoPassObj,
                  NextSeasonTime, BtnLeft, BtnRight, LeftBound, RightBound, BtnBuyLevel, BtnPass, LevelList,
                  SpecWarOrderItem, Lanterns),
           METHODS(OnBuyBattlePassClicked, OnClickBuyLevel, OnLevelExpTipsClicked, OnJumpButtonClicked,
                   OnScrollValueChanged),
           EVENTS(OnSeasonChanged, kWarOrderTold, OnSeasonChanged, kReconnected, OnLevelRewardTaken,
                  kLevelRewardTaken, OnLevelRewardChosen, kLevelRewardChosen, OnPaid, kWarOrderPaid,
                  OnLevelBought, kLevelBought, OnExtraAwardTaken, kExtraAwardTaken, OnExpChanged,
                  kWarOrderExpChanged))
};

}  // namespace Game
