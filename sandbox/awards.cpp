#include "sandbox/awards.h"

#include <algorithm>
#include <chrono>
#include <memory>

#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kHero = 3, kEquip = 5;  // kinds of items

int KindOf(const Tables& tables, int item) {
  for (const nlohmann::json& row : tables.Rows("Cfg_Item_Json"))
    if (row.value("itemId", 0) == item) return row.value("itemType", 0);
  return 0;
}

/// How many of an item the player holds, to be changed.
BagItem& StackOf(Player& player, int item) {
  for (BagItem& stack : *player.mutable_bagitems())
    if (stack.itemid() == item) return stack;
  BagItem& made = *player.add_bagitems();
  made.set_itemid(item);
  return made;
}

Role& RoleOf(Player& player, int hero) {
  for (Role& role : *player.mutable_roles())
    if (role.rolecfgid() == hero) return role;
  Role& made = *player.add_roles();
  made.set_roleuid(std::to_string(player.actinfo().userid()) + "_" + std::to_string(hero));
  made.set_rolecfgid(hero);
  made.set_rolelv(1);
  return made;
}

Equip& EquipOf(Player& player, int equip) {
  for (Equip& owned : *player.mutable_equips())
    if (owned.equipid() == equip) return owned;
  Equip& made = *player.add_equips();
  made.set_equipid(equip);
  made.set_equiplv(1);
  return made;
}

}  // namespace

CAwardMsg Give(Player& player, const Tables& tables, int item, int count) {
  CAwardMsg award;
  BagItem& gained = *award.mutable_originaward()->mutable_bagitem();
  gained.set_itemid(item);
  gained.set_itemnum(count);
  BagItem& stack = StackOf(player, item);
  stack.set_itemnum(stack.itemnum() + count);
  *award.mutable_realaward()->mutable_bagitem() = stack;
  // Cards have the numbers of their items.
  const int kind = KindOf(tables, item);
  if (kind == kHero) *award.mutable_realaward()->mutable_role() = RoleOf(player, item);
  if (kind == kEquip) *award.mutable_realaward()->mutable_equip() = EquipOf(player, item);
  return award;
}

std::optional<CAwardMsg> Pay(Player& player, int item, int count) {
  BagItem& stack = StackOf(player, item);
  if (count < 0 || stack.itemnum() < count) return std::nullopt;
  stack.set_itemnum(stack.itemnum() - count);
  CAwardMsg award;
  BagItem& spent = *award.mutable_originaward()->mutable_bagitem();
  spent.set_itemid(item);
  spent.set_itemnum(-count);
  *award.mutable_realaward()->mutable_bagitem() = stack;
  return award;
}

google::protobuf::RepeatedPtrField<CAwardMsg> GiveAward(Player& player, const Tables& tables, int award) {
  google::protobuf::RepeatedPtrField<CAwardMsg> given;
  for (const nlohmann::json& row : tables.Rows("Cfg_Award_Json")) {
    if (row.value("id", 0) != award) continue;
    for (int i = 1; i <= 6; ++i) {
      const int item = row.value("itemId" + std::to_string(i), 0);
      const int count = row.value("itemNum" + std::to_string(i), 0);
      if (item && count) *given.Add() = Give(player, tables, item, count);
    }
  }
  return given;
}

namespace {

void Welcome(Session& session, const Tables& tables, const Accounts& accounts) {
  constexpr int kTibo = 1005, kPromptBook = 2003, kCoins = 120600, kTickets = 120605;
  Player& player = session.Player();
  if (std::ranges::any_of(player.roles(), [](const Role& role) { return role.rolecfgid() == kTibo; })) return;
  response1604 push;
  for (const auto& [item, count] : {std::pair{kTibo, 1}, {kPromptBook, 1}, {kCoins, 500}, {kTickets, 3}})
    *push.add_awards() = Give(player, tables, item, count);
  accounts.Save(*session.account);
  session.Push(1604, push);
}

}  // namespace

void WelcomeSoon(Sandbox& servers, Session& session) {
  servers.loop.Later(3, [&servers, client = session.weak_from_this()] {
    const auto there = client.lock();
    if (there && there->account) Welcome(*there, servers.tables, servers.accounts);
  });
}

}  // namespace sandbox
