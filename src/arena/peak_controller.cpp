#include "arena/peak_controller.h"

#include <algorithm>

#include "arena/entry/buy2_dialog_layer.h"
#include "arena/new_arena_controller.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/achieve_task_model.h"
#include "model/card_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "social/friend_controller.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

const AtStart<PeakController> kStartPeakController("PeakController");

}  // namespace

// ---------------------------------------------------------------- messages

PeakController::PeakController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID1451, this, &PeakController::OnRsp1451);
  net.RegMessage(PID1452, this, &PeakController::OnRsp1452);
  net.RegMessage(PID1453, this, &PeakController::OnRsp1453);
  net.RegMessage(PID1470, this, &PeakController::OnRsp1470);
  net.RegMessage(PID1471, this, &PeakController::OnRsp1471);
  net.RegMessage(PID1472, this, &PeakController::OnRsp1472);
  net.RegMessage(PID1473, this, &PeakController::OnRsp1473);
  net.RegMessage(PID1475, this, &PeakController::OnRsp1475);
  net.RegMessage(PID1480, this, &PeakController::OnRsp1480);
  net.RegMessage(PID1481, this, &PeakController::OnRsp1481);
  net.RegMessage(PID1482, this, &PeakController::OnRsp1482);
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

void PeakController::OnReq1471(int carId, Pick ty, ReplyAction callback) {
  Protocol::request1471 request;
  request.set_carid(carId);
  request.set_state(static_cast<int>(ty));
  Singleton<PBNetMgr>::Ref().SendMessage(PID1471, request, std::move(callback));
}

void PeakController::OnReq1475(int carId, int skinID, ReplyAction callback) {
  Protocol::request1475 request;
  request.set_carid(carId);
  request.set_skin(skinID);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1475, request, std::move(callback));
}

void PeakController::OnReq1481(const Protocol::Lineup& lineup, LineUp ty, ReplyAction callback) {
  Protocol::request1481 request;
  *request.mutable_linedata() = lineup;
  request.set_state(static_cast<int>(ty));
  Singleton<PBNetMgr>::Ref().SendMessage(PID1481, request, std::move(callback), ty == LineUp::Ready);
}

void PeakController::OnReq1482(int userID, int cardID, int telentID, ReplyAction callback) {
  Protocol::request1482 request;
  request.set_userid(userID);
  request.set_carid(cardID);
  request.set_telentid(telentID);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1482, request, std::move(callback), true);
}

void PeakController::OnRsp1451(const Protocol::response1451& reply) {
  if (reply.has_newpeak()) Singleton<PeakModel>::Ref().SetNewPeak(reply.newpeak());
  Award(reply.awards()).Take();
  MessageCenter::DispatchMessage(ProtRsp1451);
}

void PeakController::OnRsp1452(const Protocol::response1452& reply) {
  if (reply.has_newpeak()) Singleton<PeakModel>::Ref().SetNewPeak(reply.newpeak());
  const auto extra = std::make_shared<Awards>(reply.extawards());
  Singleton<AwardController>::Ref().ShowMergeAward(reply.itemid(), reply.awards(), true, [extra] {
    Award(*extra).Present();
    MessageCenter::DispatchMessage(ProtRsp1452);
  });
}

void PeakController::OnRsp1453(const Protocol::response1453& reply) {
  Singleton<PeakModel>::Ref().ParseCardPool(reply.cards(), reply.herotalents(), reply.cardlv());
  MessageCenter::DispatchMessage(ProtRsp1453, reply.refreshtime());
}

void PeakController::OnRsp1470(const Protocol::response1470& push) {
  PeakModel& peak = Singleton<PeakModel>::Ref();
  if (push.has_stage()) peak.ParsePeakStage(push.stage());
  peak.ParseCardPool(push.cards(), push.herotalents(), push.cardlv());
  MessageCenter::DispatchMessage(ProtRsp1470);
  ShowDraft();
}

void PeakController::OnRsp1471(const Protocol::response1471& push) {
  PeakModel& peak = Singleton<PeakModel>::Ref();
  if (push.has_stage()) peak.ParsePeakStage(push.stage());
  peak.ParseSelectSkin(push.scardid(), push.suserid(), push.sskinid());
  MessageCenter::DispatchMessage(ProtRsp1471);
}

void PeakController::OnRsp1472(const Protocol::response1472& push) {
  Singleton<PeakModel>::Ref().ParseSelectCard(push.scardid(), push.suserid());
  MessageCenter::DispatchMessage(ProtRsp1472);
}

void PeakController::OnRsp1473(const Protocol::response1473& push) {
  Singleton<PeakModel>::Ref().ParseTurn(push.userid(), push.totalcd(), push.endtime());
  MessageCenter::DispatchMessage(ProtRsp1473);
}

void PeakController::OnRsp1475(const Protocol::response1475& push) {
  Singleton<PeakModel>::Ref().ParseSelectSkin(push.carid(), push.suserid(), push.skin());
  engine::LogInfo("OnRsp1475: CarId={}, SUserId={}, Skin={}", push.carid(), push.suserid(), push.skin());
  MessageCenter::DispatchMessage(ProtRsp1475);
}

void PeakController::OnRsp1480(const Protocol::response1480& push) {
  PeakModel& peak = Singleton<PeakModel>::Ref();
  if (push.has_stage()) peak.ParsePeakStage(push.stage());
  peak.ParseReadyUserID(push.userids(), push.totalcd(), push.endtime());
  MessageCenter::DispatchMessage(ProtRsp1480);
  ShowDraft();
}

void PeakController::OnRsp1481(const Protocol::response1481& push) {
  MessageCenter::DispatchMessage(ProtRsp1481, push.userid());
}

void PeakController::OnRsp1482(const Protocol::response1482& push) {
  engine::LogInfo("OnRsp1482 UserId:{}, CarId:{},TelentId:{},", push.userid(), push.carid(), push.telentid());
  MessageCenter::DispatchMessage(ProtRsp1482, push.userid(), push.carid(), push.telentid());
}

// ---------------------------------------------------------------- screens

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
      Singleton<NewArenaController>::Ref().OnReq1443(NewArenaModel::MatchType::BeginMatch,
                                                     PVP::BattleType::Peak);
  }
}

void PeakController::ShowSelectAward() {
  const int group = Singleton<PeakModel>::Ref().GetSelectAward();
  if (group == -1) return OnReq1452(0);
  const auto found = AchieveTaskModel::GetMultiSelectAwardItems(group);
  const ItemRecords offers = found ? *found : ItemRecords();
  if (offers.empty()) return OnReq1452(0);  // he has it all
  const auto choose = [this](int itemId) { OnReq1452(itemId); };
  constexpr int kMany = 5;
  if (offers.size() >= kMany)
    AwardController::ShowSelectAwardLayer(0, offers, {}, choose, "", true, true);
  else
    AwardController::ShowSelectItemLayer(offers, choose);
}

void PeakController::ShowPeakBuyLayer() {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_Peak_Buy2_Dialog_Prefab, LayerKind::PopUpTapOutside,
      Bundle()
          .Put(Buy2DialogLayer::KeyTitle, LanguageMgr::LanguageUI("ui_lobby_peak_2"))
          .Put(Buy2DialogLayer::KeyMsg, LanguageMgr::LanguageUI("ui_lobby_peak_3"))
          .Put(Buy2DialogLayer::KeyValue1, LoadConfigMgr::GetGlobalInt("duelModeGoldTicketPrice"))
          .Put(Buy2DialogLayer::KeyValue2, LoadConfigMgr::GetGlobalInt("duelModeDiamondTicketPrice")));
}

void PeakController::ShowPeakMainLayer() {
  LayerManager::Close(LayerType::Ux_PVP_Match_Prefab);
  LayerManager::ShowLayer(LayerType::UI_Lobby_Peak_MainLayer_Prefab,
                          Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_MASK_ALL | Intent::ACTION_DONOT_STORE);
}

void PeakController::ShowDraft() {
  // The screen that is open already has heard of it; before the lobby opens it is too early.
  if (LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab)) return;
  if (CheckInPeakMainLayer() || LayerManager::IsOpen(LayerType::UI_Lobby_Main_Prefab)) ShowPeakMainLayer();
}

bool PeakController::CheckInPeakMainLayer() {
  const IntentPtr top = LayerManager::GetCurLayerIntent();
  const auto is_top = [&](const LayerType& type) { return top && top->LayerType.SameName(type); };
  return is_top(LayerType::UI_Lobby_Peak_MainLayer_Prefab) || is_top(LayerType::Ux_PVP_Match_Prefab);
}

void PeakController::StartPeak() {
  if (CheckInPeakMainLayer()) ShowPeakMainLayer();
}

bool PeakController::StartPeakByReconnect() {
  if (!Singleton<PeakModel>::Ref().peakStageObj.peakStage) return false;
  ShowPeakMainLayer();
  return true;
}

void PeakController::ShowPeakCardPoolLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Peak_CardPool_Prefab, LayerKind::DialogTapOutside);
}

bool PeakController::IsRandomCardPool() {
  const int today = static_cast<int>(TimeTools::GetCurWeek()) + 1;
  const std::vector<int> days = LoadConfigMgr::GetGlobalInts("duelModeDailyPlay");
  return std::ranges::count(days, today) > 0;
}

bool PeakController::CheckIsArenaVs() {
  const auto type = static_cast<PVP::BattleType>(Singleton<FriendController>::Ref().chooseBattleType);
  return type == PVP::BattleType::ArenaVs || type == PVP::BattleType::Psw_ArenaVs;
}

bool PeakController::HasTalents() {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  if (!peak.peakStageObj.peakStage) return IsRandomCardPool();
  return std::ranges::any_of(peak.heroPeakCards, [](const auto& card) { return card.talentId > 0; });
}

}  // namespace Game
