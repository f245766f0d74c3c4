/*
 * Drives the resource update from the version check to the login scene, against a local HTTP
 * server and with a device folder made for the test. `Updates` serves what a test has put into
 * `files`, `CheckDownloadMgr::Start` tells whether an update is due, and the test then answers the
 * dialogs in the order in which they come up. Broken transfers are armed beforehand with
 * `server.Spoil`. Much of the state lives in singletons, settings and static fields that outlast a
 * test, so the fixture sets it up and puts part of it back. Further tests cover damaged and
 * missing bundles, a change of build and the expansion package.
 */
#include <zip.h>

#include <chrono>
#include <fstream>
#include <map>

#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/assets/bundle_file.h"
#include "engine/core/log.h"
#include "foundation/app_info.h"
#include "foundation/file_tools.h"
#include "foundation/zip_tools.h"
#include "net/check_download_mgr.h"
#include "net/login_model.h"
#include "net/update_heartbeat.h"
#include "sandbox/servers/http_server.h"
#include "tests/config/settings.h"
#include "tests/ui/stage.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

namespace fs = std::filesystem;
using engine::Settings::GetText;

constexpr const char* kCfg = "assets/hotres/cfg.bundle";

/// The game on a device of its own, and a resource server that offers what a test puts there.
class Updates : public GameStage {
 protected:
  // The process id in the folder's name keeps runs that go on at the same time apart.
  Updates()
      : folder(fs::path(testing::TempDir()) / ("wendmark_updates_" + std::to_string(getpid()))),
        server(loop, 0, [this](const sandbox::HttpRequest& request) {
          // A path that no test has put there gets a 404, which is how a missing list or bundle is
          // played.
          const auto found = files.find(request.path);
          return found == files.end() ? sandbox::HttpReply{.status = 404}
                                      : sandbox::HttpReply{.body = found->second};
        }) {
    fs::remove_all(folder);
    fs::create_directories(folder);
    // The resource paths and the tables are set up again after the folder has changed, so that
    // they do not stay with that of an earlier test.
    engine::Device::SetPersistentFolder(folder);
    Singleton<AssetBundleModel>::Ref().InitResourcePath();
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    login.resUrl = login.obbUrl = "http://127.0.0.1:" + std::to_string(server.Port());
    // The built-in tables name version "1", so an update is due unless a test arranges otherwise.
    login.resVersion = "2";
    host = LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
  }
  ~Updates() override {
    // Stopped first, so that no request is being handled while the folder and the members go away.
    loop.Stop();
    AppInfo::obb = "0";
    AppInfo::updateKey.clear();
    Singleton<DownloadModel>::Ref().UpgradeResFinish = false;
    fs::remove_all(folder);
    Singleton<CfgMgr>::Ref().Clear();
  }

  // The intent may be null while no layer is up, and that counts as not shown.
  static bool Shows(const LayerType& type) {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top && top->LayerType.SameName(type);
  }
  static std::string Message() { return LayerManager::GetCurLayerIntent()->Extras().Get(DialogExtra::kMsg); }
  /// Taps once the dialog has finished opening.
  void Answer(const char* button) {
    Step(30);
    Tap(button);
  }

  void Serve(const std::string& path, const std::string& body) { Put("/Assetbundles/Android/" + path, body); }
  void Put(const std::string& path, const std::string& body) {
    // The handler reads the map on the loop's thread, so it is written there too. `Do` returns
    // when the work is done, which lets the lambda take its arguments by reference.
    loop.Do([&] { files[path] = body; });
  }
  // One row of the list, in the order path, hash, size, md5: `Line("new.bundle", "new")` gives
  // `new.bundle|h2|3|` followed by the MD5 of "new".
  static std::string Line(const std::string& path, const std::string& body) {
    return path + "|h2|" + std::to_string(body.size()) + "|" + FileTools::GetMD5ByString(body) + "\n";
  }
  /// The game's own tables, but of another version.
  std::string TablesOfVersion(const std::string& version) const {
    const std::string entry = "assets/hotres/cfg/cfg_globalconfig_json.json";
    const fs::path copy = folder / "copy";
    // The work is done on a copy, so the bundle that belongs to the program stays as it is.
    fs::copy_file(AssetBundleModel::GetResBasePath(kCfg), copy);
    std::string text = engine::BundleFile::Open(copy)->Read(entry);
    const size_t at = text.find(R"("value":"1","id":"version")");
    EXPECT_NE(at, text.npos);
    // The 11 characters replaced are exactly `"value":"1"`; the id behind them stays, so version
    // "2" turns them into `"value":"2"`.
    text.replace(at, 11, R"("value":")" + version + '"');
    zip_t* archive = zip_open(copy.c_str(), 0, nullptr);
    const auto index = static_cast<zip_uint64_t>(zip_name_locate(archive, entry.c_str(), 0));
    // The source only points at `text`, and the 0 leaves its memory to the caller. The string must
    // therefore stay alive and unchanged until `zip_close` has written the archive.
    zip_file_replace(archive, index, zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    zip_set_file_compression(archive, index, ZIP_CM_STORE, 0);
    EXPECT_EQ(zip_close(archive), 0);
    std::string bundle;
    FileTools::ReadWhole(copy, bundle);
    // `copy_file` fails when its target exists, so a copy left behind would break the next call.
    fs::remove(copy);
    return bundle;
  }

  /// The bundles of the program, and one that it lacks.
  void OfferOneMore() {
    std::string list;
    EXPECT_TRUE(FileTools::ReadWhole(AssetBundleModel::ResRealPath + "/updateFiles", list));
    Serve("updateFiles", list + Line("new.bundle", "new"));
  }
  // Starts the check, waits for the question and joins the paths chosen for download, each
  // followed by a space, as in "new.bundle ".
  std::string Wanted() {
    EXPECT_TRUE(check.Start(host.Get()));
    EXPECT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
    std::string paths;
    for (const auto& file : Singleton<DownloadModel>::Ref().FileInfos) paths += file.path + " ";
    return paths;
  }

  fs::path folder;
  // Declared ahead of `server`, whose handler reads it, so that it is built earlier and destroyed
  // later.
  std::map<std::string, std::string> files;  // by path
  sandbox::Loop loop;
  sandbox::HttpServer server;
  LoginModel& login = Singleton<LoginModel>::Ref();
  engine::Ref<engine::Component> host;
  CheckDownloadMgr check;
};

TEST_F(Updates, AreAskedForDownloadedAndInForceAfterwards) {
  const std::string bundle = TablesOfVersion("2");
  Serve(kCfg, bundle);
  Serve("updateFiles", "path|hash|size|md5\n" + Line(kCfg, bundle));
  // A login page of a foreign network comes with a good status, so the list has to be judged by
  // its content. The request after the first alert gets the real one.
  server.Spoil("updateFiles", {.body = "<html>Sign in to this network first</html>"});
  // The transfer breaks off after 500,000 bytes. The retry must go on from there, which the range
  // `bytes=500000-` of the last request proves below.
  server.Spoil("cfg.bundle", {.status = 0, .cut_after = 500'000});
  EXPECT_EQ(LoadConfigMgr::GetGlobalText("version"), "1");

  // An alert is up already, so waiting for the layer type would succeed at once. The wait compares
  // messages for this reason.
  UITools::ShowAlert("another matter");
  EXPECT_TRUE(check.Start(host.Get()));
  ASSERT_TRUE(Until([] { return Message() != "another matter"; }));  // no list at all
  Answer("OkBtn");
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  EXPECT_NE(Message().find("MB"), std::string::npos) << Message();
  // The flag stands while the question is open, and agreeing to the download clears it.
  EXPECT_TRUE(Singleton<DownloadModel>::Ref().UpgradeResFinish);
  Answer("OkBtn");
  EXPECT_FALSE(Singleton<DownloadModel>::Ref().UpgradeResFinish);
  ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }));  // cut in the middle
  EXPECT_EQ(GameSceneManager::GetCurScene(), "Scene_Upgrade");
  // The heartbeat and 1000 further steps give the game every occasion to move on, yet the alert
  // must still be there.
  UpdateHeartbeat::Instance().RunHeartbeat();
  Step(1000, 0.01f);
  EXPECT_TRUE(Shows(LayerType::AlertDialogLayer));  // no login in the middle of an update
  Answer("OkBtn");
  ASSERT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));

  EXPECT_EQ(server.Latest("cfg.bundle").headers["range"], "bytes=500000-");
  // The new tables are in force without a restart, and the version is noted, so the last `Start`
  // finds nothing due.
  EXPECT_EQ(LoadConfigMgr::GetGlobalText("version"), "2");
  EXPECT_EQ(GetText("ResVersion"), "2");
  EXPECT_FALSE(check.Start(host.Get()));
}

TEST_F(Updates, ThatCannotComeInLeaveTheGameAsItWas) {
  const std::string bundle = TablesOfVersion("2");
  Serve(kCfg, bundle);
  // `gone.bundle` is listed but never served, so each request for it ends in a 404.
  Serve("updateFiles", "path|hash|size|md5\n" + Line(kCfg, bundle) + Line("gone.bundle", "x"));
  EXPECT_TRUE(check.Start(host.Get()));
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  Answer("OkBtn");
  // OK tries again after the first and the second failure; the third brings the question whether
  // to go on without the file.
  for (const LayerType& type : {LayerType::AlertDialogLayer, LayerType::AlertDialogLayer}) {
    ASSERT_TRUE(Until([&] { return Shows(type); }));
    Answer("OkBtn");  // once more
  }
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  Answer("OkBtn");  // without it
  ASSERT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
  EXPECT_FALSE(check.Start(host.Get()));
  // Even a fresh load still finds version "1": the tables that did arrive are not used while the
  // update is incomplete.
  Singleton<LoadConfigMgr>::Ref().LoadAll();
  EXPECT_EQ(LoadConfigMgr::GetGlobalText("version"), "1");
  EXPECT_EQ(server.RequestCount("cfg.bundle"), 1) << "what has come in waits for the next time";
}

TEST_F(Updates, ThatStopTwiceAtTheSameByteCanBeDoneWithout) {
  const std::string bundle = TablesOfVersion("2");
  Serve(kCfg, bundle);
  Serve("updateFiles", "path|hash|size|md5\n" + Line(kCfg, bundle));
  // The first try stops at byte 5000 and the spoiled ones after it bring nothing more, so the
  // download stays at the same place. One alert is then enough before the player may go on without
  // the file, where the missing bundle above takes two.
  server.Spoil("cfg.bundle", {.status = 0, .cut_after = 5000});
  server.Spoil("cfg.bundle", {.status = 0, .cut_after = 0}, 2);
  EXPECT_TRUE(check.Start(host.Get()));
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  Answer("OkBtn");
  ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }));
  Answer("OkBtn");  // once more
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  Answer("OkBtn");  // without it
  ASSERT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
  EXPECT_FALSE(check.Start(host.Get()));
}

TEST_F(Updates, AreNotNeededWhileNobodyCanTellWhatIsInThem) {
  UITools::ShowAlert("another matter");
  EXPECT_TRUE(check.Start(host.Get()));
  // Nothing is served, so the list fails again after each OK, and after two alerts a question
  // takes their place.
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer) && Message() != "another matter"; }));
    Answer("OkBtn");
  }
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  // Cancel asks for the list again and ends at the same question. OK goes on without an update,
  // and `Start` then finds none due.
  Answer("CancelBtn");  // once more
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  Answer("OkBtn");
  EXPECT_FALSE(check.Start(host.Get()));
}

TEST_F(Updates, AreAskedForOnceHoweverOftenThePlayerLogsIn) {
  Serve("updateFiles", "path|hash|size|md5\n");
  // Both calls use a manager of their own, so what prevents a second question cannot be kept in
  // the instance.
  EXPECT_TRUE(CheckDownloadMgr().Start(host.Get()));
  Step(1);
  EXPECT_TRUE(CheckDownloadMgr().Start(host.Get()));
  ASSERT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
  // Gives a second dialog 100 rounds to turn up behind the first; cancelling the one must leave
  // none.
  Until([steps = 100]() mutable { return --steps == 0; });
  Answer("CancelBtn");
  Step(30);
  EXPECT_FALSE(Shows(LayerType::ConfirmDialogLayer));
}

TEST_F(Updates, CanBeRefused) {
  Serve("updateFiles", "head\na.bundle|h|1|c\nb.bundle|h|1|c\n");
  fs::create_directories(DownloadModel::BundlePath());
  std::ofstream(DownloadModel::BundlePath("b.bundle")) << "b";
  // The record names both bundles as fetched, but only `b.bundle` is on disk. The record alone is
  // not believed, so `a.bundle` is the one file left to fetch.
  std::ofstream(DownloadModel::BundlePath("LastDownloadFileInfo")) << "a.bundle|h|1|c|1,b.bundle|h|1|c|1,";
  UITools::ShowConfirm("another matter", Action());
  EXPECT_TRUE(check.Start(host.Get()));
  ASSERT_TRUE(Until([] { return Message() != "another matter"; }));
  ASSERT_EQ(Singleton<DownloadModel>::Ref().FileInfos.size(), 1u);
  EXPECT_EQ(Singleton<DownloadModel>::Ref().FileInfos[0].path, "a.bundle");  // done, but gone since
  // Refusing empties the list of files and still leads to the login.
  Answer("CancelBtn");
  EXPECT_TRUE(Singleton<DownloadModel>::Ref().FileInfos.empty());
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
}

TEST_F(Updates, NeedTheOwnersSignatureWhereOneIsDemanded) {
  AppInfo::updateKey = "0Wd5IAe2CEKlZiW2t4ITjROeTeYavNO5WN79RXEcaac=";
  // The signature served below belongs to exactly these bytes, so a change to this list needs a
  // new signature.
  Serve("updateFiles", "path|hash|size|md5\n");
  EXPECT_TRUE(check.Start(host.Get()));
  ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }));
  EXPECT_NE(Message().find("wrong signature"), std::string::npos);
  Serve("updateFiles.sig",
        "yXxuIPyyPEKAbF7UeoWvhz4jNF52IWpsgJmLYbFUYa/5hhkt7eg9gJVcKEF+QGaKbw/zb9nd3PARRJ1yUIpxAA==");
  // OK fetches again, and now that the signature is there the update reaches its usual question.
  Answer("OkBtn");
  EXPECT_TRUE(Until([] { return Shows(LayerType::ConfirmDialogLayer); }));
}

// `installed` is the noted ResVersion, `offered` what the login names and `loaded` the version in
// the tables. `due` is the answer of `Start`; `wiped` says whether it removes old files and the
// noted version.
struct VersionCase {
  const char *name, *installed, *offered, *loaded;
  bool due, wiped;
};
class Versions : public Updates, public testing::WithParamInterface<VersionCase> {};
TEST_P(Versions, DecideWhetherToAsk) {
  const VersionCase& row = GetParam();
  // A leftover file that shows whether `Start` has cleaned up.
  std::ofstream(folder / "old.zip") << "x";
  engine::Settings::SetText("ResVersion", row.installed);
  login.resVersion = row.offered;
  SetGlobal("version", row.loaded);
  EXPECT_EQ(check.Start(host.Get()), row.due);
  EXPECT_EQ(!fs::exists(folder / "old.zip"), row.wiped);
  EXPECT_EQ(GetText("ResVersion"), row.wiped ? "" : row.installed);
}
// In `older_tables` the noted and the offered version agree on 6, but the tables say 5, so the
// note is not believed: all is wiped and fetched again. Tables without a version are no such
// contradiction. `first` is due although the tables match, because nothing has been noted yet.
INSTANTIATE_TEST_SUITE_P(Login, Versions,
                         testing::Values(VersionCase{"newer", "5", "6", "5", true, false},
                                         VersionCase{"same", "6", "6", "6", false, false},
                                         VersionCase{"older_tables", "6", "6", "5", true, true},
                                         VersionCase{"first", "", "6", "6", true, false},
                                         VersionCase{"nothing_offered", "5", "", "6", false, false},
                                         VersionCase{"tables_without_version", "6", "6", "", false, false}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST_F(Updates, TablesThatNameAnotherVersionAreFetchedOnce) {
  engine::Settings::SetText("ResVersion", "6");
  login.resVersion = "6";
  SetGlobal("version", "5");
  EXPECT_TRUE(check.Start(host.Get()));
  // The first `Start` has wiped the version, as in the row `older_tables`. With the same tables
  // back again the second must let the player in, or the update would repeat at every login.
  engine::Settings::SetText("ResVersion", "6");  // the update has brought the same ones again
  EXPECT_FALSE(check.Start(host.Get()));
}

TEST_F(Updates, TheFirstOneFetchesOnlyWhatTheProgramLacks) {
  OfferOneMore();
  // Nothing has been downloaded yet, so the offer is compared with the program's own list and only
  // the added line is left.
  EXPECT_EQ(Wanted(), "new.bundle ");
}

TEST_F(Updates, ALaterOneDoesSoToo) {
  OfferOneMore();
  fs::create_directories(fs::path(DownloadModel::BundlePath(kCfg)).parent_path());
  std::ofstream(DownloadModel::BundlePath(kCfg)) << "of an earlier update";
  // The downloaded list vouches for `new.bundle`, which is therefore not wanted. It has no line
  // for the tables that lie on disk, so these are fetched, although the program's own list matches
  // the offer.
  std::ofstream(DownloadModel::BundlePath("updateFiles")) << "head\n" << Line("new.bundle", "new");
  EXPECT_EQ(Wanted(), std::string(kCfg) + " ") << "although the last list has ended early";
}

TEST_F(Updates, ADamagedBundleMakesRoomForTheBuiltInOne) {
  const std::string loaded = "assets/hotres/sglpic/hero/hero_1002_avatar", bundle = loaded + ".bundle";
  fs::create_directories(fs::path(DownloadModel::BundlePath(bundle)).parent_path());
  // No readable bundle, and it lies where a download takes precedence over the built-in one.
  std::ofstream(DownloadModel::BundlePath(bundle)) << "cut short";
  std::ofstream(DownloadModel::BundlePath("updateFiles")) << "head\n"
                                                          << Line(bundle, "x") << Line("b.bundle", "y");
  engine::Settings::SetText("ResVersion", "2");
  AssetBundleManager::Instance().LoadAssetBundle(bundle);
  EXPECT_TRUE(AssetBundleManager::Instance().LoadAsset<engine::Sprite>(loaded + ".png"));
  EXPECT_TRUE(check.Start(host.Get()));  // the next login fetches it again
  std::string list;
  FileTools::ReadWhole(DownloadModel::BundlePath("updateFiles"), list);
  // Only the line of the damaged bundle has been struck out; the heading and `b.bundle` stay.
  EXPECT_EQ(list, "head\n" + Line("b.bundle", "y"));
}

TEST_F(Updates, ANewBuildWipesWhatTheOldOneHasDownloaded) {
  // Notes a build, lays out a setting, a bundle folder and a half-loaded package, runs the check
  // and returns in words what has survived.
  const auto start = [&](const char* build) {
    engine::Settings::SetText("AppVersionCode", build);
    engine::Settings::SetText("UserName", "Maren");
    fs::create_directories(DownloadModel::BundlePath("deep"));
    std::ofstream(folder / "main.zip.tmp") << "x";
    CheckDownloadMgr::CheckAndClearAppVersion();
    EXPECT_EQ(GetText("AppVersionCode"), AppInfo::SvnVersion);
    return GetText("UserName") + (fs::exists(DownloadModel::BundlePath()) ? " bundles" : "") +
           (fs::exists(folder / "main.zip.tmp") ? " package" : "");
  };
  // An empty build or the current one wipes nothing. Any other, here "30013", takes the settings,
  // the bundles and the package with it.
  EXPECT_EQ(start(""), "Maren bundles package");
  EXPECT_EQ(start(AppInfo::SvnVersion.c_str()), "Maren bundles package");
  EXPECT_EQ(start("30013"), "");
}

TEST_F(Updates, AMissingBundleIsFetchedForLater) {
  const std::string bundle = DownloadModel::BundlePath("extra.bundle");
  const auto asks = [](const char* name) { return CheckDownloadMgr::CheckNeedDownloadFile(name); };
  EXPECT_FALSE(asks("extra.bundle"));  // no list
  Serve("extra.bundle", "the bundle");
  fs::create_directories(DownloadModel::BundlePath());
  std::ofstream(DownloadModel::BundlePath("updateFiles")) << "head\n" << Line("extra.bundle", "the bundle");
  EXPECT_FALSE(asks("other.bundle"));

  engine::LogRecorder log;
  // Neither size nor MD5 fits the list, so the file must not be kept.
  server.Spoil("extra", {.body = "damaged"});
  // The capital letter does not matter: the name is still found in the list, and the next call
  // shares the same request.
  EXPECT_TRUE(asks("Extra.bundle"));
  EXPECT_TRUE(asks("extra.bundle"));  // on its way already
  EXPECT_TRUE(Until([&] { return log.Has("has arrived damaged"); }));
  EXPECT_EQ(server.RequestCount("extra"), 1);
  EXPECT_FALSE(fs::exists(bundle));
  EXPECT_FALSE(AssetBundleManager::Instance().LoadAsset<TextAsset>("extra.txt"));  // asks by itself
  EXPECT_TRUE(Until([&] { return fs::exists(bundle); }));

  const std::string loaded = "assets/hotres/sglpic/hero/hero_1002_avatar";
  AssetBundleManager::Instance().LoadAssetBundle(loaded + ".bundle");
  // The list now promises other content for a bundle that is already loaded. An asset missing from
  // it must not set off a download.
  std::ofstream(DownloadModel::BundlePath("updateFiles")) << "head\n" << Line(loaded + ".bundle", "again");
  EXPECT_FALSE(AssetBundleManager::Instance().LoadAsset<TextAsset>(loaded + ".txt"));
  EXPECT_FALSE(log.Has(loaded + ".bundle ===>"));  // it is here, only the asset is not
}

TEST_F(Updates, TheExpansionPackageComesBeforeTheFirstLogin) {
  EXPECT_FALSE(CheckDownloadMgr::CheckObb());
  AppInfo::obb = "1";
  fs::create_directories(folder / "pack/Assetbundles/Android");
  std::ofstream(folder / "pack/Assetbundles/Android/extra.bundle") << "the bundle";
  // A file beside the bundles, which must not be unpacked into the device's folder, where it could
  // replace the settings.
  std::ofstream(folder / "pack/settings.json") << "not for a package";
  const fs::path content[] = {folder / "pack/Assetbundles", folder / "pack/settings.json"};
  ASSERT_TRUE(ZipTools::Zip(content, folder / "pack/out"));
  const std::string name = "/main_com.vorlen.wendmark_2.1_30014_Android.zip";
  std::string package;
  FileTools::ReadWhole(folder / "pack/out", package);
  Put(name, package);
  // Two failures in a row: the question for the size gets no answer, and the download then brings
  // something that cannot be unpacked. OK fetches the real package.
  server.Spoil(name, {.status = 0});  // the question for its size
  server.Spoil(name, {.body = "no archive"});

  EXPECT_TRUE(CheckDownloadMgr::CheckObb());
  ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }));
  EXPECT_TRUE(Message().starts_with("unzip fail"));
  Answer("OkBtn");
  ASSERT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
  EXPECT_TRUE(fs::exists(DownloadModel::BundlePath("extra.bundle")));
  EXPECT_FALSE(fs::exists(folder / "settings.json"));
  // The package is deleted once it has been unpacked, and the check then finds nothing left to do.
  EXPECT_FALSE(fs::exists(folder / name.substr(1)));
  EXPECT_FALSE(CheckDownloadMgr::CheckObb());
}

}  // namespace
}  // namespace Game
