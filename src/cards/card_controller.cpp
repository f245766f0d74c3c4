#include "cards/card_controller.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "cards/details/ui_card_upgrade_award_layer.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/card_model.h"
#include "model/new_arena_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/HeroRequest.pb.h"
#include "proto/proto_Response/HeroResponse.pb.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/card_details.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

static const AtStart<CardController> kStartCardController("CardController");

namespace {

template <class Request>
void Send(int number, const Request& request, ReplyAction action) {
  Singleton<PBNetMgr>::Ref().SendMessage(number, request, std::move(action), true);
}

}  // namespace

CardController::CardController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID1301, this, &CardController::OnRsp1301);
  net.RegMessage(PID1303, this, &CardController::OnRsp1303);
  net.RegMessage(PID1304, this, &CardController::OnRsp1304);
  net.RegMessage(PID1305, this, &CardController::OnRsp1305);
  net.RegMessage(PID1306, this, &CardController::OnRsp1306);
  net.RegMessage(PID1307, this, &CardController::OnRsp1307);
  net.RegMessage(PID1308, this, &CardController::OnRsp1308);
  ListenToComments();
}

void CardController::OnReq1301(const std::string& roleUID, ReplyAction action) {
  Protocol::request1301 request;
  request.set_roleuid(roleUID);
  Send(PID1301, request, std::move(action));
}

void CardController::OnReq1303(int id, ReplyAction action) {
  Protocol::request1303 request;
  request.set_equipid(id);
  Send(PID1303, request, std::move(action));
}

void CardController::OnReq1304(const std::string& roleUID, int skinID, ReplyAction action) {
  Protocol::request1304 request;
  request.set_roleuid(roleUID);
  request.set_skin(skinID);
  Send(PID1304, request, std::move(action));
}

void CardController::OnReq1305(int itemID, ReplyAction action) {
  Protocol::request1305 request;
  request.set_itemid(itemID);
  Send(PID1305, request, std::move(action));
}

void CardController::OnReq1306(const std::string& month, int id, ReplyAction action) {
  Protocol::request1306 request;
  request.set_month(month);
  request.set_id(id);
  Send(PID1306, request, std::move(action));
}

void CardController::OnReq1307(int cardID, int ty, ReplyAction action) {
  Protocol::request1307 request;
  request.set_cardid(cardID);
  request.set_ty(ty);
  Send(PID1307, request, std::move(action));
}

void CardController::OnRsp1301(const Protocol::response1301& reply) {
  Singleton<CardModel>::Ref().Refresh(CardModel::ParseHeroCard(reply.role()));
  Award(reply.cost()).Take();
  Award(reply.awards()).Present();
  MessageCenter::DispatchMessage(EventCardUpgrade);
}

void CardController::OnRsp1303(const Protocol::response1303& reply) {
  const CardModel::Card card = Singleton<CardModel>::Ref().Refresh(CardModel::ParseEquipCard(reply.equip()));
  Award(reply.awards()).Take();
  MessageCenter::DispatchMessage(EventCardUpgrade, card);
}

void CardController::OnRsp1304(const Protocol::response1304& reply) {
  if (const CardModel::Card hero = CardModel::ParseHeroCard(reply.role()))
    MessageCenter::DispatchMessage(EventRefreshSkin, Singleton<CardModel>::Ref().Refresh(hero));
}

void CardController::OnRsp1305(const Protocol::response1305& reply) {
  AwardController::ShowAwardConvertOverviewLayer(reply.convertmsg(), true, {});
  const Protocol::AwardMsg& converted = reply.convertmsg().realaward();
  if (!converted.has_bagitem()) return;
  MessageCenter::DispatchMessage(CardOverFlowConvertSuccessEvent, converted.bagitem().itemid());
}

void CardController::OnRsp1306(const Protocol::response1306& reply) {
  MessageCenter::DispatchMessage(EventRefreshHeroRank, std::make_shared<const Protocol::response1306>(reply));
}

void CardController::OnRsp1307(const Protocol::response1307& reply) {
  Singleton<CardModel>::Ref().ParseCardInfo(reply.cards());
  ShowAward(reply.awards());
}

void CardController::OnRsp1308(const Protocol::response1308& reply) {
  Singleton<CardModel>::Ref().ParseCardInfo(reply.cards());
  Singleton<NewArenaModel>::Ref().ParseNewArenaStars(reply.stars());
  MessageCenter::DispatchMessage(kStarsChanged);
  MessageCenter::DispatchMessage(EventRefreshCard);
}

void CardController::ShowAward(const Awards& awards) {
  if (awards.size() == 1 && awards[0].realaward().bagitem().itemid() == Constant::AppearanceItemId) {
    Award(awards).Keep().LetFly([] { MessageCenter::DispatchMessage(EventRefreshCard); });
    return;
  }
  Award(awards).Present();
  MessageCenter::DispatchMessage(EventRefreshCard);
}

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
  GameSceneManager::Instance().AddPreLoadFunc([] {
    constexpr size_t kCount = 20;
    const auto& cards = Singleton<CardModel>::Ref().Get();
    std::vector<CommonCardItem*> tiles;
    for (size_t i = 0; i < std::min(kCount, cards.size()); ++i) {
      auto* tile = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem);
      if (!tile) break;
      tile->Init(cards[i]->id);
      tiles.push_back(tile);
    }
    for (CommonCardItem* tile : tiles) tile->DoRecycle();
  });
}

}  // namespace Game
