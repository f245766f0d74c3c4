#pragma once

#include <string>

#include "foundation/language_mgr.h"

// Fields that hold the key of a text or of a voice line, read in the language that is chosen at that moment:
// CFG_TEXT(name) makes the field `name_language` and the reader `name()`,
// CFG_VOICE(vocal) the field `vocal_vlanguage` and the reader `vocal()`.

#define CFG_TEXT(name)                                     \
  std::string name##_language;                             \
  std::string name() const {                               \
    return ::Game::LanguageMgr::Language(name##_language); \
  }
#define CFG_VOICE(name)                                          \
  std::string name##_vlanguage;                                  \
  std::string name() const {                                     \
    return ::Game::LanguageMgr::LanguageVoice(name##_vlanguage); \
  }
