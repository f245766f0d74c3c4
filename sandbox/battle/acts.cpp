#include "sandbox/battle/acts.h"

#include <algorithm>
#include <random>

#include "config/guide_tables.h"
#include "sandbox/battle/guests.h"
#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

constexpr int kActHand = 3;          // and two are drawn in the first turn
constexpr int kRivalsMistakes = 90;  // of 100 plays: else all strike the same hero

enum SkillRow : int {
  kOdoStrikes = 10010,
  kShutTheDoor = 10011,
  kShieldHello = 10012,
  kRunaStrikes = 10020,
  kRoughEdge = 10021,
  kIlkaStrikes = 10030,
  kFinalComet = 10031,
  kLindeStrikes = 10040,
  kLeafPatch = 10041,
  kBastoStrikes = 10060,
  kSitOnIt = 10061,
  kCorroStrikes = 10070,
  kHeadFirst = 10071,
  kWennaStrikes = 10080,
  kTeardrop = 10082,
  kPipStrikes = 10090,
  kHipHip = 10091,
  kNilsStrikes = 10120,
  kMerritStrikes = 10180,
};

/// Takes the named cards out of library and hand, and lays them where they are drawn in this order. Those
/// that the side doesn't have are passed over. With `only` it plays without the others.
void Deal(const Rules& rules, Side& side, const std::vector<int>& cards, int hand, bool only) {
  for (const Card& card : side.hand) side.library.push_back(card);
  side.hand.clear();
  Few<Card, 32> named;
  for (const int id : cards)
    for (const Card& card : side.library)
      if (rules.card(card).id == id) {
        named.push_back(card);
        side.library.erase(&card);
        break;
      }
  if (only) side.library.clear();
  for (int i = named.size() - 1; i >= 0; --i) side.library.push_back(named[i]);
  for (int i = 0; i < hand && !side.library.empty(); ++i) {
    side.hand.push_back(side.library[side.library.size() - 1]);
    side.library.erase(side.library.end() - 1);
  }
}

}  // namespace

const Act& Act::Of(int level) {
  // The client sorts a hand by places, the last one first, then by card. In act one the comet comes to lie
  // second of five and can be paid, and the ram doesn't outlive it; in act three Odo's first card is the
  // fourth. Their first turns are short: of the cards that cost mana they can pay one.
  static const std::array<Act, kCount> acts{{
      {.health = {15, 17},
       .anger = 70,
       .extra_mana = 1,
       .mine = {kIlkaStrikes, kFinalComet, kOdoStrikes, kShutTheDoor, kShieldHello,  // the first turn
                kIlkaStrikes, kFinalComet, kOdoStrikes},
       .theirs = {kBastoStrikes, kCorroStrikes, kBastoStrikes, kCorroStrikes}},
      {.health = {28, 16},
       .anger = 75,
       .mine = {kOdoStrikes, kIlkaStrikes, kLindeStrikes, kLeafPatch, kShutTheDoor,  //
                kFinalComet, kLindeStrikes, kIlkaStrikes, kLeafPatch, kFinalComet, kOdoStrikes},
       .theirs = {kNilsStrikes, kMerritStrikes, kNilsStrikes}},
      {.health = {19, 16, 15},
       .anger = 70,
       .mine = {kRunaStrikes, kLindeStrikes, kIlkaStrikes, kOdoStrikes, kShutTheDoor,  //
                kFinalComet, kRunaStrikes, kRoughEdge, kIlkaStrikes, kFinalComet, kOdoStrikes},
       .theirs = {kHeadFirst, kTeardrop, kCorroStrikes, kHeadFirst, kTeardrop, kBastoStrikes, kWennaStrikes,
                  kBastoStrikes, kWennaStrikes, kCorroStrikes}},
      {.health = {18, 13, 12, 11},
       .anger = 80,
       .ducks = true,
       .mine = {kRunaStrikes, kIlkaStrikes, kLindeStrikes, kRoughEdge, kOdoStrikes,  //
                kFinalComet, kRunaStrikes, kIlkaStrikes, kShieldHello, kFinalComet, kOdoStrikes},
       .theirs = {kTeardrop, kSitOnIt, kHeadFirst, kHeadFirst, kCorroStrikes, kTeardrop, kWennaStrikes,
                  kBastoStrikes, kPipStrikes, kHipHip, kBastoStrikes, kWennaStrikes, kPipStrikes,
                  kCorroStrikes}},
  }};
  return acts[std::clamp(level, 1, kCount) - 1];
}

Act Act::Again(int times) const {
  constexpr int kMost = 3, kWeaker = 20, kAngrier = 10;  // percent of their health; anger
  times = std::clamp(times, 0, kMost);
  Act act = *this;
  for (int& health : act.health) health -= health * times * kWeaker / 100;
  act.anger = std::min(kFullAnger, act.anger + times * kAngrier);
  return act;
}

bool CastOf(const Tables& tables, int level, std::array<Room::Guest, 2>& guests) {
  const auto* row =
      level >= 1 && level <= Act::kCount ? tables.Row<Game::Cfg_NewerLevel_JsonReader>(level) : nullptr;
  if (!row) return false;
  Lineup lineup;
  for (size_t i = 0; i < lineup.members.size(); ++i) {
    if (i < row->lineUpHeroes.size()) lineup.members[i].hero = row->lineUpHeroes[i];
    if (i < row->lineUpEquips.size()) lineup.members[i].equipment = row->lineUpEquips[i];
  }
  const std::vector<int>& items = row->lineUpItems;
  std::copy_n(items.begin(), std::min(items.size(), lineup.items.size()), lineup.items.begin());
  guests[0].lineup = lineup;
  std::mt19937 nobody_else;
  guests[1] = RivalFor(guests[0], tables, nobody_else, 0, row->npcId);
  guests[1].mistakes = kRivalsMistakes;
  return true;
}

Battle BeginAct(const Rules& rules, const Act& act, const std::array<Lineup, 2>& lineups, uint64_t seed) {
  Battle battle = Begin(rules, lineups, seed, 0);
  for (size_t place = 0; place < act.health.size() && place < kPlaces; ++place) {
    Hero& hero = battle.heroes[kPlaces + place];
    if (hero.id) hero.health = std::min<int>(hero.health, act.health[place]);
  }
  // Beginners strike more often: there is a second card of it for each hero.
  for (int8_t cell = 0; cell < kCells; ++cell)
    if (const uint8_t* kind = rules.CardOf(battle.heroes[cell].id * 10))
      battle.sides[SideOf(cell)].library.push_back({.uid = ++battle.last_uid, .kind = *kind, .owner = cell});
  if (battle.heroes[0].id) battle.heroes[0].anger = act.anger;
  battle.sides[0].extra_mana = battle.sides[0].extra_mana + act.extra_mana;
  battle.ducks = act.ducks;
  battle.mourns = false;
  Deal(rules, battle.sides[0], act.mine, kActHand, /*only=*/false);
  Deal(rules, battle.sides[1], act.theirs, kActHand, /*only=*/true);
  return battle;
}

}  // namespace sandbox::battle
