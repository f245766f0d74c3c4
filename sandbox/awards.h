#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <optional>

namespace Protocol {
class CAwardMsg;
class Player;
}  // namespace Protocol

namespace sandbox {

class Sandbox;
class Session;
class Tables;

/// Puts so many of an item into the player's bag, a card also into the collection, and tells it as an award.
Protocol::CAwardMsg Give(Protocol::Player& player, const Tables& tables, int item, int count);

/// Takes so many of an item, and tells it as an award of less than nothing. None when the player has too few:
/// then nothing is taken.
std::optional<Protocol::CAwardMsg> Pay(Protocol::Player& player, int item, int count);

/// All that a row of Cfg_Award_Json holds.
google::protobuf::RepeatedPtrField<Protocol::CAwardMsg> GiveAward(Protocol::Player& player,
                                                                  const Tables& tables, int award);

/// A present for everyone who comes for the first time, once the lobby has had time to open.
void WelcomeSoon(Sandbox& servers, Session& session);

}  // namespace sandbox
