/*
 * Draws small scenes into an offscreen window and compares the pixels read back with the colours
 * that the numbers demand. The canvas takes the window's size as its reference, so one design unit
 * is one pixel and expected places can be counted by hand. A test adds pictures, calls Draw, which
 * steps the world and copies the screen into pixels_, and then looks at single pixels, which hold
 * the frame of the last Draw. The packer test at the end needs no window.
 */
#include "engine/graphics/renderer.h"

#include <gtest/gtest.h>

#include <array>
#include <random>
#include <utility>

#include "engine/assets/late_reader.h"
#include "engine/assets/picture_data.h"
#include "engine/core/world.h"
#include "engine/graphics/atlas.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"
#include "engine/graphics/render_texture.h"
#include "engine/window/window.h"
#include "tests/engine/picture_entry.h"

namespace {

using namespace engine;
using Pixel = std::array<int, 4>;

constexpr int kWidth = 312, kHeight = 144;

/// A picture over its object's rectangle.
class Picture : public Drawable {
 public:
  SpritePtr sprite;
  void Draw(DrawList& out) override {
    sprite ? out.Sprite(Object().LocalRect(), *sprite, color, material)
           : out.Quad(Object().LocalRect(), {}, nullptr, color, material);
  }
};

/// Four pixels: red and green above, blue and white below.
SpritePtr FourColours() {
  return MakeSprite("four", 2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255});
}

class Drawing : public testing::Test {
 protected:
  void SetUp() override {
    window_ = Window::Open({.width = kWidth, .height = kHeight, .face = Window::Face::Offscreen});
    ASSERT_TRUE(window_);
    window_->Show(world_);
    root_ = &Object::Create("Canvas");
    root_->Add<Canvas>([](Canvas& canvas) { canvas.reference = Vec2(kWidth, kHeight); });
  }
  // The screen size is global and outlives the fixture, so it is set back for whatever runs next
  // in the same program.
  ~Drawing() override { SetScreenSize({1560, 720}); }

  Picture& Add(Rect place, SpritePtr sprite, Color color = {}, MaterialPtr material = nullptr,
               Object* parent = nullptr) {  // counted from the lower left corner
    Object& object = Object::Create("Picture", parent ? parent : root_);
    object.MakeRect();
    // With anchors and pivot in the lower left corner, the position is the distance between that
    // corner of the picture and that of its parent.
    object.SetAnchors(Vec2(0), Vec2(0));
    object.SetPivot(Vec2(0));
    object.SetAnchoredPosition(place.min);
    object.SetSize(place.size);
    Picture& picture = object.Add<Picture>();
    picture.sprite = std::move(sprite);
    picture.color = color;
    picture.material = std::move(material);
    return picture;
  }
  void Draw() {
    world_.Step(0.016f);
    pixels_ = Renderer::Get()->Read(*Renderer::Get()->Screen());
  }
  Pixel At(int x, int y) const {  // from the lower left corner
    // Rows are stored from the top down, four bytes a pixel: At(10, 20) reads row 144 - 1 - 20 =
    // 123, thus byte 4 * (123 * 312 + 10) = 153544. Keep x below 312 and y below 144.
    const uint8_t* pixel = pixels_.data() + size_t{4} * ((kHeight - 1 - y) * kWidth + x);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
  }

  // Stands before window_, so that it is destroyed after the window that shows it.
  World world_;
  std::unique_ptr<Window> window_;
  Object* root_ = nullptr;
  std::vector<uint8_t> pixels_;
};

constexpr Pixel kBlack{0, 0, 0, 255}, kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255},
    kWhite{255, 255, 255, 255};

TEST_F(Drawing, PicturesStandOnWholePixelsTheRightWayUp) {
  Add({{10, 20}, {2, 2}}, FourColours());
  // Expected at 30, 40: the fractions must be rounded away, else neighbouring colours would mix.
  Add({{30.3f, 40.4f}, {2, 2}}, FourColours());
  Draw();
  for (const auto& [x, y] : {std::pair(10, 20), {30, 40}}) {
    EXPECT_EQ(At(x, y + 1), kRed);
    EXPECT_EQ(At(x + 1, y + 1), kGreen);
    EXPECT_EQ(At(x, y), kBlue);
    EXPECT_EQ(At(x + 1, y), kWhite);
    EXPECT_EQ(At(x + 2, y), kBlack);
    EXPECT_EQ(At(x - 1, y), kBlack);
  }
  EXPECT_EQ(Renderer::Get()->LastFrame().draw_calls, 1u);
}

TEST_F(Drawing, MaterialsChangeColours) {
  const SpritePtr red = MakeSprite("red", 1, 1, {200, 0, 0, 255});
  const Color half{1, 1, 1, 0.5f};
  // The blue strip is added first and lies beneath the rest. Half transparent red over it gives
  // 200 / 2 = 100 red and 255 / 2 = 127 blue; additive red leaves the blue at 255.
  Add({{0, 0}, {60, 10}}, nullptr, {0, 0, 1, 1});
  Add({{0, 0}, {10, 10}}, red);
  Add({{10, 0}, {10, 10}}, red, half);
  Add({{20, 0}, {10, 10}}, red, Color::White, MakeMaterial("additive"));
  Add({{30, 0}, {10, 10}}, red, Color::White, MakeMaterial("grey"));
  Add({{40, 0}, {10, 10}}, red, {0, 1, 0, 1}, MakeMaterial("tint"));
  Add({{50, 0}, {10, 10}}, red, {0, 0, 1, 1}, MakeMaterial("hsv"));
  Draw();
  const auto expect_near = [&](int x, Pixel wanted) {
    for (int part = 0; part < 3; ++part) EXPECT_NEAR(At(x, 5)[part], wanted[part], 2) << x << " " << part;
  };
  expect_near(5, {200, 0, 0});
  expect_near(15, {100, 0, 127});
  expect_near(25, {200, 0, 255});
  // Grey weighs red with about 0.3, which makes 60 of 200.
  expect_near(35, {60, 60, 60});
  expect_near(45, {0, 255, 0});
  expect_near(55, {60, 60, 60});
}

TEST_F(Drawing, ShadowsAreNoDarkerWhereTheyLieOverEachOther) {
  const SpritePtr sheet = MakeSprite("sheet", 1, 1, {255, 255, 255, 255});
  Add({{0, 0}, {60, 10}}, nullptr);
  // Both sheets are drawn with the first material before either is drawn with the second. They
  // share x 10 to 20, where one darkening gives 255 * 0.6 = 153, as beside it; two would give 92.
  // The alpha of the screen has to end at 255 again.
  for (const char* step : {"shade", "darken"})
    for (const float x : {0.0f, 10.0f}) Add({{x, 0}, {20, 10}}, sheet, {1, 1, 1, 0.4f}, MakeMaterial(step));
  Add({{40, 0}, {10, 10}}, sheet, {1, 0, 0, 1});
  Draw();
  for (const int x : {5, 15, 25}) {
    EXPECT_NEAR(At(x, 5)[0], 153, 2) << x;
    EXPECT_EQ(At(x, 5)[3], 255) << x;
  }
  EXPECT_EQ(At(35, 5), kWhite);
  EXPECT_EQ(At(45, 5), kRed);
}

TEST_F(Drawing, ASharedMaterialTintsAllThatWearIt) {
  const SpritePtr white = MakeSprite("white", 1, 1, {255, 255, 255, 255});
  const MaterialPtr shared = MakeMaterial("gradient", Vec4(1), Vec4(1));
  Add({{0, 0}, {10, 10}}, white, Color::White, shared);
  Add({{20, 0}, {10, 10}}, white, {1, 1, 0, 1}, shared);
  Draw();
  EXPECT_EQ(At(5, 5), kWhite);
  // Both pictures hold this one material, so the change reaches them without touching either. The
  // second is yellow by itself; yellow times red is red, too.
  shared->params[0] = shared->params[1] = {1, 0, 0, 1};
  Draw();
  for (const int x : {5, 25}) EXPECT_EQ(At(x, 5), kRed) << x;
}

TEST_F(Drawing, SlantedSheetsHaveSoftEdgesAndTheirFullArea) {
  for (const float turn : {7.0f, 45.0f, 200.0f}) {
    Picture& sheet = Add({{150, 60}, {60, 30}}, nullptr);
    // Turns about the lower left corner at 150, 60. Even at 200 degrees the lowest point is near y
    // 11, so no area is lost beyond the edge of the screen.
    sheet.Object().SetLocalEuler({0, 0, turn});
    Draw();
    float area = 0;
    int soft = 0;
    for (int x = 0; x < kWidth; ++x)
      for (int y = 0; y < kHeight; ++y) {
        // White on black makes red / 255 the covered share of a pixel, so the sum is the area, 60
        // * 30 = 1800.
        area += static_cast<float>(At(x, y)[0]) / 255;
        soft += At(x, y)[0] > 20 && At(x, y)[0] < 235;
      }
    EXPECT_NEAR(area, 60 * 30, 12) << turn;
    EXPECT_GT(soft, 100) << turn;
    sheet.Object().DestroyNow();
  }
}

TEST_F(Drawing, MasksCutPicturesAndKeepTheirPixels) {
  Object& mask = Object::Create("Mask", root_);
  mask.MakeRect();
  mask.SetAnchors(Vec2(0), Vec2(0));
  mask.SetPivot(Vec2(0));
  mask.SetAnchoredPosition({100, 50});
  mask.SetSize({3, 1});
  mask.Add<Mask>();
  Add({{-1, 0}, {2, 2}}, FourColours(), {}, nullptr, &mask);  // only its lower right pixel is inside
  Object& turned = Add({{2, -10}, {20, 20}}, nullptr, {}, nullptr, &mask).Object();
  // Without the mask this diamond would whiten all the pixels tested below: at y 50 it reaches
  // from x 92 to 112. The black ones thus prove that turned pictures are cut as well.
  turned.SetLocalEuler({0, 0, 45});
  Draw();
  EXPECT_EQ(At(100, 50), kWhite);
  EXPECT_EQ(At(99, 50), kBlack);
  EXPECT_EQ(At(100, 51), kBlack);
  EXPECT_EQ(At(102, 50), kWhite);
  EXPECT_EQ(At(102, 55), kBlack);
}

TEST_F(Drawing, ACameraDrawsIntoATexture) {
  Camera& camera = Object::Create("Camera").Add<Camera>();
  camera.target = MakeRenderTexture(20, 10);
  camera.culling_mask = 1u << 9;
  camera.clears = true;
  camera.clear_color = {0, 1, 0, 1};
  // Half the height of the view: the camera sees one unit upwards and, with a target of 20 by 10,
  // two units across. The thing spans y 0 to 0.5 and fills the upper five rows of the texture.
  camera.size = 0.5f;
  camera.Object().SetPosition({0, 0, -5});
  Picture& thing = Object::Create("Thing").Add<Picture>();
  thing.Object().MakeRect();
  thing.Object().SetSize({2, 0.5f});
  thing.Object().SetPosition({0, 0.25f, 0});  // the upper half of what the camera sees
  thing.Object().SetLayer(9);
  thing.color = {1, 0, 0, 1};
  Add({{0, 0}, {20, 10}}, MakeSprite("shown", camera.target));
  Draw();
  EXPECT_EQ(At(10, 7), kRed);
  EXPECT_EQ(At(10, 2), kGreen);
}

TEST_F(Drawing, TheBlurredScreenIsHalfAsLargeAndSoft) {
  Add({{0, 0}, {kWidth / 2, kHeight}}, nullptr);
  Draw();
  const TexturePtr blurred = BlurredScreen();
  ASSERT_EQ(blurred->width, kWidth / 2);
  ASSERT_EQ(blurred->height, kHeight / 2);
  const std::vector<uint8_t> pixels = Renderer::Get()->Read(*blurred);
  // Any row would do, since the scene is the same at every height. The white half ends at 156 on
  // the screen, thus at 78 in the copy.
  const uint8_t* row = pixels.data() + size_t{4} * 30 * blurred->width;
  const int edge = kWidth / 4;
  EXPECT_EQ(row[4 * 10], 255);
  EXPECT_NEAR(row[4 * edge], 128, 20);
  EXPECT_GT(row[4 * (edge - 3)], row[4 * (edge + 3)]);
  EXPECT_GT(row[4 * (edge + 3)], 10);
  EXPECT_EQ(row[4 * (edge + 40)], 0);
}

TEST_F(Drawing, WhatIsShownLargeComesFromALargerCopy) {
  constexpr int kSide = 10;
  constexpr uint32_t kUsual = 0xff0000ff, kDouble = 0xff00ff00, kFourfold = 0xffff0000;
  const std::string entry = PictureEntry(kSide, {{1, kUsual}, {2, kDouble}, {4, kFourfold}});
  const SpritePtr thing =
      LateReader::Get().Add("thing", *DescribePicture(entry, 1), 1, [entry] { return entry; });
  LateReader::Get().Finish();
  const auto panel = std::make_shared<Sprite>(*thing);
  panel->border = Vec4(2);  // its middle says nothing of its size
  // The picture is 10 wide and has copies of one, two and four times that size, each in its own
  // colour. At 11 the usual one is still good enough, 20 needs the double and 34 the fourfold. The
  // last row shows that large uses do not spoil a small one in the same frame.
  const struct {
    SpritePtr sprite;
    float side;
    Pixel color;
  } kShown[] = {{thing, 5, kRed},   {thing, 10, kRed},  {thing, 11, kRed}, {thing, 20, kGreen},
                {thing, 34, kBlue}, {thing, 60, kBlue}, {panel, 60, kRed}, {thing, 10, kRed}};
  float x = 0;
  // The exchange hands out the old x and moves on by the side, so the squares stand at 0, 5, 15,
  // 26 and so on, up to 210.
  for (const auto& [sprite, side, color] : kShown) Add({{std::exchange(x, x + side), 0}, Vec2(side)}, sprite);
  Draw();
  x = 0;
  for (const auto& [sprite, side, color] : kShown) {
    for (const float at : {0.0f, side / 2, side - 1})
      EXPECT_EQ(At(static_cast<int>(x + at), static_cast<int>(at)), color) << side << " at " << at;
    x += side;
  }
}

TEST_F(Drawing, BrokenPicturesAreNotDrawn) {
  const auto cut = std::make_shared<Texture>();
  cut->width = cut->height = 100;
  // A picture of 100 by 100 needs 40000 bytes. This one and the one without a texture are left
  // out, while the third still appears.
  cut->pixels.resize(7);
  Add({{0, 0}, {50, 50}}, MakeSprite("cut", cut));
  Add({{0, 0}, {50, 50}}, MakeSprite("none", TexturePtr()));
  Add({{10, 10}, {2, 2}}, FourColours());
  Draw();
  EXPECT_EQ(At(5, 5), kBlack);
  EXPECT_EQ(At(10, 11), kRed);
}

TEST_F(Drawing, PicturesComeBackWhenTheAtlasStartsAfresh) {
  Add({{10, 20}, {2, 2}}, FourColours());
  Draw();
  // The places given out in the first frame are gone, so the second has to put the picture into
  // the atlas again.
  Atlas::Get().Reset();
  Draw();
  EXPECT_EQ(At(10, 21), kRed);
}

TEST(ShelfPacker, PlacesNeverOverlapAndAreUsedAgain) {
  struct Taken {
    ShelfPacker::Place place;
    int width, height;
  };
  ShelfPacker packer(512, 512);
  std::vector<Taken> taken;
  std::mt19937 random(7);
  int refused = 0;
  // Takes outnumber frees by about 10 in 100 steps, or 400 in all. At some 787 pixels each that is
  // more than the 262144 there are, so the packer must refuse at times. The fixed seed repeats the
  // same run.
  for (int step = 0; step < 4000; ++step) {
    if (random() % 100 < 45 && !taken.empty()) {
      const size_t i = random() % taken.size();
      packer.Free(taken[i].place);
      taken.erase(taken.begin() + static_cast<std::ptrdiff_t>(i));
      continue;
    }
    const int width = 4 + static_cast<int>(random() % 60), height = 4 + static_cast<int>(random() % 40);
    const auto place = packer.Take(width, height);
    if (!place) {
      ++refused;
      continue;
    }
    ASSERT_LE(place->x + width, 512);
    ASSERT_LE(place->y + height, 512);
    for (const Taken& other : taken)
      ASSERT_FALSE(place->x < other.place.x + other.width && other.place.x < place->x + width &&
                   place->y < other.place.y + other.height && other.place.y < place->y + height);
    taken.push_back({*place, width, height});
  }
  EXPECT_GT(refused, 0) << "the area was never full";
  for (const Taken& each : taken) packer.Free(each.place);
  // Succeeds only if the freed places have grown together again over the whole area.
  EXPECT_TRUE(packer.Take(512, 512)) << "all is free, and one piece again";
}

}  // namespace
