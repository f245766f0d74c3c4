#pragma once

#include <string>
#include <vector>

#include "engine/graphics/drawable.h"
#include "engine/motion/animator.h"
#include "engine/motion/curve.h"

namespace Game {

// What goes along with an Animator on the same object.

/// Its speed from the start.
class AniSpeed : public engine::Component {
 public:
  float Speed = 1;
  void Start() override;
  DESCRIBE(AniSpeed, engine::Component, FIELDS(Speed))
};

/// Whenever a state of the animation begins, the hero on whose place it plays cries out.
class AnimatorControllerAudio : public engine::Component {
 public:
  std::string State;      // empty: every state
  std::string AudioClip;  // only tells whether there is a cry
  void Start() override;

 private:
  void OnEnterState(const std::string& state) const;
  DESCRIBE(AnimatorControllerAudio, engine::Component, FIELDS(State, AudioClip))
};

/// While a state of the animation plays, everything below is drawn with another material. How far it has got
/// is the material's first number.
class AnimatorControllerMaterial : public engine::Component {
 public:
  std::string State;  // empty: every state
  engine::MaterialPtr Material;
  bool IsLookforRendererEveryTime = false;
  engine::Curve Curve = engine::Curve::Line(0, 0, 1, 1);

  void Start() override;
  void LateUpdate() override;

 private:
  void OnEnter();
  void OnLeave();

  struct Part {
    engine::Ref<engine::Drawable> drawable;
    engine::MaterialPtr own;
  };
  std::vector<Part> parts_;
  bool playing_ = false;

  DESCRIBE(AnimatorControllerMaterial, engine::Component,
           FIELDS(State, Material, IsLookforRendererEveryTime, Curve))
};

}  // namespace Game
