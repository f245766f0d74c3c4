/*
 * Plays scripts of short words against the layer manager and compares two records: the log of
 * life-cycle calls that ProbeLayer writes, and the layers on the root canvas with their sorting
 * orders. The fixture puts in a bare scene and a loader that makes probe layers, then enters the
 * home scene, where the scripts start. Globals carry the log, the failure to raise and the hook
 * run on exit, and the fixture sets them anew for each test. Further tests cover blurred dialogs,
 * touch flags, intents, bundles and the table of layer types.
 */
#include "ui/stack/layer_manager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/window/window.h"
#include "foundation/message_center.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

constexpr engine::Event<> kNews{"Test.News"};

// Points at the log of the running fixture, so a ProbeLayer may note calls only while one lives.
std::string* g_calls = nullptr;
// Runs at the end of a ProbeLayer's exit with its letter, which lets a test open layers while the
// manager is still busy closing one.
std::function<void(char)> g_on_exit;
// Written as in the log, such as "A+"; "kept" stands for the saving of the state, which leaves no
// mark there.
std::string g_fails;  // the call in which a widget is missing

/// Layers go by one letter in these tests.
struct Letter {
  char letter;
  const LayerType& type;
};
const Letter kLetters[] = {
    {'L', LayerType::UI_Lobby_Main_Prefab}, {'A', LayerType::AlertDialogLayer},
    {'B', LayerType::ConfirmDialogLayer},   {'C', LayerType::ShopLayer},
    {'W', LayerType::CommonWeakNetError},   {'I', LayerType::CommonLoadingIcon},
    {'M', LayerType::MainActiveLayer},  // has no template
};
// A letter that is not in the table gives ShopLayer, the same as C, so a slip in a script shows up
// as a C in the log.
const LayerType& TypeOf(char letter) {
  for (const Letter& row : kLetters)
    if (row.letter == letter) return row.type;
  return LayerType::ShopLayer;
}
char LetterOf(const LayerType& type) {
  for (const Letter& row : kLetters)
    if (row.type == type) return row.letter;
  return '?';
}

class ProbeLayer : public BaseLayer {
 public:
  // The mark goes into the log before the failure is raised, so a call that fails can still be
  // seen there.
  void Note(std::string_view what) const {
    const std::string call = fmt::format("{}{}", Letter(), what);
    *g_calls += call + " ";
    if (call == g_fails) engine::UsedEmpty(typeid(engine::Object));
  }
  char Letter() const { return LetterOf(intent_->LayerType); }

  // A layer that comes back from a kept stack logs the letter it had saved, as in "A+A"; a fresh
  // one logs a bare "A+".
  void OnEnter(const IntentPtr& intent) override {
    BaseLayer::OnEnter(intent);
    Note(intent->GetOutState() ? "+" + intent->GetOutState()->GetString("kept") : "+");
  }
  void OnExit() override {
    BaseLayer::OnExit();
    Note("-");
    if (g_on_exit) g_on_exit(Letter());
  }
  void OnPause() override { Note("|"); }
  void OnResume() override {
    Note("<");
    BaseLayer::OnResume();
  }
  void OnLayerResult(int request, int result, const IntentPtr&) override {
    Note(fmt::format("={}:{}", request, result));
  }
  // OnEnter reads the letter back, so a state handed to the wrong layer would show as "A+L".
  void OnSaveInstanceState(Bundle& state) override {
    state.PutString("kept", std::string(1, Letter()));
    if (g_fails == "kept") engine::UsedEmpty(typeid(engine::Object));
  }
  void OnNews() { Note("!"); }

  DESCRIBE(ProbeLayer, BaseLayer, EVENTS(OnNews, kNews))
};
DESCRIBED(ProbeLayer)

class LayerStack : public testing::Test {
 protected:
  // The manager and its hooks are static and outlive a test, so what an earlier one left is
  // cleared first. Keys resolve to themselves here, which is how the loader knows M by its path
  // and returns null for it.
  LayerStack() {
    g_calls = &calls;
    g_on_exit = nullptr;
    g_fails.clear();
    world.BuildScene = [](const std::string&) {
      engine::Template::Parse(
          R"(<template root="BaseScene" rootUiCanvas="Canvas"><Canvas name="Canvas"/></template>)", "scene")
          ->Make();
    };
    LayerManager::GetInstance().ClearSceneData();
    LayerType::ResolveKey = [](std::string_view key) { return std::string(key); };
    LayerManager::delegateSyncLoadUI = [](const std::string& path,
                                          engine::Object* parent) -> engine::Object* {
      if (path == LayerType::MainActiveLayer.Name()) return nullptr;
      engine::Object& object = engine::Object::Create(path, parent);
      object.MakeRect();
      object.Add<ProbeLayer>();
      return &object;
    };
    // Comes last because the change of scene needs the hooks set above.
    Switch(SceneType::HomeScene, false);
  }
  ~LayerStack() override {
    g_calls = nullptr;
    g_on_exit = nullptr;
  }

  // The change may need several steps; it gets 20 of 0.02 s, 0.4 s in all, and then the test fails
  // instead of hanging.
  void Switch(const SceneType& scene, bool store) {
    GameSceneManager::Instance().SetIsStoreData(store);
    bool there = false;
    GameSceneManager::ReplaceScene(scene, nullptr, [&] { there = true; });
    for (int i = 0; i < 20 && !there; ++i) world.Step(0.02f);
    EXPECT_TRUE(there);
  }

  /// Words: L show, L/flags show with these action flags, L?7 ask for result 7, ^3 the top answers 3, < back,
  /// -L close that one, --L close down to it with it, >L close all above it, !L forget it, x leave for the
  /// battle, o return, xs leave and keep the stack, r rebuild all layers.
  void Play(const std::string& script) {
    std::istringstream words(script);
    for (std::string word; words >> word;) {
      const auto intent = [&](size_t at) { return Intent::Make(TypeOf(word[at])); };
      // The order of the branches matters: "--B" also begins with a single dash, so the longer
      // form is tried first, and a plain letter is what remains at the end.
      if (word == "<") {
        LayerManager::CloseLayer();
      } else if (word == "x" || word == "xs") {
        Switch(SceneType::PVPScene, word == "xs");
      } else if (word == "o") {
        Switch(SceneType::HomeScene, false);
      } else if (word == "r") {
        LayerManager::RefreshAllLayer();
      } else if (word[0] == '^') {
        Top()->SetResult(std::stoi(word.substr(1)));
      } else if (word.starts_with("--")) {
        LayerManager::CloseLayerByName(intent(2));
      } else if (word[0] == '-') {
        LayerManager::CloseLayerJustName(intent(1), true);
      } else if (word[0] == '!') {
        LayerManager::CloseLayerData(intent(1));
      } else if (word[0] == '>') {
        LayerManager::CloseLayer(intent(1));
      } else if (word.size() > 2 && word[1] == '?') {
        LayerManager::ShowLayerForResult(intent(0), std::stoi(word.substr(2)));
      } else {
        const IntentPtr made = intent(0);
        // L is the one letter opened as a root; a kept stack waits for such a layer before it
        // comes back.
        if (word[0] == 'L') made->SetAction(Intent::ACTION_ROOT_LAYER | Intent::ACTION_MASK_ALL);
        // In "A/68" the number begins at place 2, behind the slash.
        if (word.size() > 2) made->SetAction(std::stoi(word.substr(2)));
        LayerManager::ShowLayer(made);
      }
    }
  }
  // Needs an open layer, since it goes through the current intent.
  static BaseLayer* Top() {
    return LayerManager::GetLayer<BaseLayer>(LayerManager::GetCurLayerIntent()->LayerType);
  }
  /// The open layers from below, hidden ones in small letters, with their order: "l10 A20".
  static std::string Stack() {
    std::string told;
    std::vector<std::pair<int, char>> open;
    for (engine::Object* object : LayerManager::GetInstance().GetRootCanvas()->Children()) {
      // Closed layers stay among the children until the world steps, so they are passed over.
      if (object->Destroying()) continue;
      const auto* layer = object->Get<ProbeLayer>();
      const bool shown = layer->GetUIRootCanvas()->Enabled() && object->Active();
      const char letter = layer->Letter();
      // Adding 32 makes an ASCII capital small: 'A' is 65 and 'a' is 97. The order comes first in
      // the pair because the sort below goes by it.
      open.emplace_back(layer->GetUIRootCanvas()->sorting_order,
                        shown ? letter : static_cast<char>(letter + 32));
    }
    std::sort(open.begin(), open.end());
    for (const auto& [order, letter] : open)
      told += fmt::format("{}{}{}", told.empty() ? "" : " ", letter, order);
    return told;
  }

  std::string calls;
  engine::World world;
};

struct StackCase {
  const char* name;
  const char* script;
  // The whole log in order. "L+ L| A+ A- L< L=7:3" reads: L enters and is paused for A, A leaves,
  // L resumes and gets the result 3 for its request 7.
  const char* calls;
  // A new layer stands 10 above the top one. With flag 8192 the top order is first multiplied by
  // ten: 30 gives 310, and 210 gives 2110. In the long script seven such steps reach 111111110,
  // after which only tens are added, up to 111111130; two more tenfold steps would leave the range
  // of a 32-bit int.
  const char* stack;
};
class LayerStackRules : public LayerStack, public testing::WithParamInterface<StackCase> {};

TEST_P(LayerStackRules, Hold) {
  Play(GetParam().script);
  EXPECT_EQ(calls, GetParam().calls);
  EXPECT_EQ(Stack(), GetParam().stack);
}

INSTANTIATE_TEST_SUITE_P(
    Ui, LayerStackRules,
    testing::Values(
        StackCase{"opens_on_top", "L A B", "L+ L| A+ A| B+ ", "L10 A20 B30"},
        StackCase{"covers_with_a_full_screen", "L A C/1024", "L+ L| A+ A| C+ ", "L10 a20 C30"},
        StackCase{"back_uncovers", "L A C/1024 <", "L+ L| A+ A| C+ C- A< ", "L10 A20"},
        StackCase{"back_keeps_the_root", "L A < <", "L+ L| A+ A- L< ", "L10"},
        StackCase{"a_lone_dialog_closes", "A <", "A+ A- ", ""},
        StackCase{"same_on_top_is_refused", "L A A", "L+ L| A+ ", "L10 A20"},
        StackCase{"same_below_moves_up", "L A B A", "L+ L| A+ A| B+ L< A- B| A+ ", "L10 B30 A40"},
        StackCase{"closes_in_the_middle", "L A B -A", "L+ L| A+ A| B+ L< A- ", "L10 B30"},
        StackCase{"stays_covered_when_one_between_closes", "L A B C/1024 -B", "L+ L| A+ A| B+ B| C+ A< B- ",
                  "L10 a20 C40"},
        StackCase{"closes_down_to_one", "L A B C --B", "L+ L| A+ A| B+ B| C+ C- B- A< ", "L10 A20"},
        StackCase{"closes_all_above_one", "L A B C >A B", "L+ L| A+ A| B+ B| C+ C- B- A< A| B+ ",
                  "L10 A20 B30"},
        StackCase{"type_of_the_root_stays", "L A -L", "L+ L| A+ ", "L10 A20"},
        StackCase{"back_passes_by_the_weak_net_sign", "L A W/4096 <", "L+ L| A+ A| W+ A- L< ", "L10 W30"},
        StackCase{"answers_pass_by_it_too", "L A W/4096 B?7 ^3 -B B?8 ^4 <",
                  "L+ L| A+ A| W+ W| B+ W< A< A=7:3 B- W| B+ B- A< A=8:4 ", "L10 A20 W30"},
        StackCase{"loading_layers_stand_far_above", "L A B C/8192", "L+ L| A+ A| B+ B| C+ ",
                  "L10 A20 B30 C310"},
        StackCase{"loading_layers_in_turn_never_fall_below",
                  "L A/8192 B/8192 A/8192 B/8192 A/8192 B/8192 A/8192 B/8192 A/8192",
                  "L+ L| A+ A| B+ L< A- B| A+ L< B- A| B+ L< A- B| A+ L< B- A| B+ L< A- B| A+ L< B- A| B+ L< "
                  "A- B| A+ ",
                  "L10 B111111120 A111111130"},
        StackCase{"forgotten_ones_stay_below", "L A C/8192 -A !C B/8192", "L+ L| A+ A| C+ L< A- L| B+ ",
                  "L10 C210 B2110"},
        StackCase{"missing_template_changes_nothing", "L A M/1024 B", "L+ L| A+ A| B+ ", "L10 A20 B30"},
        StackCase{"new_root_clears_silently", "L A B L", "L+ L| A+ A| B+ L+ ", "L10"},
        StackCase{"result_reaches_the_opener_once", "L A?7 ^3 < A <", "L+ L| A+ A- L< L=7:3 L| A+ A- L< ",
                  "L10"},
        StackCase{"result_passes_by_the_loading_icon", "L A I B?7 -I ^3 <",
                  "L+ L| A+ A| I+ I| B+ A< I- B- A< A=7:3 ", "L10 A20"},
        StackCase{"results_in_a_chain", "L A?7 B?8 ^1 < ^2 <", "L+ L| A+ A| B+ B- A< A=8:1 A- L< L=7:2 ",
                  "L10"},
        StackCase{"result_reaches_an_opener_that_goes_on_anew", "L A B?7 ^3 >A",
                  "L+ L| A+ A| B+ B- A< A=7:3 ", "L10 A20"},
        StackCase{"kept_stack_comes_back", "L A I B/8192 xs L o L", "L+ L| A+ A| I+ I| B+ L+ L+L L| A+A ",
                  "L10 A20"},
        StackCase{"kept_stack_waits_for_a_root", "L A xs o B L", "L+ L| A+ B+ L+L L| A+A ", "L10 A20"},
        StackCase{"unkept_stack_is_gone", "L A x B A", "L+ L| A+ B+ B| A+ ", "B10 A20"},
        StackCase{"root_that_is_not_kept", "L/8192 A xs o L/8192", "L+ L| A+ L+ L| A+A ", "L10 A20"},
        StackCase{"rebuilds_all", "L A r", "L+ L| A+ A- L- L+ L| A+ ", "L10 A20"}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(LayerStack, AnExitMayOpenTheNextOfItsKind) {
  int next = 0;
  // Each pass puts L over the old stack, which clears it without exits, so next counts just the
  // exit that the close causes. The limit of 3 ends the chain should exits and openings feed each
  // other.
  g_on_exit = [&](char letter) {
    if (letter == 'A' && ++next < 3) Play("A");
  };
  // Three ways to close A: back, by its type, and down to it. In each the A opened during the exit
  // has the same type as the one that goes, and must not be closed in its place.
  for (const char* close : {"<", "-A", "--A"}) {
    calls.clear();
    next = 0;
    Play("L A");
    Play(close);
    EXPECT_EQ(next, 1) << close;
    EXPECT_EQ(Stack(), "L10 A20") << close;
  }
}

TEST_F(LayerStack, WhatAnExitOpensDoesNotHideTheLayerBelow) {
  g_on_exit = [&](char letter) {
    if (letter == 'C') Play("A");
  };
  for (const char* close : {"<", "-C", "--C"}) {
    Play("L C/1024");
    Play(close);
    // A small "l10" would mean that the full-screen C, already on its way out, still counted as a
    // cover over L.
    EXPECT_EQ(Stack(), "L10 A20") << close;
  }
}

TEST_F(LayerStack, AnExitThatOpensItsKindIsNotOpenedOver) {
  g_on_exit = [&](char letter) {
    // Both searches agree while "A-" stands in the log once, so only the first exit opens an A. By
    // then the last word of the script is itself about to open one, and the two must end as a
    // single layer.
    if (letter == 'A' && calls.find("A-") == calls.rfind("A-")) Play("A");
  };
  Play("L A B A");
  EXPECT_EQ(Stack(), "L10 B30 A40");
  Play("< <");
  EXPECT_EQ(Stack(), "L10");
  // A second record of A left behind would make A current although only L is to be seen.
  EXPECT_EQ(LayerManager::GetCurLayerIntent()->LayerType, LayerType::UI_Lobby_Main_Prefab);
}

TEST_F(LayerStack, AScreenThatFailsHoldsNobodyUp) {
  for (const char* fails : {"L|", "A+", "A|", "C-", "A<", "A-", "L<", "kept"}) {
    SCOPED_TRACE(fails);
    g_fails = fails;
    // One Guard for each word, so that a failure in one still lets the following words run.
    for (const char* word : {"L", "A", "C/1024", "<", "<"}) engine::Guard("a tap", [&] { Play(word); });
    EXPECT_EQ(Stack(), "L10");
    // g_fails is still set while the stack is saved and brought back, here without a Guard; the
    // failing call must not cost the stack its B.
    Play("B xs o L");
    EXPECT_EQ(Stack(), "L10 B20");
    Play("<");
  }
}

TEST_F(LayerStack, WhatCannotBeWarmedUpIsTriedOnceAndStopsNoScene) {
  int failed = 0, others = 0;
  GameSceneManager::Instance().AddPreLoadFunc([&] {
    ++failed;
    engine::UsedEmpty(typeid(engine::Object));
  });
  GameSceneManager::Instance().AddPreLoadFunc([&] { ++others; });
  Play("x o");
  // Two changes of scene have passed. Counts of 1 show that neither function runs again at the
  // second, and that the failure of the first does not keep the other from its turn.
  EXPECT_EQ(failed, 1);
  EXPECT_EQ(others, 1);
}

TEST_F(LayerStack, NothingShowsBetweenTwoScenes) {
  Play("L A");
  LayerManager::GetInstance().StoreData("Scene_Home", true);
  Play("L B");
  // Once the stack is stored, neither L nor B opens. What was stored, L and A, comes back in the
  // next home scene, without B.
  EXPECT_FALSE(LayerManager::GetCurLayerIntent());
  Switch(SceneType::PVPScene, false);
  Switch(SceneType::HomeScene, false);
  Play("L");
  EXPECT_EQ(Stack(), "L10 A20");
}

TEST_F(LayerStack, OnlyTheLayersOfTheNewRootHearNews) {
  Play("L A L A");
  for (const char* when : {"while the old ones are still there", "after they have gone"}) {
    calls.clear();
    MessageCenter::DispatchMessage(kNews);
    EXPECT_EQ(calls, "L! A! ") << when;
    // Up to here the replaced L and A still wait to be destroyed; this step removes them, and the
    // second pass must log the same.
    world.Step(0.02f);
  }
}

TEST_F(LayerStack, ALayerHearsNewsOnceItHasEntered) {
  // Copied before the delegate is replaced, because the new one wraps it.
  const auto load = LayerManager::delegateSyncLoadUI;
  LayerManager::delegateSyncLoadUI = [&](const std::string& path, engine::Object* parent) {
    engine::Object* made = load(path, parent);
    MessageCenter::DispatchMessage(kNews);
    return made;
  };
  Play("L A");
  // L hears nothing while it is being loaded, before its "L+". The news sent during the loading of
  // A reaches L alone, and "L!" ahead of "L|" shows that A is loaded before L is paused.
  EXPECT_EQ(calls, "L+ L! L| A+ ");
  calls.clear();
  MessageCenter::DispatchMessage(kNews);
  EXPECT_EQ(calls, "L! A! ");
}

TEST(BlurredLayer, IsNotOnItsOwnPictureOfTheScreen) {
  const auto window =
      engine::Window::Open({.width = 312, .height = 144, .face = engine::Window::Face::Offscreen});
  ASSERT_TRUE(window);
  engine::World world;
  window->Show(world);
  engine::Object& canvas = engine::Object::Create("Canvas");
  canvas.Add<engine::Canvas>();
  LayerManager::Init(&canvas);
  LayerType::ResolveKey = [](std::string_view key) { return std::string(key); };
  LayerManager::delegateSyncLoadUI = [](const std::string& path, engine::Object* parent) {
    engine::Object& object = engine::Object::Create(path, parent);
    object.Add<engine::Image>();
    object.Add<BaseDialogLayer>();
    return &object;
  };
  BaseLayer* layer = LayerManager::ShowLayer(LayerType::AlertDialogLayer, 34);
  ASSERT_TRUE(layer);
  layer->OnResume();  // the one before it has just closed
  // The canvas has to stay off until a step has passed, even after OnResume, so that the layer is
  // not on the picture its own sprite will show.
  EXPECT_FALSE(layer->GetUIRootCanvas()->Running());
  world.Step(0.02f);
  EXPECT_TRUE(layer->GetUIRootCanvas()->Running());
  EXPECT_TRUE(layer->Get<engine::Image>()->sprite);

  layer = LayerManager::ShowLayer(LayerType::ConfirmDialogLayer, 34);
  // Opened before any step, so the dialog below is covered before it has got its picture and stays
  // without one.
  LayerManager::ShowLayer(LayerType::ShopLayer, 1026);
  world.Step(0.02f);
  EXPECT_FALSE(layer->GetUIRootCanvas()->Running()) << "a full screen covers it";
  EXPECT_FALSE(layer->Get<engine::Image>()->sprite) << "that would be on the picture";
  // The window was 312 by 144, a fifth of this in both directions; tests that run later in the
  // same process find the size set here.
  engine::SetScreenSize({1560, 720});
}

TEST_F(LayerStack, FlagsDecideWhoTakesTouches) {
  Play("L/1 A/68 B/73");  // the topmost lets touches through
  const auto takes = [](char letter) {
    return LayerManager::GetLayer<engine::CanvasGroup>(TypeOf(letter))->takes_touches;
  };
  // B is on top but takes no touches, so they go to A below it and no further down to L.
  EXPECT_FALSE(takes('L'));
  EXPECT_TRUE(takes('A'));
  EXPECT_FALSE(takes('B'));
  EXPECT_TRUE(LayerManager::GetCurLayerIntent()->CheckAction(Intent::ACTION_TOUCH_NONE));
}

TEST(IntentTest, KeepsItsRecords) {
  Intent intent(LayerType::AlertDialogLayer);
  EXPECT_EQ(intent.RequestCode, -1);
  // CheckAction wants all the given flags to be set: asking for none passes, and having one of two
  // is not enough.
  EXPECT_TRUE(intent.CheckAction(0));
  intent.SetAction(Intent::ACTION_BG_GRAY);
  EXPECT_FALSE(intent.CheckAction(Intent::ACTION_BG_GRAY | Intent::ACTION_TOUCH_CLOSE));
  // Asking again gives the same state, so what was put in earlier is not lost.
  EXPECT_EQ(intent.NewOutState(), intent.NewOutState());
  // Nothing has been put into the state, and after CheckOutState it counts as none.
  EXPECT_FALSE(intent.CheckOutState().GetOutState());

  bool called = false;
  Bundle bundle;
  // Each kind of value has keys of its own: the second int under "n" replaces the first, while the
  // list under "n" leaves the int alone.
  bundle.PutInt("n", 1).PutInt("n", 2).PutObjects("n", {1, 2, 3}).PutObject("do", [&] { called = true; });
  bundle.PutObject("place", engine::Vec3(1, 2, 3));
  EXPECT_EQ(bundle.GetInt("n"), 2);
  EXPECT_EQ(bundle.GetObjects("n")->size(), 3u);
  EXPECT_EQ(bundle.GetObject<engine::Vec3>("place").z, 3);
  bundle.GetObject<Action>("do")();
  EXPECT_TRUE(called);
  EXPECT_EQ(bundle.GetInt("none"), 0);
  EXPECT_FALSE(bundle.GetObject<Action>("none"));
}

TEST(LayerTypeTest, StandsForItsKey) {
  // Has to be raised with each layer type added to the table.
  EXPECT_EQ(LayerType::All().size(), 195u);
  // Stays set after this test; the tests above that open layers set their own first.
  LayerType::ResolveKey = [](std::string_view key) { return "Assets/" + std::string(key) + ".prefab"; };
  EXPECT_EQ(LayerType::StarReward.Path(), "Assets/UI_Lobby_PVPNew_StarRewardLayer_Prefab.prefab");
  EXPECT_TRUE(LayerType::StarReward.SameName(LayerType::UI_Lobby_NewArena_StarRewardLayer_Prefab));
  EXPECT_FALSE(LayerType::StarReward == LayerType::UI_Lobby_NewArena_StarRewardLayer_Prefab);
}

// Asked for by one key, a screen that was opened by another is made once more, and is empty.
TEST(LayerTypeTest, IsTheOnlyOneOfItsKey) {
  // Takes the key from LayerType("Key") as well as from LayerType name{"Key"}.
  const std::regex made(R"re(LayerType(?: \w+)?[({]"(\w+)"[)}])re");
  std::map<std::string, std::string> places;
  for (const LayerType* type : LayerType::All()) places.emplace(type->Name(), "layer_type.h");
  const size_t listed = places.size();
  // The path is relative, so the test has to run from the directory that holds src.
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    if (!entry.is_regular_file()) continue;
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string line; std::getline(file, line);) {
      if (line.find("LayerType") == line.npos || !std::regex_search(line, match, made)) continue;
      // emplace leaves an entry that is already there as it is, so place tells where the key was
      // seen first.
      const auto [place, is_new] = places.emplace(match[1], entry.path());
      EXPECT_TRUE(is_new) << entry.path() << " makes " << match[1] << " anew, which stands in "
                          << place->second;
    }
  }
  // Without a single key found under src the loop would have checked nothing and still passed.
  EXPECT_GT(places.size(), listed);
}

}  // namespace
}  // namespace Game
