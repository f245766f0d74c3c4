/*
 * Wraps protobuf records for mixed lists, reads their type names back, parses received bodies and
 * names message numbers for the logs. The functions keep no state between calls.
 */
#include "protocol/messages.h"

#include <fmt/format.h>
#include <google/protobuf/any.pb.h>

#include <utility>

#include "engine/core/log.h"

namespace Protocol {

google::protobuf::Any Pack(const google::protobuf::Message& record) {
  google::protobuf::Any entry;
  entry.PackFrom(record);
  return entry;
}

std::string_view RecordName(const google::protobuf::Any& entry) {
  const std::string_view url = entry.type_url();
  const size_t slash = url.rfind('/');
  // "x/Protocol.TurnEvent" gives "Protocol.TurnEvent"; a url without a slash names nothing.
  return slash == std::string_view::npos ? std::string_view() : url.substr(slash + 1);
}

bool Parse(std::string_view body, google::protobuf::Message& message) {
  if (message.ParseFromArray(body.data(), static_cast<int>(body.size()))) return true;
  engine::LogError("{} cannot be read ({} bytes)", message.GetTypeName(), body.size());
  return false;
}

std::string MessageName(int number) {
  const auto* pool = google::protobuf::DescriptorPool::generated_pool();
  for (const auto& [message, file] : {std::pair("request", "Request"), std::pair("response", "Response")}) {
    const auto* type = pool->FindMessageTypeByName(fmt::format("Protocol.{}{}", message, number));
    if (!type) continue;
    // The messages of one feature share a schema file: ".../LoginRequest.proto" holds those of "Login".
    std::string_view feature = type->file()->name();
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so nothing is cut off.
    feature.remove_prefix(feature.rfind('/') + 1);
    // For 1002 the file name "LoginRequest.proto" is cut before "Request", which gives "1002
    // Login".
    return fmt::format("{} {}", number, feature.substr(0, feature.find(file)));
  }
  return std::to_string(number);
}

}  // namespace Protocol
