/*
 * Passes one announcement at a time through a strip that fades in and out. StartIfAvailable takes
 * a valid one, or else the next to come, and sets a repeating timer. ScrollIfAvailable scrolls it
 * while it is valid; after that FadeOutAndStart stops everything and chooses anew.
 */
#include "lobby/panels/ui_scroll_banner.h"

#include <algorithm>

#include "engine/motion/tween.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(UIScrollBanner)

namespace {
constexpr const char* kTimer = "ScrollIfAvailable";
}  // namespace

void UIScrollBanner::Awake() {
  CanvasGrp->alpha = 0;
  StartIfAvailable();
}

void UIScrollBanner::StartIfAvailable() {
  const MarqueeModel& model = Singleton<MarqueeModel>::Ref();
  int64_t delay = 0;
  const MarqueeModel::Marquee* next = model.GetFirstValidMarquee();
  if (!next) {
    ScrollObj->SetActive(false);
    next = model.GetUpcomingMarquee(delay);
  }
  _marquee.reset();
  if (!next) return;
  _marquee = *next;
  ContentTxt->SetText(_marquee->msg);
  // The floor of 1 keeps a zero or negative interval from reaching the repeating timer.
  const auto interval = static_cast<float>(std::max(1, _marquee->interval));
  Invoke(kTimer, static_cast<float>(delay), interval, [this] { ScrollIfAvailable(); });
}

void UIScrollBanner::ScrollIfAvailable() {
  if (!_marquee || !MarqueeModel::IsValid(*_marquee)) return FadeOutAndStart();
  ScrollObj->SetActive(true);
  // A long one ends before it begins again.
  if (!engine::IsTweening(SCROLL_ANIM_ID)) Scroll();
}

void UIScrollBanner::Scroll() {
  if (ContentTxt->text.empty()) return;
  engine::Object& words = ContentTxt->Object();
  words.SetLocalPosition({HALF_MASK_WIDTH, words.LocalPosition().y, 0});
  if (CanvasGrp->alpha < 1) engine::FadeTo(*CanvasGrp, 1, FADE_TIME);
  const float way = ContentTxt->PreferredWidth() + HALF_MASK_WIDTH;
  // A message 500 wide has a way of 850: it moves from 350 to -850 in about 25.5 seconds, so
  // longer texts take longer.
  engine::MoveLocalTo(words, engine::Axis::X, -way, way / MOVE_ANIM_SPEED)
      .SetEase(engine::Ease::Linear)
      .SetWholeUnits()
      .SetId(SCROLL_ANIM_ID)
      .OnComplete(this, [this] { engine::FadeTo(*CanvasGrp, 0, FADE_TIME); });
}

void UIScrollBanner::FadeOutAndStart() {
  CancelInvoke(kTimer);
  engine::KillTweens(SCROLL_ANIM_ID);
  engine::FadeTo(*CanvasGrp, 0, FADE_TIME).OnComplete(this, [this] {
    ScrollObj->SetActive(false);
    StartIfAvailable();
  });
}

}  // namespace Game
