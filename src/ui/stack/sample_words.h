#pragma once

#include <string>

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"

namespace Game {

/// What somebody says in a sample for `--shot`, in the language of the picture.
inline std::string SampleWords(const char* chinese, const char* english) {
  return Singleton<LanguageMgr>::Ref().GetLanguageSuffix().empty() ? chinese : english;
}

}  // namespace Game
