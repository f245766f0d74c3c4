/*
 * Checks the change of scenes with a screen in between, the rule of one scene manager, and layers
 * that switch views by tabs. Calls are logged into a string that is compared whole, so order,
 * repeats and missing calls show. Table and key lookups go through global hooks, which the
 * fixture's destructor empties again.
 */
#include "foundation/tables.h"
#include "tests/ui/stage.h"
#include "ui/parts/tab_bars_layer.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

class Scenes : public GameStage {
 protected:
  ~Scenes() override {
    Tables::GlobalConfig = nullptr;
    LayerType::ResolveKey = nullptr;
  }
};

TEST_F(Scenes, TheVsScreenStandsForItsTimeAndIsNotKept) {
  Tables::GlobalConfig = [](std::string_view key) -> std::optional<std::string_view> {
    if (key == "loadTime") return "1.5";
    return std::nullopt;
  };
  std::string told;
  GameSceneManager& scenes = GameSceneManager::Instance();
  scenes.AddPreLoadFunc([&] { told += "first "; });
  scenes.AddPreLoadFunc([&] { told += "second "; });
  LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
  const double began = world.Time.now;
  GameSceneManager::ReplaceScene(SceneType::PVPScene, &SceneType::VsScene, [&] { told += "there "; });
  // Stops at the first sign of loading, or after 200 frames if none comes. Both functions are then
  // expected in one frame, in the order they were added, and the callback within two more.
  for (int i = 0; i < 200 && told.empty(); ++i) Step();
  EXPECT_EQ(told, "first second ");
  Step(2);
  EXPECT_EQ(told, "first second there ");
  EXPECT_NEAR(world.Time.now - began, 1.5, 0.2);
  EXPECT_EQ(scenes.CurScene(), "Scene_Pvp");
  EXPECT_EQ(world.SceneName(), "Scene_Pvp");
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::UI_Common_VsLayer_Prefab));
}

TEST_F(Scenes, ASecondManagerGoesAgain) {
  GameSceneManager& first = GameSceneManager::Instance();
  const engine::Ref<engine::Object> second = engine::Object::Create("second");
  second->Add<GameSceneManager>();
  Step();
  // The reference turns false when its object is destroyed, so the newcomer is gone after a frame
  // and the first stays the instance.
  EXPECT_FALSE(second);
  EXPECT_EQ(&GameSceneManager::Instance(), &first);
}

// The layer makes its views itself and cannot hand them the test's string, so they reach it
// through this pointer, which must be set before a view is made.
std::string* g_told = nullptr;

class PageView : public UIView<PageView> {
 public:
  static constexpr std::string_view kViewPath = "UI_Common_RootLayer_Prefab";
  void OnEnter(const BundlePtr&) override { *g_told += Object().Name() + "+ "; }
  void OnLeave() override { *g_told += Object().Name() + "- "; }
  void OnResume() override { *g_told += Object().Name() + "< "; }
  DESCRIBE(PageView, IUIView)
};
DESCRIBED(PageView)

class TabbedLayer : public UITabBarsLayer {
 public:
  IUIView* InitTabView(int tabIndex) override {
    *g_told += "make" + std::to_string(tabIndex) + " ";
    // Tab 2 stands for a tab without a view; leaving it later logs nothing.
    if (tabIndex == 2) return nullptr;
    return &engine::Object::Create(std::to_string(tabIndex), &Object()).Add<PageView>();
  }
  // True holds the selection back, so the view shown before stays.
  bool OnTabBarPreSelected(UITabEntry& entry) override { return entry.TabIndex == held; }
  int held = -1;
  DESCRIBE(TabbedLayer, UITabBarsLayer)
};
DESCRIBED(TabbedLayer)

TEST_F(Scenes, TabbedLayersMakeEachViewOnce) {
  std::string told;
  g_told = &told;
  const auto screen = engine::Template::Parse(R"(
    <template root="TabbedLayer" TabTypeCount="3">
      <node name="UITabGroup" stretch="0 0 0 0" UITabGroup.AllowRepeatSelected="1">
        <repeat count="3" step="120 0">
          <Button name="Tab" rect="0 0 100 60" Image.color="#ffffff"><Text name="Title"/>
            <component type="UITextTabEntry" Tab="."/></Button>
        </repeat>
      </node>
      <node name="HighlightTrans"/>
    </template>)",
                                              "tabs");
  LayerType::ResolveKey = [](std::string_view key) { return std::string(key); };
  LayerManager::delegateSyncLoadUI = [&](const std::string&, engine::Object* parent) {
    return screen->Make(parent);
  };
  // The tabs get their numbers from the template in real screens.
  auto* layer = static_cast<TabbedLayer*>(LayerManager::ShowLayer(LayerType::ShopLayer, 1026));
  ASSERT_TRUE(layer);
  EXPECT_EQ(told, "make0 0+ ");
  told.clear();
  Step(2);
  int index = 0;
  for (UITabEntry* entry : layer->Object().GetAllBelow<UITabEntry>()) entry->TabIndex = index++;
  // The tabs are 120 apart, so x 50, 170 and 290 hit tabs 0, 1 and 2. Tab 2 makes no view, so no
  // entry follows its 1-, and tab 0 comes back without being made again; the last tap repeats tab
  // 1, which enters again without leaving.
  for (const float x : {170.f, 290.f, 50.f, 170.f, 170.f}) Tap(engine::Vec2(x, 30));
  EXPECT_EQ(told, "make1 0- 1+ make2 1- 0+ 0- 1+ 1+ ");
  told.clear();
  layer->held = 0;
  Tap(engine::Vec2(50, 30));
  EXPECT_EQ(told, "");
  // The refused tap has left view 1 current, so it gets both calls.
  layer->OnResume();
  layer->OnExit();
  EXPECT_EQ(told, "1< 1- ");
  g_told = nullptr;
}

}  // namespace
}  // namespace Game
