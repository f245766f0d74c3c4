#pragma once

// The events of a battle on the message bus, with what they carry. Those of a single controller stand in its
// class: PvpSceneController, BattleReconnectController, Team.
//
// Shared records travel as they are: a handler takes `PVP::RolePtr`, `PVP::StatePtr`.

namespace PVP {

using EventName = const char*;

struct RoleEvent {
  // A hero or a side has changed.
  /// RolePtr, bool crit, text hurtState, FrameEvent (Shield or HP), bool IsSingleEffectPerform. The change to
  /// show is the role's `ChangeHp` or `ChangeShield`.
  static constexpr EventName UpdateHpEvent = "RoleEvent.UpdateHp";
  static constexpr EventName UpdateHpValueEvent = "RoleEvent.UpdateHpValue";
  static constexpr EventName UpdateMaxHpEvent = "RoleEvent.UpdateMaxHp";
  static constexpr EventName UpdateMpEvent = "RoleEvent.UpdateMp";             // mana of either side
  static constexpr EventName UpdateRoleStatus = "RoleEvent.UpdateRoleStatus";  // RolePtr: it fell or rose
  /// RolePtr, EValue ADD_RAGE or SUB_RAGE.
  static constexpr EventName UpdateAngerEvent = "RoleEvent.UpdateAnger";
  /// `const StateEventInfo*`, StatePtr (may be none).
  static constexpr EventName UpdateBuffEvent = "RoleEvent.UpdateBuff";
  static constexpr EventName UpdateTeamBuffEvent = "RoleEvent.UpdateTeamBuffEvent";  // the same
  static constexpr EventName UpdateUIStateEvent = "RoleEvent.UpdateUIState";  // counts of cards and libraries

  // Turns.
  static constexpr EventName RoundTimer = "RoleEvent.RoundTimer";  // text team, int end time in seconds
  static constexpr EventName RoundTimerStop = "RoleEvent.RoundTimerStop";  // the player has ended his turn
  static constexpr EventName TimeOut = "RoleEvent.TimeOut";                // the turn's time is over
  static constexpr EventName TurnEvent = "RoleEvent.TurnEvent";

  // Cards.
  static constexpr EventName PlayDealCardEvent = "RoleEvent.PlayDealCardEvent";
  static constexpr EventName CardReplaceEvent = "RoleEvent.CardReplaceEvent";
  /// Rebuilt in a running turn.
  static constexpr EventName ReConnectInitTurn = "RoleEvent.OnReConnectInitTurn";
  /// Deal the opening hands now.
  static constexpr EventName ReConnectInitCard = "RoleEvent.OnReConnectInitCard";
  static constexpr EventName ClearInitCard = "RoleEvent.OnClearInitCard";  // the opening choice is over
  static constexpr EventName ShowCardHistoryMask = "RoleEvent.OnShowCardHistoryMask";
  static constexpr EventName AddHistoryCard = "RoleEvent.AddHistoryCard";
  /// Text: the use that wanted a card.
  static constexpr EventName EmtyCardLibEvent = "RoleEvent.EmtyCardLibEvent";

  // The end.
  static constexpr EventName BattleEndEvent = "RoleEvent.BattleEndEvent";        // it is decided: stop input
  static constexpr EventName BattleResultEvent = "RoleEvent.BattleResultEvent";  // see BattleResult

  // Nobody raises these.
  static constexpr EventName GamePassEvent = "RoleEvent.GamePassEvent";
  static constexpr EventName GameOverEvent = "RoleEvent.GameOverEvent";
  static constexpr EventName ShowUiEvent = "RoleEvent.ShowUiEvent";
  static constexpr EventName HideUiEvent = "RoleEvent.HideUiEvent";
  static constexpr EventName StartGameEvent = "RoleEvent.StartGameEvent";
  static constexpr EventName ShowDebugInfo = "RoleEvent.ShowDebugInfo";
  static constexpr EventName SuperSkillEffect = "RoleEvent.SuperSkillEffect";
  static constexpr EventName TouchHeroStart = "RoleEvent.TouchHeroStart";
  static constexpr EventName TouchHeroEnd = "RoleEvent.TouchHeroEnd";
  static constexpr EventName DisableEmoji = "RoleEvent.OnDisableEmoji";
};

/// Where nothing else is said, they carry nothing.
struct CardEvent {
  static constexpr EventName Init = "PVP.CardEvent.Init";
  static constexpr EventName DealCard = "PVP.CardEvent.DealCard";
  static constexpr EventName DealCardEnemy = "PVP.CardEvent.DealCardEnemy";
  static constexpr EventName PlayCard = "PVP.CardEvent.PlayCard";
  static constexpr EventName ExitCard = "PVP.CardEvent.ExitCard";  // lay down the zoomed card
  static constexpr EventName EnterCard = "PVP.CardEvent.EnterCard";
  static constexpr EventName KeepTransform = "PVP.CardEvent.KeepTransform";
  /// Look again which cards can be played.
  static constexpr EventName CardPowerFull = "PVP.CardEvent.CardPowerFull";
  static constexpr EventName CardPowerHide = "PVP.CardEvent.CardPowerHide";  // none can, for now
  static constexpr EventName AddPowerEvent = "PVP.CardEvent.AddPower";
  /// `const StateEventInfo*`, StatePtr (may be none).
  static constexpr EventName UpdateBuffEvent = "CardEvent.UpdateBuffEvent";
  static constexpr EventName CardTiredEvent = "CardEvent.CardTiredEvent";
  static constexpr EventName CardOwnerDieEvent = "CardEvent.CardOwnerDieEvent";  // text: cell of the hero
  static constexpr EventName CancelDirectivityCardEvent = "CardEvent.CancelDirectivityCardEvent";
  static constexpr EventName ExecuteDirectivityCardEvent = "CardEvent.ExecuteDirectivityCardEvent";
  /// Bool: there is something to play.
  static constexpr EventName EnableSkillActionEvent = "CardEvent.EnableSkillActionEvent";
  static constexpr EventName EventRefreshCurCardNum = "CardEvent.EventRefreshCurCardNum";
  static constexpr EventName EventHideInitCard = "CardEvent.EventHideInitCard";
  static constexpr EventName EventCardEndFragment = "CardEvent.CardEndFragment";
  /// A use of a skill is complete.
  static constexpr EventName EventSkillEndFragmentd = "CardEvent.SkillEndFragment";
  static constexpr EventName EventTurnEvent = "CardEvent.TurnEvent";  // a turn begins
  static constexpr EventName EventCardError = "CardEvent.CardError";
  static constexpr EventName ShowKeyWord = "CardEvent.ShowKeyWord";
  static constexpr EventName Reset = "CardEvent.Reset";
};

}  // namespace PVP
