/*
 * Takes a snapshot of the touchable graphics in the scene and answers which of them lie under a
 * screen point. Visit walks the tree once, handing canvas, mask and touch settings down, and
 * stores a place with a sorting key for each graphic that can be hit. EachAt then tests the places
 * against a ray, and All and Top differ in how they pick by key. Objects that move later are still
 * found where they were, and the graphics are held by plain pointers.
 */
#include "engine/ui/touch_map.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {
namespace {

bool IsSeen(const Object& object, const Camera* camera, const Canvas& canvas) {
  return !camera || (camera->culling_mask >> canvas.LayerOf(object) & 1);
}

}  // namespace

TouchMap::TouchMap() {
  for (const Object* root : World::Get().Roots()) Visit(*root, {});
}

// The state is a copy, so what an object changes reaches its children but not its siblings. The
// counter grows parent first, then child by child, which ranks later objects higher within the
// same order.
void TouchMap::Visit(const Object& object, State state) {
  if (!object.ActiveSelf()) return;
  ++visited_;
  // Reads the mask at the time of the call, so a new mask is linked to the one around it.
  const auto area = [&] { return Area{glm::inverse(object.ToWorld()), object.LocalRect(), state.mask}; };
  bool touchable = false;
  for (Component* component : object.Components()) {
    touchable = touchable || (component->Traits() & Component::kTakesPointer);
    if (!(component->Traits() & Component::kShapes)) continue;
    if (const auto* canvas = As<Canvas>(component)) {
      if (!canvas->Enabled()) return;
      // The outermost canvas decides camera and depth; one inside it can change no more than the
      // order. Without a camera the depth is 1 << 30, to rank above ordinary cameras.
      if (!state.canvas) {
        state.canvas = canvas;
        state.camera = canvas->SeenBy();
        state.depth = state.camera ? state.camera->depth : 1 << 30;
      }
      // The layer sits in the upper half, so layer 1 with order 0 beats layer 0 with order 999.
      if (state.canvas == canvas || canvas->override_sorting)
        state.order = (int64_t{canvas->sorting_layer} << 32) + canvas->sorting_order;
    } else if (!component->Enabled()) {
      continue;
    } else if (const auto* group = As<CanvasGroup>(component)) {
      state.touches = group->takes_touches && (group->ignore_parents || state.touches);
    } else if (As<Mask>(component)) {
      masks_.push_back(area());
      state.mask = static_cast<int>(masks_.size()) - 1;
    }
  }
  // A second pass, because a mask, group or canvas may stand after the graphic among the
  // components and still has to count for it.
  if (touchable && state.canvas && state.touches && IsSeen(object, state.camera, *state.canvas)) {
    for (Component* component : object.Components()) {
      constexpr int kGraphic = Component::kDraws | Component::kTakesPointer;
      if ((component->Traits() & kGraphic) != kGraphic || !component->Running()) continue;
      // The two traits together are taken as proof of a Graphic; the cast itself checks nothing.
      auto* graphic = static_cast<Graphic*>(component);
      if (graphic->takes_touches)
        places_.push_back({{state.depth, state.order, visited_}, {graphic, state.camera}, area()});
    }
  }
  for (const Object* child : object.Children()) Visit(*child, state);
}

template <class Found>
void TouchMap::EachAt(Vec2 screen, const Found& found) const {
  std::vector<std::pair<const Camera*, Ray>> rays;  // hundreds of canvases, a handful of cameras
  const auto ray_of = [&](const Camera* camera) {
    const auto known = std::ranges::find(rays, camera, &std::pair<const Camera*, Ray>::first);
    if (known != rays.end()) return known->second;
    const Ray straight{Vec3(screen, -1e4f), Vec3(0, 0, 1)};
    return rays.emplace_back(camera, camera ? camera->ScreenToRay(screen) : straight).second;
  };
  for (const Place& place : places_) {
    const Ray ray = ray_of(place.hit.camera);
    Vec2 local(0);
    const auto is_inside = [&](const Area& area) {
      const Vec3 from = Vec3(area.to_local * Vec4(ray.origin, 1));
      const Vec3 way = Vec3(area.to_local * Vec4(ray.direction, 0));
      // The object lies in its local plane z = 0: from z = -10 with a step of 2 the ray meets it
      // at distance 5.
      const float distance = -from.z / way.z;
      if (!(distance >= 0)) return false;  // also when it is seen from its edge
      local = Vec2(from + way * distance);
      return area.rect.Contains(local);
    };
    // is_inside leaves the point in `local`, so IsHit has to come right after it, before the masks
    // overwrite it.
    if (!is_inside(place.area) || !place.hit.graphic->IsHit(local)) continue;
    // Goes from the innermost mask outwards and stops at the first one that misses the point;
    // below 0 the whole chain was passed.
    int mask = place.area.mask;
    while (mask >= 0 && is_inside(masks_[mask])) mask = masks_[mask].mask;
    if (mask < 0) found(place);
  }
}

std::vector<TouchMap::Hit> TouchMap::All(Vec2 screen) const {
  std::vector<const Place*> found;
  EachAt(screen, [&](const Place& place) { found.push_back(&place); });
  // Topmost first: depth decides, then order, then the place in the tree.
  std::ranges::sort(found, std::greater(), [](const Place* place) { return place->key; });
  std::vector<Hit> hits;
  for (const Place* place : found) hits.push_back(place->hit);
  return hits;
}

TouchMap::Hit TouchMap::Top(Vec2 screen) const {
  const Place* top = nullptr;
  EachAt(screen, [&](const Place& place) {
    // Graphics on one object share a key; here the first of them stays.
    if (!top || place.key > top->key) top = &place;
  });
  return top ? top->hit : Hit();
}

}  // namespace engine
