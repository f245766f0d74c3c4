#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/award/award_controller.h"
#include "ui/parts/page_view.h"
#include "ui/parts/ui_effects.h"
#include "ui/stack/base_layer.h"

namespace Game {

class AwardTile;

/// Base of the dialogs that offer awards, of which the player takes one. A tap chooses, a long press tells
/// more, and only the receive button answers.
class ChooseAwardLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<ItemRecords> ItemRecordInfoKey{"ItemRecord"};
  static constexpr Extra<std::function<void(int)>> CallbackKey{"callback"};
  static constexpr Extra<std::string> NoReceivedTips{"noreceiveTips"};  // shown in place of receiving
  static constexpr Extra<bool> BottomTipsVisible{"bottonTipsVisible"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickReceiveBtn();
  void OnClickCloseBtn() { CloseSelf(); }

 protected:
  struct Offer {
    int itemId = 0, itemNum = 0;
    int awardId = 0;        // of the award table; the first one's rarity is the rarity of all
    int awardSelectId = 0;  // names it in an answer
  };
  virtual int Answer(const Offer* chosen) const = 0;  // none: nothing was chosen
  /// Lets the tiles pop in, in this order.
  void CreateTiles(bool isCanSelect, bool isSmall, bool defaulSkin);
  /// Behind the tile that was chosen, at whose middle it lies.
  virtual void PlaceHighlight(const AwardTile& tile) = 0;
  const Offer* Chosen() const {
    return selectedIndex >= 0 && selectedIndex < static_cast<int>(offers_.size()) ? &offers_[selectedIndex]
                                                                                  : nullptr;
  }

  float CellWidth = 184, Spacing = 120;
  std::vector<Offer> offers_;
  int selectedIndex = -1;
  engine::Ref<engine::Button> BtnReceive;
  engine::Ref<engine::Object> AwardsRoot;            // parent of the tiles
  engine::Ref<engine::Object> HighlightBgEffectObj;  // lies behind the chosen one
  engine::Ref<engine::Text> BottomTipsTxt;

 private:
  void Choose(AwardTile& tile, const engine::Ref<engine::Object>& shown);
  void ShowFrontEffect(int rare);

  bool touchEnabled = false;  // the tiles are there
  std::string noReceiveTips;
  std::function<void(int)> callback_;
  engine::Ref<engine::CanvasGroup> TouchCanvasGrp;
  std::vector<engine::Ref<engine::Object>> BackRareEffects, FrontRareEffects;  // for rarities from 2
  engine::Ref<engine::Object> CardRarityFrontEffectTrans;
  std::vector<engine::Ref<engine::Object>> back_effects_;  // behind the tiles

  DESCRIBE(ChooseAwardLayer, BaseDialogLayer,
           FIELDS(CellWidth, Spacing, BtnReceive, AwardsRoot, HighlightBgEffectObj, BottomTipsTxt,
                  TouchCanvasGrp, BackRareEffects, FrontRareEffects, CardRarityFrontEffectTrans),
           METHODS(OnClickReceiveBtn, OnClickCloseBtn))
};

/// A few awards side by side. Answers with the item id, 0 for none.
class UISelectItemLayer : public ChooseAwardLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;

 protected:
  int Answer(const Offer* chosen) const override { return chosen ? chosen->itemId : 0; }
  void PlaceHighlight(const AwardTile& tile) override;

 private:
  engine::Ref<engine::Object> CloseBtn;

  DESCRIBE(UISelectItemLayer, ChooseAwardLayer, FIELDS(CloseBtn))
};

/// Moves a horizontal scroll view from page to page: the finger only says in which direction.
class UIMutilAwardScrollRect : public engine::PointerTarget {
 public:
  std::function<void()> LeftMove, RightMove;
  float targetPos_ = 0;  // a normalised position
  float smooting = 5;    // share of the way each second

  uint8_t TakenEvents() const override { return kDrag; }
  bool WantsDrag(engine::Vec2 direction) const override;
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;
  void OnDisable() override { isDrag = false; }
  void Update() override;

 private:
  bool isDrag = false;
  float beginMove_X = 0;
  engine::Ref<engine::ScrollView> sRect;

  DESCRIBE(UIMutilAwardScrollRect, engine::PointerTarget, FIELDS(smooting), OPTIONAL(sRect))
};

/// What an item that lets the player choose has to offer, page by page. Answers with the option's id.
class UISelectAwardLayer : public ChooseAwardLayer {
 public:
  static constexpr Extra<int> ItemIdKey{"ItemId"};
  static constexpr Extra<bool> IsSmall{"isSmall"};

  /// How many of the opened items are used; whoever opens this layer or the merge layer sets it before.
  inline static int ResItemNum = 0;

  void OnEnter(const IntentPtr& intent) override;
  void Update() override;
  void OnClickLeftPage() { TurnTo(CurrPageIndex - 1); }
  void OnClickRightPage() { TurnTo(CurrPageIndex + 1); }
  void OnClickTouchClose() { CloseSelf(); }
  /// The layer's animation calls these: what is left is the moment itself.
  void HideSomeObject();
  void OnAnimFinishEvent();
  void OnAnimHideTitleEvent();
  void OnAnimTitleNumEvent(float seconds);

 protected:
  int Answer(const Offer* chosen) const override { return chosen ? chosen->awardSelectId : 0; }
  void PlaceHighlight(const AwardTile& tile) override;

 private:
  void FillTitle();
  void FillPages();
  void TurnTo(int page);
  void SetScrollButtons();
  int TilesPerPage() const { return std::max(1, Grid->rows) * Col; }

  int Col = 5;
  bool small_ = false;  // two rows share a page
  int itemId_ = 0;
  int PageIndex = 0;      // the number of pages
  int CurrPageIndex = 1;  // from 1
  bool isHideEffect = false;
  double lastTime = 0;  // of the last turned page
  engine::Ref<engine::Text> Title, TextTitleNum;
  engine::Ref<engine::Image> Icon;
  engine::Ref<UINumberAnim> TextTitleNumAnim;
  engine::Ref<engine::GridLayout> Grid;
  engine::Ref<UIMutilAwardScrollRect> uIMutilAwardScrollRect;
  engine::Ref<UIPageView> PageView;
  engine::Ref<engine::Button> BtnLeftScroller, BtnRightScroller;
  engine::Ref<engine::Object> TitleInfo, TitleEffectObj, Btns, BtnTouchClose;
  engine::Ref<engine::Object> NullObj;  // an empty place at the end of the last page

  DESCRIBE(UISelectAwardLayer, ChooseAwardLayer,
           FIELDS(Col, NullObj, Title, TextTitleNum, Icon, TextTitleNumAnim, Grid, uIMutilAwardScrollRect,
                  PageView, BtnLeftScroller, BtnRightScroller, TitleInfo, TitleEffectObj, Btns,
                  BtnTouchClose),
           METHODS(OnClickLeftPage, OnClickRightPage, OnClickTouchClose, HideSomeObject, OnAnimFinishEvent,
                   OnAnimHideTitleEvent, OnAnimTitleNumEvent))
};

}  // namespace Game
