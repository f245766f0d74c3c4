#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <array>
#include <optional>
#include <utility>
#include <vector>

namespace Protocol {
class AwardResult;
class CAwardMsg;
class ItemRecord;
class Player;
}  // namespace Protocol

namespace sandbox {

class Change;
class Tables;

/// What an award brought, in the parts that the displays want.
struct Haul {
  google::protobuf::RepeatedPtrField<Protocol::CAwardMsg> awards;   // all that changes the bag
  google::protobuf::RepeatedPtrField<Protocol::AwardResult> shown;  // the award as it stands in its table ...
  google::protobuf::RepeatedPtrField<Protocol::AwardResult> opened;  // ... and what was in its boxes
  int box = 0;                                                       // the item that was opened
};

/// Gives a row of Cfg_Award_Json and opens its boxes. `choice` is what the player has picked where a box
/// leaves it to him: a row of Cfg_SelectAward_Json, or its item. None when that is not on offer; then nothing
/// is given.
std::optional<Haul> Claim(Change& change, int award, int choice);
/// The same for items that no table lists, each with its number.
std::optional<Haul> Claim(Change& change, const std::vector<std::pair<int, int>>& items, int choice);
/// For boxes that nobody can be asked about.
constexpr int kAnyChoice = -1;

/// Opens those in his bag. Older versions have put some there, where nothing opens them.
void OpenBoxes(Change& change);

/// How rewards answer who takes them.
enum RewardType { kGiven = 1, kChooseCard, kChooseItem, kUnlocked };

/// What a group of Cfg_SelectAward_Json offers this player; nothing when he has all of it.
google::protobuf::RepeatedPtrField<Protocol::ItemRecord> OffersOf(const Tables& tables,
                                                                  const Protocol::Player& player, int group);

/// The awards from which a row lets the player choose: up to three.
struct Choice : std::array<int, 3> {
  template <class Row>
  Choice(const Row& row) : array{row.choiceAward1, row.choiceAward2, row.choiceAward3} {}
};
google::protobuf::RepeatedPtrField<Protocol::ItemRecord> OfferOf(const Tables& tables, const Choice& choice);
/// The one of them that brings this item, or 0.
int ChosenFrom(const Tables& tables, const Choice& choice, int item);

}  // namespace sandbox
