#pragma once

#include <functional>
#include <vector>

#include "foundation/voice_model.h"
#include "model/offers/shop_events.h"
#include "model/offers/shop_model.h"
#include "net/reply_action.h"
#include "ui/stack/bundle.h"

namespace Game {

/// Buys and draws: `Singleton<ShopController>`. What is paid with money goes through Payment.
///
/// What a purchase brings is in the bag before its screens open; the goods change when these have closed.
class ShopController {
 public:
  // --- card draws; src/shop/draws hears the replies
  void OnReq1711(ReplyAction callback = {});  // the pools
  void OnReq1713(int shopID, DrawType type, ReplyAction callback = {});
  void OnReq1716(int cardPoolType, int pageIndex,
                 ReplyAction callback = {});  // a page of the history, from 0

  // --- the shop
  void OnReq1712(int shopID, ReplyAction callback = {});  // a parcel
  void OnReq1715(int shopID, ReplyAction callback = {});  // a look for a limited time
  void OnReq1740(int index, ReplyAction callback = {});   // coins: which pack, from 0
  void OnReq1741(ReplyAction callback = {});              // all goods
  /// `itemId`: the choice that the goods leave, else 0. `animType`: a Constant::EnumAnimType.
  void OnReq1742(int shopId, int itemId, int animType, ReplyAction callback = {});
  void OnReq1743(ReplyAction callback = {});  // zest

  // --- is this what he wants to buy?
  static void ShowCardBuyConfirmLayer(BuyInfoPtr buyInfoModel, int itemNum, Action onBuyCallback);
  static void ShowMultiItemsBuyConfirmLayer(BuyInfoPtr buyInfoModel,
                                            std::vector<ShopModel::DiscountItem::Award> awards,
                                            Action onBuyCallback);
  /// Missing tickets. The callback runs however it closes: true when he buys them.
  static void ShowDrawCardBuyConfirmLayer(BuyInfoPtr buyInfoModel, std::function<void(bool)> callback);
  static void ShowDrawCardRecordsLayer(int cardPoolType);

  /// What the shop's keeper says to such a haul. Ask before it is in the bag.
  static VoiceModel::ConditionType GetDrawCardVoiceType(
      const google::protobuf::RepeatedPtrField<Protocol::AwardResult>& awards);
};

}  // namespace Game
