#pragma once

#include "engine/core/event.h"

// What happens in the shop and in the card draw.

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class AwardResult;
class CAwardMsg;
}  // namespace Protocol

namespace Game {

/// The pools of the card draw have changed.
inline constexpr engine::Event<> kDrawPoolsChanged{"ShopController.RefreshEvent"};
inline constexpr engine::Event<> kDrawPoolSoldOut{"ShopController.SellOutEvent"};
/// The pool. What was drawn shows itself.
inline constexpr engine::Event<int> kCardsDrawn{"ShopController.DrawCardEvent"};

/// All goods of the shop were told anew: read ShopModel. True: some list holds other goods than before.
inline constexpr engine::Event<bool> kShopChanged{"ShopController.RefreshGeneralShopEvent"};
/// A ShopModel::Type and the goods.
inline constexpr engine::Event<int, int> kShopItemChanged{"ShopController.UpdateShopItemEvent"};
/// The goods, and how often the player has bought them.
inline constexpr engine::Event<int, int> kGoodsBought{"ShopController.BuyCollectItemSuccessEvent"};
inline constexpr engine::Event<int> kLookBought{"ShopController.BuyTimeLimitedAppearanceSuccessEvent"};
/// The tile that sells the recharge. Its goods are in the bag.
inline constexpr engine::Event<int> kRecharged{"ShopController.RechargeSuccessEvent"};
inline constexpr engine::Event<> kCoinsBought{"ShopController.BuyCoinsSuccessEvent"};
/// What the shop's keeper says to it, a VoiceModel::ConditionType.
inline constexpr engine::Event<int> kPurchasePraised{"ShopController.BuyMiniDrawBoxSuccessEvent"};
/// The lobby's tab whose badge may have changed.
inline constexpr engine::Event<int> kShopMarksChanged{"ShopController.RedPointRefreshEvent"};

}  // namespace Game
