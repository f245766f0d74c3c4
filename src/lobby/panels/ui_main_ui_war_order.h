#pragma once

#include <deque>
#include <string>

#include "engine/graphics/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/task_events.h"
#include "model/player/player_events.h"
#include "ui/parts/ui_effects.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// The season pass in the lobby: level, how far the next one is, stamina, and how many rewards wait. What was
/// won in a battle fills its bar level by level, from where it stood at the last visit.
class UIMainUIWarOrder : public UIView<UIMainUIWarOrder> {
 public:
  static constexpr std::string_view kViewPath = LayerType::LobbyMainBatterPassLayer;

  void OnEnable() override;
  /// `bundle` keeps what it shows from one visit to the next.
  void OnEnter(const BundlePtr& bundle) override;
  /// Shows what it did at the last visit, until what was won arrives.
  void SetProgressInfo();
  /// Stands above everything below this order while something flies to it.
  void UpSortingOrder(int sortingOrder);

  void OnClickEnterWarOrderLayer();
  void OnShowCheeseTips();

 private:
  struct Shown {
    float progress = 0;
    int level = 0, lvExp = 0;
  };
  void Refresh();  // all of it, as the model has it
  void SetLevel(int level, int exp);
  void RefreshCheese();
  void RefreshMarks() { SetRedPointShow(-1); }
  void SetRedPointShow(int upToLevel);  // -1: all
  void RefreshPassIcon();
  void Store();
  void OnRefreshPlayerCheese();
  engine::Routine PlayProgress();
  void EndProgress();
  void PlayLvUpAnim(int lv);
  void DropSortingOrder();

  static constexpr float kFillSeconds = 0.35f, kStepSeconds = 1;

  engine::Ref<engine::Text> TextTitle, TextLevel, TextExp, TextExpSpan, TextCheese, TextMaxLevel, TextNext,
      TextRewards;
  engine::Ref<engine::Image> ImgProgress, ImgPassIcon;
  engine::Ref<engine::Object> LevelObj, LevelUpEffect, ExtraAwardObj, RedPointTran, GlowObj;

  BundlePtr bundle_;
  std::string path_;  // of the pass icon
  Shown cur_, last_;  // now, and at the last visit
  int maxLv_ = -1;    // the level when it is the last one
  int waiting_ = 0;   // animations still to play
  bool isPlaying_ = false;
  bool isSetProgressInfo_ = false;  // shows the last visit
  int sortingOrderNum_ = 0;         // lifts in force

  DESCRIBE(UIMainUIWarOrder, IUIView,
           FIELDS(TextTitle, TextLevel, TextExp, TextExpSpan, TextCheese, TextMaxLevel, TextNext, TextRewards,
                  ImgProgress, ImgPassIcon, LevelObj, LevelUpEffect, ExtraAwardObj, RedPointTran, GlowObj),
           METHODS(OnClickEnterWarOrderLayer, OnShowCheeseTips),
           EVENTS(RefreshMarks, kWarOrderMarksChanged, RefreshMarks, kExtraAwardTaken, RefreshCheese,
                  kHoldingsChanged, OnRefreshPlayerCheese, kWarOrderGains))
};

}  // namespace Game
