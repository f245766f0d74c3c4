#pragma once

#include <string>

#include "battle/core/battle_types.h"
#include "engine/core/event.h"

// The events of a battle, with what they carry. Those of a single controller stand in its class:
// PvpSceneController, BattleReconnectController, Team.
//
// Shared records travel as they are: a handler takes `PVP::RolePtr`, `PVP::StatePtr`.

namespace PVP {

struct StateEventInfo;

struct RoleEvent {
  template <class... A>
  using Event = engine::Event<A...>;

  // A hero or a side has changed.
  /// Whether it was critical, how the number looks, Shield or HP, whether nothing else happens with it. The
  /// change to show is the role's `ChangeHp` or `ChangeShield`.
  static constexpr Event<RolePtr, bool, std::string, FrameEvent, bool> UpdateHpEvent{"RoleEvent.UpdateHp"};
  static constexpr Event<> UpdateMpEvent{"RoleEvent.UpdateMp"};                    // mana of either side
  static constexpr Event<RolePtr> UpdateRoleStatus{"RoleEvent.UpdateRoleStatus"};  // it fell or rose
  /// ADD_RAGE or SUB_RAGE.
  static constexpr Event<RolePtr, EValue> UpdateAngerEvent{"RoleEvent.UpdateAnger"};
  /// The state may be none.
  static constexpr Event<const StateEventInfo*, StatePtr> UpdateBuffEvent{"RoleEvent.UpdateBuff"};
  static constexpr Event<const StateEventInfo*, StatePtr> UpdateTeamBuffEvent{
      "RoleEvent.UpdateTeamBuffEvent"};
  static constexpr Event<> UpdateUIStateEvent{"RoleEvent.UpdateUIState"};  // counts of cards and libraries

  // Turns.
  /// Whose, and when it ends in seconds.
  static constexpr Event<std::string, int> RoundTimer{"RoleEvent.RoundTimer"};
  static constexpr Event<> RoundTimerStop{"RoleEvent.RoundTimerStop"};  // the player has ended his turn
  static constexpr Event<> TimeOut{"RoleEvent.TimeOut"};                // the turn's time is over

  // Cards.
  static constexpr Event<> CardReplaceEvent{"RoleEvent.CardReplaceEvent"};
  static constexpr Event<> ReConnectInitTurn{"RoleEvent.OnReConnectInitTurn"};  // rebuilt in a running turn
  static constexpr Event<> ReConnectInitCard{"RoleEvent.OnReConnectInitCard"};  // deal the opening hands now
  static constexpr Event<> ClearInitCard{"RoleEvent.OnClearInitCard"};          // the opening choice is over
  static constexpr Event<bool> ShowCardHistoryMask{"RoleEvent.OnShowCardHistoryMask"};
  /// The use that wanted a card.
  static constexpr Event<std::string> EmtyCardLibEvent{"RoleEvent.EmtyCardLibEvent"};

  // What the tutorial has a hint for.
  static constexpr Event<> BattleIdleEvent{"TutorialController.BattleIdleEvent"};  // the player does nothing
  static constexpr Event<> ClickSuperSkillEvent{"TutorialController.ClickSuperSkillEvent"};

  // The end.
  static constexpr Event<> BattleEndEvent{"RoleEvent.BattleEndEvent"};        // it is decided: stop input
  static constexpr Event<> BattleResultEvent{"RoleEvent.BattleResultEvent"};  // see BattleResult
};

struct CardEvent {
  template <class... A>
  using Event = engine::Event<A...>;

  static constexpr Event<> PlayCard{"PVP.CardEvent.PlayCard"};
  static constexpr Event<> ExitCard{"PVP.CardEvent.ExitCard"};            // lay down the zoomed card
  static constexpr Event<> CardPowerFull{"PVP.CardEvent.CardPowerFull"};  // look again which can be played
  static constexpr Event<> CardPowerHide{"PVP.CardEvent.CardPowerHide"};  // none can, for now
  static constexpr Event<> AddPowerEvent{"PVP.CardEvent.AddPower"};
  /// The state may be none.
  static constexpr Event<const StateEventInfo*, StatePtr> UpdateBuffEvent{"CardEvent.UpdateBuffEvent"};
  static constexpr Event<std::string> CardOwnerDieEvent{"CardEvent.CardOwnerDieEvent"};  // cell of the hero
  static constexpr Event<> CancelDirectivityCardEvent{"CardEvent.CancelDirectivityCardEvent"};
  /// Whether there is something to play.
  static constexpr Event<bool> EnableSkillActionEvent{"CardEvent.EnableSkillActionEvent"};
  static constexpr Event<> EventRefreshCurCardNum{"CardEvent.EventRefreshCurCardNum"};
  static constexpr Event<bool> EventHideInitCard{"CardEvent.EventHideInitCard"};
  static constexpr Event<> EventCardEndFragment{"CardEvent.CardEndFragment"};
  static constexpr Event<> EventSkillEndFragmentd{
      "CardEvent.SkillEndFragment"};                               // a use of a skill is complete
  static constexpr Event<> EventTurnEvent{"CardEvent.TurnEvent"};  // a turn begins
  static constexpr Event<> CardsLostEvent{"CardEvent.CardsLost"};  // to a full hand: they are shown now
  static constexpr Event<> EventCardError{"CardEvent.CardError"};
  static constexpr Event<CardPtr> ShowKeyWord{"CardEvent.ShowKeyWord"};
  static constexpr Event<> Reset{"CardEvent.Reset"};
};

}  // namespace PVP
