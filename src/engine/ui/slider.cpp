/*
 * Keeps a value within its range and draws it by stretching objects through their anchors. For a
 * slider, a press or drag becomes a share of the track and then a value through SetValue, and
 * LateUpdate places fill and handle from it. The progress bar has no input: two glides chase its
 * value, the trail starting later than the fill.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "engine/core/object.h"
#include "engine/core/world.h"
#include "engine/motion/ease.h"

namespace engine {

DESCRIBED(Slider)
DESCRIBED(ProgressBar)

void SpanWidth(Object* object, float share) {
  if (!object) return;
  // With the horizontal size and place at 0 the width comes from the anchors alone. Height and
  // vertical place are kept.
  const Vec2 min(0, object->AnchorMin().y), max(share, object->AnchorMax().y);
  if (object->AnchorMin() != min || object->AnchorMax() != max) {
    object->SetAnchors(min, max);
    object->SetSizeDelta({0, object->SizeDelta().y});
    object->SetAnchoredPosition({0, object->AnchoredPosition().y});
  }
  object->SetActive(share > 0);
}

float Slider::Fit(float now) const {
  // Rounded before the limits apply, so a limit with a fraction wins: 2.6 with a maximum of 2.5
  // becomes 3, then 2.5.
  if (whole) now = std::round(now);
  return std::clamp(now, std::min(min, max), std::max(min, max));
}

void Slider::SetValueSilently(float now) {
  value = Fit(now);
}

void Slider::SetValue(float now) {
  now = Fit(now);
  if (now == value) return;
  value = now;
  OnValueChanged(value);
}

void Slider::LateUpdate() {
  // The range may run backwards: from 10 to 0 a value of 4 gives -6 / -10, so 0.6. An empty range
  // gives 0 instead of dividing by zero.
  const float share = max != min ? (Fit(value) - min) / (max - min) : 0;
  SpanWidth(Fill.Get(), share);
  if (Handle && Handle->AnchorMin().x != share) {
    Handle->SetAnchors({share, Handle->AnchorMin().y}, {share, Handle->AnchorMax().y});
    Handle->SetAnchoredPosition({0, Handle->AnchoredPosition().y});
  }
  Selectable::LateUpdate();
}

void Slider::MoveTo(const PointerEvent& event) {
  if (!interactable) return;
  const engine::Object* part = Handle ? Handle.Get() : Fill.Get();
  // Handle and fill are anchored inside their parent, so the pointer has to be measured against
  // that same rectangle.
  const engine::Object& track = part && part->Parent() ? *part->Parent() : Object();
  const Rect rect = track.LocalRect();
  if (rect.size.x <= 0) return;
  const float share = std::clamp((event.In(track).x - rect.min.x) / rect.size.x, 0.f, 1.f);
  SetValue(min + (max - min) * share);
}

void Slider::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  MoveTo(event);
}

bool Slider::WantsDrag(Vec2 direction) const {
  return std::abs(direction.x) >= std::abs(direction.y);
}

void Slider::OnDrag(const PointerEvent& event) {
  MoveTo(event);
}

void ProgressBar::Glide::Follow(float target, float delay, float delta) {
  constexpr float kSeconds = 0.25f;
  // A new target starts from what is shown now, and its delay starts over.
  if (target != to) {
    from = shown;
    to = target;
    time = 0;
  }
  if (shown == to) return;
  time += delta;
  // The trail waits 0.3 seconds and arrives after 0.55. Falling from 1 to 0.5, it is halfway in
  // time at 0.425 and shows 0.625.
  const float share = std::clamp((time - delay) / kSeconds, 0.f, 1.f);
  shown = share >= 1 ? to : from + (to - from) * ApplyEase(Ease::OutQuad, share);
}

void ProgressBar::OnEnable() {
  fill_ = trail_ = {value, value, value, 0};
  SpanWidth(Fill.Get(), value);
  SpanWidth(Trail.Get(), value);
}

void ProgressBar::LateUpdate() {
  const float target = std::clamp(value, 0.f, 1.f);
  // Ten seconds outlast delay and glide together, so both arrive in this frame.
  const float delta = glides ? World::Get().Time.delta : 10;
  fill_.Follow(target, 0, delta);
  trail_.Follow(target, 0.3f, delta);
  if (trail_.shown < fill_.shown) trail_ = fill_;  // rising values have no strip
  SpanWidth(Fill.Get(), fill_.shown);
  SpanWidth(Trail.Get(), trail_.shown);
}

}  // namespace engine
