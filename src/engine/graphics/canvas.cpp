#include "engine/graphics/canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/core/object.h"
#include "engine/ui/names.h"

namespace engine {

DESCRIBED(Canvas)
DESCRIBED(CanvasGroup)
DESCRIBED(Nudge)
DESCRIBED(Mask)
namespace {

constexpr float kDistance = 100;  // of a canvas from its camera

/// Only what differs is set: every change makes all places below be worked out again. A place is never met to
/// the last digit.
void Place(Object& object, Vec2 size, Vec3 position, Quat rotation, float scale) {
  if (!object.IsRect()) object.MakeRect();
  if (object.Pivot() != Vec2(0.5f)) object.SetPivot(Vec2(0.5f));
  object.SetSize(size);
  constexpr float kSame = 1e-2f;  // of a unit on the canvas
  if (glm::distance(object.Position(), position) > kSame * scale) object.SetPosition(position);
  if (object.LocalRotation() != rotation) object.SetLocalRotation(rotation);
  if (object.LocalScale() != Vec3(scale)) object.SetLocalScale(scale);
}

const Canvas* Above(const Canvas& canvas) {
  for (const Object* object = canvas.Object().Parent(); object; object = object->Parent())
    for (Component* component : object->Components())
      if (component->Traits() & Component::kShapes)  // few do: asked for each canvas in each frame
        if (const auto* above = As<Canvas>(component)) return above;
  return nullptr;
}

}  // namespace

bool Parse(std::string_view text, CanvasMode& out) {
  return ParseName(text, {"camera", "overlay", "world"}, out);
}

float DesignScale() {
  const Vec2 share = ScreenSize() / Vec2(1560, 720);
  return std::min(share.x, share.y);
}

bool Canvas::IsRoot() const {
  return !Above(*this);
}

int Canvas::Order() const {
  const Canvas* above = override_sorting ? nullptr : Above(*this);
  return above ? above->Order() : sorting_order;
}

int Canvas::Layer() const {
  const Canvas* above = override_sorting ? nullptr : Above(*this);
  return above ? above->Layer() : sorting_layer;
}

Camera* Canvas::SeenBy() const {
  if (const Canvas* above = Above(*this)) return above->SeenBy();
  if (mode == Mode::Overlay) return nullptr;
  if (camera) return camera.Get();
  const auto sees = [this](const Camera* each) {
    return !each->target && (each->culling_mask >> Object().Layer() & 1);
  };
  const auto& cameras = Camera::All();
  const auto topmost = std::find_if(cameras.rbegin(), cameras.rend(), sees);
  return topmost == cameras.rend() ? nullptr : *topmost;
}

void Canvas::Fit() {
  if (mode == Mode::World || !IsRoot()) return;
  const Camera* seen_by = SeenBy();
  const Vec2 screen = seen_by ? seen_by->PixelRect().size : ScreenSize();
  // Between the two rules in proportion of the logarithms, so that "twice" and "half" weigh the same.
  const Vec2 by_side = glm::log2(screen / reference);
  const float scale =
      std::exp2(match < 0 ? std::min(by_side.x, by_side.y) : by_side.x + (by_side.y - by_side.x) * match);

  if (!seen_by) {
    Place(Object(), screen / scale, Vec3(screen / 2.0f, 0), Quat(1, 0, 0, 0), scale);
    return;
  }
  const float distance = std::min(kDistance, (seen_by->near_plane + seen_by->far_plane) / 2);
  const float height = 2 * (seen_by->orthographic ? 1 : distance) / seen_by->Projection()[1][1];
  const Quat turn = seen_by->Object().Rotation();
  Place(Object(), screen / scale, seen_by->Object().Position() + turn * Vec3(0, 0, distance), turn,
        height / screen.y * scale);
}

}  // namespace engine
