#include "sandbox/battle/balance.h"

#include <fmt/format.h>

#include <map>

#include "sandbox/battle/think.h"

namespace sandbox::battle {

namespace {

struct Score {
  int won = 0, fought = 0;
  void Add(bool has_won) {
    won += has_won;
    ++fought;
  }
  double Share() const { return fought ? 100.0 * won / fought : 0; }
};

/// How many there are from this number on.
template <class Exists>
int Count(int first, Exists exists) {
  int count = 0;
  while (exists(first + count)) ++count;
  return count;
}

}  // namespace

Lineup AnyLineup(const Rules& rules, std::mt19937& random, int level) {
  const auto any = [&](int first, int count) { return first + static_cast<int>(random() % count); };
  const int heroes = Count(1001, [&](int id) { return rules.HeroAt(id, level); });
  const int equipment = Count(2001, [&](int id) { return rules.EquipmentAt(id, level); });
  const int items = Count(3001, [&](int id) { return rules.CardOf(id); });
  Lineup lineup{.player_level = level * 3};
  for (Member& member : lineup.members) {
    const auto is_taken = [&](int hero) {
      return std::ranges::any_of(lineup.members, [&](const Member& other) { return other.hero == hero; });
    };
    int hero = any(1001, heroes);
    while (is_taken(hero)) hero = any(1001, heroes);
    member = {.hero = hero,
              .level = level,
              .equipment = any(2001, equipment),
              .equipment_level = level,
              .talent = hero * 10 + any(1, 2)};
  }
  lineup.items[0] = any(3001, items);
  do lineup.items[1] = any(3001, items);
  while (lineup.items[1] == lineup.items[0]);
  return lineup;
}

std::string Balance(const Rules& rules, int battles) {
  std::mt19937 random(1);
  std::map<std::string, std::map<int, Score>> scores;
  Score beginner;
  std::vector<int> rounds;
  for (int i = 0; i < battles; ++i) {
    const int level = i % 2 ? 10 : 1;
    const std::array lineups{AnyLineup(rules, random, level), AnyLineup(rules, random, level)};
    Battle battle = Begin(rules, lineups, random(), 0);
    for (int side = 0; side < 2; ++side) battle = Apply(rules, battle, Think(rules, battle, side, 0));
    while (battle.phase != Phase::Over) battle = Apply(rules, battle, Think(rules, battle, battle.turn, 0));

    rounds.push_back(battle.Round());
    beginner.Add(battle.winner == 0);
    for (int side = 0; side < 2; ++side) {
      const bool has_won = battle.winner == side;
      for (const Member& member : lineups[side].members) {
        scores["heroes"][member.hero].Add(has_won);
        scores["talents"][member.talent].Add(has_won);
        scores["equipment"][member.equipment].Add(has_won);
      }
      for (const int item : lineups[side].items) scores["items"][item].Add(has_won);
    }
  }
  if (rounds.empty()) return {};
  std::ranges::sort(rounds);
  std::string text =
      fmt::format("{} battles of {} rounds, nine in ten between {} and {}. Who begins wins {:.0f}%\n",
                  battles, rounds[rounds.size() / 2], rounds[rounds.size() / 20],
                  rounds[rounds.size() * 19 / 20], beginner.Share());
  for (const auto& [kind, each] : scores) {
    text += kind + " that win, in percent:\n";
    int column = 0;
    for (const auto& [id, score] : each)
      text += fmt::format("  {} {:.0f}{}", id, score.Share(),
                          ++column % 10 && column < static_cast<int>(each.size()) ? "" : "\n");
  }
  return text;
}

double NewcomerWins(const Rules& rules, const Tables& tables, const Room::Guest& player, int wins,
                    int mistakes, int battles) {
  std::mt19937 random(1);
  Score score;
  for (int i = 0; i < battles; ++i) {
    const Room::Guest rival = RivalFor(player, tables, random, wins);
    const int own = i % 2;  // who begins
    std::array lineups{player.lineup, rival.lineup};
    if (own) std::swap(lineups[0], lineups[1]);
    Battle battle = Begin(rules, lineups, random(), 0);
    const auto think = [&](int side) {
      battle = Apply(rules, battle, Think(rules, battle, side, side == own ? mistakes : rival.mistakes));
    };
    for (int side = 0; side < 2; ++side) think(side);
    while (battle.phase != Phase::Over) think(battle.turn);
    score.Add(battle.winner == own);
  }
  return score.Share();
}

std::string Newcomers(const Rules& rules, const Tables& tables, const Room::Guest& player, int battles) {
  std::string text = "a new player who errs in 20, 40, 60 of 100 plays wins, in percent:\n";
  for (const int wins : {0, 1, 2, 3, 6, 12, kSeasoned}) {
    text += fmt::format("  after {:2} wins", wins);
    for (const int mistakes : {20, 40, 60})
      text += fmt::format(" {:3.0f}", NewcomerWins(rules, tables, player, wins, mistakes, battles));
    text += "\n";
  }
  return text;
}

}  // namespace sandbox::battle
