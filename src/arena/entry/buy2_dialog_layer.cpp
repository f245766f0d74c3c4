/*
 * Sells entries to the draft tournament and leads on to the search for a rival. OnEnter reads the
 * prices and the configured limits, and CheckShowButton then derives from the chosen number how
 * many tickets must be paid and which buttons can pay for them. It runs again when the dropdown
 * changes or the server tells new arena data. The paid buttons go through Pay, which checks the
 * purse and sends the purchase with the search as its reply action. Two small views for the
 * running multiple and a single ticket follow.
 */
#include "arena/entry/buy2_dialog_layer.h"

#include <algorithm>

#include "arena/new_arena_controller.h"
#include "arena/peak_controller.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/item_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/dialogs/price.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(Buy2DialogLayer)
DESCRIBED(PeakMultipleInfo)
DESCRIBED(UILobbyPeakTicketItem)

namespace {

// The run is put into the model before the dialog opens, because the dialog reads its state on
// entering. The dropdown counts from 0, so three tickets are value 2.
void Sample(int state, int multiple) {
  Protocol::NewPeak run;
  run.set_currstate(state);
  run.set_nextrefreshtime(1);
  Singleton<PeakModel>::Ref().SetNewPeak(run);
  PeakController::ShowPeakBuyLayer();
  if (multiple > 1)
    LayerManager::GetLayer<Buy2DialogLayer>(LayerType::UI_Lobby_Peak_Buy2_Dialog_Prefab)
        ->Object()
        .GetBelow<engine::Dropdown>()
        ->SetValue(multiple - 1);
}
const ShotOf kFree("UI_Lobby_Peak_Buy2_Dialog_Prefab", [] { Sample(0, 1); });
const ShotOf kTwo("entry.two", [] { Sample(1, 2); });
const ShotOf kThree("entry.three", [] { Sample(1, 3); });

const PeakModel& Peak() {
  return Singleton<PeakModel>::Ref();
}

void FindRival() {
  Singleton<NewArenaController>::Ref().OnReq1443(NewArenaModel::MatchType::BeginMatch, PVP::BattleType::Peak);
}

}  // namespace

void Buy2DialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  TextTitle->SetText(extras.Get(KeyTitle));
  TextMsg->SetText(extras.Get(KeyMsg));
  // Both prices must be known before ShowEntry, which multiplies them for the buttons; likewise
  // the limits must be read before the dropdown is filled from them.
  _value1 = extras.Get(KeyValue1);
  _value2 = extras.Get(KeyValue2);
  _callbackCancel = extras.Get(KeyClickClose);
  InitMultiplyGoldAllow();
  RefreshDropdown();
  ShowEntry();
}

void Buy2DialogLayer::ShowEntry() {
  ObjFreeInfo->SetActive(IsFree());
  ObjAwardInfo->SetActive(!IsFree());
  TxtAwardTips->SetText(LanguageMgr::LanguageUI(IsFree() ? "ui_lobby_peak_14" : "ui_lobby_peak_15"));
  CheckShowButton();
}

bool Buy2DialogLayer::IsFree() const {
  return Peak().State() == PeakModel::PrePeakState::Free;
}

void Buy2DialogLayer::InitMultiplyGoldAllow() {
  // One entry for each number of tickets, with 1 where coins are accepted: 1, 1, 0, 0, 0 gives at
  // most five tickets and coins for up to two. Only the ones are counted, so they have to stand at
  // the front. An empty list keeps the defaults.
  const std::vector<int> allowed = LoadConfigMgr::GetGlobalInts("duelModeMultiplyGoldAllow");
  if (allowed.empty()) return;
  _maxMultiple = static_cast<int>(allowed.size());
  _duelModeMultiplyGoldAllow = static_cast<int>(std::ranges::count(allowed, 1));
}

void Buy2DialogLayer::RefreshDropdown() {
  std::vector<std::string> options;
  for (int i = 1; i <= _maxMultiple; ++i)
    options.push_back(std::to_string(i) + LanguageMgr::LanguageUI("ui_lobby_peak_8"));
  DropdownObj->SetOptions(std::move(options));
}

void Buy2DialogLayer::OnValueChange() {
  engine::LogInfo("{}, {}", DropdownObj->Caption->text, DropdownObj->value);
  if (DropdownObj->Caption->text.empty()) return;
  // Option 0 is one ticket, as RefreshDropdown numbers them from 1.
  _selectMultipleValueIndex = DropdownObj->value + 1;
  CheckShowButton();
}

void Buy2DialogLayer::CheckShowButton() {
  const int chosen = _selectMultipleValueIndex;
  // IsFree counts as 1 or 0: with a free entry, three chosen tickets leave two to pay, and one
  // leaves none.
  _multipleValue = chosen - IsFree();  // the free one is one of them
  const bool free = _multipleValue == 0;
  // Tickets come first: if he holds enough of them for the whole amount, neither coins nor
  // diamonds are offered.
  const bool tickets = !free && Singleton<ItemModel>::Ref().GetMyArenaTick() >= _multipleValue;
  // The limit applies to the chosen number, the free one included. One ticket can be had for coins
  // even if the list allows none.
  const bool coins = !free && !tickets && chosen <= std::max(1, _duelModeMultiplyGoldAllow);
  // Diamonds are offered from two tickets on. With a coin limit of two and no tickets in hand, one
  // shows coins, two show coins and the first diamond button, three show the second diamond button
  // alone.
  const bool diamonds = !free && !tickets && chosen > 1;
  BtnFree->SetActive(free);
  BtnTicket->SetActive(tickets);
  BtnGold->SetActive(coins);
  BtnDiamond[0]->SetActive(diamonds && coins);
  BtnDiamond[1]->SetActive(diamonds && !coins);
  TextTicket->SetText(Format(LanguageMgr::LanguageUI("ui_lobby_peak_pay"), _multipleValue));
  ShowPrice(*ButtonTextGold, Constant::CoinItemId, _value1 * _multipleValue);
  for (const auto& text : ButtonTextDiamond)
    ShowPrice(*text, Constant::DiamondItemId, _value2 * _multipleValue);
  // The pictures show what he gets and not what he pays, so the free ticket is among them.
  for (size_t i = 0; i < Tickets.size(); ++i) Tickets[i]->SetActive(static_cast<int>(i) < chosen);
}

void Buy2DialogLayer::ShowPrice(engine::Text& text, int item, int price) const {
  const std::string number = std::to_string(price);
  // A price that he cannot meet is shown in red; the button stays active and Pay then asks for
  // more.
  text.SetText(Price{item, price}.Has() ? number : "<color=#d64a2c>" + number + "</color>");
}

void Buy2DialogLayer::Pay(PeakModel::BuyType type, int item, int price) {
  const Price due{item, price};
  CloseSelf();
  // Nothing is sent if he has too little; the dialog has made way for the request to get more.
  if (!due.Has()) return due.AskForMore();
  // The server is told the chosen number, not the paid one. FindRival is handed over as the reply
  // action, so the search waits for the purchase.
  Singleton<PeakController>::Ref().OnReq1451(type, _selectMultipleValueIndex, FindRival);
}

void Buy2DialogLayer::OnClickFree() {
  // The free entry needs no purchase request and goes straight to the search.
  FindRival();
  CloseSelf();
}
void Buy2DialogLayer::OnClickTicket() {
  // Tickets are their own currency, so the price is simply their number.
  Pay(PeakModel::BuyType::Ticket, Constant::PVPArenaTickItemId, _multipleValue);
}
void Buy2DialogLayer::OnClickLeft() {
  Pay(PeakModel::BuyType::Coin, Constant::CoinItemId, _value1 * _multipleValue);
}
void Buy2DialogLayer::OnClickRight() {
  Pay(PeakModel::BuyType::Diamond, Constant::DiamondItemId, _value2 * _multipleValue);
}

void Buy2DialogLayer::OnClickCancel() {
  if (_callbackCancel) _callbackCancel();
  CloseSelf();
}

// ---------------------------------------------------------------- small views

void PeakMultipleInfo::Enter() {
  const bool runs = Peak().IsRunning();
  Object().SetActive(runs);
  if (runs) ShowMultipleInfo();
}

void PeakMultipleInfo::ShowMultipleInfo() {
  // InitView comes here without the check in Enter, so there may be no run at all; that counts as
  // 0 and hides the view.
  const int multiple = Peak().NewPeak ? Peak().NewPeak->currmultiple() : 0;
  Object().SetActive(multiple >= 1);
  TxtMultiple->SetText(std::to_string(multiple));
}

void PeakMultipleInfo::OnClickGetAward() {
  UITools::ShowItemTips(LanguageMgr::LanguageUI("UI_Lobby_PVP_Arena_WinStreak_AwardTitle"),
                        LanguageMgr::LanguageUI("UI_Lobby_PVP_Arena_WinStreak_AwardInfo"), 1);
}

void UILobbyPeakTicketItem::Init(int price, Selected onSelected) {
  _price = price;
  _onSelectedEvent = std::move(onSelected);
  PriceTxt->SetText(std::to_string(price));
  // Index has to be set before this, as it chooses between the single title and the one with a
  // number.
  TicketName->SetText(Index == 1
                          ? LanguageMgr::LanguageUI("ui_lobby_peak_single_ticket_title")
                          : Format(LanguageMgr::LanguageUI("ui_lobby_peak_multiple_ticket_title"), Index));
}

void UILobbyPeakTicketItem::OnTicketSelected() {
  if (_onSelectedEvent) _onSelectedEvent(this);
}

bool UILobbyPeakTicketItem::CanBuyTicket() const {
  const int diamonds = Singleton<ItemModel>::Ref().GetMyDiamond();
  // Without any diamonds the answer is no, even for a price of 0.
  return diamonds > 0 && diamonds >= _price;
}

}  // namespace Game
