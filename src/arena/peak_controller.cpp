/*
 * Carries a draft between the server, PeakModel and the screens, from buying the entry to choosing
 * the prize. The request methods fill a message and send it. What comes back, or is pushed
 * unasked, reaches the Hear functions through the FromServer objects; where a message changes the
 * model they do that first and dispatch the event afterwards, so listeners find the new state. Two
 * pushes can also open the draft screen, which depends on the open screens, the chosen friend
 * battle and a recent reconnection, remembered in back_at.
 */
#include "arena/peak_controller.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "arena/entry/buy2_dialog_layer.h"
#include "arena/new_arena_controller.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/after_event.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"
#include "model/offers/achieve_task_model.h"
#include "net/ask.h"
#include "net/connection_events.h"
#include "net/from_server.h"
#include "net/update_heartbeat.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "social/friend_controller.h"
#include "ui/award/award_controller.h"
#include "ui/award/choose_award_layers.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

// ---------------------------------------------------------------- messages

void PeakController::OnReq1451(PeakModel::BuyType buyType, int multiple, ReplyAction callback) {
  Protocol::request1451 request;
  // The number behind the enum goes over the wire, so the values of BuyType are part of the
  // protocol; the same holds for the casts of Pick and LineUp below.
  request.set_type(static_cast<int>(buyType));
  request.set_multiple(multiple);
  AskFor(request, std::move(callback), Loading::Icon);
}

// ShowSelectAward sends 0 here when nothing can be chosen; otherwise the id comes from the award
// layer's callback.
void PeakController::OnReq1452(int itemId, ReplyAction callback) {
  Protocol::request1452 request;
  request.set_itemid(itemId);
  Ask(request, std::move(callback), Loading::Icon);
}

void PeakController::OnReq1453(ReplyAction callback) {
  Ask(Protocol::request1453(), std::move(callback), Loading::Icon);
}

void PeakController::OnReq1471(int carId, Pick ty, ReplyAction callback) {
  Protocol::request1471 request;
  request.set_carid(carId);
  // Look travels as 1 and Take as 2.
  request.set_state(static_cast<int>(ty));
  Ask(request, std::move(callback));
}

void PeakController::OnReq1475(int carId, int skinID, ReplyAction callback) {
  Protocol::request1475 request;
  request.set_carid(carId);
  request.set_skin(skinID);
  Ask(request, std::move(callback));
}

void PeakController::OnReq1481(const Protocol::Lineup& lineup, LineUp ty, ReplyAction callback) {
  Protocol::request1481 request;
  *request.mutable_linedata() = lineup;
  request.set_state(static_cast<int>(ty));
  // Only Ready asks for the loading icon; a mere Change goes out without one.
  Ask(request, std::move(callback), ty == LineUp::Ready ? Loading::Icon : Loading::None);
}

void PeakController::OnReq1482(int userID, int cardID, int telentID, ReplyAction callback) {
  Protocol::request1482 request;
  request.set_userid(userID);
  request.set_carid(cardID);
  request.set_telentid(telentID);
  Ask(request, std::move(callback), Loading::Icon);
}

namespace {

// So far in the past that the test in ShowDraft fails: with the clock at 100 the difference is
// 1000000100, far above 5.
constexpr double kNever = -1e9;
double back_at = kNever;  // when the line was there again; until the next draft
// Lives as long as the program and notes the time of each reconnection. It opens nothing itself;
// the next draft push decides in ShowDraft.
const AfterEvent kComesBack(kReconnected, [] { back_at = UpdateHeartbeat::RealClock(); });

// Opens the draft screen unless it is open already. Either the caller allows it, or the line came
// back a moment ago and the lobby is open. Call it after the model has been filled, since the
// screen may open at once.
void ShowDraft(bool may_open) {
  // A draft that has begun while the line was broken is told right after it, though the search for a rival
  // has closed.
  constexpr double kRightAfter = 5;
  // The exchange runs on every call, whatever the rest decides, so one reconnection counts for one
  // push only. With back_at at 100, a push at 103 gives 3 and goes on; another at 104 finds kNever
  // and does not.
  const bool goes_on = UpdateHeartbeat::RealClock() - std::exchange(back_at, kNever) < kRightAfter &&
                       LayerManager::IsOpen(LayerType::UI_Lobby_Main_Prefab);
  // The screen that is open already has heard of it.
  if (!LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab) && (may_open || goes_on))
    PeakController::ShowPeakMainLayer();
}

void HearDraftEntry(const Protocol::response1451& reply) {
  // A reply without this field leaves the run in the model as it was.
  if (reply.has_newpeak()) Singleton<PeakModel>::Ref().SetNewPeak(reply.newpeak());
  Award(reply.awards()).Take();
  MessageCenter::DispatchMessage(kDraftEntryBought);
}
// Ties the message number to its handler; the number and the handler's parameter type must belong
// to the same message.
const FromServer kDraftEntry(1451, HearDraftEntry);

void HearDraftPrize(const Protocol::response1452& reply) {
  if (reply.has_newpeak()) Singleton<PeakModel>::Ref().SetNewPeak(reply.newpeak());
  // The callback below can run after this handler has returned and the reply is gone, so it owns a
  // copy of the extra awards.
  const auto extra = std::make_shared<Awards>(reply.extawards());
  // The end of the run is announced from the callback, after the extra awards are presented, and
  // not as soon as the reply comes. The model already has the new run by then.
  Singleton<AwardController>::Ref().ShowMergeAward(reply.itemid(), reply.awards(), true, [extra] {
    Award(*extra).Present();
    MessageCenter::DispatchMessage(kDraftRunEnded);
  });
}
const FromServer kDraftPrize(1452, HearDraftPrize);

void HearDraftPool(const Protocol::response1453& reply) {
  Singleton<PeakModel>::Ref().ParseCardPool(reply.cards(), reply.herotalents(), reply.cardlv());
  // The refresh time travels with the event alone; it is not handed to the model here.
  MessageCenter::DispatchMessage(PeakController::ProtRsp1453, reply.refreshtime());
}
const FromServer kDraftPool(1453, HearDraftPool);

// The stage and the pool go into the model before the event and before the screen may open. Unlike
// the push for the lineups, this one may open the screen without a reconnection, if the player
// waits for a draft.
void HearDraft(const Protocol::response1470& push) {
  PeakModel& peak = Singleton<PeakModel>::Ref();
  if (push.has_stage()) peak.ParsePeakStage(push.stage());
  peak.ParseCardPool(push.cards(), push.herotalents(), push.cardlv());
  MessageCenter::DispatchMessage(PeakController::ProtRsp1470);
  ShowDraft(PeakController::CheckInPeakMainLayer());
}
const FromServer kDraft(1470, HearDraft);

void HearDraftPick(const Protocol::response1471& push) {
  PeakModel& peak = Singleton<PeakModel>::Ref();
  if (push.has_stage()) peak.ParsePeakStage(push.stage());
  // Taking a card also settles its skin, so this goes through the same model call as the skin push
  // 1475. The stage is parsed first, when there is one.
  peak.ParseSelectSkin(push.scardid(), push.suserid(), push.sskinid());
  MessageCenter::DispatchMessage(PeakController::ProtRsp1471);
}
const FromServer kDraftPick(1471, HearDraftPick);

void HearDraftGlance(const Protocol::response1472& push) {
  // Looking at a card records only the card and the player; stage and skin stay as they are.
  Singleton<PeakModel>::Ref().ParseSelectCard(push.scardid(), push.suserid());
  MessageCenter::DispatchMessage(PeakController::ProtRsp1472);
}
const FromServer kDraftGlance(1472, HearDraftGlance);

void HearDraftTurn(const Protocol::response1473& push) {
  Singleton<PeakModel>::Ref().ParseTurn(push.userid(), push.totalcd(), push.endtime());
  MessageCenter::DispatchMessage(PeakController::ProtRsp1473);
}
const FromServer kDraftTurn(1473, HearDraftTurn);

void HearDraftSkin(const Protocol::response1475& push) {
  Singleton<PeakModel>::Ref().ParseSelectSkin(push.carid(), push.suserid(), push.skin());
  engine::LogInfo("OnRsp1475: CarId={}, SUserId={}, Skin={}", push.carid(), push.suserid(), push.skin());
  MessageCenter::DispatchMessage(PeakController::ProtRsp1475);
}
const FromServer kDraftSkin(1475, HearDraftSkin);

void HearDraftLineups(const Protocol::response1480& push) {
  PeakModel& peak = Singleton<PeakModel>::Ref();
  if (push.has_stage()) peak.ParsePeakStage(push.stage());
  peak.ParseReadyUserID(push.userids(), push.totalcd(), push.endtime());
  MessageCenter::DispatchMessage(PeakController::ProtRsp1480);
  // With false, the screen opens only just after a reconnection and over the lobby. Otherwise a
  // screen that is already open hears the event above.
  ShowDraft(false);
}
const FromServer kDraftLineups(1480, HearDraftLineups);

void HearDraftReady(const Protocol::response1481& push) {
  // The model is not touched: listeners learn who is ready from the event's argument alone, so
  // whoever misses the event cannot look it up there.
  MessageCenter::DispatchMessage(PeakController::ProtRsp1481, push.userid());
}
const FromServer kDraftReady(1481, HearDraftReady);

void HearDraftTalent(const Protocol::response1482& push) {
  engine::LogUsual("OnRsp1482 UserId:{}, CarId:{},TelentId:{},", push.userid(), push.carid(),
                   push.telentid());
  // Here too the event carries everything, in the order player, hero, talent; all three are ints,
  // so a swap would compile.
  MessageCenter::DispatchMessage(PeakController::ProtRsp1482, push.userid(), push.carid(), push.telentid());
}
const FromServer kDraftTalent(1482, HearDraftTalent);

}  // namespace

// ---------------------------------------------------------------- screens

void PeakController::RotationStarButtonFunc() {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  // Without a run in the model there is no state to act on, and the button does nothing.
  if (!peak.NewPeak) return;
  switch (peak.State()) {
    case PeakModel::PrePeakState::Free:
    case PeakModel::PrePeakState::NoTicket:
      ShowPeakBuyLayer();
      break;
    case PeakModel::PrePeakState::RewardUnclaimed:
      ShowSelectAward();
      break;
    // Any state other than the three above starts the search for a rival, so a state added to the
    // enum ends up here unless it gets its own case.
    default:
      Singleton<NewArenaController>::Ref().OnReq1443(NewArenaModel::MatchType::BeginMatch,
                                                     PVP::BattleType::Peak);
  }
}

// Ends the run at once when there is no choice to make, and otherwise lets the player choose; the
// request then goes out from the layer's callback.
void PeakController::ShowSelectAward() {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  const int group = peak.GetSelectAward();
  if (group == -1) return OnReq1452(0);
  const auto found = AchieveTaskModel::GetMultiSelectAwardItems(group);
  // A copy, because the amounts are multiplied below.
  ItemRecords offers = found ? *found : ItemRecords();
  if (offers.empty()) return OnReq1452(0);                        // he has it all
  // A multiple of 0 still counts as one ticket. With a multiple of 3, an offer of 2 pieces becomes
  // 6.
  const int tickets = std::max(1, peak.NewPeak->currmultiple());  // each brings the whole prize
  for (Protocol::ItemRecord& offer : offers) offer.set_itemnum(tickets * offer.itemnum());
  // Holds this, so the controller has to outlive the open layer, as the singleton does.
  const auto choose = [this](int itemId) { OnReq1452(itemId); };
  // Static, so it is set before a layer opens. It takes the amount of the group's first entry for
  // the whole group, which therefore must have one.
  UISelectAwardLayer::ResItemNum =
      tickets * Cfg_SelectAward_JsonReader::GetSelectAwards(group).front()->itemNum;
  constexpr int kMany = 5;
  // Five offers or more go to the award layer, four or fewer to the item layer; both end in the
  // same callback.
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
  // The search for a rival is over once the draft shows, so its layer goes first.
  LayerManager::Close(LayerType::Ux_PVP_Match_Prefab);
  LayerManager::ShowLayer(LayerType::UI_Lobby_Peak_MainLayer_Prefab,
                          Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_MASK_ALL | Intent::ACTION_DONOT_STORE);
}

bool PeakController::CheckInPeakMainLayer() {
  using Type = PVP::BattleType;
  constexpr Type kOfFriends[] = {Type::ArenaVs, Type::Arena2Vs, Type::Psw_ArenaVs, Type::Psw_Arena2Vs};
  // The friend controller keeps the type as a number. This part of the test looks at no screen: it
  // holds for as long as one of the four types stays chosen.
  const auto chosen = static_cast<Type>(Singleton<FriendController>::Ref().chooseBattleType);
  return LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab) ||
         LayerManager::IsOpen(LayerType::Ux_PVP_Match_Prefab) ||
         std::ranges::find(kOfFriends, chosen) != std::end(kOfFriends);
}

void PeakController::StartPeak() {
  // The same condition that lets the push of a new draft open the screen.
  if (CheckInPeakMainLayer()) ShowPeakMainLayer();
}

bool PeakController::StartPeakByReconnect() {
  // A stage in the model is the sign of a draft under way. The player's wish is not asked for
  // here, unlike in StartPeak, since the draft has already begun.
  if (!Singleton<PeakModel>::Ref().peakStageObj.peakStage) return false;
  ShowPeakMainLayer();
  return true;
}

void PeakController::ShowPeakCardPoolLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Peak_CardPool_Prefab, LayerKind::DialogTapOutside);
}

bool PeakController::CheckIsArenaVs() {
  const auto type = static_cast<PVP::BattleType>(Singleton<FriendController>::Ref().chooseBattleType);
  // Narrower than the list in CheckInPeakMainLayer: the two Arena2Vs types do not count.
  return type == PVP::BattleType::ArenaVs || type == PVP::BattleType::Psw_ArenaVs;
}

bool PeakController::HasTalents() {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  const auto& match = peak.peakStageObj.peakStage;
  // Without a stage there are no heroes to look at, so the kind of today's pool decides.
  if (!match) return IsRandomCardPool();
  // Whoever comes back to line up hears of his own heroes, not of the pool.
  return std::ranges::any_of(match->left().roles(),
                             [](const auto& role) { return !role.talents().empty(); }) ||
         std::ranges::any_of(peak.heroPeakCards, [](const auto& card) { return card.talentId > 0; });
}

}  // namespace Game
