/*
 * Holds the settings as one JSON object in memory and copies it to disk on Save. Getters look a
 * key up through Find and check its kind before converting, while setters change the object
 * directly. Both go through Opened, which loads the default file on first use, so another file has
 * to be opened before that. Changes that were not saved are lost when Open is called again.
 */
#include "engine/services/settings.h"

#include <fcntl.h>
#include <unistd.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <optional>

#include "engine/core/log.h"
#include "engine/services/device.h"

namespace engine::Settings {

namespace fs = std::filesystem;
using Json = nlohmann::json;

namespace {

struct Store {
  fs::path file;
  Json values = Json::object();
  Json saved = Json::object();  // what the file holds
};
std::optional<Store> g_store;

Store& Opened() {
  if (!g_store) Open(Device::PersistentFolder() / "settings.json");
  return *g_store;
}

// The pointer leads into the store itself: it holds until that key is deleted or Open replaces the
// store.
const Json* Find(std::string_view key) {
  const Json& values = Opened().values;
  const auto found = values.find(std::string(key));
  return found == values.end() ? nullptr : &*found;
}

/// On the disk when this returns true, not only in the system's memory.
bool Write(const fs::path& file, std::string_view text) {
  const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (handle < 0) return false;
  bool good = true;
  // The system may take just a part of the text, so the rest is offered again until nothing is
  // left.
  while (good && !text.empty()) {
    const ssize_t written = write(handle, text.data(), text.size());
    good = written > 0;
    if (good) text.remove_prefix(static_cast<size_t>(written));
  }
  good = good && fsync(handle) == 0;
  // Closing comes first in the condition, so the handle is given back after a failure too.
  return close(handle) == 0 && good;
}

}  // namespace

void Open(const fs::path& file) {
  g_store.emplace().file = file;
  if (file.empty() || !fs::exists(file)) return;
  std::ifstream stream(file);
  // With false, broken text gives a discarded value instead of an exception. That is not an
  // object, and neither is valid JSON such as a list, so both are put aside.
  Json read = Json::parse(stream, nullptr, false);
  if (read.is_object()) {
    g_store->values = g_store->saved = std::move(read);
    return;
  }
  fs::path aside = file;
  aside += ".unreadable";
  std::error_code ignored;
  fs::rename(file, aside, ignored);
  LogError("The settings in {} cannot be read; they were put aside", file.string());
}

std::string GetText(std::string_view key, std::string_view fallback) {
  const Json* value = Find(key);
  return value && value->is_string() ? value->get<std::string>() : std::string(fallback);
}
int GetInt(std::string_view key, int fallback) {
  const Json* value = Find(key);
  return value && value->is_number_integer() ? value->get<int>() : fallback;
}
float GetFloat(std::string_view key, float fallback) {
  const Json* value = Find(key);
  return value && value->is_number() ? value->get<float>() : fallback;
}
bool Has(std::string_view key) {
  return Find(key);
}

void SetText(std::string_view key, std::string_view value) {
  Opened().values[std::string(key)] = std::string(value);
}
void SetInt(std::string_view key, int value) {
  Opened().values[std::string(key)] = value;
}
void SetFloat(std::string_view key, float value) {
  // Stored as a double, which holds each float exactly, so the same number comes back.
  Opened().values[std::string(key)] = value;
}
void Delete(std::string_view key) {
  Opened().values.erase(std::string(key));
}

bool Save() {
  Store& store = Opened();
  std::error_code error;
  // The disk takes its time, and the game waits for it.
  if (store.file.empty() || (store.values == store.saved && fs::exists(store.file, error))) return true;
  // Bytes that are not valid UTF-8 are replaced in the file; by default dump would throw.
  const std::string text = store.values.dump(1, ' ', false, Json::error_handler_t::replace);
  fs::path fresh = store.file;
  fresh += ".new";
  if (Write(fresh, text)) {
    fs::rename(fresh, store.file, error);
    // The text is already synced to disk when it takes over the real name. `saved` follows after
    // success alone, so a failed Save is tried again next time.
    if (!error) store.saved = store.values;
    if (!error) return true;
  }
  LogError("The settings cannot be saved in {}", store.file.string());
  return false;
}

}  // namespace engine::Settings
