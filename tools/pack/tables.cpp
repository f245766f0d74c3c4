/*
 * Finds out on which line each value of a JSON table stands, reports broken syntax with its line,
 * and enters assets into the table of resource codes. The reader goes through the text once and
 * carries depth, row and field from call to call. It checks nothing itself, so broken syntax has
 * to be ruled out separately.
 */
#include "tables.h"

#include <simdjson.h>

#include <nlohmann/json.hpp>

namespace pack {
namespace {

constexpr std::string_view kResourceCodes = "Assets/HotRes/Cfg/Cfg_ResourceCode_Json.json";

bool IsOneOf(char letter, std::string_view letters) {
  return letters.find(letter) != letters.npos;
}

}  // namespace

std::string_view TableReader::Token() {
  while (at_ < json_.size() && IsOneOf(json_[at_], " \t\r\n")) line_ += json_[at_++] == '\n';
  const std::size_t start = at_;
  if (at_ == json_.size()) return {};
  if (json_[at_] == '"') {
    // Skips the letter behind a backslash, so \" does not end the text.
    for (++at_; at_ < json_.size() && json_[at_] != '"'; ++at_) at_ += json_[at_] == '\\';
    ++at_;
  } else if (IsOneOf(json_[at_], "{}[],:")) {
    ++at_;
  } else {
    at_ = std::min(json_.find_first_of(" \t\r\n{}[],:", at_), json_.size());
  }
  // An unclosed text can carry the position past the end.
  at_ = std::min(at_, json_.size());
  return json_.substr(start, at_ - start);
}

bool TableReader::Next(TableValue& value) {
  for (std::string_view token = Token(); !token.empty(); token = Token()) {
    if (token == "{") {
      ++depth_;
    } else if (token == "}") {
      --depth_;
    } else if (token[0] != '"' && IsOneOf(token[0], "[],:")) {
      continue;
    } else {
      const bool is_text = token[0] == '"';
      const std::string_view inside = is_text && token.size() > 1 ? token.substr(1, token.size() - 2) : token;
      // Only the colon behind it tells a name from a text value. Names at depth 1 are rows, at
      // depth 2 fields; deeper ones are passed over.
      const std::size_t after = json_.find_first_not_of(" \t\r\n", at_);
      if (is_text && after != json_.npos && json_[after] == ':') {
        if (depth_ == 1) record_ = inside;
        if (depth_ == 2) field_ = inside;
        continue;
      }
      // Each element of a list comes out singly, under the same row and field.
      value = {record_, field_, inside, is_text, line_};
      return true;
    }
  }
  return false;
}

bool CheckSyntax(const Asset& table, Faults& faults) {
  simdjson::dom::parser quick;
  if (quick.parse(table.bytes).error() == simdjson::SUCCESS) return true;
  // The quick one does not say where; this one does.
  std::size_t line = 1;
  std::string what = "this is no JSON";
  try {
    (void)nlohmann::json::parse(table.bytes);
  } catch (const nlohmann::json::parse_error& error) {
    line = LineAt(table.bytes, error.byte);
    what = error.what();
    // Keeps only the reason behind the last ": ".
    if (const auto reason = what.rfind(": "); reason != what.npos) what = what.substr(reason + 2);
  }
  faults.Add(table.source.string(), line, what);
  return false;
}

void AddResourceCodes(AssetTree& assets) {
  Asset& table = assets.All().at(Lower(kResourceCodes));
  auto rows = nlohmann::ordered_json::parse(table.bytes);
  for (const auto& [unused, asset] : assets.All()) {
    // Codes that the table already gives are kept.
    if (HasKey(asset) && !rows.contains(asset.key))
      rows[asset.key] = {{"id", asset.key}, {"res_path", asset.name}};
  }
  table.bytes = rows.dump();
}

}  // namespace pack
