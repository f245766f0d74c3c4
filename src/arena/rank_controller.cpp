/*
 * Asks the server for a ranking list, hands the reply on to whoever shows one, and chooses which
 * list belongs to a card or a lobby mode. Nothing is kept here: the reply goes out with the event,
 * and a board such as RankBoard holds on to it.
 */
#include "arena/rank_controller.h"

#include "arena/ranks/ui_lobby_arena_normal_rank_layer.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/collection_cards.h"
#include "model/player/main_ui_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Response/RankRespose.pb.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void RankController::OnReq3000(int rankType, int rankId, const std::string& month) {
  Protocol::request3000 request;
  request.set_ranktype(rankType);
  request.set_rankid(rankId);
  request.set_month(month);
  // No callback is passed; the answer arrives through HearBestPlayers.
  Ask(request, {}, Loading::Icon);
}

namespace {

void HearBestPlayers(const Protocol::response3000& reply) {
  // One shared, constant copy serves all listeners: they can keep it after the reply is gone, and
  // none can change it for the others.
  MessageCenter::DispatchMessage(RankController::EventRefreshRank,
                                 std::make_shared<const Protocol::response3000>(reply));
}
const FromServer kBestPlayers(3000, HearBestPlayers);

}  // namespace

int RankController::GetRankType(const BaseCard& card) {
  // Whatever is neither equipment nor an item counts as a hero.
  return card.ty == CardItemType::EquipCard  ? Protocol::EQUIP_RANK
         : card.ty == CardItemType::ItemCard ? Protocol::ITEM_RANK
                                             : Protocol::HERO_RANK;
}

int RankController::GetRankType(int lobbyType) {
  using enum MainUIModel::PVPType;
  switch (static_cast<MainUIModel::PVPType>(lobbyType)) {
    case Normal:
      return Protocol::STANDARD_RANK;
    case Arena:
      return Protocol::PEAK_RANK;
    case Rank:
      return Protocol::RANKING_RANK;
  }
  // Reached by any value outside the three modes, so an unknown lobby type still gets a list.
  return Protocol::PVP_RANK;
}

void RankController::ShowRankLayer(int currentSelectLobby) {
  LayerManager::ShowLayer(LayerType::RankingLayer, LayerKind::PopUpTapOutside,
                          Bundle().Put(UILobbyArenaNormalRankLayer::kCurLobbyType, currentSelectLobby));
}

}  // namespace Game
