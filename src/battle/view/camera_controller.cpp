/*
 * Turns a radius and Euler angles around an aim point into the object's position and view
 * direction, and changes them over time. All ways to start a move end in MoveFromTo, which stores
 * both ends and restarts the clock; Update then blends between them and applies the result.
 * Outside a move, new values of the public fields take effect only when UpdateTransform is called.
 */
#include "battle/view/camera_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"
#include "engine/graphics/camera.h"

namespace Game {

DESCRIBED(CameraController)

namespace {

/// Seconds that the turn between two rotations takes.
float TimeOfTurn(engine::Vec3 from, engine::Vec3 to, float degrees_a_second) {
  // A quaternion and its negative are the same rotation, so abs takes the smaller angle. A cosine
  // of 0.7071 gives 2 * 45 = 90 degrees, which is 2 seconds at 45 degrees a second. The min keeps
  // a rounding error above 1 out of acos, which would return NaN.
  const float cosine = std::abs(glm::dot(engine::FromEuler(from), engine::FromEuler(to)));
  return glm::degrees(2 * std::acos(std::min(cosine, 1.0f))) / degrees_a_second;
}

}  // namespace

void CameraController::MoveTo(float newRadius, engine::Vec3 newEulerAngle, float totalTime) {
  if (!isMoving_) {
    lastRadius_ = Radius;
    lastEulerAngle_ = EulerAngle;
  }
  MoveFromTo(lastRadius_, lastEulerAngle_, newRadius, newEulerAngle, totalTime);
}

void CameraController::MoveToByAngleSpeed(float newRadius, engine::Vec3 newEulerAngle, float AngleSpeed) {
  // The same choice of start as in MoveTo, so that the time fits the turn that is then made.
  const engine::Vec3 from = isMoving_ ? lastEulerAngle_ : EulerAngle;
  MoveTo(newRadius, newEulerAngle, TimeOfTurn(from, newEulerAngle, AngleSpeed));
}

void CameraController::MoveFromTo(float lastRadius, engine::Vec3 lastEulerAngle, float newRadius,
                                  engine::Vec3 newEulerAngle, float totalTime) {
  lastRadius_ = lastRadius;
  lastEulerAngle_ = lastEulerAngle;
  newRadius_ = newRadius;
  newEulerAngle_ = newEulerAngle;
  moveToNewTansformPassTime_ = 0;
  moveToNewTansformTotalTime_ = totalTime;
  isMoving_ = true;
}

void CameraController::MoveFromToByAngleSpeed(float lastRadius, engine::Vec3 lastEulerAngle, float newRadius,
                                              engine::Vec3 newEulerAngle, float AngleSpeed) {
  MoveFromTo(lastRadius, lastEulerAngle, newRadius, newEulerAngle,
             TimeOfTurn(lastEulerAngle, newEulerAngle, AngleSpeed));
}

void CameraController::Update() {
  if (!isMoving_) return;
  moveToNewTansformPassTime_ += engine::World::Get().Time.delta;
  // Also when the time is 0 or the speed was: then it is there at once.
  const float t = moveToNewTansformTotalTime_ > 0
                      ? std::min(moveToNewTansformPassTime_ / moveToNewTansformTotalTime_, 1.0f)
                      : 1;
  EulerAngle = glm::mix(lastEulerAngle_, newEulerAngle_, RotationAnimCurve.At(t));
  const float a = RadiusAnimCurve.At(t);
  // From 4 to 8 with a at 0.25 this gives 3 + 2 = 5.
  Radius = lastRadius_ * (1 - a) + a * newRadius_;
  UpdateTransform();
  isMoving_ = t < 1;
}

void CameraController::UpdateTransform() {
  // Comes first, because both the place and the view direction are worked out from the aim point.
  UpdateAimPositionByObj();
  // With all angles 0 and a Radius of 5 the camera stands 5 before the aim point on the z axis and
  // looks along +z.
  const engine::Vec3 place = AimTargetPosition + engine::FromEuler(EulerAngle) * engine::Vec3(0, 0, -Radius);
  Object().SetPosition(place);
  Object().SetRotation(engine::LookAlong(AimTargetPosition - place));
}

void CameraController::UpdateAimPositionByObj() {
  if (IsUpdateAimTargetPositionWithObj && AimTargetObj) AimTargetPosition = AimTargetObj->Position();
}

}  // namespace Game
