#pragma once

#include <array>
#include <cstddef>
#include <memory>
#include <string>

#include "protocol/battle_type.h"

// What several parts of a battle share. The numbers of the enumerations are the server's.

namespace PVP {

struct Card;
struct Role;
struct State;
struct SuperSkill;
struct Team;

// A battle's records are shared: a bar or a flying card may outlive the battle that it shows. None is empty.
using CardPtr = std::shared_ptr<Card>;
using RolePtr = std::shared_ptr<Role>;
using StatePtr = std::shared_ptr<State>;
using SuperSkillPtr = std::shared_ptr<SuperSkill>;
using TeamPtr = std::shared_ptr<Team>;

/// Why a battle begins on this device.
enum class BattleReconnectType { Common = 1, Reconnect, Watch };

enum class BattleStatus { None, GameWin, GameLose };

/// What the battle scene waits for; see PvpScene.
enum class SceneState { None, LoadingRes, PostMsg, FightShow, CardShow, ChooseCard, EndFight, Pause };

/// A side as the player sees it. While watching or replaying, `My` is the side that is watched.
enum class TeamType { My, Other };
inline constexpr TeamType kSides[] = {TeamType::My, TeamType::Other};

/// One value for each side: `hands[TeamType::My]`.
template <class T>
struct PerSide : std::array<T, 2> {
  T& operator[](TeamType side) { return std::array<T, 2>::operator[](side == TeamType::My ? 0 : 1); }
  const T& operator[](TeamType side) const {
    return std::array<T, 2>::operator[](side == TeamType::My ? 0 : 1);
  }
};

enum class RoleStatus { Alive, Die };

/// Places 0 to 3 are mine, 4 to 7 the other side's.
inline constexpr int kHeroPlaces = 8;
inline constexpr int MAX_TEAM_HERO_COUNT = 4;

/// Whom a card may be played on.
enum class CardType {
  SkillAll = -1,
  Null,
  OtherOne,
  MyOne,
  MyOneNoMe,
  MyDieOne,
  MyOneIncludeDead,
  AllTeamOne,
  MyOneOrOtherOneIncludeDead,
  NotMyOne,
  MySelf = 100,
  OtherAll,
  OtherRandom,
  MyAll,
  OtherFrontRow,
};

/// What happened to a card: BCard.ty.
enum class CardEventType {
  StartFight = -1,
  None,
  NewCard,
  RemoveCard,
  ReplaceCard,
  InitCardBegin,
  InitCardFinish,
  DeadCard,
  CloneCard,
  CardInLib,
  CardOverflow,
};

enum class CardRemoveFlag { None, ClientRm, ServerRm };  // who took it out of the hand
enum class ChooseCardFlag { None, Start, Finish };       // offered, picked
enum class DragState { None, DragBegin, DragingTry, Draging, DragEnd, DragError };
enum class CardLibrarySlotItemHandleType { None, Insert, Move, Remove };

/// What a player does with a card in his hand, for the other one to see.
enum class SortCardType { Auto = 1, In, Out, Drag, Reset };
struct SortCard {
  std::string id;  // of the card
  SortCardType ty = SortCardType::Auto;
};

/// What an event of a performance changes.
enum class FrameEvent { Null, HP, MP, Rage, Shield, BUFF, Card, ReplaceCell, FxEffect };

/// Who carries a state, and what happens to it.
enum class StateOwnerType { Role, Card, Team };
enum class StateActionType { Add = 1, Del, Set };

/// Kinds of value changes, as "RoleEvent.UpdateAnger" names them.
enum class EValue {
  ADD_HP,
  SUB_HP,
  SUB_HP_RESIST,
  SUB_HP_RESTRAIN,
  ADD_HPEX,
  SUB_HPEX,
  ADD_BUFF,
  SUB_BUFF,
  UP_BUFF,
  ADD_RAGE,
  SUB_RAGE,
};

/// Cut toward zero. What no int can hold, as only a broken server sends it, becomes the nearest one or 0.
inline int Whole(float value) {
  if (value != value) return 0;
  if (value >= 2147483648.0f) return 2147483647;
  return value <= -2147483648.0f ? -2147483647 - 1 : static_cast<int>(value);
}

}  // namespace PVP
