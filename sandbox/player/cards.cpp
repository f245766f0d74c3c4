#include <algorithm>
#include <string>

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

int TotalLevel(const Player& player) {
  int total = 0;
  for (const Role& role : player.roles())
    if (role.rolestate() == 0) total += role.rolelv();
  for (const Equip& equip : player.equips()) total += equip.equiplv();
  return total;
}

const nlohmann::json* LevelOf(const Change& change, const char* table, int card, int level) {
  return change.tables.Row(table, card * 100 + level);
}

/// Pays for the level after this one. Has answered already when that is not possible.
bool PayLevel(Change& change, const nlohmann::json* level, Change::Awards& costs) {
  if (!level || level->value("consumeNum1", kHighestLevel) == kHighestLevel ||
      TotalLevel(change.player) < level->value("needCardTotalLevel", 0)) {
    change.Fail(kStale);
    return false;
  }
  for (const char* price : {"1", "2"}) {
    const auto cost = change.Pay(level->value("consumeId" + std::string(price), 0),
                                 level->value("consumeNum" + std::string(price), 0));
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
  const nlohmann::json* level = LevelOf(change, "Cfg_HeroLvUp_Json", role->rolecfgid(), role->rolelv());
  response1301 reply;
  if (!PayLevel(change, level, *reply.mutable_cost())) return;
  role->set_rolelv(role->rolelv() + 1);
  *reply.mutable_awards() = change.GiveAward(level->value("levelUpAward", 0));
  *reply.mutable_role() = *FindRole(change, request.roleuid());
  change.Reply(reply);
}
const Answers kRaiseHero(1301, RaiseHero);

void RaiseEquip(Change& change, const request1303& request) {
  Equip* equip = FindEquip(change, request.equipid());
  if (!equip) return change.Fail(kStale);
  response1303 reply;
  if (!PayLevel(change, LevelOf(change, "Cfg_EquipLvUp_Json", equip->equipid(), equip->equiplv()),
                *reply.mutable_awards()))
    return;
  equip->set_equiplv(equip->equiplv() + 1);
  *reply.mutable_equip() = *equip;
  change.Reply(reply);
}
const Answers kRaiseEquip(1303, RaiseEquip);

void WearSkin(Change& change, const request1304& request) {
  // A hero who has not come yet may have costumes already.
  const auto role = std::ranges::find(*change.player.mutable_roles(), request.roleuid(), &Role::roleuid);
  if (role == change.player.mutable_roles()->end()) return change.Fail(kStale);
  const int skin = request.skin() == role->rolecfgid() * 10 ? 0 : request.skin();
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
  const nlohmann::json* row = change.tables.Row("Cfg_Item_Json", item);
  if (!row) return change.Fail(kStale);
  const int card = row->value("para1", 0);
  const nlohmann::json* level = nullptr;
  if (const Role* role = KindOf(change.tables, item) == kHeroCard ? FindRole(change, card) : nullptr)
    level = LevelOf(change, "Cfg_HeroLvUp_Json", card, role->rolelv());
  if (const Equip* equip = KindOf(change.tables, item) == kEquipmentCard ? FindEquip(change, card) : nullptr)
    level = LevelOf(change, "Cfg_EquipLvUp_Json", card, equip->equiplv());
  const int copies = Held(change.player, item);
  const int made = static_cast<int>(row->value("overflowChangeItemNum", 0.0f) * static_cast<float>(copies));
  if (!level || level->value("consumeNum1", 0) != kHighestLevel || made < 1) return change.Fail(kStale);

  const CAwardMsg spent = *change.Pay(item, copies);
  const CAwardMsg gained = change.Give(row->value("overflowChangeItem", 0), made);
  response1305 reply;
  ConvertMsg& converted = *reply.mutable_convertmsg();
  *converted.mutable_originaward() = spent.originaward();
  converted.mutable_originaward()->mutable_bagitem()->set_itemnum(copies);
  *converted.mutable_realaward() = spent.realaward();
  *converted.mutable_tooriginaward() = gained.originaward();
  *converted.mutable_torealaward() = gained.realaward();
  change.Reply(reply);
}
const Answers kConvertSurplus(1305, ConvertSurplus);

// ---- What dresses cards and players ----

/// By the kinds of the client's collection.
constexpr const char* kLooks[] = {"Cfg_CardBack_Json",     "Cfg_Emotion_Json",  "Cfg_Monument_Json",
                                  "Cfg_FlashCard_Json",    "Cfg_HeroSkin_Json", "Cfg_Portrait_Json",
                                  "Cfg_PortraitFrame_Json"};

/// The row of what an item gives.
const nlohmann::json* LookOf(const Change& change, int item, const char* table) {
  const nlohmann::json* row = change.tables.Row("Cfg_Item_Json", item);
  return row ? change.tables.Row(table, row->value("para1", 0)) : nullptr;
}

void BuyLook(Change& change, const request1611& request) {
  const int kind = request.itype();
  const bool has_table = kind >= 1 && kind <= std::ssize(kLooks);
  const nlohmann::json* look = has_table ? LookOf(change, request.itemid(), kLooks[kind - 1]) : nullptr;
  if (!look || Held(change.player, request.itemid()) > 0 || look->value("defaultPossess", 0) ||
      look->value("beginPurchase", 0) > change.Now())
    return change.Fail(kStale);
  const std::string price = request.consume() == 2 ? "2" : "";
  const int count = look->value("consume" + price, 0);
  const int currency = look->value("resourceType" + price, 0);
  if (request.consume() < 1 || request.consume() > 2 || !currency) return change.Fail(kStale);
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
  const nlohmann::json* foil = LookOf(change, request.itemid(), "Cfg_FlashCard_Json");
  const bool is_plain = request.itemid() == 0;
  if (!is_plain &&
      (!foil || foil->value("cardId", 0) != request.target() || Held(change.player, request.itemid()) < 1))
    return change.Fail(kStale);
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

void Dress(Change& change, const request1613& request) {
  response1613 reply;
  for (const int item : request.mycollects()) {
    bool is_free = false;
    for (const char* table : {"Cfg_CardBack_Json", "Cfg_Emotion_Json", "Cfg_Monument_Json"})
      for (const nlohmann::json& row : change.tables.Rows(table))
        is_free |= row.value("activeItem", 0) == item && row.value("defaultPossess", 0) == 1;
    if (is_free || Held(change.player, item) > 0) reply.add_mycollects(item);
  }
  *change.player.mutable_baseinfo()->mutable_mycollects() = reply.mycollects();
  change.Reply(reply);
}
const Answers kDress(1613, Dress);

}  // namespace
}  // namespace sandbox
