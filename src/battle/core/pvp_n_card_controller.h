#pragma once

#include <deque>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/role.h"
#include "config/skill_tables.h"
#include "engine/core/math.h"
#include "engine/core/object.h"
#include "engine/core/ref.h"

namespace PVP {
class Once;
}
namespace Protocol {
class ShowCardDeadEvent;
class ShowCardInLibEvent;
class StartFightEvent;
}  // namespace Protocol

namespace Game {

/// Shows what the server says about cards, one card at a time, and reckons what cards are worth now:
/// `Singleton<PvpNCardController>`. While it plays, the battle scene rests in `CardShow`.
class PvpNCardController {
 public:
  using CardPtr = PVP::CardPtr;
  using RolePtr = PVP::RolePtr;
  using TeamType = PVP::TeamType;

  /// Where the cards of a side move. Points are in world space.
  struct Area {
    engine::Ref<engine::Object> Cards;    // the hand, parent of its views
    engine::Ref<engine::Object> Effects;  // parent of what happens to them
    engine::Vec3 StartPos{0};             // the library
    engine::Vec3 EndPos{0};               // the hand
    engine::Vec3 ShowPos{0};
  };
  /// The layers of both hands set theirs when they are made.
  void InitMyCardAnimPos(Area area);
  void InitEnemyCardAnimPos(Area area);
  const Area& GetArea(TeamType side) const { return areas_[side]; }

  // What to play. Each is queued; PlayCard starts it.
  void AddCard2Cache(std::vector<Protocol::BCard> cards, std::string_view uid, TeamType side);
  void AddStartFightCache(const Protocol::StartFightEvent& event);
  void AddCardInLibCardCache(const Protocol::ShowCardInLibEvent& event);  // starts by itself
  void AddDeadCardCache(const Protocol::ShowCardDeadEvent& event);
  /// Nothing while it plays, before Start, and while the other player has an offer.
  void PlayCard();
  /// The hands are there: from now on it may play.
  void Start();
  void Clear();
  bool IsCardPlaying() const { return isCardPlaying_; }
  const std::deque<PVP::CardCache>& GetCardCaches() const { return cardDataCaches_; }

  // Views.
  void CreateCardView(const CardPtr& card, TeamType side);
  void ReOrderCardSibling(TeamType side);
  void ClearCardArea();  // of both sides, wherever their cards lie
  void HideCardArea(bool isHide);
  void HideEnemyCardArea(bool isHide);
  /// After heroes have changed places.
  void JustSortCard(TeamType side);

  void RefreshCurCardNum();                // announces the counts of the hands
  void RefreshLeftCardNum(TeamType side);  // one card fewer in the library
  /// The skin whose effects a played card has; 0: the hero's own.
  int GetRemoveCardSkin(std::string_view skillUID) const;
  static int GetSkillType(int cardid);  // 0: unknown

  // What states of side, hero and card do to the card's numbers.
  static float GetBuffValue(const PVP::Card& card, std::string_view stateType);
  static float GetDamageBuffValue(const PVP::Card& card);
  static float GetHealBuffValue(const PVP::Card& card);
  static float GetShieldBuffValue(const PVP::Card& card);
  static float GetEnergyBuffValue(const PVP::Card&) { return 1; }
  static int GetAtkValueAdd(int baseAtk, const PVP::Card& card);
  static int GetAtkValueAdd(int baseAtk, const PVP::Role& role);
  static int GetMaxHpValueAdd(int baseMaxHp, const PVP::Card& card);
  static int GetMaxHpValueAdd(int baseMaxHp, const PVP::Role& role);
  static int valueAddFunc(float a, float b, float c);  // (b + 1) x a + c, rounded down, at least 1
  static float GetTiredValues();

  // What the player can do.
  /// Announces CardEvent::EnableSkillActionEvent, in his turn and while nothing plays.
  void DoEnableSkillAction();
  static bool CheckEnableSkillAction();
  static bool CheckEnableSuperSkillAction(int& heroIndex);  // the place of the first hero who can
  static bool CheckEnableCardSkillAction();
  static bool CheckEnableCardSkillAction(std::span<const SkillType> skillTypes);
  static bool CheckHaveOutlineFx(const CardPtr& card);

 private:
  using Once = PVP::Once;
  using Records = std::vector<Protocol::BCard>;

  // The replay. A step is over when its `next` has run.
  void GoOn();
  bool NextCache();
  void PlayStep(const Once& next);
  Records TakeAll(PVP::CardEventType how);
  CardPtr Take(const Protocol::BCard& record, TeamType side);
  void AddOne(const Protocol::BCard& record, TeamType side, const Once& next);
  void AddTogether(const Records& records, TeamType side, const Once& next);
  void DealOpeningHand(const Records& records, const Once& next);
  void EndOpening(const Once& next);
  void CheckDiffInitCard();
  void Replace(const Protocol::BCard& record, TeamType side, const Once& next);
  void PlayOut(const Protocol::BCard& record, TeamType side, const Once& next);
  void RemoveCard(const Protocol::BCard& record, TeamType side);
  void ShowDead(const Protocol::BCard& record, TeamType side, const Once& next);
  void ShowInLibrary(const Records& records, TeamType side, const Once& next);
  void BurnOverflow(const Records& records, TeamType side, const Once& next);

  PVP::CardCache playing_;  // the event of which a card is shown
  bool steps_ = false, again_ = false;
  bool isCardPlaying_ = false;
  bool isRun_ = false;
  std::deque<PVP::CardCache> cardDataCaches_;  // the oldest first
  PVP::PerSide<Area> areas_;
  std::map<std::string, int, std::less<>> cardSkinData_;
};

}  // namespace Game
