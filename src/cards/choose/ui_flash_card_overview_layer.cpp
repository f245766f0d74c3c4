/*
 * Lets the player look through the alternative fronts of one active card, wear one or buy one.
 * ShowFor opens the layer with the card and two callbacks, which turn a chosen front into requests
 * 1612 (use) and 1611 (unlock). GenerateDataSet then makes the list from the config rows and the
 * player's items, and OnSelected shows the preview and, for a locked front, the price. The event
 * handlers at the end change the stored status and refresh the buttons from it, so the status in
 * the list is what the screen follows.
 */
#include "cards/choose/ui_flash_card_overview_layer.h"

#include <algorithm>

#include "cards/collecting_controller.h"
#include "config/collectable_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/item_model.h"
#include "ui/dialogs/common_dialogs.h"
#include "ui/dialogs/price.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIFlashCardOverviewLayer)

namespace {

void ShowFoils() {
  UIFlashCardOverviewLayer::ShowFor(Singleton<CardModel>::Ref().Get(1003));
}
const ShotOf kFoilShots({{"UI_Lobby_FlashCard_Prefab", ShowFoils},
                         {"foils.locked", [] {
                            // The layer must be up before it is looked up, since the result is
                            // used without a check. Index 1 is the second seat, so the card needs
                            // at least two fronts here.
                            ShowFoils();
                            const auto* foils = LayerManager::GetLayer<UIFlashCardOverviewLayer>(
                                LayerType::UI_Lobby_FlashCard_Layer);
                            foils->Object().GetAllBelow<UICardDetailCollectingItem>()[1]->OnItemClicked();
                          }}});

}  // namespace

// A null card and an inactive one end the same way: a toast and no layer.
void UIFlashCardOverviewLayer::ShowFor(const CardModel::Card& card) {
  if (!card || !card->active)
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_30"));
  constexpr int kFirstPrice = 1, kFlashCard = 4;
  // Keeps just the card's id. The cast yields null for an empty selection or another kind of item,
  // and then no request goes out.
  const auto use = [id = card->id](const CollectingItemPtr& item) {
    if (const auto* front = dynamic_cast<const FlashCardItem*>(item.get()))
      Singleton<CollectingController>::Ref().OnReq1612(id, front->ActivateItemID, front->CardType);
  };
  const auto unlock = [](const CollectingItemPtr& item) {
    if (item) Singleton<CollectingController>::Ref().OnReq1611(item->ActivateItemID, kFirstPrice, kFlashCard);
  };
  LayerManager::ShowLayer(LayerType::UI_Lobby_FlashCard_Layer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(BaseCardKey, card)
                              .Put(UseItemCallbackKey, CollectingAction(use))
                              .Put(UnlockItemCallbackKey, CollectingAction(unlock)));
}

// The types count from 0 but the resource names from 1: type 0 puts 1 into the path, type 3 puts
// 4. A negative type has no frame and gives an empty path.
std::string UIFlashCardOverviewLayer::IconPath(int flashCardType) {
  return flashCardType < 0
             ? ""
             : Format(LoadConfigMgr::GetResourceCode("UI_Lobby_CardInfo_CardBorder"), flashCardType + 1);
}

std::string UIFlashCardOverviewLayer::NameOf(int flashCardItem) {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(flashCardItem);
  return item ? item->itemUnlock() : LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_19");
}

CollectingItems UIFlashCardOverviewLayer::GenerateDataSet() {
  constexpr size_t kMost = 5;
  CollectingItems fronts;
  // The picture belongs to the card and not to a front, so it is fetched once and put behind all
  // frames.
  const std::string picture = CreateSingleCardDetail(baseCard_->id, 0, -1, 0, 1)->icon;
  for (const auto& place : Pictures) SetPicture(place, picture);
  for (const auto& [id, row] : Cfg_FlashCard_JsonReader::DataInFile()) {
    // Checked against the fronts already accepted, so rows of other cards don't use up the limit.
    // A sixth matching row is left out, in the order of the table.
    if (fronts.size() == kMost) break;
    // The date is tested before ownership, so a front that fails it stays out even if the player
    // holds its item.
    if (row.cardId != baseCard_->id || !Singleton<TimeTools>::Ref().IsEqualOrGreaterThan(row.beginDate))
      continue;
    // A front marked with defaultPossess 1 counts as owned without any item in the inventory.
    const bool owned = row.defaultPossess == 1 || Singleton<ItemModel>::Ref().GetItem(row.activeItem);
    const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(row.activeItem);
    const auto front = std::make_shared<FlashCardItem>();
    front->ID = id;
    front->ActivateItemID = row.activeItem;
    front->IconPath = IconPath(row.order);
    front->Name = NameOf(row.activeItem);
    front->Description =
        item ? item->itemDesc() : LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_21");
    front->ConsumeID = row.resourceType;
    front->Order = row.order;
    front->CardType = row.cardType;
    // Locked is tested first, so a front that isn't owned can't show as in use. For instance, a
    // default front with activeItem 0 is InUse while the card's flashCard is 0, and Activated once
    // that is another item.
    front->Status = !owned                                   ? CollectingStatus::Locked
                    : row.activeItem == baseCard_->flashCard ? CollectingStatus::InUse
                                                             : CollectingStatus::Activated;
    fronts.push_back(front);
  }
  return fronts;
}

/// The card in that front; of heroes one of their skills, since they themselves wear none.
void UIFlashCardOverviewLayer::OnSelected(const CollectingItemPtr& item) {
  const auto faces = CreateCardDetail(baseCard_->id, item->ActivateItemID, 0, false);
  const auto skill = std::ranges::find(faces, CardDetailType::SkillCard, &CardDetail::ty);
  // Without a skill card the first face is shown; without any face the previous preview stays.
  if (!faces.empty()) Face->Init(skill == faces.end() ? faces[0] : *skill);
  const Cfg_FlashCard_JsonData* row = Cfg_FlashCard_JsonReader::GetConfig(item->ID);
  // A front without a config row counts as not locked, which hides the purse and makes the row
  // safe to read further down.
  const bool is_locked = row && item->Status == CollectingStatus::Locked;
  Purse->SetActive(is_locked);
  if (!is_locked) return;
  const Cfg_Item_JsonData* price = Cfg_Item_JsonReader::GetConfig(row->resourceType);
  for (const auto& icon : {UnlockItemIcon, PurseIcon}) SetPicture(icon, price ? price->icon : "");
  PurseNum->SetText(std::to_string(Singleton<ItemModel>::Ref().GetNum(row->resourceType)));
  Price->SetText(std::to_string(row->consume));
  SetUnlockButtonState(Singleton<ItemModel>::Ref().IsEnough(row->resourceType, row->consume));
}

void UIFlashCardOverviewLayer::OnUnlockClicked() {
  const CollectingItemPtr front = Selected();
  const Cfg_FlashCard_JsonData* row = front ? Cfg_FlashCard_JsonReader::GetConfig(front->ID) : nullptr;
  if (!row) return;
  // The qualified name is needed because the member Price, a text, hides the type of that name in
  // here.
  const ::Game::Price price{row->resourceType, row->consume};
  if (!price.Has()) return price.AskForMore(this);
  const Cfg_Item_JsonData* money = Cfg_Item_JsonReader::GetConfig(row->resourceType);
  // The front is captured now, so a yes unlocks the one named in the question even if the
  // selection has changed by then.
  UIAlertDialogLayer::Show(Format(LanguageMgr::LanguageUI("UI_Lobby_FlashCard_Prefab_2"), front->Name,
                                  row->consume, money ? money->itemName() : ""),
                           {}, Owned(this, [this, front] { Unlock(front); }));
}

void UIFlashCardOverviewLayer::OnUsingItemEvent(CollectingType type, int, int item) {
  if (type != CollectingType::FlashCard) return;
  // The event names the item that gives the front, not the config row, so the match is by
  // ActivateItemID.
  UICollectingGroupItem->SetInUsingItemByActivateItemID(item);
  if (Selected()) SetCollectionButtonState(Selected()->Status);
}

void UIFlashCardOverviewLayer::OnCollectionItemActivetedEvent(CollectingType type, int id) {
  if (type != CollectingType::FlashCard) return;
  UICollectingGroupItem->SetItemCollectingStatus(id, CollectingStatus::Activated);
  if (!Selected()) return;
  SetCollectionButtonState(Selected()->Status);
  // The status is read again from the selection, so news about another front leaves the purse as
  // it was.
  Purse->SetActive(Selected()->Status == CollectingStatus::Locked);
}

}  // namespace Game
