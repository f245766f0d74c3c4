/*
 * Fills the records of a config table from parsed JSON, led by the field descriptions of the
 * record type. ReadRecords walks the rows and has the sink add a record for each, writes the
 * fields into its memory, checks what was left out and lets the sink enter it. The other functions
 * run the callbacks of a finished table, keep records alive and scale font sizes in texts.
 */
#include "config/cfg_file_base.h"

#include <fmt/format.h>

#include <charconv>
#include <cstring>
#include <mutex>

#include "config/cfg_json.h"
#include "foundation/constant.h"

namespace Game {

DESCRIBED(CfgFileBase)

namespace {

using engine::FieldInfo;
using engine::Kind;
using simdjson::dom::element;

/// Numbers are cut toward zero.
int32_t Integer(element json) {
  const double number = json.get_double();  // holds every whole number of 32 bits
  // Both bounds lie one outside the range, since the fraction is cut off afterwards: 2147483647.9
  // passes and gives 2147483647, while 2147483648 throws. The negated test also refuses NaN.
  // Casting such values would be undefined.
  if (!(number > -2147483649.0 && number < 2147483648.0)) throw std::runtime_error("a number out of range");
  return static_cast<int32_t>(number);
}

void ReadValue(element json, const engine::TypeInfo& type, void* out) {
  switch (type.kind) {
    case Kind::Int32: {
      const int32_t number = Integer(json);
      std::memcpy(out, &number, sizeof number);
      break;
    }
    case Kind::Float: {
      const auto number = static_cast<float>(double(json.get_double()));
      std::memcpy(out, &number, sizeof number);
      break;
    }
    case Kind::String:
      *static_cast<std::string*>(out) = std::string(std::string_view(json.get_string()));
      break;
    default:
      throw std::logic_error("tables hold numbers, texts and lists of them");
  }
}

/// Room for one more even in an empty list: that tells it from one that the file leaves out.
void OpenList(const engine::TypeInfo& type, void* list) {
  switch (type.kind) {
    case Kind::Int32:
      static_cast<std::vector<int>*>(list)->reserve(4);
      break;
    case Kind::Float:
      static_cast<std::vector<float>*>(list)->reserve(4);
      break;
    default:
      static_cast<std::vector<std::string>*>(list)->reserve(1);
      break;
  }
}

void ReadField(element json, const FieldInfo& field, void* record) {
  void* out = field.In(record);
  if (field.type->kind != Kind::List) return ReadValue(json, *field.type, out);
  const engine::TypeInfo& type = *field.type->element;
  OpenList(type, out);
  for (element item : json.get_array()) ReadValue(item, type, field.type->append(out));
}

}  // namespace

void CfgFileBase::ReadRecords(CfgJson& json, const engine::ClassInfo& type, const Sink& sink) {
  const std::span<const FieldInfo> fields = type.fields;
  // Comparing numbers saves clearing this for each record; they start at 1, so the initial 0
  // matches none.
  std::vector<uint32_t> seen(fields.size(), 0);  // number of the last record that had the field
  uint32_t number = 0;
  const FieldInfo* reading = nullptr;
  try {
    const simdjson::dom::object rows = json.root.get_object();
    sink.expect(sink.self, rows.size());
    for (const auto& member : rows) {
      void* record = sink.add(sink.self);
      ++number;
      reading = nullptr;
      size_t next = 0;  // files keep the order of the fields as a rule
      for (const auto& [key, content] : member.value.get_object()) {
        // Tries the field after the last one found, so a row in the usual order needs one
        // comparison per key. Any other key is searched from the start, and an unknown one is
        // skipped without moving the expected place.
        size_t at = next;
        if (at >= fields.size() || fields[at].name != key)
          for (at = 0; at < fields.size() && fields[at].name != key;) ++at;
        if (at == fields.size()) continue;
        reading = &fields[at];
        ReadField(content, fields[at], record);
        seen[at] = number;
        next = at + 1;
      }
      reading = nullptr;
      bool key_given = false;
      for (size_t i = 0; i < fields.size(); ++i) {
        if (seen[i] == number) {
          // The key field is known by its offset in the record; the sink is told whether the row
          // itself held it.
          key_given |= fields[i].offset == sink.key_offset;
          continue;
        }
        const Kind kind = fields[i].type->kind;
        // Texts and lists may be left out and stay as the sink made them, but a missing number
        // ends the reading.
        if (kind != Kind::String && kind != Kind::List)
          throw std::runtime_error(fmt::format("record {} lacks {}", number, fields[i].name));
      }
      sink.enter(sink.self, key_given);
    }
  } catch (const simdjson::simdjson_error& error) {
    // Puts the record number, counted from 1, and the field being read before the parser's
    // message. Other exceptions, such as the one from Integer, pass unchanged.
    throw std::runtime_error(fmt::format("record {}{}{}: {}", number, reading ? ", " : "",
                                         reading ? reading->name : "", error.what()));
  }
}

bool CfgFileBase::Init(CfgJson*) {
  Finish();
  return true;
}

void CfgFileBase::Finish() {
  for (const auto& callback : finishInitCallback) callback();
}

void CfgFileBase::Keep(std::shared_ptr<void> records) {
  static std::mutex mutex;
  // Allocated once and never deleted, so the records outlast even the destructors of static
  // objects.
  static auto& kept = *new std::vector<std::shared_ptr<void>>;
  const std::lock_guard lock(mutex);
  kept.push_back(std::move(records));
}

// Doubles the font sizes if the constant asks for it: 20 becomes 40. A size of 50% stays as it is,
// since the digits must be followed directly by the closing bracket.
std::string CfgFileBase::ReplaceRichTextFontSize(std::string_view text) {
  constexpr std::string_view tag = "<size=";
  std::string result;
  if (Constant::AutoScaleTextComponent) {
    for (size_t at = text.find(tag); at != text.npos; at = text.find(tag)) {
      const size_t digits = at + tag.size();
      size_t end = digits;
      while (end < text.size() && text[end] >= '0' && text[end] <= '9') ++end;
      result += text.substr(0, digits);
      int size = 0;
      const bool is_tag = end > digits && end < text.size() && text[end] == '>';
      if (is_tag) {
        std::from_chars(text.data() + digits, text.data() + end, size);
        // Widened first, as twice a large int would overflow.
        result += std::to_string(int64_t{size} * 2);
      } else {
        result += text.substr(digits, end - digits);
      }
      // Drops what is already copied, so the next search starts behind this number.
      text.remove_prefix(end);
    }
  }
  return result.append(text);
}

}  // namespace Game
