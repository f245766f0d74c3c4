/*
 * Checks that a material bound to an animator state is worn while that state plays, has its first
 * parameter moved along with the state's progress, and is taken off again when another state
 * begins.
 */
#include "battle/perform/animator_behaviours.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/motion/animator.h"

namespace Game {
namespace {

TEST(AnimatorMaterial, IsWornDuringItsStateAndFollowsItsProgress) {
  engine::World world;
  engine::Object& hero = engine::Object::Create("Hero");
  auto& picture = engine::Object::Create("Body", &hero).Add<engine::SpriteRenderer>();
  const engine::MaterialPtr own = picture.material = engine::MakeMaterial("grey");
  auto& animator = hero.Add<engine::Animator>([](engine::Animator& made) {
    made.animation = engine::Animation::Parse(
        R"(<animation><state name="idle" length="1" loop="1"/><state name="glow" length="1"/></animation>)",
        "test");
  });
  hero.Add<AnimatorControllerMaterial>([](AnimatorControllerMaterial& made) {
    made.State = "glow";
    made.Material = engine::MakeMaterial("shine");
  });
  world.Step(0.1f);
  EXPECT_EQ(picture.material, own);
  animator.Play("glow");
  // The state lasts one second, so two steps of a quarter bring the parameter to 0.25 and then to
  // 0.5; the material must be the same in both.
  for (const float progress : {0.25f, 0.5f}) {
    world.Step(0.25f);
    EXPECT_EQ(picture.material->name, "shine");
    EXPECT_NEAR(picture.material->params[0].x, progress, 0.01f);
  }
  animator.Play("idle");
  world.Step(0.1f);
  EXPECT_EQ(picture.material, own);
}

}  // namespace
}  // namespace Game
