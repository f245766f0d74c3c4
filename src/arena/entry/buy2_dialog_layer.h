#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "model/battles/peak_model.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// An entry to the draft tournament: for nothing once a day, else for tickets, coins or diamonds. Several
/// tickets at once bring as many prizes. Each way to pay leads on to the search for a rival.
class Buy2DialogLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<std::string> KeyMsg{"KeyMsg"}, KeyTitle{"KeyTitle"};
  static constexpr Extra<int> KeyValue1{"KeyValue1"}, KeyValue2{"KeyValue2"};
  static constexpr Extra<Action> KeyClickClose{"KeyClickClose"};

  void OnEnter(const IntentPtr& intent) override;

  void OnValueChange();
  void OnClickFree();
  void OnClickTicket();
  void OnClickLeft();   // coins
  void OnClickRight();  // diamonds
  void OnClickCancel();

 private:
  void InitMultiplyGoldAllow();
  void RefreshDropdown();
  void ShowEntry();  // a new day brings a free one
  void CheckShowButton();
  void ShowPrice(engine::Text& text, int item, int price) const;
  void Pay(PeakModel::BuyType type, int item, int price);
  bool IsFree() const;

  engine::Ref<engine::Text> TextMsg, TextTitle, ButtonTextGold, TextTicket, TxtAwardTips;
  std::vector<engine::Ref<engine::Text>> ButtonTextDiamond;
  std::vector<engine::Ref<engine::Object>> BtnDiamond;  // beside the coins, and alone
  engine::Ref<engine::Object> BtnGold, BtnFree, BtnTicket, ObjFreeInfo, ObjAwardInfo;
  engine::Ref<engine::Dropdown> DropdownObj;
  std::vector<engine::Ref<engine::Object>> Tickets;  // as many as he takes

  Action _callbackCancel;
  int _value1 = 0, _value2 = 0;        // of one ticket, in coins and diamonds
  int _duelModeMultiplyGoldAllow = 1;  // so many can be paid in coins
  int _maxMultiple = 5;
  int _selectMultipleValueIndex = 1;  // tickets
  int _multipleValue = 1;             // of these, those that are paid

  DESCRIBE(Buy2DialogLayer, BaseDialogLayer,
           FIELDS(TextMsg, TextTitle, ButtonTextGold, ButtonTextDiamond, TextTicket, TxtAwardTips, BtnGold,
                  BtnDiamond, BtnFree, BtnTicket, ObjFreeInfo, ObjAwardInfo, DropdownObj, Tickets),
           METHODS(OnValueChange, OnClickFree, OnClickTicket, OnClickLeft, OnClickRight, OnClickCancel),
           EVENTS(ShowEntry, kArenaTold))
};

/// The number of tickets of a running run.
class PeakMultipleInfo : public engine::Component {
 public:
  void Start() override { Enter(); }
  void Enter();
  void InitView() { ShowMultipleInfo(); }
  void OnRemove() { Object().SetActive(false); }
  void OnClickGetAward();

 private:
  void ShowMultipleInfo();

  engine::Ref<engine::Text> TxtMultiple;

  DESCRIBE(PeakMultipleInfo, engine::Component, FIELDS(TxtMultiple),
           METHODS(Enter, InitView, OnRemove, OnClickGetAward),
           EVENTS(Enter, kArenaTold, Enter, kDraftEntryBought, Enter, kDraftRunEnded))
};

/// A ticket with its price in diamonds.
class UILobbyPeakTicketItem : public engine::Component {
 public:
  using Selected = std::function<void(UILobbyPeakTicketItem*)>;

  int Index = 1;  // how many it stands for

  void Init(int price, Selected onSelected);
  void OnTicketSelected();
  bool CanBuyTicket() const;

 private:
  engine::Ref<engine::Text> PriceTxt, TicketName;
  int _price = 0;
  Selected _onSelectedEvent;

  DESCRIBE(UILobbyPeakTicketItem, engine::Component, FIELDS(Index, PriceTxt, TicketName),
           METHODS(OnTicketSelected))
};

}  // namespace Game
