/*
 * Covers the way into a battle: asking a friend for a duel, and waiting on the loading screen
 * after a lost connection. The duel tests press a button of the dialog and see which battle type,
 * if any, reaches the action handed to it. The others count steps until the scene or the words on
 * the screen change.
 */
#include "battle/around/select_battle_type_dialog.h"
#include "battle/core/pvp_scene_model.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "model/people/friend_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/ui/stage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

using Mode = Constant::EnumGameModelType;

class BeforeABattle : public GameStage {
 protected:
  BeforeABattle() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    LayerManager::SetEnableLayerAnim(false);
  }
  // The friends and the tables live in singletons that outlast the fixture, so they are emptied
  // here for whatever test comes next.
  ~BeforeABattle() override {
    Singleton<FriendModel>::Ref().InitAddFriend({}, {}, {});
    Singleton<CfgMgr>::Ref().Clear();
  }
};

struct Choice {
  const char* name;
  Mode friend_does;
  bool by_password;
  // A pointer to the handler of the button, so a row can press it without looking for it on the
  // screen.
  void (SelectBattleTypeDialog::*button)();
  int type;  // 0: refused
};

class DuelKinds : public BeforeABattle, public testing::WithParamInterface<Choice> {};

TEST_P(DuelKinds, AreAskedForWhenTheFriendHasTime) {
  Protocol::Player player;
  Protocol::Friend& tobin = *player.add_friends();
  tobin.set_friendid(7);
  tobin.set_status(static_cast<int>(GetParam().friend_does));
  Singleton<FriendModel>::Ref().InitAddFriend(player.friends(), {}, {});
  int asked = 0;
  // Runs only if the dialog lets the request through; for a refused one asked keeps its 0, which
  // is what the row expects.
  const std::function<void(int, int, std::string)> action = [&](int type, int id, const std::string& name) {
    asked = type;
    EXPECT_EQ(id, 7);
    EXPECT_EQ(name, "Tobin");
  };
  LayerManager::ShowLayer(LayerType::UI_Lobby_Card_BattleType_Dialog_Prefab, LayerKind::PopUp,
                          Bundle()
                              .Put(SelectBattleTypeDialog::kAction, action)
                              .Put(SelectBattleTypeDialog::kId, 7)
                              .Put(SelectBattleTypeDialog::kName, "Tobin")
                              .Put(SelectBattleTypeDialog::kPswbattle, GetParam().by_password));
  auto* dialog =
      LayerManager::GetLayer<SelectBattleTypeDialog>(LayerType::UI_Lobby_Card_BattleType_Dialog_Prefab);
  ASSERT_TRUE(dialog);
  (dialog->*GetParam().button)();
  Step(2);
  EXPECT_EQ(asked, GetParam().type);
  // Asked or refused, two steps after the tap this button must not be found.
  EXPECT_FALSE(Find("BtnRanking2"));
}

using Dialog = SelectBattleTypeDialog;
// The same friend in the shop is refused under "shopping" but gets type 13 under
// "met_by_password": the password outweighs what he is doing.
INSTANTIATE_TEST_SUITE_P(
    Friends, DuelKinds,
    testing::Values(Choice{"idle", Mode::Idle, false, &Dialog::OnClickTraining, 3},
                    Choice{"idle_draft", Mode::Idle, false, &Dialog::OnClickRanking2, 16},
                    Choice{"shopping", Mode::Shop, false, &Dialog::OnClickStandard, 0},
                    Choice{"offline", Mode::Offline, false, &Dialog::OnClickRanking, 0},
                    Choice{"met_by_password", Mode::Shop, true, &Dialog::OnClickStandard, 13}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(BeforeABattle, WhoeverWaitsInVainForHisBattleIsTakenToTheLobbyOnce) {
  GameSceneManager& scenes = GameSceneManager::Instance();
  scenes.EnterReconnectBattleScene();
  Step(10);
  EXPECT_TRUE(Find("Words"));  // the loading screen
  // 580 steps have passed here and the wait still goes on; after 40 more, at 620, it must be over.
  // The limit has to lie between the two.
  Step(570);
  EXPECT_EQ(scenes.CurScene(), "Scene_ReconnectBattleLoading");
  Step(40);
  EXPECT_EQ(scenes.CurScene(), "Scene_Home");
}

TEST_F(BeforeABattle, OneLampLightsWithEachDot) {
  UITools::ShowReConnectBattleDialog("Where were we?", "Lighting the lamps");
  for (const char* dots : {"", ".", "..", "..."}) {
    // Each number of dots stays for 30 steps and is read in the middle, at steps 15, 45, 75 and
    // 105, so a step more or less does no harm.
    Step(15);
    EXPECT_EQ(Find("Words")->Get<engine::Text>()->text, std::string("Lighting the lamps") + dots);
    Step(15);
  }
  // Step 135 is the middle of a fifth span, in which no lamp may be lit any more.
  Step(15);
  EXPECT_FALSE(Find("Lit"));
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Pvp"; }));
  Step(3);
}

}  // namespace
}  // namespace Game
