#include <gtest/gtest.h>

#include <cctype>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <utility>

namespace {

std::string Read(const std::filesystem::path& path) {
  std::ifstream file(path);
  const std::string text{std::istreambuf_iterator<char>(file), {}};
  static const std::regex comment("//[^\n]*");
  return std::regex_replace(text, comment, "");
}

/// The names in every call of `function`, up to its semicolon or, of macros, to the end of the class.
std::set<std::string> NamesIn(const std::string& text, const std::string& function) {
  std::set<std::string> names;
  for (size_t at = text.find(function + "("); at != text.npos; at = text.find(function + "(", at + 1)) {
    std::string name;
    for (size_t i = at + function.size(); i < text.size() && text[i] != ';'; ++i) {
      if (std::isalnum(static_cast<unsigned char>(text[i])) || text[i] == '_') {
        name += text[i];
      } else if (!name.empty()) {
        names.insert(std::exchange(name, {}));
      }
    }
  }
  return names;
}

// What is heard and never sent is a screen that never learns something: its sender was renamed, or never written.
TEST(Events, WhatIsHeardIsSent) {
  const std::regex event(R"re(Event<[^;{}=]*>\s+(\w+)\{\s*"([^"]+)"\s*\})re");
  const std::regex alias(R"(constexpr auto (\w+) =\s*(?:\w+::)*(\w+);)");
  std::map<std::string, std::set<std::string>> texts;  // of the events of a name; several classes may have one
  std::map<std::string, std::string> aliases;
  std::set<std::string> sent, heard;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    if (!entry.is_regular_file()) continue;
    const std::string text = Read(entry.path());
    for (std::sregex_iterator found(text.begin(), text.end(), event), end; found != end; ++found)
      texts[(*found)[1]].insert((*found)[2]);
    for (std::sregex_iterator found(text.begin(), text.end(), alias), end; found != end; ++found)
      aliases[(*found)[1]] = (*found)[2];
    sent.merge(NamesIn(text, "DispatchMessage"));
    for (const char* listens : {"EVENTS", "AddMsgListener"}) heard.merge(NamesIn(text, listens));
  }
  ASSERT_GT(texts.size(), 100u);
  for (const auto& [name, other] : aliases)
    if (const auto found = texts.find(other); found != texts.end())
      texts[name].insert(found->second.begin(), found->second.end());

  std::set<std::string> told;
  for (const std::string& name : sent)
    if (const auto found = texts.find(name); found != texts.end())
      told.insert(found->second.begin(), found->second.end());
  const std::string flights = Read("assets/HotRes/Cfg/Cfg_ResourceAnimation_Json.json");  // each names one
  told.insert("PlayerController.RefreshPlayerStar");  // for a flight of stars, which there is none of yet
  for (const std::string& name : heard) {
    const auto found = texts.find(name);
    if (found == texts.end()) continue;
    for (const std::string& text : found->second)
      EXPECT_TRUE(told.contains(text) || flights.find('"' + text + '"') != flights.npos)
          << name << " (" << text << ") is heard, and nobody sends it";
  }
}

}  // namespace
