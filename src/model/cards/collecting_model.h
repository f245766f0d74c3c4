#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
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

/// What dresses the player up: card backs, emojis, monuments, avatars and their frames. Their lists stay only
/// while a screen shows them. `Singleton<CollectingModel>`.
class CollectingModel : public BaseModel {
 public:
  static constexpr int EMOJIS_IN_USING_LIMIT = 16;

  struct CollectingItem {
    int ID = 0;  // key of its own table
    std::string Name, IconPath, Tips;
    int ConsumeID1 = 0, ConsumeNum1 = 0, ConsumeID2 = 0, ConsumeNum2 = 0;  // the two prices
    std::string ConsumeIconPath;
    int ActivateItemID = 0;  // the item that gives it
    int Order = 0;
    int64_t UnlockTime = 0;  // on sale from then on
    CollectingStatus Status = CollectingStatus::Hide;
    std::string AvatarPath;  // frames: the picture that they are shown around
  };
  using Items = std::vector<CollectingItem>;

  /// Card backs, emojis and monuments: the player chooses among them until ClearCache.
  void Init();
  /// Avatars and their frames. The first time he wears what he is known by.
  void InitAvatar();
  void ClearCache();
  void Clear();
  /// Those that the player owns or could buy, first what is in use.
  Items& Get(CollectingType collectingType) { return collecting_[collectingType]; }
  int Count(CollectingType collectingType) { return static_cast<int>(Get(collectingType).size()); }
  void Sort(CollectingType collectingType);
  void SetStatus(CollectingType collectingType, int id, CollectingStatus status);
  int GetTotalLines(CollectingType collectingType, int maxItemsPerLine);
  /// Its place in the list; -1: none is in use.
  int IndexOfInUsing(CollectingType collectingType);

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
  /// What the player himself wears, by item ids. An empty list leaves his emojis.
  void Parse(std::span<const int> myCollects);
  /// The same from the server. Who is just choosing keeps his choice: the wardrobe tells it when it closes.
  void Hear(std::span<const int> myCollects);

  // The emojis that he takes into battle, in their slots.
  /// Into the first free slot; -1 when there is none, or when it is in one already.
  int AddInUsingEmoji(const EmojiIcon& emoji);
  int RemoveInUsingEmoji(const EmojiIcon& emoji);
  bool ExsitsEmptyInUsingEmoji() const;
  const EmojiIcon* GetInUsingEmojiAtIndex(int index) const;  // none: the slot is empty
  const EmojiIcon* GetInUsingEmoji(int emojiID) const;
  std::vector<int> EmojisInUsing() const;  // their items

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

  // Red points: new ones that the player has not looked at.
  static int GetRedPointNum(CollectingType collectingType);

  /// Where something that is not owned stands by now. The dates are seconds of the server's clock.
  static CollectingStatus CheckStatus(CollectingStatus status, int64_t beginDate, int64_t beginPurchaseDate);

 private:
  std::map<CollectingType, Items> collecting_;
  bool isChoosing_ = false;  // what to wear
  std::vector<std::optional<EmojiIcon>> in_using_emojis_{EMOJIS_IN_USING_LIMIT};
  std::vector<EmojiIcon> battle_emojis_;
  std::array<int, static_cast<size_t>(CollectingType::Count)> inUsingIDArr_{};
};

}  // namespace Game
