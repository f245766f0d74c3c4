/*
 * Chooses the wording that a reader gets: simplified Chinese, traditional Chinese or English.
 * Sayings share one map from English to Chinese, filled through Know; text that it lacks comes
 * back unchanged.
 */
#include "sandbox/people/words.h"

#include <map>

#include "config/language_tables.h"
#include "engine/text/traditional.h"

namespace sandbox {
namespace {

/// In Chinese, by what they are in English.
std::map<std::string, std::string, std::less<>>& All() {
  // Made at first use, because Sayings constants in other files fill it during static
  // initialization, whose order across files is not fixed.
  static std::map<std::string, std::string, std::less<>> all;
  return all;
}

constexpr char kTraditional[] = "ChineseTraditional";

}  // namespace

std::string Words::For(const SavedAccount& reader) const {
  // Checked first, since this name also starts with "Chinese".
  if (reader.language() == kTraditional) return engine::ToTraditional(chinese);
  return reader.language().starts_with("Chinese") ? chinese : english;
}

std::string TextFor(const Game::Cfg_Language_JsonData& text, const SavedAccount& reader) {
  return reader.language() == kTraditional ? text.zht : Words{text.zh.c_str(), text.en.c_str()}.For(reader);
}

Sayings::Sayings(std::span<const Words> all) {
  for (const Words& words : all) Know(words.english, words.chinese);
}

void Sayings::Know(const std::string& english, const std::string& chinese) {
  // The first translation stays when the same English text is entered again.
  All().try_emplace(english, chinese);
}

std::string Sayings::InEnglish(const std::string& words) {
  for (const auto& [english, chinese] : All())
    if (chinese == words) return english;
  return words;
}

std::string Sayings::For(const std::string& words, const SavedAccount& reader) {
  const auto known = All().find(InEnglish(words));
  return known == All().end() ? words : Words{known->second.c_str(), known->first.c_str()}.For(reader);
}

}  // namespace sandbox
