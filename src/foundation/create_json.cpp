/*
 * Builds the text of a JSON object by appending to one string, with keys and text values escaped
 * through Quoted.
 */
#include "foundation/create_json.h"

#include <nlohmann/json.hpp>

namespace Game {

namespace {

/// In quotation marks; bytes that are no UTF-8 become replacement characters.
std::string Quoted(std::string_view text) {
  return nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace

CreateJson& CreateJson::Begin() {
  json_ = "{";
  return *this;
}

CreateJson& CreateJson::Join(std::string_view key, int64_t value) {
  json_ += Quoted(key) + ":" + std::to_string(value) + ",";
  return *this;
}

CreateJson& CreateJson::Join(std::string_view key, std::string_view value) {
  json_ += Quoted(key) + ":" + Quoted(value) + ",";
  return *this;
}

CreateJson& CreateJson::End() {
  // Join leaves a comma behind its member; the last one must go, while an empty object has none.
  if (json_.ends_with(',')) json_.pop_back();
  json_ += "}";
  return *this;
}

}  // namespace Game
