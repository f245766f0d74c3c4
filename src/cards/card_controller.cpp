/*
 * Sends the player's card requests and acts on the replies. An OnReq method packs its arguments
 * into a protobuf request and hands it on with the caller's action; the reply reaches the Hear
 * function that a static FromServer object ties to the same number. Handlers that change cards
 * write to the singleton models first and dispatch their message afterwards, so a screen that
 * reads CardModel on that message finds the new state.
 */
#include "cards/card_controller.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "cards/details/ui_card_upgrade_award_layer.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/battles/new_arena_model.h"
#include "model/cards/card_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/HeroRequest.pb.h"
#include "proto/proto_Response/HeroResponse.pb.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

void CardController::OnReq1301(const std::string& roleUID, ReplyAction action) {
  Protocol::request1301 request;
  request.set_roleuid(roleUID);
  AskFor(request, std::move(action), Loading::Icon);
}

void CardController::OnReq1303(int id, ReplyAction action) {
  Protocol::request1303 request;
  request.set_equipid(id);
  AskFor(request, std::move(action), Loading::Icon);
}

void CardController::OnReq1304(const std::string& roleUID, int skinID, ReplyAction action) {
  Protocol::request1304 request;
  request.set_roleuid(roleUID);
  request.set_skin(skinID);
  Ask(request, std::move(action), Loading::Icon);
}

void CardController::OnReq1305(int itemID, ReplyAction action) {
  Protocol::request1305 request;
  request.set_itemid(itemID);
  Ask(request, std::move(action), Loading::Icon);
}

void CardController::OnReq1306(const std::string& month, int id, ReplyAction action) {
  Protocol::request1306 request;
  request.set_month(month);
  request.set_id(id);
  Ask(request, std::move(action), Loading::Icon);
}

void CardController::OnReq1307(int cardID, int ty, ReplyAction action) {
  Protocol::request1307 request;
  request.set_cardid(cardID);
  request.set_ty(ty);
  Ask(request, std::move(action), Loading::Icon);
}

namespace {

// A lone appearance item holds kCardGained back until the callback given to LetFly runs; other
// lists announce it right after Present. The size is tested before awards[0] is read, so an empty
// list takes the second path, as do two awards that begin with an appearance item.
void ShowStarAward(const Awards& awards) {
  if (awards.size() == 1 && awards[0].realaward().bagitem().itemid() == Constant::AppearanceItemId) {
    Award(awards).Keep().LetFly([] { MessageCenter::DispatchMessage(kCardGained); });
    return;
  }
  Award(awards).Present();
  MessageCenter::DispatchMessage(kCardGained);
}

// Refresh accepts the null that ParseHeroCard returns for an unknown hero, so cost and awards are
// still handled then. The message goes out without a card, and listeners have to look it up.
void HearHeroLevel(const Protocol::response1301& reply) {
  Singleton<CardModel>::Ref().Refresh(CardModel::ParseHeroCard(reply.role()));
  Award(reply.cost()).Take();
  Award(reply.awards()).Present();
  MessageCenter::DispatchMessage(kCardUpgraded);
}
const FromServer kHeroLevel(1301, HearHeroLevel);

void HearEquipmentLevel(const Protocol::response1303& reply) {
  // For an owned card Refresh returns the object CardModel already holds, not the freshly parsed
  // one, so listeners get the shared instance.
  const CardModel::Card card = Singleton<CardModel>::Ref().Refresh(CardModel::ParseEquipCard(reply.equip()));
  Award(reply.awards()).Take();
  MessageCenter::DispatchMessage(kCardUpgraded, card);
}
const FromServer kEquipmentLevel(1303, HearEquipmentLevel);

void HearHeroSkin(const Protocol::response1304& reply) {
  // An unknown hero parses to null and sends nothing. Refresh runs while the argument is built, so
  // the model has the new skin before listeners hear of it.
  if (const CardModel::Card hero = CardModel::ParseHeroCard(reply.role()))
    MessageCenter::DispatchMessage(kSkinChanged, Singleton<CardModel>::Ref().Refresh(hero));
}
const FromServer kHeroSkin(1304, HearHeroSkin);

void HearSurplusCard(const Protocol::response1305& reply) {
  AwardController::ShowAwardConvertOverviewLayer(reply.convertmsg(), true, {});
  const Protocol::AwardMsg& converted = reply.convertmsg().realaward();
  // The layer opens whatever came out of the conversion, but kSurplusConverted carries an item
  // number and so needs a bag item.
  if (!converted.has_bagitem()) return;
  MessageCenter::DispatchMessage(kSurplusConverted, converted.bagitem().itemid());
}
const FromServer kSurplusCard(1305, HearSurplusCard);

void HearBestWithHero(const Protocol::response1306& reply) {
  // Copied into shared ownership, so that listeners can keep the ranking after this handler
  // returns.
  MessageCenter::DispatchMessage(CardController::EventRefreshHeroRank,
                                 std::make_shared<const Protocol::response1306>(reply));
}
const FromServer kBestWithHero(1306, HearBestWithHero);

void HearCardStars(const Protocol::response1307& reply) {
  Singleton<CardModel>::Ref().ParseCardInfo(reply.cards());
  ShowStarAward(reply.awards());
}
const FromServer kCardStars(1307, HearCardStars);

// Both models are written before the first message, so a listener to kStarsChanged can already
// read the new cards too.
void HearChangedCards(const Protocol::response1308& reply) {
  Singleton<CardModel>::Ref().ParseCardInfo(reply.cards());
  Singleton<NewArenaModel>::Ref().ParseNewArenaStars(reply.stars());
  MessageCenter::DispatchMessage(kStarsChanged);
  MessageCenter::DispatchMessage(kCardGained);
}
const FromServer kChangedCards(1308, HearChangedCards);

}  // namespace

void CardController::ShowCardDetailInfoLayer(const std::shared_ptr<BaseCard>& baseCard) {
  ShowCardDetails(baseCard);
}

void CardController::ShowCardUpgradeDialog(int id, bool preview) {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_CardUpgrade_Award_Layer, LayerKind::Tip,
      Bundle().Put(UICardUpgradeAwardLayer::IDKey, id).Put(UICardUpgradeAwardLayer::PreviewKey, preview));
}

void CardController::ShowHeroSkinDialog(int) {
  LayerManager::ShowLayer(LayerType::UI_Lobby_HeroSkin_Prefab, LayerKind::PopUpTapOutside);
}

void CardController::AddPreLoadCommonCardItem() {
  CommonCardItem::AddPreLoad();
}

}  // namespace Game
