/*
 * Moves items into and out of a player's record and tells each move as a CAwardMsg. Give sorts by
 * kind: progress of the season ticket goes to the active record, cards also go to the collection,
 * and heroes and equipment get an entry of their own. Pay takes from the bag alone. The
 * originaward holds the change and the realaward what is held afterwards, which TellHeld fills in
 * for Give. GiveAward passes the items of an award row to Give one by one.
 */
#include "sandbox/awards.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <string>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/items.h"
#include "sandbox/tables.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kSurprise = 66;  // waits in the season ticket, not in the bag
constexpr int kLocked = 1;     // state of a hero who is known only by his looks

/// How many of an item the player holds, to be changed.
BagItem& StackOf(Player& player, int item) {
  for (BagItem& stack : *player.mutable_bagitems())
    if (stack.itemid() == item) return stack;
  // A missing stack is added with the number 0, so callers can count up from it at once.
  BagItem& made = *player.add_bagitems();
  made.set_itemid(item);
  return made;
}

Role* FindRole(Player& player, int hero) {
  for (Role& role : *player.mutable_roles())
    if (role.rolecfgid() == hero) return &role;
  return nullptr;
}
Role& AddRole(Player& player, int hero) {
  Role& made = *player.add_roles();
  made.set_roleuid(std::to_string(player.actinfo().userid()) + "_" + std::to_string(hero));
  made.set_rolecfgid(hero);
  made.set_rolelv(1);
  return made;
}

Equip* FindEquip(Player& player, int equip) {
  for (Equip& owned : *player.mutable_equips())
    if (owned.equipid() == equip) return &owned;
  return nullptr;
}

void AddCard(Player& player, int id, int kind) {
  // Number and kind must both match: the same number with another kind is another card.
  const auto is_it = [&](const Card& card) { return card.cardid() == id && card.cardtype() == kind; };
  if (std::ranges::any_of(player.cards(), is_it)) return;
  Card& made = *player.add_cards();
  made.set_cardid(id);
  made.set_cardtype(kind);
}

/// How many surprises so much applause has brought beyond the last level of the season ticket.
int Surprises(const Tables& tables, int applause) {
  // The highest threshold counts, in whatever order the rows lie. With a last level at 1000 and a
  // price of 100, an applause of 1250 makes 250 / 100 = 2 surprises. Without a price there are
  // none.
  int last = 0;
  for (const auto& level : tables.Rows<Game::Cfg_ActiveLevel_JsonReader>())
    last = std::max(last, level.needActiveExp);
  const int price = tables.Number("cheeseNumForExtraReward");
  return price ? std::max(0, applause - last) / price : 0;
}

/// Applause counts for the season ticket.
void Applaud(Active& pass, const Tables& tables, int count) {
  // Surprises is asked for the totals before and after, so a started one isn't lost between two
  // gains. With the last level at 1000 and a price of 100, going from 1050 to 1120 brings one,
  // though only 70 were added.
  const int before = pass.allexp();
  pass.set_allexp(Sum(before, count));
  pass.set_extraawardnum(
      Sum(pass.extraawardnum(), Surprises(tables, pass.allexp()) - Surprises(tables, before)));
}

/// Nobody has a look twice: the wardrobe pays for another one.
void SellBack(Player& player, const Tables& tables, int kind, CAwardMsg& award) {
  constexpr int kForCostume = 400, kForOther = 50;
  // Give has called TellHeld before, so both halves of the award are complete when they are copied
  // here.
  ConvertMsg& sold = *award.mutable_convertmsg();
  *sold.mutable_originaward() = award.originaward();
  *sold.mutable_realaward() = award.realaward();
  const CAwardMsg paid = Give(player, tables, kWardrobeCoins, kind == kCostume ? kForCostume : kForOther);
  *sold.mutable_tooriginaward() = paid.originaward();
  *sold.mutable_torealaward() = paid.realaward();
}

}  // namespace

int KindOf(const Tables& tables, int item) {
  const auto* row = tables.Row<Game::Cfg_Item_JsonReader>(item);
  return row ? row->itemType : 0;
}

int RarityOf(const Tables& tables, int card) {
  constexpr int kEpic = 3;
  // The number is looked up among the heroes first, and among the equipment only when there is no
  // such hero. Anything rarer than epic counts as epic.
  const auto* hero = tables.Row<Game::Cfg_Hero_JsonReader>(card);
  const auto* equipment = tables.Row<Game::Cfg_Equip_JsonReader>(card);
  return std::min(hero ? hero->rare : equipment ? equipment->rare : 0, kEpic);
}

int Sum(int held, int more) {
  // The addition is done in 64 bits and cut to the range of int afterwards: 2147483647 and 1 stay
  // 2147483647 instead of overflowing.
  return static_cast<int>(std::clamp<int64_t>(int64_t{held} + more, std::numeric_limits<int>::min(),
                                              std::numeric_limits<int>::max()));
}

int Held(const Player& player, int item) {
  for (const BagItem& stack : player.bagitems())
    if (stack.itemid() == item) return stack.itemnum();
  return 0;
}

bool Has(const Player& player, int item) {
  return Held(player, item) > 0 || std::ranges::count(player.cards(), item, &Card::cardid) > 0;
}

void TellHeld(const Player& player, const Tables& tables, CAwardMsg& award) {
  // The item is read from the originaward, so that must be filled in before the call.
  const int item = award.originaward().bagitem().itemid(), kind = KindOf(tables, item);
  AwardMsg& now = *award.mutable_realaward();
  // Clearing first lets an award that was told before be told again without leftovers.
  now.Clear();
  now.mutable_bagitem()->set_itemid(item);
  if (kind == kTicketPoints) {  // and how many surprises wait beyond the last level
    now.mutable_bagitem()->set_itemnum(player.active().allexp());
    BagItem& waiting = *award.mutable_convertmsg()->mutable_realaward()->mutable_bagitem();
    waiting.set_itemid(kSurprise);
    return waiting.set_itemnum(player.active().extraawardnum());
  }
  if (item == kSurprise) return now.mutable_bagitem()->set_itemnum(player.active().extraawardnum());
  for (const BagItem& stack : player.bagitems())
    if (stack.itemid() == item) *now.mutable_bagitem() = stack;
  // The number of a costume contains its hero: dividing by kCostumesOfAHero drops the rest. Other
  // kinds look for hero 0.
  const int hero = kind == kHeroCard ? item : kind == kCostume ? item / kCostumesOfAHero : 0;
  for (const Role& role : player.roles())
    if (role.rolecfgid() == hero) *now.mutable_role() = role;
  if (kind != kEquipmentCard) return;
  for (const Equip& owned : player.equips())
    if (owned.equipid() == item) *now.mutable_equip() = owned;
}

CAwardMsg Give(Player& player, const Tables& tables, int item, int count) {
  CAwardMsg award;
  BagItem& gained = *award.mutable_originaward()->mutable_bagitem();
  gained.set_itemid(item);
  gained.set_itemnum(count);

  const int kind = KindOf(tables, item);
  // This comes before any change, so a second look alters neither wardrobe nor roles, only the
  // coins.
  if (IsLook(kind) && Held(player, item) > 0) {
    TellHeld(player, tables, award);
    SellBack(player, tables, kind, award);
    return award;
  }

  // Cards have the numbers of their items. The first one is the card itself, the others are copies of it.
  int copies = count;
  if (kind == kTicketPoints) {
    Applaud(*player.mutable_active(), tables, count);
  } else if (item == kSurprise) {
    player.mutable_active()->set_extraawardnum(Sum(player.active().extraawardnum(), count));
  } else if (kind == kHeroCard) {
    Role* role = FindRole(player, item);
    // A locked hero counts as not owned yet, so one card is used up to unlock him. Three cards of
    // a new hero leave two copies in the bag, a single one leaves a stack of 0.
    if (!role || role->rolestate() == kLocked) --copies;
    if (!role) role = &AddRole(player, item);
    role->set_rolestate(0);
    AddCard(player, item, kind);
  } else if (kind == kEquipmentCard) {
    if (!FindEquip(player, item)) {
      --copies;
      Equip& owned = *player.add_equips();
      owned.set_equipid(item);
      owned.set_equiplv(1);
    }
    AddCard(player, item, kind);
  } else if (kind == kItemCard) {
    // Here no copy is taken off: the whole count goes into the bag, besides the entry in the
    // collection.
    AddCard(player, item, kind);
  } else if (kind == kCostume) {
    const int hero = item / kCostumesOfAHero;
    Role* role = FindRole(player, hero);
    if (!role) {
      // A costume may come before its hero. The locked role keeps the skin until a hero card sets
      // its state to 0.
      role = &AddRole(player, hero);
      role->set_rolestate(kLocked);
    }
    if (std::ranges::count(role->skins(), item) == 0) role->add_skins(item);
  }
  if (kind != kTicketPoints && item != kSurprise) {
    BagItem& stack = StackOf(player, item);
    // A look is held once, whatever the count was.
    stack.set_itemnum(IsLook(kind) ? 1 : Sum(stack.itemnum(), copies));
  }
  TellHeld(player, tables, award);
  return award;
}

std::optional<CAwardMsg> Pay(Player& player, int item, int count) {
  // A negative count would add to the stack below, so it is refused like a price that is too high.
  if (count < 0 || Held(player, item) < count) return std::nullopt;
  // Paying 0 of an item he never had passes the check and leaves an empty stack behind.
  BagItem& stack = StackOf(player, item);
  stack.set_itemnum(stack.itemnum() - count);
  CAwardMsg award;
  BagItem& spent = *award.mutable_originaward()->mutable_bagitem();
  spent.set_itemid(item);
  spent.set_itemnum(-count);
  *award.mutable_realaward()->mutable_bagitem() = stack;
  return award;
}

std::vector<std::pair<int, int>> ItemsOf(const Tables& tables, int award) {
  const auto* row = tables.Row<Game::Cfg_Award_JsonReader>(award);
  if (!row) return {};
  std::vector<std::pair<int, int>> items{{row->itemId1, row->itemNum1}, {row->itemId2, row->itemNum2},
                                         {row->itemId3, row->itemNum3}, {row->itemId4, row->itemNum4},
                                         {row->itemId5, row->itemNum5}, {row->itemId6, row->itemNum6}};
  // A row has six slots; one without an item or without a number is unused.
  std::erase_if(items, [](const auto& slot) { return !slot.first || !slot.second; });
  return items;
}

google::protobuf::RepeatedPtrField<CAwardMsg> GiveAward(Player& player, const Tables& tables, int award) {
  google::protobuf::RepeatedPtrField<CAwardMsg> given;
  // Each gift changes the player before the next is worked out, so a look that stands twice in a
  // row is sold back the second time.
  for (const auto& [item, count] : ItemsOf(tables, award)) *given.Add() = Give(player, tables, item, count);
  return given;
}

}  // namespace sandbox
