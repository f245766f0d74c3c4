#pragma once

#include <vector>

#include "model/battles/emoji_events.h"
#include "model/cards/card_events.h"
#include "model/cards/collecting_model.h"
#include "model/offers/shop_model.h"
#include "net/reply_action.h"
#include "ui/stack/bundle.h"

namespace Game {

/// What the player does with the things that dress him up: `Singleton<CollectingController>`.
class CollectingController {
 public:
  /// CollectingModel::EmojiIcon, and whether my side has sent it.
  static constexpr auto PlayEmojiEvent = kEmojiShown;
  static constexpr auto CollectionItemActivetedEvent = kCollectableUnlocked;
  static constexpr auto UseItemEvent = kCollectableUsed;
  static constexpr auto CollectionItemRelockedEvent = kTalentForgotten;

  void Req1121(int emojiID);  // an emoji in the battle, see PvpSceneController

  // A hero learns a talent, uses a learned one, or forgets it.
  void OnReq1620(int talentId, int heroId, ReplyAction action = {});
  void OnReq1621(int talentId, int heroId, ReplyAction action = {});
  void OnReq1622(int talentId, int heroId, ReplyAction action = {});

  /// Buys a collectable by its item, at the first or second of its prices. `type`: its CollectingType + 1.
  void OnReq1611(int itmeID, int consumeType, int type);
  /// The card wears this special front. `type`: 0 hero, 1 equipment, 2 item.
  void OnReq1612(int target, int itemID, int type);
  /// What the player wears: items of card back, monument and emojis.
  void OnReq1613(const std::vector<int>& myCollects);

  // --- screens
  /// The wardrobe.
  static void ShowMyCollectingLayer();
  static void ShowAvatarLayer();
  /// Is this what he wants to buy? One thing with its picture.
  static void ShowBuyConfirmLayer(BuyInfoPtr buyInfoModel, Action onBuyCallback);
  /// The same in words alone; its price is the text `ExtensionField`.
  static void ShowBuySomethingConfirmLayer(BuyInfoPtr buyInfoModel, Action onBuyCallback);
  /// Something for the wardrobe, at one price or two. The callback runs however it closes.
  static void ShowBuyOptionsLayer(BuyOptionsModel buyOptionsModel, Action callback = {});
  static void ShowBuyOptionsLayer(CollectingType type, const CollectingModel::CollectingItem& item);
};

}  // namespace Game
