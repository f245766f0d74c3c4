#pragma once

struct lua_State;

namespace Game {

/// Enters the modules "pb", "pb.io", "pb.conv", "pb.buffer" and "pb.slice": protocol messages as tables.
///
///   pb.load(bytes)                          a set of compiled schema files
///   bytes = pb.encode("Protocol.request1002", {uuid = "..."})
///   message = pb.decode("Protocol.response1002", bytes)
///
/// The client's own messages are known without loading. Enumerations are names, whole numbers beyond 2^53
/// texts; what a message leaves out reads as its default, an absent message as nil.
void OpenPb(lua_State* lua);

}  // namespace Game
