#include "arena/peak_controller.h"

#include <algorithm>

#include "arena/new_arena_controller.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/card_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

const AtStart<PeakController> kStarts("PeakController");

/// What a group offers this player.
ItemRecords OffersOf(int selectId) {
  enum { kToAll, kToWhoLacksIt, kToOwners };
  ItemRecords offers;
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  for (const auto* row : Cfg_SelectAward_JsonReader::GetSelectAwards(selectId)) {
    if (!Cfg_Item_JsonReader::IsBeginData(row->itemId, now)) continue;
    const auto* item = Cfg_Item_JsonReader::GetConfig(row->itemId);
    const bool owned = item && Singleton<CardModel>::Ref().Get(item->para1) != nullptr;
    if ((row->ownFilter == kToWhoLacksIt && owned) || (row->ownFilter == kToOwners && !owned)) continue;
    Protocol::ItemRecord& offer = *offers.Add();
    offer.set_index(row->id);
    offer.set_itemid(row->itemId);
    offer.set_itemnum(row->itemNum);
    offer.set_awardselectid(row->id);
  }
  return offers;
}

}  // namespace

PeakController::PeakController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID1451, this, &PeakController::OnRsp1451);
  net.RegMessage(PID1452, this, &PeakController::OnRsp1452);
  net.RegMessage(PID1453, this, &PeakController::OnRsp1453);
}

void PeakController::OnReq1451(PeakModel::BuyType buyType, int multiple, ReplyAction callback) {
  Protocol::request1451 request;
  request.set_type(static_cast<int>(buyType));
  request.set_multiple(multiple);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1451, request, std::move(callback), true);
}

void PeakController::OnReq1452(int itemId, ReplyAction callback) {
  Protocol::request1452 request;
  request.set_itemid(itemId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1452, request, std::move(callback), true);
}

void PeakController::OnReq1453(ReplyAction callback) {
  Singleton<PBNetMgr>::Ref().SendMessage(PID1453, Protocol::request1453(), std::move(callback), true);
}

void PeakController::OnRsp1451(const Protocol::response1451& reply) {
  Singleton<PeakModel>::Ref().SetNewPeak(&reply.newpeak());
  AwardController::RefreshAward(reply.awards());
  UITools::DispatchMessage(ProtRsp1451);
}

void PeakController::OnRsp1452(const Protocol::response1452& reply) {
  Singleton<PeakModel>::Ref().SetNewPeak(&reply.newpeak());
  const auto extra = std::make_shared<Awards>(reply.extawards());
  Singleton<AwardController>::Ref().ShowMergeAward(reply.itemid(), reply.awards(), true, [extra] {
    Singleton<AwardController>::Ref().ShowCommonAward(*extra, true, "", true);
    UITools::DispatchMessage(ProtRsp1452);
  });
}

void PeakController::OnRsp1453(const Protocol::response1453& reply) {
  Singleton<PeakModel>::Ref().ParseCardPool(reply.cards(), reply.herotalents(), reply.cardlv());
  UITools::DispatchMessage(ProtRsp1453, reply.refreshtime());
}

void PeakController::RotationStarButtonFunc() {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  if (!peak.NewPeak) return;
  switch (peak.State()) {
    case PeakModel::PrePeakState::Free:
    case PeakModel::PrePeakState::NoTicket:
      ShowPeakBuyLayer();
      break;
    case PeakModel::PrePeakState::RewardUnclaimed:
      ShowSelectAward();
      break;
    default:
      Singleton<NewArenaController>::Ref().OnReq1443(NewArenaModel::MatchType::BeginMatch, PVP::BattleType::Peak);
  }
}

void PeakController::ShowSelectAward() {
  const int group = Singleton<PeakModel>::Ref().GetSelectAward();
  if (group == -1) return OnReq1452(0);
  const ItemRecords offers = OffersOf(group);
  const auto choose = [this](int itemId) { OnReq1452(itemId); };
  constexpr int kMany = 5;
  if (offers.size() >= kMany)
    AwardController::ShowSelectAwardLayer(0, offers, {}, choose, "", true, true);
  else
    AwardController::ShowSelectItemLayer(offers, choose);
}

void PeakController::ShowPeakBuyLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Peak_Buy2_Dialog_Prefab, LayerKind::PopUpTapOutside,
                          Bundle()
                              .PutString("KeyTitle", LanguageMgr::LanguageUI("ui_lobby_peak_2"))
                              .PutString("KeyMsg", LanguageMgr::LanguageUI("ui_lobby_peak_3"))
                              .PutInt("KeyValue1", LoadConfigMgr::GetGlobalInt("duelModeGoldTicketPrice"))
                              .PutInt("KeyValue2", LoadConfigMgr::GetGlobalInt("duelModeDiamondTicketPrice")));
}

void PeakController::ShowPeakCardPoolLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Peak_CardPool_Prefab, LayerKind::DialogTapOutside);
}

bool PeakController::IsRandomCardPool() {
  const int today = static_cast<int>(TimeTools::GetCurWeek()) + 1;
  const std::vector<int> days = LoadConfigMgr::GetGlobalInts("duelModeDailyPlay");
  return std::ranges::count(days, today) > 0;
}

}  // namespace Game
