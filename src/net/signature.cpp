/*
 * Checks Ed25519 signatures over data in memory and over files. Key and signature arrive as base64
 * and pass through Decode, which insists on their exact byte lengths before OpenSSL sees them.
 * VerifyFile reduces a file to its hexadecimal SHA-256 and hands that text to VerifySignature,
 * which alone decides.
 */
#include "net/signature.h"

#include <openssl/evp.h>

#include <fstream>
#include <memory>
#include <string>
#include <vector>

namespace Game {
namespace {

using Digest = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

/// The bytes that base64 text of exactly `size` bytes stands for; empty when it is none.
std::string Decode(std::string_view text, size_t size) {
  std::string plain;
  for (const char c : text)
    if (c != '\n' && c != '\r' && c != ' ') plain += c;
  // Base64 writes 3 bytes as 4 characters: a 32-byte key needs (32 + 2) / 3 * 4 = 44 of them, a
  // 64-byte signature 88.
  if (plain.size() != (size + 2) / 3 * 4) return {};
  std::string bytes(plain.size() / 4 * 3, '\0');
  const int length =
      EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                      reinterpret_cast<const unsigned char*>(plain.data()), static_cast<int>(plain.size()));
  // EVP_DecodeBlock counts padding as zero bytes, so 44 characters give 33 and the resize keeps
  // 32. Text that is not base64 gives -1.
  if (length < static_cast<int>(size)) return {};
  bytes.resize(size);
  return bytes;
}

const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

bool VerifySignature(std::string_view data, std::string_view signature, std::string_view key) {
  const std::string raw_key = Decode(key, 32), raw_signature = Decode(signature, 64);
  if (raw_key.empty() || raw_signature.empty()) return false;
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> public_key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, Bytes(raw_key), raw_key.size()), EVP_PKEY_free);
  const Digest context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  // Ed25519 does its own hashing, hence the null digest type and the single call that takes the
  // data whole.
  return public_key &&
         EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, public_key.get()) == 1 &&
         EVP_DigestVerify(context.get(), Bytes(raw_signature), raw_signature.size(), Bytes(data),
                          data.size()) == 1;
}

bool VerifyFile(const std::filesystem::path& file, std::string_view signature, std::string_view key) {
  std::ifstream stream(file, std::ios::binary);
  const Digest context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  if (!stream || EVP_DigestInit_ex(context.get(), EVP_sha256(), nullptr) != 1) return false;
  std::vector<char> buffer(1 << 20);
  // The last read falls short and puts the stream in a failed state, so gcount() tells whether it
  // still brought bytes.
  while (stream.read(buffer.data(), static_cast<std::streamsize>(buffer.size())) || stream.gcount() > 0)
    EVP_DigestUpdate(context.get(), buffer.data(), static_cast<size_t>(stream.gcount()));
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned int length = 0;
  if (stream.bad() || EVP_DigestFinal_ex(context.get(), digest, &length) != 1) return false;
  std::string text;
  for (unsigned int i = 0; i < length; ++i) {
    // High half first: 0xA7 becomes "a7". The signature covers this very text, so upper case would
    // not match.
    text += "0123456789abcdef"[digest[i] >> 4];
    text += "0123456789abcdef"[digest[i] & 15];
  }
  return VerifySignature(text, signature, key);
}

}  // namespace Game
