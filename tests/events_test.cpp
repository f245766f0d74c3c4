#include <gtest/gtest.h>

#include <cctype>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <string_view>
#include <utility>

namespace {

std::string Read(const std::filesystem::path& path) {
  std::ifstream file(path);
  std::string text;
  for (std::string line; std::getline(file, line);) text += line.substr(0, line.find("//")) + '\n';
  return text;
}

std::set<std::string> Words(std::string_view text) {
  std::set<std::string> words;
  std::string word;
  for (const char letter : text) {
    if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_')
      word += letter;
    else if (!word.empty())
      words.insert(std::exchange(word, {}));
  }
  return words;
}

/// The names in every call of `function`, up to its semicolon or, of macros, to the end of the class.
std::set<std::string> NamesIn(std::string_view text, const std::string& function) {
  std::set<std::string> names;
  for (size_t at = text.find(function + "("); at != text.npos; at = text.find(function + "(", at + 1)) {
    const size_t begin = at + function.size();
    names.merge(Words(text.substr(begin, text.find(';', begin) - begin + 1)));
  }
  return names;
}

/// Calls `met` for all that fits `pattern`. `hint` stands in it: to look for that first saves most of the
/// time.
template <class F>
void Each(const std::string& text, const char* hint, const std::regex& pattern, F met) {
  if (text.find(hint) == text.npos) return;
  for (std::sregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found) met(*found);
}

/// The events of the client, by the text that travels: a name may stand for several.
struct Bus {
  Bus() {
    const std::regex event(R"re(Event<[^;{}=]*>\s+(\w+)\{\s*"([^"]+)"\s*\})re");
    const std::regex global(
        R"re(inline constexpr (?:engine::)?Event<([^;{}=]*)>\s+(\w+)\{\s*"([^"]+)"\s*\})re");
    const std::regex alias(R"(constexpr auto (\w+) =\s*(?:\w+::)*(\w+);)");
    const std::regex sending(R"(DispatchMessage\([^;]*;)");
    std::map<std::string, std::set<std::string>> texts;
    std::map<std::string, std::string> aliases;
    std::set<std::string> sends, listens, mentions;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
      if (!entry.is_regular_file()) continue;
      std::string text = Read(entry.path());
      Each(text, "Event<", event, [&](const std::smatch& found) { texts[found[1]].insert(found[2]); });
      Each(text, "constexpr auto", alias, [&](const std::smatch& found) { aliases[found[1]] = found[2]; });
      Each(text, "Event<", global, [&](const std::smatch& found) {
        meanings[found[2]].insert(found[3].str() + " with <" + found[1].str() + ">");
      });
      sends.merge(NamesIn(text, "DispatchMessage"));
      for (const char* listening : {"EVENTS", "AddMsgListener"}) listens.merge(NamesIn(text, listening));
      for (const auto& [hint, other] :
           {std::pair("Event<", &event), {"constexpr auto", &alias}, {"Dispatch", &sending}})
        if (text.find(hint) != text.npos) text = std::regex_replace(text, *other, "");
      mentions.merge(Words(text));
    }
    for (const auto& [name, other] : aliases)
      if (const auto found = texts.find(other); found != texts.end())
        texts[name].insert(found->second.begin(), found->second.end());
    const auto of = [&](const std::set<std::string>& names) {
      std::set<std::string> all;
      for (const std::string& name : names)
        if (const auto found = texts.find(name); found != texts.end())
          all.insert(found->second.begin(), found->second.end());
      return all;
    };
    sent = of(sends), heard = of(listens), needed = of(mentions);
  }

  std::set<std::string> sent, heard;
  std::set<std::string> needed;                           // also those that badges and others are given
  std::map<std::string, std::set<std::string>> meanings;  // of names that all sources share
};

class Events : public testing::Test {
 protected:
  static const Bus& bus() {
    static const Bus read;
    return read;
  }
};

// What is heard and never sent is a screen that never learns something: its sender was renamed, or never
// written.
TEST_F(Events, ThatAreHeardAreSent) {
  ASSERT_GT(bus().heard.size(), 100u);
  const std::string flights = Read("assets/HotRes/Cfg/Cfg_ResourceAnimation_Json.json");  // each names one
  for (const std::string& text : bus().heard)
    EXPECT_TRUE(
        bus().sent.contains(text) || flights.find('"' + text + '"') != flights.npos ||
        text == "PlayerController.RefreshPlayerStar")  // for a flight of stars, which there is none of yet
        << text << " is heard, and nobody sends it";
}

// What is sent and never heard is a badge or a number that stands still.
TEST_F(Events, ThatAreSentAreHeard) {
  ASSERT_GT(bus().sent.size(), 100u);
  const std::map<std::string_view, std::string_view> for_later = {
      {"AchieveTaskController.OnRefreshAchievePoint", "no screen shows the sum of all bouquets"},
      {"CardController.OnRefreshHeroRank", "rankings are read page by page, with another message"},
      {"FriendController.LaunchFightingEvent", "the circle asks when its button is pressed"},
      {"MainUIController.RefreshNormalLobbyDataEvent",
       "after a flight the counters hear of the player's things"},
      {"NewArenaController.ChangeLobbyMainLayerBg", "no season paints the lobby yet"},
      {"Rsp1442", "there is no screen for past seasons"},
      {"Rsp1603", "the questionnaire lies open in the browser"},
      {"Rsp2301", "whoever has asked gets the answer"},
      {"SDK_Event_ShareFinish", "a toast has said it"},
      {"SettingsController.ResetResolutionEvent", "sizes on the screen do not depend on its sharpness"},
  };
  for (const std::string& text : bus().sent)
    EXPECT_NE(bus().needed.contains(text), for_later.contains(text))
        << text << (for_later.contains(text) ? " is heard by now" : " is sent, and nobody hears it");
}

// The linker keeps one of two globals with the same name: both kinds of screens would share its event.
TEST_F(Events, OfOneNameAreOne) {
  ASSERT_GT(bus().meanings.size(), 100u);
  for (const auto& [name, meanings] : bus().meanings)
    EXPECT_EQ(meanings.size(), 1u) << name << " stands for " << testing::PrintToString(meanings);
}

}  // namespace
