/*
 * Keeps two tables of named steps, one for the start and one for logout, and runs them on request.
 * Static objects of other source files enter functions by name: a name found in the table fills
 * its row, any other goes to a list behind it. A run takes the rows from top to bottom and then
 * that list, so the tables, not the order in which features enter, decide what comes first.
 */
#include "foundation/start_up.h"

#include <algorithm>
#include <span>

#include "engine/core/signal.h"

namespace Game {

namespace {

struct Row {
  std::string_view name;
  // Null until a feature enters the name; such a row is skipped in a run and reported by Missing.
  StartUp::Step step = nullptr;
};

// Features enter their steps while the program's static objects are made: these rows need none of that.
constinit Row g_start[] = {
    {"BattleReconnectController"}, {"SocialModel"},   {"MomentModel"}, {"PlayerModel"},
    {"ActiveTaskModel"},           {"NewArenaModel"}, {"CallupModel"}, {"ResourceAnimController"},
};

constinit Row g_logout[] = {
    {"LoginModel"},       {"ShopModel"},        {"SocialModel"},         {"MomentModel"},
    {"ActiveTaskModel"},  {"CollectingModel"},  {"FlashCardModel"},      {"TalentModel"},
    {"CallupModel"},      {"CardCommentModel"}, {"DrawCardRecordModel"}, {"ResourceAnimController"},
    {"AchieveTaskModel"}, {"PvpSceneModel"},
};

// Those that need no place in the order.
std::vector<StartUp::Step>& OthersAtStart() {
  // Made on the first call, because a static object elsewhere may enter a step before a plain
  // global vector here would be constructed.
  static std::vector<StartUp::Step> steps;
  return steps;
}
std::vector<StartUp::Step>& OthersAtLogout() {
  static std::vector<StartUp::Step> steps;
  return steps;
}

void EnterStep(std::span<Row> rows, std::vector<StartUp::Step>& others, std::string_view name,
               StartUp::Step step) {
  // A second entry under a listed name replaces the first, while an unlisted name is added each
  // time and its step then runs as often.
  if (const auto row = std::ranges::find(rows, name, &Row::name); row != rows.end())
    row->step = step;
  else
    others.push_back(step);
}

/// One that fails neither stops the start nor keeps a player from logging out.
void TakeSteps(std::span<const Row> rows, const std::vector<StartUp::Step>& others) {
  for (const Row& row : rows)
    if (row.step) engine::Guard(row.name, row.step);
  for (const StartUp::Step step : others) engine::Guard("start or logout", step);
}

}  // namespace

void StartUp::Enter(std::string_view name, Step touch) {
  EnterStep(g_start, OthersAtStart(), name, touch);
}
void StartUp::EnterLogout(std::string_view name, Step clear) {
  EnterStep(g_logout, OthersAtLogout(), name, clear);
}

void StartUp::TouchSingletons() {
  TakeSteps(g_start, OthersAtStart());
}
void StartUp::ClearModels() {
  TakeSteps(g_logout, OthersAtLogout());
}

// Tells the truth only once all static objects are made. A name due in both tables, such as
// SocialModel, is listed once for each empty row.
std::vector<std::string_view> StartUp::Missing() {
  std::vector<std::string_view> names;
  for (const Row& row : g_start)
    if (!row.step) names.push_back(row.name);
  for (const Row& row : g_logout)
    if (!row.step) names.push_back(row.name);
  return names;
}

}  // namespace Game
