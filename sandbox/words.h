#pragma once

#include <string>

#include "sandbox/state.pb.h"

namespace sandbox {

/// What somebody here says, in both languages.
struct Words {
  const char* chinese;
  const char* english;

  std::string For(const SavedAccount& reader) const {
    return reader.language().starts_with("Chinese") ? chinese : english;
  }
};

}  // namespace sandbox
