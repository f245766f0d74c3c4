#pragma once

#include <optional>

#include "engine/core/component.h"
#include "engine/core/signal.h"
#include "engine/graphics/sprite.h"

namespace engine {

struct Ray {
  Vec3 origin, direction;
};

/// Render layers, one bit each.
struct LayerMask {
  uint32_t bits = ~0u;
  LayerMask(uint32_t bits = ~0u) : bits(bits) {}
  operator uint32_t() const { return bits; }
};
bool Parse(std::string_view text, LayerMask& out);  // "Default SelectTarget"

/// Looks from its object's place along its z axis. Screen points count in pixels of the window from its lower
/// left corner. With a target it draws into that texture instead of the window.
class Camera : public Component {
 public:
  bool orthographic = true;
  float size = 3.6f;         // orthographic: half the visible height, in world units
  float field_of_view = 60;  // perspective: vertical, degrees
  float near_plane = 0.3f, far_plane = 1000;
  int depth = 0;           // later ones draw over earlier ones
  LayerMask culling_mask;  // render layers that it sees
  Rect viewport{{0, 0}, {1, 1}};
  bool clears = false;
  Color clear_color{0, 0, 0, 1};
  TexturePtr target;
  std::optional<Mat4> projection;              // replaces the computed one while set
  bool allows_hdr = true, allows_msaa = true;  // wishes of the game; edges are smooth either way
  Signal<> OnPreCull;                          // each time before it draws

  ~Camera() override;
  void OnEnable() override;
  void OnDisable() override;

  /// Width to height of the picture that it draws.
  float Aspect() const;
  /// Where its picture lies in the window, or in its target, in pixels from the lower left corner.
  Rect PixelRect() const;
  Mat4 Projection() const;
  Mat4 View() const;
  /// x, y in screen pixels, z the distance in front of the camera (negative: behind).
  Vec3 WorldToScreen(Vec3 world) const;
  Vec3 ScreenToWorld(Vec3 screen) const;
  Ray ScreenToRay(Vec2 screen) const;

  /// Enabled cameras by depth.
  static const std::vector<Camera*>& All();
  /// The one whose object has the tag "MainCamera"; none without.
  static Camera* Main();

  DESCRIBE(Camera, Component,
           FIELDS(orthographic, size, field_of_view, near_plane, far_plane, depth, culling_mask, clears,
                  clear_color))
};

/// The point of `rect` under a screen point, in its local units. Without a camera the rectangle is taken to
/// stand in screen pixels. None when the ray runs along the rectangle's plane or away from it.
std::optional<Vec2> ScreenToLocal(const Object& rect, Vec2 screen, const Camera* camera);

/// The rotation that looks along `direction`, upright as far as that goes.
Quat LookAlong(Vec3 direction, Vec3 up = Vec3(0, 1, 0));

/// The window's size in pixels.
Vec2 ScreenSize();
void SetScreenSize(Vec2 pixels);  // the window calls it, and tests

}  // namespace engine
