/*
 * Tests the settings dialog and the values behind it: when a changed sharpness takes effect,
 * whether the frame rate is stored at once, and which buttons appear where. The fixture fills the
 * models from a login reply and opens the dialog with a flag that tells a fight from the lobby.
 * WaysOut runs one test over a table of places. The battle model and SettingsController are shared
 * objects that outlast the dialog.
 */
#include "battle/core/pvp_scene_model.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/ui/slider.h"
#include "lobby/settings_controller.h"
#include "lobby/ui_settings_layer.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

class SettingsDialog : public GameStage {
 protected:
  SettingsDialog() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Protocol::response1002 login;
    login.mutable_pyr()->add_tutorials()->set_tutorialid(5);  // done
    FillModels(login);
    // Without animations a layer is open or gone after the two steps these tests allow.
    LayerManager::SetEnableLayerAnim(false);
  }
  // Puts the shared battle model back to a training battle without an audience and refills the
  // models from an empty login, so the next test does not inherit a place from the table.
  ~SettingsDialog() override {
    battle.IsWatch = false;
    battle.battleType = PVP::BattleType::Training;
    FillModels({});
    Singleton<CfgMgr>::Ref().Clear();
  }
  void Open(bool fight) {
    LayerManager::ShowLayer(LayerType::UI_SettingsLayer_Prefab, LayerKind::PopUpTapOutside,
                            Bundle().Put(UISettingsLayer::kIsFight, fight));
    Step(2);
  }
  // An object that does not exist counts as not shown, so the tests need not tell a hidden button
  // from a missing one.
  static bool Shows(const char* name) { return Find(name) && Find(name)->Active(); }

  PvpSceneModel& battle = Battle();
  SettingsController& settings = Singleton<SettingsController>::Ref();
};

// A stored 0.3 is answered with 1, so not every stored number is passed on. Moving the slider to
// 0.7 changes nothing until the dialog has closed, and moving it away and back within one visit
// ends with the same 0.7.
TEST_F(SettingsDialog, TheSharpnessChangesOnceItHasClosed) {
  engine::Settings::SetFloat("ResolutionKey", 0.3f);
  EXPECT_EQ(settings.GetResolutionValue(), 1);
  EXPECT_EQ(settings.GetFps(), 60);
  Open(false);
  Find("SliderResolution")->Get<engine::Slider>()->SetValue(0.7f);
  Step(2);
  EXPECT_EQ(settings.GetResolutionValue(), 1);
  LayerManager::CloseLayer();
  Step(2);
  EXPECT_FLOAT_EQ(settings.GetResolutionValue(), 0.7f);
  Open(false);
  for (const float value : {0.5f, 0.7f}) Find("SliderResolution")->Get<engine::Slider>()->SetValue(value);
  LayerManager::CloseLayer();
  Step(2);
  EXPECT_FLOAT_EQ(settings.GetResolutionValue(), 0.7f) << "moved, and moved back";
}

// Opens the same file twice with no explicit save in between. The 30 can be read back only if
// SetFps has already written it to disk.
TEST_F(SettingsDialog, ThePaceOutlivesAProgramThatIsKilled) {
  const auto file = std::filesystem::path(testing::TempDir()) / "killed.json";
  // A file left by an earlier run could supply the 30 by itself and hide a missing write.
  std::filesystem::remove(file);
  engine::Settings::Open(file);
  settings.SetFps(30);
  engine::Settings::Open(file);  // the next one
  EXPECT_EQ(settings.GetFps(), 30);
  // The controller is shared, and the sharpness test expects to find 60.
  settings.SetFps(60);
  engine::Settings::Open("");
}

TEST_F(SettingsDialog, AChoiceOfVoicesShowsWhereThereAreSeveral) {
  // A reference to the shared list: the assignment further down changes what the dialog finds when
  // it opens again.
  auto& offered = Singleton<LanguageMgr>::Ref().SupportVLangName;
  Open(false);
  EXPECT_EQ(Shows("SwitchVLang"), offered.size() > 1);
  LayerManager::CloseLayer();
  offered = {"One", "Two"};
  Open(false);
  EXPECT_TRUE(Shows("SwitchVLang"));
}

// One situation in which the dialog is opened. way_out is the one button of the four that must
// show, and name becomes part of the test's name.
struct Place {
  const char* name;
  bool fight, watching;
  PVP::BattleType type;
  const char* way_out;
};
class WaysOut : public SettingsDialog, public testing::WithParamInterface<Place> {};

// Compares each of the four buttons with the expected one, so a missing button and a surplus one
// both fail. In a trial battle, for instance, BtnTrial must show and BtnSurrender must not. The
// language can be changed outside a fight only.
TEST_P(WaysOut, FitTheBattle) {
  battle.IsWatch = GetParam().watching;
  battle.battleType = GetParam().type;
  Open(GetParam().fight);
  for (const char* button : {"BtnSurrender", "BtnTrial", "BtnExit", "BtnGameRule"})
    EXPECT_EQ(Shows(button), std::string_view(button) == GetParam().way_out) << button;
  EXPECT_EQ(Shows("SwitchLang"), !GetParam().fight);
}

// GoogleTest wants unique names of letters and digits here, which the single words of the table
// satisfy.
INSTANTIATE_TEST_SUITE_P(
    Places, WaysOut,
    testing::Values(Place{"lobby", false, false, PVP::BattleType::Training, "BtnGameRule"},
                    Place{"battle", true, false, PVP::BattleType::Standard, "BtnSurrender"},
                    Place{"rehearsal", true, false, PVP::BattleType::Trial, "BtnTrial"},
                    Place{"audience", true, true, PVP::BattleType::PVPFriend, "BtnExit"}),
    [](const auto& row) { return std::string(row.param.name); });

}  // namespace
}  // namespace Game
