/*
 * Checks which language of texts and voices is used, what happens when a wish is not on offer, and
 * the wording of times and filled-in places. The fixture stands in for the tables: its lookups
 * read members of the test, so a test changes those members before it starts the manager. Choices
 * are made on the LanguageMgr singleton, and texts are then asked for through its static
 * functions.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/core/world.h"
#include "engine/services/settings.h"
#include "foundation/language_mgr.h"
#include "foundation/tables.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"

namespace {

using namespace Game;

class Language : public testing::Test {
 protected:
  Language() {
    engine::Settings::Open("");
    Tables::GlobalConfig = [this](std::string_view key) -> std::optional<std::string_view> {
      return key == "supportLang" ? languages : voices;
    };
    Tables::Language = [this](std::string_view key) -> std::optional<Tables::Text> {
      const auto found = texts.find(key);
      return found == texts.end() ? std::nullopt : std::optional(found->second);
    };
    Tables::LanguageVoice = [](std::string_view key) -> std::optional<std::string_view> {
      return key == "hello" ? "Vocal/{0}/Hello_{0}.ogg" : "";
    };
    // Drops the manager of an earlier test with its choices; the next Ref makes a new one.
    Singleton<LanguageMgr>::Del();
  }
  // The lookups are static and two of them hold `this`, so they must not outlive the fixture.
  ~Language() override {
    Tables::GlobalConfig = nullptr, Tables::Language = nullptr, Tables::LanguageVoice = nullptr;
  }

  /// Starts the manager on a device that has no language of ours.
  LanguageMgr& Start(std::string_view device = "") {
    LanguageMgr& manager = Singleton<LanguageMgr>::Ref();
    manager.Init();
    if (!device.empty()) manager.SetDefaultLanguage(device), manager.SetDefaultVocalLanguage(device);
    return manager;
  }

  engine::World world;
  std::string languages = "English,en|Japanese,ja|Traditional,zht|", voices = "Chinese,zh|Japanese,ja";
  // Texts stand in a fixed order, of which the tests read the second as ChineseTraditional, the
  // third as English and the fourth as Japanese. The transparent std::less<> lets find take a
  // string_view.
  std::map<std::string, Tables::Text, std::less<>> texts = {
      {"ok", {"好", "好的", "OK", "はい"}},
      {"111401", {"a", "b", "gone", ""}},
      {"common_time_format_a-few-days-ago", {"", "", "{0} days ago", ""}},
      {"common_time_format_just-now", {"", "", "just now", ""}}};
};

TEST_F(Language, ChangesOnTheFlyAndFallsBackToWhatIsOffered) {
  LanguageMgr& manager = Start("English");
  EXPECT_EQ(manager.SupportLangShot, (std::vector<std::string>{"en", "ja", "zht"}));
  struct Case {
    const char *chosen, *language, *text;
  };
  // Full names count in any case, as `japanese` shows, but the short `ja` does not. What is not
  // offered falls back to English, the default given to Start.
  for (const Case& row :
       {Case{"japanese", "Japanese", "はい"}, Case{"ChineseTraditional", "ChineseTraditional", "好的"},
        Case{"German", "English", "OK"}, Case{"ja", "English", "OK"}, Case{"Klingon", "English", "OK"}}) {
    manager.SetLanguage(row.chosen);
    EXPECT_EQ(manager.GetLanguage(), row.language);
    EXPECT_EQ(LanguageMgr::LanguageUI("ok"), row.text);
  }
  EXPECT_EQ(engine::Settings::GetText("Language"), "Klingon");  // a later build may offer it
  EXPECT_EQ(LanguageMgr::LanguageErrorCode(111401), "gone");
  EXPECT_EQ(LanguageMgr::LanguageUI("no such key"), "");
}

TEST_F(Language, VoicesFollowTheirOwnChoice) {
  LanguageMgr& manager = Start("ChineseTraditional");
  // No voices are offered in ChineseTraditional, so the Chinese ones speak. Both places in the
  // path take the folder's short name, CN, which differs from the `zh` of the configuration.
  EXPECT_EQ(LanguageMgr::LanguageVoice("hello"), "Vocal/CN/Hello_CN.ogg");
  manager.SetVocalLanguage("Japanese");
  EXPECT_EQ(LanguageMgr::LanguageVoice("hello"), "Vocal/JA/Hello_JA.ogg");
  EXPECT_EQ(LanguageMgr::GetLanguageByShort("zh"), "Chinese");
  EXPECT_EQ(LanguageMgr::GetLanguageShort("French"), "French");
}

TEST_F(Language, WithoutTablesThereAreNoTextsButADefault) {
  Tables::Language = nullptr;
  languages = voices = "";
  LanguageMgr& manager = Start();
  EXPECT_FALSE(LanguageMgr::IsLoaded());
  EXPECT_EQ(LanguageMgr::LanguageUI("ok"), "");
  EXPECT_EQ(manager.GetVocalLanguage(), "Chinese");
}

TEST_F(Language, TellsHowLongAgo) {
  Start("English").SetLanguage("English");
  TimeTools& clock = Singleton<TimeTools>::Ref();
  clock.UpdateServerTime(1'000'000'000);
  // The clock is set in milliseconds and TimeText takes seconds, so now is 1'000'000. 25 hours are
  // one whole day; 59 seconds, and times still to come, are `just now`.
  EXPECT_EQ(TimeTools::TimeText(1'000'000 - 25 * 3600), "1 days ago");
  EXPECT_EQ(TimeTools::TimeText(1'000'000 - 59), "just now");
  EXPECT_EQ(TimeTools::TimeText(1'000'000 + 500), "just now");
}

TEST(Format, FillsPlaces) {
  EXPECT_EQ(Format("{1}: {0} of {0}", 3, "HP"), "HP: 3 of 3");
  // Doubled braces become single ones, and places without an argument stay as they are, as does a
  // brace left open.
  EXPECT_EQ(Format("{{{0}}} {2} {x} {", 7), "{7} {2} {x} {");
}

}  // namespace
