#pragma once

#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "engine/graphics/camera.h"

namespace Game {

/// Small moves on scene objects, beyond what `engine::Object` offers itself.
namespace GameObjectExpand {

/// Puts the child below the parent with its old local place or a fresh one; the child alone takes the
/// parent's layer.
void AddChild(engine::Object* parent, engine::Object* child, bool takeOldTransform);
/// The object and everything below it, except what hangs on a child of layer 1.
void ReplaceLayerInChildren(engine::Object* go, int layer);

/// A new object like this one, at the top of the scene.
engine::Object* Clone(const engine::Object* go);

}  // namespace GameObjectExpand

namespace TransformExtensions {

/// The child of this name or path, else the object itself when it is named so, else the same below it.
engine::Object* findRecursively(engine::Object* current, std::string_view childName);
/// Keeps the local numbers, so that its place in the world follows the new parent.
void attach(engine::Object* me, engine::Object* parent);

}  // namespace TransformExtensions

/// Values that a template attaches to an object, such as the tab that a toggle stands for.
class GameObjectData : public engine::Component {
 public:
  int IntValue = 0;
  float FloatValue = 0;
  std::string StringValue;
  engine::Ref<engine::Object> GameObjectValue;

  DESCRIBE(GameObjectData, engine::Component, FIELDS(IntValue, FloatValue, StringValue),
           OPTIONAL(GameObjectValue))
};

/// Lets its camera use high dynamic range where the device can, and never multi-sampling.
class CameraPlatformAdapt : public engine::Component {
 public:
  void Awake() override;
  DESCRIBE(CameraPlatformAdapt, engine::Component)
};

/// Keeps a perspective camera's horizontal view on screens that are narrower than a 16:9 one, or than
/// `Narrowest`.
class PerspectiveResolutionAdapt : public engine::Component {
 public:
  static constexpr float resolution720P = 1.7777778f;
  float Narrowest = resolution720P;  // width to height

  void Awake() override;
  void LateUpdate() override;

 private:
  engine::Ref<engine::Camera> camera_;
  engine::Mat4 orginProjection{1};

  DESCRIBE(PerspectiveResolutionAdapt, engine::Component, FIELDS(Narrowest))
};

/// Fits a rectangle to the screen's shape.
class UIResolutionAdapt : public engine::Component {
 public:
  enum AdaptType {
    To1280x720P,          // shrinks on narrow screens, leaves margins on wide ones
    RevertScale1280x720P  // spreads over the whole of a wide screen again
  };
  AdaptType adaptType = To1280x720P;
  bool IgnoreSafeArea = false;  // leaves anchors and offsets alone

  void Start() override { ResetResolutionByResolution(adaptType); }
  void Update() override { ResetResolutionByResolution(adaptType); }
  void ResetResolutionByResolution(AdaptType type);

 private:
  bool isFix_ = false;
  float screenWdth_ = 0, screenHeight_ = 0;

  DESCRIBE(UIResolutionAdapt, engine::Component, FIELDS(adaptType, IgnoreSafeArea))
};

}  // namespace Game
