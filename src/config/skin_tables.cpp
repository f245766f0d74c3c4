/*
 * Groups skins by hero and picks the effect or sound name that a skin uses. FindVariant takes the
 * skin's own entry of the list or puts the skin's numbers into the first name, and either way
 * ForState marks the special state. The index by hero is filled by a callback and points into the
 * rows, so these must stay in place.
 */
#include "config/skin_tables.h"

#include <cctype>

#include "config/reader_entry.h"

namespace Game {

DESCRIBED(Cfg_HeroSkin_JsonData)

namespace {

bool IsDigit(char letter) {
  return letter >= '0' && letter <= '9';
}

/// The end of `prefix` and the digits behind it, standing at `at`; 0 when they do not.
size_t MatchNumbered(std::string_view text, size_t at, std::string_view prefix) {
  if (text.substr(at, prefix.size()) != prefix) return 0;
  size_t end = at + prefix.size();
  while (end < text.size() && IsDigit(text[end])) ++end;
  // At least one digit is needed, so "_X_" is no match. A match ends behind the prefix and can't
  // be confused with 0.
  return end > at + prefix.size() ? end : 0;
}

/// In names like Char_H12_S1_X1_Hit: the variant for a hero in its special state, Char_H12_S1_X1_T1_Hit.
std::string ForState(const std::string& name, int specialStateFlag) {
  if (specialStateFlag < 0) return name;
  std::string result;
  for (size_t at = 0; at < name.size();) {
    size_t end = MatchNumbered(name, at, "Char_H");
    if (end) end = MatchNumbered(name, end, "_S");
    if (end) end = MatchNumbered(name, end, "_X");
    // A name that ends with the number, like Char_H12_S1_X1, gets no mark. Flags count from 0 but
    // the marks from 1: flag 0 writes T1.
    if (end && end < name.size() && name[end] == '_') {
      result += name.substr(at, end + 1 - at) + "T" + std::to_string(specialStateFlag + 1) + "_";
      at = end + 1;
    } else {
      result += name[at++];
    }
  }
  return result;
}

/// The first skin's name with the numbers of this skin: those after "_S" of a hero's name, and after "_X".
std::string WithNumbers(const std::string& name, int skill, int variant) {
  std::string result;
  for (size_t at = 0; at < name.size();) {
    size_t end = MatchNumbered(name, at, "Char_H");
    // With skill 3 and variant 2, Char_H12_S1_X1_T1_Hit becomes Char_H12_S3_X2_T1_Hit. An "_S"
    // that doesn't follow a hero's number is copied unchanged.
    if (const size_t number = end ? MatchNumbered(name, end, "_S") : 0) {
      result += name.substr(at, end + 2 - at) + std::to_string(skill);
      at = number;
    } else if ((end = MatchNumbered(name, at, "_X"))) {
      result += "_X" + std::to_string(variant);
      at = end;
    } else {
      result += name[at++];
    }
  }
  return result;
}

}  // namespace

Cfg_HeroSkin_JsonReader::Cfg_HeroSkin_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) heroIDToSkinData_[row.heroId].push_back(&row);
  });
}

std::vector<const Cfg_HeroSkin_JsonData*> Cfg_HeroSkin_JsonReader::GetHeroSkins(int roleID) const {
  const auto found = heroIDToSkinData_.find(roleID);
  return found == heroIDToSkinData_.end() ? std::vector<const Cfg_HeroSkin_JsonData*>{} : found->second;
}

std::string Cfg_HeroSkin_JsonReader::FindVariant(int skinID, const std::vector<std::string>& names,
                                                 int specialStateFlag) {
  if (names.empty()) return {};
  std::string first = ForState(names[0], specialStateFlag);
  // A list of one name serves every skin as it is, without new numbers.
  const Cfg_HeroSkin_JsonData* skin = skinID && names.size() > 1 ? GetConfig(skinID) : nullptr;
  if (!skin) return first;
  const auto own = static_cast<size_t>(skin->skillIndex);
  // A negative skillIndex becomes a huge size_t, fails this check and leads to the derived name,
  // as an empty entry does.
  if (own < names.size() && !names[own].empty()) return ForState(names[own], specialStateFlag);
  return WithNumbers(first, skin->skillIndex1, skin->skillIndex2);
}

static const CfgReaders kSkinTables{CFG_READER(HeroSkin)};

}  // namespace Game
