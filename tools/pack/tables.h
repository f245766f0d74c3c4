#pragma once

#include <string>
#include <string_view>

#include "asset_tree.h"

namespace pack {

/// One text or number of a table, with the place where it stands.
struct TableValue {
  std::string_view record;  // key of the row
  std::string_view field;   // for members of lists the field that holds the list
  std::string_view value;   // without quotes, escapes as written
  bool is_text;
  std::size_t line;
};

/// Reads a table ({"key": {"field": value, ...}, ...}) from top to bottom.
class TableReader {
 public:
  explicit TableReader(std::string_view json) : json_(json) {}
  /// False at the end.
  bool Next(TableValue& value);

 private:
  std::string_view Token();

  std::string_view json_;
  std::size_t at_ = 0, line_ = 1;
  int depth_ = 0;
  std::string_view record_, field_;
};

/// Reports tables that are no JSON, with the line.
bool CheckSyntax(const Asset& table, Faults& faults);

/// Cfg_ResourceCode_Json.json gets a row for every asset that has a key, besides the rows written by hand.
void AddResourceCodes(AssetTree& assets);

}  // namespace pack
