/*
 * Drives the game's screen recorder against a pretended device, then the real film recorder
 * against ffmpeg. In the Recording tests a call to the manager leads to requests that DeviceCalls
 * writes down, Report plays the device's answer, and Step lets the game react. A film goes through
 * prepareRecorder, startRecording, "start_record", stopRecording and "stop_record", and is then
 * moved from Record.mp4 to the Videos folder. Asked empties the list of requests, so the order of
 * the checks is part of each test.
 */
#include <fstream>

#include "battle/core/pvp_scene_model.h"
#include "config/load_config_mgr.h"
#include "engine/core/template.h"
#include "engine/services/film_recorder.h"
#include "engine/sound/sound.h"
#include "engine/ui/text.h"
#include "foundation/date_time.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/start_up.h"
#include "model/player/player_model.h"
#include "publisher/android_record.h"
#include "publisher/game_recorder_manager.h"
#include "publisher/image_drag.h"
#include "tests/patience.h"
#include "tests/publisher/device_calls.h"
#include "tests/ui/stage.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

struct WithTables : GameStage {
  WithTables() { Singleton<LoadConfigMgr>::Ref().LoadAll(); }
};
class Recording : public WithTables {
 protected:
  // The members below are set up before this body runs: old_home still reads the real HOME, and
  // the pretended device is in place before the manager is fetched. HOME then points to a
  // temporary folder, so that films do not land among the user's own.
  Recording() {
    engine::Object& queue = engine::Object::Create("Queue");
    queue.Persist();
    // Stays through changes of scene, which some of the tests make.
    queue.Add<DoOnMainThread>();
    Singleton<PlayerModel>::Ref().AccountInfo.userId = 7;
    device->answers["com.vorlen.wendmark.AndroidUtil.GetAndroidVersion"] = 30;
    device->answers["hasPermission"] = true;
    setenv("XDG_CONFIG_HOME", home.c_str(), 1);
    setenv("HOME", home.c_str(), 1);
    std::filesystem::remove_all(home);
  }
  ~Recording() override {
    unsetenv("XDG_CONFIG_HOME");
    setenv("HOME", old_home.c_str(), 1);
  }
  // Speaks to the object and method that the game names in setCallback, as the device would, and
  // steps once so that the message takes effect.
  void Report(const char* text) {
    Activity::Tell(AndroidRecord::ObjectName, "VideoRecorderCallback", text);
    Step();
  }
  // Takes all requests since the last look, including those not asked for. A second question about
  // the same moment finds nothing, so requests that belong together are looked for in one text.
  bool Asked(std::string_view what) { return device->Take().find(what) != std::string::npos; }

  const std::string old_home = getenv("HOME") ? getenv("HOME") : "";
  const std::filesystem::path home = std::filesystem::path(testing::TempDir()) / "film_home";
  std::shared_ptr<DeviceCalls> device = DeviceCalls::Use();
  GameRecorderManager& manager = GameRecorderManager::Instance();
};

TEST(RecordedFilms, KeepTheShapeOfTheScreen) {
  // Height is brought down to 480 and width follows: 2340 * 480 / 1080 = 1040. Smaller screens are
  // not enlarged.
  for (const auto& [screen, film] : std::map<std::pair<int, int>, std::pair<int, int>>{
           {{2340, 1080}, {1040, 480}}, {{800, 480}, {800, 480}}, {{400, 300}, {400, 300}}}) {
    const AndroidRecord::Size size = AndroidRecord::VideoSize(screen.first, screen.second);
    EXPECT_EQ(std::pair(size.width, size.height), film);
  }
  // 545 seconds are 9 minutes and 5 seconds. Minutes run on past 99 and do not turn into hours.
  EXPECT_EQ(ImageDrag::SwitchTimeFormat(545), "09:05");
  EXPECT_EQ(ImageDrag::SwitchTimeFormat(6000), "100:00");
  EXPECT_EQ(AndroidRecord::GetPermissionStrr(AndroidPermission::RECORD_AUDIO),
            "android.permission.RECORD_AUDIO");
}

TEST_F(Recording, TheButtonStartsStopsAndSaves) {
  manager.SavePlayerRecorderData(1);
  manager.JudgeShowRecorder();
  Step(2);
  EXPECT_EQ(Asked("setupVideo|1040|480|2560000|30\nsetCallback|AndroidRecord|VideoRecorderCallback\n"), true);
  const auto* button = world.FindComponent<ImageDrag>();
  ASSERT_TRUE(button);
  // The time is hidden until the device reports the start, so a search among active objects alone
  // would miss it.
  const engine::Text* time = button->Object().GetBelow<engine::Text>(/*with_inactive=*/true);
  ASSERT_TRUE(time);
  EXPECT_FALSE(time->Object().Active());

  manager.PlayRecorder();
  EXPECT_TRUE(Asked("setFileName|Record\nprepareRecorder"));
  Step(8);
  EXPECT_TRUE(Asked("startRecording"));
  Report("start_record");
  EXPECT_TRUE(time->Object().Active());
  Step(62);
  Step(62);
  EXPECT_EQ(time->text, "00:02");

  // The clock is fixed because the name of the film is made from it, without leading zeros:
  // 9:07:02 becomes 9_7_2.
  SetDeviceClock([] { return DateTime::Local(2021, 3, 5, 9, 7, 2).UnixMs; });
  manager.PlayRecorder();
  EXPECT_TRUE(Asked("stopRecording"));
  Report("stop_record");
  manager.PlayRecorder();  // has to wait: the film is not saved yet
  Step(70);
  EXPECT_FALSE(Asked("prepareRecorder"));
  // Stands for the device finishing its file. The manager waits for it before it saves the film,
  // and only then starts the recording that was asked for meanwhile.
  std::ofstream(engine::Device::PersistentFolder() / "Record.mp4") << "film";
  EXPECT_TRUE(Until([&] { return std::filesystem::exists(home / "Videos/Video_2021_3_5_9_7_2.mp4"); }));
  // The wait before this one took no requests, so a toast made during it is still found here.
  EXPECT_TRUE(Until([&] { return Asked("makeToast|Save Video Success!"); }));
  EXPECT_FALSE(std::filesystem::exists(engine::Device::PersistentFolder() / "Record.mp4"));
  EXPECT_TRUE(Until([&] { return Asked("prepareRecorder"); }, 0.05f));
}

TEST_F(Recording, EveryOwnBattleIsFilmedWhenThePlayerWantsIt) {
  manager.SavePlayerRecorderData(3);
  // Forgets older requests first, so that the answer belongs to this one call of
  // JudgeShowRecorder.
  const auto films = [&](bool watches) {
    Battle().IsWatch = watches;
    device->Take();
    manager.JudgeShowRecorder();
    return Asked("prepareRecorder");
  };
  EXPECT_FALSE(films(false));  // no battle
  // The scenes stay empty; only their names matter here.
  world.BuildScene = [](const std::string&) {};
  GameSceneManager::ReplaceScene(SceneType::PVPScene);
  ASSERT_TRUE(Until([&] { return world.SceneName() == SceneType::PVPScene.Name; }));
  EXPECT_FALSE(films(true));
  EXPECT_TRUE(films(false));
  Step(8);
  Report("start_record");
  GameSceneManager::ReplaceScene(SceneType::HomeScene);
  ASSERT_TRUE(Until([&] { return world.SceneName() == SceneType::HomeScene.Name; }));
  manager.JudgeShowRecorder();
  EXPECT_TRUE(Asked("stopRecording"));  // a battle that was left without its result
}

TEST_F(Recording, AnEndedRecordingIsNotSavedWhenItWasCancelled) {
  manager.StartRecorder();
  Step(8);
  Report("start_record");
  device->Take();
  manager.StartRecorder();  // runs already
  EXPECT_EQ(device->Take(), "");
  // Going into the background cancels the film: it is stopped, but no toast and no saving follow,
  // even after "stop_record".
  world.NotifyPause(true);
  EXPECT_TRUE(Asked("stopRecording"));
  Report("stop_record");
  Step(90);
  EXPECT_EQ(device->Take(), "");
  manager.StopRecorder();
  EXPECT_EQ(device->Take(), "");
}

TEST_F(Recording, AFilmIsKeptWhenTheGameIsLeftMeanwhile) {
  manager.StartRecorder();
  Step(8);
  Report("start_record");
  SetDeviceClock([] { return DateTime::Local(2021, 3, 5, 9, 7, 2).UnixMs; });
  // Written before the game quits, since no step follows in which the file could still be waited
  // for.
  std::ofstream(engine::Device::PersistentFolder() / "Record.mp4") << "film";
  device->Take();
  // All has to happen within this call: stop, ask for the permission, clean up and move the film,
  // without waiting for "stop_record".
  world.NotifyQuit();
  EXPECT_TRUE(
      Asked("stopRecording\nhasPermission|android.permission.WRITE_EXTERNAL_STORAGE\ncleanUpRecorder"));
  EXPECT_TRUE(std::filesystem::exists(home / "Videos/Video_2021_3_5_9_7_2.mp4"));
}

TEST_F(Recording, WhoseFilmIsLostHearsOfItOnceAndMayFilmAgain) {
  const std::string toast = "makeToast|" + LanguageMgr::LanguageUI("ui_common_film_lost") + "\n";
  struct Loss {
    const char* name;
    void (GameRecorderManager::*ends)();
    int toasts;
  };
  // Null means that nobody ends the film before the error. All three run with the same manager, so
  // each later round also shows that a loss leaves it ready to record. Whoever gave up the film is
  // not told of its loss.
  for (const auto& [name, ends, toasts] :
       {Loss{"while it runs", nullptr, 1}, Loss{"as it is written", &GameRecorderManager::StopRecorder, 1},
        Loss{"given up", &GameRecorderManager::CancelRecorder, 0}}) {
    SCOPED_TRACE(name);
    manager.StartRecorder();
    ASSERT_TRUE(Until([&] { return Asked("startRecording"); }, 0.05f));
    Report("start_record");
    if (ends) {
      (manager.*ends)();
      Report("stop_record");
    }
    Report("init_record_error");
    Step(90);
    int told = 0;
    const std::string asked = device->Take();
    // Goes on one character after each find, so that a toast shown twice counts as two.
    for (size_t at = 0; (at = asked.find(toast, at)) != asked.npos; ++at) ++told;
    EXPECT_EQ(told, toasts);
  }
}

TEST_F(Recording, NobodyIsFilmedWhoComesAfterThePlayer) {
  manager.StartRecorder();
  Step(8);
  Report("start_record");
  device->Take();
  StartUp::ClearModels();
  EXPECT_TRUE(Asked("stopRecording"));
  Report("stop_record");
  manager.StartRecorder();  // waits for the first film
  // Drops the recording that still waits, but not the first film, which is saved afterwards.
  StartUp::ClearModels();
  std::ofstream(engine::Device::PersistentFolder() / "Record.mp4") << "film";
  EXPECT_TRUE(Until([&] { return Asked("makeToast|Save Video Success!"); })) << "it is his";
  Step(20);
  EXPECT_FALSE(Asked("prepareRecorder"));
}

TEST_F(Recording, NeedsThePermission) {
  device->answers["hasPermission"] = false;
  manager.StartRecorder();
  EXPECT_TRUE(Asked("requestPermission|android.permission.RECORD_AUDIO"));
  AndroidRecord& recorder = *world.FindComponent<AndroidRecord>();
  // The refusal settles the question, so the late permission below must not start a recording.
  recorder.OnDeny();
  EXPECT_EQ(device->Take(), "makeToast|Need microphone to record voice\n");
  recorder.OnAllow();  // the question has been answered
  EXPECT_EQ(device->Take(), "");
}

/// What the system's own reader says of a film.
std::string Probe(const std::filesystem::path& film) {
  // Prints one line for each stream and the duration last, without the names of the sections. The
  // test below relies on that order.
  const std::string command =
      "ffprobe -v error -show_entries stream=codec_type,width,height:format=duration -of csv=p=0 '" +
      film.string() + "'";
  std::string text;
  FILE* out = popen(command.c_str(), "r");
  for (char piece[256]; out && fgets(piece, sizeof piece, out);) text += piece;
  if (out) pclose(out);
  return text;
}

TEST(FilmRecorder, WritesWhatIsDrawnAndHeard) {
  const auto window = engine::Window::Open({.face = engine::Window::Face::Offscreen});
  // Skipped, not failed, on machines that lack what it needs.
  if (!window || !engine::FilmRecorder::Available()) GTEST_SKIP() << "no ffmpeg, or nothing to draw with";
  engine::World world;
  window->Show(world);
  const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / "film.mp4";
  std::filesystem::remove(file);
  auto recorder = engine::FilmRecorder::Start({.file = file}, [] { ADD_FAILURE() << "lost"; });
  ASSERT_TRUE(recorder);
  const auto until = [&](auto there) {
    const auto limit = std::chrono::steady_clock::now() + kPatience;
    while (std::chrono::steady_clock::now() < limit && !there()) world.Step(1 / 60.f);
  };
  // Films run by the wall clock, so a busy machine leaves few pictures in a second.
  const auto enough = [&](int pictures, std::chrono::milliseconds length) {
    // The lambda outlives this call, so it keeps its own copy of the count. The count is lowered
    // first, on every call, and the time is looked at only when it has run out: 90 pictures mean
    // 90 steps, and more if the time is not over yet.
    return [&, pictures, end = std::chrono::steady_clock::now() + length]() mutable {
      return --pictures < 0 && std::chrono::steady_clock::now() >= end;
    };
  };
  until(enough(90, std::chrono::milliseconds(1500)));
  // -1 means no answer yet; Finish answers later, while the world steps, with 0 or 1.
  int complete = -1;
  recorder->Finish([&](bool done) { complete = done; });
  until([&] { return complete >= 0; });
  ASSERT_EQ(complete, 1);
  const std::string streams = Probe(file);
  EXPECT_NE(streams.find("video,1040,480"), std::string::npos) << streams;
  EXPECT_NE(streams.find("audio"), std::string::npos) << streams;
  // The text ends in a line break, so the search starts before it and finds the one that precedes
  // the last line, the duration.
  const double length = std::atof(streams.substr(streams.rfind('\n', streams.size() - 2) + 1).c_str());
  // Less than the 1.5 seconds filmed, to leave room for a slow start.
  EXPECT_GT(length, 1.2);

  std::filesystem::remove(file);
  std::filesystem::create_directory(file);  // its place is taken
  // A folder stands where the film should go, so Finish has to report failure and not success.
  recorder = engine::FilmRecorder::Start({.file = file}, [] {});
  until(enough(10, std::chrono::milliseconds(200)));
  complete = -1;
  recorder->Finish([&](bool done) { complete = done; });
  until([&] { return complete >= 0; });
  EXPECT_EQ(complete, 0);

  // One that is given up leaves nothing.
  std::filesystem::remove(file);
  recorder = engine::FilmRecorder::Start({.file = file}, [] {});
  until(enough(10, std::chrono::milliseconds(200)));
  // Destroying the recorder without Finish gives the film up, and neither the film nor its ".part"
  // file may remain.
  recorder = nullptr;
  EXPECT_FALSE(std::filesystem::exists(file));
  EXPECT_FALSE(std::filesystem::exists(file.string() + ".part"));
}

}  // namespace
}  // namespace Game
