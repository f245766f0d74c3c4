/*
 * Declares the typed keys under which callers put arguments into a bundle and dialogs read them
 * back. Each constant ties a string to a value type, so Put and Get through the same constant
 * agree on both. The strings often differ from the constants' names, kActivity being "tabSelect",
 * so a search for one does not find the other.
 */
#pragma once

#include <memory>
#include <string>

#include "engine/core/math.h"
#include "foundation/extra.h"
#include "model/battles/fighting_a_duel.h"
#include "model/people/social_model.h"
#include "ui/stack/bundle.h"

namespace Game {

// Declarations are enough here, as the keys hold only shared pointers; code that looks inside
// needs the full types.
struct BaseCard;
struct BuyInfoModel;
}  // namespace Game

/// What several dialogs take, or features' screens that are opened from here. Anything else stands in the
/// class that reads it.
namespace Game::DialogExtra {

inline constexpr Extra<std::string> kMsg{"msg"};
inline constexpr Extra<std::string> kTitle{"title"};
inline constexpr Extra<std::string> kButtonText{"buttonText"};
inline constexpr Extra<std::string> kIconPath{"iconPath"};
// AlertDialogLayer reads this one, ConfirmDialogLayer the three below; CommonScrollDialog shares
// kCallbackOK.
inline constexpr Extra<Action> kCallback{"callback"};
inline constexpr Extra<Action> kCallbackOK{"callbackOK"};
inline constexpr Extra<Action> kCallbackCancel{"callbackCancel"};
inline constexpr Extra<Action> kCallbackClose{"callbackClose"};
inline constexpr Extra<std::string> kImg{"img"};
inline constexpr Extra<std::string> kUrl{"url"};
inline constexpr Extra<std::string> kDesc{"desc"};
// CommonToast places itself at kPos first and then adds kFixPos to its anchored position.
inline constexpr Extra<engine::Vec3> kPos{"pos"};
inline constexpr Extra<engine::Vec2> kFixPos{"fixPos"};

inline constexpr Extra<std::string> kActivityTitle{"CommonActivityScrollDialogTitle"};
inline constexpr Extra<std::string> kActivityBody{"CommonActivityScrollDialogBody"};
inline constexpr Extra<bool> kActivityShowRule{"CommonActivityShowRule"};
inline constexpr Extra<std::shared_ptr<BaseCard>> kBaseCard{"BaseCardKey"};
// ShowDraws sends its pool under this key too.
inline constexpr Extra<int> kCurrency{"ScrollToCurrencyItemIDKey"};  // the shop's shelf: an item's id
inline constexpr Extra<Action> kShopClosed{"CallBack"};
inline constexpr Extra<int> kReconnectNum{"reconnectNum"};
// Const, so a reader shares the model but cannot change it through this pointer.
inline constexpr Extra<std::shared_ptr<const BuyInfoModel>> kBuyInfo{"BuyInfoModel"};
inline constexpr Extra<Action> kOnBuy{"OnBuyCallBack"};

inline constexpr Extra<bool> kInBattle{"IsFight"};
inline constexpr Extra<bool> kOffersTicket{"CallBuyBattlePass"};
inline constexpr Extra<int> kActivity{"tabSelect"};
inline constexpr Extra<Action> kActivitiesClosed{"cancel"};
inline constexpr Extra<SocialModel::Social> kPerson{"Social"};
inline constexpr Extra<int> kRival{"friendID"};
inline constexpr Extra<FightingADuelModel::Duel> kBattle{"FightingInfo"};

}  // namespace Game::DialogExtra
