/*
 * Keeps what the player wears and the lists from which he chooses it. Init and InitAvatar fill
 * collecting_ from the config tables and the bag through List, and ClearCache drops those lists
 * again. Emojis move between their list and in_using_emojis_: a slot takes one off the list, and
 * freeing the slot puts it back. Two sorts of id are in play: inUsingIDArr_ and the lists given to
 * Parse hold item ids, while CollectingItem::ID and EmojiIcon::ID are row keys, which an item
 * names in its para1. Hear passes nothing on between Init and ClearCache.
 */
#include "model/cards/collecting_model.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "config/battle_tables.h"
#include "config/collectable_tables.h"
#include "config/item_tables.h"
#include "config/split.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/red_point_model.h"

namespace Game {

static const AtLogout kForgetCollectingModel("CollectingModel",
                                             [] { Singleton<CollectingModel>::Ref().Clear(); });

namespace {

using Items = CollectingModel::Items;
using enum CollectingStatus;

std::string NameOf(int item) {
  const Cfg_Item_JsonData* row = Cfg_Item_JsonReader::GetConfig(item);
  return row ? row->itemName() : "";
}
std::string SmallIconOf(int item) {
  const Cfg_Item_JsonData* row = Cfg_Item_JsonReader::GetConfig(item);
  return row ? row->icon2 : "";
}

// Status decides first and Order only among equals. It relies on the numeric order of
// CollectingStatus, so moving an enumerator there changes what the player sees first.
bool Comes(const CollectingModel::CollectingItem& a, const CollectingModel::CollectingItem& b) {
  return std::tie(a.Status, a.Order) < std::tie(b.Status, b.Order);
}

/// All of a table that the player owns, and with `for_sale` what he could buy by now.
template <class Reader>
Items List(ItemType kind, std::string Reader::Row::* picture, bool for_sale) {
  Items items;
  const std::vector<int> owned = Singleton<ItemModel>::Ref().GetOwnedItemList(kind);
  const TimeTools& clock = Singleton<TimeTools>::Ref();
  for (const auto& [id, row] : Reader::DataInFile()) {
    // The owned list is compared with row keys here, not with the ids of the items that unlock the
    // rows.
    const bool is_owned = std::ranges::find(owned, id) != owned.end();
    // The release date holds back only what is not owned; an owned row is listed even before its
    // beginDate.
    if (!is_owned && !clock.IsEqualOrGreaterThan(row.beginDate)) continue;
    const bool has = is_owned || row.defaultPossess == 1;
    // A row that the player lacks needs both for_sale and a beginPurchase that has come. One that
    // is released but not yet on sale is therefore left out, not listed as Locked.
    if (!has && !(for_sale && clock.IsEqualOrGreaterThan(row.beginPurchase))) continue;
    // Only one price gets an icon: avatars show the first currency, all other kinds the second.
    const int priced_in = kind == ItemType::Avatar ? row.resourceType : row.resourceType2;
    items.push_back({.ID = id,
                     .Name = NameOf(row.activeItem),
                     .IconPath = row.*picture,
                     .Tips = row.tips(),
                     .ConsumeID1 = row.resourceType,
                     .ConsumeNum1 = row.consume,
                     .ConsumeID2 = row.resourceType2,
                     .ConsumeNum2 = row.consume2,
                     .ConsumeIconPath = SmallIconOf(priced_in),
                     .ActivateItemID = row.activeItem,
                     .Order = row.order,
                     .UnlockTime = row.beginPurchase,
                     .Status = has ? Activated : Unlocked});
  }
  // Entries with the same Status and Order stay in the order of the table.
  std::ranges::stable_sort(items, Comes);
  return items;
}

}  // namespace

// Sets isChoosing_ before anything else, so that Hear leaves the choices alone until ClearCache. A
// list that comes out empty is not stored, so whatever collecting_ held for that type stays.
void CollectingModel::Init() {
  isChoosing_ = true;
  const auto store = [&](CollectingType type, Items items) {
    if (!items.empty()) collecting_[type] = std::move(items);
  };
  store(CollectingType::CardBack,
        List<Cfg_CardBack_JsonReader>(ItemType::CardBack, &Cfg_CardBack_JsonData::cardBack, true));
  store(CollectingType::Tombstone,
        List<Cfg_Monument_JsonReader>(ItemType::Monument, &Cfg_Monument_JsonData::icon, true));
  Items emojis = List<Cfg_Emotion_JsonReader>(ItemType::Emotion, &Cfg_Emotion_JsonData::image, false);
  // An emoji is either in a slot or on the list, so those in use are taken out here, just as
  // AddInUsingEmoji does later. The row is read without a null check because the ID was taken from
  // the same table in List.
  std::erase_if(emojis, [&](const CollectingItem& emoji) {
    return !Cfg_Emotion_JsonReader::GetConfig(emoji.ID)->show || GetInUsingEmoji(emoji.ID);
  });
  store(CollectingType::Emoji, std::move(emojis));
}

void CollectingModel::InitAvatar() {
  const auto& player = Singleton<PlayerModel>::Ref().BaseInfo;
  // An empty frame list means that this is the first call since ClearCache, so the ids of the
  // player's record are taken over. On later calls the list is filled, and copying them again
  // would undo a choice not yet saved.
  if (Get(CollectingType::AvatarFrame).empty()) {  // else he is choosing
    SetInUsingID(CollectingType::Avatar, player.avatarID);
    SetInUsingID(CollectingType::AvatarFrame, player.avatarFrameID);
  }
  Items avatars = List<Cfg_Portrait_JsonReader>(ItemType::Avatar, &Cfg_Portrait_JsonData::Portrait, false);
  if (!avatars.empty()) Get(CollectingType::Avatar) = std::move(avatars);
  Items frames = List<Cfg_PortraitFrame_JsonReader>(ItemType::AvatarFrame,
                                                    &Cfg_PortraitFrame_JsonData::PortraitFrame, true);
  // Each frame is previewed around the avatar of the player's record, not around the one that
  // SetInUsingID may hold by now.
  for (CollectingItem& frame : frames) frame.AvatarPath = AvatarPath(player.avatarID);
  if (!frames.empty()) Get(CollectingType::AvatarFrame) = std::move(frames);
}

// Drops the lists but keeps the worn ids and the emoji slots, and lets Hear through again.
void CollectingModel::ClearCache() {
  collecting_.clear();
  isChoosing_ = false;
}

// Goes further than ClearCache: all slots become empty, with their number back at the limit, and
// every worn id returns to 0. Without it the next login would start with the looks of the last
// player.
void CollectingModel::Clear() {
  ClearCache();
  in_using_emojis_.assign(EMOJIS_IN_USING_LIMIT, {});
  inUsingIDArr_.fill(0);
}

void CollectingModel::Sort(CollectingType collectingType) {
  std::ranges::stable_sort(Get(collectingType), Comes);
}

// Takes the row key, not the item id, and does nothing when the list lacks it. The entry keeps its
// place, so Sort has to follow if the order should show the new status.
void CollectingModel::SetStatus(CollectingType collectingType, int id, CollectingStatus status) {
  Items& items = Get(collectingType);
  if (const auto item = std::ranges::find(items, id, &CollectingItem::ID); item != items.end())
    item->Status = status;
}

// Rounds up: 17 entries at 5 a line give (17 + 4) / 5 = 4 lines, the last with 2. A width of 0 or
// less gives 0 instead of a division by zero.
int CollectingModel::GetTotalLines(CollectingType collectingType, int maxItemsPerLine) {
  return maxItemsPerLine > 0 ? (Count(collectingType) + maxItemsPerLine - 1) / maxItemsPerLine : 0;
}

// The id in use is an item id, hence the comparison with ActivateItemID and not with ID. The index
// holds only until the list is sorted or changed.
int CollectingModel::IndexOfInUsing(CollectingType collectingType) {
  const Items& items = Get(collectingType);
  const auto item = std::ranges::find(items, GetInUsingID(collectingType), &CollectingItem::ActivateItemID);
  return item == items.end() ? -1 : static_cast<int>(item - items.begin());
}

void CollectingModel::Hear(std::span<const int> myCollects) {
  if (!isChoosing_) Parse(myCollects);
}

void CollectingModel::Parse(std::span<const int> myCollects) {
  // Avatar and frame are no part of it: who comes back to the server while he chooses one keeps his choice.
  SetInUsingID(CollectingType::CardBack, 0);
  SetInUsingID(CollectingType::Tombstone, 0);
  // Card back and monument are reset before this return, so an empty list takes both off and
  // leaves only the emojis as they were.
  if (myCollects.empty()) return;
  // Any list that is not empty replaces the emojis as a whole, so one without emojis leaves all
  // slots empty.
  in_using_emojis_.clear();
  for (const int id : myCollects) {
    const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(id);
    if (!item) continue;
    // Here the item id itself is kept, unlike in the battle overload, which gives the row from
    // para1. If a list names two card backs, the later one wins.
    if (item->GetItemType() == ItemType::CardBack) SetInUsingID(CollectingType::CardBack, id);
    if (item->GetItemType() == ItemType::Monument) SetInUsingID(CollectingType::Tombstone, id);
    if (item->GetItemType() != ItemType::Emotion) continue;
    if (const Cfg_Emotion_JsonData* emoji = Cfg_Emotion_JsonReader::GetConfig(item->para1))
      in_using_emojis_.push_back(EmojiIcon{emoji->id, emoji->activeItem, emoji->image, emoji->order});
  }
  // AddInUsingEmoji looks for an empty slot and never makes one, so the rest must exist as empty
  // slots: 3 emojis fill slots 0 to 2 and leave 13 free.
  if (in_using_emojis_.size() < EMOJIS_IN_USING_LIMIT) in_using_emojis_.resize(EMOJIS_IN_USING_LIMIT);
}

// Fills the lowest gap, so an emoji added after one was removed takes that place. Both refusals
// come before any change, so -1 means that neither slots nor list were touched.
int CollectingModel::AddInUsingEmoji(const EmojiIcon& emoji) {
  if (GetInUsingEmoji(emoji.ID)) return -1;
  const auto slot = std::ranges::find_if(in_using_emojis_, [](const auto& one) { return !one; });
  if (slot == in_using_emojis_.end()) return -1;
  *slot = emoji;
  std::erase_if(Get(CollectingType::Emoji), [&](const CollectingItem& item) { return item.ID == emoji.ID; });
  return static_cast<int>(slot - in_using_emojis_.begin());
}

int CollectingModel::RemoveInUsingEmoji(const EmojiIcon& emoji) {
  const auto slot =
      std::ranges::find_if(in_using_emojis_, [&](const auto& one) { return one && one->ID == emoji.ID; });
  // This has to come before the slot is reset: the caller may pass the very emoji that
  // GetInUsingEmojiAtIndex points to, and the reset would destroy it before it is copied. The
  // entry goes to the end of the list, with no name, tips or prices, so Sort is needed to bring it
  // to its place.
  Get(CollectingType::Emoji)
      .push_back({.ID = emoji.ID,
                  .IconPath = emoji.IconPath,
                  .ActivateItemID = emoji.ActivateItemID,
                  .Order = emoji.Order,
                  .Status = Activated});
  if (slot == in_using_emojis_.end()) return -1;
  // Only this slot is emptied; the emojis behind it do not move up, so their indices stay valid.
  slot->reset();
  return static_cast<int>(slot - in_using_emojis_.begin());
}

bool CollectingModel::ExsitsEmptyInUsingEmoji() const {
  return std::ranges::any_of(in_using_emojis_, [](const auto& emoji) { return !emoji; });
}

// Any index is allowed, negative ones included, since std::ssize keeps the comparison signed. The
// pointer leads into the slot itself and must not be kept once the slots change.
const CollectingModel::EmojiIcon* CollectingModel::GetInUsingEmojiAtIndex(int index) const {
  const bool filled = index >= 0 && index < std::ssize(in_using_emojis_) && in_using_emojis_[index];
  return filled ? &*in_using_emojis_[index] : nullptr;
}

const CollectingModel::EmojiIcon* CollectingModel::GetInUsingEmoji(int emojiID) const {
  for (const auto& emoji : in_using_emojis_)
    if (emoji && emoji->ID == emojiID) return &*emoji;
  return nullptr;
}

// Gives item ids in slot order, the form that Parse reads. Gaps are not passed on: emojis in slots
// 0 and 3 come back in slots 0 and 1.
std::vector<int> CollectingModel::EmojisInUsing() const {
  std::vector<int> items;
  for (const auto& emoji : in_using_emojis_)
    if (emoji) items.push_back(emoji->ActivateItemID);
  return items;
}

// Adds the newly gained items of the kind to the red points of its mark. Types without a row in
// kKinds, such as Skin or FlashCard, give 0, so a new type needs its row here.
int CollectingModel::GetRedPointNum(CollectingType collectingType) {
  struct Kind {
    CollectingType type;
    ItemType item;
    RedPosType mark;
  };
  static constexpr Kind kKinds[] = {
      {CollectingType::CardBack, ItemType::CardBack, RedPosType::CardBg},
      {CollectingType::Emoji, ItemType::Emotion, RedPosType::Face},
      {CollectingType::Tombstone, ItemType::Monument, RedPosType::Monument},
      {CollectingType::Avatar, ItemType::Avatar, RedPosType::Avatar},
      {CollectingType::AvatarFrame, ItemType::AvatarFrame, RedPosType::AvatarFrame}};
  for (const Kind& kind : kKinds)
    if (kind.type == collectingType)
      return Singleton<ItemModel>::Ref().GetNewAddItemNum(kind.item) +
             Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(kind.mark);
  return 0;
}

// "12_34" gives 12 and 34, while "12" sets only the avatar and leaves the frame id alone. A part
// that is there but is no number becomes 0.
bool CollectingModel::ParseAvatar(std::string_view avatar, int& avatarID, int& avatarFrameID) {
  const auto parts = Split(avatar, '_');
  if (parts.empty()) return false;
  avatarID = ParseInt(parts[0]).value_or(0);
  if (parts.size() > 1) avatarFrameID = ParseInt(parts[1]).value_or(0);
  return true;
}

// Writes only to the two outputs and, if asked, to battle_emojis_; the player's own choices stay
// untouched. The outputs are zeroed first, so a kind missing from the list reads as 0 and not as
// what the caller had there.
void CollectingModel::Parse(std::span<const int> collects, int& cardBackID, int& monumentID,
                            bool includeEmojis) {
  cardBackID = monumentID = 0;
  // The emojis are cleared only when this call brings new ones, so reading the looks of another
  // player without them keeps those already gathered.
  if (includeEmojis) battle_emojis_.clear();
  for (const int id : collects) {
    const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(id);
    if (!item) continue;
    if (item->GetItemType() == ItemType::CardBack) cardBackID = item->para1;
    if (item->GetItemType() == ItemType::Monument) monumentID = item->para1;
    if (item->GetItemType() != ItemType::Emotion || !includeEmojis) continue;
    if (const Cfg_Emotion_JsonData* emoji = Cfg_Emotion_JsonReader::GetConfig(item->para1))
      battle_emojis_.push_back({emoji->id, emoji->activeItem, emoji->image, emoji->order});
  }
}

// Lifts ForbidEmoji as well, so the wish to see none does not outlast the battle.
void CollectingModel::ClearBattleEmojis() {
  battle_emojis_.clear();
  ForbidEmoji = false;
}

// For an avatar item the picture comes from its portrait row, found by para1. An unknown item and
// an avatar without such a row both give an empty path.
std::string CollectingModel::AvatarPath(int avatarItemID) {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(avatarItemID);
  if (!item) return {};
  if (item->GetItemType() != ItemType::Avatar) return item->avatarIcon;
  const Cfg_Portrait_JsonData* portrait = Cfg_Portrait_JsonReader::GetConfig(item->para1);
  return portrait ? portrait->Portrait : std::string();
}

std::string CollectingModel::AvatarFramePath(int avatarFrameItemID) {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(avatarFrameItemID);
  const Cfg_PortraitFrame_JsonData* frame =
      Cfg_PortraitFrame_JsonReader::GetConfig(item ? item->para1 : 0);  // row 0: whoever wears none
  return frame ? frame->PortraitFrame : std::string();
}

// Owned states pass through; any other is worked out anew from the dates, whatever was passed in.
// With a release at 100 and a sale from 200, the clock at 50 gives Hide, at 150 Locked and at 250
// Unlocked.
CollectingStatus CollectingModel::CheckStatus(CollectingStatus status, int64_t beginDate,
                                              int64_t beginPurchaseDate) {
  if (status == CollectingStatus::InUse || status == CollectingStatus::Activated) return status;
  const TimeTools& clock = Singleton<TimeTools>::Ref();
  if (!clock.IsEqualOrGreaterThan(beginDate)) return CollectingStatus::Hide;
  return clock.IsEqualOrGreaterThan(beginPurchaseDate) ? CollectingStatus::Unlocked
                                                       : CollectingStatus::Locked;
}

}  // namespace Game
