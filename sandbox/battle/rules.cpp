/*
 * Decides what a side may do in a battle, carries it out, and reckons the numbers that states
 * change. Refusal is the gate: Apply asks it first and passes on to Referee only what is allowed,
 * so the branches behind it rely on its checks. Choices lists moves through the same helpers,
 * RefusalOf and MayTarget, so its offers agree with what Refusal lets through. The reckoning
 * functions keep nothing between calls but add up a hero's states anew through Sum.
 */
#include "sandbox/battle/rules.h"

#include <cmath>

#include "sandbox/battle/referee.h"

namespace sandbox::battle {

namespace {

/// Why something is refused: the numbers of the texts "ui_fight_errorcode_N".
enum Reason {
  // Must stay 0, because callers test a refusal as true or false. The others count up to
  // kHasFallen, 8, so one put in between would shift the numbers of the texts after it.
  kAllowed = 0,
  kIsOver,
  kNotYourTurn,
  kNoSuchCard,
  kTooLittleMana,
  kNoTarget,
  kNotNow,
  kTooLittleAnger,
  kHasFallen
};

int Grown(int base, float share, float more) {
  const float scaled = (share + 1) * base;
  return std::max(1, static_cast<int>(std::floor(scaled + more)));
}

bool MayTarget(const Rules& rules, const Battle& battle, const Rules::CardKind& kind, int side, int cell) {
  if (kind.target == Rules::Target::None) return true;
  if (cell < 0 || cell >= kCells) return false;
  const Hero& hero = battle.heroes[cell];
  const bool is_friend = SideOf(cell) == side;
  // Besides empty places this drops a friend when the card wants an enemy, and an enemy when it
  // wants anything else. Fallen therefore means the fallen of one's own side.
  if (hero.id == 0 || is_friend == (kind.target == Rules::Target::Enemy)) return false;
  if (kind.target == Rules::Target::Fallen) return !hero.Stands();
  if (!hero.Stands()) return false;
  // Spotlight only binds those who aim at the other side. With it on cell 5 alone, side 0 may aim
  // at 5 but not at 4, 6 or 7, until that hero falls or loses it.
  if (is_friend || Has(rules, hero, Key::Spotlight)) return true;
  for (int place = 0; place < kPlaces; ++place) {
    const Hero& other = battle.heroes[(1 - side) * kPlaces + place];
    if (other.Stands() && Has(rules, other, Key::Spotlight)) return false;
  }
  return true;
}

/// 0 when the card may be played, apart from its target.
int RefusalOf(const Rules& rules, const Battle& battle, const Card& card) {
  const Rules::CardKind& kind = rules.card(card);
  if (card.owner != kNobody) {
    const Hero& owner = battle.heroes[card.owner];
    if (!owner.Stands()) return kHasFallen;
    const bool is_super = IsSuperSkill(card.uid);
    if (is_super && owner.anger < kFullAnger) return kTooLittleAnger;
    const Key forbidden = is_super                      ? Key::NoSuperSkill
                          : kind.type == Rules::kAttack ? Key::NoAttacks
                                                        : Key::NoSkills;
    if (Has(rules, owner, forbidden)) return kNotNow;
    // Super skills ask for full anger and a hero's attacks for nothing, so neither reaches the
    // mana check. Items come there directly, having no owner to look at.
    if (is_super || kind.type == Rules::kAttack) return kAllowed;
  }
  return battle.sides[battle.turn].mana < Cost(rules, battle, card) ? kTooLittleMana : kAllowed;
}

/// Of the first hand: each card that he gives back must be in it, and only once.
int RefusalOfExchange(const Battle& battle, const Intention& wish) {
  const Side& side = battle.sides[wish.side];
  if (battle.phase != Phase::Opening || side.ready) return kNotNow;
  // Each uid is compared with those before it: of 12, 15, 12 the third is refused. An empty list
  // passes, which is how a side keeps its hand.
  for (int i = 0; i < wish.cards.size(); ++i) {
    const auto* before = wish.cards.begin() + i;
    if (!side.Held(wish.cards[i]) || std::find(wish.cards.begin(), before, wish.cards[i]) != before)
      return kNoSuchCard;
  }
  return kAllowed;
}

}  // namespace

float Sum(const Rules& rules, const Hero& hero, Key key, int type) {
  float sum = 0;
  for (const State& state : hero.states) {
    const Rules::StateKind& kind = rules.state(state);
    if (!kind.Has(key)) continue;
    for (const Rules::StateKind::Effect& effect : kind.effects)
      if (effect.key == key && effect.type == type)
        sum += key == Key::Shield ? state.amount : effect.value * state.stacks;
  }
  return sum;
}
bool Has(const Rules& rules, const Hero& hero, Key key) {
  for (const State& state : hero.states)
    if (rules.state(state).Has(key)) return true;
  return false;
}

int FullHealth(const Rules& rules, const Hero& hero) {
  return Grown(hero.bare_health + hero.added_health, Sum(rules, hero, Key::HealthShare),
               Sum(rules, hero, Key::Health));
}
int Attack(const Rules& rules, const Hero& hero) {
  return Grown(hero.bare_attack + hero.added_attack, Sum(rules, hero, Key::AttackShare),
               Sum(rules, hero, Key::Attack));
}
int ShieldOf(const Rules& rules, const Hero& hero) {
  return Sum(rules, hero, Key::Shield);
}
int Cost(const Rules& rules, const Battle& battle, const Card& card) {
  const Rules::CardKind& kind = rules.card(card);
  if (card.owner == kNobody) return kind.mana;
  const Hero& owner = battle.heroes[card.owner];
  const float change = Sum(rules, owner, Key::Cost, kind.type) + Sum(rules, owner, Key::Cost);
  // Rounds up, so half a point off a card of 2 mana still leaves 2, and never goes below 0.
  return std::max(0, static_cast<int>(std::ceil(kind.mana + change)));
}
int HandLimit(const Rules& rules, const Battle& battle, int side) {
  int limit = rules.hand_limit();
  for (int place = 0; place < kPlaces; ++place)
    limit += Sum(rules, battle.heroes[side * kPlaces + place], Key::HandLimit);
  return limit;
}

// For example, a bad state that an item put on cell 5 counts the turns of side 0, and a good one
// there those of side 1.
int SideBehind(const Rules& rules, int cell, const State& state) {
  if (rules.IsLow(state)) return SideOf(cell);  // he rises for his own turn
  if (state.from != kNobody) return SideOf(state.from);
  // Items name nobody, but help their own side.
  return rules.state(state).good ? SideOf(cell) : 1 - SideOf(cell);
}

int TurnsLeft(const Rules& rules, const Battle& battle, int cell, const State& state) {
  if (state.turns == kForGood || rules.IsLow(state)) return kForGood;
  // Must come before the reckoning below, which would take 1 from 0 and could end up below 0.
  if (state.turns == 0) return 0;
  const int own = SideOf(cell), counting = SideBehind(rules, cell, state);
  const bool has_begun = battle.phase != Phase::Opening;
  const int next = has_begun ? 1 - battle.turn : battle.first;

  // It ends as the counting side begins a turn. Until then `side` begins so many, and plays so many:
  const auto beginnings = [&](int side) { return state.turns - (side != counting && next == counting); };
  // The counting side's last beginning ends the state, so that turn is not played with it, but the
  // running turn is. With 2 turns left, side 0 counting and side 1 playing, side 1 still plays 2
  // turns with it and side 0 plays 1.
  const auto turns = [&](int side) {
    return beginnings(side) - (side == counting) + (has_begun && battle.turn == side);
  };
  const Rules::StateKind& kind = rules.state(state);
  // Counted by beginnings, not by turns played, so the beginning at which the state ends is
  // included.
  if (kind.Has(Key::Wound) || kind.Has(Key::Regrowth)) return beginnings(own);
  if (kind.Has(Key::DamageTaken) || kind.Has(Key::Spotlight)) return turns(1 - own);
  if (!kind.Has(Key::Attack) && !kind.Has(Key::AttackShare)) return turns(own);
  switch (battle.heroes[cell].talent) {  // TalentAmount is asked for at other times, too
    case kSpareWick:
    case kSecondHelping:
      // With 1 turn left, counted by the hero's own side while the other one plays, turns(own) is
      // 0 but beginnings(own) is 1, so the state still shows.
      return std::max(turns(own), beginnings(own));
    case kOldBones:
    case kMirrorFinish:
    case kToBeContinued:
      return std::max(turns(own), turns(1 - own));
    default:
      return turns(own);
  }
}

// Cards and states go in by the ids of their rows, since their kinds are mere positions in the
// tables. Uids, the random number and the used and played piles stay out. Each pile's size goes in
// before its cards, which keeps hand and library apart.
uint64_t Standing(const Rules& rules, const Battle& battle) {
  uint64_t sum = 0xcbf29ce484222325;  // FNV-1a, a number at a time
  const auto add = [&sum](auto... numbers) {
    ((sum = (sum ^ static_cast<uint64_t>(numbers)) * 0x100000001b3), ...);
  };
  const auto add_cards = [&](const auto& cards) {
    add(cards.size());
    for (const Card& card : cards) add(rules.card(card).id, card.owner);
  };
  add(battle.phase, battle.half_rounds, battle.turn, battle.winner);
  for (const Hero& hero : battle.heroes) {
    add(hero.id, hero.health, hero.anger, hero.states.size());
    add(FullHealth(rules, hero), Attack(rules, hero));
    for (const State& state : hero.states)
      add(rules.state(state).id, state.stacks, state.turns, state.amount);
  }
  for (const Side& side : battle.sides) {
    add(side.mana, side.most_mana, side.ready);
    add_cards(side.hand);
    add_cards(side.library);
  }
  add_cards(battle.offered);
  return sum;
}

// The row is the hero's id with a 3 behind it: hero 7 in cell 2 gets card 73, with uid 3.
Card SuperSkillOf(const Rules& rules, const Battle& battle, int cell) {
  const uint8_t* kind = rules.CardOf(battle.heroes[cell].id * 10 + 3);
  return {.uid = SuperSkill(cell), .kind = kind ? *kind : uint8_t{0}, .owner = static_cast<int8_t>(cell)};
}

Battle Begin(const Rules& rules, const std::array<Lineup, 2>& lineups, uint64_t seed, int first) {
  Battle battle;
  battle.random = seed;
  battle.first = battle.turn = first;
  Referee(rules, battle, nullptr).Start(lineups);
  return battle;
}

// The order matters. Giving up is possible even in the other side's turn, and both sides exchange
// during the opening, so these two come before the question whose turn it is. The side is checked
// before it is used as an index.
int Refusal(const Rules& rules, const Battle& battle, const Intention& wish) {
  using Kind = Intention::Kind;
  if (battle.phase == Phase::Over) return kIsOver;
  if (wish.side != 0 && wish.side != 1) return kNotYourTurn;
  if (wish.kind == Kind::GiveUp) return kAllowed;
  if (wish.kind == Kind::Exchange) return RefusalOfExchange(battle, wish);
  if (battle.phase == Phase::Opening || battle.turn != wish.side) return kNotYourTurn;
  // Only Turn and Choice are left here: an open choice must be settled before anything else, and
  // without one there is nothing to choose.
  if ((battle.phase == Phase::Choice) != (wish.kind == Kind::Choose)) return kNotNow;
  if (wish.kind == Kind::End) return kAllowed;
  if (wish.kind == Kind::Choose) {
    for (const Card& card : battle.offered)
      if (card.uid == wish.card) return kAllowed;
    return kNoSuchCard;
  }

  Card card;
  if (IsSuperSkill(wish.card)) {
    const int cell = wish.card - 1;
    // An empty place has no super skill; a fallen hero gets past this and is refused by RefusalOf
    // with its own reason.
    if (SideOf(cell) != wish.side || !battle.heroes[cell].id) return kNoSuchCard;
    card = SuperSkillOf(rules, battle, cell);
  } else {
    const Card* held = battle.sides[wish.side].Held(wish.card);
    if (!held) return kNoSuchCard;
    card = *held;
  }
  if (const int refused = RefusalOf(rules, battle, card)) return refused;
  return MayTarget(rules, battle, rules.card(card), wish.side, wish.target) ? kAllowed : kNoTarget;
}

Battle Apply(const Rules& rules, Battle battle, const Intention& wish, Events* told) {
  if (Refusal(rules, battle, wish)) return battle;
  Referee referee(rules, battle, told);
  switch (wish.kind) {
    case Intention::Kind::Play:
      // Held cannot give null here, since Refusal has found the card in the same hand.
      referee.Play(IsSuperSkill(wish.card) ? SuperSkillOf(rules, battle, wish.card - 1)
                                           : *battle.sides[wish.side].Held(wish.card),
                   wish.target);
      break;
    case Intention::Kind::End:
      referee.StartTurn(1 - wish.side);
      break;
    case Intention::Kind::Choose:
      referee.Choose(wish.card);
      break;
    case Intention::Kind::Exchange:
      referee.Exchange(wish);
      break;
    case Intention::Kind::GiveUp:
      referee.End(1 - wish.side);
      break;
  }
  return battle;
}

// Gives an empty list in the opening, though exchanges are possible then, and once the battle is
// over.
void Choices(const Rules& rules, const Battle& battle, std::vector<Intention>& choices) {
  choices.clear();
  if (battle.phase == Phase::Opening || battle.phase == Phase::Over) return;
  Intention wish{.side = battle.turn};
  if (battle.phase == Phase::Choice) {
    wish.kind = Intention::Kind::Choose;
    for (const Card& card : battle.offered) {
      wish.card = card.uid;
      choices.push_back(wish);
    }
    return;
  }
  // Still has the default kind, End, so ending the turn is the first choice whenever no card is on
  // offer.
  choices.push_back(wish);
  wish.kind = Intention::Kind::Play;
  const auto add = [&](const Card& card) {
    if (RefusalOf(rules, battle, card)) return;
    const Rules::CardKind& kind = rules.card(card);
    wish.card = card.uid;
    wish.target = kNobody;
    if (kind.target == Rules::Target::None) return choices.push_back(wish);
    for (int8_t cell = 0; cell < kCells; ++cell) {
      wish.target = cell;
      if (MayTarget(rules, battle, kind, wish.side, cell)) choices.push_back(wish);
    }
  };
  const Few<Card, 16>& hand = battle.sides[battle.turn].hand;
  for (const Card& card : hand) {
    const auto is_twin = [&](const Card& other) {
      return other.kind == card.kind && other.owner == card.owner;
    };
    // Cards of the same kind and owner would give the same moves, so only the first of them in the
    // hand is tried.
    if (std::find_if(hand.begin(), hand.end(), is_twin) == &card) add(card);
  }
  for (int place = 0; place < kPlaces; ++place) {
    const int cell = battle.turn * kPlaces + place;
    if (battle.heroes[cell].id) add(SuperSkillOf(rules, battle, cell));
  }
}

}  // namespace sandbox::battle
