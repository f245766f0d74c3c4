/*
 * Checks that settings survive reopening, a killed writer and a damaged file, and that the device
 * keeps its id and refuses addresses that are not for the web. Settings and Device hold static
 * state, so each test must leave them as it found them. Opening the same file again stands for a
 * restart of the program.
 */
#include "engine/services/settings.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/core/log.h"
#include "engine/services/device.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

class SettingsTest : public testing::Test {
 protected:
  SettingsTest() {
    fs::remove_all(folder);
    fs::create_directories(folder);
    Settings::Open(file);
  }
  ~SettingsTest() override {
    // Settings are turned away from the file before its folder is removed.
    Settings::Open({});
    fs::remove_all(folder);
  }
  // Must stay before `file`, which is built from it.
  fs::path folder = Device::PersistentFolder() / "settings_test";
  fs::path file = folder / "settings.json";
};

TEST_F(SettingsTest, KeepsWhatWasSaved) {
  Settings::SetText("ServerName", "内网");
  Settings::SetInt("ServerID", -3);
  Settings::SetFloat("MusicSwitch", 0.5f);
  Settings::SetInt("gone", 1);
  Settings::Delete("gone");
  EXPECT_TRUE(Settings::Save());
  Settings::SetInt("ServerID", 9);  // never saved
  // Reading from disk again throws away the unsaved 9.
  Settings::Open(file);
  EXPECT_EQ(Settings::GetText("ServerName"), "内网");
  EXPECT_EQ(Settings::GetInt("ServerID"), -3);
  EXPECT_EQ(Settings::GetFloat("MusicSwitch", 1), 0.5f);
  EXPECT_FALSE(Settings::Has("gone"));
  // Another kind than the one that was put in reads as the fallback, whole numbers as float excepted.
  EXPECT_EQ(Settings::GetInt("ServerName", 7), 7);
  EXPECT_EQ(Settings::GetText("ServerID", "none"), "none");
  EXPECT_EQ(Settings::GetFloat("ServerID"), -3);
}

TEST_F(SettingsTest, ACrashWhileSavingLosesNothing) {
  Settings::SetText("key", "old");
  ASSERT_TRUE(Settings::Save());
  // A process that saves without end and is killed at any moment: what it leaves can always be read.
  for (int round = 0; round < 20; ++round) {
    const pid_t saver = fork();
    if (saver == 0) {
      // The child never leaves this loop, so it cannot run on into the rest of the tests.
      for (int i = 0;; ++i) {
        Settings::SetText("key", std::string(20000, static_cast<char>('a' + i % 26)));
        Settings::Save();
      }
    }
    // From 500 to 6200 microseconds over the rounds, so that the kill meets different moments of a
    // save.
    usleep(static_cast<useconds_t>(500 + round * 300));
    kill(saver, SIGKILL);
    // Only after this is it certain that the child writes no more.
    waitpid(saver, nullptr, 0);
    Settings::Open(file);
    const std::string value = Settings::GetText("key");
    // Each save repeats a single letter, so a mixture of two saves or a shortened one would show.
    ASSERT_TRUE(value == "old" || value == std::string(20000, value[0]));
  }
}

TEST_F(SettingsTest, AnUnreadableFileIsPutAsideAndAFullDiskIsReported) {
  // The temporary stream closes at the end of the statement, so the broken text is on disk before
  // Open reads it.
  std::ofstream(file) << "{\"key\": ";
  LogRecorder log;
  Settings::Open(file);
  EXPECT_TRUE(log.Has("cannot be read"));
  EXPECT_TRUE(fs::exists(folder / "settings.json.unreadable"));
  fs::remove_all(folder);
  EXPECT_FALSE(Settings::Save());
  EXPECT_TRUE(log.Has("cannot be saved"));
}

TEST_F(SettingsTest, TheDeviceKeepsItsId) {
  const fs::path before = Device::PersistentFolder();
  // The id belongs to the folder: another folder gives another id, and going back brings the first
  // one back.
  Device::SetPersistentFolder(folder / "one");
  const std::string id = Device::UniqueId();
  EXPECT_EQ(id.size(), 32u);
  Device::SetPersistentFolder(folder / "two");
  EXPECT_NE(Device::UniqueId(), id);
  Device::SetPersistentFolder(folder / "one");
  EXPECT_EQ(Device::UniqueId(), id);
  Device::SetPersistentFolder(before);
}

TEST(Device, OpensOnlyWebAddresses) {
  LogRecorder log;
  for (const char* bad :
       {"file:///etc/passwd", "javascript:alert(1)", "/bin/sh", "", "-h", "https://a b", "http://a\nb"})
    EXPECT_FALSE(Device::OpenAddress(bad)) << bad;
  // One warning for each of the seven addresses.
  EXPECT_EQ(log.Count(LogLevel::Warning), 7);
}

}  // namespace
}  // namespace engine
