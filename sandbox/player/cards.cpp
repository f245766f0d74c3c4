/*
 * Answers what players ask for their cards and their looks: raising levels, trading surplus
 * copies, buying and wearing. Each handler finds the object in the player's data, checks the
 * request against tables and bag, and replies with the new state or fails. kStale stands for a
 * request that does not fit the data, kCannotPay for a price that could not be paid. Static
 * Answers objects tie the handlers to their message numbers.
 */
#include <algorithm>
#include <string>
#include <utility>

#include "config/battle_tables.h"
#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skin_tables.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/HeroRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/HeroResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/tables.h"

// What players do with their cards: levels, skins, special fronts, and what else dresses them up.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kHighestLevel = -1;  // in place of a price

Role* FindRole(Change& change, const std::string& uid) {
  // Heroes in another state are passed over here, so they cannot be raised. The search by hero
  // number below takes them in any state.
  for (Role& role : *change.player.mutable_roles())
    if (role.roleuid() == uid && role.rolestate() == 0) return &role;
  return nullptr;
}
Role* FindRole(Change& change, int hero) {
  for (Role& role : *change.player.mutable_roles())
    if (role.rolecfgid() == hero) return &role;
  return nullptr;
}
Equip* FindEquip(Change& change, int id) {
  for (Equip& equip : *change.player.mutable_equips())
    if (equip.equipid() == id) return &equip;
  return nullptr;
}

// Counts heroes of state 0 and all equipment, the same heroes that RaiseHero can find.
int TotalLevel(const Player& player) {
  int total = 0;
  for (const Role& role : player.roles())
    if (role.rolestate() == 0) total += role.rolelv();
  for (const Equip& equip : player.equips()) total += equip.equiplv();
  return total;
}

template <class Reader>  // of heroes or of equipment
const typename Reader::Row* LevelOf(const Change& change, int card, int level) {
  // Card and level share one key: card 1203 at level 7 is row 120307. Levels must stay below 100,
  // or they would run into the rows of the next card.
  return change.tables.Row<Reader>(card * 100 + level);
}

/// Pays for the level after this one. Has answered already when that is not possible.
template <class Level>
bool PayLevel(Change& change, const Level* level, Change::Awards& costs) {
  // The row of the present level holds the price of the next. A missing row, the mark of the
  // highest level and too low a total of all levels end alike.
  if (!level || level->consumeNum1 == kHighestLevel ||
      TotalLevel(change.player) < level->needCardTotalLevel) {
    change.Fail(kStale);
    return false;
  }
  for (const auto& [item, count] :
       {std::pair{level->consumeId1, level->consumeNum1}, {level->consumeId2, level->consumeNum2}}) {
    const auto cost = change.Pay(item, count);
    if (!cost) {
      change.Fail(kCannotPay);
      return false;
    }
    *costs.Add() = *cost;
  }
  return true;
}

void RaiseHero(Change& change, const request1301& request) {
  Role* role = FindRole(change, request.roleuid());
  if (!role) return change.Fail(kStale);
  // Read before the level rises, for this row holds both the price and the award of the step. From
  // level 7 to 8, it is the row of 7 that counts.
  const auto* level = LevelOf<Game::Cfg_HeroLvUp_JsonReader>(change, role->rolecfgid(), role->rolelv());
  response1301 reply;
  // No second answer here: PayLevel has already sent the failure.
  if (!PayLevel(change, level, *reply.mutable_cost())) return;
  role->set_rolelv(role->rolelv() + 1);
  constexpr float kRise = 3;  // seconds in which his client shows how he has grown, and what he says to it
  // The award comes before the hero is copied into the reply. He is looked up afresh for it, so
  // the reply shows him as the award has left him.
  change.MustHearLater(change.GiveAward(level->levelUpAward), kRise);
  *reply.mutable_role() = *FindRole(change, request.roleuid());
  change.Reply(reply);
}
const Answers kRaiseHero(1301, RaiseHero);

void RaiseEquip(Change& change, const request1303& request) {
  Equip* equip = FindEquip(change, request.equipid());
  if (!equip) return change.Fail(kStale);
  const auto* level = LevelOf<Game::Cfg_EquipLvUp_JsonReader>(change, equip->equipid(), equip->equiplv());
  response1303 reply;
  if (!PayLevel(change, level, *reply.mutable_awards())) return;
  // Unlike with heroes, a step brings no award, so the record can go straight into the reply.
  equip->set_equiplv(equip->equiplv() + 1);
  *reply.mutable_equip() = *equip;
  change.Reply(reply);
}
const Answers kRaiseEquip(1303, RaiseEquip);

void WearSkin(Change& change, const request1304& request) {
  // A hero who has not come yet may have costumes already.
  const auto role = std::ranges::find(*change.player.mutable_roles(), request.roleuid(), &Role::roleuid);
  if (role == change.player.mutable_roles()->end()) return change.Fail(kStale);
  // Ten times the hero's number means his plain look and is stored as 0: for hero 1203, that is
  // 12030.
  const int skin = request.skin() == role->rolecfgid() * 10 ? 0 : request.skin();
  // The plain look needs no ownership; any other costume must be among those of this hero.
  if (skin && std::ranges::count(role->skins(), skin) == 0) return change.Fail(kStale);
  role->set_skin(skin);
  response1304 reply;
  *reply.mutable_role() = *role;
  change.Reply(reply);
}
const Answers kWearSkin(1304, WearSkin);

/// Copies of a card that has reached its highest level.
void ConvertSurplus(Change& change, const request1305& request) {
  const int item = request.itemid();
  const auto* row = change.tables.Row<Game::Cfg_Item_JsonReader>(item);
  if (!row) return change.Fail(kStale);
  // The item is the copy in the bag, para1 the card that it is a copy of.
  const int card = row->para1;
  const auto is_highest = [](const auto* level) { return level && level->consumeNum1 == kHighestLevel; };
  // Stays false for cards he does not have and for items that are no cards, so these are refused
  // below.
  bool is_full = false;
  if (const Role* role = row->itemType == kHeroCard ? FindRole(change, card) : nullptr)
    is_full = is_highest(LevelOf<Game::Cfg_HeroLvUp_JsonReader>(change, card, role->rolelv()));
  if (const Equip* equip = row->itemType == kEquipmentCard ? FindEquip(change, card) : nullptr)
    is_full = is_highest(LevelOf<Game::Cfg_EquipLvUp_JsonReader>(change, card, equip->equiplv()));
  const int copies = Held(change.player, item);
  // Rounded down over the whole pile: 7 copies at a rate of 0.5 make 3, and all 7 are taken.
  const int made = static_cast<int>(row->overflowChangeItemNum * static_cast<float>(copies));
  // Tested before paying, so that copies too few to make anything are not used up.
  if (!is_full || made < 1) return change.Fail(kStale);

  // The price is just what Held has counted above, which is why the result is read without a test.
  const CAwardMsg spent = *change.Pay(item, copies);
  const CAwardMsg gained = change.Give(row->overflowChangeItem, made);
  response1305 reply;
  ConvertMsg& converted = *reply.mutable_convertmsg();
  *converted.mutable_originaward() = spent.originaward();
  // Names the whole number handed in, whatever number the award from Pay carries.
  converted.mutable_originaward()->mutable_bagitem()->set_itemnum(copies);
  *converted.mutable_realaward() = spent.realaward();
  *converted.mutable_tooriginaward() = gained.originaward();
  *converted.mutable_torealaward() = gained.realaward();
  change.Reply(reply);
}
const Answers kConvertSurplus(1305, ConvertSurplus);

// ---- What dresses cards and players ----

/// The row of what an item gives.
template <class Reader>
const typename Reader::Row* LookOf(const Change& change, int item) {
  // Goes by two tables: the item's row names in para1 the row of the look. Null when either is
  // missing.
  const auto* row = change.tables.Row<Game::Cfg_Item_JsonReader>(item);
  return row ? change.tables.Row<Reader>(row->para1) : nullptr;
}

/// The first or second price of a look: an item, 0 while it is not on sale, and how many.
template <class Reader>
std::pair<int, int> PriceOf(const Change& change, int item, int number) {
  const auto* look = LookOf<Reader>(change, item);
  // An empty pair has currency 0, which BuyLook takes as not for sale. The same goes for a look
  // whose sale has not begun.
  if (!look || look->beginPurchase > change.Now()) return {};
  // Tables without a defaultPossess column skip this test when compiled; in the others, what
  // everybody has cannot be bought.
  if constexpr (requires { look->defaultPossess; })  // costumes are never everybody's
    if (look->defaultPossess) return {};
  if (number == 1) return {look->resourceType, look->consume};
  return number == 2 ? std::pair(look->resourceType2, look->consume2) : std::pair(0, 0);
}

/// By the kinds of the client's collection.
constexpr std::pair<int, int> (*kPrices[])(const Change&, int item, int number) = {
    PriceOf<Game::Cfg_CardBack_JsonReader>,     PriceOf<Game::Cfg_Emotion_JsonReader>,
    PriceOf<Game::Cfg_Monument_JsonReader>,     PriceOf<Game::Cfg_FlashCard_JsonReader>,
    PriceOf<Game::Cfg_HeroSkin_JsonReader>,     PriceOf<Game::Cfg_Portrait_JsonReader>,
    PriceOf<Game::Cfg_PortraitFrame_JsonReader>};

void BuyLook(Change& change, const request1611& request) {
  const int kind = request.itype();
  // Kinds count from 1, so kind 1 is the first entry of kPrices, and the order there must follow
  // the client's. What he already has is not sold again.
  if (kind < 1 || kind > std::ssize(kPrices) || Held(change.player, request.itemid()) > 0)
    return change.Fail(kStale);
  // consume in the request is no amount: it says whether he pays the first or the second price.
  const auto [currency, count] = kPrices[kind - 1](change, request.itemid(), request.consume());
  if (!currency) return change.Fail(kStale);
  // A negative number in the table is paid as 0.
  const auto cost = change.Pay(currency, std::max(0, count));
  if (!cost) return change.Fail(kCannotPay);
  response1611 reply;
  reply.set_itemid(request.itemid());
  reply.set_itype(request.itype());
  *reply.mutable_cost() = *cost;
  *reply.mutable_award() = change.Give(request.itemid(), 1);
  change.Reply(reply);
}
const Answers kBuyLook(1611, BuyLook);

void WearFoil(Change& change, const request1612& request) {
  const auto* foil = LookOf<Game::Cfg_FlashCard_JsonReader>(change, request.itemid());
  // Item 0 takes the foil off and needs neither a row nor ownership.
  const bool is_plain = request.itemid() == 0;
  // The foil must exist, be made for this very card and be in his possession.
  if (!is_plain && (!foil || foil->cardId != request.target() || Held(change.player, request.itemid()) < 1))
    return change.Fail(kStale);
  // The target is sought among heroes, then equipment, then in the bag, and the first place that
  // has it gets the foil. With a hero found, his copies in the bag stay as they are.
  if (Role* role = FindRole(change, request.target()))
    role->set_flashcard(request.itemid());
  else if (Equip* equip = FindEquip(change, request.target()))
    equip->set_flashcard(request.itemid());
  else
    for (BagItem& stack : *change.player.mutable_bagitems())
      if (stack.itemid() == request.target()) stack.set_flashcard(request.itemid());
  response1612 reply;
  reply.set_target(request.target());
  reply.set_itemid(request.itemid());
  reply.set_itype(request.itype());
  change.Reply(reply);
}
const Answers kWearFoil(1612, WearFoil);

/// Whether it is one of those that everybody has.
template <class... Readers>
bool IsFree(const Tables& tables, int item) {
  const auto is_it = [&](const auto& row) { return row.activeItem == item && row.defaultPossess == 1; };
  // Looks through the tables one after another and stops at the first that lists the item as
  // everybody's.
  return (std::ranges::any_of(tables.Rows<Readers>(), is_it) || ...);
}

void Dress(Change& change, const request1613& request) {
  response1613 reply;
  // What he neither owns nor has for free is left out without a failure; the reply shows what has
  // remained. That list replaces the saved one as a whole, so an empty request clears it.
  for (const int item : request.mycollects())
    if (Held(change.player, item) > 0 ||
        IsFree<Game::Cfg_CardBack_JsonReader, Game::Cfg_Emotion_JsonReader, Game::Cfg_Monument_JsonReader>(
            change.tables, item))
      reply.add_mycollects(item);
  *change.player.mutable_baseinfo()->mutable_mycollects() = reply.mycollects();
  change.Reply(reply);
}
const Answers kDress(1613, Dress);

}  // namespace
}  // namespace sandbox
