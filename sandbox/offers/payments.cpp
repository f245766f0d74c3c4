#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <nlohmann/json.hpp>
#include <string>

#include "config/shop_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/offers/shop.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"

// Real money, which is none here: the publisher tells the user centre that a player has paid.

namespace sandbox {
namespace {

using namespace Protocol;
using nlohmann::json;
using Recharge = Game::Cfg_Recharge_JsonData;
using Offer = Game::Cfg_Discount_JsonData;

constexpr int kDistillerRow = 12, kPass = -1000, kGrandPass = -1001;  // rows of Cfg_Recharge_Json

struct Payment {
  int recharge = 0;
  int shop = 0;  // the offer that was bought, a row of Cfg_Discount_Json; 0: the recharge itself
};

void TellGoods(Change& change, const Payment& payment, const Change::Awards& awards) {
  response1714 push;
  push.set_rechargeid(payment.recharge);
  *push.mutable_awards() = awards;
  change.MustHear(awards);
  change.Push(1714, push);
}

void BuyDiamonds(Change& change, const Payment& payment, const Recharge& row) {
  auto& bought = *change.saved.mutable_shop()->mutable_firstchargeids();
  const bool is_first = !std::ranges::count(bought, payment.recharge);
  if (is_first) bought.Add(payment.recharge);
  Change::Awards awards;
  *awards.Add() = change.Give(kDiamonds, row.diamondNum + (is_first ? row.firstBuyBonus : row.commonBonus));
  TellGoods(change, payment, awards);
}

constexpr Words kRefundLetter[] = {
    {"来晚了一步", "It was gone"},
    {"你付款的时候，那样东西刚好卖完了。\n\n同样的钱能买到的钻石，已经放在信里。什么都没丢。",
     "What you paid for had just left the shop.\n\nSo here are the diamonds that the same money buys. "
     "Nothing is lost."}};
const Sayings kRefundWords(kRefundLetter);

/// What can't be delivered any more: he gets the diamonds that the same money buys, and a letter about it.
void PaidInVain(Change& change, const Payment& payment, const Recharge& row) {
  int diamonds = row.diamondNum;
  for (const Recharge& other : change.tables.Rows<Game::Cfg_Recharge_JsonReader>())
    if (other.currencyNum == row.currencyNum)
      diamonds = std::max(diamonds, other.diamondNum + other.commonBonus);
  Send(change, {.title = kRefundLetter[0].english,
                .content = kRefundLetter[1].english,
                .items = {{kDiamonds, diamonds}}});
  TellGoods(change, payment, {});  // his client waits for it
}

void BuyOffer(Change& change, const Payment& payment, const Offer& offer) {
  Change::Awards awards;
  for (const int award : Numbers(offer.award)) awards.MergeFrom(change.GiveAward(award));
  response1741& shop = *change.saved.mutable_shop();
  for (auto* offers : {shop.mutable_discounts(), shop.mutable_limittimeshop()})
    for (ShopData& each : *offers)
      if (each.shopid() == payment.shop) each.set_buycount(each.buycount() + 1);
  TellGoods(change, payment, awards);
  TellShop(change);  // or it could be paid for again
}

/// All that these levels take, so that nothing is lost of the one he is at. Where they end, each is so many
/// extras.
void RaisePass(Change& change, int levels) {
  constexpr int kExtrasForALevel = 5;
  std::vector<int> needed;
  for (const auto& level : change.tables.Rows<Game::Cfg_ActiveLevel_JsonReader>())
    needed.push_back(level.needActiveExp);
  std::ranges::sort(needed);
  int applause = 0;
  auto next = std::ranges::upper_bound(needed, change.player.active().allexp());
  for (; levels > 0; --levels)
    if (next == needed.begin() || next == needed.end()) {
      applause += kExtrasForALevel * change.tables.Number("cheeseNumForExtraReward");
    } else {
      applause += *next - *std::prev(next);
      ++next;
    }
  Give(change.player, change.tables, kApplause, applause);
}

void BuyPass(Change& change, bool grand) {
  constexpr int kLevels = 5;
  Active& pass = *change.player.mutable_active();
  pass.set_pstate(std::max(pass.pstate(), grand ? 2 : 1));
  if (grand) RaisePass(change, kLevels);
  response2066 push;
  *push.mutable_active() = pass;
  change.Push(2066, push);
  TellNewLooks(change);
}

/// Thirty days more, from today or from the end of those that are paid.
void BuyDistiller(Change& change, const Payment& payment) {
  constexpr int64_t kMonth = int64_t{30} * 24 * 3600 * 1000;
  Account& account = *change.player.mutable_actinfo();
  account.set_subexpires(std::max(account.subexpires(), change.servers.clock.NowMs()) + kMonth);
  TellGoods(change, payment, {});
}

/// An offer belongs to the recharge that its row names, and can be sold out or over.
bool IsOffered(const Change& change, const Payment& payment) {
  const Offer* offer = change.tables.Row<Game::Cfg_Discount_JsonReader>(payment.shop);
  return offer && !Game::CurrencyOfOffer(offer->buyType) && offer->buyParam == payment.recharge &&
         IsOnSale(change, payment.shop);
}

/// Beyond this the subscription can't be paid in advance.
bool CanSubscribe(const Change& change) {
  const int64_t most = change.tables.Number("crystalExtractMaximumDuration");
  return change.player.actinfo().subexpires() <= change.servers.clock.NowMs() + most * Clock::kDay * 1000;
}

void Deliver(Change& change, const Payment& payment, const Recharge& row) {
  const bool is_pass = payment.recharge == kPass || payment.recharge == kGrandPass;
  const bool grand = payment.recharge == kGrandPass;
  if (is_pass && change.player.active().pstate() < (grand ? 2 : 1))
    BuyPass(change, grand);
  else if (payment.recharge == kDistillerRow && CanSubscribe(change))
    BuyDistiller(change, payment);
  else if (payment.shop && IsOffered(change, payment))
    BuyOffer(change, payment, *change.tables.Row<Game::Cfg_Discount_JsonReader>(payment.shop));
  else if (!payment.shop && row.diamondNum)
    BuyDiamonds(change, payment, row);
  else
    PaidInVain(change, payment, row);
  Shop& shop = *change.player.mutable_newshop();
  shop.set_currencynum(Sum(shop.currencynum(), row.currencyNum));
  response1730 push;
  push.set_currencynum(row.currencyNum);
  push.set_currency(row.currency);
  push.set_totalcurrencynum(shop.currencynum());
  change.Push(1730, push);
}

/// Told twice, delivered once, whoever it is said to be for.
bool IsNewOrder(Change& change, const std::string& order) {
  for (const Accounts::Account* account : change.servers.accounts.All())
    if (std::ranges::count(account->saved->orders(), order)) return false;
  change.saved.add_orders(order);
  return true;
}

const Serves kPayments([](Sandbox& servers) {
  servers.centre.pages["/usercenter/pay"] = [&servers](const HttpRequest& request) -> HttpReply {
    const json told = json::parse(request.Field("data"), nullptr, /*allow_exceptions=*/false);
    if (!told.is_object()) return {.status = 400};
    const auto number = [&](const char* key) {
      return told.contains(key) && told[key].is_number_integer() ? told[key].get<int>() : 0;
    };
    const int user = number("userId");
    const Payment payment{number("rechargeId"), number("shopId")};
    const Recharge* row = servers.tables.Row<Game::Cfg_Recharge_JsonReader>(payment.recharge);
    const bool has_order = told.contains("orderId") && told["orderId"].is_string();
    if (!row || !has_order || !servers.accounts.Find(user)) return {.status = 400};
    Change::Make(servers, user, [&, order = told["orderId"].get<std::string>()](Change& change) {
      if (IsNewOrder(change, order)) Deliver(change, payment, *row);
    });
    return {.body = R"({"code":1})"};
  };
});

}  // namespace
}  // namespace sandbox
