/*
 * Answers questions about the machine through SDL, ICU, POSIX calls and a few Linux files, and
 * hands small jobs such as opening a folder to the desktop. The folders, the id and a copy of the
 * clipboard live in static variables without a lock, so calls that touch them belong on one
 * thread. UniqueId keeps its file in PersistentFolder, and VideoFolder falls back on that folder
 * when there is no home. A folder given to one of the setters counts from the next call on.
 */
#include "engine/services/device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unicode/uloc.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <memory>
#include <random>

#include "engine/core/log.h"

namespace engine::Device {

namespace fs = std::filesystem;

namespace {

fs::path g_built_in, g_persistent;
std::string g_clipboard;  // without a window the system has none for us

// A file that is missing or cannot be opened gives an empty line, so callers need no check of
// their own.
std::string FirstLine(const fs::path& file) {
  std::string line;
  std::getline(std::ifstream(file), line);
  return line;
}

// Takes over a string that SDL allocated and frees it with SDL_free; for null the current folder
// serves.
fs::path TakeFolder(char* path) {
  const std::unique_ptr<char, void (*)(void*)> held(path, SDL_free);
  return held ? fs::path(held.get()) : fs::current_path();
}

}  // namespace

std::string UniqueId() {
  static fs::path kept_for;
  static std::string id;
  const fs::path file = PersistentFolder() / "device-id";
  // The id belongs to one file: after SetPersistentFolder the path differs, and the id of the new
  // folder is read.
  if (kept_for == file) return id;
  kept_for = file;
  id = FirstLine(file);
  // Four random numbers of 32 bits, each as eight hex digits with leading zeros, make 32
  // characters. A missing file or a line of another length leads to a new id; if that cannot be
  // written, it still holds while the program runs and the folder stays the same.
  if (id.size() != 32) {
    std::random_device random;
    id.clear();
    for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", random());
    std::ofstream out(file);
    if (!(out << id << '\n')) LogError("The device's id cannot be kept in {}", file.string());
  }
  return id;
}

std::string Model() {
  const std::string model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  return model.empty() ? SDL_GetPlatform() : model;
}

std::string Name() {
  std::array<char, 256> name{};
  // The last byte is kept back and stays zero, so a name that is cut off still ends.
  gethostname(name.data(), name.size() - 1);
  return name.data();
}

std::string SystemText() {
  utsname system{};
  if (uname(&system) != 0) return SDL_GetPlatform();
  return fmt::format("{} {} {}", system.sysname, system.release, system.machine);
}

std::string Platform() {
  return SDL_GetPlatform();
}

double SecondsAwakeOrAsleep() {
  timespec now{};
  // On Linux this clock goes on during suspend, while CLOCK_MONOTONIC stands still.
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

std::string SystemLanguage() {
  const std::unique_ptr<SDL_Locale, void (*)(void*)> locales(SDL_GetPreferredLocales(), SDL_free);
  if (!locales || !locales->language) return "Unknown";
  const std::string_view language = locales->language;
  const std::string_view country = locales->country ? locales->country : "";
  // Chinese is told apart by country: "zh" with "HK" is traditional, with "CN" or another country
  // simplified, and without a country just "Chinese".
  if (language == "zh") {
    if (country == "TW" || country == "HK" || country == "MO") return "ChineseTraditional";
    return country.empty() ? "Chinese" : "ChineseSimplified";
  }
  std::array<UChar, 64> wide{};
  UErrorCode error = U_ZERO_ERROR;
  const int length = uloc_getDisplayLanguage(locales->language, "en", wide.data(), wide.size(), &error);
  if (U_FAILURE(error) || length <= 0) return "Unknown";
  return std::string(wide.begin(), wide.begin() + length);  // English names are plain ASCII
}

float BatteryLevel() {
  // Stays below zero when SDL knows no charge, which then counts as full; 55 becomes 0.55.
  int percent = -1;
  SDL_GetPowerInfo(nullptr, &percent);
  return percent < 0 ? 1 : static_cast<float>(percent) / 100;
}

bool Reachable() {
  ifaddrs* list = nullptr;
  // Not being able to ask does not count as being offline.
  if (getifaddrs(&list) != 0) return true;
  const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> held(list, freeifaddrs);
  for (const ifaddrs* each = list; each; each = each->ifa_next) {
    const bool has_address =
        each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
    // Loopback runs without a network too, so it proves nothing.
    if (has_address && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK)) return true;
  }
  return false;
}

bool IsPhone() {
  const std::string_view platform = SDL_GetPlatform();
  return platform == "Android" || platform == "iOS";
}

std::string Clipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return g_clipboard;
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void SetClipboard(std::string_view text) {
  // Kept even with a window, but Clipboard then asks the system, where other programs may have put
  // something newer.
  g_clipboard = text;
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  if (SDL_SetClipboardText(std::string(text).c_str()) != 0) LogWarning("Clipboard: {}", SDL_GetError());
}

bool OpenAddress(const std::string& address) {
  const bool web = address.starts_with("https://") || address.starts_with("http://");
  // One space or control character refuses the whole address; such characters have to come
  // percent-encoded.
  const bool clean = std::all_of(address.begin(), address.end(), [](char c) { return c > ' ' && c != 127; });
  if (!web || !clean) {
    LogWarning("Not an address for the browser: {}", address);
    return false;
  }
  if (SDL_OpenURL(address.c_str()) == 0) return true;
  LogWarning("The browser does not open {}: {}", address, SDL_GetError());
  return false;
}

bool OpenFolder(const fs::path& folder) {
  std::string address = "file://";
  for (const char c : fs::absolute(folder).string()) {
    const bool plain = std::isalnum(static_cast<unsigned char>(c)) ||
                       std::string_view("/-_.~").find(c) != std::string_view::npos;
    address += plain ? std::string(1, c) : fmt::format("%{:02X}", static_cast<unsigned char>(c));
  }
  if (SDL_OpenURL(address.c_str()) == 0) return true;
  LogWarning("No file manager opens {}: {}", folder.string(), SDL_GetError());
  return false;
}

void KeepAwake(bool awake) {
  awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

fs::path ProgramFolder() {
  static const fs::path folder = TakeFolder(SDL_GetBasePath());
  return folder;
}

fs::path BuiltInFolder() {
  return g_built_in.empty() ? ProgramFolder() / "data" : g_built_in;
}

fs::path PersistentFolder() {
  // SDL_GetPrefPath also creates its folder, so SetPersistentFolder has to come before the first
  // use if the default one should not appear.
  if (g_persistent.empty()) g_persistent = TakeFolder(SDL_GetPrefPath("", "Wendmark"));
  return g_persistent;
}

fs::path VideoFolder() {
  const char* home = std::getenv("HOME");
  const char* set = std::getenv("XDG_CONFIG_HOME");
  const fs::path at_home = home ? home : PersistentFolder();
  // One line a folder, relative to his own: XDG_VIDEOS_DIR="$HOME/Films"
  std::ifstream folders((set && *set ? fs::path(set) : at_home / ".config") / "user-dirs.dirs");
  for (std::string line; std::getline(folders, line);) {
    constexpr std::string_view kVideos = "XDG_VIDEOS_DIR=\"", kHome = "$HOME";
    // The last test catches a line that stops after its opening quote: that quote would also pass
    // as the closing one, and the length below would wrap around.
    if (!line.starts_with(kVideos) || !line.ends_with('"') || line.size() == kVideos.size()) continue;
    const std::string path = line.substr(kVideos.size(), line.size() - kVideos.size() - 1);
    // Without relative_path the rest, "/Films", would be absolute and replace the home folder
    // instead of being added to it.
    if (path.starts_with(kHome)) return at_home / fs::path(path.substr(kHome.size())).relative_path();
    if (path.starts_with('/')) return path;
  }
  return at_home / "Videos";
}

void SetBuiltInFolder(const fs::path& folder) {
  g_built_in = folder;
}

void SetPersistentFolder(const fs::path& folder) {
  std::error_code error;
  // An existing folder is no error. The new folder is used even when it cannot be made, so later
  // writes there fail on their own.
  fs::create_directories(folder, error);
  if (error) LogError("{}: {}", folder.string(), error.message());
  g_persistent = folder;
}

}  // namespace engine::Device
