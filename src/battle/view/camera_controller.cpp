#include "battle/view/camera_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"
#include "engine/graphics/camera.h"

namespace Game {

namespace {

/// Seconds that the turn between two rotations takes.
float TimeOfTurn(engine::Vec3 from, engine::Vec3 to, float degrees_a_second) {
  const float cosine = std::abs(glm::dot(engine::FromEuler(from), engine::FromEuler(to)));
  return glm::degrees(2 * std::acos(std::min(cosine, 1.0f))) / degrees_a_second;
}

}  // namespace

void CameraController::MoveTo(float newRadius, engine::Vec3 newEulerAngle, float totalTime) {
  if (!m_IsMoving) {
    m_LastRadius = Radius;
    m_LastEulerAngle = EulerAngle;
  }
  MoveFromTo(m_LastRadius, m_LastEulerAngle, newRadius, newEulerAngle, totalTime);
}

void CameraController::MoveToByAngleSpeed(float newRadius, engine::Vec3 newEulerAngle, float AngleSpeed) {
  const engine::Vec3 from = m_IsMoving ? m_LastEulerAngle : EulerAngle;
  MoveTo(newRadius, newEulerAngle, TimeOfTurn(from, newEulerAngle, AngleSpeed));
}

void CameraController::MoveFromTo(float lastRadius, engine::Vec3 lastEulerAngle, float newRadius,
                                  engine::Vec3 newEulerAngle, float totalTime) {
  m_LastRadius = lastRadius;
  m_LastEulerAngle = lastEulerAngle;
  m_NewRadius = newRadius;
  m_NewEulerAngle = newEulerAngle;
  m_MoveToNewTansformPassTime = 0;
  m_MoveToNewTansformTotalTime = totalTime;
  m_IsMoving = true;
}

void CameraController::MoveFromToByAngleSpeed(float lastRadius, engine::Vec3 lastEulerAngle, float newRadius,
                                              engine::Vec3 newEulerAngle, float AngleSpeed) {
  MoveFromTo(lastRadius, lastEulerAngle, newRadius, newEulerAngle,
             TimeOfTurn(lastEulerAngle, newEulerAngle, AngleSpeed));
}

void CameraController::Update() {
  if (!m_IsMoving) return;
  m_MoveToNewTansformPassTime += engine::World::Get().Time.delta;
  // Also when the time is 0 or the speed was: then it is there at once.
  const float t = m_MoveToNewTansformTotalTime > 0
                      ? std::min(m_MoveToNewTansformPassTime / m_MoveToNewTansformTotalTime, 1.0f)
                      : 1;
  EulerAngle = glm::mix(m_LastEulerAngle, m_NewEulerAngle, RotationAnimCurve.At(t));
  const float a = RadiusAnimCurve.At(t);
  Radius = m_LastRadius * (1 - a) + a * m_NewRadius;
  UpdateTransform();
  m_IsMoving = t < 1;
}

void CameraController::UpdateTransform() {
  UpdateAimPositionByObj();
  const engine::Vec3 place = AimTargetPosition + engine::FromEuler(EulerAngle) * engine::Vec3(0, 0, -Radius);
  Object().SetPosition(place);
  Object().SetRotation(engine::LookAlong(AimTargetPosition - place));
}

void CameraController::UpdateAimPositionByObj() {
  if (IsUpdateAimTargetPositionWithObj && AimTargetObj) AimTargetPosition = AimTargetObj->Position();
}

}  // namespace Game
