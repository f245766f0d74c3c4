#include "sandbox/battle/guests.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <numeric>
#include <utility>
#include <vector>

#include "config/hero_tables.h"
#include "config/rank_tables.h"
#include "config/skill_tables.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/player/start_player.h"
#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

constexpr int kStageManager = 4, kOrlaFinch = 101;  // the rows before are those of the tutorial
constexpr int kHealersFrom = 4;                     // rank
constexpr int kLatest = 10;                         // battles that tell how good a player is

/// How rivals play against somebody who has won so many of them: he shall win about every second one. Only
/// whoever looks ahead himself wins eight of ten.
struct Skill {
  int mistakes, looks;
};
constexpr std::array<Skill, kLatest + 1> kSkills{
    {{100, 0}, {100, 0}, {100, 0}, {90, 0}, {70, 0}, {45, 0}, {25, 0}, {10, 0}, {0, 1}, {0, 3}, {0, 8}}};

/// Three against four play well, and after his second win look ahead a little: with more of it they win too
/// often. Until he has won for the first time they err, and come without equipment and items.
constexpr Skill kSkillOfFirst{100, 0}, kSkillOfSecond{0, 0}, kSkillOfThree{0, 1};

const Protocol::Lineup* LineupOf(const Protocol::Player& player, int number) {
  const Protocol::Lineup* found = nullptr;
  for (const Protocol::Lineup& each : player.lineups()) {
    if (each.itype() != kOrdinary) continue;
    if (!found || (number < 0 ? each.used() : each.lineupid() == number)) found = &each;
  }
  return found;
}

/// Whom a rival brings, from quick battles to long ones.
enum class Company {
  Strikers,  // three who neither hold out, nor help each other, nor keep others from playing
  Plain,     // nobody who heals
  Any,
};

/// With one of his own cards, he takes the words from others or makes their cards dearer.
bool Hinders(const Tables& tables, int hero) {
  constexpr std::array kHindrances{505, 506, 507, 513};  // states
  constexpr int kCards[] = {1, 2, 3};                    // last digits of their cards
  return std::ranges::any_of(kCards, [&](int skill) {
    const auto* card = tables.Row<Game::Cfg_SkillDefine_JsonReader>(hero * 10 + skill);
    return card && std::ranges::find_first_of(card->keyWords, kHindrances) != card->keyWords.end();
  });
}

/// His first hero is always there if he fits, the others come and go: one of each class.
void ChooseCompany(Lineup& lineup, const Tables& tables, std::mt19937& random, Company company) {
  constexpr int kSturdy = 1, kHealers = 4;  // classes
  const auto is_welcome = [&](const Game::Cfg_Hero_JsonData& hero) {
    if (company == Company::Any) return true;
    return hero.heroType != kHealers &&
           (company == Company::Plain || (hero.heroType != kSturdy && !Hinders(tables, hero.hero_id)));
  };
  std::vector<std::pair<int, int>> heroes;  // with their class
  for (const auto& row : tables.Rows<Game::Cfg_Hero_JsonReader>())
    if (row.selectable && is_welcome(row)) heroes.emplace_back(row.hero_id, row.heroType);
  std::ranges::shuffle(heroes, random);
  std::ranges::stable_partition(
      heroes, [own = lineup.members[0].hero](const auto& hero) { return hero.first == own; });
  std::map<int, int> chosen;  // by class: those who stand in front on the stage are the sturdy ones
  for (const auto& [hero, type] : heroes)
    if (chosen.size() < kPlaces) chosen.emplace(type, hero);
  auto next = chosen.begin();
  for (Member& member : lineup.members) {
    if (next == chosen.end())
      member = {};
    else
      member.hero = (next++)->second;
  }
}

/// Of levels, which begin at 1.
int Mean(const std::vector<int>& levels) {
  const int count = static_cast<int>(levels.size());
  return count ? std::max(1, (std::accumulate(levels.begin(), levels.end(), 0) + count / 2) / count) : 1;
}

}  // namespace

Room::Guest GuestOf(const Protocol::Player& player, int number) {
  Room::Guest guest;
  guest.seat.id = std::to_string(player.actinfo().userid());
  guest.seat.name = player.actinfo().nickname();
  guest.seat.avatar = player.baseinfo().avatar();
  guest.seat.signature = player.baseinfo().signature();
  guest.seat.rank = std::max(1, player.ranking().rank());
  guest.seat.collects.assign(player.baseinfo().mycollects().begin(), player.baseinfo().mycollects().end());
  const auto wears = [&](int card, int foil) {
    if (foil) guest.seat.foils[card] = foil;
  };
  for (const Protocol::BagItem& item : player.bagitems()) wears(item.itemid(), item.flashcard());
  for (const Protocol::Role& role : player.roles()) wears(role.rolecfgid(), role.flashcard());
  for (const Protocol::Equip& equipment : player.equips()) wears(equipment.equipid(), equipment.flashcard());
  guest.lineup.player_level = player.baseinfo().playerlv();

  guest.met.clear();
  for (int i = player.brs_size() - 1; i >= 0; --i)
    for (const Protocol::BattleRecordLineup& side : player.brs(i).lineups())
      if (side.userid() != player.actinfo().userid()) guest.met.push_back(side.userid());
  // The first ones are easy and tell little. What he hasn't played yet counts as half won.
  const int latest = std::clamp(player.brs_size() - kEasyWins, 0, kLatest);
  guest.won = (kLatest - latest) / 2 +
              static_cast<int>(std::count_if(
                  player.brs().end() - latest, player.brs().end(),
                  [&](const auto& battle) { return battle.winnerid() == player.actinfo().userid(); }));

  const Protocol::Lineup* lineup = LineupOf(player, number);
  if (!lineup) return guest;
  for (int place = 0; place < std::min(kPlaces, lineup->members_size()); ++place) {
    const Protocol::LineupMember& member = lineup->members(place);
    Member& hero = guest.lineup.members[place];
    for (const Protocol::Role& role : player.roles()) {
      if (role.roleuid() != member.roleuid()) continue;
      hero.hero = role.rolecfgid();
      hero.level = role.rolelv();
      guest.seat.skins[hero.hero] = role.skin();
    }
    hero.talent = member.talentid();
    for (const Protocol::Equip& equipment : player.equips()) {
      if (equipment.equipid() != member.equipid()) continue;
      hero.equipment = equipment.equipid();
      hero.equipment_level = equipment.equiplv();
    }
  }
  for (int i = 0; i < std::min(2, lineup->itemsid_size()); ++i) guest.lineup.items[i] = lineup->itemsid(i);
  return guest;
}

Room::Guest RivalFor(const Room::Guest& player, const Tables& tables, std::mt19937& random, int wins,
                     int wanted) {
  std::vector<int> hero_levels, equipment_levels;
  for (const Member& member : player.lineup.members) {
    if (!member.hero) continue;
    hero_levels.push_back(member.level);
    if (member.equipment) equipment_levels.push_back(member.equipment_level);
  }
  const int level = Mean(hero_levels), equipment_level = Mean(equipment_levels);
  int equipment = static_cast<int>(equipment_levels.size());
  auto items =
      std::count_if(player.lineup.items.begin(), player.lineup.items.end(), [](int item) { return item; });

  using Rival = Game::Cfg_ArenaNPC_JsonData;
  std::vector<const Rival*> rows;
  for (const Rival& row : tables.Rows<Game::Cfg_ArenaNPC_JsonReader>()) {
    const bool comes = row.id >= kStageManager && (wins >= kEasyWins || row.lineupIntensity <= 1);
    if (wanted ? row.id == wanted : comes) rows.push_back(&row);
  }
  // Whom he has met longest ago, or one of those whom he hasn't met lately.
  const auto ago = [&](const Rival* row) {
    return std::ranges::find(player.met, row->id) - player.met.begin();
  };
  std::ranges::shuffle(rows, random);
  std::ranges::stable_sort(rows, std::greater(), ago);

  const bool is_easy = wins < kEasyWins && !wanted;
  const bool is_first = wins == 0 && !wanted;
  if (is_first) equipment = 0, items = 0;
  Room::Guest rival;
  const Skill skill = is_first  ? kSkillOfFirst
                      : is_easy ? (wins == 1 ? kSkillOfSecond : kSkillOfThree)
                                : kSkills[wins < kEasyWins ? 0 : std::clamp(player.won, 0, kLatest)];
  rival.mistakes = skill.mistakes;
  rival.looks = skill.looks;
  rival.seat.is_ai = true;
  rival.seat.id = std::to_string(kOrlaFinch);
  rival.seat.rank = player.seat.rank;
  rival.seat.collects = FirstCollection(tables);
  rival.lineup.player_level = player.lineup.player_level;
  if (rows.empty()) return rival;
  const Rival& row = *rows[0];
  rival.seat.id = std::to_string(row.id);
  rival.seat.name = tables.Text(row.name_language).en;
  rival.seat.avatar = std::to_string(row.portrait) + "_0";
  const int heroes[kPlaces] = {row.heroId0, row.heroId1, row.heroId2, row.heroId3};
  const int equips[kPlaces] = {row.equip0, row.equip1, row.equip2, row.equip3};
  const int props[] = {row.prop1, row.prop2};
  for (int place = 0; place < kPlaces; ++place)
    rival.lineup.members[place] = {.hero = heroes[place],
                                   .level = level,
                                   .equipment = place < equipment ? equips[place] : 0,
                                   .equipment_level = equipment_level};
  if (!wanted)
    ChooseCompany(rival.lineup, tables, random,
                  is_easy                           ? Company::Strikers
                  : player.seat.rank < kHealersFrom ? Company::Plain
                                                    : Company::Any);
  std::copy_n(props, items, rival.lineup.items.begin());
  return rival;
}

void MakeEven(std::array<Room::Guest, 2>& guests) {
  int level = 1;
  for (const Room::Guest& guest : guests)
    for (const Member& member : guest.lineup.members)
      if (member.hero) level = std::max({level, member.level, member.equipment ? member.equipment_level : 1});
  const int player_level = std::max(guests[0].lineup.player_level, guests[1].lineup.player_level);
  for (Room::Guest& guest : guests) {
    guest.lineup.player_level = player_level;
    for (Member& member : guest.lineup.members) member.level = member.equipment_level = level;
  }
}

}  // namespace sandbox::battle
