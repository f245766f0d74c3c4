#pragma once

#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/graphics/sprite_renderer.h"
#include "ui/parts/animation_atlas.h"
#include "ui/parts/tint_targets.h"

namespace Game {

/// Leads a value along a curve from `BeginValue` to `EndValue`; subclasses show it. Starts at every enabling.
class CurveAdapt : public engine::Component {
 public:
  enum CurveAnimType { Once, Loop, Pingpong };

  float BeginValue = 0;
  float EndValue = 1;
  float PassTime = 0;  // seconds
  float TotalTime = 1;
  CurveAnimType AnimType = Once;
  bool IsPlayByTime = true;  // false: whoever sets PassTime leads it
  bool IsUseUnScaleTime = false;
  bool IsPlaying = true;
  int Reback = 1;  // the direction of time
  engine::Curve Curve = engine::Curve::Line(0, 0, 1, 1);
  engine::Signal<CurveAdapt*> OnPassEnd;  // at the end; for back and forth at each return to the start

  virtual void OnReset();
  virtual void DoUpdate(float CurValue) {}

  void OnEnable() override;
  void OnDisable() override { OnReset(); }
  void Update() override;

  DESCRIBE(CurveAdapt, engine::Component,
           FIELDS(BeginValue, EndValue, TotalTime, AnimType, IsPlayByTime, IsUseUnScaleTime, IsPlaying, Curve,
                  OnPassEnd))
};

namespace Tools::Common {

class ColorAnimation : public CurveAdapt {
 public:
  TintTargets::Type type = TintTargets::ColorOnly;
  engine::Color startColor, endColor, lerpColor;
  bool IsChangeChildren = true;

  void Start() override;
  void DoUpdate(float CurValue) override;

 private:
  TintTargets targets_;

  DESCRIBE(ColorAnimation, CurveAdapt, FIELDS(type, startColor, endColor, IsChangeChildren))
};

}  // namespace Tools::Common

/// Shows one picture after the other.
class SpriteFrameAnimation : public CurveAdapt {
 public:
  std::vector<std::string> FramesName;
  int CurKey = 0;

  void Awake() override;
  void DoUpdate(float CurValue) override;

 private:
  std::vector<engine::SpritePtr> sprite_;

  DESCRIBE(SpriteFrameAnimation, CurveAdapt, FIELDS(FramesName))
};

class TransformAnimation : public CurveAdapt {
 public:
  bool IsUpdatePosition = true, IsUpdateRotation = true, IsUpdateScale = true;
  engine::Vec3 startPosition{0}, startEulerAngle{0}, startScale{1};
  engine::Vec3 endPosition{0}, endEulerAngle{0}, endScale{1};

  void DoUpdate(float CurValue) override;

  DESCRIBE(TransformAnimation, CurveAdapt,
           FIELDS(IsUpdatePosition, startPosition, IsUpdateRotation, startEulerAngle, IsUpdateScale,
                  startScale, endPosition, endEulerAngle, endScale))
};

}  // namespace Game
