/*
 * Draws one collectable as a tile, handles taps on it, and notes which new ones have come into
 * view. Show copies the item into the tile, ShowStatus derives the marks from its status, and
 * OnChosen sets the highlight. A tap on an owned item is announced by a message, on which tiles of
 * the same kind set or drop their highlight. Because the tile holds a copy, OnUnlocked has to
 * update it apart from the model.
 */
#include "cards/collecting/ui_collecting_item.h"

#include <algorithm>
#include <string>

#include "cards/collecting_controller.h"
#include "config/item_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/item_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UICollectingItem)
DESCRIBED(UICollectingGroupItem)

namespace {

// Member functions have to write Game::Show, because UICollectingItem::Show hides this one.
void Show(const engine::Ref<engine::Object>& object, bool shown) {
  object->SetActive(shown);
}

}  // namespace

RedPosType UICollectingItem::GetRedPosType(CollectingType type) {
  switch (type) {
    case CollectingType::Emoji:
      return RedPosType::Face;
    case CollectingType::Tombstone:
      return RedPosType::Monument;
    case CollectingType::Avatar:
      return RedPosType::Avatar;
    case CollectingType::AvatarFrame:
      return RedPosType::AvatarFrame;
    default:
      return RedPosType::CardBg;
  }
}

void UICollectingItem::Show(CollectingType type, const Item& item) {
  type_ = type;
  item_ = item;
  SetPicture(Icon, item.IconPath);
  if (Name) Name->SetText(item.Name);
  if (AvatarInside)
    SetPicture(AvatarInside, CollectingModel::AvatarPath(
                                 Singleton<CollectingModel>::Ref().GetInUsingID(CollectingType::Avatar)));
  ShowStatus();
  OnChosen(type, Singleton<CollectingModel>::Ref().GetInUsingID(type));
}

void UICollectingItem::ShowStatus() {
  const bool for_sale = item_.Status == CollectingStatus::Unlocked;
  const bool locked = item_.Status == CollectingStatus::Locked;
  Game::Show(LockObj, locked);
  Game::Show(PriceObj, for_sale);
  Game::Show(NewObj, IsNew());
  // What is for sale is covered unless it is an emoji or a tombstone; of the locked kinds only
  // card backs are.
  if (DisabledMask)
    DisabledMask->SetActive(
        (for_sale && type_ != CollectingType::Emoji && type_ != CollectingType::Tombstone) ||
        (locked && type_ == CollectingType::CardBack));
  const bool fades = type_ == CollectingType::AvatarFrame || type_ == CollectingType::Tombstone;
  const bool faded = fades && item_.Status != CollectingStatus::Activated;
  constexpr engine::Color kFaded{1, 1, 70 / 255.0f, 1};
  UITools::Gray(faded, Icon.Get());
  if (faded) Icon->color = kFaded;
  if (for_sale) {
    const bool first = item_.ConsumeID1 > 0;  // else only the second price is asked
    // An item missing from the table gives null and so an empty picture path; the number is still
    // shown.
    const auto* price = Cfg_Item_JsonReader::GetConfig(first ? item_.ConsumeID1 : item_.ConsumeID2);
    SetPicture(ItemIcon, price ? price->icon2 : "");
    ItemNum->SetText(std::to_string(first ? item_.ConsumeNum1 : item_.ConsumeNum2));
  }
  if (Note) Note->SetText(locked ? item_.Tips : for_sale ? "" : LanguageMgr::LanguageUI("collecting_yours"));
}

bool UICollectingItem::IsNew() const {
  // Two sources count: a red point for this kind, where -1 stands for none, or an item that
  // ItemModel lists as newly added.
  return Singleton<RedPointModel>::Ref().GetRedPosDataTypeFromID(GetRedPosType(type_),
                                                                 item_.ActivateItemID) != -1 ||
         Singleton<ItemModel>::Ref().ExistsNewAddItem(item_.ActivateItemID);
}

void UICollectingItem::OnItemClicked() {
  if (NewObj->ActiveSelf()) {
    RedPointController::OnSyncStateRedPosProto(GetRedPosType(type_), item_.ActivateItemID);
    Game::Show(NewObj, false);
  }
  switch (item_.Status) {
    case CollectingStatus::Activated:
    case CollectingStatus::InUse:
      if (type_ != CollectingType::Emoji)  // of which he has many
        Singleton<CollectingModel>::Ref().SetInUsingID(type_, item_.ActivateItemID);
      // Sent after the model is updated, because listeners such as
      // UIProfileAvatarLayer::ShowChoice read the choice from there.
      MessageCenter::DispatchMessage(kCollectableChosen, type_, item_.ActivateItemID);
      break;
    case CollectingStatus::Unlocked:
      CollectingController::ShowBuyOptionsLayer(type_, item_);
      break;
    case CollectingStatus::Locked:
      UITools::ShowAwardTips(item_.Tips, Object().Position(), {});
      break;
    case CollectingStatus::Hide:
      break;
  }
}

void UICollectingItem::OnChosen(CollectingType type, int itemId) {
  // A choice of the same kind sets or drops the highlight; a tile of another kind that has an
  // avatar inside follows the choice of avatar.
  if (type == type_) {
    const bool in_use = type != CollectingType::Emoji && itemId == item_.ActivateItemID;
    Game::Show(Highlight, in_use);
    Game::Show(UsingObj, in_use);
  } else if (AvatarInside && type == CollectingType::Avatar) {
    SetPicture(AvatarInside, CollectingModel::AvatarPath(itemId));
  }
}

void UICollectingItem::OnUnlocked(CollectingType type, int id) {
  // The id is the collectable's ID, unlike in OnChosen, which gets the ActivateItemID.
  if (type != type_ || id != item_.ID) return;
  item_.Status = CollectingStatus::Activated;
  ShowStatus();
}

void UICollectingGroupItem::OnPosition(float position) {
  constexpr float kInSight = 0.9f;  // the rest of a row that only peeps out below
  // Without a list nothing is noted. At 0.95 the row does not count yet, at 0.9 it does.
  if (!seen || position > kInSight) return;
  // Cells hidden in a short row are skipped, and an ID goes in once however often the row moves.
  for (const auto& item : Items)
    if (item->Object().ActiveSelf() && item->IsNew() &&
        std::ranges::find(*seen, item->ActivateItemID()) == seen->end())
      seen->push_back(item->ActivateItemID());
}

}  // namespace Game
