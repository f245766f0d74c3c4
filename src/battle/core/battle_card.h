#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "battle/core/battle_state.h"
#include "battle/core/battle_types.h"
#include "engine/core/ref.h"

namespace Protocol {
class BCard;
}
namespace Game {
class HistoryCardView;
class PvpBaseCardView;
class RecycleAsset;
struct Cfg_SkillDefine_JsonData;
}  // namespace Game

namespace PVP {

/// One card of a battle. PvpCardModel makes them from the server's records.
struct Card {
  std::string Id;  // its uid; for a hand card also that of the use it triggers
  int Lv = 0;
  int Revol = 0;
  std::string SkillId;  // key of Cfg_SkillDefine_Json, as text
  std::string Name;
  int Owner = 0;            // hero id; 0: an item's card
  std::string OwnerCellId;  // PvpSceneModel::GetRole finds the hero
  std::string OwnerName;
  int OwnerPos = -1;    // the hero's place; -1: nobody's
  int Power = 0;        // mana it costs now
  int ServerPower = 0;  // before states
  int UnDirectUse = 0;
  std::string Desc;
  CardType Type = CardType::Null;
  std::vector<std::pair<int, CardType>>
      MagicCardType;  // with this state on the hero, that target; the first counts
  bool IsZoom = false;
  bool IsError = false;
  int CfgSkillType = 0;                         // a Game::SkillType
  engine::Ref<Game::PvpBaseCardView> CardView;  // its picture, for what shows the battle
  bool IsEnemy = false;
  States Buffs;
  CardRemoveFlag RemoveFlag = CardRemoveFlag::None;
  ChooseCardFlag CurChooseCardFlag = ChooseCardFlag::None;
  engine::Ref<Game::RecycleAsset> StateEffectObjOnly;
  bool InitDiscard = false;  // marked for exchange
  CardEventType Cety = CardEventType::None;
  const Game::Cfg_SkillDefine_JsonData* Cfg = nullptr;  // never none for cards of PvpCardModel
  engine::Ref<Game::HistoryCardView> HistoryCardView;
  int HistoryPower = 0;            // as they were when it was played
  std::string HistoryDesc;         // empty: it has not been
  bool ServerReplaceCard = false;  // a replacement has arrived and will be shown soon
  bool CardOwnerDie = false;
  bool CanAcion = false;  // can be played now

  /// A copy that shares nothing but the pictures.
  CardPtr Clone() const { return std::make_shared<Card>(*this); }
  bool CanUseDirectly() const { return UnDirectUse != 1; }

  States GetBuffs(std::string_view key) const { return Game::PvpBuffController::GetBuffsByType(Buffs, key); }
  float GetBuffValue(std::string_view key) const { return Game::PvpBuffController::GetBuffValue(Buffs, key); }
  float GetBuffValueAdd(std::string_view key) const {
    return Game::PvpBuffController::GetBuffValueAdd(Buffs, key);
  }
  int GetStateTypeCount(std::string_view key) const {
    return Game::PvpBuffController::GetStateTypeCount(Buffs, key);
  }
};
using Cards = std::vector<CardPtr>;

/// An offer that a side has to answer.
struct ChooseCard {
  int ty = 0;  // 1: the chosen card joins the hand, 2: it is shown and acts, 3: it acts unseen
  int num = 0;
  std::string teamID;
  Cards cards;
};

/// One event of the server about cards, waiting to be shown.
struct CardCache {
  TeamType Ty = TeamType::My;
  std::vector<Protocol::BCard> Cards;  // those still to show
  int CardNum = 0;                     // how many there were
  std::string SkillUID;                // the use that caused it; empty: none

  CardCache();
  CardCache(const CardCache&);
  CardCache& operator=(const CardCache&);
  ~CardCache();
};

/// One change of a column of the library.
struct CardLibraryItemHandlerParam {
  CardLibrarySlotItemHandleType handleType = CardLibrarySlotItemHandleType::None;
  CardPtr card;
  int index = 0;
  int secondIndex = 0;  // Move: where it comes from
};

}  // namespace PVP
