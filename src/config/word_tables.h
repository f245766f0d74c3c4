#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// Parts of the names that new players are offered.
struct Cfg_NameRandom_JsonData {
  int id = 0;
  CFG_TEXT(familyName)
  CFG_TEXT(firstName)

  DESCRIBE_RECORD(Cfg_NameRandom_JsonData, FIELDS(id, familyName_language, firstName_language),
                  METHODS(familyName, firstName))
};

class Cfg_NameRandom_JsonReader : public CfgFile<Cfg_NameRandom_JsonData, &Cfg_NameRandom_JsonData::id> {
 public:
  Cfg_NameRandom_JsonReader();
  /// Never empty: a number serves when there are no names.
  std::string CreateRandomName() const;
  std::vector<std::string> FamilyNameList, FirstNameList;  // in the language of load time

  DESCRIBE_READER(Cfg_NameRandom_JsonReader, METHODS(CreateRandomName))
};

/// A word that players may not use.
struct Cfg_NameFilter_JsonData {
  int id = 0;
  std::string filter;  // lower case

  DESCRIBE_RECORD(Cfg_NameFilter_JsonData, FIELDS(id, filter))
};

class Cfg_NameFilter_JsonReader : public CfgFile<Cfg_NameFilter_JsonData, &Cfg_NameFilter_JsonData::id> {
 public:
  Cfg_NameFilter_JsonReader();
  /// False when the name contains a forbidden word; letter case and blanks do not count.
  bool CheckName(std::string_view name);
  /// Puts `mask` in place of forbidden words, for each place on screen that they take. True when there were
  /// any.
  static bool Replace(std::string_view src, std::string& dest, char mask);

  DESCRIBE_READER(Cfg_NameFilter_JsonReader, METHODS(CheckName))
};

/// A word of card texts that is explained beside the card.
struct Cfg_KeyWord_JsonData {
  int keyWord_id = 0;
  std::string image;
  CFG_TEXT(name)
  CFG_TEXT(desc)

  DESCRIBE_RECORD(Cfg_KeyWord_JsonData, FIELDS(keyWord_id, image, name_language, desc_language),
                  METHODS(name, desc))
};
class Cfg_KeyWord_JsonReader : public CfgFile<Cfg_KeyWord_JsonData, &Cfg_KeyWord_JsonData::keyWord_id> {};

}  // namespace Game
