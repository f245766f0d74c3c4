/*
 * Opens dialogs, toasts, the loading sign and the templates of the screens on the test stage, acts
 * on them with taps, frames and scripts, and checks what stays open. The Dialogs fixture puts a
 * root layer at the bottom. Note makes callbacks that append a word to one shared string, so
 * comparing it shows which answers came, in what order and how often. Templates builds on this
 * fixture, goes through the prefabs in two languages and measures words, buttons and pictures in
 * windows of several shapes. Most steps let frames pass first, since layers open, close and time
 * out over frames.
 */
#include <filesystem>
#include <fstream>
#include <set>

#include "app/shot.h"
#include "battle/perform/hurt_value_normal.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "foundation/scripts/lua_manager.h"
#include "model/cards/card_model.h"
#include "tests/ui/stage.h"
#include "ui/dialogs/common_dialogs.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

using Layers = LayerManager;

// Base of the tests here. The actions from Note hold a pointer to the fixture, so they must not
// run after it is gone.
class Dialogs : public GameStage {
 protected:
  // With this layer at the bottom, Top() gives its name again as soon as the dialogs above it are
  // closed.
  Dialogs() { Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072); }
  // The space after the word keeps answers apart: two of them read "close ok ".
  Action Note(std::string what) {
    return [this, what] { told += what + " "; };
  }
  // Gives "" when no layer is open, so callers can compare names without a check for null.
  static std::string Top() {
    const IntentPtr top = Layers::GetCurLayerIntent();
    return top ? top->LayerType.Name() : "";
  }
  static bool Open(const LayerType& type) { return Layers::IsOpen(type); }
  std::string told;
};

/// Where a part lies on the canvas.
engine::Rect On(const engine::Object& canvas, const engine::Object& part) {
  // Two opposite corners go through world space into the canvas. A mirrored parent may swap them,
  // so the smaller values become the corner and the size is made positive: (300, 0) and (100, 50)
  // give a corner at (100, 0) and a size of 200 by 50. Parts turned at an angle are not covered.
  const engine::Rect rect = part.LocalRect();
  const engine::Vec2 from(canvas.WorldToLocal(part.LocalToWorld({rect.min, 0})));
  const engine::Vec2 to(canvas.WorldToLocal(part.LocalToWorld({rect.Max(), 0})));
  return {glm::min(from, to), glm::abs(to - from)};
}

// One way to answer one dialog. The opener is a plain function pointer, so it can capture nothing
// and gets the maker of its callbacks as a parameter.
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
  // Rows that expect no answer would pass without a dialog too, so make sure that one has opened.
  ASSERT_NE(Top(), LayerType::UI_CommonRootLayer.Name());
  if (*GetParam().tap)
    Tap(GetParam().tap);
  else
    Tap(engine::Vec2(40, 360));
  EXPECT_EQ(told, GetParam().told);
  // The dialog is on its way out or gone by now; a second tap at the place of its button must not
  // answer again.
  Tap(engine::Vec2(988, 448));  // where the button was
  EXPECT_EQ(told, GetParam().told);
}

using NoteMaker = std::function<Action(std::string)>;
// Hands over three different words, so a row sees both which actions ran and their order.
void OpenConfirm(const NoteMaker& note) {
  UITools::ShowConfirm("title", "text", "yes", note("ok"), note("cancel"), note("close"));
}
void OpenPrivacy(const NoteMaker& note) {
  UITools::ShowPrivacyPolicyDialog(note("ok"), note("cancel"));
}
void OpenScroll(const NoteMaker& note) {
  UITools::ShowScrollDialog("title", "text", note("ok"));
}

// For the confirm dialog the close action comes before the answer, and by itself after a tap
// outside. Rows with an empty last string want a way out that calls nothing, such as a tap beside
// an alert, which is not taken for an OK.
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

// The first alert is still open while its answer runs, so the second is requested from inside the
// first. When the first then closes, it must not take the second along.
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

// The three text dialogs switch the layer animation off and leave it off; a plain alert does not
// touch it. The next root switches it on again, so every round of the loop starts from the same
// state.
TEST_F(Dialogs, NothingPopsUpAfterATextToReadUntilTheNextRoot) {
  UITools::ShowAlert("before");
  EXPECT_TRUE(Layers::GetEnableLayerAnim());
  Layers::CloseLayer();
  void (*const texts[])() = {[] { UITools::ShowDialog("text"); },
                             [] { UITools::ShowScrollDialog("title", "text"); },
                             [] { UITools::ShowActiviyScrollDialog("title", "text"); }};
  for (const auto& open : texts) {
    open();
    EXPECT_FALSE(Layers::GetEnableLayerAnim()) << Top();
    Layers::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::PassingRoot);
    EXPECT_TRUE(Layers::GetEnableLayerAnim());
  }
}

// The closing action opens a second dialog of the same type. Whichever way the first closes, its
// action must run once, and the second must neither be closed along with it nor be mistaken for
// it.
TEST_F(Dialogs, WhatFollowsAQuestionComesOnceHoweverItCloses) {
  // Serves the two ways that close by layer type; it is not itself shown.
  const IntentPtr question = Intent::Make(LayerType::ConfirmDialogLayer);
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"ok", [&] { Tap("OkBtn"); }},
      {"cancel", [&] { Tap("CancelBtn"); }},
      {"outside", [&] { Tap(engine::Vec2(40, 360)); }},
      {"back", [&] { Layers::CloseLayer(); }},
      {"by type", [&] { Layers::CloseLayerJustName(question, true); }},
      {"down to it", [&] { Layers::CloseLayerByName(question); }},
      {"after a change of language",
       [&] {
         // Refreshing builds the layers anew, so this shows that the dialog keeps its closing
         // action through it. The frame in between lets the new one appear before the tap.
         Layers::RefreshAllLayer();
         Step();
         Tap("OkBtn");
       }},
  };
  for (const auto& [name, close] : ways) {
    told.clear();
    UITools::ShowConfirm("first", Action(), Action(), [this] {
      told += "closed ";
      UITools::ShowConfirm("second", Action(), Action(), Note("closed too"));
    });
    Step(30);
    close();
    Step(30);
    EXPECT_EQ(told, "closed ") << name;
    // The same way is about to be used on the second dialog; if that were missing, the close would
    // hit another layer.
    ASSERT_EQ(Top(), LayerType::ConfirmDialogLayer.Name()) << name;
    EXPECT_EQ(Find("MessageText")->Get<engine::Text>()->text, "second") << name;
    close();
    Step(30);
    EXPECT_EQ(told, "closed closed too ") << name;
    EXPECT_EQ(Top(), LayerType::UI_CommonRootLayer.Name()) << name;
  }
}

// Going back counts as a cancel for the confirm dialog, closes the scroll dialog without a word
// and leaves the privacy and blocking ones open. GoBack returns true even for those that stay, and
// false only on the first screen.
TEST_F(Dialogs, EscapeTakesTheirOwnWayOut) {
  const std::string first = LayerType::UI_CommonRootLayer.Name();
  EXPECT_FALSE(Layers::GoBack()) << "from the first screen there is no way back";
  const struct {
    std::function<void()> open;
    const char* told;
    bool closes;
  } cases[] = {
      {[this] { OpenConfirm([this](std::string what) { return Note(what); }); }, "close cancel ", true},
      {[this] { OpenScroll([this](std::string what) { return Note(what); }); }, "", true},
      {[this] { OpenPrivacy([this](std::string what) { return Note(what); }); }, "", false},
      {[this] { UITools::ShowAlertBlock("must be answered", Note("ok")); }, "", false},
  };
  for (const auto& row : cases) {
    told.clear();
    row.open();
    Step(30);
    const std::string opened = Top();
    EXPECT_TRUE(Layers::GoBack());
    Step();
    EXPECT_EQ(told, row.told) << opened;
    EXPECT_EQ(Top() == first, row.closes) << opened;
    // Clears away the dialogs that refused to close, so the next row starts from the root again.
    Layers::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::RootScreen);
    Step();
  }
}

// A tap beside an alert closes it, so one on its own text must not be taken for a tap outside.
TEST_F(Dialogs, ATapOnTheSheetDoesNotCloseIt) {
  UITools::ShowAlert("text");
  Step(30);
  Tap("MessageText");
  EXPECT_TRUE(Open(LayerType::AlertDialogLayer));
}

// The sign counts as present at once, but its icon stays hidden at frame 30 and is there by frame
// 90. Steps of 30, 60 and 205 make 295 frames without giving up; ten more reach 305, so the limit
// lies around 300.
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

// An empty text makes no tip and an unknown type gives null. The second text comes while the first
// is still up, and a single tip may remain.
TEST_F(Dialogs, ATextTipTakesThePlaceOfTheLast) {
  ToastManage::MakeUIText("");
  EXPECT_FALSE(world.FindComponent<GameManaTips>());
  EXPECT_FALSE(ToastManage::Play(static_cast<ToastManage::ToastType>(99)));  // a script's slip
  ToastManage::MakeUIText("first");
  Step(5);
  ToastManage::MakeUIText("second");
  Step(5);
  // Tips are searched below every root of the world, so a leftover would be found wherever it
  // hangs.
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

TEST_F(Dialogs, NumbersTextsAndPicturesJumpOutOfTheirPlace) {
  // Loaded here because the fixture does not load this bundle itself.
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
  engine::Object& place = engine::Object::Create("Place", Layers::GetInstance().GetRootCanvas());
  place.MakeRect();
  auto* number = dynamic_cast<HurtValueNormal*>(ToastManage::Play(ToastManage::HurtValueNormal, &place));
  auto* picture = dynamic_cast<ToastImage*>(ToastManage::Play(ToastManage::ToastImage, &place));
  ASSERT_TRUE(number);
  ASSERT_TRUE(picture);
  number->Init("-7", "A", true);
  picture->Init("badge.count");
  ToastManage::MakeBattleUIText("Asleep", &place);
  // The three come and go at their own times, so what is visible is gathered over 240 frames
  // instead of being checked at one moment. By the end they must have removed themselves.
  std::set<std::string> seen;
  for (int i = 0; i < 240; ++i) {
    Step();
    for (const engine::Text* text : place.GetAllBelow<engine::Text>())
      if (text->Running()) seen.insert(text->text);
    for (const engine::Image* image : place.GetAllBelow<engine::Image>())
      if (image->Running() && image->sprite) seen.insert(image->sprite->name);
  }
  for (const char* shown : {"-7", "Asleep", "badge.count"}) EXPECT_TRUE(seen.contains(shown)) << shown;
  EXPECT_TRUE(place.GetAllBelow<Toast>().empty()) << "they go by themselves";
}

// The loading sign lies above the alert and lets the tap through. What closes is the dialog that
// was hit, not the topmost layer, so the sign stays.
TEST_F(Dialogs, ATapThroughTheLoadingSignClosesTheDialogThatItHits) {
  UITools::ShowAlert("text");
  UITools::ShowCommonLoadingIcon(30, 1);
  Step(30);
  Tap(engine::Vec2(40, 360));
  EXPECT_FALSE(Open(LayerType::AlertDialogLayer));
  EXPECT_TRUE(Open(LayerType::CommonLoadingIcon));
}

// Still there after 80 frames and gone after 88, which pins its lifetime to those eight frames.
TEST_F(Dialogs, ADialogToastClosesItself) {
  UITools::ShowToast("Copied", {0, 0, 0});
  Step(80);
  EXPECT_TRUE(Open(LayerType::UI_Lobby_CommonToast_Prefab));
  Step(8);
  EXPECT_FALSE(Open(LayerType::UI_Lobby_CommonToast_Prefab));
}

// Goes through the Lua side of the same calls: both forms of ShowConfirm, with and without a
// title, nil in place of an action, and functions as callbacks. The answers gather in a Lua
// global, which is nil at first and therefore starts from ''.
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
  // The intent that the script kept still opens the dialog after it was closed. The next line
  // closes it again by a prefab name where C++ passes an intent.
  scripts.DoString("LayerManager.ShowLayer(top)");
  EXPECT_EQ(Top(), LayerType::ConfirmDialogLayer.Name());
  scripts.DoString("LayerManager.CloseLayerJustName('UI_Confirm_Dialog_Prefab', true)");
  EXPECT_EQ(Top(), LayerType::UI_CommonRootLayer.Name());
  EXPECT_TRUE(world.FindComponent<GameManaTips>());
}

/// Everything that a screen's class asks of its template must be there, and every text, picture and method;
/// and the words must fit. Finds new templates by itself.
class Templates : public Dialogs, public testing::WithParamInterface<const char*> {
 protected:
  // The tables are loaded first, then the language of this run is set, and the list of cards not
  // yet owned is built last.
  Templates() {
    for (const char* bundle : {"ui/ui_lobby", "ui/ui_battle", "ui/ui_tutoriallevel", "ui/ui_separated"})
      AssetBundleManager::Instance().LoadAssetBundle(std::string("assets/hotres/") + bundle + ".bundle");
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<LanguageMgr>::Ref().SetDefaultLanguage(GetParam());
    Singleton<CardModel>::Ref().InitUnActiveCardItem();
  }
  // Deletes the language manager instead of clearing it, so the language of this run does not
  // carry over to later tests.
  ~Templates() override {
    Singleton<CardModel>::Ref().Clear();
    Singleton<CfgMgr>::Ref().Clear();
    Singleton<LanguageMgr>::Del();
  }

  // Tells screens from parts without building them. Reading up to the first '>' yields the opening
  // tag alone, so the root has to be named there. In root="ConfirmDialogLayer" the name starts six
  // characters after the r and ends at the quote or at a space. A missing root or an unknown class
  // counts as a part.
  static bool IsLayer(const std::filesystem::path& file) {
    std::string xml;
    std::getline(std::ifstream(file), xml, '>');
    const size_t at = xml.find("root=\"");
    if (at == xml.npos) return false;
    const std::string root = xml.substr(at + 6, xml.find_first_of("\" ", at + 6) - at - 6);
    const engine::ClassInfo* type = engine::FindClass(root);
    return type && type->IsA(BaseLayer::StaticClass());
  }
  /// Words that stick out of their rectangle.
  static void ExpectWordsToFit(const engine::Object& screen, const std::string& name) {
    for (engine::Text* text : screen.GetAllBelow<engine::Text>()) {
      EXPECT_GE(text->font_size * text->unit, 18)
          << name << ": " << text->Object().Path() << " is too small to read";
      const engine::Vec2 box = text->Object().Size() * text->unit;
      // Texts that shrink or end in an ellipsis deal with lack of room themselves.
      if (text->text.empty() || text->best_fit_min > 0 || text->ellipsis) continue;
      // Wrapped text grows downwards and is measured by height, the rest sideways and by width. Up
      // to 4 units over are let pass: 64 in a box of 60 is accepted, 65 is not.
      const float over = text->wrap ? text->PreferredHeight() - box.y : text->PreferredWidth() - box.x;
      EXPECT_LE(over, 4) << name << ": \"" << text->text << "\" in " << text->Object().Path();
    }
  }
  static void ExpectButtonsInReach(const engine::Object& screen, const std::string& name) {
    const engine::Object& canvas = *Layers::GetInstance().GetRootCanvas();
    const engine::Rect all = canvas.LocalRect();
    for (const engine::Selectable* button : screen.GetAllBelow<engine::Selectable>()) {
      // What lies in a scroll view may be outside the window until someone scrolls to it.
      if (button->Object().GetAbove<engine::ScrollView>()) continue;
      const engine::Rect rect = On(canvas, button->Object());
      const bool inside = glm::all(glm::greaterThanEqual(rect.min, all.min - 1.0f)) &&
                          glm::all(glm::lessThanEqual(rect.Max(), all.Max() + 1.0f));
      EXPECT_TRUE(inside) << name << ": " << button->Object().Path() << " from " << rect.min.x << ", "
                          << rect.min.y << " to " << rect.Max().x << ", " << rect.Max().y;
    }
  }
  /// Screens leave no corner of the window bare.
  static void ExpectFilled(const engine::Object& screen, const std::string& name) {
    const engine::Object& canvas = *Layers::GetInstance().GetRootCanvas();
    const engine::Rect all = canvas.LocalRect();
    std::vector<engine::Rect> pictures;
    // Fully transparent images cover nothing and do not count.
    for (const engine::Image* image : screen.GetAllBelow<engine::Image>())
      if (image->color.a > 0) pictures.push_back(On(canvas, image->Object()));
    if (pictures.empty()) return;  // only a place for others
    // Two opposite corners stand for the whole window. One picture has to reach the corner by
    // itself, within one unit: centred in a window of 1280 by 720 and just as large, it lies 640
    // from the corner, below the bound of 641.
    for (const engine::Vec2 corner : {all.min, all.Max()}) {
      const bool filled = std::ranges::any_of(pictures, [&](const engine::Rect& picture) {
        return glm::all(glm::lessThan(glm::abs(corner - picture.Center()), picture.size / 2.0f + 1.0f));
      });
      EXPECT_TRUE(filled) << name << " is bare at " << corner.x << ", " << corner.y;
    }
  }
  /// What shrinking and enlarged or reduced parents leave of its letters.
  static void ExpectLettersToBeLarge(const engine::Object& screen, const std::string& name) {
    const float canvas = Layers::GetInstance().GetRootCanvas()->WorldScale().y;
    for (engine::Text* text : screen.GetAllBelow<engine::Text>()) {
      if (text->text.empty()) continue;
      // The size after shrinking, times the scale of its parents, relative to the canvas. A text
      // of 20 under a parent at 0.8 comes to 16: too small if 20 was its full size, but accepted
      // if it had been shrunk from 24.
      const float size = text->Layout().FontSize() * text->Object().WorldScale().y / canvas;
      if (size < 1) continue;  // it has not come yet
      const bool shrunk = text->Layout().FontSize() < text->font_size;
      EXPECT_GE(size, shrunk ? 14 : 17) << name << ": \"" << text->text << "\" in " << text->Object().Path();
    }
  }
  /// Everything can be tapped and nothing is bare in windows of all shapes, also while they change.
  void ExpectToFitEveryWindow(const engine::Object& screen, const std::string& name) {
    Step(60);  // it has stopped growing
    ExpectLettersToBeLarge(screen, name);
    const BaseLayer* layer = screen.Get<BaseLayer>();
    // An AnimateLayer may leave the window showing around it; other layers have to fill it.
    const bool whole = layer && !dynamic_cast<const AnimateLayer*>(layer);
    // The shapes run from 4 to 3 up to 21 to 9. The last one leaves the window at 1560 by 720 for
    // the next template.
    for (const engine::Vec2 size : {engine::Vec2(960, 720), {1280, 720}, {1680, 720}, {1560, 720}}) {
      engine::SetScreenSize(size);
      Step(2);
      const std::string where = fmt::format("{} at {} x {}", name, size.x, size.y);
      ExpectButtonsInReach(screen, where);
      if (whole) ExpectFilled(screen, where);
    }
  }
};

TEST_P(Templates, Open) {
  int layers = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/HotRes")) {
    const std::string name = entry.path().stem();
    if (entry.path().extension() != ".prefab" || name.starts_with("Scene_")) continue;
    // A recorder per template, set up before anything is built, so that a warning is reported
    // under the right name.
    engine::LogRecorder log;
    engine::Object* shown = nullptr;
    const bool is_layer = IsLayer(entry.path());
    if (is_layer) {
      ++layers;
      EXPECT_TRUE(OpenSample(name)) << name;
      Step(3);
      // Asks for the layer now on top to get the object that was built. Without one, shown stays
      // null and the measurements are skipped.
      if (const IntentPtr top = Layers::GetCurLayerIntent())
        shown = Layers::GetInstance().GetSingleUI(top->LayerType);
    } else {
      // A part has no layer of its own, so it is built straight under the canvas, outside the
      // pool.
      AssetBundleManager& assets = AssetBundleManager::Instance();
      shown = assets.LoadPrefabNotPool(assets.FindPath(name), Layers::GetInstance().GetRootCanvas());
      EXPECT_TRUE(shown) << name;
      Step(3);
    }
    if (shown) {
      ExpectWordsToFit(*shown, name);
      if (is_layer) ExpectToFitEveryWindow(*shown, name);
      for (const engine::ScrollView* view : shown->GetAllBelow<engine::ScrollView>(true))
        EXPECT_TRUE(view->Content || dynamic_cast<const engine::ListView*>(view))
            << name << ": nothing to scroll in " << view->Object().Path();
    }
    // A warning in the log fails the template, which is how missing pictures, texts or methods
    // come to light.
    for (const auto& line : log.Lines()) {
      // A part of other templates finds the methods of its buttons above itself, once it is there.
      const bool for_its_user = !is_layer && line.text.find("nothing above") != std::string::npos;
      if (line.Warns() && !for_its_user) ADD_FAILURE() << name << ": " << line.text;
    }
    // A new root clears the screen just tested before the next template opens.
    Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
    Step();
  }
  // Guards against a run that finds no screens at all and so passes without having checked one.
  EXPECT_GT(layers, 20);
}
INSTANTIATE_TEST_SUITE_P(Ui, Templates, testing::Values("ChineseSimplified", "English"),
                         [](const auto& row) { return std::string(row.param); });

TEST_F(Dialogs, ThePartsOfAScreenDockByThemselves) {
  constexpr std::string_view kParts = R"(
    <node name="Title" rect="600 20 360 80"/>
    <node stretch="0 0 0 0"><node name="Panel" rect="300 120 960 440"/></node>
    <node name="Ledge" rect="0 620 - 100"/>
    <node name="Told" rect="600 620 360 80" dock="top"/>
    <node name="Picture" rect="0 120 360 300" room="0.2 0.6"/>)";
  // In a window of 4 to 3, 450 units more than designed: where their upper edges lie.
  const std::pair<const char*, std::vector<long>> roots[] = {
      {"UICommonRootLayer", {20, 120 + 225, 620 + 450, 620}}, {"ConfirmDialogLayer", {245, 345, 845, 620}}};
  // 1170 units of height are 450 more than the 720 that the rectangles are drawn for.
  engine::SetScreenSize({1560, 1170});
  Step();
  engine::Object* canvas = Layers::GetInstance().GetRootCanvas();
  // Under the common root, Title stays at 20 by the upper edge, Ledge moves down with the lower
  // one to 620 + 450, and the stretched Panel stays in the middle with half the gain, 120 + 225.
  // In a dialog these three move by 225 together: 245, 345 and 845. Told is docked to the top and
  // stays at 620 in both.
  for (const auto& [root, tops] : roots) {
    engine::LogRecorder log;  // the dialog misses its words
    engine::Object* screen =
        engine::Template::Parse(fmt::format("<template root=\"{}\">{}</template>", root, kParts), root)
            ->Make(canvas);
    std::vector<long> found;
    for (const char* name : {"Title", "Panel", "Ledge", "Told"})
      found.push_back(
          std::lround(canvas->LocalRect().Max().y - On(*canvas, *screen->FindBelow(name)).Max().y));
    EXPECT_EQ(found, tops) << root;
    // Its room of 0.2 and 0.6 shares out the 450 extra units: 90 go above it and 270 into its
    // height, whichever root it hangs under.
    const engine::Rect picture = On(*canvas, *screen->FindBelow("Picture"));
    EXPECT_EQ(std::lround(canvas->LocalRect().Max().y - picture.Max().y), 120 + 90);
    EXPECT_EQ(std::lround(picture.size.y), 300 + 270);
    screen->DestroyNow();
  }
  // Puts back the usual window for the tests that follow.
  engine::SetScreenSize({1560, 720});
}

// An empty layer whose only purpose is to own the question in the test below.
class Asker : public BaseLayer {
  DESCRIBE(Asker, BaseLayer)
};
DESCRIBED(Asker)

TEST_F(Dialogs, AQuestionClosesWithWhoeverAskedIt) {
  engine::Object& screen = engine::Object::Create("Asker", Layers::GetInstance().GetRootCanvas());
  Asker& asker = screen.Add<Asker>();
  // Owned ties the answer to the asker. Once the asker is destroyed, the dialog has to close by
  // itself, and neither "left" nor "stayed" may be told.
  UITools::ShowConfirm("Leave the team?", Owned(&asker, Note("left")), Note("stayed"));
  Step(5);
  EXPECT_EQ(Top(), LayerType::ConfirmDialogLayer.Name());
  screen.Destroy();
  Step(3);
  EXPECT_NE(Top(), LayerType::ConfirmDialogLayer.Name());
  EXPECT_EQ(told, "");
}

}  // namespace
}  // namespace Game
