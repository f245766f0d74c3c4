#include "cards/card_controller.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/card_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/HeroRequest.pb.h"
#include "proto/proto_Response/HeroResponse.pb.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

CardController::CardController() {
  Singleton<PBNetMgr>::Ref().RegMessage(PID1304, this, &CardController::OnRsp1304);
}

void CardController::OnReq1304(const std::string& roleUID, int skinID, ReplyAction action) {
  Protocol::request1304 request;
  request.set_roleuid(roleUID);
  request.set_skin(skinID);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1304, request, std::move(action), true);
}

void CardController::OnRsp1304(const Protocol::response1304& reply) {
  if (const CardModel::Card hero = CardModel::ParseHeroCard(reply.role()))
    MessageCenter::DispatchMessage(EventRefreshSkin, Singleton<CardModel>::Ref().Refresh(hero));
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
