/*
 * Gives out awards and opens the boxes among them, and lists what a player may choose from. Both
 * forms of Claim lead to Open, which first works out the contents of all boxes and only then gives
 * anything, so a refused choice leaves the bag untouched. OpenBoxes sends boxes from the bag down
 * the same path and pays for them afterwards. OffersOf, OfferOf and ChosenFrom only read tables
 * and the player's cards.
 */
#include "sandbox/player/boxes.h"

#include <algorithm>
#include <cstdlib>
#include <random>
#include <vector>

#include "config/item_tables.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/offers/draws.h"

namespace sandbox {
namespace {

using namespace Protocol;

using Items = std::vector<std::pair<int, int>>;  // each with its number

// Counts on the kinds of boxes lying side by side in their enum, kPickOfMany first and kPickOne
// last.
bool IsBox(int kind) {
  return kind >= kPickOfMany && kind <= kPickOne;
}

/// What lies in a box; nothing when the choice is not on offer.
Items Contents(Change& change, int box, int kind, int choice) {
  // For the boxes that let choose this is a group of offers, for those that give everything an
  // award row; kOneCard does not use it.
  const int para = change.tables.Row<Game::Cfg_Item_JsonReader>(box)->para1;
  std::mt19937& random = change.servers.battles->Random();
  Items offers;
  if (kind == kPickOfMany || kind == kPickOne) {
    for (const ItemRecord& offer : OffersOf(change.tables, change.player, para))
      if (choice == kAnyChoice || choice == offer.itemid() || choice == offer.awardselectid())
        offers.emplace_back(offer.itemid(), offer.itemnum());
  } else if (kind == kOneCard) {
    int draws = 0;
    if (const int card = DrawPool(change.tables, 0).Draw(random, draws)) offers.emplace_back(card, 1);
  } else {
    return ItemsOf(change.tables, para);
  }
  if (offers.empty()) return {};
  // The range includes its upper end, so an empty list must have been turned away before. A named
  // choice mostly leaves one offer; kAnyChoice gives all offers the same chance.
  return {offers[std::uniform_int_distribution<size_t>(0, offers.size() - 1)(random)]};
}

/// A pile that lets choose: the more lies in it, the more copies it makes.
Items Merge(const Change& change, Items chosen, int pile) {
  // With a price of 100, a pile of 250 makes two copies of an offer of one, and the rest is lost.
  // A pile too small makes none; Open then refuses. The wide type keeps the product from
  // overflowing.
  const int price = change.tables.Number("dustNumOfGoldCard");
  for (auto& [item, count] : chosen) count = price > 0 ? static_cast<int>(int64_t{pile} * count / price) : 0;
  std::erase_if(chosen, [](const auto& each) { return each.second < 1; });
  return chosen;
}

/// `award`: the row that these items are; 0: none.
std::optional<Haul> Open(Change& change, const Items& items, int award, int choice) {
  Haul haul;
  std::vector<Items> contents;
  for (const auto& [item, count] : items) {
    // Every item gets an entry, boxes or not, so that contents[i] belongs to items[i] in the
    // second pass.
    Items& all = contents.emplace_back();
    const int kind = KindOf(change.tables, item);
    // A kPickOfMany pile is looked into once, because Merge reckons with its size. Three boxes of
    // another kind are opened one by one, each with the same choice.
    for (int i = 0; IsBox(kind) && i < (kind == kPickOfMany ? 1 : count); ++i) {
      Items content = Contents(change, item, kind, choice);
      if (kind == kPickOfMany) content = Merge(change, content, count);
      if (content.empty()) return std::nullopt;
      all.insert(all.end(), content.begin(), content.end());
    }
  }
  const auto give = [&](int item, int count, auto& list) {
    AwardResult& result = *list.Add();
    result.set_awardid(award);
    *result.mutable_award() = change.Give(item, count);
    *haul.awards.Add() = result.award();
  };
  for (size_t i = 0; i < items.size(); ++i) {
    const auto& [item, count] = items[i];
    // Not a box: a box without contents has already ended the call above.
    if (contents[i].empty()) {
      give(item, count, haul.shown);
      continue;
    }
    haul.box = item;
    AwardResult& box = *haul.shown.Add();
    box.set_awardid(award);
    // Written by hand instead of through give, because the box itself never enters the bag and
    // must not appear in haul.awards.
    BagItem& stack = *box.mutable_award()->mutable_originaward()->mutable_bagitem();
    stack.set_itemid(item);
    stack.set_itemnum(count);
    for (const auto& [content, number] : contents[i]) give(content, number, haul.opened);
  }
  return haul;
}

}  // namespace

std::optional<Haul> Claim(Change& change, int award, int choice) {
  return Open(change, ItemsOf(change.tables, award), award, choice);
}

std::optional<Haul> Claim(Change& change, const Items& items, int choice) {
  return Open(change, items, 0, choice);
}

void OpenBoxes(Change& change) {
  // Collected first, since opening and paying change the very bag that the loop walks through.
  Items boxes;
  for (const BagItem& stack : change.player.bagitems())
    if (stack.itemnum() > 0 && IsBox(KindOf(change.tables, stack.itemid())))
      boxes.emplace_back(stack.itemid(), stack.itemnum());
  for (const auto& [box, count] : boxes)
    if (const auto haul = Claim(change, Items{{box, count}}, kAnyChoice)) {
      // Paid only after Claim has brought something; a pile too small to make a copy stays in the
      // bag.
      change.Pay(box, count);
      change.MustHear(haul->awards);
    }
}

google::protobuf::RepeatedPtrField<ItemRecord> OffersOf(const Tables& tables, const Player& player,
                                                        int group) {
  enum Filter { kToAll, kToWhoLacksIt, kToOwners };
  const auto owns = [&](int card) { return std::ranges::count(player.cards(), card, &Card::cardid) > 0; };
  google::protobuf::RepeatedPtrField<ItemRecord> offers;
  for (const auto& row : tables.Rows<Game::Cfg_SelectAward_JsonReader>()) {
    if (!group || row.selectId != group) continue;
    // ownFilter 0 asks nothing, 1 passes over cards he owns, 2 those he lacks. needOwnItem names
    // another card that he must own as well.
    if ((row.ownFilter && owns(row.itemId) != (row.ownFilter == kToOwners)) ||
        (row.needOwnItem && !owns(row.needOwnItem)))
      continue;
    ItemRecord& offer = *offers.Add();
    offer.set_itemid(row.itemId);
    offer.set_itemnum(row.itemNum);
    offer.set_awardselectid(row.id);
  }
  return offers;
}

google::protobuf::RepeatedPtrField<ItemRecord> OfferOf(const Tables& tables, const Choice& choice) {
  google::protobuf::RepeatedPtrField<ItemRecord> offer;
  for (const int award : choice) {
    const Items items = ItemsOf(tables, award);
    if (items.empty()) continue;
    ItemRecord& line = *offer.Add();
    // Only the first item of an award stands for it, and ChosenFrom compares with that one. If two
    // awards begin with the same item, the earlier is chosen.
    line.set_itemid(items[0].first);
    line.set_itemnum(items[0].second);
    line.set_awardid(award);
  }
  return offer;
}

int ChosenFrom(const Tables& tables, const Choice& choice, int item) {
  for (const ItemRecord& line : OfferOf(tables, choice))
    if (line.itemid() == item) return line.awardid();
  return 0;
}

}  // namespace sandbox
