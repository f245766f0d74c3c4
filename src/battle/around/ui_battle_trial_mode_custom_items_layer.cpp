/*
 * Lets the player pick one piece of equipment or one item for a trial battle and sends its id with
 * Req1505. OnEnter and the toggles lead to ShowKind, which queries the cards and sets the number
 * of rows; the list then builds its rows through the callback. cardList_ feeds those rows, while
 * selectedCard_ outlives a change of kind. The list has to be initialised before the first
 * ShowKind, and the query is cleared on exit under the key it was made with.
 */
#include "battle/around/ui_battle_trial_mode_custom_items_layer.h"

#include <algorithm>

#include "battle/around/sample_battle.h"
#include "battle/core/pvp_scene_controller.h"
#include "config/item_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIBattleTrialModeCustomCardGroupItem)
DESCRIBED(UIBattleTrialModeCustomItemsLayer)

namespace {

const ShotOf kBattleTrialModeCustomItemsShot("UI_Battle_Trial_Mode_Custom_Items_Prefab", [] {
  BeginSampleBattle();
  LayerManager::ShowLayer(LayerType::UIBattleTrialModeCustomItems, LayerKind::PopUpTapOutside,
                          Bundle().Put(UIBattleTrialModeCustomItemsLayer::FilterTypeKey, 1));
});

}  // namespace

void UIBattleTrialModeCustomCardGroupItem::Init(size_t start, size_t length, const Cards& cards,
                                                int selectedID, const CommonCardItem::Action& tapped) {
  // Tiles past the length are hidden and the others reset before they are filled, so a group can
  // be filled again with other cards.
  for (size_t i = 0; i < Items.size(); ++i) {
    if (!Items[i]) continue;
    CommonCardItem& item = *Items[i];
    item.Object().SetActive(i < length);
    if (i >= length) continue;
    item.OnReset();
    item.Init(cards[start + i]->id);
    item.HideRarity();
    item.SetClickAction(tapped);
    item.SetSelectState(cards[start + i]->id == selectedID);
  }
}

void UIBattleTrialModeCustomItemsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Begins with no rows, since ShowKind fills cardList_ only further down. The callback reads
  // cardList_ and selectedCard_ anew for each row.
  LoopListView->InitListView(0, [this](engine::ListView& list, int row) -> engine::Object* {
    // With 12 cards, row 2 starts at 10 and gets two of them; row 3 would start at 15 and gives
    // null.
    const size_t start = static_cast<size_t>(row) * MAX_ITEMS_PER_LINE;
    if (start >= cardList_.size()) return nullptr;
    engine::Object* made = list.NewItem(UI_CARD_GROUP_ITEM);
    if (auto* group = made ? made->Get<UIBattleTrialModeCustomCardGroupItem>() : nullptr)
      group->Init(start, std::min<size_t>(cardList_.size() - start, MAX_ITEMS_PER_LINE), cardList_,
                  selectedCard_ ? selectedCard_->id : 0,
                  [this](CommonCardItem* item) { OnCardItemSelected(item); });
    return made;
  });
  // Without extras the kind is 1, and a value other than ItemCard opens the equipment.
  const int kind = intent->GetExtras() ? intent->Extras().Get(FilterTypeKey) : 1;
  ShowKind(kind == static_cast<int>(CardItemType::ItemCard) ? CardItemType::ItemCard
                                                            : CardItemType::EquipCard);
}

void UIBattleTrialModeCustomItemsLayer::OnExit() {
  BaseDialogLayer::OnExit();
  Singleton<CardModel>::Ref().ClearQueryResult(CARD_QUERY_KEY);
}

void UIBattleTrialModeCustomItemsLayer::ShowKind(CardItemType kind) {
  cardItemType_ = kind;
  // Toggle 0 stands for the kind with the value 1 and toggle 1 for 2, so their order has to follow
  // CardItemType.
  for (size_t i = 0; i < CardTypeToggles.size(); ++i)
    if (CardTypeToggles[i]) CardTypeToggles[i]->SetOnSilently(i + 1 == static_cast<size_t>(kind));
  const bool equipment = kind == CardItemType::EquipCard;
  const auto words = [](const char* number) {
    return LanguageMgr::LanguageUI(std::string("UI_Battle_Trial_Mode_Custom_Items_Prefab_") + number);
  };
  Title->SetText(words(equipment ? "1" : "2"));
  OKButtonTxt->SetText(words(equipment ? "3" : "4"));
  // What he owns first, then what else is released.
  cardList_ = Singleton<CardModel>::Ref().Query(CARD_QUERY_KEY, false, true, CardModel::CardItemTypes{kind});
  // Rounded up: 12 cards give (12 + 4) / 5 = 3 rows, 10 give 2, and none gives 0.
  const int rows = static_cast<int>((cardList_.size() + MAX_ITEMS_PER_LINE - 1) / MAX_ITEMS_PER_LINE);
  LoopListView->SetCount(rows, true);
  // Both kinds may need the same number of rows, so the rows on show are refilled whatever the
  // count.
  LoopListView->RefreshShownItems();
  // A card chosen among the equipment turns the button off while items are listed, and on again
  // when the equipment comes back.
  if (OKButton) OKButton->interactable = selectedCard_ && selectedCard_->ty == kind;
}

void UIBattleTrialModeCustomItemsLayer::OnToggleValueChanged(engine::Toggle* toggle, bool on) {
  if (!toggle) return;
  // The kind hangs on the name of the toggle's object: any name but ItemCard counts as equipment.
  const CardItemType kind =
      toggle->Object().Name() == "ItemCard" ? CardItemType::ItemCard : CardItemType::EquipCard;
  if (kind == cardItemType_) return toggle->SetOnSilently(true);  // one of them is always chosen
  if (!on) return;
  AudioMgr::PlayEffect("Btn001");
  ShowKind(kind);
}

void UIBattleTrialModeCustomItemsLayer::OnCardItemSelected(CommonCardItem* item) {
  if (!item) return;
  if (selectedCardItem_ && selectedCardItem_ != item) selectedCardItem_->SetSelectState(false);
  item->SetSelectState(true);
  selectedCardItem_ = item;
  selectedCard_ = item->GetBaseCard();
  if (OKButton) OKButton->interactable = true;
}

void UIBattleTrialModeCustomItemsLayer::OnOKClicked() {
  const Cfg_Item_JsonData* record = nullptr;
  // The card must be of the kind on show; this is checked again here because OKButton is optional.
  // Without a choice both casts give null, and the layer stays open.
  if (const auto* equip = dynamic_cast<const EquipCard*>(selectedCard_.get()))
    record = cardItemType_ == CardItemType::EquipCard ? equip->cfgItem : nullptr;
  else if (const auto* item = dynamic_cast<const ItemCard*>(selectedCard_.get()))
    record = cardItemType_ == CardItemType::ItemCard ? item->cfg : nullptr;
  if (!record) return;
  Singleton<PvpSceneController>::Ref().Req1505(record->itemId);
  CloseSelf();
}

}  // namespace Game
