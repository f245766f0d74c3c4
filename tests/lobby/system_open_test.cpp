/*
 * Tests how locked entries of the lobby are opened one by one behind a screen that covers them.
 * Entry builds a small locked entry from a template, ExcuteSystemOpen starts the sequence, and
 * Step lets the animation and the waiting time pass. The entries are live objects, so the tests
 * also destroy them midway to see that the sequence goes on or ends and the covering screen does
 * not stay. SystemOpenModel is shared: it is initialized before a test and cleared after it.
 */
#include "lobby/unlock/system_open.h"

#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/core/template.h"
#include "tests/ui/stage.h"
#include "ui/stack/layer_manager.h"

namespace Game {
namespace {

using Model = SystemOpenModel;

class Unlocking : public GameStage {
 protected:
  Unlocking() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<Model>::Ref().Init(-1);  // nothing is open yet
  }
  ~Unlocking() override {
    Singleton<Model>::Ref().Clear();
    Singleton<CfgMgr>::Ref().Clear();
  }
  // The template names its lock by the text "Lock", which has to match the name of the image
  // inside. That image is the single child, which is why IsLocked can look at child 0.
  engine::Object& Entry(Model::EnumSystemID id) {
    return *engine::Template::Parse(R"(<template root="SystemOpen" SystemID=")" +
                                        std::to_string(static_cast<int>(id)) +
                                        R"(" TranLock="Lock"><Image name="Lock"/></template>)",
                                    "entry")
                ->Make(LayerManager::GetInstance().GetRootCanvas());
  }
  // Valid only while the lock exists; once it has been destroyed there is no child 0 to ask.
  static bool IsLocked(const engine::Object& entry) { return entry.Child(0)->ActiveSelf(); }
  static bool IsBlocked() { return LayerManager::IsOpen(LayerType::Ux_SystemOpenLayer_Prefab); }
  SystemOpenController& controller = Singleton<SystemOpenController>::Ref();
};

// The two locks open in turn, and the system counts as open on the client although no server has
// confirmed it. While the shop is being opened its entry is destroyed, and the screen has to close
// at once.
TEST_F(Unlocking, EntriesOpenOneAfterTheOtherEvenWithoutAnAnswer) {
  engine::Object& task = Entry(Model::EnumSystemID::Task);
  engine::Object& shop = Entry(Model::EnumSystemID::Shop);
  Step(1);
  EXPECT_TRUE(IsLocked(task) && IsLocked(shop));
  controller.ExcuteSystemOpen(Model::EnumTriggerLayer::MainLayer);
  EXPECT_TRUE(IsBlocked());
  // At 60 frames a second the 1.1 seconds are 66 frames, so 90 leave some room while the second
  // entry is still waiting.
  Step(90);  // the animation takes 1.1 seconds
  EXPECT_FALSE(IsLocked(task));
  EXPECT_TRUE(IsLocked(shop));
  EXPECT_TRUE(controller.CheckSystemOpen(Model::EnumSystemID::Task));
  // No answer will come, so the sequence has to outlast its own waiting time before it can go on.
  Step(330);
  task.DestroyNow();
  Step(60);
  EXPECT_TRUE(IsBlocked()) << "the next one opens";
  shop.DestroyNow();  // its screen closes while it opens
  EXPECT_FALSE(IsBlocked());
}

// The first entry loses its lock before the sequence starts and then disappears itself. The
// sequence must move on to the shop, open it, and after 90 + 330 frames without an answer remove
// the screen.
TEST_F(Unlocking, ALockThatCannotBreakKeepsNeitherTheScreenNorTheNextOneClosed) {
  engine::Object& task = Entry(Model::EnumSystemID::Task);
  engine::Object& shop = Entry(Model::EnumSystemID::Shop);
  Step(1);
  task.Child(0)->DestroyNow();
  controller.ExcuteSystemOpen(Model::EnumTriggerLayer::MainLayer);
  task.DestroyNow();
  EXPECT_TRUE(IsBlocked()) << "the shop opens";
  Step(90);
  EXPECT_FALSE(IsLocked(shop));
  Step(330);
  EXPECT_FALSE(IsBlocked());
}

// Training stands first among what is due on the main screen, although the tests above make no
// entry for it and see Task open first. After Init(0) nothing is due there any more.
TEST_F(Unlocking, WhatIsDueComesInItsOrder) {
  EXPECT_EQ(Singleton<Model>::Ref().GetSystemOpen(Model::EnumTriggerLayer::ShopLayer, 0).size(), 1u);
  EXPECT_EQ(Singleton<Model>::Ref().GetSystemOpen(Model::EnumTriggerLayer::MainLayer, 0).front()->id,
            Model::EnumSystemID::Training);
  Singleton<Model>::Ref().Init(0);
  EXPECT_TRUE(Singleton<Model>::Ref().GetSystemOpen(Model::EnumTriggerLayer::MainLayer, 0).empty());
  EXPECT_FALSE(controller.CheckSystemOpen(static_cast<Model::EnumSystemID>(7)));
}

}  // namespace
}  // namespace Game
