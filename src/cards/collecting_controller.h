#pragma once

namespace Protocol {
class response1121;
}

namespace Game {

/// What the player does with the things that dress him up: `Singleton<CollectingController>`.
class CollectingController {
 public:
  /// CollectingModel::EmojiIcon, and whether my side has sent it.
  static constexpr const char* PlayEmojiEvent = "CollectingController.PlayEmojiEvent";

  CollectingController();

  /// Shows an emoji to both players of the battle; 0 is the one of a player who gives up.
  void Req1121(int emojiID);

 private:
  void OnRsp1121(const Protocol::response1121& rsp);
};

}  // namespace Game
