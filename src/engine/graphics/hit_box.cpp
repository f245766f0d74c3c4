/*
 * Finds the boxes a ray hits. Enabling puts a box on one global list, disabling or destroying
 * takes it off; a query walks that list, measures the boxes on the wanted layers and sorts the
 * hits by distance. List and results hold plain pointers that own nothing.
 */
#include "engine/graphics/hit_box.h"

#include <algorithm>
#include <cmath>

#include "engine/core/object.h"

namespace engine {

DESCRIBED(HitBox)
namespace {

std::vector<HitBox*> g_boxes;  // enabled ones

}  // namespace

void HitBox::OnEnable() {
  g_boxes.push_back(this);
}

void HitBox::OnDisable() {
  std::erase(g_boxes, this);
}

HitBox::~HitBox() {
  // Erasing an absent box does nothing, so this may follow OnDisable.
  std::erase(g_boxes, this);
}

float HitBox::DistanceOn(const Ray& ray) const {
  constexpr float kMiss = -1;
  const Mat4 to_local = glm::inverse(Object().ToWorld());
  const Vec3 from = Vec3(to_local * Vec4(ray.origin, 1)) - center;
  // The 0 keeps the object's position out of the direction; left unnormalised, it makes distances
  // count in lengths of `ray.direction`.
  const Vec3 step = Vec3(to_local * Vec4(ray.direction, 0));
  // Starting at 0 gives 0 to a ray from inside the box.
  float enters = 0, leaves = INFINITY;
  for (int axis = 0; axis < 3; ++axis) {
    const float half = std::abs(size[axis]) / 2;
    if (std::abs(step[axis]) < 1e-6f * glm::length(step)) {  // along this side; areas have no edge to hit
      if (std::abs(from[axis]) >= half) return kMiss;
      continue;
    }
    const float a = (-half - from[axis]) / step[axis], b = (half - from[axis]) / step[axis];
    // The spans of all sides must overlap: half 1, from -5 and step 1 give 4 to 6.
    enters = std::max(enters, std::min(a, b));
    leaves = std::min(leaves, std::max(a, b));
  }
  // A flat box is entered and left at the same place, give or take the last digit.
  return enters <= leaves + 1e-4f * std::max(1.0f, enters) ? enters : kMiss;
}

std::vector<HitBox*> HitBox::Along(const Ray& ray, uint32_t layers) {
  std::vector<std::pair<float, HitBox*>> hits;
  for (HitBox* box : g_boxes) {
    if (!(layers >> box->Object().Layer() & 1)) continue;
    if (const float distance = box->DistanceOn(ray); distance >= 0) hits.emplace_back(distance, box);
  }
  std::ranges::sort(hits, {}, &std::pair<float, HitBox*>::first);
  std::vector<HitBox*> boxes;
  for (const auto& [distance, box] : hits) boxes.push_back(box);
  return boxes;
}

HitBox* HitBox::Nearest(const Ray& ray, uint32_t layers) {
  const std::vector<HitBox*> boxes = Along(ray, layers);
  return boxes.empty() ? nullptr : boxes.front();
}

}  // namespace engine
