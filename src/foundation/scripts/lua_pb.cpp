/*
 * Gives scripts the modules "pb", "pb.io", "pb.conv", "pb.buffer" and "pb.slice", built on
 * protobuf's descriptors and reflection. OpenPb makes one Types object per state and ties it to
 * every function as an upvalue. The load function adds schema files to it; encode and decode look
 * a message type up there, then Fill and PushMessage walk the schema field by field between Lua
 * tables and a dynamic message. Errors are thrown with Fail and become script errors in GuardedPb.
 * A type must be loaded before use unless the program has it itself.
 */
#include "foundation/scripts/lua_pb.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/wire_format_lite.h>

#include <bit>
#include <charconv>
#include <cmath>
#include <limits>
#include <lua.hpp>
#include <memory>
#include <stdexcept>
#include <string>

namespace Game {

namespace {

namespace pb = google::protobuf;
using pb::FieldDescriptor;
using pb::internal::WireFormatLite;

// 2 to the power of 53. From there on a double no longer holds every whole number, so PushWhole
// hands larger ones over as text.
constexpr double kMostExactNumber = 9007199254740992.0;
constexpr int kDeepestMessage = 64;
constexpr const char* kTypesName = "Wendmark.Types";

// An exception, unlike a Lua error raised by a jump, runs the destructors of the callers' strings
// and messages on its way to GuardedPb.
[[noreturn]] void Fail(const std::string& what) {
  throw std::runtime_error(what);
}

/// The schema files that the scripts have loaded, over those of the program.
struct Types {
  // Members die in reverse order, so the factory goes before the pool whose descriptors it uses.
  std::unique_ptr<pb::DescriptorPool> pool = std::make_unique<pb::DescriptorPool>();
  std::unique_ptr<pb::DynamicMessageFactory> factory = std::make_unique<pb::DynamicMessageFactory>();

  void Clear() {
    factory = std::make_unique<pb::DynamicMessageFactory>();  // before the pool that the old one knows
    pool = std::make_unique<pb::DescriptorPool>();
  }

  template <class Find>
  auto FindIn(std::string_view name, Find find) const {
    // ".Protocol.CAwardMsg" and "Protocol.CAwardMsg" are the same type. The loaded schema is asked
    // first, so it hides a type of the program with the same name.
    if (name.starts_with('.')) name.remove_prefix(1);
    const auto* loaded = find(*pool, std::string(name));
    return loaded ? loaded : find(*pb::DescriptorPool::generated_pool(), std::string(name));
  }
  const pb::Descriptor* Message(std::string_view name) const {
    return FindIn(name, [](const pb::DescriptorPool& in, const std::string& key) {
      return in.FindMessageTypeByName(key);
    });
  }
  const pb::EnumDescriptor* Enum(std::string_view name) const {
    return FindIn(name, [](const pb::DescriptorPool& in, const std::string& key) {
      return in.FindEnumTypeByName(key);
    });
  }

  /// Also what a file stands on, when only the program has it.
  void Need(const std::string& file) {
    // This pool is separate from that of the program, so the file is copied over. Its own
    // dependencies go first, because BuildFile accepts a file only when all that it imports is
    // there.
    if (pool->FindFileByName(file)) return;
    const pb::FileDescriptor* known = pb::DescriptorPool::generated_pool()->FindFileByName(file);
    if (!known) Fail("the schema file " + file + " is missing");
    for (int i = 0; i < known->dependency_count(); ++i) Need(known->dependency(i)->name());
    pb::FileDescriptorProto copy;
    known->CopyTo(&copy);
    pool->BuildFile(copy);
  }
  void Load(std::string_view bytes) {
    pb::FileDescriptorSet set;
    if (!set.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) Fail("these are no schema files");
    // A file must come after those that it imports: Need looks in the pool and in the program, not
    // further on in the set. Files built before a failure stay loaded.
    for (const pb::FileDescriptorProto& file : set.file()) {
      // A second file of a known name is passed over, even with other contents; only Clear makes
      // room for it.
      if (pool->FindFileByName(file.name())) continue;
      for (const std::string& other : file.dependency()) Need(other);
      if (!pool->BuildFile(file)) Fail("the schema file " + file.name() + " cannot be used");
    }
  }
};

// Works only inside functions that Enter registered, since they carry the userdata as their first
// upvalue.
Types& TypesOf(lua_State* lua) {
  return **static_cast<Types**>(lua_touserdata(lua, lua_upvalueindex(1)));
}

// The view points into Lua's own string, so the value must stay on the stack while the view is
// used. A number at the index is turned into text in place.
std::string_view BytesAt(lua_State* lua, int index) {
  size_t size = 0;
  const char* text = luaL_checklstring(lua, index, &size);
  return {text, size};
}

/// Without its fraction; 0 for what no whole number can hold.
int64_t WholeAt(lua_State* lua, int index) {
  // 2.9 gives 2 and -2.9 gives -2. NaN and 1e300 fail the comparison and give 0; converting them
  // directly would be undefined.
  const double number = luaL_checknumber(lua, index);
  return std::abs(number) < 0x1p63 ? static_cast<int64_t>(number) : 0;
}

void PushText(lua_State* lua, std::string_view text) {
  lua_pushlstring(lua, text.data(), text.size());
}

template <class T>
void PushWhole(lua_State* lua, T number) {
  // 5 goes out as a number, 9007199254740993 as text. As a double the latter rounds to exactly the
  // limit, so only a strict "less than" keeps it out.
  if (std::abs(static_cast<double>(number)) < kMostExactNumber)
    lua_pushnumber(lua, static_cast<double>(number));
  else
    PushText(lua, std::to_string(number));
}

template <class T>
T TakeWhole(lua_State* lua, int index, const FieldDescriptor& field) {
  if (lua_type(lua, index) == LUA_TNUMBER) {
    const double number = lua_tonumber(lua, index);
    // The upper bound is a power of two, 2147483648 for int32_t, and is itself excluded: the
    // largest 64-bit value would round up as a double and let an overflow through. 2147483647.5
    // still passes and loses its fraction.
    if (number >= static_cast<double>(std::numeric_limits<T>::min()) &&
        number < std::ldexp(1.0, std::numeric_limits<T>::digits))
      return static_cast<T>(number);
  } else if (lua_type(lua, index) == LUA_TSTRING) {
    const std::string_view text = BytesAt(lua, index);
    T number = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), number).ptr == text.data() + text.size())
      return number;
  }
  Fail(field.full_name() + ": this is no number for it");
}

// --- tables to messages

void Fill(lua_State* lua, int table, pb::Message& message, int depth);

/// Sets or, for repeated fields, adds the value at `index`.
void FillField(lua_State* lua, int index, pb::Message& message, const FieldDescriptor& field, int depth) {
  const pb::Reflection& reflection = *message.GetReflection();
  const bool add = field.is_repeated();
  const auto put = [&](auto set, auto append, const auto& value) {
    add ? (reflection.*append)(&message, &field, value) : (reflection.*set)(&message, &field, value);
  };
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return put(&pb::Reflection::SetInt32, &pb::Reflection::AddInt32, TakeWhole<int32_t>(lua, index, field));
    case FieldDescriptor::CPPTYPE_INT64:
      return put(&pb::Reflection::SetInt64, &pb::Reflection::AddInt64, TakeWhole<int64_t>(lua, index, field));
    case FieldDescriptor::CPPTYPE_UINT32:
      return put(&pb::Reflection::SetUInt32, &pb::Reflection::AddUInt32,
                 TakeWhole<uint32_t>(lua, index, field));
    case FieldDescriptor::CPPTYPE_UINT64:
      return put(&pb::Reflection::SetUInt64, &pb::Reflection::AddUInt64,
                 TakeWhole<uint64_t>(lua, index, field));
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return put(&pb::Reflection::SetDouble, &pb::Reflection::AddDouble, lua_tonumber(lua, index));
    case FieldDescriptor::CPPTYPE_FLOAT:
      return put(&pb::Reflection::SetFloat, &pb::Reflection::AddFloat,
                 static_cast<float>(lua_tonumber(lua, index)));
    case FieldDescriptor::CPPTYPE_BOOL:
      // As everywhere in Lua, only nil and false are false; 0 sets the flag.
      return put(&pb::Reflection::SetBool, &pb::Reflection::AddBool, lua_toboolean(lua, index) != 0);
    case FieldDescriptor::CPPTYPE_ENUM: {
      // A text is tried as a name first. If no value has that name, TakeWhole reads it as a
      // number, so "3" works and a misspelt name fails.
      const pb::EnumValueDescriptor* named =
          lua_type(lua, index) == LUA_TSTRING
              ? field.enum_type()->FindValueByName(std::string(BytesAt(lua, index)))
              : nullptr;
      return put(&pb::Reflection::SetEnumValue, &pb::Reflection::AddEnumValue,
                 named ? named->number() : TakeWhole<int32_t>(lua, index, field));
    }
    case FieldDescriptor::CPPTYPE_STRING: {
      if (!lua_isstring(lua, index)) Fail(field.full_name() + ": a text is expected");
      lua_pushvalue(lua, index);  // turning a number into a text must not touch the table's own value
      const std::string text(BytesAt(lua, -1));
      lua_pop(lua, 1);
      return add ? reflection.AddString(&message, &field, text)
                 : reflection.SetString(&message, &field, text);
    }
    case FieldDescriptor::CPPTYPE_MESSAGE:
      // An empty table is enough to make the part present, since AddMessage or MutableMessage
      // creates it before Fill looks for its fields.
      if (!lua_istable(lua, index)) Fail(field.full_name() + ": a table is expected");
      Fill(lua, index,
           add ? *reflection.AddMessage(&message, &field) : *reflection.MutableMessage(&message, &field),
           depth + 1);
  }
}

void FillMap(lua_State* lua, int table, pb::Message& message, const FieldDescriptor& field, int depth) {
  const pb::Descriptor& entry = *field.message_type();
  // Reflection shows a map as repeated entries with a key and a value. In each round lua_next
  // leaves the table's key at `value - 1` and what belongs to it at `value`.
  for (lua_pushnil(lua); lua_next(lua, table); lua_pop(lua, 1)) {
    pb::Message& row = *message.GetReflection()->AddMessage(&message, &field);
    const int value = lua_gettop(lua);
    // lua_next needs its key unchanged to go on, and reading a number as text would change it, so
    // the copy at `value + 1` is read.
    lua_pushvalue(lua, value - 1);
    FillField(lua, value + 1, row, *entry.map_key(), depth + 1);
    lua_pop(lua, 1);
    FillField(lua, value, row, *entry.map_value(), depth + 1);
  }
}

void Fill(lua_State* lua, int table, pb::Message& message, int depth) {
  // Each level leaves values on the Lua stack, which grants a C function only a few slots by
  // itself.
  if (depth > kDeepestMessage || !lua_checkstack(lua, 8)) Fail("the table is nested too deeply");
  const pb::Descriptor& type = *message.GetDescriptor();
  // The schema leads, not the table: keys that name no field are ignored, and a field that is nil
  // stays unset.
  for (int i = 0; i < type.field_count(); ++i) {
    const FieldDescriptor& field = *type.field(i);
    lua_getfield(lua, table, field.name().c_str());
    const int value = lua_gettop(lua);
    if (lua_isnil(lua, value)) {
    } else if (!field.is_repeated()) {
      FillField(lua, value, message, field, depth);
    } else if (!lua_istable(lua, value)) {
      Fail(field.full_name() + ": a table is expected");
    } else if (field.is_map()) {
      FillMap(lua, value, message, field, depth);
    } else {
      const int count = static_cast<int>(lua_objlen(lua, value));
      for (int row = 1; row <= count; ++row) {
        lua_rawgeti(lua, value, row);
        FillField(lua, value + 1, message, field, depth);
        lua_pop(lua, 1);
      }
    }
    lua_pop(lua, 1);
  }
}

// --- messages to tables

void PushMessage(lua_State* lua, const pb::Message& message, int depth);

/// The value, or the `row`-th of a repeated field.
void PushField(lua_State* lua, const pb::Message& message, const FieldDescriptor& field, int row, int depth) {
  const pb::Reflection& reflection = *message.GetReflection();
  const auto get = [&](auto single, auto repeated) {
    return row < 0 ? (reflection.*single)(message, &field) : (reflection.*repeated)(message, &field, row);
  };
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return PushWhole(lua, get(&pb::Reflection::GetInt32, &pb::Reflection::GetRepeatedInt32));
    case FieldDescriptor::CPPTYPE_INT64:
      return PushWhole(lua, get(&pb::Reflection::GetInt64, &pb::Reflection::GetRepeatedInt64));
    case FieldDescriptor::CPPTYPE_UINT32:
      return PushWhole(lua, get(&pb::Reflection::GetUInt32, &pb::Reflection::GetRepeatedUInt32));
    case FieldDescriptor::CPPTYPE_UINT64:
      return PushWhole(lua, get(&pb::Reflection::GetUInt64, &pb::Reflection::GetRepeatedUInt64));
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return lua_pushnumber(lua, get(&pb::Reflection::GetDouble, &pb::Reflection::GetRepeatedDouble));
    case FieldDescriptor::CPPTYPE_FLOAT:
      return lua_pushnumber(lua, get(&pb::Reflection::GetFloat, &pb::Reflection::GetRepeatedFloat));
    case FieldDescriptor::CPPTYPE_BOOL:
      return lua_pushboolean(lua, get(&pb::Reflection::GetBool, &pb::Reflection::GetRepeatedBool));
    case FieldDescriptor::CPPTYPE_ENUM: {
      // A number without a name in the schema is passed on as a number. FillField accepts both
      // forms, so a decoded table can be encoded again.
      const int number = get(&pb::Reflection::GetEnumValue, &pb::Reflection::GetRepeatedEnumValue);
      const pb::EnumValueDescriptor* named = field.enum_type()->FindValueByNumber(number);
      return named ? PushText(lua, named->name()) : lua_pushnumber(lua, number);
    }
    case FieldDescriptor::CPPTYPE_STRING: {
      std::string held;
      return PushText(lua, row < 0 ? reflection.GetStringReference(message, &field, &held)
                                   : reflection.GetRepeatedStringReference(message, &field, row, &held));
    }
    case FieldDescriptor::CPPTYPE_MESSAGE:
      return PushMessage(lua,
                         row < 0 ? reflection.GetMessage(message, &field)
                                 : reflection.GetRepeatedMessage(message, &field, row),
                         depth + 1);
  }
}

void PushMessage(lua_State* lua, const pb::Message& message, int depth) {
  if (depth > kDeepestMessage || !lua_checkstack(lua, 8)) Fail("the message is nested too deeply");
  const pb::Reflection& reflection = *message.GetReflection();
  const pb::Descriptor& type = *message.GetDescriptor();
  lua_createtable(lua, 0, type.field_count());
  for (int i = 0; i < type.field_count(); ++i) {
    const FieldDescriptor& field = *type.field(i);
    if (field.is_repeated()) {
      const int count = reflection.FieldSize(message, &field);
      // Made even when there are no rows, so scripts can walk a list or map without testing for
      // nil.
      lua_createtable(lua, field.is_map() ? 0 : count, 0);
      for (int row = 0; row < count; ++row) {
        if (field.is_map()) {
          const pb::Message& entry = reflection.GetRepeatedMessage(message, &field, row);
          // An entry's key and value are single fields, hence the row -1. Both then lie above the
          // map's table, as lua_rawset expects.
          PushField(lua, entry, *field.message_type()->map_key(), -1, depth + 1);
          PushField(lua, entry, *field.message_type()->map_value(), -1, depth + 1);
          lua_rawset(lua, -3);
        } else {
          PushField(lua, message, field, row, depth);
          lua_rawseti(lua, -2, row + 1);
        }
      }
    } else if (field.has_presence() && !reflection.HasField(message, &field)) {
      // Nothing has been pushed yet, so leaving here keeps the stack even. The script sees nil,
      // while an unset field without presence shows its default.
      continue;
    } else {
      PushField(lua, message, field, -1, depth);
    }
    lua_setfield(lua, -2, field.name().c_str());
  }
}

// --- the functions of "pb"

std::unique_ptr<pb::Message> NewMessage(lua_State* lua, std::string_view name) {
  // The prototype belongs to the factory, so the message must be gone before Types::Clear replaces
  // that.
  Types& types = TypesOf(lua);
  const pb::Descriptor* type = types.Message(name);
  if (!type) Fail("there is no message " + std::string(name));
  return std::unique_ptr<pb::Message>(types.factory->GetPrototype(type)->New());
}

int Load(lua_State* lua) {
  TypesOf(lua).Load(BytesAt(lua, 1));
  lua_pushboolean(lua, true);
  // The second result is the position behind the last byte, 11 for 10 bytes. Bad input raises an
  // error instead of returning false.
  PushWhole(lua, BytesAt(lua, 1).size() + 1);
  return 2;
}

int Encode(lua_State* lua) {
  const std::string_view name = BytesAt(lua, 1);
  luaL_checktype(lua, 2, LUA_TTABLE);
  const auto message = NewMessage(lua, name);
  Fill(lua, 2, *message, 0);
  PushText(lua, message->SerializeAsString());
  return 1;
}

int Decode(lua_State* lua) {
  const std::string_view name = BytesAt(lua, 1);
  // Without bytes the message is parsed from nothing and so holds its defaults.
  const std::string_view bytes = lua_isnoneornil(lua, 2) ? std::string_view() : BytesAt(lua, 2);
  const auto message = NewMessage(lua, name);
  if (!message->ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
    Fail("these bytes are no " + std::string(name));
  PushMessage(lua, *message, 0);
  return 1;
}

int Defaults(lua_State* lua) {
  const auto message = NewMessage(lua, BytesAt(lua, 1));
  PushMessage(lua, *message, 0);
  return 1;
}

int Type(lua_State* lua) {
  const std::string_view name = BytesAt(lua, 1);
  const pb::Descriptor* message = TypesOf(lua).Message(name);
  // An enum is looked for only when no message has the name. An unknown name gives no results at
  // all.
  const pb::EnumDescriptor* values = message ? nullptr : TypesOf(lua).Enum(name);
  if (!message && !values) return 0;
  PushText(lua, message ? message->full_name() : values->full_name());
  PushText(lua, message ? message->name() : values->name());
  PushText(lua, !message ? "enum" : message->options().map_entry() ? "map" : "message");
  return 3;
}

/// The number of a named value, or the name of a number.
int EnumValue(lua_State* lua) {
  const pb::EnumDescriptor* type = TypesOf(lua).Enum(BytesAt(lua, 1));
  if (!type) return 0;
  // A number given as text counts as a name. An unknown type returns nothing, an unknown value
  // nil.
  if (lua_type(lua, 2) == LUA_TNUMBER) {
    const pb::EnumValueDescriptor* value = type->FindValueByNumber(static_cast<int>(WholeAt(lua, 2)));
    value ? PushText(lua, value->name()) : lua_pushnil(lua);
  } else {
    const pb::EnumValueDescriptor* value = type->FindValueByName(std::string(BytesAt(lua, 2)));
    value ? lua_pushnumber(lua, value->number()) : lua_pushnil(lua);
  }
  return 1;
}

/// Name, number, type and "optional" or "repeated".
int Field(lua_State* lua) {
  const pb::Descriptor* type = TypesOf(lua).Message(BytesAt(lua, 1));
  const FieldDescriptor* field = nullptr;
  if (type)
    field = lua_type(lua, 2) == LUA_TNUMBER ? type->FindFieldByNumber(static_cast<int>(WholeAt(lua, 2)))
                                            : type->FindFieldByName(std::string(BytesAt(lua, 2)));
  if (!field) return 0;
  PushText(lua, field->name());
  lua_pushnumber(lua, field->number());
  PushText(lua, field->message_type() ? field->message_type()->full_name()
                : field->enum_type()  ? field->enum_type()->full_name()
                                      : field->type_name());
  PushText(lua, field->is_repeated() ? "repeated" : "optional");
  return 4;
}

/// The names of a message's fields, in the order of the schema.
int Fields(lua_State* lua) {
  const pb::Descriptor* type = TypesOf(lua).Message(BytesAt(lua, 1));
  lua_newtable(lua);
  for (int i = 0; type && i < type->field_count(); ++i) {
    PushText(lua, type->field(i)->name());
    lua_rawseti(lua, -2, i + 1);
  }
  return 1;
}

int Clear(lua_State* lua) {
  TypesOf(lua).Clear();
  return 0;
}

int ToHex(lua_State* lua) {
  std::string text;
  // Unsigned, or bytes from 128 on could give a negative index. 31 becomes "1F": 31 >> 4 is 1, 31
  // & 15 is 15.
  for (const unsigned char byte : BytesAt(lua, 1)) {
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  }
  PushText(lua, text);
  return 1;
}

int FromHex(lua_State* lua) {
  std::string bytes;
  // Holds the first digit of a pair, or -1 between pairs. For "1F" it becomes 1, then 1 << 4 | 15
  // adds the byte 31. Other characters are skipped, so "1F 2A" works, and a lone last digit is
  // dropped.
  int half = -1;
  for (const char digit : BytesAt(lua, 1)) {
    const int value = digit >= '0' && digit <= '9'   ? digit - '0'
                      : digit >= 'a' && digit <= 'f' ? digit - 'a' + 10
                      : digit >= 'A' && digit <= 'F' ? digit - 'A' + 10
                                                     : -1;
    if (value < 0) continue;
    if (half >= 0) bytes += static_cast<char>(half << 4 | value);
    half = half >= 0 ? -1 : value;
  }
  PushText(lua, bytes);
  return 1;
}

// --- "pb.buffer" and "pb.slice": single values in the form of the wire. A letter of the format names each:
//   v u i: whole numbers; j: signed ones in zigzag form; b: flag; d q: 4 and 8 fixed bytes; f F: float and
//   double; s: text with its length before it; c: bytes as they are

int Pack(lua_State* lua) {
  const std::string_view format = BytesAt(lua, 1);
  std::string bytes;
  {
    // The inner block ends both streams before `bytes` is read; the coded stream gives back the
    // unused rest of its buffer when it is destroyed. pack("vs", 300, "ab") yields AC 02 for the
    // number, then 02 61 62.
    pb::io::StringOutputStream stream(&bytes);
    pb::io::CodedOutputStream out(&stream);
    for (size_t i = 0; i < format.size(); ++i) {
      const int at = static_cast<int>(i) + 2;
      switch (format[i]) {
        case 'v':
        case 'u':
        case 'i':
          out.WriteVarint64(static_cast<uint64_t>(WholeAt(lua, at)));
          break;
        case 'j':
          // Zigzag keeps small negative numbers short: -1 becomes 1, and 1 becomes 2.
          out.WriteVarint64(WireFormatLite::ZigZagEncode64(WholeAt(lua, at)));
          break;
        case 'b':
          out.WriteVarint32(lua_toboolean(lua, at));
          break;
        case 'd':
          // Keeps the low 32 bits, so -1 is written as FF FF FF FF; Unpack reads that as
          // 4294967295.
          out.WriteLittleEndian32(static_cast<uint32_t>(WholeAt(lua, at)));
          break;
        case 'q':
          out.WriteLittleEndian64(static_cast<uint64_t>(WholeAt(lua, at)));
          break;
        case 'f':
          out.WriteLittleEndian32(std::bit_cast<uint32_t>(static_cast<float>(luaL_checknumber(lua, at))));
          break;
        case 'F':
          out.WriteLittleEndian64(std::bit_cast<uint64_t>(luaL_checknumber(lua, at)));
          break;
        case 's':
          out.WriteVarint32(static_cast<uint32_t>(BytesAt(lua, at).size()));
          [[fallthrough]];
        case 'c':
          out.WriteString(std::string(BytesAt(lua, at)));
          break;
        default:
          Fail(std::string("unknown format ") + format[i]);
      }
    }
  }
  PushText(lua, bytes);
  return 1;
}

int Unpack(lua_State* lua) {
  const std::string_view bytes = BytesAt(lua, 1);
  const std::string_view format = BytesAt(lua, 2);
  pb::io::CodedInputStream in(reinterpret_cast<const uint8_t*>(bytes.data()), static_cast<int>(bytes.size()));
  const auto check = [](bool read) {
    if (!read) Fail("the bytes end too soon");
  };
  // Every letter leaves one result on the stack, which for a long format is more than a C function
  // may push unasked.
  luaL_checkstack(lua, static_cast<int>(format.size()) + 4, "too many values");
  for (const char letter : format) {
    uint64_t whole = 0;
    uint32_t small = 0;
    switch (letter) {
      case 'v':
      case 'u':
      case 'i':
      case 'j':
      case 'b':
        // All five are one varint on the wire and differ in how it is read: the byte 03 is 3 for
        // 'v', -2 for 'j' and true for 'b'. The ten bytes of -1 give -1 with 'i' but the text
        // "18446744073709551615" with 'v'.
        check(in.ReadVarint64(&whole));
        if (letter == 'b')
          lua_pushboolean(lua, whole != 0);
        else if (letter == 'j')
          PushWhole(lua, WireFormatLite::ZigZagDecode64(whole));
        else if (letter == 'i')
          PushWhole(lua, static_cast<int64_t>(whole));
        else
          PushWhole(lua, whole);
        break;
      case 'd':
      case 'f':
        check(in.ReadLittleEndian32(&small));
        lua_pushnumber(lua, letter == 'f' ? std::bit_cast<float>(small) : static_cast<double>(small));
        break;
      case 'q':
      case 'F':
        check(in.ReadLittleEndian64(&whole));
        letter == 'F' ? lua_pushnumber(lua, std::bit_cast<double>(whole)) : PushWhole(lua, whole);
        break;
      case 's': {
        std::string text;
        // The length is compared with the size of the input before the conversion to int, so a
        // huge one cannot turn negative. ReadString then fails if too few bytes are left.
        check(in.ReadVarint32(&small) && small <= bytes.size() &&
              in.ReadString(&text, static_cast<int>(small)));
        PushText(lua, text);
        break;
      }
      default:
        Fail(std::string("unknown format ") + letter);
    }
  }
  return static_cast<int>(format.size());
}

// --- "pb.conv": the same bits read as another kind of number

int ZigZag(lua_State* lua) {
  // -3 gives 5. The same function serves sint32 and sint64, for a number of 32 bits gives the same
  // result in either width.
  PushWhole(lua, WireFormatLite::ZigZagEncode64(WholeAt(lua, 1)));
  return 1;
}
int UnZigZag(lua_State* lua) {
  PushWhole(lua, WireFormatLite::ZigZagDecode64(static_cast<uint64_t>(WholeAt(lua, 1))));
  return 1;
}
int FloatBits(lua_State* lua) {
  // 1.0 gives 1065353216, the value of its 32 bits; BitsFloat goes the other way.
  lua_pushnumber(lua, std::bit_cast<uint32_t>(static_cast<float>(luaL_checknumber(lua, 1))));
  return 1;
}
int BitsFloat(lua_State* lua) {
  lua_pushnumber(lua, std::bit_cast<float>(static_cast<uint32_t>(WholeAt(lua, 1))));
  return 1;
}

int NoFiles(lua_State* lua) {
  Fail("scripts have no access to files");
}

/// Turns a C++ exception into an error of the script, once everything that it left behind is gone.
template <int (*F)(lua_State*)>
int GuardedPb(lua_State* lua) {
  try {
    return F(lua);
  } catch (const std::exception& error) {
    lua_pushstring(lua, error.what());
  }
  // Called outside the handler, because a jump out of it would leave the exception unreleased.
  return lua_error(lua);
}

// Expects the Types userdata at index 1 of the stack. Each function gets it as its upvalue, and
// the finished table goes where `require` looks first. Leaves the stack as it was.
void Enter(lua_State* lua, const char* name, const luaL_Reg* functions) {
  luaL_findtable(lua, LUA_REGISTRYINDEX, "_LOADED", 16);
  lua_newtable(lua);
  lua_pushvalue(lua, 1);  // the types
  luaL_setfuncs(lua, functions, 1);
  lua_setfield(lua, -2, name);
  lua_pop(lua, 1);
}

}  // namespace

void OpenPb(lua_State* lua) {
  // The userdata must land at index 1, where lua_setmetatable and Enter look for it.
  lua_settop(lua, 0);
  auto** types = static_cast<Types**>(lua_newuserdata(lua, sizeof(Types*)));
  *types = new Types;
  luaL_newmetatable(lua, kTypesName);
  // Runs when no function of the modules refers to the userdata any more, at the latest when the
  // state closes.
  lua_pushcfunction(lua, [](lua_State* state) {
    delete *static_cast<Types**>(lua_touserdata(state, 1));
    return 0;
  });
  lua_setfield(lua, -2, "__gc");
  lua_setmetatable(lua, 1);

  const luaL_Reg core[] = {
      {"load", GuardedPb<Load>},     {"encode", GuardedPb<Encode>},     {"decode", GuardedPb<Decode>},
      {"type", GuardedPb<Type>},     {"enum", GuardedPb<EnumValue>},    {"field", GuardedPb<Field>},
      {"fields", GuardedPb<Fields>}, {"defaults", GuardedPb<Defaults>}, {"clear", GuardedPb<Clear>},
      {"tohex", GuardedPb<ToHex>},   {"fromhex", GuardedPb<FromHex>},   {"pack", GuardedPb<Pack>},
      {"unpack", GuardedPb<Unpack>}, {"loadfile", GuardedPb<NoFiles>},  {nullptr, nullptr}};
  const luaL_Reg files[] = {{"read", GuardedPb<NoFiles>},
                            {"write", GuardedPb<NoFiles>},
                            {"dump", GuardedPb<NoFiles>},
                            {nullptr, nullptr}};
  const luaL_Reg numbers[] = {{"encode_sint32", GuardedPb<ZigZag>},
                              {"encode_sint64", GuardedPb<ZigZag>},
                              {"decode_sint32", GuardedPb<UnZigZag>},
                              {"decode_sint64", GuardedPb<UnZigZag>},
                              {"encode_float", GuardedPb<FloatBits>},
                              {"decode_float", GuardedPb<BitsFloat>},
                              {nullptr, nullptr}};
  const luaL_Reg buffer[] = {{"pack", GuardedPb<Pack>}, {"tohex", GuardedPb<ToHex>}, {nullptr, nullptr}};
  const luaL_Reg slice[] = {{"unpack", GuardedPb<Unpack>}, {"tohex", GuardedPb<ToHex>}, {nullptr, nullptr}};
  Enter(lua, "pb", core);
  Enter(lua, "pb.io", files);
  Enter(lua, "pb.conv", numbers);
  Enter(lua, "pb.buffer", buffer);
  Enter(lua, "pb.slice", slice);
  // From here on the functions alone keep the Types alive.
  lua_settop(lua, 0);
}

}  // namespace Game
