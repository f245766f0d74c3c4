#include "battle/perform/scenery.h"

#include <gtest/gtest.h>

#include <string>

#include "battle/core/pvp_scene_model.h"
#include "model/player/tutorial_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

class SceneryOfBattles : public GameStage {
 protected:
  static size_t In(const std::string& battle, size_t count) {
    Battle().battleID = battle;
    return Scenery::SettingOfBattle(count);
  }
};

TEST_F(SceneryOfBattles, IsAnotherOneEachTimeAndTheSameForWhoComesBack) {
  Battle().battleType = PVP::BattleType::Standard;
  for (const size_t count : {2, 5, 6, 7})
    for (int battle = 1; battle < 1200; ++battle) {
      const size_t here = In(std::to_string(battle), count);
      EXPECT_LT(here, count);
      EXPECT_NE(here, In(std::to_string(battle + 1), count)) << battle;
      EXPECT_EQ(here, In(std::to_string(battle), count));
    }
  EXPECT_LT(In("b-17_x", 6), 6U);
  EXPECT_EQ(In("", 6), 0U);
}

TEST_F(SceneryOfBattles, FollowsTheActsOfTheFirstEvening) {
  Battle().battleType = PVP::BattleType::PVPTutorial;
  TutorialModel& evening = Singleton<TutorialModel>::Ref();
  for (int act = TutorialModel::Level1; act <= TutorialModel::Level4; ++act) {
    Protocol::Tutorial record;
    record.set_tutorialid(act);
    evening.Add(TutorialModel::ParseTutorial(record));
    EXPECT_EQ(In("77", 6), static_cast<size_t>(act - 1));
  }
}

}  // namespace
}  // namespace Game
