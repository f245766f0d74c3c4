/*
 * Holds one announcement at a time for a strip in the lobby and scrolls it by a repeating timer,
 * until it expires or the model's events make it choose again.
 */
#pragma once

#include <optional>

#include "engine/graphics/canvas.h"
#include "engine/ui/text.h"
#include "model/player/marquee_model.h"

namespace Game {

/// The strip across the lobby in which announcements pass by.
class UIScrollBanner : public engine::Component {
 public:
  void Awake() override;

 private:
  // An update or a removal ends whatever is passing, even an announcement it does not concern, and
  // chooses anew.
  void OnMarqueeChangedEvent() { FadeOutAndStart(); }
  void StartIfAvailable();
  void ScrollIfAvailable();
  void Scroll();
  void FadeOutAndStart();

  static constexpr const char* SCROLL_ANIM_ID = "UIScrollBanner.ScrollAnimID";
  static constexpr float HALF_MASK_WIDTH = 350, MOVE_ANIM_SPEED = 33.333332f, FADE_TIME = 0.4f;

  engine::Ref<engine::Object> ScrollObj;
  engine::Ref<engine::CanvasGroup> CanvasGrp;
  engine::Ref<engine::Text> ContentTxt;
  std::optional<MarqueeModel::Marquee> _marquee;  // the one in hand

  DESCRIBE(UIScrollBanner, engine::Component, FIELDS(ScrollObj, CanvasGrp, ContentTxt),
           EVENTS(OnMarqueeChangedEvent, kMarqueeUpdated, OnMarqueeChangedEvent, kMarqueeRemoved))
};

}  // namespace Game
