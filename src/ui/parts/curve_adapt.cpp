/*
 * Moves a clock back or forth, turns it into a value along a curve and hands that to DoUpdate,
 * where subclasses paint colours, change sprites or move the object. Enabling restarts the clock;
 * disabling shows the begin value again. The end of a pass is handled after drawing, by stopping,
 * wrapping or turning round.
 */
#include "ui/parts/curve_adapt.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"

namespace Game {

DESCRIBED(CurveAdapt)
DESCRIBED(SpriteFrameAnimation)
DESCRIBED(TransformAnimation)

void CurveAdapt::OnEnable() {
  PassTime = 0;
  IsPlaying = true;
  Reback = 1;
}

void CurveAdapt::OnReset() {
  PassTime = 0;
  DoUpdate(BeginValue);
}

void CurveAdapt::Update() {
  if (!IsPlaying) return;
  const engine::Time& time = engine::World::Get().Time;
  if (IsPlayByTime)
    PassTime += (IsUseUnScaleTime ? time.real_delta : time.delta) * static_cast<float>(Reback);
  // Without a duration the value goes straight to the end.
  const float at = TotalTime > 0 ? PassTime / TotalTime : 1;
  DoUpdate(BeginValue + (EndValue - BeginValue) * std::clamp(Curve.At(at), 0.f, 1.f));

  if (PassTime >= TotalTime) {
    if (AnimType == Pingpong) {
      // The overshoot is mirrored: 1.2 of 1 second becomes 0.8, running backwards. No signal is
      // sent until the clock is back below 0.
      PassTime = TotalTime - (PassTime - TotalTime);
      Reback = -1;
      return;
    }
    if (AnimType == Once) IsPlaying = false;
    if (AnimType == Loop) {
      // Keeps the surplus, so that loops do not drift.
      PassTime -= TotalTime;
      Reback = 1;
    }
    OnPassEnd(this);
  } else if (PassTime < 0) {
    PassTime = -PassTime;
    Reback = 1;
    OnPassEnd(this);
  }
}

namespace Tools::Common {

void ColorAnimation::Start() {
  targets_.Collect(Object(), type, IsChangeChildren);
}

void ColorAnimation::DoUpdate(float CurValue) {
  const float v = std::clamp(CurValue, 0.f, 1.f);
  const auto mix = [v](float from, float to) { return from + (to - from) * v; };
  lerpColor = {mix(startColor.r, endColor.r), mix(startColor.g, endColor.g), mix(startColor.b, endColor.b),
               mix(startColor.a, endColor.a)};
  targets_.Paint(lerpColor);
}

}  // namespace Tools::Common

void SpriteFrameAnimation::Awake() {
  for (const std::string& name : FramesName) sprite_.push_back(engine::FindSprite(name));
}

void SpriteFrameAnimation::DoUpdate(float CurValue) {
  if (sprite_.empty()) return;
  // With 4 sprites, 0.5 gives index 2. A value of 1 gives 4, which is out of range, so the sprite
  // shown before stays.
  CurKey = static_cast<int>(std::floor(static_cast<float>(sprite_.size()) * CurValue));
  auto* renderer = Get<engine::SpriteRenderer>();
  if (renderer && CurKey >= 0 && CurKey < static_cast<int>(sprite_.size()))
    renderer->sprite = sprite_[CurKey];
}

void TransformAnimation::DoUpdate(float CurValue) {
  const float v = std::clamp(CurValue, 0.f, 1.f);
  if (IsUpdatePosition) Object().SetLocalPosition(startPosition + (endPosition - startPosition) * v);
  // Angles are blended as plain numbers: half way from 0 to 350 is 175, not the short way round.
  if (IsUpdateRotation) Object().SetLocalEuler(startEulerAngle + (endEulerAngle - startEulerAngle) * v);
  if (IsUpdateScale) Object().SetLocalScale(startScale + (endScale - startScale) * v);
}

}  // namespace Game

namespace Game::Tools::Common {

DESCRIBED(ColorAnimation)

}  // namespace Game::Tools::Common
