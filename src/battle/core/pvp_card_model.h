#pragma once

#include <deque>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/battle_types.h"
#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace google::protobuf {
class Any;
}
namespace Protocol {
class ShowChooseCardEvent;
class StartFightEvent;
}  // namespace Protocol

namespace Game {

struct EquipCard;

/// The cards of the running battle: both hands, the opening hands, offers, and what has been played.
/// `Cards()`.
class PvpCardModel : public BaseModel {
 public:
  using CardPtr = PVP::CardPtr;
  using Cards = PVP::Cards;
  using TeamType = PVP::TeamType;
  using CardRecords = std::vector<Protocol::BCard>;

  // Resource keys of templates.
  static constexpr const char* CardPrefabPath = "UI_Battle_Card_Prefab";
  static constexpr const char* EnemyCardPrefabPath = "UI_Battle_Card_Enemy_Prefab";
  static constexpr const char* HistoryCardPrefabPath = "UI_Battle_HistoryCard_Prefab";
  static constexpr const char* CardDispearPath = "UI_Battle_CardLysisEffect";
  static constexpr const char* CardDestructionEffectPath = "UI_Battle_CardDestructionEffect";
  static constexpr const char* RoundTurnPath = "UI_Battle_TurnStartEffect";
  static constexpr const char* UIBattleFxCardVisionEffectPrefab = "UI_Battle_CardVisionEffect";
  static constexpr const char* UIBattleFxCardResoundEffectPrefab = "UI_Battle_CardResoundEffect";
  static constexpr const char* UIBattleFxCardRecalledEffectPrefab = "UI_Battle_CardRecalledEffect";
  static constexpr const char* UIBattleFxCardTreasuryEffectPrefab = "UI_Battle_CardTreasuryEffect";
  static constexpr const char* UIBattleFxCardFrozenEffectPrefab = "UI_Battle_CardFrozenEffect";
  static constexpr const char* UIBattleFxCardAriseEffectPrefab = "UI_Battle_CardAriseEffect";

  PvpCardModel();
  ~PvpCardModel() override;

  // Cards from the server's records. None, with a warning, when no table has the card.
  static CardPtr ParseCardData(const Protocol::BCard& card, TeamType side);
  /// Replaces the card's states, unless there are none.
  static void ResetCardState(PVP::Card& card, const Protocol::BCard& states);
  /// For the tips of a piece of equipment: a card without uid.
  static CardPtr CreateTmpCardByEquipCard(std::string_view roleCellId, int roleID,
                                          const EquipCard& equipCard);

  // Hands. They stay in order: by the hero's place from the last to the first, then by skill, then by uid.
  /// What can be seen: all but those that the player has played and the server has not yet taken.
  Cards GetCards(TeamType side) const;
  /// These find the played ones too. None when there is no such card.
  CardPtr GetCard(TeamType side, std::string_view id) const;
  CardPtr GetCard(std::string_view id) const;  // in either hand
  CardPtr GetCard(int skillType) const;        // my first of this Game::SkillType, not a played one
  Cards GetCardsByCellID(TeamType side, std::string_view cellID) const;
  CardPtr CheckCardInList(const CardPtr& card, TeamType side) const;

  /// Answers the card in the hand: an older one with the same uid stays as it was. None for an unknown card.
  CardPtr AddCard(const CardPtr& card, TeamType side);
  CardPtr AddCard(const Protocol::BCard& card, TeamType side);
  CardPtr RemoveCard(const Protocol::BCard& card, TeamType side);
  CardPtr RemoveCardByClient(std::string_view id, TeamType side);
  /// The player has played it: hidden until the server takes it, or gives it back (see GiveBack).
  void TryRemoveCard(const CardPtr& card);
  /// The server has refused the last play: card and mana are there again. Answers the card; none when nothing
  /// was on its way.
  CardPtr GiveBack();
  CardPtr ReplaceCard(const Protocol::BCard& card, TeamType side);
  void SortCard(TeamType side);
  /// Below 0 when `a` lies before `b`.
  static int SortCardDelegate(const PVP::Card& a, const PVP::Card& b);

  // The opening hand.
  PVP::PerSide<CardRecords> InitCards;       // as dealt; empty once the choice is over
  PVP::PerSide<CardRecords> CheckInitCards;  // the hands as the fight begins
  int InitEndTime = 0;                       // server time in seconds
  void ParseInitFinishCardData(const Protocol::StartFightEvent& event);
  /// What the hands lack of that.
  PVP::PerSide<CardRecords> CheckInitCardDiff() const;
  void AddDiscard(std::string_view cardID) { discards_.emplace(cardID); }
  void RemoveDiscard(std::string_view cardID);
  const std::set<std::string>& GetDiscard() const { return discards_; }
  void ClearDiscard() { discards_.clear(); }

  // Offers.
  using ChooseCardPtr = std::shared_ptr<PVP::ChooseCard>;
  static ChooseCardPtr ParseShowChooseCard(const Protocol::ShowChooseCardEvent& event, TeamType side);
  void SetChooseCard(const Protocol::ShowChooseCardEvent& event, TeamType side);
  ChooseCardPtr GetChooseCard(TeamType side) const { return offers_[side]; }  // none when there is none
  CardPtr CheckChooseCard(std::string_view uid, TeamType side);
  CardPtr RemoveOtherNoChooseCard(std::string_view cardUID, TeamType side);
  void RemoveChooseCard(TeamType side);
  void ClearAllChooseCard(TeamType side) { ClearAllChooseCard(nullptr, side); }
  void ClearAllChooseCard(const CardPtr& curChooseCard, TeamType side);  // its picture stays
  void ClearAllChooseCard();
  void SetCurChooseCard(const CardPtr& card);
  CardPtr GetCurChooseCard() const { return picked_; }
  void ClearCurChooseCard();
  std::deque<google::protobuf::Any> ChooseEventCaches;

  // What the other player does with his hand.
  void ClearSortCardData() { sortMoves_.clear(); }
  void AddSortCardData(PVP::SortCard move) { sortMoves_.push_back(std::move(move)); }
  const PVP::SortCard* GetFristSortCardData() const { return sortMoves_.empty() ? nullptr : &sortMoves_[0]; }
  void RemoveFristSortCardData();
  void ClearReleaseSortCard(std::string_view id);
  void ClearReleaseSortCard(PVP::SortCardType ty);
  void AddPlayEnemyFlopCardCount() { ++PlayEnemyFlopCardCount; }
  void ReducePlayEnemyFlopCardCount() { PlayEnemyFlopCardCount -= PlayEnemyFlopCardCount > 0; }
  void ResetPlayEnemyFlopCardCount() { PlayEnemyFlopCardCount = 0; }
  bool IsPlayEnemyCard() const { return PlayEnemyFlopCardCount > 0; }

  // States that came before their card.
  void AddCardBuffCache(const PVP::StateEventInfo& buff);
  void RemoveCardBuffCache(std::string_view stateUId);
  void RemoveCardsBuffCache(const PVP::States& buffs);
  void DoCardBuffCache();

  /// But for what has been played and what is marked for exchange: see AtNewBattle.
  void Clear();

  PVP::RolePtr touchRole;
  CardPtr SelectCard;          // zoomed or dragged
  CardPtr LastEnterCard;       // under the pointer
  CardPtr UseDirectivityCard;  // waits for its target
  PVP::DragState CurDragState = PVP::DragState::None;
  int PlayEnemyFlopCardCount = 0;
  std::deque<CardPtr> HistoryCardWait;  // played, not yet in the strip
  std::deque<CardPtr> HistoryCards;     // in it, the oldest first

 private:
  Cards::iterator Find(TeamType side, std::string_view id);
  void Release(const Cards& cards, const CardPtr& kept, bool played);

  PVP::PerSide<Cards> hands_;
  PVP::PerSide<ChooseCardPtr> offers_;
  CardPtr picked_;
  std::set<std::string> discards_;
  std::deque<PVP::SortCard> sortMoves_;
  std::vector<PVP::StateEventInfo> earlyBuffs_;
  std::weak_ptr<PVP::Card> onItsWay_;  // the last one played
};

inline PvpCardModel& Cards() {
  return Singleton<PvpCardModel>::Ref();
}

}  // namespace Game
