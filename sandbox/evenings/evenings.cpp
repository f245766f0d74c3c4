/*
 * Plays a number of evenings with one simulated regular in a sandbox of its own and reports how
 * his account grows. The constructor does all the playing: after each evening it compares what he
 * owns with what he has owned before, keeps the news and a column of cells, and moves the clock to
 * the next day. LongestWait and Text only read these results, so they can be called in any order
 * and as often as needed.
 */
#include "sandbox/evenings/evenings.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <ctime>

#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/items.h"
#include "sandbox/state.pb.h"

namespace sandbox {

using namespace Protocol;

namespace {

constexpr int kFirstEvening = 1800471600;  // 20 January 2027, at seven
// Seed 2 begins 10 days after seed 0, so different seeds meet different days of the calendar.
constexpr int kDaysBetweenSeeds = 5;

// One label for each cell of CellsOf, in the same order. Text takes the cells by the index of the
// label, so a row must be added in both.
constexpr const char* kRows[] = {"coins, diamonds",
                                 "dust, scraps, wardrobe coins",
                                 "heroes, equipment",
                                 "battle items",
                                 "talents",
                                 "looks",
                                 "hero levels, highest",
                                 "points standard, ranked",
                                 "best rank's reward"};

/// The table's cells, in the order of its rows.
std::vector<std::string> CellsOf(const Regular& he, const std::set<std::string>& owned) {
  const SavedAccount saved = he.Saved();
  const Player& player = saved.player();
  const auto count = [&](const std::string& kind) {
    // What he owns is named with its kind in front, so counting a prefix counts the kind.
    return std::ranges::count_if(owned, [&](const std::string& thing) { return thing.starts_with(kind); });
  };
  int levels = 0, highest = 0;
  for (const Role& role : player.roles()) {
    // A hero with a rolestate adds nothing to the sum, but may still be the highest.
    levels += role.rolestate() ? 0 : role.rolelv();
    highest = std::max(highest, role.rolelv());
  }
  return {fmt::format("{}, {}", he.Held(kCoins), he.Held(kDiamonds)),
          fmt::format("{}, {}, {}", he.Held(kMagicDust), he.Held(kPaperScraps), he.Held(kWardrobeCoins)),
          fmt::format("{}, {}", count("hero"), count("equipment")),
          fmt::format("{}", count("item")),
          fmt::format("{}", count("talent")),
          fmt::format("{}", count("look")),
          fmt::format("{}, {}", levels, highest),
          fmt::format("{}, {}", player.standard().score(), player.ranking().score()),
          fmt::format("{}", he.best_rank)};
}

}  // namespace

Evenings::Evenings(const std::filesystem::path& data, const Regular::Habits& habits, int count,
                   const std::filesystem::path& accounts) {
  // Without saved accounts the start depends on the seed alone. With them it lies `count` days
  // back, so that the account arrives at about the present.
  const int begins = accounts.empty()
                         ? kFirstEvening + static_cast<int>(habits.seed) * kDaysBetweenSeeds * Clock::kDay
                         : static_cast<int>(std::time(nullptr)) - count * Clock::kDay;
  Sandbox servers({.data = data, .accounts = accounts, .welcome = true, .clock_stands_at = begins});
  Regular he(servers, habits);
  std::set<std::string> known;
  int earned = 0;
  for (int i = 0; i < count; ++i) {
    he.SpendEvening();
    const std::set<std::string> owned = he.Owned();
    Evening& evening = all.emplace_back();
    // Both sets are sorted, as set_difference demands. `known` only grows, so what he loses and
    // gets again isn't news twice.
    std::ranges::set_difference(owned, known, std::back_inserter(evening.news));
    evening.cells = CellsOf(he, owned);
    known.insert(owned.begin(), owned.end());
    earned += he.earned;
    evening.best_rank = he.best_rank;
    // Aims at a fixed time instead of adding a day: after an evening of one hour it skips 23, and
    // the next begins at the same hour. The clock may only be touched on the loop.
    servers.loop.Do([&] { servers.clock.Advance(begins + (i + 1) * Clock::kDay - servers.clock.Now()); });
  }
  refused = he.refused;
  summary_ = fmt::format("won {} of {} battles; {:.1f} draws and {} coins an evening\n", he.won, he.played,
                         1.0 * he.draws / std::max(1, count), earned / std::max(1, count));
}

int Evenings::LongestWait() const {
  int longest = 0, wait = 0;
  // News resets the count: evenings with news, none, none, news, none give 0, 1, 2, 0, 1, and so
  // 2.
  for (const Evening& evening : all) longest = std::max(longest, wait = evening.news.empty() ? wait + 1 : 0);
  return longest;
}

std::string Evenings::Text() const {
  std::vector<int> days, waits;
  // Days beyond the evenings played get no column, as there are no cells for them.
  for (const int day : {1, 3, 7, 14, 30, 60, 90})
    if (day <= std::ssize(all)) days.push_back(day);
  std::string text = summary_ + fmt::format("{:<30}", "day");
  for (const int day : days) text += fmt::format("{:<14}", day);
  for (size_t row = 0; row < std::size(kRows); ++row) {
    text += fmt::format("\n{:<30}", kRows[row]);
    for (const int day : days) text += fmt::format("{:<14}", all[day - 1].cells[row]);
  }
  text += "\n";
  std::map<std::string, std::vector<int>> news;
  // Begins with the second day, since on the first whatever he owns is new.
  for (int day = 2; day <= std::ssize(all); ++day) {
    if (all[day - 1].news.empty()) waits.push_back(day);
    // The kind is the text before the first space. A day is noted once per thing, so three new
    // heroes on day 5 read "5 5 5".
    for (const std::string& thing : all[day - 1].news) news[thing.substr(0, thing.find(' '))].push_back(day);
  }
  for (const auto& [kind, when] : news)
    text += fmt::format("new {:<10} on days {}\n", kind, fmt::join(when, " "));
  text += fmt::format("nothing new on {} evenings, at most {} in a row: {}\n", waits.size(), LongestWait(),
                      fmt::join(waits, " "));
  for (const auto& [what, times] : refused) text += fmt::format("refused: {}, {} times\n", what, times);
  return text;
}

}  // namespace sandbox
