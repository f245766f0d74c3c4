#include "engine/window/input.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"

namespace {

using namespace engine;

TEST(Input, AnswersForTheFrameThatRuns) {
  World world;
  Input& input = Input::Get();
  input.Reset();
  input.Press({780, 0});  // the middle of the upper edge
  input.Tap(Key::Back);
  EXPECT_FALSE(input.PointerPressed()) << "it waits for the next frame";

  world.Step(0.016f);
  EXPECT_TRUE(input.PointerPressed());
  EXPECT_TRUE(input.PointerHeld());
  EXPECT_EQ(input.PointerPosition(), Vec2(780, 720));
  EXPECT_TRUE(input.KeyDown(Key::Back));
  EXPECT_FALSE(input.KeyHeld(Key::Back));

  world.Step(0.016f);
  EXPECT_FALSE(input.PointerPressed());
  EXPECT_TRUE(input.PointerHeld());
  EXPECT_FALSE(input.KeyDown(Key::Back));

  input.Press({10, 10}, 1);
  input.Release({780, 0});
  world.Step(0.016f);
  EXPECT_TRUE(input.PointerReleased());
  EXPECT_TRUE(input.PointerHeld()) << "the second finger is still down";
  input.Reset();
}

}  // namespace
