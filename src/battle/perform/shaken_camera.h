#pragma once

#include "ui/parts/ui_effects.h"

namespace Game {

/// Trembles with every ShakenInstance of its number: the object that a camera hangs on.
class ShakenCamera : public engine::Component {
 public:
  int CameraIndex = 0;
  float roughMod = 1, magnMod = 1;

  /// The camera of this number; none when there is none.
  static ShakenCamera* Find(int index);

  void Awake() override;
  void OnDestroy() override;
  void LateUpdate() override;

 private:
  engine::Vec3 UpdateShake();

  ShakenParams shakenParams_;  // of this frame
  float tick_ = 0;
  bool shaking_ = false;

  DESCRIBE(ShakenCamera, engine::Component, FIELDS(CameraIndex, roughMod, magnMod))
};

}  // namespace Game
