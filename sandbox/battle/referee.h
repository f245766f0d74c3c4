/*
 * Carries an intention through a battle that it changes in place, adding events to a list when the
 * caller gives one. The cells of both sides lie in one array, side 0 first, so a cell number alone
 * tells hero and side. The fields at the end belong to the use in progress: who uses, which step
 * runs, what has been struck. Blows and losses only mark cells as bits there, so that what follows
 * from them can wait until the marks are looked at.
 */
#pragma once

#include <utility>

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// Talents that change how a hero plays. Those that lend a state have a row of their number in
/// Cfg_SkillState_Json.
enum Talent : int16_t {
  // Without its last digit a talent is the id of the hero who can have it; Teach relies on this:
  // 10011 / 10 = 1001.
  kGoodHinges = 10011,
  kNeverTrimmed = 10021,
  kEarlyRiser = 10031,
  kSpareWick = 10041,
  kOldBones = 10061,
  kRamsTemper = 10071,
  kSoftSteps = 10081,
  kLoudVoice = 10091,
  kFairWind = 10101,
  kRoyalStock = 10111,
  kDoubleRow = 10121,
  kSeeAppendix = 10131,
  kKeenEdge = 10151,
  kSecondHelping = 10161,
  kMirrorFinish = 10171,
  kLetterInTheBook = 10181,
  kToBeContinued = 10191,
  kBleedingInk = 10201,
};

/// Carries out one intention, and tells of it.
class Referee {
 public:
  using What = Event::What;
  using By = Event::By;

  // The rules and the battle are held by reference and must outlive the referee. `told` may be
  // null: then the battle changes in the same way and nothing is noted.
  Referee(const Rules& rules, Battle& battle, Events* told) : rules_(rules), b_(battle), told_(told) {}

  void Start(const std::array<Lineup, 2>& lineups);
  void Play(const Card& card, int target);
  void StartTurn(int side);
  void Exchange(const Intention& wish);
  void Choose(uint16_t uid);
  void End(int winner);

 private:
  Hero& At(int cell) { return b_.heroes[cell]; }
  Side& SideAt(int side) { return b_.sides[side]; }
  int Roll(int sides);
  template <class Pile>
  void Shuffle(Pile& pile);
  template <class Act>
  void ForTeam(int side, Act act);

  Event* Tell(What what, int side = kNobody);
  void TellNumber(What what, int cell, int value, int change, bool heavy = false);
  void TellState(What what, int cell, const State& state);
  template <class Pile>
  void TellCards(What what, int side, const Pile& cards, Fate fate = Fate::Drawn);
  void TellLibrary(int side) { TellCards(What::Library, side, SideAt(side).library); }

  void PlaceHero(int cell, const Member& member);
  void Equip(int cell);
  void Open(By by, int side, int cell, int card, uint16_t use = 0);
  void Close() { Tell(What::UseEnds); }
  template <class Act>
  void Hit(int step, Act act);
  void Run(const Rules::CardKind& kind, int side, int owner, int target);
  void Show(int step, int side, int owner);
  void Reach(const Rules::Step& step, int targets, int side, int owner, int amount);
  void Do(const Rules::Step& step, int side, int owner, int amount, int cell);
  int Amount(const Rules::Step& step, int type, int side, int owner);
  int TalentAmount(const Hero& hero);
  static int Round(float value, bool up);
  int FindTargets(const Rules::Step& step, int side, int owner, int target);

  float ShareTaken(const Hero& hero) const;
  void Blow(int cell, int amount, int from);
  void Lose(int cell, int amount, bool shield_helps);
  void Heal(int cell, int amount);
  void AddShield(int cell, int amount, int from);
  void Charge(int cell, int change);
  void PutOn(int cell, uint8_t kind, int from, int amount = 0);
  // `state` must point into this hero's own list, for it is erased there; pointers and loops over
  // that list end with the call.
  void TakeOff(int cell, const State* state);
  bool TakeOffKind(int cell, int id);
  bool Carries(int cell, uint8_t kind);

  void Draw(int side, int count);
  bool Refill(int side);
  void LayItems(Side& side, bool on_top);
  void DropCards(int cell);
  void Offer(int side);
  void Spend(int side, int mana);
  void Duck(int cells);
  void LieFlat(int side);
  void Mourn(int fallen);
  void Console(int raised);
  void SettleFalls();
  void AnswerBlows();
  void BeginTurnFor(int side);
  void EndOldStates(int side);
  void StrikeWithEquipment(int side);
  int Weakest(int side);

  const Rules& rules_;
  Battle& b_;
  Events* told_;

  // The use that is open.
  By by_ = By::Turn;
  uint16_t use_ = 0;
  int user_ = kNobody;
  // Set by Hit while its act runs, otherwise 0.
  int step_ = 0;
  int struck_ = 0, fallen_ = 0;  // cells as bits, until they have been dealt with
  int felled_ = 0;               // by the user
  bool offers_ = false;          // a choice, once the use is over
};

template <class Pile>
void Referee::Shuffle(Pile& pile) {
  // Goes down from the last card and swaps each with one at 0 to i, itself included, so that every
  // order is equally likely if Roll is even. Piles of none or one are left alone and cost no roll.
  for (int i = pile.size() - 1; i > 0; --i) std::swap(pile[i], pile[Roll(i + 1)]);
}
template <class Act>
void Referee::ForTeam(int side, Act act) {
  // Whether a hero stands is asked just before his own turn comes, so one who falls through an
  // earlier cell's act is passed over.
  for (int cell = side * kPlaces; cell < (side + 1) * kPlaces; ++cell)
    if (At(cell).Stands()) act(cell);
}

template <class Pile>
void Referee::TellCards(What what, int side, const Pile& cards, Fate fate) {
  // Has to come before Tell, whose result is dereferenced: without a list there is no event to
  // fill.
  if (!told_) return;
  Event& event = *Tell(what, side);
  event.cards.assign(cards.begin(), cards.end());
  // One fate for each card, at the same index. Draw replaces them when its cards fared
  // differently.
  event.fates.assign(event.cards.size(), fate);
}

template <class Act>
void Referee::Hit(int step, Act act) {
  // The step is set before the opening event and cleared after the closing one, so whatever act
  // tells lies between the two. Hits cannot be nested, since the inner one would leave 0 behind.
  step_ = step;
  Tell(What::HitBegins);
  act();
  Tell(What::HitEnds);
  step_ = 0;
}

}  // namespace sandbox::battle
