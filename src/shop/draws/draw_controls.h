/*
 * The panel under the pool pages serves one pool at a time: the draw screen points it at another
 * with Init and wraps that change in Fade, out before and in after. Clicks enter through the
 * methods that DESCRIBE lists, while drawn cards, a repeated draw and changed holdings come in as
 * events. A draw is gated by two checks that answer through a callback, because a question to the
 * player may stand in between.
 */
#pragma once

#include <functional>

#include "engine/graphics/canvas.h"
#include "engine/motion/ease.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/shop_events.h"
#include "model/offers/shop_model.h"
#include "model/player/player_events.h"
#include "shop/draws/draw_pool_events.h"

namespace Game {

/// The buttons below the pools: they belong to the one in sight.
class UIDrawCardControls : public engine::Component {
 public:
  /// `index` in ShopModel.
  void Init(int index);
  /// `fadeIn` false: away.
  void Fade(bool fadeIn, bool animated);

  void OnDrawClicked(int type);  // a DrawType
  void OnTipsClicked();
  void OnDrawCardRecordsClicked();

 private:
  static constexpr float FADE_TIME = 0.2f, SCALE_TIME = 0.3f, SCALE_DELAY_TIME = 0.1f, SCALE_FROM = 0;
  static constexpr std::string_view TWEEN_ANIM_ID = "UIDrawCardControl.TweenAnimID";
  using Result = std::function<void(bool)>;

  void ResetUI();
  void InitUI();
  void RefreshRemaining();
  void RefreshTime();
  void RefreshCosts();
  /// Both tell once whether the draw may begin, now or when a question has been answered.
  void CheckCondition(DrawType drawType, Result outVerifyResult);
  void IsEnough(DrawType drawType, Result outVerifyResult);
  void Draw(DrawType type);
  // HearDraw sends this after the cost is taken and the pool updated, so the model is already
  // current here.
  void OnCardsDrawn(int pool);
  void OnDrawCardAgainEvent(int pool, int type);
  void OnRefreshPlayerInfoEvent(int item);

  // The screen calls Init(0) even when the model counts no pools, so code that reads this has to
  // allow for null.
  ShopModel::DrawItemPtr _drawItem;
  engine::Ref<engine::CanvasGroup> Group;
  engine::Ref<engine::Object> TipsObj, RemainingObj, TimeObj, KeyPlate, SingleRedPoint, MultiRedPoint,
      FreeRedPoint;
  engine::Ref<engine::Button> FreeObj, SingleObj, MultiObj;
  engine::Ref<engine::Text> NameText, RemainingText, TimeText, SingleCostText, MultiCostText;
  engine::Ref<engine::Image> SingleCostIcon, MultiCostIcon;
  engine::Ease EaseType = engine::Ease::OutBack;

  // EVENTS takes pairs, a handler and then its event; keep that order when adding one.
  DESCRIBE(UIDrawCardControls, engine::Component,
           FIELDS(Group, NameText, TipsObj, RemainingObj, TimeObj, KeyPlate, FreeObj, SingleObj, MultiObj,
                  SingleRedPoint, MultiRedPoint, FreeRedPoint, RemainingText, TimeText, SingleCostText,
                  MultiCostText, SingleCostIcon, MultiCostIcon, EaseType),
           METHODS(OnDrawClicked, OnTipsClicked, OnDrawCardRecordsClicked),
           EVENTS(OnCardsDrawn, kCardsDrawn, OnDrawCardAgainEvent, kDrawAgain, OnRefreshPlayerInfoEvent,
                  kHoldingsChanged))
};

}  // namespace Game
