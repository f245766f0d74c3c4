/*
 * Builds small pieces of battle scenery from inline templates and checks where their objects end
 * up. Each test makes its template under the root canvas, lets the component arrange the named
 * nodes, by stepping frames or by a direct Refresh, and then reads positions and active flags back
 * from them.
 */
#include "battle/around/pvp_desc_tip_layer.h"
#include "battle/around/pvp_scene_layout.h"
#include "engine/core/template.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

class ScenePieces : public GameStage {
 protected:
  static engine::Object& Make(const char* xml) {
    return *engine::Template::Parse(xml, "piece")->Make(LayerManager::GetInstance().GetRootCanvas());
  }
};

TEST_F(ScenePieces, TeamsStandInRowsThatFaceEachOther) {
  engine::Object& scene = Make(R"(
    <template root="PVPSceneLayout" myTeamRoot="Mine" enemyTeamRoot="Theirs" myTeamList="A" enemyTeamList="B">
      <node name="Mine"><repeat count="4"><node name="A"/></repeat></node>
      <node name="Theirs"><repeat count="4"><node name="B"/></repeat></node>
    </template>)");
  Step(2);
  std::string places;
  for (const char* side : {"Mine", "Theirs"})
    for (const engine::Object* hero : scene.Find(side)->Children())
      places += fmt::format("{} ", hero->LocalPosition().x);
  // Theirs holds the numbers of Mine negated, so the heroes with the same index stand at opposite
  // x: 0.5 for the second of one side, -0.5 for the second of the other.
  EXPECT_EQ(places, "1 0.5 0 -0.5 -1 -0.5 0 0.5 ");
  EXPECT_NEAR(scene.Find("Mine")->LocalEuler().y, 5, 1e-3);
}

TEST_F(ScenePieces, ABubblePointsAtItsPlace) {
  engine::Object& tip = Make(R"(
    <template root="PVPDescTipLayer" stretch="0 0 0 0" TransformArrowTop="Top" TransformArrowLeft="Left" TransformArrowRight="Right"
              TransformArrowBottom="Bottom">
      <Image name="ImageBg"/><Text name="TextDesc" wrap="0" text="Here!"/>
      <node name="Top"/><node name="Left"/><node name="Right"/><node name="Bottom"/>
    </template>)");
  tip.Get<PVPDescTipLayer>()->Refresh();
  EXPECT_TRUE(tip.Find("Top")->ActiveSelf());
  EXPECT_FALSE(tip.Find("Left")->ActiveSelf());
  const engine::Object& bubble = *tip.Find("ImageBg");
  EXPECT_GT(bubble.Size().x, 10);
  // The gap is tied to the measured height of the bubble, so it holds whatever size the font gives
  // the text.
  EXPECT_NEAR(tip.Find("Top")->LocalPosition().y - bubble.LocalPosition().y, bubble.Size().y / 2 + 9.5f,
              1e-3);
}

}  // namespace
}  // namespace Game
