#include "app/shot_samples.h"
#include "cards/card_model.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/lua_manager.h"
#include "tests/ui/stage.h"
#include "ui/common_dialogs.h"
#include "ui/toast_manage.h"
#include "ui/ui_tools.h"

namespace Game {
namespace {

using Layers = LayerManager;

class Dialogs : public GameStage {
 protected:
  Dialogs() { Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072); }
  Action Note(std::string what) {
    return [this, what] { told += what + " "; };
  }
  static std::string Top() {
    const IntentPtr top = Layers::GetCurLayerIntent();
    return top ? top->LayerType.Name() : "";
  }
  static bool Open(const LayerType& type) { return Layers::OnExitLayerName(Intent::Make(type)); }
  std::string told;
};

struct AnswerCase {
  const char* name;
  void (*open)(const std::function<Action(std::string)>& note);
  const char* tap;  // empty: outside of the dialog
  const char* told;
};
class Answers : public Dialogs, public testing::WithParamInterface<AnswerCase> {};

TEST_P(Answers, ComeInTheirOrderAndOnce) {
  GetParam().open([this](std::string what) { return Note(what); });
  Step(30);
  ASSERT_NE(Top(), LayerType::UI_CommonRootLayer.Name());
  if (*GetParam().tap)
    Tap(GetParam().tap);
  else
    Tap(engine::Vec2(40, 360));
  EXPECT_EQ(told, GetParam().told);
  Tap(engine::Vec2(988, 448));  // where the button was
  EXPECT_EQ(told, GetParam().told);
}

using NoteMaker = std::function<Action(std::string)>;
void OpenConfirm(const NoteMaker& note) {
  UITools::ShowConfirm("title", "text", "yes", note("ok"), note("cancel"), note("close"));
}
void OpenPrivacy(const NoteMaker& note) {
  UITools::ShowPrivacyPolicyDialog(note("ok"), note("cancel"));
}
void OpenScroll(const NoteMaker& note) {
  UITools::ShowScrollDialog("title", "text", note("ok"));
}

INSTANTIATE_TEST_SUITE_P(
    Ui, Answers,
    testing::Values(
        AnswerCase{"alert", [](const NoteMaker& note) { UITools::ShowAlert("text", note("ok")); }, "OkBtn",
                   "ok "},
        AnswerCase{"alert_outside", [](const NoteMaker& note) { UITools::ShowAlert("text", note("ok")); }, "",
                   ""},
        AnswerCase{"confirm_ok", OpenConfirm, "OkBtn", "close ok "},
        AnswerCase{"confirm_cancel", OpenConfirm, "CancelBtn", "close cancel "},
        AnswerCase{"confirm_outside", OpenConfirm, "", "close "},
        AnswerCase{"titled_ok",
                   [](const NoteMaker& note) { UIAlertDialogLayer::Show("text", "yes", note("ok")); },
                   "OkBtn", "ok "},
        AnswerCase{"titled_cancel",
                   [](const NoteMaker& note) { UIAlertDialogLayer::Show("text", "yes", note("ok")); },
                   "CancelButton", ""},
        AnswerCase{"privacy_ok", OpenPrivacy, "OkButton", "ok "},
        AnswerCase{"privacy_cancel", OpenPrivacy, "CancelButton", "cancel "},
        AnswerCase{"scroll_ok", OpenScroll, "OkBtn", "ok "},
        AnswerCase{"scroll_close", OpenScroll, "CloseBtn", ""}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(Dialogs, AnAnswerMayShowTheNextAlert) {
  UITools::ShowAlertBlock("first", [this] {
    told += Open(LayerType::AlertDialogLayer) ? "open " : "closed ";  // it closes after its answer
    UITools::ShowAlertBlock("second", Note("second"));
  });
  Tap("OkBtn");
  EXPECT_EQ(told, "open ");
  EXPECT_EQ(Find("MessageText")->Get<engine::Text>()->text, "second");
  Tap(engine::Vec2(40, 360));  // a blocking one stays
  EXPECT_EQ(Top(), LayerType::AlertDialogLayer.Name());
  Tap("OkBtn");
  EXPECT_EQ(told, "open second ");
  EXPECT_EQ(Top(), LayerType::UI_CommonRootLayer.Name());
}

TEST_F(Dialogs, ATapOnTheSheetDoesNotCloseIt) {
  UITools::ShowAlert("text");
  Step(30);
  Tap("MessageText");
  EXPECT_TRUE(Open(LayerType::AlertDialogLayer));
}

TEST_F(Dialogs, LoadingIconShowsLateAndGivesUp) {
  UITools::ShowCommonLoadingIcon(0, 0, Note("given up"));
  EXPECT_TRUE(UITools::IsCommonLoadingIcon());
  Step(30);
  EXPECT_FALSE(Find("CommonIcon")->Active());
  Step(60);
  EXPECT_TRUE(Find("CommonIcon")->Active());
  Step(60 * 5 - 95);
  EXPECT_EQ(told, "");
  Step(10);
  EXPECT_EQ(told, "given up ");
  EXPECT_FALSE(UITools::IsCommonLoadingIcon());
}

TEST_F(Dialogs, ATextTipTakesThePlaceOfTheLast) {
  ToastManage::MakeUIText("");
  EXPECT_FALSE(world.FindComponent<GameManaTips>());
  ToastManage::MakeUIText("first");
  Step(5);
  ToastManage::MakeUIText("second");
  Step(5);
  int shown = 0;
  for (engine::Object* root : world.Roots())
    for (GameManaTips* tips : root->GetAllBelow<GameManaTips>()) {
      ++shown;
      EXPECT_EQ(tips->text->text, "second");
    }
  EXPECT_EQ(shown, 1);
  Step(60 * 3);
  EXPECT_FALSE(world.FindComponent<GameManaTips>());
}

TEST_F(Dialogs, ADialogToastClosesItself) {
  UITools::ShowToast("Copied", {0, 0, 0});
  Step(80);
  EXPECT_TRUE(Open(LayerType::UI_Lobby_CommonToast_Prefab));
  Step(8);
  EXPECT_FALSE(Open(LayerType::UI_Lobby_CommonToast_Prefab));
}

TEST_F(Dialogs, ScriptsOpenAndCloseScreens) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/lua.bundle");
  LuaManager& scripts = LuaManager::Instance();
  scripts.Init();
  scripts.DoString(R"(
    UITools.ShowConfirm('Title', 'first', 'Yes', function() told = (told or '') .. 'yes ' end)
  )");
  ASSERT_EQ(Top(), LayerType::ConfirmDialogLayer.Name());
  Tap("OkBtn");
  scripts.DoString(R"(
    UITools.ShowConfirm('second', nil, function() told = told .. 'no ' end)
    top = LayerManager.GetCurLayerIntent()
    ToastManage.MakeUIText('tip')
  )");
  Tap("CancelBtn");
  EXPECT_EQ(scripts.GetValue("", "told").ToText(), "yes no ");
  scripts.DoString("LayerManager.ShowLayer(top)");
  EXPECT_EQ(Top(), LayerType::ConfirmDialogLayer.Name());
  scripts.DoString("LayerManager.CloseLayerJustName('UI_Confirm_Dialog_Prefab', true)");
  EXPECT_EQ(Top(), LayerType::UI_CommonRootLayer.Name());
  EXPECT_TRUE(world.FindComponent<GameManaTips>());
}

/// Whatever a layer's class asks of its template must be there, and every text, picture and method.
TEST_F(Dialogs, EveryLayerThatHasATemplateOpens) {
  Singleton<LoadConfigMgr>::Ref().LoadAll();
  Singleton<CardModel>::Ref().InitUnActiveCardItem();
  int opened = 0;
  for (const LayerType* type : LayerType::All()) {
    if (type->Path().empty()) continue;
    ++opened;
    engine::LogRecorder log;
    EXPECT_TRUE(OpenSample(type->Name())) << type->Name();
    Step(3);
    for (const auto& line : log.Lines())
      if (line.level >= engine::LogLevel::Warning) ADD_FAILURE() << type->Name() << ": " << line.text;
    Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
    Step();
  }
  EXPECT_GT(opened, 8);
  Singleton<CardModel>::Ref().Clear();
  Singleton<CfgMgr>::Ref().Clear();
}

}  // namespace
}  // namespace Game
