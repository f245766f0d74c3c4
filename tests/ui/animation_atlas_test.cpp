/*
 * Plays frame-based transform and color animations and a curve animation in a stepped engine
 * world, and compares positions, colors and end notices with values worked out by hand. Animations
 * are built either from structs or from template text. A test starts one, advances the world by
 * chosen seconds and then reads the moved object or tinted sprite, so how the time is split into
 * steps matters as well as its sum.
 */
#include "ui/parts/animation_atlas.h"

#include <gtest/gtest.h>

#include "engine/core/template.h"
#include "engine/core/world.h"
#include "ui/parts/curve_adapt.h"

namespace Game {
namespace {

TransformAnimationFrame MoveTo(float x, float seconds) {
  TransformAnimationFrame frame;
  frame.FramesTotalTime = seconds;
  frame.framePosition.frameVarData_.x = x;
  return frame;
}

struct MoveCase {
  const char* name;
  std::vector<float> steps;
  float x;
  bool playing;
};
class TransformAtlas : public testing::TestWithParam<MoveCase> {};

TEST_P(TransformAtlas, MovesThroughItsFrames) {
  engine::World world;
  engine::Object& target = engine::Object::Create("target");
  auto& atlas = engine::Object::Create("atlas").Add<TransformAnimationAtlas>();
  atlas.TargetTransform = target;
  atlas.Animations = {{"Hit", false, {MoveTo(1, 0.5f), MoveTo(3, 0.5f)}}, {"Idle", true, {MoveTo(1, 1)}}};
  const bool idle = std::string_view(GetParam().name) == "loops";
  ASSERT_TRUE(atlas.PlayAnimation(idle ? "Idle" : "Hit"));
  // Asking for the animation that is already running returns false.
  EXPECT_FALSE(atlas.PlayAnimation(atlas.PlayingAnimationName));
  for (const float step : GetParam().steps) world.Step(step);
  EXPECT_NEAR(target.LocalPosition().x, GetParam().x, 1e-4);
  EXPECT_EQ(atlas.IsPlaying, GetParam().playing);
  // An unknown name is refused as well, yet the call still puts the target back where it started,
  // as the next check shows.
  EXPECT_FALSE(atlas.PlayAnimation("Nothing"));
  EXPECT_EQ(target.LocalPosition().x, 0);
}
// Hit goes from 0 to 1 to 3 in half seconds, so 0.75 s is halfway through its second frame, at 2.
// In the loop the 1.5 s step ends the pass and its surplus is dropped: the next 0.25 s gives 0.25,
// not 0.75.
INSTANTIATE_TEST_SUITE_P(Ui, TransformAtlas,
                         testing::Values(MoveCase{"first_frame", {0.25f}, 0.5f, true},
                                         MoveCase{"second_frame", {0.25f, 0.5f}, 2, true},
                                         MoveCase{"end", {0.5f, 0.4f, 0.2f}, 3, false},
                                         MoveCase{"one_long_step", {5}, 3, false},
                                         MoveCase{"loops", {1.5f, 0.25f}, 0.25f, true}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST(ColorAtlas, TintsAndEndsAfterALongFrame) {
  engine::World world;
  engine::Object& object = engine::Object::Create("actor");
  auto& picture = object.Add<engine::SpriteRenderer>();
  auto& atlas =
      object.Add<ColorAnimationAtlas>([](auto& one) { one.type = TintTargets::ColorInSpriteRender; });
  ColorAnimationFrame red, blue;
  red.FramesTotalTime = blue.FramesTotalTime = 0.5f;
  red.frameColor.frameVarData_ = {1, 0, 0, 1};
  blue.frameColor.frameVarData_ = {0, 0, 1, 1};
  atlas.Animations = {{"Flash", false, {red, blue}}};
  ASSERT_TRUE(atlas.PlayAnimation("Flash"));
  world.Step(0.25f);
  EXPECT_FLOAT_EQ(picture.color.g, 0.5f);
  // At 0.75 s in total the color is halfway from red to blue.
  world.Step(0.5f);
  EXPECT_FLOAT_EQ(picture.color.r, 0.5f);
  EXPECT_FLOAT_EQ(picture.color.b, 0.5f);
  world.Step(0.9f);
  EXPECT_FALSE(atlas.IsPlaying);
  EXPECT_EQ(picture.color, (engine::Color{0, 0, 1, 1}));
  // The last color stays after the end; StopAnim brings back the one from before the animation.
  atlas.StopAnim();
  EXPECT_EQ(picture.color, engine::Color::White);
}

TEST(AtlasTexts, SayWhereFramesLead) {
  engine::World world;
  const auto made = engine::Template::Parse(R"(
      <template><node name="Actor" TransformAnimationAtlas.TargetTransform="."
          TransformAnimationAtlas.Animations="
            Hit: 0.5 x -12 turn 8; 0.5 ease OutQuad |
            Idle loop: 1 y 2 scale 2; 1"
          ColorAnimationAtlas.Animations="Flash: 0.5 #ff0000; 0.5 #ffffff ease InQuad"/></template>)",
                                            "actor")
                        ->Make();
  engine::Object& actor = *made->Find("Actor");
  auto& atlas = *actor.Get<TransformAnimationAtlas>();
  ASSERT_TRUE(atlas.PlayAnimation("Hit"));
  world.Step(0.5f);
  EXPECT_NEAR(actor.LocalPosition().x, -12, 0.01);
  EXPECT_NEAR(actor.LocalEuler().z, 8, 0.01);
  // The second frame names no x and so leads back to 0. Halfway through, OutQuad has reached 0.75,
  // which leaves a quarter of -12.
  world.Step(0.25f);
  EXPECT_NEAR(actor.LocalPosition().x, -3, 0.01);
  ASSERT_TRUE(atlas.PlayAnimation("Idle"));
  EXPECT_TRUE(atlas.Animations[1].IsLoop);
  world.Step(0.5f);
  EXPECT_NEAR(actor.LocalScale().x, 1.5, 0.01);
  auto& colors = *actor.Get<ColorAnimationAtlas>();
  ASSERT_TRUE(colors.PlayAnimation("Flash"));
  world.Step(0.25f);
  EXPECT_NEAR(colors.LerpColor.g, 0.5, 0.01);

  std::vector<Tools::ColorAnimation> wrong;
  // In turn: no colon, a time that is no number, an unknown word, an empty name.
  for (const char* text : {"Flash 0.1 #fff", "Flash: x #ffffff", "Flash: 1 #ffffff fast", ": 1 #ffffff"})
    EXPECT_FALSE(Parse(text, wrong)) << text;
}

TEST(CurveAdaptTest, EndsOnceAndComesBack) {
  engine::World world;
  struct Row {
    CurveAdapt::CurveAnimType type;
    int ends;
  };
  for (const Row& row : {Row{CurveAdapt::Once, 1}, Row{CurveAdapt::Loop, 4}, Row{CurveAdapt::Pingpong, 2}}) {
    auto& move = engine::Object::Create("move").Add<TransformAnimation>();
    move.AnimType = row.type;
    move.endPosition = {4, 0, 0};
    int ends = 0;
    move.OnPassEnd.Add(move, [&](CurveAdapt*) { ++ends; });
    world.Step(0.25f);
    EXPECT_FLOAT_EQ(move.Object().LocalPosition().x, 1);
    // With the step above this makes 4.25 s at one second a pass. Pingpong ends only after going
    // there and back, hence twice.
    for (int i = 0; i < 16; ++i) world.Step(0.25f);
    EXPECT_EQ(ends, row.ends);
    // The handler refers to the local counter, so the object has to go before that variable does.
    move.Object().DestroyNow();
  }
}

}  // namespace
}  // namespace Game
