/*
 * Picks the detail screen by the kind of card, with the item screen for whatever is neither hero
 * nor equipment, and passes the card on under kBaseCard. A null card opens nothing.
 */
#include "ui/dialogs/card_details.h"

#include "model/cards/collection_cards.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void ShowCardDetails(const std::shared_ptr<BaseCard>& card) {
  if (!card) return;
  const LayerType& layer = card->ty == CardItemType::HeroCard    ? LayerType::UI_Lobby_Hero_DetailInfo
                           : card->ty == CardItemType::EquipCard ? LayerType::UI_Lobby_Equip_DetailInfo
                                                                 : LayerType::UI_Lobby_Item_DetailInfo;
  LayerManager::ShowLayer(layer, LayerKind::Screen, Bundle().Put(DialogExtra::kBaseCard, card));
}

}  // namespace Game
