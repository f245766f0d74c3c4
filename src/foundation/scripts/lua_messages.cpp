/*
 * Shows protobuf records to scripts as objects, by reflection. At program start g_messages_entered
 * tells LuaClasses how a held ScriptMessage becomes a target with its class, Get and Set, and adds
 * the functions that all records share. A read or write finds its field through FieldOf by the
 * capitalised name. Parts are handed out as pointers into the whole, so a change to
 * award.OriginAward shows in award, while lists come as new tables and cannot be assigned.
 */
#include "foundation/scripts/lua_messages.h"

#include <cctype>
#include <map>

namespace Game {

namespace {

namespace pb = google::protobuf;
using engine::Value;
using pb::FieldDescriptor;

/// Itemid of itemid, Lv2Msg of lv2msg.
std::string PropertyOf(const FieldDescriptor& field) {
  // A letter is raised at the start and after a digit only: in "lv2msg" the '2' sets `begins` for
  // the 'm'. An underscore does not count, so "item_id" becomes "Item_id".
  std::string name = field.name();
  bool begins = true;
  for (char& letter : name) {
    if (begins) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    begins = std::isdigit(static_cast<unsigned char>(letter));
  }
  return name;
}

const FieldDescriptor* FieldOf(const pb::Message& message, std::string_view property) {
  const pb::Descriptor& type = *message.GetDescriptor();
  for (int i = 0; i < type.field_count(); ++i)
    if (PropertyOf(*type.field(i)) == property) return type.field(i);
  return nullptr;
}

/// A part shares the life of the whole.
Value Part(const ScriptMessage& whole, pb::Message* part) {
  // The aliasing constructor of shared_ptr points at the part but counts for the whole, so a
  // script that keeps only the part keeps the entire record alive.
  return ScriptMessage(whole, part);
}

Value ListOf(const ScriptMessage& message, const FieldDescriptor& field) {
  const pb::Reflection& reflection = *message->GetReflection();
  // The list is a copy: adding to it leaves the record as it was. Its messages are parts, though,
  // so a change inside one reaches the record.
  std::vector<Value> all;
  for (int i = 0; i < reflection.FieldSize(*message, &field); ++i) {
    if (field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE)
      all.push_back(Part(message, reflection.MutableRepeatedMessage(message.get(), &field, i)));
    else if (field.cpp_type() == FieldDescriptor::CPPTYPE_INT32)
      all.emplace_back(reflection.GetRepeatedInt32(*message, &field, i));
    else if (field.cpp_type() == FieldDescriptor::CPPTYPE_INT64)
      all.emplace_back(reflection.GetRepeatedInt64(*message, &field, i));
    else if (field.cpp_type() == FieldDescriptor::CPPTYPE_STRING)
      all.emplace_back(reflection.GetRepeatedString(*message, &field, i));
  }
  return all;
}

Value Get(void* self, std::string_view property) {
  const ScriptMessage& message = *static_cast<ScriptMessage*>(self);
  const FieldDescriptor* field = FieldOf(*message, property);
  if (!field) return {};
  if (field->is_repeated()) return ListOf(message, *field);
  const pb::Reflection& reflection = *message->GetReflection();
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return reflection.GetInt32(*message, field);
    case FieldDescriptor::CPPTYPE_INT64:
      return reflection.GetInt64(*message, field);
    case FieldDescriptor::CPPTYPE_BOOL:
      return reflection.GetBool(*message, field);
    case FieldDescriptor::CPPTYPE_STRING:
      return reflection.GetString(*message, field);
    case FieldDescriptor::CPPTYPE_MESSAGE:
      // MutableMessage would create a missing part, so presence is tested first; a read must not
      // change the record.
      if (!reflection.HasField(*message, field)) return {};
      return Part(message, reflection.MutableMessage(message.get(), field));
    default:  // no record has others
      return {};
  }
}

// Within a pool each class has a single descriptor, so comparing addresses is enough. Protobuf
// aborts when records of different classes are merged, hence the test in MergeFrom.
bool IsOfOneClass(const ScriptMessage& one, const ScriptMessage& other) {
  return one && other && one->GetDescriptor() == other->GetDescriptor();
}

bool Set(void* self, std::string_view property, const Value& value) {
  const ScriptMessage& message = *static_cast<ScriptMessage*>(self);
  const FieldDescriptor* field = FieldOf(*message, property);
  if (!field || field->is_repeated()) return false;
  const pb::Reflection& reflection = *message->GetReflection();
  // Nil resets a plain field to its default and makes a part absent.
  if (value.IsNull()) {
    reflection.ClearField(message.get(), field);
    return true;
  }
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      reflection.SetInt32(message.get(), field, value.To<int32_t>());
      return true;
    case FieldDescriptor::CPPTYPE_INT64:
      reflection.SetInt64(message.get(), field, value.ToInt());
      return true;
    case FieldDescriptor::CPPTYPE_BOOL:
      reflection.SetBool(message.get(), field, value.ToBool());
      return true;
    case FieldDescriptor::CPPTYPE_STRING:
      reflection.SetString(message.get(), field, value.ToText());
      return true;
    case FieldDescriptor::CPPTYPE_MESSAGE: {
      const auto part = value.To<ScriptMessage>();
      if (!part || part->GetDescriptor() != field->message_type()) return false;
      // Copies the given record, so later changes to it do not show here.
      reflection.MutableMessage(message.get(), field)->CopyFrom(*part);
      return true;
    }
    default:
      return false;
  }
}

const engine::ClassInfo& ClassOf(const pb::Message& message) {
  static const engine::ClassInfo all = [] {
    engine::ClassInfo made;
    made.name = "Message";
    return made;
  }();
  static auto& classes = *new std::map<const pb::Descriptor*, engine::ClassInfo>;
  // A std::map does not move its entries when others are added, so the addresses given out in
  // targets stay valid. The shared base gives every record the functions entered for "Message".
  engine::ClassInfo& info = classes[message.GetDescriptor()];
  info.name = message.GetDescriptor()->name();
  info.base = &all;
  return info;
}

std::string Bytes(ScriptMessage message) {
  return message->SerializeAsString();
}
ScriptMessage Clone(ScriptMessage message) {
  const ScriptMessage copy(message->New());
  copy->CopyFrom(*message);
  return copy;
}
bool MergeFrom(ScriptMessage message, ScriptMessage other) {
  if (!IsOfOneClass(message, other)) return false;
  message->MergeFrom(*Clone(other));  // a record never takes in a part of itself
  return true;
}

const bool g_messages_entered = [] {
  // The target points into `held`, which must live as long as the target is used. An empty pointer
  // yields an empty target.
  LuaClasses::AddPlain(typeid(ScriptMessage), [](std::any& held) {
    auto* message = std::any_cast<ScriptMessage>(&held);
    return *message ? LuaClasses::Target{message, &ClassOf(**message), false, &Get, &Set}
                    : LuaClasses::Target();
  });
  // Equals and GetHashCode both work on the serialized bytes, so equal records also have equal
  // hashes; the hash changes with the content.
  LuaClasses::AddExtras(
      "Message",
      {{{"ToByteArray", &Bytes}},
       {{"CalculateSize", +[](ScriptMessage message) { return message->ByteSizeLong(); }}},
       {{"Clone", &Clone}},
       {{"MergeFrom", &MergeFrom}},
       {{"Equals",
         +[](ScriptMessage one, ScriptMessage other) {
           return IsOfOneClass(one, other) && Bytes(one) == Bytes(other);
         }}},
       {{"GetHashCode",
         +[](ScriptMessage message) { return static_cast<int>(std::hash<std::string>()(Bytes(message))); }}},
       {{"ToString", +[](ScriptMessage message) { return message->ShortDebugString(); }}},
       {{"Descriptor", +[](ScriptMessage message) { return message->GetDescriptor()->full_name(); }}}});
  return true;
}();

}  // namespace

}  // namespace Game
