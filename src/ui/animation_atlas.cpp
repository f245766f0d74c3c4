/*
 * Computes and applies the in-between states of frame animations, for a transform and for colours.
 * In both, Update advances by the frame's time while IsPlaying is set and then writes m_Current to
 * the target. The Lerp functions blend from a begin state to the frame's own value, with weights
 * taken from that frame's curves. StopAnim does not keep the last state: it puts the target back
 * to a neutral one.
 */
#include "ui/animation_atlas.h"

#include <cmath>

#include "engine/core/world.h"

namespace Game {

namespace {

// Without a curve the progress itself is the weight, which makes the blend linear. A curve that
// yields NaN counts as 0, so the value stays at its beginning.
float Weight(const engine::Curve& curve, float percent) {
  const float weight = curve.Empty() ? percent : curve.At(percent);
  return std::isnan(weight) ? 0 : weight;
}

float Mix(float from, float to, float weight) {
  // The weight is not clamped, so a curve may overshoot: from 10 to 20 with weight 1.5 gives 25.
  return to * weight + from * (1 - weight);
}

}  // namespace

engine::Curve StraightCurve() {
  return engine::Curve({{0, 0, 0, 1}, {1, 1, 1, 0}});
}

void AnimationAtlas::ResetAnim() {
  m_FrameIndex = 0;
  PassTime = 0;
}

// ---------------------------------------------------------------- place

engine::Vec3 Vector3AnimationFrameValue::Lerp(engine::Vec3 beginData,
                                              const Vector3AnimationFrameValue& curFrame, float percent) {
  const engine::Vec3& to = curFrame.m_FrameVarData;
  // Each axis has its own curve, so x may already have arrived while y still moves.
  return {Mix(beginData.x, to.x, Weight(curFrame.m_CurveX, percent)),
          Mix(beginData.y, to.y, Weight(curFrame.m_CurveY, percent)),
          Mix(beginData.z, to.z, Weight(curFrame.m_CurveZ, percent))};
}

PlaceState TransformAnimationFrame::Blend(const PlaceState& begin, float percent) const {
  return {Vector3AnimationFrameValue::Lerp(begin.position, framePosition, percent),
          Vector3AnimationFrameValue::Lerp(begin.euler, frameEulerAngle, percent),
          Vector3AnimationFrameValue::Lerp(begin.scale, frameScale, percent)};
}

void TransformAnimationAtlas::Apply() const {
  if (!TargetTransform) return;
  TargetTransform->SetLocalPosition(m_Current.position);
  const engine::Quat turn = engine::FromEuler(m_Current.euler);
  // One NaN among the four parts makes the whole sum NaN, so a single test covers them all. A
  // broken turn is replaced by a fixed one before it reaches the transform.
  const bool broken = std::isnan(turn.x + turn.y + turn.z + turn.w);
  TargetTransform->SetLocalRotation(broken ? engine::Quat(1, 0, 0, 0) : turn);
  TargetTransform->SetLocalScale(m_Current.scale);
}

void TransformAnimationAtlas::StopAnim() {
  AnimationAtlas::StopAnim();
  IsPlaying = false;
  if (TargetTransform) TargetTransform->ResetLocal();
}

void TransformAnimationAtlas::Update() {
  if (!IsPlaying) return;
  Advance(engine::World::Get().Time.delta);
  Apply();
}

// ---------------------------------------------------------------- colour

engine::Color ColorAnimationFrameValue::Lerp(engine::Color beginData,
                                             const ColorAnimationFrameValue& curFrame, float percent) {
  const engine::Color& to = curFrame.m_FrameVarData;
  // Red, green and blue share one weight, while alpha follows its own curve and can fade at
  // another pace.
  const float rgb = Weight(curFrame.m_CurveRGB, percent);
  return {Mix(beginData.r, to.r, rgb), Mix(beginData.g, to.g, rgb), Mix(beginData.b, to.b, rgb),
          Mix(beginData.a, to.a, Weight(curFrame.m_CurveA, percent))};
}

void ColorAnimationAtlas::Awake() {
  FrameAtlas::Awake();
  UpdateActiveObjList();
}

void ColorAnimationAtlas::UpdateActiveObjList() {
  // Without a target set, the component colours its own object.
  if (!Target) Target = Object();
  targets_.Collect(*Target, type, IsChangeChildren);
}

void ColorAnimationAtlas::StopAnim() {
  AnimationAtlas::StopAnim();
  IsPlaying = false;
  LerpColor = m_Begin = m_Current = engine::Color::White;
  // Called by hand, since Update does nothing once IsPlaying is false and the white would not
  // reach the targets.
  UpdateColor();
}

void ColorAnimationAtlas::Update() {
  if (!IsPlaying) return;
  Advance(engine::World::Get().Time.delta);
  LerpColor = m_Current;
  UpdateColor();
}

}  // namespace Game
