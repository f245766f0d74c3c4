/*
 * Measures how even the game is by letting the program play both sides of many battles, and sums
 * up the results as text or as a Fortune. PlayOut drives one battle with a Player function for
 * each side, and ForEach spreads battles over threads. Seeds come from a battle's number or from a
 * constant, not from the thread that plays it. Balance gathers what Watch and Follow observe and
 * adds Styles and Advantages. FortuneOf and Careers send a player against made rivals through
 * Meet, while Acts plays the tutorial battles one after the other.
 */
#include "sandbox/battle/balance.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/acts.h"
#include "sandbox/battle/think.h"
#include "sandbox/matches/ranks.h"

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
  // Stops at the first gap: with 1001, 1002 and 1004 the answer is 2, so the numbers must follow
  // each other.
  int count = 0;
  while (exists(first + count)) ++count;
  return count;
}

/// Does it for each number below `count`, on several threads; the results lie in that order.
template <class Result>
std::vector<Result> ForEach(int count, const std::function<Result(int)>& play) {
  // The full size is there from the start, so threads write to different elements and need no
  // lock. That wouldn't hold for bool, whose vector packs neighbours into one byte; yes-or-no
  // results are kept as int for this.
  std::vector<Result> results(std::max(0, count));
  std::atomic<int> next = 0;
  // hardware_concurrency may answer 0 when it doesn't know, and half of 1 is 0 too; one thread is
  // the least.
  std::vector<std::jthread> threads(std::max(1u, std::thread::hardware_concurrency() / 2));
  for (std::jthread& thread : threads)
    thread = std::jthread([&] {
      // The atomic counter gives each number to one thread only, and a thread that is done early
      // simply takes the next.
      for (int i = next++; i < count; i = next++) results[i] = play(i);
    });
  // Destroying a jthread waits for its end. Without this the results could be returned while they
  // are still being written.
  threads.clear();
  return results;
}

using Player = std::function<Intention(const Rules& rules, const Battle& battle, int side)>;

Intention Careful(const Rules& rules, const Battle& battle, int side) {
  return Think(rules, battle, side, 0);
}

/// The enemy with the least health whom this play could be aimed at instead; kNobody when it has no enemy.
int WeakestFor(const Rules& rules, const Battle& battle, Intention wish) {
  int weakest = kNobody;
  if (wish.kind != Intention::Kind::Play || wish.target == kNobody || SideOf(wish.target) == wish.side)
    return weakest;
  // Covers the cells of the other side: the second kPlaces cells for side 0, the first for side 1.
  // Among enemies of equal health the lowest cell stays, as only a smaller health replaces it.
  for (int8_t cell = (1 - wish.side) * kPlaces; cell < (2 - wish.side) * kPlaces; ++cell) {
    wish.target = cell;
    // The whole wish is tried with the new target, so an enemy that this very card can't reach
    // isn't counted as weakest.
    if (Refusal(rules, battle, wish)) continue;
    if (weakest == kNobody || battle.heroes[cell].health < battle.heroes[weakest].health) weakest = cell;
  }
  return weakest;
}

/// Plays the same cards, but always hits whoever has the least health.
Intention AtTheWeakest(const Rules& rules, const Battle& battle, int side) {
  Intention wish = Careful(rules, battle, side);
  // Only the target changes. A play without an enemy, or a wish of another kind, stays as Careful
  // chose it.
  if (const int weakest = WeakestFor(rules, battle, wish); weakest != kNobody) wish.target = weakest;
  return wish;
}

Battle PlayOut(const Rules& rules, Battle battle, const Player& first = Careful,
               const Player& second = Careful) {
  const std::array<const Player*, 2> players{&first, &second};
  // In the opening both sides are asked once, and the second decides on the battle as the first
  // has left it. Afterwards battle.turn says who is asked, once for each intention and not once
  // for each turn.
  if (battle.phase == Phase::Opening)
    for (int side = 0; side < 2; ++side) battle = Apply(rules, battle, (*players[side])(rules, battle, side));
  while (battle.phase != Phase::Over)
    battle = Apply(rules, battle, (*players[battle.turn])(rules, battle, battle.turn));
  return battle;
}

Intention WithLooksToTheEnd(const Rules& rules, const Battle& battle, int side) {
  return ThinkAhead(rules, battle, side, 24);
}

/// How often the first of them wins, in percent. Each pair of lineups is played twice, with changed sides.
double WinsAgainst(const Rules& rules, const Player& one, const Player& other, int battles) {
  const std::vector<int> won = ForEach<int>(battles, [&](int i) {
    // Battles 0 and 1 both get seed 1, battles 2 and 3 seed 2. So both of a pair draw the same
    // lineups and the same seed for Begin, and only the players change places.
    std::mt19937 random(i / 2 + 1);
    const std::array lineups{AnyLineup(rules, random, 1), AnyLineup(rules, random, 1)};
    const Battle battle = Begin(rules, lineups, random(), 0);
    // In odd battles the first player has side 0, in even ones side 1; the result is 1 when he
    // wins.
    return i % 2 ? PlayOut(rules, battle, one, other).winner == 0
                 : PlayOut(rules, battle, other, one).winner == 1;
  });
  return battles ? 100.0 * std::ranges::count(won, 1) / battles : 0;
}

// ---- How a battle goes ----

struct Course {
  std::array<Lineup, 2> lineups;
  int winner = 0, rounds = 0;
  int decisions = 0, worthwhile = 0, with_choice = 0;  // cards worth playing in a decision; with two or more
  // Decisions whose play could be aimed at an enemy, and those among them that went to the
  // weakest.
  int aimed = 0, at_weakest = 0;
  bool was_stolen = false;  // from a clear leader, in a single turn
  int ahead = kNobody;      // who was the first to have two heroes more
};

int HeroesLeft(const Battle& battle, int side) {
  // The heroes of a side lie next to each other, side 0 first.
  const Hero* first = battle.heroes.data() + side * kPlaces;
  return static_cast<int>(
      std::count_if(first, first + kPlaces, [](const Hero& hero) { return hero.Stands(); }));
}

/// Whether the side has more heroes standing, and at least twice the health.
bool LeadsClearly(const Battle& battle, int side) {
  std::array<int, 2> health{};
  for (int cell = 0; cell < kCells; ++cell) health[SideOf(cell)] += battle.heroes[cell].health;
  // Both must hold: with three heroes against two, 30 health against 15 is a clear lead, 29
  // against 15 is not.
  return HeroesLeft(battle, side) > HeroesLeft(battle, 1 - side) && health[side] >= 2 * health[1 - side];
}

Course Watch(const Rules& rules, int number) {
  std::mt19937 random(number + 1);
  Course course;
  // Even battles are fought at level 1, odd ones at level 10, so the sums of Balance mix both.
  const int level = number % 2 ? 10 : 1;
  course.lineups = {AnyLineup(rules, random, level), AnyLineup(rules, random, level)};
  std::array<bool, 2> leads{};  // as the turn began
  int turn = 0;
  // Serves both sides and only looks on: whatever it counts, it returns the wish of Careful, so
  // watching doesn't change the battle.
  const Player watched = [&](const Rules&, const Battle& battle, int side) {
    const Intention wish = Careful(rules, battle, side);
    if (battle.phase != Phase::Turn) return wish;
    // The exchange is unequal only at the first decision of a turn. The leads are then kept while
    // the turn's other cards are played, and after the battle they still show how its last turn
    // began.
    if (battle.half_rounds != std::exchange(turn, battle.half_rounds))
      leads = {LeadsClearly(battle, 0), LeadsClearly(battle, 1)};
    if (const int more = HeroesLeft(battle, 0) - HeroesLeft(battle, 1);
        course.ahead == kNobody && std::abs(more) >= 2)
      course.ahead = more < 0;
    // Each thread keeps its own list, so the memory can be used again from one decision to the
    // next.
    thread_local std::vector<Thought> thoughts;
    Weigh(rules, battle, side, thoughts);
    std::vector<uint16_t> cards;
    // A card can appear in several thoughts, for instance with different targets, but it counts
    // once.
    for (const Thought& thought : thoughts)
      if (thought.gain > 0 && std::ranges::find(cards, thought.choice.card) == cards.end())
        cards.push_back(thought.choice.card);
    // Decisions without a card worth playing are left out of the statistics, so the average that
    // Balance prints is at least 1.
    if (cards.empty()) return wish;
    ++course.decisions;
    course.worthwhile += static_cast<int>(cards.size());
    course.with_choice += cards.size() > 1;
    if (const int weakest = WeakestFor(rules, battle, wish); weakest != kNobody) {
      ++course.aimed;
      course.at_weakest += weakest == wish.target;
    }
    return wish;
  };
  const Battle battle = PlayOut(rules, Begin(rules, course.lineups, random(), 0), watched, watched);
  course.winner = battle.winner;
  // Asks for the loser: the win was stolen if he led clearly when the last turn began.
  course.was_stolen = leads[1 - battle.winner];
  course.rounds = battle.Round();
  return course;
}

struct Suspense {
  bool is_comeback = false;  // behind at half time, and won
  double decided = 0;        // the last share of the turns in which the winner was sure to win
};

Suspense Follow(const Rules& rules, int number) {
  constexpr int kTries = 40;
  constexpr double kSure = 0.95;
  std::mt19937 random(number + 1);
  const std::array lineups{AnyLineup(rules, random, 1), AnyLineup(rules, random, 1)};
  std::vector<double> chances;  // of the first side, at the beginning of each turn
  int turns = 0;
  const Player followed = [&](const Rules&, const Battle& battle, int side) {
    // A turn has several decisions, but the costly estimate is made at its first one only.
    if (battle.phase == Phase::Turn && battle.half_rounds != std::exchange(turns, battle.half_rounds))
      chances.push_back(Chance(rules, battle, side, kTries, random));
    return Careful(rules, battle, side);
  };
  const int winner = PlayOut(rules, Begin(rules, lineups, random(), number % 2), followed, followed).winner;
  if (winner)
    for (double& chance : chances) chance = 1 - chance;
  // Goes back from the last turn while the chance stays at kSure or above. If that holds for the
  // last 3 of 10 turns, 7 remain open and the decided share is 1 - 7 / 10 = 0.3.
  int open = static_cast<int>(chances.size());
  while (open > 0 && chances[open - 1] >= kSure) --open;
  return {chances[chances.size() / 2] < 0.5, 1 - static_cast<double>(open) / chances.size()};
}

// ---- Styles ----

struct Style {
  const char* name;
  std::array<int, kPlaces> heroes;
  int talents;  // their last digit
};
constexpr Style kStyles[] = {
    {"Wall", {1006, 1017, 1014, 1020}, 1},         {"Shields", {1011, 1017, 1019, 1010}, 2},
    {"Healing", {1016, 1002, 1004, 1005}, 1},      {"Tears", {1001, 1002, 1008, 1015}, 1},
    {"Damp and ink", {1006, 1012, 1018, 1020}, 1}, {"Cheer", {1011, 1007, 1009, 1015}, 2},
    {"One big blow", {1012, 1018, 1004, 1005}, 1}, {"All at once", {1001, 1002, 1003, 1020}, 1},
    {"Many cards", {1001, 1013, 1019, 1005}, 2},   {"Strikes", {1016, 1012, 1009, 1005}, 1},
    {"Anger", {1001, 1007, 1003, 1009}, 1},
};

std::string Styles(const Rules& rules, int battles) {
  constexpr int kCount = static_cast<int>(std::size(kStyles));
  const auto lineup_of = [&](const Style& style, std::mt19937& random) {
    // The drawn lineup supplies equipment, items and levels, so a style is measured with changing
    // gear. Heroes and talents are replaced: hero 1006 with the digit 1 gets talent 10061.
    Lineup lineup = AnyLineup(rules, random, 1);
    for (int place = 0; place < kPlaces; ++place) {
      lineup.members[place].hero = style.heroes[place];
      lineup.members[place].talent = style.heroes[place] * 10 + style.talents;
    }
    return lineup;
  };
  std::vector<std::pair<int, int>> pairs;
  // Each style meets each other one and never itself: 11 styles make 55 pairs.
  for (int one = 0; one < kCount; ++one)
    for (int other = 0; other < one; ++other) pairs.emplace_back(one, other);
  // With 1000 battles and 55 pairs each pair gets 18, so 990 are played. Two are the least,
  // because the last argument of Begin alternates.
  const int of_a_pair = std::max(2, battles / static_cast<int>(pairs.size()));
  const std::vector<int> won = ForEach<int>(of_a_pair * static_cast<int>(pairs.size()), [&](int i) {
    std::mt19937 random(i + 1);
    // Battles of a pair lie together: with 18 for each, numbers 0 to 17 belong to the first pair
    // and 18 to 35 to the second.
    const auto [one, other] = pairs[i / of_a_pair];
    const std::array lineups{lineup_of(kStyles[one], random), lineup_of(kStyles[other], random)};
    // Returns the number of the winning style instead of the side, so that the wins of a style can
    // be counted over all its pairs.
    return PlayOut(rules, Begin(rules, lineups, random(), i % 2)).winner == 0 ? one : other;
  });
  std::string text = "styles that win, in percent:\n ";
  // A style fights of_a_pair battles against each of kCount - 1 others. With 18 and 10 that is
  // 180, so 90 wins print as 50.
  for (int i = 0; i < kCount; ++i)
    text += fmt::format("{} {} {:.0f}", i ? "," : "", kStyles[i].name,
                        100.0 * std::ranges::count(won, i) / of_a_pair / (kCount - 1));
  return text + "\n";
}

/// What one item, or a higher level of everything, brings against the same without.
std::string Advantages(const Rules& rules, int battles) {
  const auto wins = [&](const std::function<void(Lineup&, int)>& change) {
    const std::vector<int> won = ForEach<int>(battles, [&](int i) {
      // Two battles in a row share a seed, and the change goes to side 0 in one and to side 1 in
      // the other. The luck of the lineups and the advantage of beginning thus fall on both alike.
      std::mt19937 random(i / 2 + 1);
      std::array lineups{AnyLineup(rules, random, 3), AnyLineup(rules, random, 3)};
      // Both sides lose their drawn items, so that the change is the only difference in items.
      for (Lineup& lineup : lineups) lineup.items = {};
      change(lineups[i % 2], i);
      return PlayOut(rules, Begin(rules, lineups, random(), 0)).winner == i % 2;
    });
    return 100.0 * std::ranges::count(won, 1) / battles;
  };
  std::string text = "one item against none wins, in percent:\n ";
  for (int item = 3001; rules.CardOf(item); ++item)
    text += fmt::format(" {} {:.0f}", item, wins([&](Lineup& lineup, int) { lineup.items[0] = item; }));
  text += "\nmore levels of everything win, in percent:\n ";
  // The lineups start at level 3, so heroes and equipment rise to 4, 5 and 6. The level of the
  // player himself stays as drawn.
  for (const int more : {1, 2, 3})
    text += fmt::format(" {} more {:.0f}", more, wins([&](Lineup& lineup, int) {
                          for (Member& member : lineup.members) {
                            member.level += more;
                            member.equipment_level += more;
                          }
                        }));
  return text + "\n";
}

}  // namespace

Lineup AnyLineup(const Rules& rules, std::mt19937& random, int level) {
  // The count must be above 0, since it divides. Each call uses up one random number, so another
  // order of draws gives other lineups for the same seed.
  const auto any = [&](int first, int count) { return first + static_cast<int>(random() % count); };
  const int heroes = Count(1001, [&](int id) { return rules.HeroAt(id, level); });
  const int equipment = Count(2001, [&](int id) { return rules.EquipmentAt(id, level); });
  const int items = Count(3001, [&](int id) { return rules.CardOf(id); });
  Lineup lineup{.player_level = level * 3};
  for (Member& member : lineup.members) {
    const auto fits = [&](const Member& wanted) {
      // Places not filled yet have hero 0 and are passed over, among them the member's own.
      // Against the others both the class and the equipment must be new.
      return std::ranges::none_of(lineup.members, [&](const Member& other) {
        return other.hero && (rules.ClassOf(other.hero) == rules.ClassOf(wanted.hero) ||
                              other.equipment == wanted.equipment);
      });
    };
    Member wanted{.level = level, .equipment_level = level};
    // Hero and equipment are drawn again together until they fit. The tables must therefore offer
    // at least as many classes and pieces of equipment as a lineup has places.
    do {
      wanted.hero = any(1001, heroes);
      wanted.equipment = any(2001, equipment);
    } while (!fits(wanted));
    // A talent is the hero's number with a 1 or a 2 behind it: 10061 or 10062 for hero 1006.
    wanted.talent = wanted.hero * 10 + any(1, 2);
    member = wanted;
  }
  lineup.items[0] = any(3001, items);
  // The second item is drawn until it differs from the first, which takes at least two items in
  // the tables.
  do lineup.items[1] = any(3001, items);
  while (lineup.items[1] == lineup.items[0]);
  return lineup;
}

std::string Balance(const Rules& rules, int battles) {
  if (battles <= 0) return {};
  const std::vector<Course> courses =
      ForEach<Course>(battles, [&](int number) { return Watch(rules, number); });
  std::map<std::string, std::map<int, Score>> scores;
  Score beginner, ahead;
  std::vector<int> rounds;
  // Used only for its sums; lineups and winner stay unset.
  Course all;
  for (const Course& course : courses) {
    rounds.push_back(course.rounds);
    // Watch passes 0 to Begin for each battle, so side 0 is the one who begins.
    beginner.Add(course.winner == 0);
    // Battles in which nobody was ever two heroes ahead don't count here.
    if (course.ahead != kNobody) ahead.Add(course.winner == course.ahead);
    all.decisions += course.decisions;
    all.worthwhile += course.worthwhile;
    all.with_choice += course.with_choice;
    all.aimed += course.aimed;
    all.at_weakest += course.at_weakest;
    for (int side = 0; side < 2; ++side) {
      const bool has_won = course.winner == side;
      for (const Member& member : course.lineups[side].members) {
        // Whoever stands in both lineups gets a win and a loss from the same battle, which draws
        // his share towards 50.
        scores["heroes"][member.hero].Add(has_won);
        scores["talents"][member.talent].Add(has_won);
        scores["equipment"][member.equipment].Add(has_won);
      }
      for (const int item : course.lineups[side].items) scores["items"][item].Add(has_won);
    }
  }
  // Sorted, the places give the middle and the edges: of 100 battles the entries 50, 5 and 95 are
  // printed.
  std::ranges::sort(rounds);
  std::string text =
      fmt::format("{} battles of {} rounds, nine in ten between {} and {}. Who begins wins {:.0f}%\n",
                  battles, rounds[rounds.size() / 2], rounds[rounds.size() / 20],
                  rounds[rounds.size() * 19 / 20], beginner.Share());
  const auto share = [](int part, int whole) { return whole ? 100.0 * part / whole : 0; };
  // share gives percent, so the average is divided by 100: 300 cards in 150 decisions make 200,
  // printed as 2.0.
  text += fmt::format("cards worth playing in a decision: {:.1f}; two or more in {:.0f}%\n",
                      share(all.worthwhile, all.decisions) / 100, share(all.with_choice, all.decisions));
  text += fmt::format(
      "who is two heroes ahead wins {:.0f}%; stolen from a clear leader in the last turn: {:.1f}%\n",
      ahead.Share(),
      share(static_cast<int>(std::ranges::count(courses, true, &Course::was_stolen)), battles));
  // Looking ahead costs far more than a careful play, so that comparison gets a hundredth of the
  // battles, the other a fifth. Two are the least, to have one pair with changed sides.
  text += fmt::format(
      "careful blows go to the weakest in {:.0f}%; who always hits the weakest wins {:.0f}%, "
      "{:.0f}% against looks to the end\n",
      share(all.at_weakest, all.aimed), WinsAgainst(rules, AtTheWeakest, Careful, std::max(2, battles / 5)),
      WinsAgainst(rules, AtTheWeakest, WithLooksToTheEnd, std::max(2, battles / 100)));

  const std::vector<Suspense> followed =
      ForEach<Suspense>(std::max(2, battles / 30), [&](int number) { return Follow(rules, number); });
  double decided = 0;
  int comebacks = 0;
  for (const Suspense& suspense : followed) {
    decided += suspense.decided;
    comebacks += suspense.is_comeback;
  }
  text += fmt::format("behind at half time and won: {:.0f}%; decided for the last {:.0f}% of the turns\n",
                      share(comebacks, static_cast<int>(followed.size())), 100 * decided / followed.size());
  for (const auto& [kind, each] : scores) {
    text += kind + " that win, in percent:\n";
    int column = 0;
    // A line ends after ten entries and after the last one: 23 entries make lines of 10, 10 and 3.
    for (const auto& [id, score] : each)
      text += fmt::format("  {} {:.0f}{}", id, score.Share(),
                          ++column % 10 && column < static_cast<int>(each.size()) ? "" : "\n");
  }
  return text + Styles(rules, battles / 2) + Advantages(rules, std::max(2, battles / 10));
}

namespace {

struct Ability {
  const char* name;
  int mistakes, looks;
  Intention Play(const Rules& rules, const Battle& battle, int side) const {
    // Looks come first: when there are any, the mistakes have no effect.
    return looks ? ThinkAhead(rules, battle, side, looks) : Think(rules, battle, side, mistakes);
  }
};

struct Result {
  int rounds = 0;
  bool won = false;
};

Result Meet(const Rules& rules, const Ability& ability, const Room::Guest& player, const Room::Guest& rival,
            int own, uint64_t seed) {
  std::array lineups{player.lineup, rival.lineup};
  // The player comes in as the first lineup and moves to side 1 when own is 1; the rival takes the
  // other side.
  if (own) std::swap(lineups[0], lineups[1]);
  const Player play = [&](const Rules&, const Battle& battle, int side) {
    // The tested ability plays for the player's side only. The rival keeps the mistakes and looks
    // he was made with.
    return (side == own ? ability : Ability{"", rival.mistakes, rival.looks}).Play(rules, battle, side);
  };
  const Battle battle = PlayOut(rules, Begin(rules, lineups, seed, 0), play, play);
  return {battle.Round(), battle.winner == own};
}

// Takes a copy, because sorting by rounds changes the order. The middle of 40 results is entry 20;
// no results give an empty Fortune.
Fortune Sum(std::vector<Result> results) {
  if (results.empty()) return {};
  std::ranges::sort(results, {}, &Result::rounds);
  return {100.0 * std::ranges::count(results, true, &Result::won) / results.size(),
          results[results.size() / 2].rounds};
}

}  // namespace

Fortune FortuneOf(const Rules& rules, const Tables& tables, const Room::Guest& player, int wins, int mistakes,
                  int battles) {
  std::mt19937 random(1);
  std::vector<Room::Guest> rivals;  // made one after the other: they read tables
  for (int i = 0; i < battles; ++i) rivals.push_back(RivalFor(player, tables, random, wins));
  return Sum(ForEach<Result>(battles, [&](int i) {
    // The player has side 0 in even battles and side 1 in odd ones, so beginning helps him only
    // half of the time.
    return Meet(rules, {"", mistakes, 0}, player, rivals[i], /*own=*/i % 2, i + 1);
  }));
}

std::string Careers(const Rules& rules, const Tables& tables, const Room::Guest& newcomer, int players) {
  constexpr int kBattles = 40, kStandard = 5;
  constexpr std::array kAbilities{Ability{"errs in 60 of 100 plays", 60, 0}, Ability{"errs in 40", 40, 0},
                                  Ability{"errs in 20", 20, 0}, Ability{"careful", 0, 0},
                                  Ability{"looks to the end", 0, 4}};
  std::string text =
      "new players win of their battles 1 to 5, to 10, to 20, to 40, in percent, and rounds of the middle "
      "one:\n";
  for (const Ability& ability : kAbilities) {
    // The careers run on several threads, but rank and rival are made from the tables under this
    // lock. The battles are fought outside it, so the threads seldom wait.
    std::mutex reads_tables;
    using Career = std::array<Result, kBattles>;
    const std::vector<Career> careers = ForEach<Career>(players, [&](int number) {
      // The seeds are the same for each ability, so the careers of all abilities start from the
      // same random numbers.
      std::mt19937 random(number + 1);
      Career career;
      int wins = 0, points = 0;
      Protocol::Player record;
      // The record belongs to user 1. A win is noted below with winner 1 and a loss with 2, which
      // is how GuestOf can tell them apart.
      record.mutable_actinfo()->set_userid(1);
      for (int i = 0; i < kBattles; ++i) {
        Room::Guest rival, player = newcomer;
        // The guest is made from the battles recorded so far, so this must come before the new
        // result is added.
        player.won = GuestOf(record).won;
        {
          const std::scoped_lock lock(reads_tables);
          player.seat.rank = RankFor(tables, kStandard, points);
          rival = RivalFor(player, tables, random, wins);
        }
        career[i] = Meet(rules, ability, player, rival, /*own=*/i % 2, random());
        wins += career[i].won;
        // A win brings a point, a loss takes one, and nobody falls below 0: a loss at the start
        // leaves 0, and the next win makes 1.
        points = std::max(0, points + (career[i].won ? 1 : -1));
        record.add_brs()->set_winnerid(career[i].won ? 1 : 2);
      }
      return career;
    });
    text += fmt::format("  {:<24}", ability.name);
    int from = 0;
    // Each column covers only what came after the one before: battles 1 to 5, 6 to 10, 11 to 20
    // and 21 to 40.
    for (const int to : {5, 10, 20, kBattles}) {
      std::vector<Result> results;
      for (const Career& career : careers)
        results.insert(results.end(), career.begin() + from, career.begin() + to);
      const Fortune fortune = Sum(results);
      text += fmt::format(" {:3.0f} ({})", fortune.won, fortune.rounds);
      from = to;
    }
    text += "\n";
  }
  return text;
}

std::string Acts(const Rules& rules, const Tables& tables, int battles) {
  constexpr int kMistakes = 60;
  std::string text = "the acts of the tutorial, played wrongly in 60 of 100 plays:\n";
  for (int level = 1; level <= Act::kCount; ++level) {
    std::array<Room::Guest, 2> guests;
    if (!CastOf(tables, level, guests)) continue;
    // Begins anew for each act, so the battles of one act don't depend on the others.
    std::mt19937 random(1);
    Score score;
    std::vector<int> rounds;
    int angry = 0;  // battles in which the first hero is full of anger by the second round
    for (int i = 0; i < battles; ++i) {
      Battle battle = BeginAct(rules, Act::Of(level), {guests[0].lineup, guests[1].lineup}, random());
      bool is_full = false;
      // Lets a side make one play and then looks at the first hero. Full anger is remembered even
      // if it is spent again, as long as it was seen by round two.
      const auto think = [&](int side) {
        battle = Apply(rules, battle, Think(rules, battle, side, side ? guests[1].mistakes : kMistakes));
        is_full |= battle.Round() <= 2 && battle.heroes[0].anger >= kFullAnger;
      };
      // The opening is passed with an exchange that names no cards; think takes over when the
      // turns begin.
      for (int side = 0; side < 2; ++side)
        battle = Apply(rules, battle, {.kind = Intention::Kind::Exchange, .side = static_cast<int8_t>(side)});
      while (battle.phase != Phase::Over) think(battle.turn);
      score.Add(battle.winner == 0);
      rounds.push_back(battle.Round());
      angry += is_full;
    }
    std::ranges::sort(rounds);
    // The rounds are sorted, so the middle entry and the one at nine tenths can be read off:
    // entries 25 and 45 of 50.
    text += fmt::format(
        "  act {}: {:.1f}% won, {} rounds, nine in ten by {}; a sun by round two in {:.0f}%\n", level,
        score.Share(), rounds[rounds.size() / 2], rounds[rounds.size() * 9 / 10], 100.0 * angry / battles);
  }
  return text;
}

}  // namespace sandbox::battle
