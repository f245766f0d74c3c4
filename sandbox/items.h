#pragma once

namespace sandbox {

// The items and kinds of items that the servers treat in their own way. The client calls them by other names,
// in foundation/constant.h and config/item_tables.h (ItemType).

/// Rows of Cfg_Item_Json.
inline constexpr int kCoins = 120600, kDiamonds = 120601, kApplause = 120603, kZest = 120604;
inline constexpr int kOldDrawTickets = 120605;  // of old accounts: they become the others
inline constexpr int kArenaTickets = 120606, kWardrobeCoins = 120607, kDrawTickets = 120608;
inline constexpr int kBouquets = 120609, kMagicDust = 120610, kPaperScraps = 120611, kGildedKeys = 120637;

/// Their itemType, which is also the cardtype of cards.
enum ItemKind {
  kHeroCard = 3,
  kEquipmentCard = 5,
  kItemCard = 6,
  kCostume = 8,
  kTicketPoints = 9,  // raise the season ticket
  kEmoji = 10,
  kTalentStones = 12,
  kCardBack = 14,
  kKeepsake = 15,
  kFoil = 16,
  kAvatar = 17,
  kFrame = 18,
  kPickOfMany = 20,  // boxes, from here on
  kBlindBox,
  kOneCard,
  kPack,
  kPickOne,
};

/// The number of a costume is that of its hero with one more digit.
inline constexpr int kCostumesOfAHero = 10;

constexpr bool IsCard(int kind) {
  return kind == kHeroCard || kind == kEquipmentCard || kind == kItemCard;
}
/// What only looks good. Nobody has it twice.
constexpr bool IsLook(int kind) {
  return kind == kCostume || kind == kEmoji || (kind >= kCardBack && kind <= kFrame);
}

}  // namespace sandbox
