/*
 * Declares what the feed shows of card exchanges: an offer as one kind of moment, a panel beside
 * the feed, and a dialog of finished exchanges with its rows. They hold no reference to one
 * another; what the offer and the records show comes from MomentModel's types. Changes reach the
 * offer and the panel through the events named in DESCRIBE, so code that alters an exchange has to
 * raise one of these for them to follow.
 */
#pragma once

#include <string>

#include "engine/ui/image.h"
#include "net/connection_events.h"
#include "social/moment_items.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

/// An offer to exchange cards, in the feed: a friend can take it, whoever has made it takes it back.
class UIFriendGroupCardExchangeItem : public UIFriendGroupMomentItem {
 public:
  // The values count on from -2: Available is -1, Unavailable 0, the copper, silver and gold
  // limits 1, 2 and 3, and Limit 4. A value put in between shifts those after it.
  enum class ExchangeState {
    Unlock = -2,
    Available,
    Unavailable,
    CopperCardLimit,
    SilverCardLimit,
    GoldCardLimit,
    Limit
  };

  void UIUpdateOnce() override;
  void UIUpdatePart() override;
  std::string GetDeleteTips() const override;
  void OnRequestDeleteMoment(const MomentModel::Moment& moment, Done callback) override;
  void OnDestroy() override;

  void OnExchangeButtonClicked();
  void ShowExchangeUnavailableTips(ExchangeState state) const;

 private:
  // The cast to a reference throws std::bad_cast if the moment is of another kind, and _moment
  // must be set before the call. The result refers to the object behind _moment, so it must not be
  // kept beyond that object's life.
  const MomentModel::SwapInfoModel& Offer() const {
    return dynamic_cast<const MomentModel::SwapInfoModel&>(*_moment);
  }
  ExchangeState StateOf() const;
  void ShowStatus();  // whether it still waits for somebody
  bool IsMine() const;
  void ShowButton();  // anew when cards or exchanges have changed

  ExchangeState _exchangeState = ExchangeState::Available;
  engine::Ref<CommonCardSimple> _leftCard, _rightCard;

  engine::Ref<engine::Object> LeftCardTrans, RightCardTrans, WaitingExchangeObj, TakenObj;
  engine::Ref<engine::Text> LeftCardCountTxt, RightCardCountTxt, LeftWordTxt, RightWordTxt;
  engine::Ref<engine::Button> ExchangeButton;
  engine::Ref<engine::Text> ExchangeButtonTxt;

  // EVENTS takes pairs, the handler before its event. ShowButton runs when exchanges change and
  // again after a reconnect, since a change may have been missed while the connection was down.
  DESCRIBE(UIFriendGroupCardExchangeItem, UIFriendGroupMomentItem,
           FIELDS(LeftCardTrans, RightCardTrans, WaitingExchangeObj, TakenObj, LeftCardCountTxt,
                  RightCardCountTxt, LeftWordTxt, RightWordTxt, ExchangeButton, ExchangeButtonTxt),
           METHODS(OnExchangeButtonClicked), EVENTS(ShowButton, kExchangesChanged, ShowButton, kReconnected))
};

/// Where cards are exchanged from, beside the feed.
class ExchangePanel : public engine::Component {
 public:
  void Start() override;
  void OnExchangeButtonClicked();
  void OnExchangeRecordsClicked();

 private:
  void Show();
  /// Asks for what taken offers have brought.
  void CheckUncollectedCard();

  engine::Ref<engine::Button> ExchangeButton;
  engine::Ref<engine::Text> ExchangeTxt;
  engine::Color NormalColor, DisabledColor;  // of its label: while he may exchange cards, and when not

  // Start is also the handler of kReconnected, so it can run again on a panel already in use and
  // must not count on a fresh one. A taken offer leads to CheckUncollectedCard, the other two
  // events to Show.
  DESCRIBE(ExchangePanel, engine::Component, FIELDS(ExchangeButton, ExchangeTxt, NormalColor, DisabledColor),
           METHODS(OnExchangeButtonClicked, OnExchangeRecordsClicked),
           EVENTS(Show, kExchangesChanged, Show, kExchangeCancelled, CheckUncollectedCard, kExchanged, Start,
                  kReconnected))
};

/// A finished exchange.
class UIFriendGroupCardExchangeRecordItem : public engine::Component {
 public:
  void SetRecord(const MomentModel::CardExchangeData::ExchangeRecord& record);
  void OnDestroy() override;

 private:
  engine::Ref<CommonCardSimple> _myCard, _targetCard;
  PlayerNameFactory::Holder _playerNameBase;
  engine::Ref<engine::Object> MyCardTrans, TargetCardTrans, PlayerNameRoot;
  engine::Ref<engine::Text> TimeTxt;

  DESCRIBE(UIFriendGroupCardExchangeRecordItem, engine::Component,
           FIELDS(MyCardTrans, TargetCardTrans, PlayerNameRoot, TimeTxt))
};

class UIFriendGroupCardExchangeRecords : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnCloseClicked() { CloseSelf(); }

 private:
  engine::Ref<engine::ListView> LoopListView;
  engine::Ref<engine::Object> Empty;

  DESCRIBE(UIFriendGroupCardExchangeRecords, BaseDialogLayer, FIELDS(LoopListView, Empty),
           METHODS(OnCloseClicked))
};

}  // namespace Game
