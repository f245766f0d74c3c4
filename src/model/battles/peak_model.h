#pragma once

#include <memory>
#include <vector>

#include "foundation/base_model.h"
#include "model/cards/collection_cards.h"
#include "model/cards/team_lineup_model.h"

namespace google::protobuf {
template <class T>
class RepeatedField;
template <class T>
class RepeatedPtrField;
}  // namespace google::protobuf
namespace Protocol {
class HeroTalent;
class NewPeak;
class Peak;
class PeakStage;
}  // namespace Protocol

namespace Game {

/// The draft tournament: the player's run, and the match in which both sides pick from one pool.
/// `Singleton<PeakModel>`.
class PeakModel : public BaseModel {
 public:
  enum class BuyType { Coin, Diamond, Ticket };  // what an entry is paid with
  /// What the player can do next: NewPeak.currState.
  enum class PrePeakState { None = -1, Free, NoTicket, Start, RewardUnclaimed };

  /// A card of the pool.
  struct PeakCard {
    int id = 0;
    int lv = 0;        // the same for all
    int colorTy = 0;   // class of heroes
    int talentId = 0;  // of heroes; 0: none
    CardItemType ty = CardItemType::HeroCard;
    int order = 0;  // of heroes: higher comes first
  };
  /// The match as it stands.
  struct PeakStageObj {
    std::shared_ptr<const Protocol::PeakStage> peakStage;  // none: there is no match
    int selectCardID = 0, selectUserID = 0, selectSkinID = 0;
    int turnUserID = 0;
    int cdTime = 0, endTime = 0;  // the countdown: seconds, and the server's time when it ends
  };
  using Ids = google::protobuf::RepeatedField<int32_t>;

  // --- the run
  /// Replaces it whole. Messages that don't speak of the run leave it alone.
  void SetNewPeak(const Protocol::NewPeak& record);
  PrePeakState State() const;
  /// From its ticket until its prize is taken.
  bool IsRunning() const;
  int GetWinNum() const;
  int GetLoseNum() const;
  /// What a finished run lets choose from; -1: nothing.
  int GetSelectAward() const;
  /// `star`: how many of them open it.
  bool IsPeakUnavailable(int& star) const;
  /// On some days of the week the cards of ranked play are drawn from a pool.
  static bool IsRandomCardPool();
  int GetRedPointNum() const;  // 1: an entry for nothing waits

  // --- the match
  /// Forgets it. The run stays.
  void Clear();
  void ParsePeakStage(const Protocol::PeakStage& stage);
  void ParseSelectCard(int cardId, int userId);
  void ParseSelectSkin(int cardId, int userId, int skinId);
  void ParseTurn(int userId, int cdTime, int endTime);
  void ParseReadyUserID(const Ids& userIds, int cdTime, int endTime);
  void ParseCardPool(const Ids& cards,
                     const google::protobuf::RepeatedPtrField<Protocol::HeroTalent>& talents, int cardLv);
  static void ReSetPeakCardOrder(PeakCard& card, int color);
  static bool CheckCardInTeamByPeak(const Protocol::Peak& side, int cardId);
  /// What the player has picked, as a lineup.
  TeamLineupModel::Lineup ChangeTeamLineupData() const;
  bool CheckCardInMyTeam(int cardId) const;
  bool CheckCardInOtherTeam(int cardId) const;
  /// The player lacks a card of this kind and, for heroes, of this class, and nobody has taken it.
  bool CanTake(const PeakCard& card) const;
  bool IsTurnMy() const;
  const std::vector<int>& GetReadyUsers() const { return _readyUserIDs; }
  /// The card at a place of the grid that shows the pool, heroes column by column; none outside of it.
  const PeakCard* GetPeakCard(int index) const;
  /// The same pool in rows of four as it is listed: three of heroes, two of equipment, one of items.
  const PeakCard* GetPeakCard(int row, int column) const;
  CardItemType GetCardItemTypeByIndex(int index) const;

  std::shared_ptr<const Protocol::NewPeak> NewPeak;  // none: the player has no run
  int lastScore = 0;                                 // before the last battle
  std::vector<PeakCard> heroPeakCards, equipPeakCards, itemPeakCards;
  PeakStageObj peakStageObj;

 private:
  std::vector<int> _readyUserIDs;  // who has confirmed his lineup
};

}  // namespace Game
