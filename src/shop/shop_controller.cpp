/*
 * Sends the shop's requests, opens its dialogs and turns the server's replies into changes of the
 * bag, the models and the screens. A request function fills a message and passes it on with the
 * caller's callback; the bookkeeping is done by the handler that a static FromServer object ties
 * to the reply's number. Handlers settle costs and awards, and change a model before they send the
 * message that announces the change. Where awards are shown first, part of this waits in an action
 * that runs when the display ends.
 */
#include "shop/shop_controller.h"

#include <utility>

#include "config/item_tables.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/offers/achieve_task_model.h"
#include "model/offers/task_events.h"
#include "model/player/item_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "net/login_data.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "shop/buy_confirm_layers.h"
#include "shop/draws/draw_records_layer.h"
#include "shop/payment.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {

// Two parts of login reply 1002 go into ShopModel: the draw counts here, the card pools below.
static const AtLogin kDraws("ShopModel.ParseDrawCardTimes", [](const Protocol::response1002& reply) {
  Singleton<ShopModel>::Ref().ParseDrawCardTimes(reply.pyr().newshop().drawcardtimes());
});
static const AtLogin kPools("ShopModel.Init", [](const Protocol::response1002& reply) {
  Singleton<ShopModel>::Ref().Init(reply.pyr().newshop().drawcards());
});

namespace {

constexpr int kShopTab = 0;  // of the lobby
using Voice = VoiceModel::ConditionType;

// HearPurchase can pass Voice::None, which is sent like any other.
void Praise(Voice voice) {
  MessageCenter::DispatchMessage(kPurchasePraised, static_cast<int>(voice));
}

/// In the bag at once; told later, when the screens that show it have closed.
template <class Cost>
Action Paid(const Cost& cost) {
  // The capture is worked out when Paid is called, so the cost is booked then; the returned action
  // only tells it. Moving Keep into the body would delay the booking until the screens have
  // closed.
  return [award = Award(cost).Keep()] { award.Tell(); };
}

}  // namespace

// ---------------------------------------------------------------- requests

void ShopController::OnReq1711(ReplyAction callback) {
  Ask(Protocol::request1711(), std::move(callback), Loading::Icon);
}
// The callback is for the caller's own needs; the cost, the awards and the model are seen to by
// HearParcel.
void ShopController::OnReq1712(int shopID, ReplyAction callback) {
  Protocol::request1712 request;
  request.set_shopid(shopID);
  AskFor(request, std::move(callback), Loading::Icon);
}
void ShopController::OnReq1713(int shopID, DrawType type, ReplyAction callback) {
  Protocol::request1713 request;
  request.set_shopid(shopID);
  request.set_type(static_cast<int>(type));
  AskFor(request, std::move(callback), Loading::Icon);
}
void ShopController::OnReq1715(int shopID, ReplyAction callback) {
  Protocol::request1715 request;
  request.set_shopid(shopID);
  AskFor(request, std::move(callback), Loading::Icon);
}
void ShopController::OnReq1716(int cardPoolType, int pageIndex, ReplyAction callback) {
  Protocol::request1716 request;
  request.set_cardpooltype(cardPoolType);
  request.set_pageindex(pageIndex);
  Ask(request, std::move(callback), Loading::Icon);
}
void ShopController::OnReq1740(int index, ReplyAction callback) {
  Protocol::request1740 request;
  request.set_index(index);
  AskFor(request, std::move(callback), Loading::Icon);
}
// Asked without the loading icon. HearGoods puts the reply into the model and tells the screens.
void ShopController::OnReq1741(ReplyAction callback) {
  Ask(Protocol::request1741(), std::move(callback));
}
void ShopController::OnReq1742(int shopId, int itemId, int animType, ReplyAction callback) {
  Protocol::request1742 request;
  request.set_shopid(shopId);
  request.set_itemid(itemId);
  request.set_animtype(animType);
  // Only the card goods are searched, so an id found just among the exchange goods never counts as
  // free.
  const auto goods = Singleton<ShopModel>::Ref().Shop().FindCardItem(shopId);
  const bool is_free = goods && goods->Price < 1;  // and taken by a tap alone
  is_free ? AskOnce(request, std::move(callback)) : AskFor(request, std::move(callback));
}
void ShopController::OnReq1743(ReplyAction callback) {
  AskFor(Protocol::request1743(), std::move(callback));
}

// ---------------------------------------------------------------- dialogs

void ShopController::ShowCardBuyConfirmLayer(BuyInfoPtr buyInfoModel, int itemNum, Action onBuyCallback) {
  // With nothing to describe no dialog opens, and onBuyCallback is never run.
  if (!buyInfoModel) return;
  LayerManager::ShowLayer(LayerType::UI_Card_BuyConfirm_Layer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(UIBuyConfirmBaseLayer::BuyInfoModelKey, std::move(buyInfoModel))
                              .Put(UICardBuyConfirmLayer::kItemNum, itemNum)
                              .Put(UIBuyConfirmBaseLayer::OnBuyCallBackKey, std::move(onBuyCallback)));
}

void ShopController::ShowMultiItemsBuyConfirmLayer(BuyInfoPtr buyInfoModel,
                                                   std::vector<ShopModel::DiscountItem::Award> awards,
                                                   Action onBuyCallback) {
  if (!buyInfoModel) return;
  LayerManager::ShowLayer(LayerType::UI_MultiItems_BuyConfirm_Layer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(UIBuyConfirmBaseLayer::BuyInfoModelKey, std::move(buyInfoModel))
                              .Put(UIMultiItemsBuyConfirmLayer::kAwardList, std::move(awards))
                              .Put(UIBuyConfirmBaseLayer::OnBuyCallBackKey, std::move(onBuyCallback)));
}

// Unlike the two dialogs above, this one takes a callback with a bool and passes it under a key of
// its own layer.
void ShopController::ShowDrawCardBuyConfirmLayer(BuyInfoPtr buyInfoModel,
                                                 std::function<void(bool)> callback) {
  LayerManager::ShowLayer(LayerType::UI_DrawCard_BuyConfirm_Layer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(UIBuyConfirmBaseLayer::BuyInfoModelKey, std::move(buyInfoModel))
                              .Put(UILobbyDrawCardBuyConfirmLayer::kCallBack, std::move(callback)));
}

void ShopController::ShowDrawCardRecordsLayer(int cardPoolType) {
  LayerManager::ShowLayer(LayerType::DrawCardRecordsLayer, LayerKind::Screen,
                          Bundle().Put(UIDrawCardRecordsLayer::CardPoolTypeKey, cardPoolType));
}

// ---------------------------------------------------------------- replies

namespace {

void HearParcel(const Protocol::response1712& reply) {
  constexpr int kMiniPack = 1;
  UITools::HideCommonLoadingIcon();
  const Protocol::ShopResult& result = reply.shopresult();
  // The cost is taken at once, while the model and the shop's marks wait until the awards have
  // been shown.
  Award(result.cost()).Take();
  // The action owns a copy of the shop data, since the reply may be gone when it runs. The model
  // is updated before the messages, so that listeners read the new state.
  const Action ended = [data = result.shopdata()] {
    Singleton<ShopModel>::Ref().Update(&data, ShopModel::Type::Discount);
    MessageCenter::DispatchMessage(kShopItemChanged, static_cast<int>(ShopModel::Type::Discount),
                                   data.shopid());
    MessageCenter::DispatchMessage(kShopMarksChanged, kShopTab);
  };
  // Parcel 1 is shown like an opened box of cards, the others as plain awards. Both get the same
  // action for the end.
  if (result.shopdata().shopid() == kMiniPack)
    AwardController::ShowSingleDrawCardLayer(result.awards(), {}, true, ended);
  else
    Award(result.awards()).Present(ended);
}
// The number must belong to the response type that the handler takes, here response1712.
const FromServer kParcel(1712, HearParcel);

void HearRecharge(const Protocol::response1714& push) {
  UITools::HideCommonLoadingIcon();
  const int recharge = push.rechargeid();
  // Settles the order in Payment. Without a matching order, as after a restart, this changes
  // nothing there and the awards below are still given.
  Singleton<Payment>::Ref().Delivered(recharge);
  // The subscription presents its awards and is not entered with AddRecharge. Other recharges are
  // entered, and their awards, if there are some, go into the bag without that display.
  if (recharge == Constant::MagiclimbecRechargeID) {
    Award(push.awards()).Present();
  } else {
    Singleton<ShopModel>::Ref().AddRecharge(recharge);
    if (!push.awards().empty()) Award(push.awards()).Keep().LetFly();
  }
  // Comes last, when the order and the model are settled; the subscription tile refreshes itself
  // on this message.
  MessageCenter::DispatchMessage(kRecharged, ShopModel::RechargeItemID(recharge));
}
const FromServer kRecharge(1714, HearRecharge);

void HearLimitedLook(const Protocol::response1715& reply) {
  const Protocol::ShopResult& result = reply.shopresult();
  Award(result.cost()).Take();
  // As with a parcel, the action keeps its own copy of the shop data and updates the model before
  // it tells the screens.
  Award(result.awards()).Present([data = result.shopdata()] {
    Singleton<ShopModel>::Ref().Update(&data, ShopModel::Type::TimeLimitedAppearance);
    MessageCenter::DispatchMessage(kLookBought, data.shopid());
    MessageCenter::DispatchMessage(kShopMarksChanged, kShopTab);
  });
}
const FromServer kLimitedLook(1715, HearLimitedLook);

// Counts and reports the money only; what a recharge brings comes with 1714.
void HearPayment(const Protocol::response1730& push) {
  const int paid = push.currencynum(), total = push.totalcurrencynum();
  AdjustSdkManager::TrackEventIncome(paid, push.currency());
  // The total already includes this payment, so total - paid is the sum before it: 500 paid and a
  // total of 1200 give 700 and 1200.
  SDKManager::IsAddEventTotalPayment(total - paid, total);
  SDKManager::GetInstance().EventPaySucc(std::to_string(paid));
  Singleton<AchieveTaskModel>::Ref().OnRefreshCostMoney(total);
}
const FromServer kPayment(1730, HearPayment);

void HearBoughtCoins(const Protocol::response1740& reply) {
  Award(reply.cost()).Take();
  Award(reply.award()).Keep().LetFly();
  MessageCenter::DispatchMessage(kCoinsBought);
  // No award display is waited for here, so the praise is sent at once and not from an action.
  Praise(Voice::Condtn_6001);
}
const FromServer kBoughtCoins(1740, HearBoughtCoins);

void HearGoods(const Protocol::response1741& reply) {
  ShopModel& model = Singleton<ShopModel>::Ref();
  // Gives copies and fetches the shop anew at each call, so that `before` still holds the old
  // times after Parse.
  const auto times = [&] {
    const ShopModel::GeneralShop& shop = model.Shop();
    return std::array{shop.NextFreshTime, shop.CollectionNextFreshTime, shop.ExchangeNextFreshTime,
                      shop.TimeLimitedNextFreshTime};
  };
  const auto before = times();
  model.Parse(reply);
  // The flag is true when at least one of the four times has moved, for example that of the
  // exchange alone. With the same times it is false, though the goods may differ.
  MessageCenter::DispatchMessage(kShopChanged, times() != before);
  MessageCenter::DispatchMessage(kShopMarksChanged, kShopTab);
}
const FromServer kGoods(1741, HearGoods);

void HearPurchase(const Protocol::response1742& reply) {
  ShopModel& model = Singleton<ShopModel>::Ref();
  // The card goods are searched first, then the exchange. An id found in neither gives
  // ItemType::None, and the purchase is shown as a plain award.
  auto goods = model.Shop().FindCardItem(reply.shopid());
  if (!goods) goods = model.Shop().FindExchangeItem(reply.shopid());
  const ItemType kind = goods ? goods->ItemType : ItemType::None;
  if (kind == ItemType::ActiveTask) {
    Award(reply.cost()).Take();
    // Only the first entry of the cards is used. The ticket's messages go out only if LetFly
    // returns true; the sale is recorded below in either case.
    if (!reply.cards().empty() && Award(reply.cards(0).award()).Keep().LetFly()) {
      MessageCenter::DispatchMessage(kWarOrderShowsBefore);
      const BaseLayer* shop = LayerManager::IsOpen(LayerType::ShopLayer)
                                  ? LayerManager::GetLayer<BaseLayer>(LayerType::ShopLayer)
                                  : nullptr;
      const engine::Ref<engine::Canvas> canvas = shop ? shop->GetUIRootCanvas() : nullptr;
      // Eight above the shop's canvas: a sorting order of 100 sends 108. Without an open shop or
      // its canvas 0 is sent.
      MessageCenter::DispatchMessage(kWarOrderLifted, canvas ? canvas->sorting_order + 8 : 0);
    }
  } else {
    // The voice depends on what the player does not own yet, so it is chosen before the awards are
    // handed on. Asked afterwards, a new hero could already count as owned.
    const Voice voice = kind == ItemType::MiniDrawBox ? ShopController::GetDrawCardVoiceType(reply.cards())
                                                      : Voice::Condtn_6001;
    // Building this action books the cost; running it tells the cost and then sends the praise.
    const Action ended = [told = Paid(reply.cost()), voice] {
      told();
      Praise(voice);
    };
    if (kind == ItemType::MiniDrawBox)
      AwardController::ShowSingleDrawCardLayer(reply.cards(), {}, true, ended);
    else if (kind == ItemType::TargetedCard)
      Singleton<AwardController>::Ref().ShowMergeAward(reply.itemid(), reply.cards(), true, ended);
    else
      Award(reply.cards()).Present(ended);
  }
  // Unlike a parcel's, this update does not wait for the display to end, so the tiles may change
  // while the awards are still on the screen.
  model.SetSellCompleted(reply.shopid(), reply.buytimes());
  MessageCenter::DispatchMessage(kGoodsBought, reply.shopid(), reply.buytimes());
}
const FromServer kPurchase(1742, HearPurchase);

void HearBoughtZest(const Protocol::response1743& reply) {
  // Paid runs as an argument, so the cost is booked before the zest is presented and told
  // afterwards.
  Award(reply.cheese()).Present(Paid(reply.cost()));
}
const FromServer kBoughtZest(1743, HearBoughtZest);

}  // namespace

// The first award that the player does not own decides: a hero gives 4001, equipment 4002,
// anything else None. Later awards are not looked at, so an owned card, new equipment and a new
// hero, in that order, give 4002. If all are owned, the rarity of the first card decides. This
// only reads the models, but the result depends on being called before the awards reach the bag.
Voice ShopController::GetDrawCardVoiceType(
    const google::protobuf::RepeatedPtrField<Protocol::AwardResult>& awards) {
  for (const Protocol::AwardResult& each : awards) {
    const int item = each.award().originaward().bagitem().itemid();
    if (Singleton<ItemModel>::Ref().GetItem(item)) continue;
    const auto* row = Cfg_Item_JsonReader::GetConfig(item);
    const ItemType kind = row ? row->GetItemType() : ItemType::None;
    return kind == ItemType::Hero    ? Voice::Condtn_4001
           : kind == ItemType::Equip ? Voice::Condtn_4002
                                     : Voice::None;
  }
  if (awards.empty()) return Voice::None;
  // Reached only when nothing was new. Rarity 1, 2 and 3 give 4005, 4004 and 4003; an unknown
  // card, an ItemCard or another rarity gives None.
  const auto card = Singleton<CardModel>::Ref().Get(awards[0].award().originaward().bagitem().itemid());
  if (!card || card->ty == CardItemType::ItemCard) return Voice::None;
  switch (card->rare) {
    case 1:
      return Voice::Condtn_4005;
    case 2:
      return Voice::Condtn_4004;
    case 3:
      return Voice::Condtn_4003;
    default:
      return Voice::None;
  }
}

}  // namespace Game
