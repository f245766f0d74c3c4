/*
 * Reads numbers and truth values from text, and finds classes, fields and methods by name. Classes
 * register a getter, not a finished description, so a description is made when a lookup or
 * `AllClasses` first asks for it. Member searches then follow the `base` pointers from the class
 * upwards.
 */
#include "engine/core/describe.h"

#include <charconv>
#include <cmath>
#include <deque>
#include <map>

#include "engine/core/log.h"

namespace engine {

namespace {

// Compared as unsigned, so that UTF-8 bytes above 127 do not count as blanks.
std::string_view Trim(std::string_view text) {
  while (!text.empty() && static_cast<unsigned char>(text.front()) <= ' ') text.remove_prefix(1);
  while (!text.empty() && static_cast<unsigned char>(text.back()) <= ' ') text.remove_suffix(1);
  return text;
}

template <class T>
bool Read(std::string_view text, T& out) {
  text = Trim(text);
  // `from_chars` accepts no leading plus.
  if (text.starts_with('+')) text.remove_prefix(1);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
  // The whole text must be used up: "12a" and empty text fail.
  return error == std::errc() && end == text.data() + text.size();
}

using Getter = const ClassInfo& (*)();

// Created on first use, because classes register during static initialization, whose order across
// source files is not fixed.
std::map<std::string, Getter, std::less<>>& Registry() {
  static std::map<std::string, Getter, std::less<>> classes;
  return classes;
}

}  // namespace

bool ParseText(std::string_view text, int64_t& out) {
  return Read(text, out);
}
bool ParseText(std::string_view text, double& out) {
  // `from_chars` also reads "inf" and "nan"; these are refused, though `out` may have changed by
  // then.
  return Read(text, out) && std::isfinite(out);
}

bool ParseText(std::string_view text, bool& out) {
  text = Trim(text);
  if (text == "1" || text == "true" || text == "True") return out = true;
  // Unknown text also leaves `out` false; only the result tells it from a real "false".
  out = false;
  return text == "0" || text == "false" || text == "False";
}

const FieldInfo* ClassInfo::FindField(std::string_view field) const {
  // The class itself comes before its bases, so its own field hides an inherited one of the same
  // name.
  for (const ClassInfo* info = this; info; info = info->base)
    for (const FieldInfo& row : info->fields)
      if (row.name == field) return &row;
  return nullptr;
}

const MethodInfo* ClassInfo::FindMethod(std::string_view method) const {
  for (const ClassInfo* info = this; info; info = info->base) {
    for (const MethodInfo& row : info->methods)
      if (row.name == method) return &row;
    for (const EventInfo& row : info->events)
      if (row.method.name == method) return &row.method;
  }
  return nullptr;
}

bool ClassInfo::IsA(const ClassInfo& other) const {
  for (const ClassInfo* info = this; info; info = info->base)
    if (info == &other) return true;
  return false;
}

void RegisterClassByName(std::string_view name, const ClassInfo& (*get)()) {
  // The first registration stays; a later one is logged and dropped.
  if (!Registry().emplace(name, get).second) LogError("Two classes are described as {}", name);
}

const ClassInfo* FindClass(std::string_view name) {
  const auto found = Registry().find(name);
  return found == Registry().end() ? nullptr : &found->second();
}

std::vector<const ClassInfo*> AllClasses() {
  std::vector<const ClassInfo*> all;
  for (const auto& [name, get] : Registry()) all.push_back(&get());
  return all;
}

void ClassBuilder::Add(FieldRows part) {
  if (info_.fields.empty()) {
    info_.fields = part.rows;
    return;
  }
  // Required and optional fields become one list that lives as long as the class: to the very end.
  static auto& all_joined = *new std::deque<std::vector<FieldInfo>>;
  // A deque keeps earlier elements in place as it grows, so the spans of other classes stay valid.
  auto& joined = all_joined.emplace_back(info_.fields.begin(), info_.fields.end());
  joined.insert(joined.end(), part.rows.begin(), part.rows.end());
  // Set last, since the insert may move the rows.
  info_.fields = joined;
}

}  // namespace engine
