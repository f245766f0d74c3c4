#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/ui/event_system.h"
#include "engine/window/input.h"
#include "engine/window/window.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/others_rest.h"
#include "tests/patience.h"
#include "tools/pack/packer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/scenes.h"

/// The common scene with the game's own assets, without graphics, and a player who taps on things.
class GameStage : public testing::Test {
 public:
  /// Beside the test program; packed anew when an asset has changed. Several test processes share it.
  static const std::filesystem::path& Data() {
    static const std::filesystem::path folder = [] {
      const auto data = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data";
      if (std::getenv("ASSETS_ARE_PACKED")) return data;  // ./check has just done it
      const int lock = open((data.string() + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
      flock(lock, LOCK_EX);
      pack::Options options;
      options.in = "assets";
      options.out = data;
      pack::Faults faults;
      pack::Pack(options, faults);
      close(lock);
      for (const std::string& line : faults.Lines()) ADD_FAILURE() << line;
      return data;
    }();
    return folder;
  }
  /// What a login has brought.
  static void ForgetAccount() {
    Game::Singleton<Game::CardModel>::Ref().Clear();
    Game::Singleton<Game::ItemModel>::Ref().InitItems({});
  }

 protected:
  static void SetUpTestSuite() { Data(); }

  GameStage() {
    engine::SetScreenSize({1560, 720});
    engine::Input::Get().Reset();
    engine::Device::SetBuiltInFolder(Data());
    engine::Device::SetPersistentFolder(std::filesystem::path(testing::TempDir()) / "wendmark_stage");
    engine::Settings::Open("");
    Game::Singleton<Game::AssetBundleModel>::Ref().InitResourcePath();
    Game::AssetBundleManager& assets = Game::AssetBundleManager::Create();
    bool ready = false;
    assets.LoadMainManifestAsync([&] { ready = true; });
    for (int i = 0; i < 10 && !ready; ++i) Step();
    for (const char* bundle : {"cfg", "ui/ui_maincommon", "ui/ui_common"})
      assets.LoadAssetBundle(std::string("assets/hotres/") + bundle + ".bundle");
    Game::LayerType::ResolveKey = nullptr;
    Game::LayerManager::GetInstance().ClearSceneData();
    Game::LayerManager::delegateSyncLoadUI = &Game::UiBind::LoadPrefab;
    Game::UseSceneTemplates();
    world.LoadSceneNow("Scene_Common");
  }
  ~GameStage() override {
    engine::Input::Get().Reset();
    engine::SetResolution({0, 0});
    ForgetAccount();
  }

  void Step(int frames = 1, float seconds = 1 / 60.f) {
    for (int i = 0; i < frames; ++i) world.Step(seconds);
  }
  /// Frames until something is so, for 20 real seconds at most. However busy the machine is, the game's time
  /// never runs ahead of the threads of connections and servers: each frame waits until they have nothing
  /// left to do.
  template <class F>
  bool Until(F there, float seconds = 0.001f) {
    const auto limit = std::chrono::steady_clock::now() + kPatience;
    const auto late = [&] { return std::chrono::steady_clock::now() >= limit; };
    while (!there()) {
      while (!OthersRest() && !late()) continue;
      if (late()) return false;
      Step(1, seconds);
    }
    return true;
  }

  /// The last opened object of this name, or path, on the canvas.
  static engine::Object* Find(std::string_view name) {
    const std::string doubled = std::string(name) + "_AutoReSize";  // texts get this name when they start
    const auto layers = Game::LayerManager::GetInstance().GetRootCanvas()->Children();
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
      if ((*layer)->Destroying()) continue;
      if ((*layer)->Name() == name) return *layer;
      if (engine::Object* found = (*layer)->Find(name)) return found;
      if (engine::Object* found = (*layer)->FindBelow(name)) return found;
      if (engine::Object* found = (*layer)->FindBelow(doubled)) return found;
    }
    return nullptr;
  }
  /// Presses and releases in the middle of an object.
  void Tap(std::string_view name) {
    engine::Object* object = Find(name);
    ASSERT_TRUE(object) << name;
    const engine::Vec3 middle = object->LocalToWorld(engine::Vec3(object->LocalRect().Center(), 0));
    const engine::Vec3 on_screen = engine::Camera::Main()->WorldToScreen(middle);
    Tap(engine::Vec2(on_screen.x, 720 - on_screen.y));
  }
  void Tap(engine::Vec2 design_point) {
    engine::EventSystem::Get().Cancel();         // nobody taps twice: this one is meant
    engine::World::Get().Time.real_now += 0.3f;  // and nobody is faster
    engine::Input::Get().Press(design_point);
    Step();
    engine::Input::Get().Release(design_point);
    Step();
  }

  engine::World world;
};
