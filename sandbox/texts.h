#pragma once

#include <functional>
#include <string>

namespace google::protobuf {
class FieldDescriptor;
class Message;
}  // namespace google::protobuf

namespace sandbox {

using ChangeText =
    std::function<std::string(const google::protobuf::FieldDescriptor& field, const std::string& text)>;

/// Has `change` say what takes the place of each text in a record, bytes included.
void ChangeTexts(google::protobuf::Message& record, const ChangeText& change);

}  // namespace sandbox
