#pragma once

#include <string>
#include <vector>

#include "engine/graphics/camera.h"
#include "engine/motion/curve.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// Counts a number text to its new value, once a frame.
class UINumberAnim : public engine::Component {
 public:
  /// `needSign` writes "+5". A count that runs is replaced and goes on from the value it shows. `duration` 0
  /// is a very short one. A text that is no number shows the new value at once.
  void Do(engine::Text* UIText, float duration, int toNum, bool needSign = false, float delay = 0);
  /// Before the text is filled anew.
  void Stop() { co_.Stop(); }

 private:
  engine::Routine Count(engine::Ref<engine::Text> text, int from, int to, double step, bool sign,
                        float delay);
  engine::RoutineHandle co_;

  DESCRIBE(UINumberAnim, engine::Component)
};

/// Places the effects of cards that vanish. One for the process.
class UIAnims : public engine::Component {
 public:
  static UIAnims& Instance();
  static UIAnims& Create();

  /// On `parent`, where `selectTarget` stands; returns to its pool when its particles are gone.
  engine::Object* CardDispearEffect(const std::string& path, engine::Object* parent,
                                    engine::Object* selectTarget, engine::Vec3 offset = engine::Vec3(0),
                                    engine::Vec3 rotationOffset = engine::Vec3(0));
  void Awake() override;

 private:
  engine::Ref<engine::Object> cardDispearGo;  // the last one placed

  DESCRIBE(UIAnims, engine::Component)
};

/// How hard a shake moves and turns a camera.
struct ShakenParams {
  engine::Vec3 PosInfluence{0.15f};
  engine::Vec3 RotInfluence{1};
  float Magnitude = 1;
  float Roughness = 1;

  void ZeroParams();
  void BlendParams(const ShakenParams& param);  // the larger of each
};
/// In templates: "magnitude roughness".
bool Parse(std::string_view text, ShakenParams& out);

/// One shake of a camera, for as long as it is enabled and alive.
class ShakenInstance : public engine::Component {
 public:
  int AffectCameraIndex = 0;
  engine::Curve MagnitudeCurve = engine::Curve({{0, 1}, {1, 1}}), RoughnessCurve = MagnitudeCurve;
  ShakenParams Params;
  float TotalTime = 1;  // seconds, the delay included
  float DelayTime = 0.1f;

  /// The shakes that a camera has to follow, in the order in which they began.
  static std::vector<ShakenInstance*> Of(int camera_index);

  void OnEnable() override;
  void OnDisable() override;
  const ShakenParams& OnUpdateInstance(float deltaTime);
  bool IsOverLife() const { return passTime >= TotalTime; }

 private:
  float passTime = 0;
  ShakenParams curParams;

  DESCRIBE(ShakenInstance, engine::Component,
           FIELDS(AffectCameraIndex, MagnitudeCurve, RoughnessCurve, Params, TotalTime, DelayTime))
};

/// Sparks where the player touches.
class UITouchEffect : public engine::Component {
 public:
  void Update() override;

 private:
  void Play(engine::Vec2 screen);

  engine::Ref<engine::Camera> UICamera;  // none: the one that shows the canvas

  DESCRIBE(UITouchEffect, engine::Component, OPTIONAL(UICamera))
};

/// The pooled sparks; they return when their particles are gone.
class UITouchEffectItem : public RecycleAsset {
 public:
  void Awake() override;
  DESCRIBE(UITouchEffectItem, RecycleAsset)
};

struct UIGray {
  static void SetUIGray(engine::Image* img);
  static void Recovery(engine::Image* img);
};

/// Reports a guide step when its button is tapped.
class UILog : public engine::Component {
 public:
  int StepId = 0;

  void Awake() override;

  DESCRIBE(UILog, engine::Component, FIELDS(StepId))
};

}  // namespace Game
