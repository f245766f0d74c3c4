/*
 * Walks a protobuf record by reflection and stores what the callback answers for each text that is
 * filled in. Nested messages are walked by the same function, so one call on the outermost record
 * reaches the texts at every depth. The record is changed in place.
 */
#include "sandbox/texts.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <vector>

namespace sandbox {

void ChangeTexts(google::protobuf::Message& record, const ChangeText& change) {
  using google::protobuf::FieldDescriptor;
  const google::protobuf::Reflection& fields = *record.GetReflection();
  std::vector<const FieldDescriptor*> filled;
  // ListFields leaves out fields that are not set and lists that are empty, so MutableMessage
  // below creates no submessage that was not there before.
  fields.ListFields(record, &filled);
  for (const FieldDescriptor* field : filled) {
    const int count = field->is_repeated() ? fields.FieldSize(record, field) : 1;
    // Protobuf gives bytes fields the C++ type string too, which is how they come to the callback.
    const bool holds_text = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
    if (!holds_text && field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) continue;
    for (int i = 0; i < count; ++i) {
      if (!holds_text) {
        ChangeTexts(field->is_repeated() ? *fields.MutableRepeatedMessage(&record, field, i)
                                         : *fields.MutableMessage(&record, field),
                    change);
        continue;
      }
      const std::string text =
          field->is_repeated() ? fields.GetRepeatedString(record, field, i) : fields.GetString(record, field);
      const std::string changed = change(*field, text);
      if (changed == text) continue;
      if (field->is_repeated())
        fields.SetRepeatedString(&record, field, i, changed);
      else
        fields.SetString(&record, field, changed);
    }
  }
}

}  // namespace sandbox
