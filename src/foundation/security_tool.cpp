/*
 * Turns bytes into Base64 text and back with OpenSSL's block functions, correcting the lengths
 * they report.
 */
#include "foundation/security_tool.h"

#include <openssl/evp.h>

namespace Game::SecurityTool {

std::string Base64::Encrypt(std::string_view src) {
  // Four bytes need (4 + 2) / 3 * 4 = 8 characters and one for the zero, which the resize cuts
  // off.
  std::string text((src.size() + 2) / 3 * 4 + 1, '\0');  // the encoder ends it with a zero byte
  const int size =
      EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                      reinterpret_cast<const unsigned char*>(src.data()), static_cast<int>(src.size()));
  text.resize(size);
  return text;
}

std::string Base64::Decrypt(std::string_view src) {
  constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  const size_t padding = src.ends_with("==") ? 2 : src.ends_with('=') ? 1 : 0;
  if (src.empty() || src.size() % 4 != 0) return {};
  if (src.substr(0, src.size() - padding).find_first_not_of(kAlphabet) != std::string_view::npos) return {};
  std::string text(src.size() / 4 * 3, '\0');
  const int size =
      EVP_DecodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                      reinterpret_cast<const unsigned char*>(src.data()), static_cast<int>(src.size()));
  if (size < 0) return {};
  // The decoder counts padding as zero bytes: "QQ==" gives 3, less 2 leaves "A".
  text.resize(size - padding);
  return text;
}

}  // namespace Game::SecurityTool
