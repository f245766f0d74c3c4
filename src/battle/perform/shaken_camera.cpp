/*
 * Blends the running shakes of its number each frame and moves its object by noise of that
 * strength. A map by CameraIndex lets others find the camera.
 */
#include "battle/perform/shaken_camera.h"

#include <map>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/motion/noise.h"

namespace Game {

DESCRIBED(ShakenCamera)

namespace {

constexpr float kPace = 2;  // steps of the noise in a second, for each unit of roughness

std::map<int, engine::Ref<ShakenCamera>>& Cameras() {
  // Never destroyed, so that cameras which end at program exit still find it.
  static auto& cameras = *new std::map<int, engine::Ref<ShakenCamera>>;
  return cameras;
}

}  // namespace

ShakenCamera* ShakenCamera::Find(int index) {
  const auto found = Cameras().find(index);
  return found == Cameras().end() ? nullptr : found->second.Get();
}

void ShakenCamera::Awake() {
  // A taken number is not shared: the camera moves up to the next free one.
  if (Find(CameraIndex)) {
    engine::LogWarning("ShakenCamera Index {0} is existed!", CameraIndex);
    while (Find(CameraIndex)) ++CameraIndex;
    engine::LogWarning("ShakenCamera Index reset to {0}!", CameraIndex);
  }
  Cameras()[CameraIndex] = this;
}

void ShakenCamera::OnDestroy() {
  if (Find(CameraIndex) == this) Cameras().erase(CameraIndex);
}

engine::Vec3 ShakenCamera::UpdateShake() {
  const engine::Vec3 noise =
      engine::Vec3(engine::Noise(tick_, 0), engine::Noise(0, tick_), engine::Noise(tick_, tick_)) - 0.5f;
  // At roughness 10 and roughMod 1, a frame of 1/60 s moves on by a third of a step.
  tick_ += kPace * engine::World::Get().Time.delta * shakenParams_.Roughness * roughMod;
  return noise * shakenParams_.Magnitude * magnMod;
}

void ShakenCamera::LateUpdate() {
  shakenParams_.ZeroParams();
  for (ShakenInstance* shake : ShakenInstance::Of(CameraIndex))
    shakenParams_.BlendParams(shake->OnUpdateInstance(engine::World::Get().Time.delta));
  // The place is reset once, in the first frame without shakes.
  const bool was_shaking = std::exchange(shaking_, !ShakenInstance::Of(CameraIndex).empty());
  if (shaking_)
    Object().SetLocalPosition(UpdateShake() * shakenParams_.PosInfluence);
  else if (was_shaking)
    Object().ResetLocal();
}

}  // namespace Game
