/*
 * Changes the health, shield, anger and states of a hero, and moves cards between a side's piles,
 * telling of each change as it goes. A blow is first reduced by talents and states, then passes
 * through Lose, where a shield takes its part before health does. Whoever is struck or falls is
 * only marked in a bit set here. In the library the last card is the top one: Draw and Offer take
 * from the end.
 */
#include "sandbox/battle/referee.h"

// What happens to a single hero, and to cards.

namespace sandbox::battle {

namespace {

constexpr int kAngerPerBlow = 8;

}  // namespace

/// What a hero's states leave of a blow. Who ducks halves what the others leave; nobody ducks a super skill.
float Referee::ShareTaken(const Hero& hero) const {
  // The effects add up within each group, and the two groups are then multiplied. With others at
  // -0.2 and ducked at -0.5, 0.8 * 0.5 = 0.4 of the blow is left.
  float ducked = 0, others = 0;
  for (const State& state : hero.states)
    for (const Rules::StateKind::Effect& effect : rules_.state(state).effects)
      if (effect.key == Key::DamageTaken)
        (rules_.IsLow(state) ? ducked : others) += effect.value * state.stacks;
  if (by_ == By::SuperSkill) ducked = 0;
  // Neither factor goes below 0, or two negative ones would multiply into damage again.
  return std::max(0.0f, 1 + others) * std::max(0.0f, 1 + ducked);
}

void Referee::Blow(int cell, int amount, int from) {
  Hero& hero = At(cell);
  // This talent takes a fixed amount off before the share is applied, so states scale only what
  // remains.
  if (hero.talent == kOldBones) amount = std::max(0, amount - TalentAmount(hero));
  amount = Round(amount * ShareTaken(hero), true);
  // The state is looked for only with this talent, and being hit uses it up. It is found by its
  // id, which is the talent's number.
  const bool is_harmless = hero.talent == kSoftSteps && TakeOffKind(cell, kSoftSteps);
  if (is_harmless)
    amount = 0;  // however damp she is
  else if (Carries(cell, rules_.flat()) && by_ != By::SuperSkill)
    amount = 1;
  // A blow that comes to nothing is told as a touch; it gives no anger and does not mark the hero
  // as struck.
  if (amount == 0) {
    TellNumber(What::Touched, cell, 0, 0);
    return;
  }
  Lose(cell, amount, true);
  if (!hero.Stands()) {
    // Counts only heroes of the side opposite the striker's. Without a striker the side is
    // compared with itself, which adds 0.
    felled_ += SideOf(cell) != (from == kNobody ? SideOf(cell) : SideOf(from));
    return;
  }
  Charge(cell, kAngerPerBlow +
                   (hero.talent == kRamsTemper ? static_cast<int>(rules_.TalentNumber(kRamsTemper)) : 0));
  // Reached only by those who still stand: the fallen gain no anger and are not marked as struck.
  // Cell 4 sets the bit 16.
  struck_ |= 1 << cell;
}

void Referee::Lose(int cell, int amount, bool shield_helps) {
  Hero& hero = At(cell);
  if (shield_helps) {
    for (State& state : hero.states) {
      if (!rules_.state(state).Has(Key::Shield)) continue;
      // With 50 to lose and a shield of 30, the shield takes 30 and goes, and 20 reach the health.
      const int held = std::min<int>(amount, state.amount);
      amount -= held;
      state.amount -= held;
      TellNumber(What::Shield, cell, state.amount, -held);
      // The amount is already 0 here, so TakeOff does not tell of the shield's loss a second time.
      if (state.amount == 0)
        TakeOff(cell, &state);
      else
        TellState(What::StateChanged, cell, state);
      // One shield is all there is to look for, as AddShield enlarges the one he has. The loop
      // could not go on anyway once TakeOff has erased from the list.
      break;
    }
  }
  if (amount <= 0) return;
  hero.health = std::max(0, hero.health - amount);
  // The whole amount is told, even beyond what he had: 30 against 10 health gives 0 and -30. It
  // counts as heavy from a quarter of his full health, such as 25 of 100.
  TellNumber(What::Health, cell, hero.health, -amount, amount * 4 >= FullHealth(rules_, hero));
  if (hero.Stands()) return;
  fallen_ |= 1 << cell;
  // Backwards, because TakeOff erases and moves the later states down.
  for (int i = hero.states.size() - 1; i >= 0; --i)
    if (rules_.state(hero.states[i]).ends_in_fall) TakeOff(cell, &hero.states[i]);
}

void Referee::Heal(int cell, int amount) {
  Hero& hero = At(cell);
  // Only what is missing can be healed: 30 for a hero at 90 of 100 gives 10. At full health it is
  // told as a touch.
  const int healed = std::min(amount, FullHealth(rules_, hero) - hero.health);
  if (healed <= 0) {
    TellNumber(What::Touched, cell, 0, 0);
    return;
  }
  hero.health += healed;
  TellNumber(What::Health, cell, hero.health, healed);
}

void Referee::AddShield(int cell, int amount, int from) {
  for (State& state : At(cell).states) {
    if (!rules_.state(state).Has(Key::Shield)) continue;
    // An existing shield grows here and not through PutOn, which would renew its turns and leave
    // its amount as it was.
    state.amount += amount;
    TellNumber(What::Shield, cell, state.amount, amount);
    TellState(What::StateChanged, cell, state);
    return;
  }
  TellNumber(What::Shield, cell, amount, amount);
  PutOn(cell, rules_.shield(), from, amount);
}

void Referee::Charge(int cell, int change) {
  Hero& hero = At(cell);
  const int before = hero.anger;
  // The event carries the change that really happened: with 5 short of full anger, a gain of 8 is
  // told as 5, and at full anger nothing is told.
  hero.anger = std::clamp(before + change, 0, kFullAnger);
  if (hero.anger != before) TellNumber(What::Anger, cell, hero.anger, hero.anger - before);
}

void Referee::PutOn(int cell, uint8_t kind, int from, int amount) {
  Hero& hero = At(cell);
  if (!hero.Stands()) return;
  const State fresh{.kind = kind, .from = static_cast<int8_t>(from), .amount = static_cast<int16_t>(amount)};
  const Rules::StateKind& row = rules_.state(fresh);
  const bool bleeds = user_ != kNobody && At(user_).talent == kBleedingInk;  // nobody uses items
  // The talent of whoever uses the card adds one turn to states that are not good: 2 become 3.
  // States that last for good keep their mark, which must not be counted up.
  const int turns = row.turns + (bleeds && !row.good && row.turns != kForGood);
  for (State& state : hero.states) {
    if (state.kind != kind) continue;
    // A kind that he already carries gains a stack up to its limit and starts its turns anew, now
    // in the name of the latest giver.
    state.stacks = std::min(state.stacks + 1, row.most_stacks);
    state.turns = turns;
    state.from = fresh.from;
    TellState(What::StateChanged, cell, state);
    return;
  }
  // With no room left the new state is dropped, and neither a uid nor an event is spent on it.
  if (hero.states.IsFull()) return;
  hero.states.push_back(fresh);
  State& state = hero.states[hero.states.size() - 1];
  state.uid = ++b_.last_uid;
  state.turns = turns;
  TellState(What::StateOn, cell, state);
}

void Referee::TakeOff(int cell, const State* state) {
  Hero& hero = At(cell);
  if (state->amount > 0) TellNumber(What::Shield, cell, 0, -state->amount);
  // Told before erasing, since afterwards the pointer no longer leads to this state.
  TellState(What::StateOff, cell, *state);
  hero.states.erase(state);
  // Full health is worked out again without the state. A hero at 120 whose limit is now 100 loses
  // 20, and that is told as well.
  if (const int full = FullHealth(rules_, hero); hero.health > full) {
    TellNumber(What::Health, cell, full, full - hero.health);
    hero.health = full;
  }
}
/// False when he has none.
bool Referee::TakeOffKind(int cell, int id) {
  for (const State& state : At(cell).states) {
    if (rules_.state(state).id != id) continue;
    TakeOff(cell, &state);
    // Leaves at once, because the erase has spoilt the loop; only the first match goes.
    return true;
  }
  return false;
}
bool Referee::Carries(int cell, uint8_t kind) {
  return std::ranges::any_of(At(cell).states, [&](const State& state) { return state.kind == kind; });
}

// ---- Cards ----

/// Items wait at the bottom of the library until the first turn, and come then.
void Referee::LayItems(Side& side, bool on_top) {
  // Cards for which the test holds go to the front, which is the bottom. With `on_top` false those
  // are the items, with true all others. Within both groups the order stays.
  std::stable_partition(side.library.begin(), side.library.end(),
                        [&](const Card& card) { return (card.owner == kNobody) != on_top; });
}

void Referee::Draw(int side, int count) {
  Side& own = SideAt(side);
  std::vector<Card> drawn;
  std::vector<Fate> fates;
  // Tells of the cards drawn so far. It also runs before a refill, so that those cards are heard
  // of before the library changes. The fates go into the event just added, hence before
  // TellLibrary adds another.
  const auto tell = [&] {
    if (!drawn.empty()) {
      TellCards(What::Cards, side, drawn);
      told_->back().fates = fates;
      TellLibrary(side);
    }
    drawn.clear();
    fates.clear();
  };
  for (; count > 0; --count) {
    if (own.library.empty()) {
      tell();
      if (!Refill(side)) break;
    }
    const Card card = own.library[own.library.size() - 1];
    own.library.erase(own.library.end() - 1);
    // A card that finds the hand full goes to the used ones and still counts as drawn.
    const bool fits = own.hand.size() < HandLimit(rules_, b_, side);
    if (fits)
      own.hand.push_back(card);
    else
      own.used.push_back(card);
    if (!told_) continue;
    drawn.push_back(card);
    fates.push_back(fits ? Fate::Drawn : Fate::TooMany);
  }
  tell();
}

/// Shuffles the used cards of those who stand into the library. False when it stays empty.
bool Referee::Refill(int side) {
  Side& own = SideAt(side);
  Few<Card, 32> rest;
  const int before = own.library.size();
  for (Card card : own.used) {
    // Cards of the fallen stay among the used ones and may return once their hero stands again.
    // Items have no owner and always come back.
    if (card.owner != kNobody && !At(card.owner).Stands()) {
      rest.push_back(card);
      continue;
    }
    // A card that returns gets a new uid, so it is not taken for the one that was played.
    card.uid = ++b_.last_uid;
    own.library.push_back(card);
  }
  own.used = rest;
  // Nothing came back, so the order is left as it is. Offer may call this with one or two cards
  // still there, and then the answer is true.
  if (own.library.size() == before) return !own.library.empty();
  Shuffle(own.library);
  Tell(What::LibraryEmpty, side);
  TellLibrary(side);
  return true;
}

void Referee::DropCards(int cell) {
  Side& own = SideAt(SideOf(cell));
  Few<Card, 32> lost;
  const auto drop = [&](auto& pile) {
    for (int i = pile.size() - 1; i >= 0; --i)
      if (pile[i].owner == cell) {
        // Cards go to the used pile with their owner unchanged, which lets Refill hold them back
        // while he is down.
        lost.push_back(pile[i]);
        own.used.push_back(pile[i]);
        pile.erase(&pile[i]);
      }
  };
  drop(own.hand);
  // Told before the library is searched, so only cards from the hand are shown as lost; the others
  // just vanish from the library's list.
  if (!lost.empty()) TellCards(What::Cards, SideOf(cell), lost, Fate::Lost);
  drop(own.library);
  TellLibrary(SideOf(cell));
}

void Referee::Offer(int side) {
  const Few<Card, 32>& library = SideAt(side).library;
  if (library.size() < 3) Refill(side);
  // Copies up to three cards from the top. They stay in the library until Choose takes one out.
  // With nothing to offer, the phase does not change.
  for (int i = library.size() - 1; i >= 0 && b_.offered.size() < 3; --i) b_.offered.push_back(library[i]);
  if (b_.offered.empty()) return;
  b_.phase = Phase::Choice;
  TellCards(What::Offer, side, b_.offered);
}

void Referee::Choose(uint16_t uid) {
  const int side = b_.turn;
  Side& own = SideAt(side);
  for (const Card& card : own.library) {
    if (card.uid != uid) continue;
    // A copy, since `card` refers into the library and the erase would leave something else in its
    // place.
    const std::array<Card, 1> taken{card};
    own.library.erase(&card);
    own.hand.push_back(taken[0]);
    TellCards(What::Chosen, side, taken);
    TellCards(What::Cards, side, taken);
    TellLibrary(side);
    break;
  }
  // The choice closes even when no card has this uid.
  b_.offered.clear();
  b_.phase = Phase::Turn;
}

}  // namespace sandbox::battle
