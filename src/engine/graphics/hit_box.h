#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/graphics/camera.h"

namespace engine {

/// A box in the world that a tap can hit. Flat ones (depth 0) are areas.
class HitBox : public Component {
 public:
  Vec3 center{0};
  Vec3 size{1, 1, 0};  // in its object's units

  void OnEnable() override;
  void OnDisable() override;
  ~HitBox() override;

  /// The way along the ray to the box; below 0 when it passes by.
  float DistanceOn(const Ray& ray) const;

  /// What the ray hits on these render layers, nearest first.
  static std::vector<HitBox*> Along(const Ray& ray, uint32_t layers = ~0u);
  static HitBox* Nearest(const Ray& ray, uint32_t layers = ~0u);

  DESCRIBE(HitBox, Component, FIELDS(center, size))
};

}  // namespace engine
