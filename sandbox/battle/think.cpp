#include "sandbox/battle/think.h"

#include <algorithm>

namespace sandbox::battle {

namespace {

/// What a hero's states are worth to him: good ones count up, bad ones down.
double WorthOfStates(const Rules& rules, const Hero& hero, int attack) {
  double worth = 0;
  for (const State& state : hero.states) {
    const Rules::StateKind& kind = rules.state(state);
    if (!kind.removable || kind.turns == 99) continue;  // already in health and attack
    if (kind.Has(Key::Spotlight)) {
      worth += 2;
    } else if (kind.Has(Key::NoAttacks) || kind.Has(Key::NoSkills)) {
      worth -= 0.8 * attack;
    } else {
      const double lasting = 1.2 * state.stacks * std::min<int>(state.turns, 3);
      worth += kind.good ? lasting : -lasting;
    }
  }
  return worth;
}

double Worth(const Rules& rules, const Battle& battle, int side) {
  double worth = 0;
  for (int cell = side * kPlaces; cell < (side + 1) * kPlaces; ++cell) {
    const Hero& hero = battle.heroes[cell];
    if (!hero.Stands()) continue;
    const int attack = Attack(rules, hero);
    // Whoever fells a hero makes his friends dangerous: the time has to be right.
    const double fury = 1 + Sum(rules, hero, Key::Damage);
    worth += 5 + hero.health + std::min(25, ShieldOf(rules, hero)) + attack * fury +
             (hero.anger == kFullAnger ? 6 : 0.08 * hero.anger) + WorthOfStates(rules, hero, attack);
  }
  const Side& own = battle.sides[side];
  return worth + 2.2 * own.hand.size() + 0.15 * own.mana;
}

/// How much better the side stands than the other one.
double Lead(const Rules& rules, const Battle& battle, int side) {
  if (battle.phase == Phase::Over) return battle.winner == side ? 1e6 : -1e6;
  double lead = Worth(rules, battle, side) - Worth(rules, battle, 1 - side);
  if (battle.phase == Phase::Choice) lead += 3;  // one card of three is better than any
  return lead;
}

uint64_t Mix(uint64_t seed) {
  seed = (seed ^ seed >> 32) * 0xd6e8feb86659fd93u;
  return seed ^ seed >> 32;
}

}  // namespace

Intention Think(const Rules& rules, const Battle& battle, int side, int mistakes) {
  if (battle.phase == Phase::Opening) {
    Intention exchange{.kind = Intention::Kind::Exchange, .side = static_cast<int8_t>(side)};
    for (const Card& card : battle.sides[side].hand)
      if (rules.card(card).mana > 3) exchange.cards.push_back(card.uid);
    return exchange;
  }

  thread_local std::vector<Thought> thoughts;
  Weigh(rules, battle, side, thoughts);
  if (thoughts.empty()) return {.side = static_cast<int8_t>(side)};
  const uint64_t chance = Mix(battle.random + battle.last_uid);
  if (chance % 100 < static_cast<uint64_t>(mistakes)) return thoughts[(chance >> 8) % thoughts.size()].choice;
  const Thought& best = *std::ranges::max_element(thoughts, {}, &Thought::gain);
  return best.gain > kWorthwhile ? best.choice : Intention{.side = static_cast<int8_t>(side)};
}

void Weigh(const Rules& rules, const Battle& battle, int side, std::vector<Thought>& thoughts) {
  thread_local std::vector<Intention> choices;
  Choices(rules, battle, choices);
  thoughts.clear();
  // He doesn't know what he will draw, nor whom a stray blow hits.
  Battle imagined = battle;
  imagined.random = Mix(battle.random);
  const double now = battle.phase == Phase::Choice ? -1e9 : Lead(rules, battle, side);
  for (const Intention& choice : choices) {
    if (choice.kind == Intention::Kind::End) continue;
    double lead = Lead(rules, Apply(rules, imagined, choice), side);
    if (choice.kind == Intention::Kind::Choose)
      for (const Card& card : battle.offered)
        if (card.uid == choice.card)
          lead += rules.card(card).mana;  // the dearest card that can still be paid
    thoughts.push_back({choice, lead - now});
  }
}

}  // namespace sandbox::battle
