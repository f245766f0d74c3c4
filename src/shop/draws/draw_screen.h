#pragma once

#include <set>

#include "engine/motion/tween.h"
#include "net/connection_events.h"
#include "shop/draws/draw_controls.h"
#include "shop/draws/draw_pool_events.h"
#include "shop/draws/draw_pool_page.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/page_view.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// The card draw: a page for each pool, and below them the buttons of the one in sight.
class UILobbyDrawCardsLayer : public TitledLayer {
 public:
  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  /// DialogExtra::kCurrency names the pool to begin with.
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;
  void OnExit() override;

  void OnPreviousClicked() { Turn(-1); }
  void OnNextClicked() { Turn(+1); }
  /// The next page, and after the last one the first.
  void AutoNext();

 private:
  static constexpr float FLIP_ANIM_DURATION = 0.8f, INSERT_ANIM_POS = 0.3f;
  static constexpr std::string_view FLIP_ANIM_ID = "UILobbyDrawCardsLayer.FlipAnimID";

  int PageCount() const { return Singleton<ShopModel>::Ref().Count(); }
  engine::Object* MakePage(engine::ListView& list, int index) const;
  engine::Routine Build(int index);
  void GotoPageIndex(int index);
  void RefreshUI();
  void Turn(int by);
  void TurnTo(int page);
  void Flip();
  void StopFlip() { engine::KillTweens(FLIP_ANIM_ID); }
  void SetAllowFlip(bool allow);
  void SetFlipButtons();
  void SetControls(int index);
  void FadeControls(bool fadeIn, bool animated) { Controls->Fade(fadeIn, animated); }
  void OnBeginDrag(const engine::PointerEvent& event);
  void OnEndDrag(int nearestItemIndex);
  void OnSnapNearestChanged(int index);
  void SetItemRedPointState(int index);
  void OnRefreshEvent() { RefreshUI(); }
  void OnInvalidEvent();

  int _pageIndex = 0;
  int _fadeIndex = -1;  // the page whose buttons are shown
  bool _allowFlip = true, _fadeOut = false;
  std::set<int> _redPointList;  // pools that he has looked at
  engine::Ref<ScrollPageAnimation> Pages;
  engine::Ref<engine::ListView> List;
  engine::Ref<engine::CanvasGroup> Touches;  // of the list
  engine::Ref<UIDrawCardControls> Controls;
  engine::Ref<engine::Object> PreviousObj, NextObj;
  engine::Curve FlipCurve;

  DESCRIBE(UILobbyDrawCardsLayer, TitledLayer,
           FIELDS(Pages, List, Touches, Controls, PreviousObj, NextObj, FlipCurve),
           METHODS(OnPreviousClicked, OnNextClicked, AutoNext),
           EVENTS(OnRefreshEvent, kDrawPoolsChanged, OnRefreshEvent, kDrawPoolSoldOut, OnInvalidEvent,
                  kDrawPoolEnded, OnRefreshEvent, kReconnected))
};

}  // namespace Game
