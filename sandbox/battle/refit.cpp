/*
 * Alters a running battle directly, without events, so whoever calls must tell the clients.
 * Equipment and talents both go through Lend, which swaps the state that the old thing gave for
 * that of the new one and then caps health. Cards and states name heroes by their cell, so
 * Rearrange has to correct every such reference as well.
 */
#include "sandbox/battle/refit.h"

#include <utility>

#include "sandbox/battle/referee.h"

namespace sandbox::battle {

namespace {

/// What his things lend a hero from the start, for the whole battle.
void Lend(const Rules& rules, Battle& battle, int cell, int before, int now) {
  Hero& hero = battle.heroes[cell];
  // Not everything lends a state; a null here means that there is nothing to remove. Backwards,
  // because of the erase.
  if (const uint8_t* kind = rules.StateOf(before))
    for (int i = hero.states.size() - 1; i >= 0; --i)
      if (hero.states[i].kind == *kind) hero.states.erase(&hero.states[i]);
  if (const uint8_t* kind = rules.StateOf(now))
    hero.states.push_back(
        {.uid = ++battle.last_uid, .kind = *kind, .from = static_cast<int8_t>(cell), .turns = kForGood});
  // Comes last, when the states are final. Health is only ever lowered here, never filled up.
  hero.health = std::min<int>(hero.health, FullHealth(rules, hero));
}

template <class Act>
void ForPiles(Side& side, Act act) {
  act(side.hand);
  act(side.library);
  act(side.used);
  act(side.played);
}

}  // namespace

void Equip(const Rules& rules, Battle& battle, int cell, int equipment, int level) {
  const Rules::Strength* strength = rules.EquipmentAt(equipment, level);
  // An unknown piece or level leaves the battle as it was.
  if (!strength) return;
  Hero& hero = battle.heroes[cell];
  const int before = hero.equipment;
  hero.equipment = equipment;
  hero.equipment_level = level;
  hero.added_health = strength->health;
  hero.added_attack = strength->attack;
  Lend(rules, battle, cell, before, equipment);
}

void Teach(const Rules& rules, Battle& battle, int cell, int talent) {
  Hero& hero = battle.heroes[cell];
  // 10071 / 10 = 1007 must be the hero's id; 0 passes and takes the talent away.
  if (talent && talent / 10 != hero.id) return;
  const int before = hero.talent;
  hero.talent = talent;
  const int first = SideOf(cell) * kPlaces;
  // This one talent lends its state to the whole side, any other only to the hero himself. Old and
  // new are asked separately, so changing from one sort to the other clears the neighbours too.
  const auto reaches = [&](int each, int what) { return each == cell || what == kRoyalStock ? what : 0; };
  for (int each = first; each < first + kPlaces; ++each)
    Lend(rules, battle, each, reaches(each, before), reaches(each, talent));
  Side& side = battle.sides[SideOf(cell)];
  if (const uint8_t* kind = rules.CardOf(rules.TalentCard(before)))
    ForPiles(side, [&](auto& pile) {
      // Removes only his own cards of this kind, from all four piles.
      for (int i = pile.size() - 1; i >= 0; --i)
        if (pile[i].kind == *kind && pile[i].owner == cell) pile.erase(&pile[i]);
    });
  if (const uint8_t* kind = rules.CardOf(rules.TalentCard(talent)); kind && hero.Stands()) {
    const Card card{.uid = ++battle.last_uid, .kind = *kind, .owner = static_cast<int8_t>(cell)};
    // With a full hand the card goes on top of the library, where the next draw finds it.
    if (side.hand.size() < HandLimit(rules, battle, SideOf(cell)))
      side.hand.push_back(card);
    else
      side.library.push_back(card);
  }
}

bool Hand(const Rules& rules, Battle& battle, int side, int item) {
  const uint8_t* kind = rules.CardOf(item);
  Few<Card, 16>& hand = battle.sides[side].hand;
  if (!kind || rules.card({.kind = *kind}).type != Rules::kItem) return false;
  if (hand.size() >= HandLimit(rules, battle, side)) return false;
  hand.push_back({.uid = ++battle.last_uid, .kind = *kind});
  return true;
}

void Rearrange(Battle& battle, int side, const std::array<int, kPlaces>& order) {
  // The heroes are read from a copy, as places already written would otherwise be read again.
  // `order` must name each place once, or a hero would be doubled and another lost.
  const std::array<Hero, kCells> before = battle.heroes;
  std::array<int8_t, kCells> moved;
  // Starts with each cell staying where it is, which leaves the other side untouched. On side 0,
  // order[0] = 2 sets moved[2] to 0.
  for (int cell = 0; cell < kCells; ++cell) moved[cell] = cell;
  for (int place = 0; place < kPlaces; ++place) {
    const int from = side * kPlaces + order[place], to = side * kPlaces + place;
    battle.heroes[to] = before[from];
    moved[from] = to;
  }
  const auto move = [&](int8_t& cell) {
    if (cell != kNobody) cell = moved[cell];
  };
  // Both sides are searched, because a state may come from a hero of the other side.
  for (Hero& hero : battle.heroes)
    for (State& state : hero.states) move(state.from);
  for (Side& each : battle.sides)
    ForPiles(each, [&](auto& pile) {
      for (Card& card : pile) move(card.owner);
    });
  for (Card& card : battle.offered) move(card.owner);
}

}  // namespace sandbox::battle
