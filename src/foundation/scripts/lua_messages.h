#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <string_view>
#include <vector>

#include "foundation/scripts/lua_classes.h"

namespace Game {

/// A protocol record in the hands of scripts. They read and write its fields by their names with a capital
/// letter; an absent record reads as nil, a list as a table of its own.
///
///   award = CAwardMsg.New(pb.encode('Protocol.CAwardMsg', {originAward = {bagitem = {itemid = 120600}}}))
///   award.OriginAward.Bagitem.Itemnum = 5
///   AwardController.ShowCommonAward({award}, true, '', false)
using ScriptMessage = std::shared_ptr<google::protobuf::Message>;

/// For LuaClasses::AddExtras: scripts may make such records, empty or from bytes. Nil when they are none.
template <class Message>
LuaClasses::Extra NewMessage() {
  constexpr auto make = [](std::string_view bytes) {
    const auto made = std::make_shared<Message>();
    return made->ParseFromArray(bytes.data(), static_cast<int>(bytes.size())) ? ScriptMessage(made) : nullptr;
  };
  return {{"New", +make}, false};
}

template <class List>
engine::Value ForScripts(const List& messages) {
  std::vector<engine::Value> all;
  for (const auto& message : messages)
    all.emplace_back(ScriptMessage(std::make_shared<std::remove_cvref_t<decltype(message)>>(message)));
  return all;
}

/// The records of this class among what a script has given: one, or a list.
template <class Message>
std::vector<Message> FromScripts(const engine::Value& given) {
  auto all = given.To<std::vector<engine::Value>>();
  if (all.empty()) all.push_back(given);
  std::vector<Message> messages;
  for (const engine::Value& one : all)
    if (const auto* message = dynamic_cast<const Message*>(one.To<ScriptMessage>().get()))
      messages.push_back(*message);
  return messages;
}

}  // namespace Game
