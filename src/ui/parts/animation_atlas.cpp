/*
 * Turns the text form of animations into frames and plays them on a target. SplitAnimations cuts
 * the text into names and frame texts, and a Parse for each frame type reads the values. While
 * playing, Update has the shared Advance blend from where the last frame ended into current_, then
 * writes current_ to the target. The Lerp methods do the blending, with a weight for each axis, or
 * one for RGB and one for alpha.
 */
#include "ui/parts/animation_atlas.h"

#include <cmath>
#include <utility>

#include "engine/core/world.h"
#include "engine/motion/ease.h"

namespace Game {

DESCRIBED(AnimationAtlas)
DESCRIBED(TransformAnimationAtlas)
DESCRIBED(ColorAnimationAtlas)

namespace {

// Without a curve the weight is the percent itself. A NaN weight becomes 0, which holds the value
// the frame began with.
float Weight(const FrameCurve& curve, float percent) {
  const float weight = curve ? curve->At(percent) : percent;
  return std::isnan(weight) ? 0 : weight;
}

// The weight is not clamped, so a curve that overshoots carries the value past `to`.
float Mix(float from, float to, float weight) {
  return to * weight + from * (1 - weight);
}

}  // namespace

void AnimationAtlas::ResetAnim() {
  frameIndex_ = 0;
  PassTime = 0;
}

// ---------------------------------------------------------------- text

namespace {

std::string_view Trim(std::string_view text) {
  const size_t from = text.find_first_not_of(" \t\r\n");
  return from == text.npos ? "" : text.substr(from, text.find_last_not_of(" \t\r\n") + 1 - from);
}

/// Takes the part before `separator` off the text.
std::string_view Next(std::string_view& text, char separator) {
  const size_t end = std::min(text.find(separator), text.size());
  const std::string_view part = Trim(text.substr(0, end));
  text.remove_prefix(std::min(end + 1, text.size()));
  return part;
}

std::string_view NextWord(std::string_view& text) {
  text = Trim(text);
  const size_t end = std::min(text.find_first_of(" \t\r\n"), text.size());
  const std::string_view word = text.substr(0, end);
  text.remove_prefix(end);
  return word;
}

bool Number(std::string_view text, float& out) {
  double number = 0;
  if (!engine::ParseText(text, number)) return false;
  out = static_cast<float>(number);
  return true;
}

/// An ease as a drawn line, close enough for the eye.
bool EaseCurve(std::string_view name, FrameCurve& out) {
  constexpr int kSteps = 16;
  engine::Ease ease;
  if (!Parse(name, ease)) return false;
  const auto at = [ease](float t) { return engine::ApplyEase(ease, std::clamp(t, 0.f, 1.f)); };
  engine::Curve drawn;
  for (int i = 0; i <= kSteps; ++i) {
    const float t = static_cast<float>(i) / kSteps, near = 0.01f;
    // The slope is measured 0.01 to either side. At t = 0 the window is cut to 0 to 0.01, so the
    // divisor is 0.01 there instead of 0.02.
    const float slope = (at(t + near) - at(t - near)) / (std::min(t + near, 1.f) - std::max(t - near, 0.f));
    drawn.keys.push_back({t, at(t), slope, slope});
  }
  out = std::make_shared<engine::Curve>(std::move(drawn));
  return true;
}

}  // namespace

// The frame texts are views into `text`, which must outlive the use of `out`. Blank text succeeds
// with no animations. Without a ':' the head takes everything, no frames are left and the result
// is false.
bool SplitAnimations(std::string_view text, std::vector<FrameTexts>& out) {
  while (!Trim(text).empty()) {
    std::string_view animation = Next(text, '|');
    std::string_view head = Next(animation, ':');
    FrameTexts& made = out.emplace_back();
    made.name = NextWord(head);
    made.loops = NextWord(head) == "loop";
    while (!animation.empty()) made.frames.push_back(Next(animation, ';'));
    if (made.name.empty() || made.frames.empty()) return false;
  }
  return true;
}

bool Parse(std::string_view text, TransformAnimationFrame& out) {
  std::string_view rest = text;
  // The time is optional: in "x 5" the first word is no number, so it stays in `text` and the
  // frame lasts 0 seconds.
  if (Number(NextWord(rest), out.FramesTotalTime))
    text = rest;
  else
    out.FramesTotalTime = 0;
  engine::Vec3& place = out.framePosition.frameVarData_;
  engine::Vec3& turn = out.frameEulerAngle.frameVarData_;
  engine::Vec3& scale = out.frameScale.frameVarData_;
  const std::pair<std::string_view, float*> kWords[] = {
      {"x", &place.x},     {"y", &place.y},     {"z", &place.z},       {"turn", &turn.z},
      {"turn-x", &turn.x}, {"turn-y", &turn.y}, {"scale-x", &scale.x}, {"scale-y", &scale.y},
  };
  // Values not named keep what `out` came with, so a fresh frame is expected. Later words win:
  // "scale 2 scale-x 3" gives 3, 2, 2.
  while (!Trim(text).empty()) {
    const std::string_view word = NextWord(text), value = NextWord(text);
    if (word == "ease") {
      FrameCurve curve;
      if (!EaseCurve(value, curve)) return false;
      // All nine slots share one curve, which lets Lerp compare pointers and evaluate it once.
      for (Vector3AnimationFrameValue* part : {&out.framePosition, &out.frameEulerAngle, &out.frameScale})
        part->curveX_ = part->curveY_ = part->curveZ_ = curve;
    } else if (word == "scale") {
      float all = 1;
      if (!Number(value, all)) return false;
      scale = engine::Vec3(all);
    } else {
      const auto* found = std::ranges::find(kWords, word, [](const auto& row) { return row.first; });
      if (found == std::end(kWords) || !Number(value, *found->second)) return false;
    }
  }
  return true;
}

bool Parse(std::string_view text, ColorAnimationFrame& out) {
  ColorAnimationFrameValue& value = out.frameColor;
  if (!Number(NextWord(text), out.FramesTotalTime) || !Parse(NextWord(text), value.frameVarData_))
    return false;
  const std::string_view word = NextWord(text);
  if (word.empty()) return true;
  if (word != "ease" || !EaseCurve(NextWord(text), value.curveRGB_)) return false;
  value.curveA_ = value.curveRGB_;
  return true;
}

// ---------------------------------------------------------------- place

engine::Vec3 Vector3AnimationFrameValue::Lerp(engine::Vec3 beginData,
                                              const Vector3AnimationFrameValue& curFrame, float percent) {
  const engine::Vec3& to = curFrame.frameVarData_;
  const FrameCurve& first = curFrame.curveX_;  // mostly that of all three
  const float x = Weight(first, percent);
  const float y = curFrame.curveY_ == first ? x : Weight(curFrame.curveY_, percent);
  const float z = curFrame.curveZ_ == first ? x : Weight(curFrame.curveZ_, percent);
  return {Mix(beginData.x, to.x, x), Mix(beginData.y, to.y, y), Mix(beginData.z, to.z, z)};
}

// Angles blend as plain numbers on each axis, so a turn from 0 to 350 goes the long way round.
PlaceState TransformAnimationFrame::Blend(const PlaceState& begin, float percent) const {
  return {Vector3AnimationFrameValue::Lerp(begin.position, framePosition, percent),
          Vector3AnimationFrameValue::Lerp(begin.euler, frameEulerAngle, percent),
          Vector3AnimationFrameValue::Lerp(begin.scale, frameScale, percent)};
}

void TransformAnimationAtlas::Apply() const {
  if (!TargetTransform) return;
  TargetTransform->SetLocalPosition(current_.position);
  const engine::Quat turn = engine::FromEuler(current_.euler);
  // One NaN part makes the sum NaN, so a single test covers all four.
  const bool broken = std::isnan(turn.x + turn.y + turn.z + turn.w);
  TargetTransform->SetLocalRotation(broken ? engine::Quat(1, 0, 0, 0) : turn);
  TargetTransform->SetLocalScale(current_.scale);
}

// The base clears the name, so the same animation can be played again without IsHaltAlways. One
// that runs out keeps its name and last pose.
void TransformAnimationAtlas::StopAnim() {
  AnimationAtlas::StopAnim();
  IsPlaying = false;
  if (TargetTransform) TargetTransform->ResetLocal();
}

void TransformAnimationAtlas::Update() {
  if (!IsPlaying) return;
  // With frames of 0.1 and 0.25 seconds, a first step of 0.2 passes the first and lands 0.1 / 0.25
  // = 0.4 into the second. Advance may clear IsPlaying here, and Apply still has to write that
  // final pose.
  Advance(engine::World::Get().Time.delta);
  Apply();
}

// ---------------------------------------------------------------- colour

engine::Color ColorAnimationFrameValue::Lerp(engine::Color beginData,
                                             const ColorAnimationFrameValue& curFrame, float percent) {
  const engine::Color& to = curFrame.frameVarData_;
  const float rgb = Weight(curFrame.curveRGB_, percent);
  return {Mix(beginData.r, to.r, rgb), Mix(beginData.g, to.g, rgb), Mix(beginData.b, to.b, rgb),
          Mix(beginData.a, to.a, Weight(curFrame.curveA_, percent))};
}

void ColorAnimationAtlas::Awake() {
  // This may already start the animation that the template names. Once started, it first paints in
  // Update, after the targets below are collected.
  FrameAtlas::Awake();
  UpdateActiveObjList();
}

void ColorAnimationAtlas::UpdateActiveObjList() {
  if (!Target) Target = Object();
  targets_.Collect(*Target, type, IsChangeChildren);
}

void ColorAnimationAtlas::StopAnim() {
  AnimationAtlas::StopAnim();
  IsPlaying = false;
  // UpdateColor paints current_, so it must be white before the call.
  LerpColor = begin_ = current_ = engine::Color::White;
  UpdateColor();
}

void ColorAnimationAtlas::Update() {
  if (!IsPlaying) return;
  Advance(engine::World::Get().Time.delta);
  LerpColor = current_;
  UpdateColor();
}

}  // namespace Game
