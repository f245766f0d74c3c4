/*
 * Makes random names from two lists and searches texts for forbidden words. The constructors of
 * both readers put a callback on finishInitCallback that prepares the rows, and the other methods
 * build on it: CreateRandomName draws from the lists it fills, while CheckName and Replace compare
 * lower-cased input with filters it has lower-cased. Both sides go through Lower, so that they
 * treat letters alike.
 */
#include "config/word_tables.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <random>

#include "config/reader_entry.h"
#include "foundation/utility.h"

namespace Game {

DESCRIBED(Cfg_NameRandom_JsonData)
DESCRIBED(Cfg_NameFilter_JsonData)
DESCRIBED(Cfg_KeyWord_JsonData)

namespace {

size_t Draw(size_t count) {
  static std::mt19937 random{std::random_device{}()};
  // Zero and one need no draw; for zero, count - 1 would wrap round to the largest size_t.
  return count < 2 ? 0 : std::uniform_int_distribution<size_t>(0, count - 1)(random);
}

icu::UnicodeString Lower(std::string_view text) {
  // Letter by letter, so that every place in the lower-case form is the same place in the text.
  const auto source = icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
  icu::UnicodeString result;
  for (int32_t i = 0; i < source.length(); i = source.moveIndex32(i, 1)) {
    const UChar32 letter = source.char32At(i);
    const UChar32 lower = u_tolower(letter);
    // A lower-case form that takes another number of UTF-16 units would shift all that follows, so
    // such a letter stays as it is.
    result.append(U16_LENGTH(lower) == U16_LENGTH(letter) ? lower : letter);
  }
  return result;
}

std::string Utf8(const icu::UnicodeString& text) {
  std::string result;
  text.toUTF8String(result);
  return result;
}

}  // namespace

Cfg_NameRandom_JsonReader::Cfg_NameRandom_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) {
      if (std::string name = row.familyName(); !name.empty()) FamilyNameList.push_back(std::move(name));
      if (std::string name = row.firstName(); !name.empty()) FirstNameList.push_back(std::move(name));
    }
  });
}

std::string Cfg_NameRandom_JsonReader::CreateRandomName() const {
  std::string name;
  if (!FamilyNameList.empty()) name = FamilyNameList[Draw(FamilyNameList.size())];
  if (!FirstNameList.empty()) name += FirstNameList[Draw(FirstNameList.size())];
  return FamilyNameList.empty() && FirstNameList.empty() ? std::to_string(Draw(1000000)) : name;
}

Cfg_NameFilter_JsonReader::Cfg_NameFilter_JsonReader() {
  finishInitCallback.push_back([this] {
    for (auto& [id, row] : Rows()) row.filter = Utf8(Lower(row.filter));
  });
}

bool Cfg_NameFilter_JsonReader::CheckName(std::string_view name) {
  std::string probe;
  // Blanks go before the search, so "b a d" is found as "bad".
  for (const char letter : Utf8(Lower(name)))
    if (letter != ' ') probe += letter;
  for (const auto& [id, row] : Rows())  // an empty word forbids nothing
    if (!row.filter.empty() && probe.find(row.filter) != probe.npos) return false;
  return true;
}

bool Cfg_NameFilter_JsonReader::Replace(std::string_view src, std::string& dest, char mask) {
  dest = src;
  auto* reader = Get<Cfg_NameFilter_JsonReader>();
  if (src.empty() || !reader) return false;
  const icu::UnicodeString whole = Lower(src);
  icu::UnicodeString probe = whole;
  auto masked = icu::UnicodeString::fromUTF8({src.data(), static_cast<int32_t>(src.size())});
  bool hit = false;
  for (const auto& [id, row] : reader->Rows()) {
    if (row.filter.empty()) continue;
    const auto word = icu::UnicodeString::fromUTF8(row.filter);
    if (whole.indexOf(word) < 0) continue;
    hit = true;
    const icu::UnicodeString stars(Utility::CalculatePlaces(row.filter), static_cast<UChar32>(mask),
                                   Utility::CalculatePlaces(row.filter));
    for (int32_t at = probe.indexOf(word); at >= 0; at = probe.indexOf(word, at + stars.length())) {
      // Both texts get the same stars at the same index, so they stay aligned even when the stars
      // are more or fewer than the letters. If a word of 2 units takes 4 places, a hit at 3 puts
      // stars at 3 to 6 and the search goes on at 7.
      probe.replace(at, word.length(), stars);
      masked.replace(at, word.length(), stars);
    }
  }
  dest = Utf8(masked);
  return hit;
}

static const CfgReaders kWordTables{CFG_READER(NameRandom), CFG_READER(NameFilter), CFG_READER(KeyWord)};

}  // namespace Game
