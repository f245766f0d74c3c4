#pragma once

#include <filesystem>
#include <string_view>

namespace Game {

// Where AppInfo::updateKey is set, the resource server signs what it offers: "updateFiles.sig" beside the
// list, "....zip.sig" beside the expansion package.

/// True when `signature` (Ed25519, in base64) of the data was made with the private half of `key` (the public
/// half, in base64).
bool VerifySignature(std::string_view data, std::string_view signature, std::string_view key);
/// The same for a big file: what is signed is its SHA-256 in hexadecimal.
bool VerifyFile(const std::filesystem::path& file, std::string_view signature, std::string_view key);

}  // namespace Game
