#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <optional>
#include <utility>
#include <vector>

namespace Protocol {
class CAwardMsg;
class Player;
}  // namespace Protocol

namespace sandbox {

class Tables;

// What items do to an account, and the records that tell it. Whoever answers a message uses its Change, which
// also thinks of red points.

/// Puts so many of an item where they belong: into the bag, a card also into the collection.
Protocol::CAwardMsg Give(Protocol::Player& player, const Tables& tables, int item, int count);

/// Writes into an award, or a price, what he holds by now.
void TellHeld(const Protocol::Player& player, const Tables& tables, Protocol::CAwardMsg& award);

/// Takes so many of an item, and tells it as an award of less than nothing. None when the player has too few:
/// then nothing is taken.
std::optional<Protocol::CAwardMsg> Pay(Protocol::Player& player, int item, int count);

/// All that a row of Cfg_Award_Json holds.
google::protobuf::RepeatedPtrField<Protocol::CAwardMsg> GiveAward(Protocol::Player& player,
                                                                  const Tables& tables, int award);
/// Its items and their numbers.
std::vector<std::pair<int, int>> ItemsOf(const Tables& tables, int award);

/// The itemType of Cfg_Item_Json.
int KindOf(const Tables& tables, int item);
/// From 1 to 3, common to epic; 0 for all but heroes and equipment, who have the numbers of their items.
int RarityOf(const Tables& tables, int card);

/// Amounts stop at their largest.
int Sum(int held, int more);
/// How many he has in his bag.
int Held(const Protocol::Player& player, int item);
/// Of a card he may have no copies besides the card itself.
bool Has(const Protocol::Player& player, int item);

}  // namespace sandbox
