/*
 * Scales objects to the room their parent offers. Two components check every frame and write only
 * on a change; the third compares the parent's size version. Scaling leaves an object's own size
 * alone, so the result does not feed back into the next measurement.
 */
#include "ui/parts/fits_parent.h"

#include <algorithm>

#include "engine/core/object.h"
#include "foundation/constant.h"

namespace Game {

DESCRIBED(FitsParent)
DESCRIBED(FitsTallWindow)
DESCRIBED(FillsHeight)

void FitsParent::LateUpdate() {
  const engine::Object* parent = Object().Parent();
  const engine::Vec2 size = Object().Size();
  if (!parent || size.x <= 0 || size.y <= 0) return;
  const engine::Vec2 room = parent->Size() / size;
  // The tighter side decides: 100 x 200 in 300 x 300 gives 1.5, within the limits.
  const float scale = std::clamp(std::min(room.x, room.y), Least, Most);
  if (Object().LocalScale().x != scale) Object().SetLocalScale(scale);
}

void FitsTallWindow::LateUpdate() {
  constexpr float kBeside = 120;  // stays free at both sides together
  const engine::Object* parent = Object().Parent();
  if (!parent || Object().AnchorMin() != Object().AnchorMax() || Object().Size().x <= 0) return;
  const float taller = std::max(1.f, parent->Size().y / Constant::DesignResolution.y);
  const float room = std::min(taller, (parent->Size().x - kBeside) / Object().Size().x);
  const float scale = std::clamp(room, 1.f, Most);
  if (Object().LocalScale().x != scale) Object().SetLocalScale(scale);
  if (!Stretches) return;
  // Kept from the first pass, as the size is overwritten below. With taller 1.3 and scale 1.15,
  // the height drawn is still 1.3 times this one.
  if (height_ == 0) height_ = Object().Size().y;
  const engine::Vec2 size(Object().Size().x, height_ * taller / scale);
  if (Object().Size() != size) Object().SetSize(size);
}

void FillsHeight::Awake() {
  // Read before the anchors change, which may alter the size.
  height_ = Object().Size().y;
  constexpr engine::Vec2 kUpperLeft{0, 1};
  Object().SetAnchors(kUpperLeft, kUpperLeft);
  Object().SetPivot(kUpperLeft);
  Object().SetAnchoredPosition(engine::Vec2(0));
  Fit();
}

void FillsHeight::Fit() {
  const engine::Object* parent = Object().Parent();
  if (!parent || height_ <= 0 || parent->SizeVersion() == seen_) return;
  seen_ = parent->SizeVersion();
  const engine::Vec2 room = parent->Size();
  const float scale = std::clamp(room.y / height_, 1.f, Most);
  Object().SetLocalScale(scale);
  // Dividing by the scale makes the drawn width match the parent. For a height of 1000 in 1000 x
  // 1500 with Most at 1.2, the size is about 833 x 1250.
  Object().SetSize({room.x / scale, std::max(height_, room.y / scale)});
}

}  // namespace Game
