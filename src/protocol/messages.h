#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Any;
class Message;
}  // namespace google::protobuf

namespace Protocol {

/// The record as an entry of a mixed list (battle events, moments, activities).
google::protobuf::Any Pack(const google::protobuf::Message& record);

/// The full name of the record that the entry holds ("Protocol.TurnEvent"), empty when it names none.
/// Points into the entry. To test for one type and read it, `entry.Is<T>()` and `entry.UnpackTo(&t)` do.
std::string_view RecordName(const google::protobuf::Any& entry);

/// Reads a received body. A body that cannot be read is logged with its message's name, and false returned.
bool Parse(std::string_view body, google::protobuf::Message& message);

/// What a message number stands for, for logs: "1002 Login". A number without messages stands alone.
std::string MessageName(int number);

}  // namespace Protocol
