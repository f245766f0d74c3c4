/*
 * Gives asset tests something to load: a temporary folder of sources, the bundles packed from them
 * and the device settings that lead there. Create one, call Write for the files, then Pack, and
 * then Load; Write alone changes no bundle. The destructor removes the folder.
 */
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

#include "engine/core/world.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/singleton.h"
#include "tools/pack/packer.h"

/// Bundles made by the real packer from a few files, and the folders and settings of a device that has them.
class TestContent {
 public:
  // The process id keeps test runs side by side out of each other's folder, and a leftover of the
  // same name is cleared first. The device learns its folders before InitResourcePath sets up the
  // bundle paths.
  TestContent()
      : folder_(std::filesystem::path(testing::TempDir()) /
                ("wendmark_content_" + std::to_string(getpid()))) {
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(Persistent());
    engine::Device::SetBuiltInFolder(folder_ / "data");
    engine::Device::SetPersistentFolder(Persistent());
    engine::Settings::Open("");
    Game::Singleton<Game::AssetBundleModel>::Ref().InitResourcePath();
  }
  ~TestContent() { std::filesystem::remove_all(folder_); }

  std::filesystem::path Persistent() const { return folder_ / "persistent"; }
  std::filesystem::path Bundles() const { return folder_ / "data/Assetbundles/Android"; }

  /// `name` from HotRes on.
  void Write(const std::string& name, std::string_view text) {
    const std::filesystem::path file = folder_ / "assets/HotRes" / name;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << text;
  }

  void Pack() {
    pack::Options options;
    options.in = folder_ / "assets";
    options.out = folder_ / "data";
    pack::Faults faults;
    pack::Pack(options, faults);
    // Each fault of the packer fails the test that packs, without stopping it.
    for (const std::string& line : faults.Lines()) ADD_FAILURE() << line;
  }

  /// The manager, with the manifest read.
  static Game::AssetBundleManager& Load(engine::World& world) {
    Game::AssetBundleManager& assets = Game::AssetBundleManager::Create();
    bool done = false;
    assets.LoadMainManifestAsync([&] { done = true; });
    // Gives the manifest up to ten steps, 0.2 seconds of the world's time, and stops as soon as it
    // has answered.
    for (int i = 0; i < 10 && !done; ++i) world.Step(0.02f);
    EXPECT_TRUE(done);
    return assets;
  }

 private:
  std::filesystem::path folder_;
};

/// A picture of one colour.
inline constexpr std::string_view kSquare =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="6"><rect width="8" height="6" fill="#f00"/></svg>)";
