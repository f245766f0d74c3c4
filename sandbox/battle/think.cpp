/*
 * Picks moves for a side by applying them to copies of the battle and scoring what comes out.
 * Weigh rates each choice by how much it improves the side's lead, and Think takes the best, or
 * sometimes a lesser one that still helps. ThinkAhead goes further: it takes the most promising
 * plays and has Chance play each battle to its end, with Think moving for both sides. When nothing
 * improves the lead, the turn is ended.
 */
#include "sandbox/battle/think.h"

#include <algorithm>
#include <functional>

namespace sandbox::battle {

namespace {

// Worth counts it for each card held, and Weigh gives it back for a card played, so that playing
// costs nothing by itself.
constexpr double kCard = 2.2;  // worth of one more in the hand

/// What a hero's states are worth to him: good ones count up, bad ones down.
double WorthOfStates(const Rules& rules, const Hero& hero, int attack) {
  double worth = 0;
  for (const State& state : hero.states) {
    const Rules::StateKind& kind = rules.state(state);
    if (!kind.removable || kind.turns == kForGood) continue;  // already in health and attack
    if (kind.Has(Key::Spotlight)) {
      worth += 2;
    } else if (kind.Has(Key::NoAttacks) || kind.Has(Key::NoSkills)) {
      worth -= 0.8 * attack;
    } else {
      // Turns beyond the third add nothing: two stacks for five turns count 1.2 * 2 * 3 = 7.2.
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
    const double fury = 1 + Sum(rules, hero, Key::Damage, Rules::kSkill);
    // Health 30, a shield of 40, attack 10 without fury, anger 50 short of full and no states give
    // 5 + 30 + 25 + 10 + 4 = 74.
    worth += 5 + hero.health + std::min(25, ShieldOf(rules, hero)) + attack * fury +
             (hero.anger == kFullAnger ? 6 : 0.08 * hero.anger) + WorthOfStates(rules, hero, attack);
  }
  const Side& own = battle.sides[side];
  return worth + kCard * own.hand.size() + 0.15 * own.mana;
}

/// How much better the side stands than the other one.
double Lead(const Rules& rules, const Battle& battle, int side) {
  // Far beyond what a standing battle scores, so a winning move comes before all others.
  if (battle.phase == Phase::Over) return battle.winner == side ? 1e6 : -1e6;
  double lead = Worth(rules, battle, side) - Worth(rules, battle, 1 - side);
  if (battle.phase == Phase::Choice) lead += 3;  // one card of three is better than any
  return lead;
}

// Folds the high half into the low one before and after multiplying, since Think uses the low
// bits. The same seed gives the same result.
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
  std::ranges::sort(thoughts, std::greater(), &Thought::gain);
  const auto harmful =
      std::ranges::find_if(thoughts, [](const Thought& thought) { return thought.gain <= 0; });
  // After sorting, the first gain not above zero marks the count of helpful ones: 5, 2, -1 gives
  // 2.
  const auto helpful = static_cast<uint64_t>(harmful - thoughts.begin());
  if (!helpful) return {.side = static_cast<int8_t>(side)};
  const uint64_t chance = Mix(battle.random + battle.last_uid);
  // `mistakes` is a percentage; 0 rules errors out. An error may still land on the best choice.
  const bool errs = chance % 100 < static_cast<uint64_t>(mistakes);
  return thoughts[errs ? (chance >> 8) % helpful : 0].choice;
}

namespace {

/// What somebody of this side cannot know is dealt anew.
Battle Imagine(Battle battle, int side, std::mt19937& random) {
  battle.random = random();
  Side& other = battle.sides[1 - side];
  const int held = other.hand.size();
  // The other hand goes back before the shuffle and as many cards are drawn again, so the library
  // cannot run out here. The watcher's own hand stays.
  for (const Card& card : other.hand) other.library.push_back(card);
  other.hand.clear();
  for (Side& each : battle.sides) std::shuffle(each.library.begin(), each.library.end(), random);
  for (int i = 0; i < held; ++i) {
    other.hand.push_back(other.library[other.library.size() - 1]);
    other.library.erase(other.library.end() - 1);
  }
  return battle;
}

}  // namespace

double Chance(const Rules& rules, const Battle& battle, int watcher, int tries, std::mt19937& random) {
  int won = 0;
  for (int i = 0; i < tries; ++i) {
    Battle end = battle;
    if (end.phase == Phase::Turn) end = Imagine(end, watcher, random);
    while (end.phase != Phase::Over) end = Apply(rules, end, Think(rules, end, end.turn, 0));
    // Counts wins of side 0, whoever watches. `tries` must be above zero, as it divides the sum.
    won += end.winner == 0;
  }
  return static_cast<double>(won) / tries;
}

Intention ThinkAhead(const Rules& rules, const Battle& battle, int side, int looks) {
  if (battle.phase != Phase::Turn) return Think(rules, battle, side, 0);
  constexpr size_t kPlays = 5;
  std::vector<Thought> thoughts;
  Weigh(rules, battle, side, thoughts);
  std::erase_if(thoughts, [](const Thought& thought) { return thought.gain <= 0; });
  std::ranges::sort(thoughts, std::greater(), &Thought::gain);
  if (thoughts.size() > kPlays) thoughts.resize(kPlays);
  Intention best{.side = static_cast<int8_t>(side)};
  // Below any chance, so even a play that never wins beats ending the turn.
  double most = -1;
  for (const Thought& thought : thoughts) {
    std::mt19937 random(battle.last_uid);  // the same luck for all
    const double chance = Chance(rules, Apply(rules, battle, thought.choice), side, looks, random);
    // Chance speaks for side 0, so 0.3 means 0.7 for side 1. On a tie the play with the greater
    // gain stays.
    if (const double own = side ? 1 - chance : chance; own > most) {
      most = own;
      best = thought.choice;
    }
  }
  return best;
}

void Weigh(const Rules& rules, const Battle& battle, int side, std::vector<Thought>& thoughts) {
  thread_local std::vector<Intention> choices;
  Choices(rules, battle, choices);
  thoughts.clear();
  // He doesn't know what he will draw, nor whom a stray blow hits.
  Battle imagined = battle;
  imagined.random = Mix(battle.random);
  // A choice has to be made, so this makes every gain positive and Think cannot pass.
  const double now = battle.phase == Phase::Choice ? -1e9 : Lead(rules, battle, side);
  for (const Intention& choice : choices) {
    // Ending is what callers fall back on when nothing gains.
    if (choice.kind == Intention::Kind::End) continue;
    double lead = Lead(rules, Apply(rules, imagined, choice), side);
    if (choice.kind == Intention::Kind::Choose)
      for (const Card& card : battle.offered)
        if (card.uid == choice.card)
          lead += rules.card(card).mana;  // the dearest card that can still be paid
    // Super skills lie in no hand, so they have no card to give back.
    if (choice.kind == Intention::Kind::Play && !IsSuperSkill(choice.card)) lead += kCard;  // for playing
    thoughts.push_back({choice, lead - now});
  }
}

}  // namespace sandbox::battle
