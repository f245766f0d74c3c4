/*
 * Checks that a damaged bundle among the downloads does not keep a player from signing in. Put
 * plants one bad copy in a storage folder, then a whole client without a window is opened on that
 * folder and a visitor goes from the login to the lobby. The settings and the damaged file must be
 * in place before the client opens, since its start is what is tested. In the end the bad file
 * must be gone and the stored resource version empty.
 */
#include <gtest/gtest.h>
#include <zip.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "app/client.h"
#include "app/visitor.h"
#include "config/cfg_mgr.h"
#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "engine/ui/text.h"
#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/singleton.h"
#include "sandbox/sandbox.h"
#include "tests/others_rest.h"
#include "tests/patience.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

namespace fs = std::filesystem;

/// What a download may look like.
enum class Damage { Junk, CutShort, OneWrongByte, ContentMissing };

// The name only serves the title of the test; the bundle is a path below Assetbundles/Android,
// both in the built-in data and among the downloads.
struct Download {
  const char* name;
  const char* bundle;
};

class DamagedDownload : public testing::TestWithParam<std::tuple<Download, Damage>> {
 protected:
  DamagedDownload() {
    // What an earlier run has left would otherwise count as downloads of this one, and copy_file
    // fails if its target exists.
    fs::remove_all(storage_);
    AppInfo::loginPort = servers_.centre.http.Port();
  }
  ~DamagedDownload() override {
    engine::SetLogLevel(engine::LogLevel::Off);  // the start has changed it
    // The port, the resolution, the account and the tables are global and outlive this object, so
    // they are put back for the tests that follow.
    AppInfo::loginPort = usual_port_;
    engine::SetResolution({0, 0});
    GameStage::ForgetAccount();
    Singleton<CfgMgr>::Ref().Clear();
  }

  /// Puts a damaged copy of a built-in bundle among the downloads.
  void Put(const std::string& bundle, Damage damage) {
    const fs::path source = GameStage::Data() / "Assetbundles/Android" / bundle;
    file = storage_ / "Assetbundles/Android" / bundle;
    // Bundle names contain folders, as in assets/hotres/cfg.bundle, and neither ofstream nor
    // copy_file would create them.
    fs::create_directories(file.parent_path());
    if (damage == Damage::Junk) {
      std::ofstream(file) << std::string(5000, 'x');
      return;
    }
    fs::copy_file(source, file);
    // A zip archive has its directory at the end, so the first half alone lacks it: the file
    // cannot even be opened as an archive.
    if (damage == Damage::CutShort) fs::resize_file(file, fs::file_size(file) / 2);
    int error = 0;
    if (damage == Damage::OneWrongByte) {  // in each entry, so that whatever is read first meets it
      zip_t* archive = zip_open(file.c_str(), ZIP_RDONLY, &error);
      std::fstream bytes(file, std::ios::in | std::ios::out | std::ios::binary);
      const std::string whole((std::istreambuf_iterator<char>(bytes)), {});
      for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
        const std::string name = zip_get_name(archive, static_cast<zip_uint64_t>(i), 0);
        // The first place where the name occurs is taken as the entry's own header, and 40 bytes
        // behind the name lies its content. With a name of 20 bytes at offset 30, the byte at 90
        // is changed. Flipping its lowest bit makes it differ for certain and keeps the file's
        // size.
        const size_t behind = whole.find(name) + name.size() + 40;
        bytes.seekp(static_cast<std::streamoff>(behind));
        bytes.put(static_cast<char>(whole[behind] ^ 1));
      }
      // The archive was only opened to list its entries. Discarding closes it without writing, so
      // the bytes changed through the stream stay as they are.
      zip_discard(archive);
    }
    if (damage == Damage::ContentMissing) {
      fs::remove(file);
      zip_t* archive = zip_open(file.c_str(), ZIP_CREATE, &error);
      // The result is a sound archive with one entry of 5 bytes, so it opens without an error and
      // the damage shows only when something is looked up in it.
      zip_int64_t entry = zip_file_add(archive, "readme", zip_source_buffer(archive, "sorry", 5, 0), 0);
      zip_set_file_compression(archive, static_cast<zip_uint64_t>(entry), ZIP_CM_STORE, 0);
      zip_close(archive);
    }
  }

  fs::path file;

  const fs::path storage_ = fs::path(testing::TempDir()) / "damaged_downloads";
  // Members are initialised before the constructor's body runs, so this keeps the port from before
  // the body replaces it.
  const int usual_port_ = AppInfo::loginPort;
  sandbox::Sandbox servers_{{.data = GameStage::Data()}};
};

TEST_P(DamagedDownload, NeverLocksThePlayerOut) {
  const auto& [download, damage] = GetParam();
  {
    engine::Settings::Open(storage_ / "settings.json");
    engine::Settings::SetText("AppVersionCode", AppInfo::SvnVersion);  // or the start wipes all downloads
    // With both versions set, the client takes the folder for a valid earlier download. The 7 also
    // makes the last check meaningful, as the value must have been cleared since.
    engine::Settings::SetText("ResVersion", "7");
    engine::Settings::Save();
  }
  Put(download.bundle, damage);
  const auto client = Client::Open(
      {.data = GameStage::Data(), .storage = storage_, .window = {.face = engine::Window::Face::None}});
  Visitor visitor(*client);
  LetOthersWork(client->world);
  ASSERT_TRUE(visitor.WaitFor("BtnStart", kPatience.count()));
  // A button may appear although its words are missing, so its label is checked as well.
  const engine::Object* words = Visitor::Find("BtnStart")->FindBelow("Label_AutoReSize");
  ASSERT_TRUE(words);
  EXPECT_FALSE(words->Get<engine::Text>()->text.empty());
  EXPECT_TRUE(visitor.Type("UserNameField", "Maren"));
  EXPECT_TRUE(visitor.Tap("BtnStart"));
  EXPECT_TRUE(visitor.WaitFor("PlayerInfoRoot", kPatience.count()));
  EXPECT_FALSE(fs::exists(file));
  EXPECT_EQ(engine::Settings::GetText("ResVersion"), "") << "the next login fetches it anew";
}

constexpr Download kDownloads[] = {{"screen", "assets/hotres/ui/ui_login/ui_login_loginlayer_prefab.bundle"},
                                   {"scene", "assets/hotres/ui/ui_login/scene_login.bundle"},
                                   {"common", "assets/hotres/ui/ui_common.bundle"},
                                   {"tables", "assets/hotres/cfg.bundle"},
                                   {"manifest", "Android"}};

std::string NameOf(const testing::TestParamInfo<DamagedDownload::ParamType>& row) {
  // The order must match that of Damage, whose value is the index: OneWrongByte is 2 and gives
  // one_wrong_byte.
  constexpr const char* kDamages[] = {"junk", "cut_short", "one_wrong_byte", "content_missing"};
  return std::string(std::get<0>(row.param).name) + "_" + kDamages[static_cast<int>(std::get<1>(row.param))];
}

// Combines each of the five bundles with each of the four kinds of damage, which makes 20 tests
// with names such as tables_cut_short.
INSTANTIATE_TEST_SUITE_P(Bundles, DamagedDownload,
                         testing::Combine(testing::ValuesIn(kDownloads),
                                          testing::Values(Damage::Junk, Damage::CutShort,
                                                          Damage::OneWrongByte, Damage::ContentMissing)),
                         NameOf);

}  // namespace
}  // namespace Game
