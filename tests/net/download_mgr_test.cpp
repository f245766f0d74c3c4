/*
 * Runs the bundle downloader against a local HTTP server and checks the files on the device, the
 * requests the server saw and the statuses told. A test puts bodies on the server and in the
 * pending list, may spoil a reply, and then steps the world until a final status comes. A second
 * run in the same test stands for a restart of the game: it has a new DownloadMgr, while the files
 * on the device and the pending list stay. The pending list, login addresses and settings are
 * shared state, so what one run leaves there decides what the next one asks for.
 */
#include "net/download_mgr.h"

#include <chrono>
#include <fstream>
#include <map>

#include "engine/core/object.h"
#include "engine/services/settings.h"
#include "foundation/file_tools.h"
#include "net/login_model.h"
#include "sandbox/servers/http_server.h"
#include "tests/foundation/content.h"
#include "tests/patience.h"

namespace Game {
namespace {

using Status = DownloadModel::Status;
namespace fs = std::filesystem;

/// A resource server with a few bundles, a device that wants them, and what the downloader tells.
class BundleDownload : public testing::Test {
 protected:
  // The pending list lives in a singleton that outlasts a test, so it is emptied here. The address
  // is put together after the server is built, as its port is known only then.
  BundleDownload()
      : server(loop, 0, [this](const sandbox::HttpRequest& request) {
          const auto found = files.find(request.path);
          return found == files.end() ? sandbox::HttpReply{.status = 404}
                                      : sandbox::HttpReply{.body = found->second};
        }) {
    LoginModel& login = Singleton<LoginModel>::Ref();
    login.resUrl = "http://127.0.0.1:" + std::to_string(server.Port());
    login.resVersion = "7";
    Pending().clear();
    Write("updateFiles.tmp", "the new list");
  }
  // Stops the loop before the members go, because the server's handler reads `files`.
  ~BundleDownload() override { loop.Stop(); }

  static FileInfos& Pending() { return Singleton<DownloadModel>::Ref().FileInfos; }
  static std::string Text(const std::string& name) {
    // Stays "none" when nothing could be read, which is how the tests tell a missing file from an
    // empty one.
    std::string text = "none";
    FileTools::ReadWhole(DownloadModel::BundlePath(name), text);
    return text;
  }
  static void Write(const std::string& name, const std::string& text) {
    const fs::path path = DownloadModel::BundlePath(name);
    fs::create_directories(path.parent_path());
    std::ofstream(path) << text;
  }
  /// On the server, and wanted.
  void Offer(const std::string& name, size_t size) {
    std::string body;
    // The pattern repeats after 23 bytes, so a piece joined at a wrong offset shows, unless it is
    // off by a multiple of 23. Byte 400 is 'j', as 400 % 23 is 9.
    for (size_t i = 0; i < size; ++i) body += static_cast<char>('a' + i % 23);
    // Runs on the loop, where the handler looks into the map.
    loop.Do([&] { files["/Assetbundles/Android/" + name] = body; });
    Pending().push_back({name, "h1", FileTools::GetMD5ByString(body), static_cast<int64_t>(size)});
  }
  /// One run, as after a start of the game. Time flies once the server has been asked for `silent`.
  std::string Download(const char* silent = "nothing") {
    // Gathers statuses as number, text and a blank, so "8 " is a single status 8 without text.
    // Start and end of a request are left out, but each end adds the length reached to `progress`.
    std::string told;
    bool ended = false;
    DownloadMgr downloads;
    downloads.StartDownload(&host, [&](Status status, const std::string& text) {
      if (status == Status::DownloadEnd) progress += std::to_string(downloads.GetCurrentLength()) + " ";
      if (status == Status::DownloadStart || status == Status::DownloadEnd) return;
      told += std::to_string(static_cast<int>(status)) + text + " ";
      // NotUpgrade keeps the run going, since another status follows it.
      ended = status != Status::NotUpgrade;
    });
    // The limit is in real time, so a downloader that never ends fails the test instead of hanging
    // it.
    const auto limit = std::chrono::steady_clock::now() + kPatience;
    while (!ended && std::chrono::steady_clock::now() < limit)
      world.Step(server.RequestCount(silent) ? 30 : 0.0001f);
    EXPECT_TRUE(downloads.IsStop);
    return told;
  }
  // Empty when the request asked for the whole file.
  std::string Range(const std::string& name) const { return server.Latest(name).headers["range"]; }

  TestContent device;
  engine::World world;
  engine::Component& host = engine::Object::Create("host").Add<engine::Component>();
  // The server's handler reads this map and the server runs on the loop, so both are declared
  // before it and outlive it.
  std::map<std::string, std::string> files;
  sandbox::Loop loop;
  sandbox::HttpServer server;
  std::string progress;  // at the end of each request
};

TEST_F(BundleDownload, BringsAllAndMakesThemTheInstalledVersion) {
  Offer("a.bundle", 300);
  Offer("deep/er/b.bundle", 700);
  EXPECT_EQ(Download(), "8 ");
  // The length adds up over the run: 300 after the first bundle, 300 + 700 after the second.
  EXPECT_EQ(progress, "300 1000 ");
  EXPECT_EQ(Text("deep/er/b.bundle"), files["/Assetbundles/Android/deep/er/b.bundle"]);
  EXPECT_EQ(Text("updateFiles"), "the new list");
  // Both reads give "none": the temporary list and the record of the download are gone.
  EXPECT_EQ(Text("updateFiles.tmp") + Text("LastDownloadFileInfo"), "nonenone");
  EXPECT_EQ(engine::Settings::GetText("ResVersion"), "7");

  Write("updateFiles.tmp", "a newer one");
  EXPECT_EQ(Download(), "7 8 ");  // nothing is pending now
  EXPECT_EQ(Text("updateFiles"), "a newer one");
}

TEST_F(BundleDownload, GoesOnAfterACutAtAnyPlace) {
  for (const size_t cut : {0, 1, 400, 999}) {
    SCOPED_TRACE(cut);
    // The rounds share one device and one list, so what is left of the round before is dropped.
    Pending().clear();
    Offer("a.bundle", 300);
    Offer("b.bundle", 1000);
    server.Spoil("b.bundle", {.status = 0, .cut_after = cut});
    EXPECT_TRUE(Download().starts_with("-1"));
    // With a cut at 0 an empty file must be there, as a missing one would read as "none" with four
    // characters.
    EXPECT_EQ(Text("b.bundle.tmp").size(), cut);
    // The finished a.bundle has left the list, and the one that was cut stays.
    EXPECT_EQ(Pending().size(), 1u);

    progress.clear();
    EXPECT_EQ(Download(), "8 ");
    // The part from the first run counts too, so the end is 1000 wherever the cut was.
    EXPECT_EQ(progress, "1000 ");
    EXPECT_EQ(Range("b.bundle"), cut ? "bytes=" + std::to_string(cut) + "-" : "");
    EXPECT_EQ(Text("b.bundle"), files["/Assetbundles/Android/b.bundle"]);
  }
}

TEST_F(BundleDownload, ChangesAllBundlesOrNone) {
  Offer("a.bundle", 300);
  Offer("b.bundle", 1000);
  Write("a.bundle", "the old one");
  server.Spoil("b.bundle", {.status = 404});
  EXPECT_TRUE(Download().starts_with("-1"));
  // a.bundle had arrived in full, but the old one stays in place until b.bundle is there as well.
  EXPECT_EQ(Text("a.bundle"), "the old one");
  EXPECT_EQ(Download(), "8 ");
  EXPECT_EQ(Text("a.bundle"), files["/Assetbundles/Android/a.bundle"]);
  // The second run used the a.bundle of the first and did not ask for it again.
  EXPECT_EQ(server.RequestCount("a.bundle"), 1);
}

TEST_F(BundleDownload, KeepsNothingOfAnotherVersion) {
  Offer("a.bundle", 1000);
  Write("a.bundle.tmp", "of an older version");
  // The record says h0 while Offer asks for h1, so the partial file belongs to another bundle and
  // must not be continued.
  Write("LastDownloadFileInfo", "a.bundle|h0|1000|c|0,");
  EXPECT_EQ(Download(), "8 ");
  EXPECT_EQ(Range("a.bundle"), "");
}

struct DownloadFault {
  const char* name;
  sandbox::HttpReply reply;
  const char* told;
};
class FaultyServer : public BundleDownload, public testing::WithParamInterface<DownloadFault> {};

TEST_P(FaultyServer, LeavesNothingWrongBehind) {
  Offer("a.bundle", 100);
  Offer("b.bundle", 1000);
  // This record agrees with what Offer wants, so the 400 bytes written next are continued with a
  // range from 400.
  Write("LastDownloadFileInfo", "b.bundle|h1|1000|c|0,");
  Write("b.bundle.tmp", files["/Assetbundles/Android/b.bundle"].substr(0, 400));
  server.Spoil("b.bundle", GetParam().reply);
  // For the silent server, time runs fast once b.bundle has been asked for, so the timeout comes
  // without real waiting.
  EXPECT_EQ(Download(GetParam().reply.silent ? "b.bundle" : "nothing"), GetParam().told);
  EXPECT_EQ(Range("b.bundle"), "bytes=400-");
  // After a failure nothing is installed and no version is stored, and the next run must succeed
  // without fetching a.bundle again. With "no_ranges" the whole body comes in spite of the range,
  // and the result must be 1000 bytes, not 400 + 1000.
  if (std::string_view(GetParam().told) != "8 ") {
    EXPECT_EQ(Text("b.bundle"), "none");
    EXPECT_EQ(engine::Settings::GetText("ResVersion"), "");
    EXPECT_EQ(Download(), "8 ");
    EXPECT_EQ(server.RequestCount("a.bundle"), 1);
  }
  EXPECT_EQ(Text("b.bundle"), files["/Assetbundles/Android/b.bundle"]);
}
INSTANTIATE_TEST_SUITE_P(
    Net, FaultyServer,
    testing::Values(DownloadFault{"missing", {.status = 404, .body = "<html>"}, "-1responseCode:404 "},
                    DownloadFault{"wrong_bytes", {.body = std::string(1000, 'x')}, "10b.bundle "},
                    DownloadFault{"too_much", {.body = std::string(100000, 'x')}, "10b.bundle "},
                    DownloadFault{"no_ranges", {.status = 0, .whole = true}, "8 "},
                    DownloadFault{"silent", {.silent = true}, "-1Timeout was reached "}),
    [](const auto& row) { return row.param.name; });

TEST_F(BundleDownload, TellsWhenTheDiskRefuses) {
  Offer("a.bundle", 100);
  // Makes a.bundle.tmp a directory, so it cannot be opened as a file for writing.
  fs::create_directories(DownloadModel::BundlePath("a.bundle.tmp/x"));
  EXPECT_EQ(Download(), "11Is a directory ");
  fs::remove_all(DownloadModel::BundlePath("a.bundle.tmp"));
  EXPECT_EQ(Download(), "8 ");
}

TEST_F(BundleDownload, EndsWithItsScreen) {
  Offer("a.bundle", 100);
  server.Spoil("a.bundle", {.silent = true});
  int told = 0;
  auto downloads = std::make_unique<DownloadMgr>();
  downloads->StartDownload(&host, [&](Status, const std::string&) { ++told; });
  world.Step(0.1f);
  downloads = nullptr;
  // A thousand seconds of game time pass, far beyond the timeout, and the destroyed downloader
  // must not call back.
  for (int i = 0; i < 10; ++i) world.Step(100);
  EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace Game
