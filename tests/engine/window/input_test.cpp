/*
 * Checks that input is queued until a step of the world and then answers for that one frame. Input
 * is a single shared object, so the tests reset it at both ends.
 */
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
  // Down and up fall into the same frame: the key counts as pressed in it but not as held.
  input.Tap(Key::Back);
  EXPECT_FALSE(input.PointerPressed()) << "it waits for the next frame";

  world.Step(0.016f);
  EXPECT_TRUE(input.PointerPressed());
  EXPECT_TRUE(input.PointerHeld());
  // Input comes with y from the top and is answered with y from the bottom, so 0 becomes 720.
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

TEST(Input, HearsOneOfSeveralPointersAtATime) {
  World world;
  Input& input = Input::Get();
  input.Reset();
  input.multi_touch = false;
  // Pointer 1 comes first and is the only one heard until it lifts. The moves and the release of
  // the others are dropped, and a new press of pointer 2 is then accepted.
  for (const int pointer : {1, 2, 0}) input.Press({10, 10}, pointer);
  for (const int pointer : {2, 0, 1, 2, 0}) input.Move({20, 10}, pointer);
  input.Release({20, 10}, 2);
  input.Release({20, 10}, 1);
  input.Press({10, 10}, 2);
  world.Step(0.016f);
  std::string heard;
  for (const InputEvent& event : input.Events())
    heard += "+~-"[static_cast<int>(event.kind)] + std::to_string(event.pointer);
  EXPECT_EQ(heard, "+1~1-1+2");
  input.Reset();
}

}  // namespace
