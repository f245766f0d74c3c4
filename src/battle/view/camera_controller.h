#pragma once

#include "engine/core/component.h"
#include "engine/motion/curve.h"

namespace Game {

/// Carries a camera on an orbit: at `Radius` and `EulerAngle` around the point that it looks at. It stands
/// where its template puts it until it is first moved.
class CameraController : public engine::Component {
 public:
  // From the progress of a move (0..1) to how much of the change is done.
  engine::Curve RadiusAnimCurve = engine::Curve::Line(0, 0, 1, 1);
  engine::Curve RotationAnimCurve = engine::Curve::Line(0, 0, 1, 1);
  float Radius = 1;
  engine::Vec3 EulerAngle{0};  // degrees
  engine::Vec3 AimTargetPosition{0};
  bool IsUpdateAimTargetPositionWithObj = false;
  engine::Ref<engine::Object> AimTargetObj;

  /// A move that is under way keeps its beginning and takes the new end.
  void MoveTo(float newRadius, engine::Vec3 newEulerAngle, float totalTime);
  /// At so many degrees a second.
  void MoveToByAngleSpeed(float newRadius, engine::Vec3 newEulerAngle, float AngleSpeed);
  void MoveFromTo(float lastRadius, engine::Vec3 lastEulerAngle, float newRadius, engine::Vec3 newEulerAngle,
                  float totalTime);
  void MoveFromToByAngleSpeed(float lastRadius, engine::Vec3 lastEulerAngle, float newRadius,
                              engine::Vec3 newEulerAngle, float AngleSpeed);
  bool IsMoving() const { return isMoving_; }

  void UpdateTransform();
  void UpdateAimPositionByObj();

  void Update() override;

 private:
  bool isMoving_ = false;
  float moveToNewTansformPassTime_ = 0, moveToNewTansformTotalTime_ = 1;  // seconds
  float lastRadius_ = 1, newRadius_ = 1;
  engine::Vec3 lastEulerAngle_{0}, newEulerAngle_{0};

  DESCRIBE(CameraController, engine::Component,
           FIELDS(RadiusAnimCurve, RotationAnimCurve, Radius, EulerAngle, AimTargetPosition,
                  IsUpdateAimTargetPositionWithObj),
           OPTIONAL(AimTargetObj), METHODS(MoveTo))
};

}  // namespace Game
