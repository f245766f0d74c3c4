#pragma once

#include <filesystem>
#include <string>
#include <string_view>

/// What the device tells about itself, and the little it does for the program.
namespace engine::Device {

std::string UniqueId();  // the same at every start, different on each device
std::string Model();
std::string Name();
std::string SystemText();       // "Linux 6.1 x86_64"
std::string Platform();         // "Linux", "Android"
double SecondsAwakeOrAsleep();  // since it was switched on
/// "English", "Chinese", "ChineseTraditional", "ChineseSimplified", "Thai", "Indonesian", "German",
/// "Japanese" and others by their English name; "Unknown" without one.
std::string SystemLanguage();
float BatteryLevel();  // 0..1; 1 when there is none
bool Reachable();      // some network is up
/// Touch or mouse decides how screens read the pointer.
bool IsPhone();

std::string Clipboard();
void SetClipboard(std::string_view text);
/// In the system browser; http and https only. False and a log line otherwise.
bool OpenAddress(const std::string& address);
bool OpenFolder(const std::filesystem::path& folder);  // in the system's file manager
void KeepAwake(bool awake);                            // never dim or sleep

std::filesystem::path ProgramFolder();
std::filesystem::path BuiltInFolder();     // the content that came with the program, read only
std::filesystem::path PersistentFolder();  // downloads, settings: stays
std::filesystem::path VideoFolder();       // where the user keeps his films
/// Tests and the command line put them elsewhere.
void SetBuiltInFolder(const std::filesystem::path& folder);
void SetPersistentFolder(const std::filesystem::path& folder);

}  // namespace engine::Device
