#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"

namespace Game {

/// A text in every language. A server error's key is its number.
struct Cfg_Language_JsonData {
  std::string id;
  std::string zh;   // simplified Chinese, and every language without a column
  std::string zht;  // traditional Chinese
  std::string en;
  std::string ja;

  DESCRIBE_RECORD(Cfg_Language_JsonData, FIELDS(id, zh, zht, en, ja))
};

class Cfg_Language_JsonReader : public CfgFile<Cfg_Language_JsonData, &Cfg_Language_JsonData::id> {
 public:
  bool Init(CfgJson* json) override;
};

/// The clip of a voice line; "{0}" in it stands for the voice language.
struct Cfg_LanguageVoice_JsonData {
  std::string id;
  std::string voice_path;

  DESCRIBE_RECORD(Cfg_LanguageVoice_JsonData, FIELDS(id, voice_path))
};
class Cfg_LanguageVoice_JsonReader
    : public CfgFile<Cfg_LanguageVoice_JsonData, &Cfg_LanguageVoice_JsonData::id> {};

/// Texts for scripts that bring tables of their own.
struct Cfg_LanguageUi_JsonData {
  std::string id, zh, zht, en, ja, de, idn, th;

  DESCRIBE_RECORD(Cfg_LanguageUi_JsonData, FIELDS(id, zh, zht, en, ja, de, idn, th))
};
class Cfg_LanguageUi_JsonReader : public CfgFile<Cfg_LanguageUi_JsonData, &Cfg_LanguageUi_JsonData::id> {};

/// The same for error texts.
struct Cfg_LanguageErrorCode_JsonData {
  std::string id, zh, zht, en, ja, de, idn, th;

  DESCRIBE_RECORD(Cfg_LanguageErrorCode_JsonData, FIELDS(id, zh, zht, en, ja, de, idn, th))
};
class Cfg_LanguageErrorCode_JsonReader
    : public CfgFile<Cfg_LanguageErrorCode_JsonData, &Cfg_LanguageErrorCode_JsonData::id> {};

/// The same for names.
struct Cfg_LanguageName_JsonData {
  std::string id, zh, zht, en, th, idn, de;

  DESCRIBE_RECORD(Cfg_LanguageName_JsonData, FIELDS(id, zh, zht, en, th, idn, de))
};
class Cfg_LanguageName_JsonReader
    : public CfgFile<Cfg_LanguageName_JsonData, &Cfg_LanguageName_JsonData::id> {};

}  // namespace Game
