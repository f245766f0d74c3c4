/*
 * Expands the short, hand-written tables into plain JSON, in place within the asset tree. Each
 * table loses its comments, then its shared rows and key ranges are spread over single rows, and
 * every field is shared out, calculated and fitted to the record of the game, in that order. Texts
 * met on the way move into one common table of texts, which the separate text files also feed, so
 * that table is written last. Line breaks in the output follow the source, so that a fault found
 * later can still name a line.
 */
#include "table_sources.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>

#include "config/load_config_mgr.h"
#include "engine/core/describe.h"
#include "engine/text/traditional.h"
#include "tables.h"

namespace pack {
namespace {

using Json = nlohmann::ordered_json;
using engine::Kind;

// In lower case, as the paths in the asset tree are; kTexts is lowered where it is looked up.
constexpr std::string_view kTables = "assets/hotres/cfg/";
constexpr std::string_view kMonths = " months";
constexpr std::string_view kTexts = "Assets/HotRes/Cfg/Cfg_Language_Json.json";

/// Blanks take the place of comments, so that all lines stay where they are.
std::string WithoutComments(std::string text) {
  bool quoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Skips the escaped letter, so that \" does not end the string and a "//" behind it is not
    // taken for a comment.
    if (quoted && text[i] == '\\') {
      ++i;
    } else if (text[i] == '"') {
      quoted = !quoted;
    } else if (!quoted && text.compare(i, 2, "//") == 0) {
      while (i < text.size() && text[i] != '\n') text[i++] = ' ';
    }
  }
  return text;
}

/// A month, counted from the first one of 1970, begins so many seconds after that one.
int BeginOfMonth(int month) {
  using namespace std::chrono;
  // In UTC. 682 is 56 years and 10 months, so it gives 1 November 2026. The int holds the seconds
  // up to month 816, January 2038.
  const sys_days day = (year(1970) / January + months(month)) / 1;
  return static_cast<int>(sys_seconds(day).time_since_epoch().count());
}

/// The {0}, {1} ... of a text.
std::set<std::string_view> ValuesIn(std::string_view text) {
  // A set, so that two languages may name their values in another order or more than once. The
  // views point into `text`, which has to outlive them.
  std::set<std::string_view> values;
  for (std::size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) {
    const std::size_t end = text.find_first_not_of("0123456789", at + 1);
    // At least one digit and the closing brace are needed: "{}" and "{name}" do not count.
    if (end != text.npos && end > at + 1 && text[end] == '}') values.insert(text.substr(at, end + 1 - at));
  }
  return values;
}

/// Where something stands in the source.
struct Place {
  // Only a reference, so a Place must not outlive its asset.
  const Asset& asset;
  std::string row;
  std::size_t line;
};

class Writer {
 public:
  Writer(AssetTree& assets, Faults& faults) : assets_(assets), faults_(faults) {}

  void Run(const std::filesystem::path& texts) {
    for (const auto& list : {Game::LoadConfigMgr::MainSceneTables, Game::LoadConfigMgr::SpecialTables,
                             Game::LoadConfigMgr::BulkTables}) {
      for (std::string_view file : list) {
        const std::string name = "Assets/HotRes/Cfg/" + std::string(file);
        const std::string stem(file.substr(0, file.rfind('.')));
        // Leaves a table alone that has a source; the others become empty ones.
        assets_.All().try_emplace(Lower(name), Asset{name, Lower(name), stem, stem, "{}"});
      }
    }
    Asset& language = assets_.All().at(Lower(kTexts));
    language.bytes = WithoutComments(std::move(language.bytes));
    // With exceptions off, broken JSON gives a discarded value, which is no object either.
    texts_ = Json::parse(language.bytes, nullptr, false);
    if (!texts_.is_object()) return;  // the check of its syntax tells why

    for (auto& [path, asset] : assets_.All())
      if (path.starts_with(kTables) && path.ends_with(".json") && &asset != &language) WriteOut(asset);
    if (std::filesystem::exists(texts)) {
      // The set sorts the files, since a directory lists them in no fixed order. The order of the
      // texts, and which of two equal keys is reported, thus stay the same from run to run.
      std::set<std::filesystem::path> files(std::filesystem::directory_iterator(texts), {});
      for (const std::filesystem::path& file : files)
        if (file.extension() == ".json") ReadTexts(file);
    }
    // Has to come last: both the tables and the text files have added to texts_ by now.
    language.bytes = texts_.dump();
  }

 private:
  void Fault(const Place& place, std::string_view what) {
    faults_.Add(place.asset.source.string(), place.line, "row " + place.row + ", " + std::string(what));
  }

  void ReadTexts(const std::filesystem::path& file) {
    // These files are not in the asset tree; wrapped as an asset they can go through the same
    // checks and fault reports.
    Asset asset{file.string(), file.string(), "", file, WithoutComments(ReadFile(file))};
    // Guards the parse below, which would throw on broken syntax.
    if (!CheckSyntax(asset, faults_)) return;
    const auto lines = LinesOf(asset);
    const Json rows = Json::parse(asset.bytes);
    for (const auto& [key, text] : rows.items()) AddText(key, text, {asset, key, LineOf(lines, key, "")});
  }

  /// Enters a text: ["开始", "Start"], or one for all languages.
  void AddText(const std::string& key, const Json& text, const Place& place) {
    const bool pair = text.is_array() && text.size() == 2 && text[0].is_string() && text[1].is_string();
    if (!pair && !text.is_string()) return Fault(place, "a text stands there as [\"Chinese\", \"English\"]");
    const std::string zh = pair ? text[0] : text, en = pair ? text[1] : text;
    // Only reported; the text is still entered. For a key that is already there, the first text
    // stays.
    if (ValuesIn(zh) != ValuesIn(en)) Fault(place, "the languages take different values: " + zh + " / " + en);
    if (texts_.contains(key)) return Fault(place, "the text " + key + " stands there twice");
    // Traditional Chinese is derived from the simplified text, and Japanese gets the English one.
    texts_[key] = {{"id", key}, {"zh", zh}, {"zht", engine::ToTraditional(zh)}, {"en", en}, {"ja", en}};
  }

  using Lines = std::map<std::pair<std::string, std::string>, std::size_t>;
  /// The lines of all rows ("" as the field) and fields. Reports rows that stand there twice.
  Lines LinesOf(const Asset& asset) {
    Lines lines;
    std::string last;
    TableReader reader(asset.bytes);
    for (TableValue value; reader.Next(value);) {
      const std::string row(value.record);
      // Keeps the line of the row's first value. Further values of the same row find the entry
      // already there, so a repeated row is told by the values of another row in between.
      const bool is_new = lines.try_emplace({row, ""}, value.line).second;
      if (!is_new && row != last) Fault({asset, row, value.line}, "it stands there twice");
      lines.try_emplace({row, std::string(value.field)}, value.line);
      last = row;
    }
    return lines;
  }
  static std::size_t LineOf(const Lines& lines, const std::string& row, const std::string& field) {
    const auto found = lines.find({row, field});
    return found == lines.end() ? 1 : found->second;
  }

  void WriteOut(Asset& table) {
    table.bytes = WithoutComments(std::move(table.bytes));
    Json rows = Json::parse(table.bytes, nullptr, false);
    if (!rows.is_object()) return;  // the check of its syntax tells why
    // The table Cfg_Hero_Json looks for the record Cfg_Hero_JsonData. Without a record the fields
    // are taken over unchecked and none are filled in.
    const engine::ClassInfo* record = engine::FindClass(table.key + "Data");
    // Must be read before the bytes are replaced at the end, as the lines are those of the source.
    const Lines lines = LinesOf(table);
    const std::vector<Common> commons = TakeCommons(rows);

    // Every value keeps its line, so that later checks can name it.
    std::string out = "{";
    // The line that the output has reached. It only moves forward: a field whose source lies
    // further up, such as one from "*", is written on the current line.
    std::size_t line = 1;
    std::set<std::pair<std::size_t, std::string>> misfits;  // lists that were reported, by line and field
    const char* comma = "";
    for (const auto& [source_key, row] : rows.items()) {
      if (!row.is_object()) {
        Fault({table, source_key, LineOf(lines, source_key, "")}, "it is no row");
        continue;
      }
      const std::vector<std::string> keys = KeysOf(source_key);
      for (std::size_t i = 0; i < keys.size(); ++i) {
        std::map<std::string, std::string> origins;  // of fields: the source row that gives them
        Json whole = row;
        for (const auto& [field, value] : row.items()) origins[field] = source_key;
        // A field that is already there wins, so the row itself goes before the narrower common
        // rows, and these before "*".
        for (const Common& common : commons) AddCommon(whole, common, keys[i], origins);
        const auto place_of = [&](const std::string& field) {
          return Place{table, keys[i], LineOf(lines, origins[field], field)};
        };
        for (auto& [field, value] : whole.items()) {
          const engine::FieldInfo* info = record ? record->FindField(field) : nullptr;
          // A single row keeps its lists whole; only a range of rows divides them.
          if (keys.size() < 2 || Share(value, i, keys.size(), info, field.starts_with('$'))) continue;
          const Place list{table, source_key, LineOf(lines, origins[field], field)};
          if (misfits.emplace(list.line, field).second)
            Fault(list, fmt::format("{}: {} values for {} rows", field, value.size(), keys.size()));
          // Goes on with the nearest value, or null for an empty list, so that the remaining steps
          // have something to work on.
          value = value.empty() ? Json() : Json(value[std::min(i, value.size() - 1)]);  // one fault is enough
        }

        out += comma + Json(keys[i]).dump() + ":{";
        comma = "";
        Json fields = Json::object();
        for (const auto& [field, value] : whole.items()) {
          if (field.starts_with('$')) continue;
          const Place place = place_of(field);
          const std::size_t count = fields.size();
          // A copy, because the other fields look up their values in `whole` as it was written.
          // The order of the fields in a row therefore does not matter.
          Json own = value;
          Calculate(own, whole, place);
          Enter(fields, record, field, std::move(own), place);
          // Enter adds nothing when it reports a fault, so there is nothing to write.
          if (fields.size() == count) continue;
          for (; line < place.line; ++line) out += '\n';
          const auto& last = std::prev(fields.end());
          // The name comes from `fields`, as a text is entered under its name with "_language"
          // behind it.
          out += comma + Json(last.key()).dump() + ':' + last.value().dump();
          comma = ",";
        }
        if (record) Complete(fields, *record, keys[i], out, comma);
        out += '}';
        comma = ",";
      }
    }
    table.bytes = out + "}\n";
  }

  /// What several rows have in common.
  struct Common {
    std::string key;                            // as it stands there: "*" or "2001..2012*"
    std::optional<std::set<std::string>> rows;  // none: all
    Json fields;
  };

  /// Takes them out of the rows; those for fewer rows come first.
  static std::vector<Common> TakeCommons(Json& rows) {
    std::vector<Common> commons;
    for (const auto& [key, row] : rows.items()) {
      if (!key.ends_with('*') || !row.is_object()) continue;
      Common common{key, {}, row};
      if (key != "*") {
        // Without its '*' the key is a plain key or a range: "2001..2012*" gives twelve rows.
        const auto keys = KeysOf(key.substr(0, key.size() - 1));
        common.rows.emplace(keys.begin(), keys.end());
      }
      // Narrower ones go to the front, so of two that cover the same row the later one in the
      // source is applied first and wins.
      commons.insert(key == "*" ? commons.end() : commons.begin(), std::move(common));
    }
    // Erased only after the loop, since erasing would upset the iteration. From here on they are
    // no longer taken for rows.
    for (const Common& common : commons) rows.erase(common.key);
    return commons;
  }

  static void AddCommon(Json& row, const Common& common, const std::string& key,
                        std::map<std::string, std::string>& origins) {
    if (common.rows && !common.rows->contains(key)) return;
    for (const auto& [field, value] : common.fields.items()) {
      // "name" and "name_language" fill the same field of the record, so a row that gives either
      // one takes neither from the common row.
      const std::string text = field.substr(0, field.rfind("_language"));
      if (row.contains(text) || row.contains(text + "_language")) continue;
      // Braces are still unresolved here, so {key} in a common row becomes the key of each row
      // that takes it.
      row[field] = value;
      origins[field] = common.key;
    }
  }

  /// "1001..1020" into the keys from the one to the other, "10010..10200+10" into every tenth.
  static std::vector<std::string> KeysOf(const std::string& key) {
    int first = 0, last = 0, step = 1;
    const char *at = key.data(), *end = at + key.size();
    // Takes the given prefix and the number behind it, and moves `at` past both.
    const auto read = [&](std::string_view before, int& number) {
      if (!std::string_view(at, end).starts_with(before)) return false;
      const auto result = std::from_chars(at + before.size(), end, number);
      at = result.ptr;
      return result.ec == std::errc();
    };
    // Anything that is not a range from start to end stays one key as it is, such as "1001" or a
    // name.
    if (!read("", first) || !read("..", last) || (at != end && !read("+", step)) || at != end || step < 1)
      return {key};
    std::vector<std::string> keys;
    // Both ends count: "10010..10200+10" gives 20 keys. A range that runs backwards gives none.
    for (int i = first; i <= last; i += step) keys.push_back(std::to_string(i));
    return keys;
  }

  /// The share of row `i` in what a range of rows is given: its own number of a list, or one on the way from
  /// the first to the last. False: the list is too long or too short.
  static bool Share(Json& value, std::size_t i, std::size_t count, const engine::FieldInfo* field,
                    bool is_helper) {
    // A field that is a list in the record takes the whole list for each row. Unknown fields stay
    // too, except helpers with $, which need exactly one value for each row.
    if (!value.is_array() || (!is_helper && (!field || field->type->kind == Kind::List))) return true;
    if (value.size() == count) {
      value = Json(value[i]);
    } else if (field && value.size() == 2 && value[0].is_number() && value[1].is_number()) {
      const double from = value[0], to = value[1];
      // [30, 48] over four rows gives 30, 36, 42 and 48. The caller asks only for two rows or
      // more, otherwise this would divide by zero.
      const double share = from + (to - from) * static_cast<double>(i) / static_cast<double>(count - 1);
      if (field->type->kind == Kind::Float)
        value = share;
      else
        value = std::lround(share);
    } else {
      return false;
    }
    return true;
  }

  /// Puts a value into the form that its field has, and a text into the table of texts.
  void Enter(Json& fields, const engine::ClassInfo* record, const std::string& field, Json value,
             const Place& place) {
    if (!record) {
      fields[field] = std::move(value);
      return;
    }
    if (const engine::FieldInfo* info = record->FindField(field)) {
      // Fit may rewrite the value, for instance a calculated "1001" into the number, so it has to
      // run before the value is moved.
      if (Fit(value, *info->type))
        fields[field] = std::move(value);
      else
        Fault(place, field + ": " + value.dump() + " does not fit");
    } else if (record->FindField(field + "_language")) {
      const std::string_view name = record->name;  // Cfg_Hero_JsonData
      // Cuts off "Cfg_" with 4 letters and "_JsonData" with 9. The field hero_name in row 1001
      // gets the key Hero_1001_hero_name.
      const std::string key = std::string(name.substr(4, name.size() - 13)) + '_' + place.row + '_' + field;
      // An empty text gets no entry, and its field stays empty instead of naming a key.
      if (value != "") AddText(key, value, place);
      fields[field + "_language"] = value == "" ? "" : key;
    } else {
      Fault(place, "there is no field " + field);
    }
  }

  static bool Fit(Json& value, const engine::TypeInfo& type) {
    switch (type.kind) {
      case Kind::String:
        if (value.is_number()) value = value.dump();
        return value.is_string();
      case Kind::List:
        // Fits each element in place, so a list of numbers may hold calculated strings as well.
        return value.is_array() &&
               std::ranges::all_of(value, [&](Json& element) { return Fit(element, *type.element); });
      default:
        if (value.is_string()) {
          const std::string text = value;
          double number = 0;
          const char* end = text.data() + text.size();
          // The whole string has to be a number. Calculated values arrive here as strings.
          if (text.empty() || std::from_chars(text.data(), end, number).ptr != end) return false;
          // Whole numbers are stored as integers, so that they are written as 1001 and not as
          // 1001.0.
          if (number == std::trunc(number))
            value = static_cast<std::int64_t>(number);
          else
            value = number;
        }
        return value.is_number();
    }
  }

  /// Replaces {key}, {field} and what is calculated with them. Other braces stay, such as {0}.
  void Calculate(Json& value, const Json& row, const Place& place) {
    if (value.is_array())
      for (Json& element : value) Calculate(element, row, place);
    if (!value.is_string()) return;
    std::string text = value;
    int steps = 0;  // fields may name others, but not themselves
    // The search goes on at the same place after a replacement, so braces inside an inserted value
    // are resolved as well.
    for (std::size_t at = text.find('{'); at != text.npos; at = text.find('{', at)) {
      const std::size_t end = text.find('}', at);
      if (end == text.npos) break;
      std::string_view sum = std::string_view(text).substr(at + 1, end - at - 1);
      const std::string name(sum.substr(0, sum.find_first_of("/%*+-")));
      // Steps over a brace that names no field, so {0} stays for the game to fill.
      if (name != "key" && !row.contains(name)) {
        ++at;
        continue;
      }
      if (++steps > 50) return Fault(place, "this names itself: " + text);
      const Json& field = name == "key" ? Json(place.row) : row[name];
      std::string result = field.is_string() ? field.get<std::string>() : field.dump();
      sum.remove_prefix(name.size());
      int number = 0;
      // Stays 0 when the value does not begin with a number.
      if (!sum.empty()) std::from_chars(result.data(), result.data() + result.size(), number);
      // Each round takes one operator from the front, with whole numbers and no precedence:
      // "{key/100%10}" for key 1234 gives 12, then 2.
      while (!sum.empty()) {
        // Turns the sum reached so far into seconds: in row 1, "{key+682 months}" means month 683,
        // December 2026.
        if (sum.starts_with(kMonths)) {
          result = std::to_string(number = BeginOfMonth(number));
          sum.remove_prefix(kMonths.size());
          continue;
        }
        int operand = 0;
        const auto read = std::from_chars(sum.data() + 1, sum.data() + sum.size(), operand);
        // Zero is refused for every operator, which keeps / and % from dividing by it.
        if (read.ec != std::errc() || operand == 0) return Fault(place, "this cannot be calculated: " + text);
        switch (sum[0]) {
          case '/':
            number /= operand;
            break;
          case '%':
            number %= operand;
            break;
          case '*':
            number *= operand;
            break;
          case '+':
            number += operand;
            break;
          default:
            number -= operand;
            break;
        }
        sum.remove_prefix(static_cast<std::size_t>(read.ptr - sum.data()));
        result = std::to_string(number);
      }
      text.replace(at, end + 1 - at, result);
    }
    value = std::move(text);
  }

  /// The key, and 0 for all numbers that the row does not give.
  static void Complete(const Json& fields, const engine::ClassInfo& record, const std::string& key,
                       std::string& out, const char* comma) {
    // Missing lists and texts are left out rather than filled. The first field of the record
    // counts as the key, written in quotes if it is a text and as the bare key otherwise.
    for (const engine::FieldInfo& field : record.fields) {
      const std::string name(field.name);
      if (fields.contains(name)) continue;
      const bool is_text = field.type->kind == Kind::String;
      const bool is_key = &field == &record.fields.front();
      if (field.type->kind == Kind::List || (is_text && !is_key)) continue;
      out += comma + Json(name).dump() + ':' + (is_key ? is_text ? Json(key).dump() : key : "0");
      comma = ",";
    }
  }

  AssetTree& assets_;
  Faults& faults_;
  // Starts with the rows of the language table itself, so a text that repeats one of their keys is
  // reported.
  Json texts_;
};

}  // namespace

void WriteOutTables(AssetTree& assets, const std::filesystem::path& texts, Faults& faults) {
  Writer(assets, faults).Run(texts);
}

}  // namespace pack
