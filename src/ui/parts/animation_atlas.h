#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/motion/curve.h"
#include "ui/parts/tint_targets.h"

namespace Game {

/// A set of named animations, one of which plays at a time on a target.
class AnimationAtlas : public engine::Component {
 public:
  /// Starts from the first frame. False when there is none of this name, or when it is the one playing and
  /// `IsHaltAlways` does not ask for a fresh start.
  virtual bool PlayAnimation(std::string_view AnimName, bool IsHaltAlways = false) = 0;
  virtual bool HasAnimation(std::string_view AnimName) const = 0;
  virtual void ResetAnim();
  virtual void StopAnim() { PlayingAnimationName.clear(); }
  void Awake() override { ResetAnim(); }

  std::string PlayingAnimationName;  // plays from the start when the template sets it
  float PassTime = 0;                // seconds since the animation started
  bool IsPlaying = false;

 protected:
  float lastFramePassTime_ = 0;  // when the current frame began
  float totalTime_ = 0;
  size_t frameIndex_ = 0;

  DESCRIBE(AnimationAtlas, engine::Component, FIELDS(PlayingAnimationName))
};

namespace Tools {

/// Frames in their order, each from where the last one ended to its own values. Templates write them as text:
/// frames joined by ';', each its seconds and what it leads to; animations joined by '|'.
///
///   Animations="Hit: 0.1 x -12 turn 8; 0.25 ease OutBack | Idle loop: 1.2 turn 1.5; 1.2 turn -1.5"
///   Animations="Flash: 0.1 #ff0000; 0.3 #ffffff ease InQuad"
///
/// Places have x y z, turn turn-x turn-y (degrees; turn is about z), scale scale-x scale-y; what a frame does
/// not name goes back to rest. Without an ease the way is straight.
template <class Frame>
struct FrameAnimation {
  std::string AnimationName;
  bool IsLoop = false;
  std::vector<Frame> FramesData;
};

}  // namespace Tools

/// What the two atlases share. `Frame` has a duration and blends a `State`.
template <class Frame, class State>
class FrameAtlas : public AnimationAtlas {
 public:
  using Animation = Tools::FrameAnimation<Frame>;
  struct Shared {  // one list for many atlases
    std::vector<Animation> Animations;
  };

  bool PlayAnimation(std::string_view AnimName, bool IsHaltAlways = false) override {
    if (AnimName.empty() || (AnimName == PlayingAnimationName && !IsHaltAlways)) return false;
    const Animation* found = Find(AnimName);
    if (!found) {
      StopAnim();
      return false;
    }
    playingAnimation_ = *found;
    PlayingAnimationName = playingAnimation_.AnimationName;
    ResetAnim();
    IsPlaying = true;
    return true;
  }
  bool HasAnimation(std::string_view AnimName) const override { return Find(AnimName) != nullptr; }

  /// Back to the start of the playing animation.
  void ResetAnim() override {
    AnimationAtlas::ResetAnim();
    if (playingAnimation_.AnimationName.empty()) {
      PlayAnimation(std::string(PlayingAnimationName), true);
      return;
    }
    const auto& frames = playingAnimation_.FramesData;
    begin_ = current_ = frames.empty() ? State() : frames.front().Blend(State(), 0);
    lastFramePassTime_ = 0;
    totalTime_ = 0;
    for (const Frame& frame : frames) totalTime_ += frame.FramesTotalTime;
  }

  void Awake() override {
    if (AnimationAtlasObject) Animations = AnimationAtlasObject->Animations;
    AnimationAtlas::Awake();
  }

  std::vector<Animation> Animations;
  std::shared_ptr<const Shared> AnimationAtlasObject;  // replaces `Animations` when set

 protected:
  void Advance(float delta) {
    PassTime += delta;
    const auto& frames = playingAnimation_.FramesData;
    if (frames.empty()) return;
    const auto share = [&](float elapsed) {
      const float length = frames[frameIndex_].FramesTotalTime;
      return totalTime_ <= 0 ? 1 : length > 0 ? elapsed / length : 2;
    };
    float p = share(PassTime - lastFramePassTime_);
    if (p > 1) {
      // This frame is over, and so are all that a long step of time passes by.
      do {
        lastFramePassTime_ += frames[frameIndex_].FramesTotalTime;
        begin_ = frames[frameIndex_].Blend(begin_, 1);
        ++frameIndex_;
      } while (frameIndex_ < frames.size() &&
               frames[frameIndex_].FramesTotalTime <= PassTime - lastFramePassTime_);
      if (frameIndex_ >= frames.size()) {
        frameIndex_ = frames.size() - 1;
        current_ = begin_;
        IsPlaying = playingAnimation_.IsLoop;
        if (IsPlaying) ResetAnim();
        return;
      }
      p = share(PassTime - lastFramePassTime_);
    }
    current_ = frames[frameIndex_].Blend(begin_, p);
  }

  Animation playingAnimation_;  // the last one stays after its end
  State begin_, current_;       // at the start of the frame, now

 private:
  const Animation* Find(std::string_view name) const {
    const auto found = std::find_if(Animations.begin(), Animations.end(),
                                    [&](const Animation& one) { return one.AnimationName == name; });
    return found == Animations.end() ? nullptr : &*found;
  }
};

/// Reads the text form of one frame; false when it does not fit.
bool Parse(std::string_view text, struct TransformAnimationFrame& out);
bool Parse(std::string_view text, struct ColorAnimationFrame& out);

/// Reads "Name loop: frame; frame | ...", see FrameAnimation.
struct FrameTexts {
  std::string name;
  bool loops = false;
  std::vector<std::string_view> frames;
};
bool SplitAnimations(std::string_view text, std::vector<FrameTexts>& out);

template <class Frame>
bool Parse(std::string_view text, std::vector<Tools::FrameAnimation<Frame>>& out) {
  std::vector<FrameTexts> animations;
  if (!SplitAnimations(text, animations)) return false;
  out.clear();
  for (const FrameTexts& one : animations) {
    auto& made = out.emplace_back(Tools::FrameAnimation<Frame>{one.name, one.loops, {}});
    for (const std::string_view frame : one.frames)
      if (!Parse(frame, made.FramesData.emplace_back())) return false;
  }
  return true;
}

/// How a frame goes its way, without one straight. Shared, since every actor has a copy of all frames.
using FrameCurve = std::shared_ptr<const engine::Curve>;

/// Where a frame moves three numbers to, and how along each axis. Curves may overshoot.
struct Vector3AnimationFrameValue {
  FrameCurve curveX_, curveY_, curveZ_;
  engine::Vec3 frameVarData_{0};

  static engine::Vec3 Lerp(engine::Vec3 beginData, const Vector3AnimationFrameValue& curFrame, float percent);
};

struct PlaceState {
  engine::Vec3 position{0}, euler{0}, scale{1};
};

struct TransformAnimationFrame {
  float FramesTotalTime = 1;  // seconds
  Vector3AnimationFrameValue framePosition, frameEulerAngle;
  Vector3AnimationFrameValue frameScale{.frameVarData_ = engine::Vec3(1)};

  PlaceState Blend(const PlaceState& begin, float percent) const;
};

/// Moves its target through the frames of a named animation: battle actors play their actions with it.
class TransformAnimationAtlas : public FrameAtlas<TransformAnimationFrame, PlaceState> {
 public:
  void StopAnim() override;
  void Update() override;

  engine::Ref<engine::Object> TargetTransform;

 private:
  void Apply() const;

  DESCRIBE(TransformAnimationAtlas, AnimationAtlas, FIELDS(Animations), OPTIONAL(TargetTransform))
};

struct ColorAnimationFrameValue {
  FrameCurve curveRGB_, curveA_;
  engine::Color frameVarData_;

  static engine::Color Lerp(engine::Color beginData, const ColorAnimationFrameValue& curFrame, float percent);
};

struct ColorAnimationFrame {
  float FramesTotalTime = 1;  // seconds
  ColorAnimationFrameValue frameColor;

  engine::Color Blend(const engine::Color& begin, float percent) const {
    return ColorAnimationFrameValue::Lerp(begin, frameColor, percent);
  }
};

/// Tints its target's pictures through the frames of a named animation.
class ColorAnimationAtlas : public FrameAtlas<ColorAnimationFrame, engine::Color> {
 public:
  void Awake() override;
  void StopAnim() override;
  void Update() override;
  /// Paints the targets now.
  void UpdateColor() { targets_.Paint(current_); }
  /// Looks for the pictures again, after `Target` has changed.
  void UpdateActiveObjList();

  TintTargets::Type type = TintTargets::ColorInImage;
  bool IsChangeChildren = true;
  engine::Color LerpColor;
  engine::Ref<engine::Object> Target;  // its own object when none is set

 private:
  TintTargets targets_;

  DESCRIBE(ColorAnimationAtlas, AnimationAtlas, FIELDS(type, IsChangeChildren, Animations), OPTIONAL(Target))
};

namespace Tools {

using TransformAnimation = FrameAnimation<TransformAnimationFrame>;
using ColorAnimation = FrameAnimation<ColorAnimationFrame>;

}  // namespace Tools

using TransformAnimationAtlasObject = TransformAnimationAtlas::Shared;
using ColorAnimationAtlasObject = ColorAnimationAtlas::Shared;

}  // namespace Game
