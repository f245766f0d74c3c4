/*
 * Carries out the rules on the battle state b_ and, while told_ is set, reports what happens as
 * events. Start builds both sides, Exchange settles the opening hands and starts the first turn
 * once both are ready, and from then on StartTurn and Play move the battle on. by_, use_, user_
 * and step_ say what is going on at the moment; Tell copies them into each event, so they must be
 * set before anything is told. Blows leave their marks in struck_, fallen_ and felled_, which
 * AnswerBlows must read before SettleFalls clears the first two.
 */
#include "sandbox/battle/referee.h"

#include <cmath>
#include <utility>

namespace sandbox::battle {

namespace {

using Does = Rules::Step::Does;
using Whom = Rules::Step::Whom;
using Power = Rules::Step::Power;

// Rows of Cfg_SkillEffect_Json that belong to no card.
constexpr int kWindUp = 1, kLowLamps = 2, kTalentBlow = 3, kTalentHealing = 4, kNewTurn = 5, kFury = 6,
              kTear = 5081, kGlue = 5091;

constexpr int kOpeningHand = 3, kDraw = 2, kFirstMana = 2, kMostMana = 6, kFullPurse = 10;
constexpr int kAngerPerTurn = 10, kAngerPerCard = 10;

/// The share by which states change what a card of this type does.
float Share(const Rules& rules, const Hero& hero, Key key, int type) {
  // Each factor stops at 0 by itself, else two negative ones would make a positive share: sums of
  // -1.5 and -1.5 would give 0.25 instead of 0.
  return std::max(0.0f, 1 + Sum(rules, hero, key, type)) * std::max(0.0f, 1 + Sum(rules, hero, key));
}

}  // namespace

int Referee::Roll(int sides) {
  // SplitMix64, with its state in the battle, so that the same state always rolls the same. The
  // upper 32 bits are scaled to 0 up to sides - 1 by multiplying, without a division: half of
  // their range with 3 sides gives 1.
  b_.random += 0x9e3779b97f4a7c15u;
  uint64_t x = b_.random;
  x = (x ^ x >> 30) * 0xbf58476d1ce4e5b9u;
  x = (x ^ x >> 27) * 0x94d049bb133111ebu;
  return static_cast<int>(((x ^ x >> 31) >> 32) * static_cast<uint64_t>(sides) >> 32);
}
// ---- Telling ----

Event* Referee::Tell(What what, int side) {
  // Null while nobody listens, so a caller that fills in more must test the result, or told_
  // beforehand.
  if (!told_) return nullptr;
  Event& event = told_->emplace_back();
  event.what = what;
  event.by = by_;
  event.side = side;
  event.from = user_;
  event.use = use_;
  event.step = step_;
  return &event;
}
void Referee::TellNumber(What what, int cell, int value, int change, bool heavy) {
  if (!told_) return;
  Event& event = *Tell(what, SideOf(cell));
  event.hero = cell;
  event.value = value;
  event.change = change;
  event.heavy = heavy;
}
void Referee::TellState(What what, int cell, const State& state) {
  if (!told_) return;
  Event& event = *Tell(what, SideOf(cell));
  event.hero = cell;
  event.state = state;
}
// ---- The beginning ----

void Referee::Start(const std::array<Lineup, 2>& lineups) {
  // Cards are numbered from kCells + 1 on. Turns and uses without a card take their numbers from
  // the same counter, so none of them shares one with a card.
  b_.last_uid = kCells;
  for (int side = 0; side < 2; ++side) {
    const Lineup& lineup = lineups[side];
    Side& own = SideAt(side);
    own.player_level = lineup.player_level;
    for (int place = 0; place < kPlaces; ++place) PlaceHero(side * kPlaces + place, lineup.members[place]);
    for (size_t i = 0; i < lineup.items.size(); ++i)
      if (const uint8_t* kind = rules_.CardOf(lineup.items[i])) {
        // Stays unset for an item without a card, because StartTurn draws one card more for each
        // entry that is not 0.
        own.items[i] = lineup.items[i];
        own.library.push_back({.uid = ++b_.last_uid, .kind = *kind});
      }
    // Shuffling comes first, as it would undo any place that LayItems gives to the items.
    Shuffle(own.library);
    LayItems(own, /*on_top=*/false);
    own.most_mana = own.mana = kFirstMana;
  }
  // To wait for the first turn is a disadvantage, and annoying.
  for (int place = 0; place < kPlaces; ++place)
    At((1 - b_.first) * kPlaces + place).anger = kAngerPerTurn / 2;
  told_ = nullptr;  // what follows is simply there when the curtain opens
  // Everybody is equipped before any health is set, since a talent such as kRoyalStock puts states
  // on the whole team and FullHealth is to count them.
  for (int cell = 0; cell < kCells; ++cell)
    if (At(cell).id) Equip(cell);
  for (Hero& hero : b_.heroes)
    if (hero.id) hero.health = FullHealth(rules_, hero);
  // Whoever begins draws 3, the other side 4, besides what Equip has already drawn.
  for (int side = 0; side < 2; ++side) Draw(side, kOpeningHand + (side != b_.first));
}

void Referee::PlaceHero(int cell, const Member& member) {
  const Rules::Strength* strength = rules_.HeroAt(member.hero, member.level);
  // An unknown hero or level leaves the place empty and adds no cards to the library.
  if (!strength) return;
  Hero& hero = At(cell);
  hero.id = member.hero;
  hero.level = member.level;
  hero.bare_health = hero.health = strength->health;
  hero.bare_attack = strength->attack;
  if (const Rules::Strength* added = rules_.EquipmentAt(member.equipment, member.equipment_level)) {
    hero.equipment = member.equipment;
    hero.equipment_level = member.equipment_level;
    hero.added_health = added->health;
    hero.added_attack = added->attack;
  }
  // A talent belongs to the hero whose id it begins with: hero 12 can have 120 to 129, and any
  // other is dropped.
  if (member.talent / 10 == member.hero) hero.talent = member.talent;

  // One attack, two of each skill, and the talent's card. With more that cost nothing, hands run empty while
  // mana is left, and there is nothing to choose.
  for (const int id : {hero.id * 10, hero.id * 10 + 1, hero.id * 10 + 1, hero.id * 10 + 2, hero.id * 10 + 2,
                       rules_.TalentCard(hero.talent)})
    if (const uint8_t* kind = rules_.CardOf(id))
      SideAt(SideOf(cell))
          .library.push_back({.uid = ++b_.last_uid, .kind = *kind, .owner = static_cast<int8_t>(cell)});
}

void Referee::Equip(int cell) {
  Hero& hero = At(cell);
  const int side = SideOf(cell);
  if (const uint8_t* state = rules_.StateOf(hero.equipment)) PutOn(cell, *state, cell);
  if (const uint8_t* kind = rules_.CardOf(hero.equipment)) {
    const Rules::CardKind& card = rules_.card({.kind = *kind});
    // The equipment's card is never in a hand; its steps are done here. Mana is put aside in
    // extra_mana until StartTurn adds it in the side's first turn, and damage is left to
    // StrikeWithEquipment.
    for (const Rules::Step& step : card.steps) {
      const int amount = Amount(step, card.type, side, cell);
      if (step.does == Does::Draw)
        Draw(side, amount);
      else if (step.does == Does::Mana)
        SideAt(side).extra_mana = SideAt(side).extra_mana + amount;
      else if (step.does != Does::Damage)  // blows fall in the first turn
        Do(step, side, cell, amount, cell);
    }
  }

  const uint8_t* state = rules_.StateOf(hero.talent);
  // This talent's state goes to the whole team, any other's to its hero alone. A talent without a
  // state can still have an effect in the lines below.
  if (hero.talent == kRoyalStock && state)
    ForTeam(side, [&](int each) { PutOn(each, *state, cell); });
  else if (state)
    PutOn(cell, *state, cell);
  if (hero.talent == kGoodHinges) AddShield(cell, TalentAmount(hero), cell);
  if (hero.talent == kFairWind) ++SideAt(side).extra_mana;
  if (hero.talent == kSeeAppendix) Draw(side, 1);
}

void Referee::Exchange(const Intention& wish) {
  Side& side = SideAt(wish.side);
  Few<Card, 16> returned, taken;
  // Each uid must be in the hand.
  for (const uint16_t uid : wish.cards) {
    const Card* card = side.Held(uid);
    // Copied before the erase, since card points into the hand.
    returned.push_back(*card);
    side.hand.erase(card);
  }
  // The top of the library is its end. New cards are taken before the returned ones go back, so
  // nobody gets the same card again; a library that runs out leaves the hand smaller.
  for (int i = 0; i < returned.size() && !side.library.empty(); ++i) {
    taken.push_back(side.library[side.library.size() - 1]);
    side.library.erase(side.library.end() - 1);
    side.hand.push_back(taken[i]);
  }
  for (const Card& card : returned) side.library.push_back(card);
  if (!returned.empty()) Shuffle(side.library);
  LayItems(side, /*on_top=*/false);
  if (!returned.empty()) {
    TellCards(What::Cards, wish.side, returned, Fate::Lost);
    TellCards(What::Cards, wish.side, taken, Fate::Settled);
  }
  side.ready = true;
  // The first side to settle waits here; the second one's wish opens the first turn for both.
  if (!b_.sides[0].ready || !b_.sides[1].ready) return;
  for (int each = 0; each < 2; ++each) TellCards(What::Ready, each, SideAt(each).hand);
  StartTurn(b_.first);
}

// ---- Turns ----

void Referee::StartTurn(int side) {
  ++b_.half_rounds;
  b_.phase = Phase::Turn;
  b_.turn = side;
  Side& own = SideAt(side);
  // The first two half rounds are the first turn of either side.
  const bool is_first = b_.half_rounds <= 2;
  // Both sides are cleared, so played holds no card from before this turn.
  for (Side& each : b_.sides) {
    for (const Card& card : each.played) each.used.push_back(card);
    each.played.clear();
  }

  // What the turn itself does counts as one use, with a number of its own and no hero behind it.
  by_ = By::Turn;
  use_ = ++b_.last_uid;
  user_ = kNobody;
  Tell(What::TurnBegins, side);
  BeginTurnFor(side);
  // Round 1 gives 2 mana, round 5 and later 6. As this is reckoned anew each turn, the extra mana
  // of the next line, with 1 more for the side that did not begin, lasts for the first turn only.
  own.most_mana = std::min(kFirstMana + b_.Round() - 1, kMostMana);
  if (is_first) own.most_mana = own.most_mana + own.extra_mana + (side != b_.first);
  own.mana = own.most_mana;
  // Told before the draw, so the library's size still includes the cards of this turn.
  if (Event* event = Tell(What::TurnOpen, side)) {
    event->value = own.mana;
    event->change = own.library.size();
  }
  use_ = 0;
  // Tears and low lamps may have felled somebody, even the last of a side, so this is settled
  // before any card is drawn.
  SettleFalls();
  if (b_.phase == Phase::Over) return;

  int draw = kDraw;
  if (is_first) {
    // The items are laid on top and the draw grows by their number, so that they come to hand now:
    // with three items, 2 + 3 cards.
    LayItems(own, /*on_top=*/true);
    draw += static_cast<int>(std::ranges::count_if(own.items, [](int item) { return item != 0; }));
  }
  // One card more in every third round for each hero with this talent.
  ForTeam(side, [&](int cell) { draw += At(cell).talent == kLetterInTheBook && b_.Round() % 3 == 0; });
  Draw(side, draw);

  if (is_first) StrikeWithEquipment(side);
}

void Referee::StrikeWithEquipment(int side) {
  for (int cell = side * kPlaces; cell < (side + 1) * kPlaces; ++cell) {
    const uint8_t* kind = rules_.CardOf(At(cell).equipment);
    if (!kind || !At(cell).Stands()) continue;
    const Rules::CardKind& card = rules_.card({.kind = *kind});
    for (const Rules::Step& step : card.steps) {
      // The other steps were done in Equip.
      if (step.does != Does::Damage) continue;
      const int targets = FindTargets(step, side, cell, kNobody);
      if (!targets) continue;
      Open(By::Equipment, side, cell, card.id);
      Reach(step, targets, side, cell, Amount(step, card.type, side, cell));
      Close();
      // Settled after each blow, so that the next one looks for its targets among those who are
      // left, and none falls after the battle is over.
      SettleFalls();
      if (b_.phase == Phase::Over) return;
    }
  }
}

int Referee::Weakest(int side) {
  // Stays kNobody when the team has nobody left, which AnswerBlows and SettleFalls take as its
  // defeat.
  int weakest = kNobody;
  ForTeam(side, [&](int cell) {
    if (weakest == kNobody || At(cell).health < At(weakest).health) weakest = cell;
  });
  return weakest;
}

/// What a new turn does to the heroes of its side, and to the states that they have put on.
void Referee::BeginTurnFor(int side) {
  // Gathered first, so that the anger of several loud voices adds up for the whole team, and a Hit
  // for growth or tears is made only when somebody needs it.
  int anger = kAngerPerTurn, wounded = 0, growing = 0;
  ForTeam(side, [&](int cell) {
    const Hero& hero = At(cell);
    if (hero.talent == kLoudVoice) anger += rules_.TalentNumber(kLoudVoice);
    if (Has(rules_, hero, Key::Wound)) wounded |= 1 << cell;
    if (Has(rules_, hero, Key::Regrowth) || hero.talent == kSpareWick || hero.talent == kSecondHelping)
      growing |= 1 << cell;
  });
  Hit(kNewTurn, [&] { ForTeam(side, [&](int cell) { Charge(cell, anger); }); });
  // Healing comes before the tears and can save a hero: with 5 health, 10 healed and 12 torn he
  // keeps 3, if his full health has room for it. The other way round he would fall.
  if (growing)
    Hit(kGlue, [&] {
      ForTeam(side, [&](int cell) {
        const Hero& hero = At(cell);
        user_ = cell;
        // With several such states, the last one in the list gets the credit.
        for (const State& state : hero.states)
          if (rules_.state(state).Has(Key::Regrowth)) user_ = state.from;  // so that it counts as his healing
        int healed = Sum(rules_, hero, Key::Regrowth);
        if (hero.talent == kSecondHelping) healed += TalentAmount(hero);
        if (healed) Heal(cell, healed);
        user_ = cell;
        // Looked up anew for each hero, so healing done just before can change who is weakest.
        if (hero.talent == kSpareWick) Heal(Weakest(side), TalentAmount(hero));
        user_ = kNobody;
      });
    });
  std::array<int, kCells> felled{};  // by whose tears
  if (wounded)
    Hit(kTear, [&] {
      ForTeam(side, [&](int cell) {
        if (!(wounded & 1 << cell)) return;
        for (const State& state : At(cell).states)
          if (rules_.state(state).Has(Key::Wound)) user_ = state.from;  // so that it counts as his damage
        Lose(cell, Sum(rules_, At(cell), Key::Wound), false);
        if (user_ != kNobody) felled[user_] += !At(cell).Stands();
        user_ = kNobody;
      });
    });
  // The tears fall in the turn of the wounded, so those who get healing for the fallen are on the
  // other side. It grows with the number that each has felled.
  ForTeam(1 - side, [&](int cell) {
    if (!felled[cell] || At(cell).talent != kNeverTrimmed) return;
    user_ = cell;
    Hit(kTalentHealing, [&] { Heal(cell, felled[cell] * TalentAmount(At(cell))); });
    user_ = kNobody;
  });
  // Starts at 1 in the tired round and grows by 1 each round, and with it the loss by 5 percent of
  // full health. Adding 99 rounds up: of 130 health the first loss is 7, the second 13.
  if (const int tired = b_.Round() - rules_.tired_round() + 1; tired > 0)
    Hit(kLowLamps, [&] {
      ForTeam(side,
              [&](int cell) { Lose(cell, (FullHealth(rules_, At(cell)) * 5 * tired + 99) / 100, true); });
    });

  // Comes last, so that a state in its final turn still works once more above.
  EndOldStates(side);
}

/// Those that the side has put on have one turn less.
void Referee::EndOldStates(int side) {
  // Goes through both teams, as a side's states may lie on its enemies too.
  for (int cell = 0; cell < kCells; ++cell) {
    Few<State, 20>& states = At(cell).states;
    // Backwards, because TakeOff removes from this list and would shift the states still to come.
    for (int i = states.size() - 1; i >= 0; --i)
      if (states[i].turns != kForGood && SideBehind(rules_, cell, states[i]) == side &&
          --states[i].turns == 0)
        TakeOff(cell, &states[i]);
  }
}

// ---- Uses ----

void Referee::Open(By by, int side, int cell, int card, uint16_t use) {
  by_ = by;
  // A card is used under its own uid; without one the use gets a fresh number.
  use_ = use ? use : ++b_.last_uid;
  user_ = cell;
  // Counts anew for each use, which is why AnswerBlows copies it before it opens another.
  felled_ = 0;
  if (Event* event = Tell(What::UseBegins, side)) event->card = card;
}
void Referee::Play(const Card& card, int target) {
  const Rules::CardKind& kind = rules_.card(card);
  const int side = b_.turn;
  Side& own = SideAt(side);
  const bool is_super = IsSuperSkill(card.uid);
  if (kind.target == Rules::Target::None) target = kNobody;  // whatever cell came with it
  // Hands show no price on attacks: whatever ink makes of it, they take no mana.
  const int cost = is_super || kind.type == Rules::kAttack ? 0 : Cost(rules_, b_, card);

  if (!is_super) {
    // Set ahead of Open, so that the card's leaving the hand is already told as part of its use.
    use_ = card.uid;
    TellCards(What::Cards, side, std::array{card}, Fate::Lost);
    own.hand.erase(own.Held(card.uid));
    // Items are not put with the played cards, so they never reach the used ones either.
    if (kind.type != Rules::kItem) own.played.push_back(card);
  }
  Open(is_super ? By::SuperSkill : By::Card, side, card.owner, kind.id, card.uid);
  step_ = kWindUp;
  if (is_super) {
    // A super skill is paid with full anger instead of mana, and brings its hero no anger below.
    Charge(card.owner, -kFullAnger);
  } else {
    Spend(side, cost);
  }
  step_ = 0;

  Run(kind, side, card.owner, target);
  const int16_t talent = card.owner == kNobody ? int16_t{0} : At(card.owner).talent;
  // One time in three an attack runs twice. The roll comes last in the condition, so other cards
  // do not use up a random number.
  if (talent == kDoubleRow && kind.type == Rules::kAttack && Roll(3) == 0)
    Run(kind, side, card.owner, target);
  // Only after Run, so that the state is still on while the amounts are reckoned.
  if (talent == kEarlyRiser && kind.type == Rules::kSkill) TakeOffKind(card.owner, kEarlyRiser);
  if (!is_super && card.owner != kNobody) Charge(card.owner, kAngerPerCard);
  // Waits until all steps are done, so the card that makes them duck is not itself weakened by it.
  Duck(struck_);
  Close();

  // Answers need struck_, which SettleFalls clears. An offer comes after both, since either may
  // end the battle.
  AnswerBlows();
  SettleFalls();
  if (offers_ && b_.phase == Phase::Turn) Offer(side);
}

void Referee::Spend(int side, int mana) {
  Side& own = SideAt(side);
  // A negative amount adds mana, which is how Run gives it.
  own.mana -= mana;
  if (Event* event = Tell(What::Mana, side)) {
    event->value = own.mana;
    event->change = -mana;
  }
}

void Referee::Run(const Rules::CardKind& kind, int side, int owner, int target) {
  for (const Rules::Step& step : kind.steps) {
    // Reckoned step by step, so a state from an earlier step already changes the later ones.
    const int amount = Amount(step, kind.type, side, owner);
    if (step.does == Does::Draw) {
      Show(step.id, side, owner);
      Draw(side, amount);
    } else if (step.does == Does::Mana) {
      // Gains stop at a purse of 10: with 8 mana, a step that gives 4 adds only 2.
      Spend(side, -std::min(amount, kFullPurse - SideAt(side).mana));
      Show(step.id, side, owner);
    } else if (step.does == Does::Choose) {
      // Only noted here; Play makes the offer when everything else is settled.
      offers_ = true;
    } else if (const int targets = FindTargets(step, side, owner, target)) {
      Reach(step, targets, side, owner, amount);
    }
  }
}

/// What comes to the whole side is seen at whose card brings it. Items are everybody's.
void Referee::Show(int step, int side, int owner) {
  Hit(step, [&] {
    ForTeam(side, [&](int cell) {
      if (owner == kNobody || owner == cell) TellNumber(What::Touched, cell, 0, 0);
    });
  });
}

void Referee::Reach(const Rules::Step& step, int targets, int side, int owner, int amount) {
  // The targets are fixed before the first blow, and all of them belong to one Hit.
  Hit(step.id, [&] {
    for (int cell = 0; cell < kCells; ++cell)
      if (targets & 1 << cell) Do(step, side, owner, amount, cell);
  });
  // Only after the Hit, so those struck together with the fallen take this step in full. The mask
  // covers four places and must change with kPlaces.
  if (const int struck = 1 - b_.turn; fallen_ & 0xf << struck * kPlaces) LieFlat(struck);
}

/// Whom a step reaches now, as bits.
int Referee::FindTargets(const Rules::Step& step, int side, int owner, int target) {
  // Looked up anew for each step: if the target has fallen to an earlier one, the result is 0 and
  // the step is left out.
  int friends = 0, enemies = 0;
  ForTeam(side, [&](int cell) { friends |= 1 << cell; });
  ForTeam(1 - side, [&](int cell) { enemies |= 1 << cell; });
  const int aimed = target == kNobody ? 0 : 1 << target;
  switch (step.whom) {
    case Whom::Target:
      // Raising wants the opposite of the other steps: a friend who still stands is no target.
      return step.does == Does::Raise ? aimed & ~friends : aimed & (friends | enemies);
    case Whom::Self:
      return owner == kNobody ? 0 : friends & 1 << owner;
    case Whom::Team:
      return friends;
    case Whom::Enemies:
      return enemies;
    case Whom::Others:
      // Without an aimed cell these are all enemies.
      return enemies & ~aimed;
    case Whom::Random: {
      // Rolls only if there is somebody to choose from, so an empty side uses up no random number.
      int count = 0, cells[kPlaces];
      ForTeam(1 - side, [&](int cell) { cells[count++] = cell; });
      return count ? 1 << cells[Roll(count)] : 0;
    }
  }
  return 0;
}

/// As on the card: 100 * 1.2 is a little more than 120 in single precision.
int Referee::Round(float value, bool up) {
  // A value within a millionth of a whole number counts as that number. Others go the way asked
  // for: 120.3 becomes 121 up and 120 down.
  const float nearest = std::round(value);
  if (std::abs(value - nearest) <= std::abs(value) * 1e-6f) return static_cast<int>(nearest);
  return static_cast<int>(up ? std::ceil(value) : std::floor(value));
}

int Referee::TalentAmount(const Hero& hero) {
  return Round(rules_.TalentNumber(hero.talent) * Attack(rules_, hero), true);
}

/// The number that the card shows.
int Referee::Amount(const Rules::Step& step, int type, int side, int owner) {
  float power = 1;
  switch (step.power) {
    case Power::One:
      // Plain counts, such as cards to draw, are not changed by states.
      return static_cast<int>(step.factor);
    case Power::Hero:
      power = Attack(rules_, At(owner));
      break;
    case Power::Player:
      power = rules_.PlayerPower(SideAt(side).player_level);
      break;
    case Power::Equipment: {
      const Rules::Strength* strength = rules_.EquipmentAt(At(owner).equipment, At(owner).equipment_level);
      power = strength ? strength->power : 0;
      break;
    }
  }
  // Stays 1 without an owner, so no hero's states change what an item does.
  float share = 1;
  if (owner != kNobody)
    share = Share(rules_, At(owner),
                  step.does == Does::Damage   ? Key::Damage
                  : step.does == Does::Shield ? Key::Shielding
                                              : Key::Healing,
                  type);
  // Rounds up unless states weaken the card: 25 * 1.5 gives 38, but with a share of 0.5 the 18.75
  // becomes 18.
  return Round(power * step.factor * share, share >= 1);
}

void Referee::Do(const Rules::Step& step, int side, int owner, int amount, int cell) {
  Hero& hero = At(cell);
  switch (step.does) {
    case Does::Damage:
      // The talent adds its amount only against a target who is wounded already.
      if (owner != kNobody && At(owner).talent == kKeenEdge && Has(rules_, hero, Key::Wound))
        amount += TalentAmount(At(owner));
      Blow(cell, amount, owner);
      break;
    case Does::Heal:
      Heal(cell, amount);
      break;
    case Does::Shield:
      AddShield(cell, amount, owner == kNobody ? cell : owner);
      break;
    case Does::Anger:
      Charge(cell, amount);
      break;
    case Does::State:
      TellNumber(What::Touched, cell, 0, 0);
      // An item has no owner, so the first cell of its side stands in as the state's origin.
      PutOn(cell, step.state, owner == kNobody ? side * kPlaces : owner);
      break;
    case Does::Cleanse:
    case Does::Strip:
      TellNumber(What::Touched, cell, 0, 0);
      // Backwards, as TakeOff shortens the list. Cleansing removes bad states and stripping good
      // ones, but only those marked as removable.
      for (int i = hero.states.size() - 1; i >= 0; --i) {
        const Rules::StateKind& kind = rules_.state(hero.states[i]);
        if (kind.removable && kind.good == (step.does == Does::Strip)) TakeOff(cell, &hero.states[i]);
      }
      break;
    case Does::Raise:
      // Even an amount of 0 brings him back with 1 health, and none lifts him above his full
      // health.
      hero.health = std::clamp(amount, 1, FullHealth(rules_, hero));
      TellNumber(What::Health, cell, hero.health, hero.health);
      Console(cell);
      break;
    case Does::Draw:
    case Does::Mana:
    case Does::Choose:
      break;  // concern no hero
  }
}

// ---- What follows from a use ----

/// Whoever has been struck takes half the damage of the next cards, until the turn ends.
void Referee::Duck(int cells) {
  if (!b_.ducks) return;
  const int side = b_.turn;
  // Whoever has his head down or lies flat already gets nothing new.
  ForTeam(1 - side, [&](int cell) {
    if (cells & 1 << cell && !Carries(cell, rules_.head_down()) && !Carries(cell, rules_.flat()))
      PutOn(cell, rules_.head_down(), user_ == kNobody ? side * kPlaces : user_);
  });
}

/// When somebody falls his friends lie flat at once, also between the blows of one card: each takes 1. Super
/// skills hit in full.
void Referee::LieFlat(int side) {
  if (!b_.ducks) return;
  ForTeam(side, [&](int cell) {
    if (Carries(cell, rules_.flat())) return;
    // Lying flat replaces the lowered head, so a hero does not carry both.
    TakeOffKind(cell, rules_.state({.kind = rules_.head_down()}).id);
    PutOn(cell, rules_.flat(), user_ == kNobody ? (1 - side) * kPlaces : user_);
  });
}

/// The cards of the fallen's friends hit harder, once more for each.
void Referee::Mourn(int fallen) {
  if (!b_.mourns) return;
  Open(By::Talent, SideOf(fallen), fallen, 0);
  Hit(kFury, [&] {
    ForTeam(SideOf(fallen), [&](int cell) {
      TellNumber(What::Touched, cell, 0, 0);
      PutOn(cell, rules_.fury(), fallen);
    });
  });
  Close();
}

/// Who is back is mourned no longer, and mourns those who still lie there.
void Referee::Console(int raised) {
  if (!b_.mourns) return;
  ForTeam(SideOf(raised), [&](int cell) {
    for (State& state : At(cell).states) {
      if (state.kind != rules_.fury()) continue;
      // Returns at once, because the removal changes the list that this loop walks through.
      if (state.stacks == 1) return TakeOff(cell, &state);
      --state.stacks;
      return TellState(What::StateChanged, cell, state);
    }
  });
  // The raised hero gets one fury for each friend still down. Places without an id were empty from
  // the start and do not count.
  const int first = SideOf(raised) * kPlaces;
  for (int cell = first; cell < first + kPlaces; ++cell)
    if (At(cell).id && !At(cell).Stands()) PutOn(raised, rules_.fury(), cell);
}

void Referee::AnswerBlows() {
  // Copied first, because each Open below sets user_ and felled_ anew.
  const int attacker = user_, felled = felled_, struck = std::exchange(struck_, 0);
  if (attacker == kNobody) return;
  const int side = SideOf(attacker);
  if (Weakest(1 - side) == kNobody) return;  // the battle is decided
  ForTeam(1 - side, [&](int cell) {
    // The attacker is tested each time, since an earlier answer may have felled him.
    if (!(struck & 1 << cell) || At(cell).talent != kMirrorFinish || !At(attacker).Stands()) return;
    Open(By::Talent, 1 - side, cell, kMirrorFinish);
    Hit(kTalentBlow, [&] { Lose(attacker, TalentAmount(At(cell)), true); });
    Close();
  });
  // Heals once, by the talent's amount times the number felled in this use.
  if (felled && At(attacker).Stands() && At(attacker).talent == kNeverTrimmed) {
    Open(By::Talent, side, attacker, kNeverTrimmed);
    Hit(kTalentHealing, [&] { Heal(attacker, felled * TalentAmount(At(attacker))); });
    Close();
  }
}

void Referee::SettleFalls() {
  struck_ = 0;
  // Taken out before anything follows from it, so that no fall is settled twice.
  const int fallen = std::exchange(fallen_, 0);
  use_ = 0;
  // Side 0 is looked at first, so if both have nobody left, side 1 wins. A decided battle skips
  // everything below.
  for (int side = 0; side < 2; ++side)
    if (Weakest(side) == kNobody) return End(1 - side);
  for (int cell = 0; cell < kCells; ++cell) {
    if (!(fallen & 1 << cell)) continue;
    use_ = 0;
    DropCards(cell);
    Mourn(cell);
    const Hero& hero = At(cell);
    if (hero.talent != kToBeContinued) continue;
    Open(By::Talent, SideOf(cell), cell, kToBeContinued);
    // The fallen hero's own numbers decide how much each friend is healed.
    Hit(kTalentHealing, [&] { ForTeam(SideOf(cell), [&](int each) { Heal(each, TalentAmount(hero)); }); });
    Close();
  }
  use_ = 0;
}

void Referee::End(int winner) {
  b_.phase = Phase::Over;
  b_.winner = winner;
  // No choice of cards stays open once the battle is over.
  b_.offered.clear();
  Tell(What::Over, winner);
}

}  // namespace sandbox::battle
