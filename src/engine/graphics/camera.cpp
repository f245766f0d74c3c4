/*
 * Keeps the list of enabled cameras and turns world points into screen pixels and back. Projection
 * and View give the matrices, with PixelRect supplying the picture's shape; WorldToScreen applies
 * them and ScreenToWorld undoes them. ScreenToRay asks ScreenToWorld for two depths, and
 * ScreenToLocal meets that ray with a rectangle's plane. The window's size and the camera list are
 * shared state, so SetScreenSize changes what a camera without a target computes next.
 */
#include "engine/graphics/camera.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/object.h"

namespace engine {

DESCRIBED(Camera)
namespace {

Vec2 g_screen{1560, 720};
std::vector<Camera*> g_cameras;  // enabled ones, by depth, then by the order of enabling

}  // namespace

Vec2 ScreenSize() {
  return g_screen;
}

void SetScreenSize(Vec2 pixels) {
  g_screen = glm::max(pixels, Vec2(1));
}

bool Parse(std::string_view text, LayerMask& out) {
  out.bits = 0;
  while (!text.empty()) {
    const size_t end = std::min(text.find(' '), text.size());
    if (end > 0) out.bits |= 1u << RenderLayer(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return out.bits != 0;
}

Camera::~Camera() {
  // The list holds bare pointers, so a camera destroyed while enabled has to leave it here; for
  // one that isn't listed this does nothing.
  std::erase(g_cameras, this);
}

void Camera::OnEnable() {
  g_cameras.push_back(this);
}

void Camera::OnDisable() {
  std::erase(g_cameras, this);
}

const std::vector<Camera*>& Camera::All() {
  if (std::ranges::is_sorted(g_cameras, {}, &Camera::depth)) return g_cameras;  // nearly always
  // A stable insertion sort: upper_bound puts a camera behind those of equal depth, which keeps
  // the order of enabling. Of depths 0, 2, 1 only the last one moves.
  for (auto i = g_cameras.begin(); i != g_cameras.end(); ++i)
    std::rotate(std::ranges::upper_bound(g_cameras.begin(), i, (*i)->depth, {}, &Camera::depth), i, i + 1);
  return g_cameras;
}

Camera* Camera::Main() {
  for (Camera* camera : g_cameras)
    if (camera->Object().Tag() == "MainCamera") return camera;
  return nullptr;
}

Rect Camera::PixelRect() const {
  const Vec2 whole = target ? Vec2(target->width, target->height) : g_screen;
  return {viewport.min * whole, viewport.size * whole};
}

float Camera::Aspect() const {
  const Vec2 pixels = PixelRect().size;
  return pixels.x / std::max(pixels.y, 1.0f);
}

Mat4 Camera::Projection() const {
  if (projection) return *projection;
  const float aspect = Aspect();
  if (orthographic) return glm::orthoLH_NO(-size * aspect, size * aspect, -size, size, near_plane, far_plane);
  return glm::perspectiveLH_NO(glm::radians(field_of_view), aspect, near_plane, far_plane);
}

Mat4 Camera::View() const {
  // The conjugate of a unit quaternion is its inverse. A point is moved first and turned second;
  // the object's scale plays no part.
  return glm::translate(glm::mat4_cast(glm::conjugate(Object().Rotation())), -Object().Position());
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
  const Vec4 seen = View() * Vec4(world, 1);
  const Vec4 clip = Projection() * seen;
  const Rect pixels = PixelRect();
  const float w = clip.w != 0 ? clip.w : 1e-6f;
  return Vec3(pixels.min + (Vec2(clip) / w * 0.5f + 0.5f) * pixels.size, seen.z);
}

Vec3 Camera::ScreenToWorld(Vec3 screen) const {
  const Rect pixels = PixelRect();
  const Vec2 flat = (Vec2(screen) - pixels.min) / pixels.size * 2.0f - 1.0f;
  const Mat4 back = glm::inverse(Projection());
  // The computed projections map depth to -1 at the near plane and 1 at the far one, so these are
  // the two ends of the sight line.
  const Vec4 close = back * Vec4(flat, -1, 1), distant = back * Vec4(flat, 1, 1);
  const Vec3 from = Vec3(close) / close.w, to = Vec3(distant) / distant.w;
  // Walks the line until its view depth is screen.z, which suits orthographic and perspective
  // cameras alike.
  const Vec3 seen = from + (to - from) * ((screen.z - from.z) / (to.z - from.z));
  return Vec3(glm::inverse(View()) * Vec4(seen, 1));
}

Ray Camera::ScreenToRay(Vec2 screen) const {
  const Vec3 from = ScreenToWorld({screen, near_plane});
  return {from, glm::normalize(ScreenToWorld({screen, far_plane}) - from)};
}

Quat LookAlong(Vec3 direction, Vec3 up) {
  if (glm::length(direction) < 1e-6f) return Quat(1, 0, 0, 0);
  const Vec3 forward = glm::normalize(direction);
  Vec3 right = glm::cross(up, forward);
  if (glm::length(right) < 1e-6f) right = glm::cross(Vec3(0, 0, 1), forward);  // straight up or down
  right = glm::normalize(right);
  return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

std::optional<Vec2> ScreenToLocal(const Object& rect, Vec2 screen, const Camera* camera) {
  const Ray ray = camera ? camera->ScreenToRay(screen) : Ray{Vec3(screen, -1000), Vec3(0, 0, 1)};
  const Mat4 to_local = glm::inverse(rect.ToWorld());
  const Vec3 from = Vec3(to_local * Vec4(ray.origin, 1));
  const Vec3 step = Vec3(to_local * Vec4(ray.direction, 0));
  // Compared with the step's own length, so that an evenly scaled rectangle gives the same answer
  // at any scale.
  if (std::abs(step.z) < 1e-6f * glm::length(step)) return std::nullopt;
  const float distance = -from.z / step.z;
  // Written this way round so that NaN is refused too.
  if (!(distance >= 0)) return std::nullopt;
  return Vec2(from + step * distance);
}

}  // namespace engine
