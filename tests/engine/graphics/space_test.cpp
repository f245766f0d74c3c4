/*
 * Checks how places are carried between the world, the screen and flat panels, and which boxes a
 * ray meets. The first two tests run once for each row of their tables; a Screen sets the global
 * size for as long as the test lasts. Most results are compared by distance, because turning and
 * projecting leave small errors.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/hit_box.h"

namespace {

using namespace engine;

/// A window of this size while it lives.
struct Screen {
  explicit Screen(Vec2 size) { SetScreenSize(size); }
  ~Screen() { SetScreenSize({1560, 720}); }
};

void ExpectNear(Vec3 a, Vec3 b, float most = 0.01f) {
  EXPECT_LT(glm::length(a - b), most)
      << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
}

struct CameraCase {
  const char* name;
  bool orthographic;
  Vec3 place, turn;
  Rect viewport;
};

class Conversions : public testing::TestWithParam<CameraCase> {};

TEST_P(Conversions, LeadBackToWhereTheyCameFrom) {
  World world;
  const Screen screen({1280, 640});
  Camera& camera = Object::Create("Camera").Add<Camera>();
  camera.orthographic = GetParam().orthographic;
  camera.viewport = GetParam().viewport;
  camera.Object().SetPosition(GetParam().place);
  camera.Object().SetEuler(GetParam().turn);

  // A point on the camera's own axis must appear in the middle of its viewport, with its distance
  // of 8 as the third part.
  const Vec3 ahead = camera.Object().LocalToWorld({0, 0, 8});
  const Vec3 seen = camera.WorldToScreen(ahead);
  ExpectNear(seen, {camera.PixelRect().Center(), 8}, 0.05f);

  const Vec3 point = camera.Object().LocalToWorld({1.5f, -0.7f, 12});
  const Vec3 on_screen = camera.WorldToScreen(point);
  EXPECT_GT(on_screen.x, seen.x);  // right is right, up is up
  EXPECT_LT(on_screen.y, seen.y);
  // The way back needs the depth of 12 that on_screen carries in z.
  ExpectNear(camera.ScreenToWorld(on_screen), point);

  Object& panel = Object::Create("Panel");
  panel.MakeRect();
  panel.SetPosition(point);
  // Tilted against the camera, so the line of sight meets the panel at a slant. It still passes
  // through the panel's origin, hence the local 0, 0.
  panel.SetRotation(camera.Object().Rotation() * FromEuler({20, 30, 0}));
  const auto local = ScreenToLocal(panel, Vec2(on_screen), &camera);
  ASSERT_TRUE(local);
  ExpectNear({*local, 0}, Vec3(0));

  panel.SetPosition(camera.Object().LocalToWorld({0, 0, -5}));
  EXPECT_FALSE(ScreenToLocal(panel, Vec2(seen), &camera)) << "the panel lies behind the camera";
}

// The viewport is a share of the window: the last row covers x 640 to 1280 and y 0 to 320 of 1280
// by 640, with its centre at 960, 160.
INSTANTIATE_TEST_SUITE_P(
    Cameras, Conversions,
    testing::Values(CameraCase{"Flat", true, {0, 0, -10}, {0, 0, 0}, {{0, 0}, {1, 1}}},
                    CameraCase{"FlatTurned", true, {3, 1, 2}, {10, 200, 30}, {{0, 0}, {1, 1}}},
                    CameraCase{"Deep", false, {0, 0, -10}, {0, 0, 0}, {{0, 0}, {1, 1}}},
                    CameraCase{"DeepTurned", false, {5, -2, 4}, {-25, 70, 0}, {{0, 0}, {1, 1}}},
                    CameraCase{"PartOfTheWindow", false, {0, 0, 0}, {0, 5, 0}, {{0.5f, 0}, {0.5f, 0.5f}}}),
    [](const auto& row) { return std::string(row.param.name); });

struct FitCase {
  const char* name;
  Vec2 screen;
  float match;
  Vec2 reference, size;
};

class CanvasFit : public testing::TestWithParam<FitCase> {};

TEST_P(CanvasFit, CountsInDesignPixels) {
  World world;
  const Screen screen(GetParam().screen);
  // The canvas is not handed this camera; its camera mode has to find it.
  Camera& camera = Object::Create("Camera").Add<Camera>();
  for (const auto mode : {Canvas::Mode::Camera, Canvas::Mode::Overlay}) {
    Object& object = Object::Create("Canvas");
    object.Add<Canvas>([&](Canvas& canvas) {
      canvas.mode = mode;
      canvas.match = GetParam().match;
      canvas.reference = GetParam().reference;
    });
    ExpectNear({object.Size(), 0}, {GetParam().size, 0}, 0.5f);
    // Its upper right corner is that of the screen.
    const Vec3 corner = object.LocalToWorld({object.LocalRect().Max(), 0});
    // An overlay is laid out in screen pixels already, so its corner needs no camera.
    const Vec3 seen = mode == Canvas::Mode::Camera ? camera.WorldToScreen(corner) : corner;
    ExpectNear({Vec2(seen), 0}, {GetParam().screen, 0}, 0.5f);
  }
}

// Size is screen / scale. Match 1 takes the scale of the heights, 0 that of the widths: 1560 /
// 1280 = 1.219 and 720 / 1.219 = 590.77. Half way between 2 and 1 lies their geometric mean 1.414,
// which gives 1810.2. kWhole takes the smaller one, 1280 / 1560 = 0.82, so the whole reference
// fits and 877.5 are left in height.
INSTANTIATE_TEST_SUITE_P(
    Screens, CanvasFit,
    testing::Values(FitCase{"DesignSize", {1560, 720}, 1, {1560, 720}, {1560, 720}},
                    FitCase{"TwiceAsLarge", {3120, 1440}, 1, {1560, 720}, {1560, 720}},
                    FitCase{"Wider", {1800, 720}, 1, {1560, 720}, {1800, 720}},
                    FitCase{"ByWidth", {1560, 720}, 0, {1280, 720}, {1280, 590.77f}},
                    FitCase{"HalfWay", {2560, 720}, 0.5f, {1280, 720}, {1810.2f, 509.1f}},
                    FitCase{"WholeAndWider", {1680, 720}, Canvas::kWhole, {1560, 720}, {1680, 720}},
                    FitCase{"WholeAndTaller", {1280, 720}, Canvas::kWhole, {1560, 720}, {1560, 877.5f}}),
    [](const auto& row) { return std::string(row.param.name); });

TEST(HitBox, TheRayFindsTheNearestFirst) {
  World world;
  const auto add = [](const char* name, Vec3 place, Vec3 size) -> HitBox& {
    HitBox& box = Object::Create(name).Add<HitBox>();
    box.size = size;
    box.Object().SetPosition(place);
    return box;
  };
  // Added before the closer one, so the expected order cannot come from the order of making. A
  // depth of 0 must still be hit from the front.
  HitBox& distant = add("distant", {0, 0, 9}, {2, 2, 0});
  HitBox& close = add("close", {0.5f, 0, 4}, {2, 2, 1});
  add("beside", {5, 0, 4}, {2, 2, 2});
  add("behind", {0, 0, -4}, {2, 2, 2});
  HitBox& turned = add("turned", {0, 0, 6}, {2, 2, 0});
  turned.Object().SetEuler({0, 90, 0});  // seen from its edge

  const Ray ahead{{0, 0, 0}, {0, 0, 1}};
  EXPECT_EQ(HitBox::Along(ahead), (std::vector<HitBox*>{&close, &distant}));
  close.SetEnabled(false);
  EXPECT_EQ(HitBox::Nearest(ahead), &distant);
  distant.Object().SetLayer(3);
  // With layer 3 masked out and the close box switched off, just the turned one lies ahead, and
  // its edge is no hit.
  EXPECT_EQ(HitBox::Nearest(ahead, ~(1u << 3)), nullptr);
}

TEST(Camera, LooksAlongADirection) {
  // For the way straight up, the up axis of the result lies level, so its y may be 0 but not
  // clearly negative.
  for (const Vec3& way : {Vec3(0, 0, 1), Vec3(1, 2, -3), Vec3(0, 1, 0), Vec3(-1, 0, 0)}) {
    ExpectNear(LookAlong(way) * Vec3(0, 0, 1), glm::normalize(way));
    EXPECT_GE((LookAlong(way) * Vec3(0, 1, 0)).y, -0.001f) << "upside down";
  }
}

}  // namespace
