/*
 * Moves a CameraController in quarter seconds and compares its radius, angles and place with
 * values worked out by hand.
 */
#include "battle/view/camera_controller.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"

namespace {

using engine::Vec3;
using Game::CameraController;

class Orbit : public testing::Test {
 protected:
  Orbit() : rig(engine::Object::Create("rig").Add<CameraController>()) {
    rig.Radius = 10;
    rig.Object().SetPosition({0, 0, -10});
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) world.Step(0.25f);
  }
  engine::World world;
  CameraController& rig;
};

TEST_F(Orbit, SwingsAroundWhatItLooksAt) {
  rig.AimTargetPosition = {0, 1, 0};
  Steps(1);
  EXPECT_EQ(rig.Object().Position(), Vec3(0, 0, -10));  // nobody has moved it yet
  rig.MoveTo(20, {0, 90, 0}, 0.5f);
  Steps(1);
  // Halfway through 0.5 seconds: from 10 to 20 gives 15.
  EXPECT_FLOAT_EQ(rig.Radius, 15);
  EXPECT_FLOAT_EQ(rig.EulerAngle.y, 45);
  Steps(1);
  EXPECT_FALSE(rig.IsMoving());
  // Ten more make radius 20: (0, 0, -20) turned by 90 degrees is (-20, 0, 0), and the target adds
  // 1 in height.
  EXPECT_LT(glm::distance(rig.Object().Position(), Vec3(-20, 1, 0)), 1e-4f);
  EXPECT_LT(glm::distance(rig.Object().Rotation() * Vec3(0, 0, 1), Vec3(1, 0, 0)), 1e-4f);
}

TEST_F(Orbit, ANewMoveKeepsTheBeginningOfTheOneUnderWay) {
  rig.MoveTo(10, {0, 10, 0}, 1);
  Steps(2);
  rig.MoveTo(10, {0, -10, 0}, 1);
  Steps(1);
  // A quarter of the way from 0 to -10. Counted from the 5 degrees just reached, it would be 1.25.
  EXPECT_FLOAT_EQ(rig.EulerAngle.y, -2.5f);
  Steps(3);
  EXPECT_FLOAT_EQ(rig.EulerAngle.y, -10);
}

TEST_F(Orbit, TimeFollowsFromTheSpeedAndNothingDividesByZero) {
  rig.MoveToByAngleSpeed(10, {0, 30, 0}, 60);
  Steps(1);
  // 30 degrees at 60 a second take half a second, so one step brings 15.
  EXPECT_NEAR(rig.EulerAngle.y, 15, 1e-3f);
  Steps(2);
  rig.MoveTo(12, {0, 0, 0}, 0);
  Steps(1);
  EXPECT_FLOAT_EQ(rig.Radius, 12);
  EXPECT_FALSE(rig.IsMoving());
}

}  // namespace
