#pragma once

#include <string>
#include <string_view>

namespace Game::SecurityTool {

/// Standard Base64 of UTF-8 text. Hides nothing.
struct Base64 {
  static std::string Encrypt(std::string_view src);
  /// Empty for whatever is not valid Base64.
  static std::string Decrypt(std::string_view src);
};

}  // namespace Game::SecurityTool
