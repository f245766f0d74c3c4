/*
 * Opens screens on behalf of callers that need not know the classes behind them. A typical
 * function packs its arguments into a bundle under DialogExtra keys and hands it to LayerManager
 * with a layer type and kind. Some check first and return silently when there is nothing to show.
 * ShowProfile differs: it opens nothing itself but passes the request on.
 */
#include "ui/dialogs/doors.h"

#include <utility>

#include "foundation/singleton.h"
#include "model/cards/collection_cards.h"
#include "model/people/friend_model.h"
#include "model/people/requests.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void ShowCardDetails(const std::shared_ptr<BaseCard>& card) {
  if (!card) return;
  // Whatever is neither hero nor equipment goes to the item screen, including a card type added
  // later without a branch of its own.
  const LayerType& layer = card->ty == CardItemType::HeroCard    ? LayerType::UI_Lobby_Hero_DetailInfo
                           : card->ty == CardItemType::EquipCard ? LayerType::UI_Lobby_Equip_DetailInfo
                                                                 : LayerType::UI_Lobby_Item_DetailInfo;
  LayerManager::ShowLayer(layer, LayerKind::Screen, Bundle().Put(DialogExtra::kBaseCard, card));
}

void ShowSettings(bool in_battle) {
  LayerManager::ShowLayer(LayerType::UI_SettingsLayer_Prefab, LayerKind::PopUpTapOutside,
                          Bundle().Put(DialogExtra::kInBattle, in_battle));
}

void ShowCollection() {
  // The other doors pass a bare LayerKind; here three intent flags are combined with it in the
  // same argument.
  LayerManager::ShowLayer(LayerType::CardLayer, LayerKind::Screen | Intent::ACTION_USE_ACTIVE |
                                                    Intent::ACTION_BG_NONE | Intent::ACTION_TOUCH_BLOCK);
}

void ShowShop() {
  LayerManager::ShowLayer(LayerType::ShopLayer, LayerKind::Screen);
}

void ShowDraws(int pool) {
  // The default pool of 0 is put in like any other number.
  LayerManager::ShowLayer(LayerType::DrawCardLayer, LayerKind::Screen,
                          Bundle().Put(DialogExtra::kCurrency, pool));
}

void ShowTicketOffer() {
  LayerManager::ShowLayer(LayerType::WarOrderLayer, LayerKind::Screen,
                          Bundle().Put(DialogExtra::kOffersTicket, true));
}

void ShowActivities(int first, Action closed) {
  // An empty `closed` goes into the bundle as well.
  LayerManager::ShowLayer(
      LayerType::MainActiveLayer, LayerKind::Screen,
      Bundle().Put(DialogExtra::kActivity, first).Put(DialogExtra::kActivitiesClosed, std::move(closed)));
}

void ShowProfile(int userId, ReplyAction action) {
  AskForProfile(userId, std::move(action));
}

void ShowPerson(const SocialModel::Social& person) {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Social_Info_Layer, LayerKind::PopUpTapOutside,
                          Bundle().Put(DialogExtra::kPerson, person));
}

void OfferFriendship(int rival) {
  // FriendModel decides; when it refuses, the caller is not told.
  if (!Singleton<FriendModel>::Ref().MayBecomeFriend(rival)) return;
  LayerManager::ShowLayer(LayerType::FriendBattleRequest, LayerKind::Dialog,
                          Bundle().Put(DialogExtra::kRival, rival));
}

void PostBattle(const FightingADuelModel::Duel& battle) {
  // A Duel can be empty, and stopping here keeps an empty one from reaching the layer.
  if (!battle) return;
  LayerManager::ShowLayer(LayerType::FriendGroupPostFightMomentLayer, LayerKind::PopUpOnBlur,
                          Bundle().Put(DialogExtra::kBattle, battle));
}

}  // namespace Game
