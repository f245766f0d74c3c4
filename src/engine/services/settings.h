#pragma once

#include <filesystem>
#include <string>
#include <string_view>

/// The key-value store of the device: what survives the end of the program. Kept in memory, written by Save.
/// Main thread only. A key holds one value; reading it as another kind gives the fallback, except that whole
/// numbers also read as float.
namespace engine::Settings {

std::string GetText(std::string_view key, std::string_view fallback = {});
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
bool Has(std::string_view key);

void SetText(std::string_view key, std::string_view value);
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void Delete(std::string_view key);

/// Writes the file in one step: a crash leaves either the old or the new one. False and a log line when the
/// disk refuses.
bool Save();

/// Where the store lives; loads what is there. Without a call: "settings.json" in the persistent folder.
/// An empty path keeps everything in memory only, as tests do.
void Open(const std::filesystem::path& file);

}  // namespace engine::Settings
