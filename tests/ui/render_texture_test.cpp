/*
 * Draws a small world into an offscreen window and reads the pixels back, to check that raw images
 * with a RenderTextureShower show the part of the world that lies behind them. The second test
 * checks which objects move when a tree is put on another layer.
 */
#include <gtest/gtest.h>

#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/window/window.h"
#include "ui/parts/render_texture_manager.h"

namespace Game {
namespace {

constexpr int kWidth = 312, kHeight = 144;

/// The world behind the interface: a red sheet in the upper right of the view, on a layer that the screen's
/// own camera does not see.
TEST(RenderTextures, ShowWhatLiesBehindTheirRectangle) {
  const auto window =
      engine::Window::Open({.width = kWidth, .height = kHeight, .face = engine::Window::Face::Offscreen});
  ASSERT_TRUE(window);
  engine::SetResolution({0, 0});  // the window's own
  engine::World world;
  window->Show(world);
  // The main camera culls everything, so red can reach the screen through the raw images alone.
  // Its size 0.72 is half the height: 1.44 units on 144 pixels make 100 pixels a unit, which puts
  // the sheet's middle at x 156 + 50 = 206 and y 72 - 30 = 42.
  engine::Template::Parse(R"(
    <template>
      <Camera name="Eye" tag="MainCamera" position="0 0 -10" Camera.size="0.72" culling_mask="0" clears="1"
              clear_color="#000000"/>
      <SpriteRenderer name="Sheet" layer="9" position="0.5 0.3 0" scale="0.4"/>
      <Canvas name="Canvas" reference="312 144">
        <RawImage name="Left" rect="0 0 100 144" RenderTextureShower.textureMask="9"/>
        <RawImage name="Right" rect="156 0 156 144" RenderTextureShower.textureMask="9"/>
        <RawImage name="Other" rect="100 0 56 144" RenderTextureShower.textureMask="10"/>
      </Canvas>
    </template>)",
                          "stage")
      ->Make();
  const engine::Object& stage = *world.Roots().front();
  stage.Find("Sheet")->Get<engine::SpriteRenderer>()->sprite =
      engine::MakeSprite("red", 100, 100, std::vector<uint8_t>(40000, 255));
  stage.Find("Sheet")->Get<engine::SpriteRenderer>()->color = {1, 0, 0, 1};
  const auto texture = [&](const char* name) {
    return stage.Find("Canvas")->Find(name)->Get<engine::RawImage>()->texture;
  };
  EXPECT_EQ(texture("Left"), texture("Right"));
  EXPECT_NE(texture("Left"), texture("Other"));

  for (const int scale : {1, 2}) {  // the window may change its size meanwhile
    window->Resize(kWidth * scale, kHeight * scale);
    for (int i = 0; i < 2; ++i) world.Step(0.02f);
    const std::vector<uint8_t> pixels = engine::Renderer::Get()->Read(*engine::Renderer::Get()->Screen());
    const auto red = [&](int x, int y) {  // from the upper left corner
      // Four bytes a pixel, and both coordinates grow with the window: at scale 2 the point 206,
      // 42 is column 412 of row 84, in rows of 624 pixels.
      return pixels[size_t{4} * scale * (y * kWidth * scale + x)];
    };
    EXPECT_GT(red(206, 42), 250) << scale;  // where the sheet stands in the world
    // The points mirrored about the middle, y 72 + 30 = 102 and x 156 - 50 = 106, must stay dark,
    // or the picture is flipped.
    EXPECT_LT(red(206, 102), 5) << scale;
    EXPECT_LT(red(106, 42), 5) << scale;
    EXPECT_LT(red(270, 42), 5) << scale;
  }
  // The screen size is global, so it is set again for the tests that run after this one.
  engine::SetScreenSize({1560, 720});
}

TEST(RenderTextures, MoveOnlyTheWorldToTheirLayer) {
  engine::World world;
  engine::Object& root = *engine::Template::Parse(R"(
    <template><node name="Actor"><Text name="Name"><node name="Star"/></Text></node></template>)",
                                                  "actor")
                              ->Make();
  RenderTextureShower::ResetGameObjectLayer(&root, 9);
  EXPECT_EQ(root.Find("Actor")->Layer(), 9);
  // A Text keeps its layer, but the walk goes on below it: Star is moved although its parent is
  // not.
  EXPECT_EQ(root.Find("Actor/Name")->Layer(), 0);
  EXPECT_EQ(root.Find("Actor/Name/Star")->Layer(), 9);
}

}  // namespace
}  // namespace Game
