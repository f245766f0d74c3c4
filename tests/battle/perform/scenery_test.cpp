/*
 * Checks how a battle comes by its scenery: the setting follows from the battle's id, or from the
 * act during the tutorial, and what a place names must be there to load. Type and id lie in a
 * battle model that is shared, so they are set before the setting is asked for.
 */
#include "battle/perform/scenery.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "battle/core/pvp_scene_model.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "engine/ui/image.h"
#include "foundation/asset_bundle_manager.h"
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
      // The next id is asked for in between and the first one again after it, so an answer that
      // hung on the previous call would fail. The ids also pass changes of length, such as 9 to 10
      // and 999 to 1000.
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
    // The id stays 77 throughout, so only the act can make the difference. The records pile up in
    // the model, and the latest one counts.
    EXPECT_EQ(In("77", 6), static_cast<size_t>(act - 1));
  }
}

TEST_F(SceneryOfBattles, HasAllThatItsPlacesName) {
  AssetBundleManager::Instance().LoadAssetBundle("Assets/HotRes/Battleground/Theatre.bundle");
  for (const BattlePlace& place : BattlePlaces()) {
    for (const std::string_view name : {place.setting, place.curtain})
      EXPECT_TRUE(engine::FindTemplate(name)) << name;
    for (const std::string_view name : {place.valance, place.poster})
      EXPECT_TRUE(engine::FindSprite(name)) << name;
    engine::Color colour;
    EXPECT_TRUE(engine::Parse(place.colour, colour)) << place.colour;
  }
}

TEST_F(SceneryOfBattles, DressesTheWayThere) {
  Battle().battleType = PVP::BattleType::Standard;
  Battle().battleID = "2";
  const auto dressed = [](SceneryDress::Part part) {
    engine::Object& object = engine::Object::Create("Cloth");
    // The image is there before the dress is added, and the result is read without a step in
    // between.
    const auto& image = object.Add<engine::Image>();
    object.Add<SceneryDress>([part](SceneryDress& dress) { dress.Shows = part; });
    return std::pair(image.color, image.sprite);
  };
  // Battle "2" leads to the place with index 2.
  const BattlePlace& there = BattlePlaces()[2];
  engine::Color colour;
  ASSERT_TRUE(engine::Parse(there.colour, colour));
  EXPECT_EQ(dressed(SceneryDress::Part::Colour).first, colour);
  EXPECT_EQ(dressed(SceneryDress::Part::Valance).second, engine::FindSprite(there.valance));
  EXPECT_EQ(dressed(SceneryDress::Part::Poster).second, engine::FindSprite(there.poster));
}

}  // namespace
}  // namespace Game
