/*
 * Moves the content by its anchored position, pushed by a finger, the wheel or the speed left over
 * from a drag. Positions are handled as an offset that is read afresh from where the content
 * stands, so a move made elsewhere is picked up too. Drag calls place the content at once;
 * LateUpdate measures the speed while the finger is down, and glides, springs back or settles once
 * it is gone. It ends by raising OnScroll and fitting the bar, after the frame's motion is done.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/core/object.h"
#include "engine/core/world.h"
#include "engine/ui/names.h"

namespace engine {

DESCRIBED(ScrollView)
namespace {

constexpr float kSlowest = 8;      // design pixels a second, below which it stands still
constexpr float kReturnRate = 14;  // how quickly it comes back or to rest, as a share of the way each second

/// Pulled beyond the end it follows less and less.
float Rubber(float beyond, float view) {
  if (beyond == 0 || view <= 0) return 0;
  // Starts at 0.55 of the pull and nears one view size without reaching it: 100 beyond in a view
  // of 400 gives 1 - 1 / 1.1375, about 0.12, times 400, so 48.
  return (1 - 1 / (std::abs(beyond) * 0.55f / view + 1)) * view * (beyond < 0 ? -1.f : 1.f);
}

}  // namespace

bool Parse(std::string_view text, ScrollEdge& out) {
  return ParseName(text, {"elastic", "clamped", "free"}, out);
}

Vec2 ScrollView::Offset() const {
  if (!Content) return Vec2(0);
  const Rect view = Object().LocalRect(), rect = Content->LocalRect();
  // The content's position is taken as lying in the view's own units. The scale counts because the
  // corner is measured from the content's pivot in unscaled units.
  const Vec2 corner =
      Vec2(Content->LocalPosition()) + Vec2(rect.min.x, rect.Max().y) * Vec2(Content->LocalScale());
  return {view.min.x - corner.x, corner.y - view.Max().y};
}

void ScrollView::SetOffset(Vec2 offset) {
  if (!Content) return;
  const Vec2 by = offset - Offset();
  if (std::abs(by.x) + std::abs(by.y) < 1e-4f) return;
  // A larger offset moves the content left in x but up in y, hence the two signs. Working with the
  // difference leaves anchors and pivot out of it.
  Content->SetAnchoredPosition(Content->AnchoredPosition() + Vec2(-by.x, by.y));
}

Vec2 ScrollView::Beyond(Vec2 offset) const {
  if (!Content) return Vec2(0);
  // Content 300 high in a view of 100 has a room of 200: an offset of 230 lies 30 beyond, one of
  // -10 lies -10 beyond. Content smaller than the view has negative room, which is raised to 0, so
  // it rests at the start.
  const Vec2 room = ContentSize() - ViewSize();
  // A column that is narrower than the view stands where it was put.
  const Vec2 least(horizontal ? 0 : std::min(room.x, 0.f), 0);
  return offset - glm::clamp(offset, least, glm::max(room, Vec2(0)));
}

Vec2 ScrollView::NormalizedPosition() const {
  if (!Content) return {0, 1};
  const Vec2 room = ContentSize() - ViewSize(), offset = Offset();
  // y is turned round, as offsets grow downwards: 50 of 200 gives 0.75. During an elastic pull the
  // result can leave 0 to 1.
  return {room.x > 0 ? offset.x / room.x : 0, room.y > 0 ? 1 - offset.y / room.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  if (!Content) return;
  const Vec2 room = glm::max(ContentSize() - ViewSize(), Vec2(0)), offset = Offset();
  velocity = Vec2(0);
  // An axis that may not scroll keeps the offset it has.
  SetOffset({horizontal ? position.x * room.x : offset.x, vertical ? (1 - position.y) * room.y : offset.y});
}

void ScrollView::ScrollToStart() {
  velocity = Vec2(0);
  SetOffset(Vec2(0));
}

bool ScrollView::WantsDrag(Vec2 direction) const {
  return std::abs(direction.x) > std::abs(direction.y) ? horizontal : vertical;
}

void ScrollView::OnTouch(const PointerEvent&) {
  velocity = Vec2(0);
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  if (!horizontal && !vertical) return;
  dragging_ = true;
  grabbed_ = event.In(Object());
  // The drag is worked out from this start, not from step to step, so the rubber sees the whole
  // pull and rounding does not add up.
  grabbed_offset_ = Offset();
  OnDragBegins(event);
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!dragging_) return;
  const Vec2 way = event.In(Object()) - grabbed_;
  Vec2 offset = Offset();
  if (horizontal) offset.x = grabbed_offset_.x - way.x;
  if (vertical) offset.y = grabbed_offset_.y + way.y;
  if (edge != ScrollEdge::Free) {
    const Vec2 beyond = Beyond(offset), view = ViewSize();
    // Back to the end first; elastic then adds the softened part of the pull, clamped adds
    // nothing.
    offset -= beyond;
    if (edge == ScrollEdge::Elastic) offset += Vec2(Rubber(beyond.x, view.x), Rubber(beyond.y, view.y));
  }
  SetOffset(offset);
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
  if (!dragging_) return;
  dragging_ = false;
  OnDragEnds(event);
}

void ScrollView::OnWheel(const PointerEvent& event) {
  const int axis = vertical ? 1 : 0;
  // Content is tested first because ContentSize follows it unchecked. The search starts at the
  // parent, or this view would find itself.
  if (Content && ContentSize()[axis] <= ViewSize()[axis] && Object().Parent())
    if (auto* around = Object().Parent()->GetAbove<ScrollView>())
      return around->OnWheel(event);  // nothing to move here
  if (!horizontal && !vertical) return;
  constexpr float kStep = 60;
  const Vec2 step = vertical ? Vec2(0, -event.wheel * kStep) : Vec2(-event.wheel * kStep, 0);
  const Vec2 offset = Offset() + step;
  velocity = Vec2(0);
  OnDragBegins(event);  // for those who follow the player's hand, a turn is a short pull
  // The wheel stops hard at the ends, whatever the edge setting.
  SetOffset(offset - Beyond(offset));
  OnDragEnds(event);
}

void ScrollView::OnDisable() {
  // Without this a view switched off in mid-drag would still count as held when it comes back.
  // Drag calls that arrive later are ignored, and OnDragEnds is not raised.
  dragging_ = false;
  velocity = Vec2(0);
}

void ScrollView::LateUpdate() {
  const float delta = World::Get().Time.real_delta;
  // Also keeps the division by delta below from being one by zero.
  if (!Content || delta <= 0) return;
  Vec2 offset = Offset();
  if (dragging_) {
    const Vec2 moved = (offset - last_offset_) / delta;
    // At 60 frames a second a sixth of the new speed is mixed in. A finger that holds still before
    // it lets go thus drains the speed, and the content is not thrown.
    velocity = glm::mix(velocity, Vec2(-moved.x, moved.y), std::min(delta * 10, 1.f));
  } else {
    Vec2 rest = offset;
    const bool has_rest = FindRest(rest);
    const Vec2 before = offset;
    const Vec2 beyond = edge == ScrollEdge::Free ? Vec2(0) : Beyond(offset);
    for (int axis = 0; axis < 2; ++axis) {
      const float sign = axis == 0 ? -1.f : 1.f;
      // A place to rest goes before the spring at the ends, and both go before inertia, whose
      // speed they wipe out.
      if (has_rest || beyond[axis] != 0) {
        const float way = has_rest ? rest[axis] - offset[axis] : -beyond[axis];
        // The exponential makes the return independent of the frame rate: at 60 frames a second it
        // covers about 21% of the way left. The last half pixel is taken in one step, or it would
        // creep on.
        offset[axis] += std::abs(way) < 0.5f ? way : way * (1 - std::exp(-kReturnRate * delta));
        velocity[axis] = 0;
      } else if (inertia && std::abs(velocity[axis]) > kSlowest) {
        // At 0.135 a speed of 1000 has fallen to 135 after a second, however many frames that
        // took.
        velocity[axis] *= std::pow(deceleration, delta);
        offset[axis] += sign * velocity[axis] * delta;
      } else {
        velocity[axis] = 0;
      }
    }
    // An elastic view may glide past its end here and is brought back from the next frame on; a
    // clamped one is cut off in the same frame.
    if (edge == ScrollEdge::Clamped) offset -= Beyond(offset);
    if (offset != before) SetOffset(offset);
  }
  offset = Offset();
  if (glm::length(offset - last_offset_) > 1e-3f) {
    // Stored before the event, so that a listener who moves the content causes a new event in the
    // next frame.
    last_offset_ = offset;
    OnScroll(NormalizedPosition());
  }
  ShowBar();
}

void ScrollView::ShowBar() {
  if (!Bar) return;
  const int axis = vertical ? 1 : 0;
  const float whole = ContentSize()[axis], view = ViewSize()[axis];
  const bool needed = whole > view + 0.5f;
  Bar->Parent()->SetActive(needed);
  if (!needed) return;
  // A view of 100 on content of 400 gives a share of 0.25: at the top the bar spans 0.75 to 1,
  // halfway 0.375 to 0.625. The lower limit keeps it visible on very long content.
  const float share = std::max(view / whole, 0.06f);
  const float at = std::clamp(axis == 1 ? NormalizedPosition().y : NormalizedPosition().x, 0.f, 1.f);
  Vec2 min = Bar->AnchorMin(), max = Bar->AnchorMax();
  min[axis] = at * (1 - share);
  max[axis] = min[axis] + share;
  if (Bar->AnchorMin() == min && Bar->AnchorMax() == max) return;
  Bar->SetAnchors(min, max);
  Vec2 delta = Bar->SizeDelta(), place = Bar->AnchoredPosition();
  // With size and place at 0 on this axis the anchors alone decide the bar's length; the other
  // axis keeps its own.
  delta[axis] = place[axis] = 0;
  Bar->SetSizeDelta(delta);
  Bar->SetAnchoredPosition(place);
}

}  // namespace engine
