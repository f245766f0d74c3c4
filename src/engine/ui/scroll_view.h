#pragma once

#include "engine/core/signal.h"
#include "engine/ui/pointer.h"

namespace engine {

enum class ScrollEdge { Elastic, Clamped, Free };    // what happens at the ends of the content
bool Parse(std::string_view text, ScrollEdge& out);  // "elastic"

/// Moves its content under a window of its own size. A Mask on its object cuts off what sticks out.
class ScrollView : public PointerTarget {
 public:
  bool horizontal = false, vertical = true;
  ScrollEdge edge = ScrollEdge::Elastic;
  bool inertia = true;
  float deceleration = 0.135f;  // the part of the speed that is left after a second
  Vec2 velocity{0};             // design pixels a second, x to the right, y up
  Signal<Vec2> OnScroll;        // the normalised position, whenever the content has moved
  Signal<const PointerEvent&> OnDragBegins, OnDragEnds;
  Ref<engine::Object> Content;
  Ref<engine::Object> Bar;  // shows inside its parent which part is in sight; both hide when all is

  /// Each axis from 0 (left, bottom) to 1 (right, top).
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  void StopMovement() { velocity = Vec2(0); }
  void ScrollToStart();  // the content's upper left corner, at rest
  bool Dragging() const { return dragging_; }
  Vec2 ViewSize() const { return Object().Size(); }
  /// As large as it is seen: texts are laid out at double size and half scale.
  Vec2 ContentSize() const { return Content->Size() * Vec2(Content->LocalScale()); }

  /// How far the content's upper left corner stands outside the view, in design pixels: x to the left, y up.
  Vec2 Offset() const;
  void SetOffset(Vec2 offset);

  uint8_t TakenEvents() const override { return kDrag | kWheel; }
  void OnTouch(const PointerEvent& event) override;
  bool WantsDrag(Vec2 direction) const override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnWheel(const PointerEvent& event) override;
  void OnDisable() override;
  void LateUpdate() override;

  DESCRIBE(ScrollView, PointerTarget, FIELDS(horizontal, vertical, edge, inertia, deceleration, OnScroll),
           OPTIONAL(Content, Bar))

 protected:
  /// How far an offset lies beyond the ends.
  Vec2 Beyond(Vec2 offset) const;
  /// Where it wants to come to rest, if not where it is.
  virtual bool FindRest(Vec2& offset) { return false; }
  /// The content was moved under the finger or a running motion, which has to go on from there.
  void Shifted(Vec2 by) { grabbed_offset_ += by; }

 private:
  void ShowBar();

  bool dragging_ = false;
  Vec2 grabbed_{0}, grabbed_offset_{0}, last_offset_{0};
};

}  // namespace engine
