#pragma once

#include "model/card_events.h"
#include "net/reply_action.h"

namespace Protocol {
class response1121;
class response1620;
class response1621;
class response1622;
}  // namespace Protocol

namespace Game {

/// What the player does with the things that dress him up: `Singleton<CollectingController>`.
class CollectingController {
 public:
  /// CollectingModel::EmojiIcon, and whether my side has sent it.
  static constexpr const char* PlayEmojiEvent = "CollectingController.PlayEmojiEvent";
  static constexpr auto CollectionItemActivetedEvent = kCollectableUnlocked;
  static constexpr auto UseItemEvent = kCollectableUsed;
  static constexpr auto CollectionItemRelockedEvent = kTalentForgotten;

  CollectingController();

  /// Shows an emoji to both players of the battle; 0 is the one of a player who gives up.
  void Req1121(int emojiID);

  // A hero learns a talent, uses a learned one, or forgets it.
  void OnReq1620(int talentId, int heroId, ReplyAction action = {});
  void OnReq1621(int talentId, int heroId, ReplyAction action = {});
  void OnReq1622(int talentId, int heroId, ReplyAction action = {});

 private:
  void OnRsp1121(const Protocol::response1121& rsp);
  void OnRsp1620(const Protocol::response1620& reply);
  void OnRsp1621(const Protocol::response1621& reply);
  void OnRsp1622(const Protocol::response1622& reply);
};

}  // namespace Game
