/*
 * Begins payments with the publisher and remembers the orders until they are settled. Two messages
 * settle one, in either order: the publisher's callback, which says whether it was paid, and the
 * server's delivery. A refused order goes at once; a paid one waits for its delivery and a
 * delivered one for its callback, unless it ages out or the list is full. Paid orders that still
 * wait also block a second purchase of the same goods for a while.
 */
#include "shop/payment.h"

#include <algorithm>
#include <utility>

#include "config/shop_tables.h"
#include "engine/core/world.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "net/pb_net_mgr.h"
#include "publisher/sdk_manager.h"
#include "ui/parts/ui_tools.h"

namespace Game {

namespace {

constexpr double kTapGuard = 3;     // seconds
constexpr int kLongestWait = 60;    // seconds under the icon
constexpr size_t kMostOrders = 20;  // of which nothing was heard

double Now() {
  return engine::World::Get().Time.real_now;
}

void TellThatNothingCame() {
  UITools::ShowConfirm(LanguageMgr::LanguageUI("system_14"), {});
}

}  // namespace

bool Payment::Pay(const Goods& goods, Answer answer) {
  const auto* row = Cfg_Recharge_JsonReader::GetRechargeConfig(goods.recharge);
  const double now = Now();
  if (!row || row->status != 0 || IsOnItsWay(goods)) return false;
  // The goods are noted before the publisher is asked, so a start that fails also holds off the
  // next tap. Accepted at second 100, the same goods are refused at 102.5 but no longer at 103;
  // other goods are not held off.
  if (goods == latest_ && now - accepted_at_ < kTapGuard) return false;
  latest_ = goods;
  accepted_at_ = now;
  // Leaving a battle empties the whole bus.
  MessageCenter::AddMsgListener(SDKManager::SDK_Event_PayCallback, this, &Payment::OnPaymentCallbackEvent);
  SDKInterface& sdk = SDKManager::GetInstance();
  auto product = goods.monthly ? sdk.DoSubPay(row->id, row->productIdentity, row->name(), row->amountExchange,
                                              row->theCurrency, row->currencyNum)
                               : sdk.DoPay(row->id, row->productIdentity, row->name(), row->amountExchange,
                                           row->theCurrency, row->currencyNum, goods.shop);
  // No order is stored, so the answer is never called; the caller learns of it from the result
  // alone.
  if (!product) {
    TellThatNothingCame();
    return false;
  }
  // The oldest order makes room. If its callback comes later, it finds no order and is ignored.
  if (orders_.size() == kMostOrders) orders_.erase(orders_.begin());
  orders_.push_back({.goods = goods, .product = std::move(product), .answer = std::move(answer)});
  UITools::ShowCommonLoadingIcon(kLongestWait, static_cast<int>(PBNetMgr::EnumLoadingStyle::CommonLoading),
                                 TellThatNothingCame);
  return true;
}

void Payment::OnPaymentCallbackEvent(const std::string&, const std::string& id, bool paid) {
  // An empty id matches nothing, not even an order whose own id is still empty.
  const auto found = std::ranges::find_if(
      orders_, [&](const Order& order) { return !id.empty() && order.product->orderId == id; });
  // A second success for the same order stops here, so neither the report nor the answer is
  // repeated.
  if (found == orders_.end() || found->paid_at > 0) return;
  // What is needed later is taken out first: erase makes found invalid, and the answer is called
  // last because it may call Pay and change orders_.
  const Answer answer = std::exchange(found->answer, {});
  const auto product = found->product;
  const bool monthly = found->goods.monthly;
  found->paid_at = paid ? Now() : 0;
  if (!paid || found->is_delivered) orders_.erase(found);
  // The amount is in hundredths: 499 is reported as 4.99.
  if (paid && !monthly)
    SDKManager::AddSDKEvents(SDKManager::SDK_EventName_ReportPay,
                             static_cast<float>(product->currencyNum) / 100);
  if (answer.call && !answer.owner.Died()) answer.call(paid);
}

bool Payment::IsOnItsWay(const Goods& goods) const {
  return std::ranges::any_of(orders_, [&](const Order& order) {
    // Goods paid for at second 100 are blocked until 160, then free again even if nothing was
    // delivered.
    return order.goods == goods && order.paid_at > 0 && Now() - order.paid_at < kLongestWait;
  });
}

void Payment::Delivered(int recharge) {
  std::erase_if(orders_, [](const Order& order) {  // long paid: it came with a login, after a lost line
    return order.paid_at > 0 && Now() - order.paid_at >= kLongestWait;
  });
  // The oldest undelivered order with this recharge is taken. If there is none, as after a
  // restart, nothing is left to settle.
  const auto found = std::ranges::find_if(
      orders_, [&](const Order& order) { return order.goods.recharge == recharge && !order.is_delivered; });
  if (found == orders_.end()) return;
  found->is_delivered = true;
  if (found->paid_at > 0) orders_.erase(found);  // else the publisher's answer is still to come
}

}  // namespace Game
