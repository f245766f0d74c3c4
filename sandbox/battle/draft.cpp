/*
 * Deals a pool of cards from the number of a day and lets two sides take 20 of them in turns. The
 * pool is a flat list whose order matters: heroes, equipment, then items, and KindOf tells the
 * last two apart by their position. A caller asks Turn, checks a card with MayTake or gets one
 * from Any, then calls Take, whose count decides the next Turn.
 */
#include "sandbox/battle/draft.h"

#include <algorithm>
#include <utility>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "sandbox/items.h"
#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

constexpr size_t kClasses = 4, kOfAClass = 3, kEquipment = 8, kItems = 4;
constexpr size_t kHeroesOfASide = 4, kEquipmentOfASide = 4, kItemsOfASide = 2;
// Both sides together: 2 * (4 + 4 + 2). It has to change with the limits above, or Turn ends the
// draft too early or too late.
constexpr int kPicks = 20;

bool Holds(const std::vector<int>& cards, int card) {
  return std::ranges::find(cards, card) != cards.end();
}
void AddSome(std::vector<int>& pool, std::vector<int> cards, size_t count, std::mt19937& random) {
  // Works on a copy, so the caller's list keeps its order. If there are fewer cards than `count`,
  // all of them go in.
  std::ranges::shuffle(cards, random);
  cards.resize(std::min(count, cards.size()));
  std::ranges::sort(cards);
  pool.insert(pool.end(), cards.begin(), cards.end());
}

}  // namespace

std::vector<int> Draft::PoolOf(const Tables& tables, int day) {
  // One generator serves all draws below, so moving or adding a draw changes the pools of all
  // days.
  std::mt19937 random(day);
  std::map<int, std::vector<int>> heroes;  // by class
  for (const auto& row : tables.Rows<Game::Cfg_Hero_JsonReader>())
    if (row.selectable) heroes[row.heroType].push_back(row.hero_id);
  while (heroes.size() > kClasses)
    heroes.erase(std::next(heroes.begin(), static_cast<int>(random() % heroes.size())));
  std::vector<int> pool, equipment, items;
  for (const auto& [type, ids] : heroes) AddSome(pool, ids, kOfAClass, random);
  for (const auto& row : tables.Rows<Game::Cfg_Equip_JsonReader>()) equipment.push_back(row.id);
  for (const auto& row : tables.Rows<Game::Cfg_Item_JsonReader>())
    if (row.itemType == kItemCard) items.push_back(row.itemId);
  AddSome(pool, equipment, kEquipment, random);
  AddSome(pool, items, kItems, random);
  return pool;
}

std::map<int, int> Draft::TalentsOf(const Tables& tables, const std::vector<int>& pool, int day) {
  std::map<int, int> talents;
  std::mt19937 random(day);
  for (const auto& row : tables.Rows<Game::Cfg_HeroTalent_JsonReader>()) {
    int& talent = talents[row.heroId];
    // The first talent of a hero is set without a draw, and each later one replaces it half the
    // time: of three, the chances are 1/4, 1/4 and 1/2.
    if (!talent || random() % 2) talent = row.id;
  }
  // Removed only after drawing, so a hero's talent on a day doesn't depend on who else is in the
  // pool.
  std::erase_if(talents, [&](const auto& each) { return !Holds(pool, each.first); });
  return talents;
}
bool Draft::IsDayOfTalents(const Tables& tables, int day) {
  const int weekday = (day + 4) % 7 + 1;  // days count from a Thursday, the setting's from Sunday, 1
  return Holds(Numbers(tables.Setting("duelModeDailyPlay")), weekday);
}

Draft::Draft(const Tables& tables, std::vector<int> pool, int first) : pool_(std::move(pool)), first_(first) {
  // Reads `pool_`, as `pool` has been moved from.
  for (const auto& row : tables.Rows<Game::Cfg_Hero_JsonReader>())
    if (Holds(pool_, row.hero_id)) classes_[row.hero_id] = row.heroType;
}

bool Draft::Side::Has(int hero) const {
  return Holds(heroes, hero);
}

Draft::Kind Draft::KindOf(int card) const {
  if (classes_.contains(card)) return Kind::Hero;
  // Counts on the items being the last four cards, as PoolOf puts them.
  return Holds({pool_.end() - kItems, pool_.end()}, card) ? Kind::Item : Kind::Equipment;
}

int Draft::Turn() const {
  if (taken_ >= kPicks) return kNobody;
  // One, then two each: nobody gains much by being the first.
  return (taken_ + 1) / 2 % 2 ? 1 - first_ : first_;
}

bool Draft::MayTake(int side, int card) const {
  if (side != Turn() || !Holds(pool_, card)) return false;
  for (const Side& each : sides)
    if (Holds(each.heroes, card) || Holds(each.equipment, card) || Holds(each.items, card)) return false;
  const Side& own = sides[side];
  switch (KindOf(card)) {
    case Kind::Hero:
      return own.heroes.size() < kHeroesOfASide &&
             std::ranges::none_of(
                 own.heroes, [&](int hero) { return classes_.at(hero) == classes_.at(card); });
    case Kind::Equipment:
      return own.equipment.size() < kEquipmentOfASide;
    case Kind::Item:
      return own.items.size() < kItemsOfASide;
  }
  return false;
}

// Checks nothing itself: MayTake must have allowed the card.
void Draft::Take(int side, int card) {
  Side& own = sides[side];
  const Kind kind = KindOf(card);
  (kind == Kind::Hero ? own.heroes : kind == Kind::Equipment ? own.equipment : own.items).push_back(card);
  ++taken_;
}

int Draft::Any(int side, std::mt19937& random) const {
  std::vector<int> cards;
  for (const int card : pool_)
    if (MayTake(side, card)) cards.push_back(card);
  // 0 means that nothing may be taken, as when it isn't this side's turn.
  return cards.empty() ? 0 : cards[random() % cards.size()];
}

}  // namespace sandbox::battle
