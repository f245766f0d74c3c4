/*
 * Sends the requests for buying, wearing and talents, applies the answers to the models, and opens
 * the dialogs that go with them. A request's result comes later to a Hear function, which
 * FromServer ties to the number of the answer. Where such a function sends a message, it does so
 * after its own changes, so that listeners read the new state. The worn set is kept until it is
 * answered, so that a reconnect can repeat it.
 */
#include "cards/collecting_controller.h"

#include <any>
#include <utility>

#include "battle/core/pvp_scene_controller.h"
#include "cards/collecting/ui_buy_options_layer.h"
#include "cards/lineup/team_lineup_controller.h"
#include "config/item_tables.h"
#include "foundation/after_event.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/cards/talent_model.h"
#include "net/ask.h"
#include "net/connection_events.h"
#include "net/from_server.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "ui/award/award.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void CollectingController::Req1121(int emojiID) {
  Net().Req1121(emojiID);
}

// ---- What dresses cards and players ----

void CollectingController::OnReq1611(int itmeID, int consumeType, int type) {
  // The answer comes to HearUnlocked. UIBuyOptionsLayer passes 1 as consumeType for the first
  // price and 2 for the second, and as type the CollectingType plus 1.
  Protocol::request1611 request;
  request.set_itemid(itmeID);
  request.set_consume(consumeType);
  request.set_itype(type);
  AskFor(request, {}, Loading::Icon);
}

void CollectingController::OnReq1612(int target, int itemID, int type) {
  Protocol::request1612 request;
  request.set_target(target);
  request.set_itemid(itemID);
  request.set_itype(type);
  Ask(request, {}, Loading::Icon);
}

namespace {

std::vector<int> worn_unheard;  // the wardrobe may close, and with it the choice be sent, on a broken line
const AfterEvent kSayAgain(kReconnected, [] {
  // A copy goes in, because OnReq1613 takes a reference and assigns to worn_unheard, which would
  // then be its own argument.
  if (!worn_unheard.empty()) Singleton<CollectingController>::Ref().OnReq1613(std::vector(worn_unheard));
});
// Keeps one account's choice from being sent for the next.
const AtLogout kForgetWorn("CollectingController", [] { worn_unheard.clear(); });

}  // namespace

void CollectingController::OnReq1613(const std::vector<int>& myCollects) {
  // Stored before sending, so that the set is there to repeat if the answer does not come; a newer
  // choice replaces an older one.
  worn_unheard = myCollects;
  Protocol::request1613 request;
  for (const int item : myCollects) request.add_mycollects(item);
  Ask(request, [] { worn_unheard.clear(); });
}

namespace {

void HearUnlocked(const Protocol::response1611& reply) {
  // The price is taken only now, when the server has confirmed the purchase, not when the request
  // is sent.
  Award(reply.cost()).Take();
  Award(reply.award()).Present();
  // Listeners compare the collectable's own ID, which is para1 of the item's row; without a row
  // the item ID is sent as it is.
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(reply.itemid());
  // Undoes the plus 1 of the request: itype 4 becomes CollectingType value 3.
  MessageCenter::DispatchMessage(kCollectableUnlocked, static_cast<CollectingType>(reply.itype() - 1),
                                 item ? item->para1 : reply.itemid(), 0);
}
const FromServer kUnlocked(1611, HearUnlocked);

void HearCardFront(const Protocol::response1612& reply) {
  Singleton<CardModel>::Ref().Bind(reply.itemid(), reply.target());
  MessageCenter::DispatchMessage(kCollectableUsed, CollectingType::FlashCard, reply.target(), reply.itemid());
}
const FromServer kCardFront(1612, HearCardFront);

void HearWornThings(const Protocol::response1613& reply) {
  Singleton<CollectingModel>::Ref().Hear(
      std::vector<int>(reply.mycollects().begin(), reply.mycollects().end()));
}
const FromServer kWornThings(1613, HearWornThings);

}  // namespace

void CollectingController::ShowMyCollectingLayer() {
  LayerManager::ShowLayer(LayerType::UI_MyCollecting_Layer, LayerKind::PopUpTapOutside);
}

void CollectingController::ShowAvatarLayer() {
  LayerManager::ShowLayer(LayerType::UI_Profile_Avatar_Layer, LayerKind::PopUpTapOutside);
}

void CollectingController::ShowBuyConfirmLayer(BuyInfoPtr buyInfoModel, Action onBuyCallback) {
  // Without an offer no dialog opens, and onBuyCallback is dropped without being run.
  if (!buyInfoModel) return;
  LayerManager::ShowLayer(LayerType::UI_BuyConfirm_Layer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(DialogExtra::kBuyInfo, std::move(buyInfoModel))
                              .Put(DialogExtra::kOnBuy, std::move(onBuyCallback)));
}

void CollectingController::ShowBuySomethingConfirmLayer(BuyInfoPtr buyInfoModel, Action onBuyCallback) {
  if (!buyInfoModel) return;
  LayerManager::ShowLayer(LayerType::UI_BuySomethingConfirm_Layer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(DialogExtra::kBuyInfo, std::move(buyInfoModel))
                              .Put(DialogExtra::kOnBuy, std::move(onBuyCallback)));
}

// The callback runs when the dialog exits, also when nothing was bought, so it must not take a
// purchase for granted.
void CollectingController::ShowBuyOptionsLayer(BuyOptionsModel buyOptionsModel, Action callback) {
  LayerManager::ShowLayer(LayerType::UI_BuyOptions_Layer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(UIBuyOptionsLayer::kBuyOptionsModel, std::move(buyOptionsModel))
                              .Put(UIBuyOptionsLayer::kCallBack, std::move(callback)));
}

// Turns a CollectingItem into an offer and passes no callback. ItemID gets the ActivateItemID, not
// the ID, because request 1611 asks for an item; HearUnlocked leads back from it to the ID.
void CollectingController::ShowBuyOptionsLayer(CollectingType type,
                                               const CollectingModel::CollectingItem& item) {
  ShowBuyOptionsLayer({.Type = static_cast<int>(type),
                       .ItemID = item.ActivateItemID,
                       .Name = item.Name,
                       .IconPath = item.IconPath,
                       .ConsumeID1 = item.ConsumeID1,
                       .ConsumeNum1 = item.ConsumeNum1,
                       .ConsumeID2 = item.ConsumeID2,
                       .ConsumeNum2 = item.ConsumeNum2,
                       .ConsumeIconPath = item.ConsumeIconPath});
}

// ---- Talents ----

namespace {

// Serves request types that have both setters. The talent comes first and the hero second; both
// are int, so swapped arguments would compile.
template <class Request>
Request For(int talentId, int heroId) {
  Request request;
  request.set_rolecfgid(heroId);
  request.set_talentid(talentId);
  return request;
}

}  // namespace

void CollectingController::OnReq1620(int talentId, int heroId, ReplyAction action) {
  AskFor(For<Protocol::request1620>(talentId, heroId), std::move(action), Loading::Icon);
}
void CollectingController::OnReq1621(int talentId, int heroId, ReplyAction action) {
  Ask(For<Protocol::request1621>(talentId, heroId), std::move(action), Loading::Icon);
}
void CollectingController::OnReq1622(int talentId, int heroId, ReplyAction action) {
  Ask(For<Protocol::request1622>(talentId, heroId), std::move(action), Loading::Icon);
}

namespace {

void HearLearnedTalent(const Protocol::response1620& reply) {
  const int talent = reply.talent().talentid();
  Award(reply.cost()).Take();
  Singleton<TalentModel>::Ref().LearnTalent(talent);
  // Here the talent comes before the hero, while kCollectableUsed below carries the hero first.
  MessageCenter::DispatchMessage(kCollectableUnlocked, CollectingType::Talent, talent, reply.rolecfgid());
}
const FromServer kLearnedTalent(1620, HearLearnedTalent);

void HearUsedTalent(const Protocol::response1621& reply) {
  const int talent = reply.talent().talentid();
  Singleton<TalentModel>::Ref().UseTalent(reply.rolecfgid(), talent);
  // Hero first, then talent, the same order as target and item for a flash card.
  MessageCenter::DispatchMessage(kCollectableUsed, CollectingType::Talent, reply.rolecfgid(), talent);
}
const FromServer kUsedTalent(1621, HearUsedTalent);

void HearForgottenTalent(const Protocol::response1622& reply) {
  const int hero = reply.rolecfgid(), talent = reply.talent().talentid();
  // A refund is presented only if the answer carries one.
  if (reply.has_back()) Award(reply.back()).Present();
  // The result is kept for the message, which goes out after the lineup is reset, and also when
  // the talent is 0 and no lineup is touched.
  const bool wasInUse = Singleton<TalentModel>::Ref().ForgetTalent(reply.talent());
  // Whatever is open: else the next save of a lineup would bring it back.
  if (talent) Singleton<TeamLineupController>::Ref().ResetTeamLineupTalentID(hero, talent);
  MessageCenter::DispatchMessage(kTalentForgotten, CollectingType::Talent, hero, talent, wasInUse);
}
const FromServer kForgottenTalent(1622, HearForgottenTalent);

}  // namespace

}  // namespace Game
