#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"

namespace Game {

enum class CollectingType {
  CardBack,
  Emoji,
  Tombstone,
  FlashCard,
  Skin,
  Avatar,
  AvatarFrame,
  Count,
  BlindBox,
  Talent,
};

/// How far a collectable has come.
enum class CollectingStatus {
  InUse = 1,
  Activated,  // owned
  Unlocked,   // for sale
  Locked,     // shown, not yet for sale
  Hide,       // not yet released
};

/// Avatars and the other things that dress a player's profile: `Singleton<CollectingModel>`.
class CollectingModel : public BaseModel {
 public:
  /// What a player's record says of his looks, "<avatar item>_<frame item>". False for an empty text; a part
  /// that is not there leaves its id as it was.
  static bool ParseAvatar(std::string_view avatar, int& avatarID, int& avatarFrameID);

  /// An emoji as players send it.
  struct EmojiIcon {
    int ID = 0;  // key of Cfg_Emotion_Json
    int ActivateItemID = 0;
    std::string IconPath;
    int Order = 0;
  };
  /// What a player in a battle wears, by item ids: gives the rows of card back and monument, 0 for none.
  /// `includeEmojis`: his emojis become those of the battle.
  void Parse(std::span<const int> collects, int& cardBackID, int& monumentID, bool includeEmojis);
  const std::vector<EmojiIcon>& BattleEmojis() const { return battle_emojis_; }
  void ClearBattleEmojis();
  bool ForbidEmoji = false;  // the player wants to see none in this battle

  // Asset paths, empty when the item has no picture.
  static std::string AvatarPath(int avatarItemID);  // items that are no avatars lend their own
  static std::string AvatarFramePath(int avatarFrameItemID);

  /// The item in use of a kind from card backs to avatar frames; 0: none.
  int GetInUsingID(CollectingType collectingType) const {
    return collectingType < CollectingType::Count ? inUsingIDArr_[static_cast<size_t>(collectingType)] : 0;
  }
  void SetInUsingID(CollectingType collectingType, int itemID) {
    if (collectingType < CollectingType::Count) inUsingIDArr_[static_cast<size_t>(collectingType)] = itemID;
  }

  /// Where something that is not owned stands by now. The dates are seconds of the server's clock.
  static CollectingStatus CheckStatus(CollectingStatus status, int64_t beginDate, int64_t beginPurchaseDate);

 private:
  std::vector<EmojiIcon> battle_emojis_;
  std::array<int, static_cast<size_t>(CollectingType::Count)> inUsingIDArr_{};
};

}  // namespace Game
