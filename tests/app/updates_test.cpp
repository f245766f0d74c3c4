/*
 * Offers releases on the resource server and signs in again and again to see which of them the
 * client takes, keeps or gives up. Offer changes what the server has, ComeIn starts a new client
 * and counts the updates up to the lobby, and StartAnew keeps the storage folder, so a later start
 * finds what an earlier one downloaded. Hence the usual pattern: the first ComeIn after an offer
 * gives 1, the next gives 0. Only the fixture's constructor empties the folder, once for each
 * test.
 */
#include <array>
#include <filesystem>
#include <string>

#include "engine/services/settings.h"
#include "engine/ui/image.h"
#include "foundation/file_tools.h"
#include "foundation/zip_tools.h"
#include "net/download_model.h"
#include "sandbox/servers/release.h"
#include "tests/app/road.h"

namespace Game {
namespace {

namespace fs = std::filesystem;
using engine::Settings::GetText;

/// Somebody who signs in while the resource server offers an update.
class Updating : public Road {
 protected:
  void Offer(const std::string& version, sandbox::Bundles news = {}) {
    // The release is built before the servers' loop is entered, so that the loop is held up only
    // while the finished one is handed over.
    auto release = sandbox::MakeRelease(GameStage::Data(), version, std::move(news));
    servers.loop.Do([&] { servers.centre.Offer(std::move(release)); });
  }
  // The visitor goes first, as it was made from the client. The DownloadModel outlives both, so it
  // is reset by hand; files left in its list would make IsOffered true before the server has
  // answered. Start makes a new visitor, so a test that wants the normal pace calls Hurry(false)
  // after this.
  void StartAnew() {
    visitor.reset();
    client.reset();
    Singleton<DownloadModel>::Ref() = {};
    Start();
    visitor->Hurry(true);
  }
  static bool IsOffered() { return !Singleton<DownloadModel>::Ref().FileInfos.empty(); }
  /// Signs in, takes every update that is offered on the way to the lobby, and tells how many there were.
  int ComeIn() {
    StartAnew();
    visitor->Type("UserNameField", "Maren");
    int updates = 0;
    // At most 60 rounds, so that a client that is stuck fails the check below and doesn't hang the
    // test.
    for (int i = 0; i < 60 && !Visitor::Find("StartBtn") && !visitor->Lost(); ++i) {
      if (IsOffered()) {
        ++updates;
        // Stays until the list of files is empty, so an update that needs several taps on OkBtn
        // still counts as one.
        for (; IsOffered() && !visitor->Lost(); visitor->Watch(0.5f))
          if (Visitor::Find("OkBtn")) visitor->Tap("OkBtn");  // also when time flies too fast for the server
      } else if (Visitor::Find("BtnStart")) {
        visitor->Tap("BtnStart");
        // Without this wait the next round could tap BtnStart again while the first sign-in is
        // still being answered.
        visitor->WaitUntil("an answer", [] { return IsOffered() || !Visitor::Find("BtnStart"); });
      }
      visitor->Watch(1);
    }
    EXPECT_TRUE(Visitor::Find("StartBtn") && !visitor->Lost()) << "he stands in the lobby";
    return updates;
  }
  static bool IsThere(const std::string& file) { return fs::exists(DownloadModel::BundlePath(file)); }
};

constexpr const char* kTables = "assets/hotres/cfg.bundle";

TEST_F(Updating, IsSeenComingInAndLasts) {
  Offer("2");
  StartAnew();
  // StartAnew has set the visitor hurrying; at that pace the bar could pass from below 0.2 to
  // above 0.8 unseen.
  visitor->Hurry(false);
  visitor->Type("UserNameField", "Maren");
  visitor->Tap("BtnStart");
  visitor->Tap("OkBtn");
  EXPECT_TRUE(visitor->WaitUntil("half of it", [] {
    const engine::Object* bar = Visitor::Find("ProgressBar");
    const float share = bar ? bar->Get<engine::Image>()->fill : 0;
    return share > 0.2f && share < 0.8f;
  }));
  EXPECT_TRUE(visitor->WaitFor("BtnStart"));
  visitor->Watch(5);
  EXPECT_TRUE(IsThere(kTables)) << "however long he stays on the login screen";
  EXPECT_EQ(GetText("ResVersion"), "2");
  EXPECT_EQ(ComeIn(), 0) << "nor is he asked again";
}

TEST_F(Updating, TheExpansionPackageLasts) {
  const fs::path folder = fs::path(testing::TempDir()) / "package", bundles = folder / "Assetbundles";
  fs::create_directories(bundles / "Android");
  FileTools::TouchFile(bundles / "Android/extra.bundle", "a bundle");
  ASSERT_TRUE(ZipTools::Zip(std::array{bundles}, folder / "out"));
  std::string package;
  FileTools::ReadWhole(folder / "out", package);
  fs::remove_all(folder);
  const std::string server = "http://127.0.0.1:" + std::to_string(servers.centre.http.Port());
  servers.centre.http.Spoil(".zip", {.body = package}, 2);  // its size, itself
  // The address and AppInfo::obb are set before StartAnew, so that the client finds the package on
  // its way to the login screen.
  servers.loop.Do([&] { servers.centre.answers.obbUrl = server; });
  AppInfo::obb = "1";
  StartAnew();
  visitor->Hurry(false);
  EXPECT_TRUE(visitor->WaitFor("BtnStart"));
  visitor->Watch(5);
  EXPECT_TRUE(IsThere("extra.bundle"));
  EXPECT_EQ(ComeIn(), 0);
  // Still the two requests of the first start: the second ComeIn has not fetched the package
  // again.
  EXPECT_EQ(servers.centre.http.RequestCount(".zip"), 2);
}

TEST_F(Updating, WhatTheServerCannotGiveIsNotAskedForAtEveryStart) {
  const auto release = [](const std::string& version) {
    auto made = sandbox::MakeRelease(GameStage::Data(), version);
    const size_t line = made.list.find(kTables), end = made.list.find('\n', line);
    // Four characters replace four, so the list keeps its length and form, and only the comparison
    // of this one bundle fails.
    made.list.replace(end - 4, 4, "none");  // the end of its checksum
    return made;
  };
  servers.loop.Do([&] { servers.centre.Offer(release("2")); });
  EXPECT_EQ(ComeIn(), 1);
  EXPECT_EQ(ComeIn(), 0);
  servers.loop.Do([&] { servers.centre.Offer(release("3")); });
  EXPECT_EQ(ComeIn(), 1) << "it may be better";
  // Ends the delay as if the day had passed. The version offered next is again "3", so without
  // this it would still be put off and ComeIn would give 0.
  engine::Settings::SetInt("PutOffResVersionUntil", 0);
  Offer("3");
  EXPECT_EQ(ComeIn(), 1) << "and mended by the next day";
  EXPECT_EQ(GetText("ResVersion"), "3");
}

/// A release in which one bundle is as its list says, but of no use.
struct Useless {
  // Becomes part of the test's name, so it may hold only letters, digits and underscores.
  const char* name;
  // Relative to Assetbundles/Android, and also the key under which the release lists it.
  const char* bundle;
  const char* part = nullptr;  // of the paths of the entries that suffer; none: the whole file is junk
  const char* word = nullptr;  // which they say wrong; none: they are missing

  friend void PrintTo(const Useless& row, std::ostream* out) { *out << row.name; }
};

// Road is a testing::Test already, so only the parameter's interface is added; TestWithParam would
// bring in a second Test base.
class UselessRelease : public Updating, public testing::WithParamInterface<Useless> {
 protected:
  // Starts from the bundle as version 2 would have it, or from the game's own if that release
  // doesn't change it, and then harms the entries whose path contains part. The word is looked at
  // only if there is a part.
  static std::string Spoiled(const Useless& row) {
    if (!row.part) return std::string(5000, 'x');
    const fs::path sound = fs::path(testing::TempDir()) / "sound.bundle";
    const auto news = sandbox::MakeRelease(GameStage::Data(), "2").bundles;  // the tables tell its version
    if (const auto changed = news.find(row.bundle); changed != news.end())
      FileTools::TouchFile(sound, changed->second);
    else
      fs::copy_file(GameStage::Data() / "Assetbundles/Android" / row.bundle, sound,
                    fs::copy_options::overwrite_existing);
    return sandbox::ChangeBundle(sound, [&](std::string& name, std::string& bytes) {
      if (name.find(row.part) == name.npos) return;
      if (!row.word) return name.clear();
      // Only the first character of each find is overwritten, so the entry keeps its size:
      // "UserNameField" becomes "_serNameField", and a search for the old name finds nothing.
      for (size_t at = 0; (at = bytes.find(row.word, at)) != bytes.npos; ++at) bytes[at] = '_';
    });
  }
};
TEST_P(UselessRelease, KeepsNobodyOut) {
  Offer("2", {{GetParam().bundle, Spoiled(GetParam())}});
  EXPECT_EQ(ComeIn(), 1);
  // This must hold even in the row that breaks the hero table itself, so the client can't depend
  // on the tables of the useless release.
  EXPECT_TRUE(Singleton<CfgMgr>::Ref().Peek("Cfg_Hero_Json.json")) << "he can play";
  EXPECT_FALSE(IsThere(GetParam().bundle)) << "nor does it spoil the next start";
  EXPECT_EQ(ComeIn(), 0) << "that version is not asked for again";
  Offer("3");
  EXPECT_EQ(ComeIn(), 1);
  EXPECT_EQ(GetText("ResVersion"), "3") << "a later one is taken";
}
constexpr const char *kLogin = "assets/hotres/ui/ui_login/ui_login_loginlayer_prefab.bundle",
                     *kCommon = "assets/hotres/ui/ui_common.bundle",
                     *kLobby = "assets/hotres/ui/ui_lobby.bundle";
// Rows without a part replace the whole file. The part "/" matches each entry with a folder in its
// path, and as no word follows, those entries are dropped from the bundle.
INSTANTIATE_TEST_SUITE_P(
    Bundles, UselessRelease,
    testing::Values(Useless{"junk_common", kCommon}, Useless{"junk_lobby", kLobby},
                    Useless{"junk_manifest", "Android"}, Useless{"empty_login", kLogin, "/"},
                    Useless{"empty_common", kCommon, "/"},
                    Useless{"common_without_style", kCommon, ".theme", "<"},
                    Useless{"tables_without_heroes", kTables, "cfg_hero_json", "{"},
                    Useless{"login_without_start", kLogin, "loginlayer", "<Button name=\"BtnStart\""},
                    Useless{"login_of_another_program", kLogin, "loginlayer", "UserNameField"},
                    Useless{"lobby_without_start", kLobby, "ui_lobby_main_prefab",
                            "<Button name=\"StartBtn\""}),
    [](const auto& row) { return row.param.name; });

}  // namespace
}  // namespace Game
