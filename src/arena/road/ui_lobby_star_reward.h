#pragma once

#include <memory>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "model/battles/new_arena_model.h"
#include "model/cards/card_events.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// One reward of the star road, with its piece of the road. A tap takes it, or tells what it is.
class UILobbyStarRewardItem : public engine::Component {
 public:
  using Reward = std::shared_ptr<NewArenaModel::StarReward>;

  void Init(Reward starReward);
  /// `come`: how far the player has come, in rows; his star stands in the middle of each.
  void ShowRoad(int row, int rows, float come);
  void OnClickItem();

 private:
  void RefreshStatus();
  void Claim();

  engine::Ref<engine::Image> ImgStatusReceived, ImgStatusAvailable, ImgStatusNone;  // one of them shows
  engine::Ref<engine::Object> Lock, InLine;  // not reached; reached, while an earlier one waits to be taken
  engine::Ref<engine::Image> ImgIcon, ImgStarIcon;
  engine::Ref<engine::Text> TextAwardDes, TextStarLv, TextStarNum;
  engine::Ref<engine::Image> RoadBefore, RoadBehind, RoadStar;
  engine::Ref<engine::Image> Walker;                   // the player, as far as he has come
  engine::Ref<engine::Object> Way;                     // bends to the other side in every other row
  engine::Ref<engine::Object> RoadEnd;                 // beyond the last reward there is none
  std::vector<engine::Color> StarColors, TitleColors;  // received, to be taken, not reached
  Reward _starReward;

  DESCRIBE(UILobbyStarRewardItem, engine::Component,
           FIELDS(ImgStatusReceived, ImgStatusAvailable, ImgStatusNone, Lock, InLine, ImgIcon, ImgStarIcon,
                  TextAwardDes, TextStarLv, TextStarNum, RoadBefore, RoadBehind, RoadStar, Walker, Way,
                  RoadEnd, StarColors, TitleColors),
           METHODS(OnClickItem))
};

/// The star road: stars raise the player's level, and each level brings something. What opens a mode stands
/// here, too.
class UILobbyStarReward : public TitledLayer {
 public:
  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;

  void OnClickRank();
  void OnClickMoveToStartPos();
  void OnScrollValueChanged(engine::Vec2 position);

 private:
  void OnClaimed();
  void Refresh();
  void RefreshStar();
  void ShowList();
  /// Where the next gift stands.
  int CurrentIndex() const;
  void SetJumpButtons();

  engine::Ref<engine::Image> ImgBg, ImgSlice, ImgStar, Traveller;
  engine::Ref<engine::ListView> LoopListView;
  engine::Ref<engine::Text> TextTotalStar, TextNextLvTips, TextStarLv, TxtMaxLevel;
  engine::Ref<engine::Object> TopJumpButton, BottomJumpButton;

  float _scrollBarValue = -1;  // that was acted on
  float come_ = 0;             // the road as it is drawn

  DESCRIBE(UILobbyStarReward, TitledLayer,
           FIELDS(ImgBg, ImgSlice, ImgStar, Traveller, LoopListView, TextTotalStar, TextNextLvTips,
                  TextStarLv, TxtMaxLevel, TopJumpButton, BottomJumpButton),
           METHODS(OnClickRank, OnClickMoveToStartPos, OnScrollValueChanged),
           EVENTS(OnClaimed, kStarRewardTaken, OnClaimed, kStarRewardChosen, Refresh, kStarsChanged, Refresh,
                  kArenaTold))
};

}  // namespace Game
