/*
 * Turns item ids into what a profile or a battle shows. Emojis, portraits and frames take two
 * lookups, since para1 of the item row names the row of a second table that holds the picture.
 * Parse and ClearBattleEmojis share the emoji list of the battle; the other functions here are
 * static and keep nothing.
 */
#include "model/collecting_model.h"

#include "config/battle_tables.h"
#include "config/collectable_tables.h"
#include "config/item_tables.h"
#include "config/split.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"

namespace Game {

bool CollectingModel::ParseAvatar(std::string_view avatar, int& avatarID, int& avatarFrameID) {
  const auto parts = Split(avatar, '_');
  if (parts.empty()) return false;
  // A part that is there but is no number becomes 0, unlike a missing one: "12" sets the avatar
  // and leaves the frame alone.
  avatarID = ParseInt(parts[0]).value_or(0);
  if (parts.size() > 1) avatarFrameID = ParseInt(parts[1]).value_or(0);
  return true;
}

void CollectingModel::Parse(std::span<const int> collects, int& cardBackID, int& monumentID,
                            bool includeEmojis) {
  cardBackID = monumentID = 0;
  // Emptied only when it is refilled, so a call without emojis keeps the list of an earlier one.
  if (includeEmojis) battle_emojis_.clear();
  for (const int id : collects) {
    const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(id);
    if (!item) continue;
    // Of several card backs the last one wins; so it is with monuments.
    if (item->GetItemType() == ItemType::CardBack) cardBackID = item->para1;
    if (item->GetItemType() == ItemType::Monument) monumentID = item->para1;
    if (item->GetItemType() != ItemType::Emotion || !includeEmojis) continue;
    if (const Cfg_Emotion_JsonData* emoji = Cfg_Emotion_JsonReader::GetConfig(item->para1))
      battle_emojis_.push_back({emoji->id, emoji->activeItem, emoji->image, emoji->order});
  }
}

void CollectingModel::ClearBattleEmojis() {
  battle_emojis_.clear();
  ForbidEmoji = false;
}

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

// With dates 100 and 200 the answer is Hide at 99, Locked at 150 and Unlocked from 200 on. What is
// owned or in use skips the dates.
CollectingStatus CollectingModel::CheckStatus(CollectingStatus status, int64_t beginDate,
                                              int64_t beginPurchaseDate) {
  if (status == CollectingStatus::InUse || status == CollectingStatus::Activated) return status;
  const TimeTools& clock = Singleton<TimeTools>::Ref();
  if (!clock.IsEqualOrGreaterThan(beginDate)) return CollectingStatus::Hide;
  return clock.IsEqualOrGreaterThan(beginPurchaseDate) ? CollectingStatus::Unlocked
                                                       : CollectingStatus::Locked;
}

}  // namespace Game
