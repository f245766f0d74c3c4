#include "foundation/start_up.h"

#include <iterator>
#include <span>

#include "engine/core/log.h"

namespace Game {

namespace {

struct Row {
  std::string_view name;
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

void EnterRow(std::span<Row> rows, std::string_view name, StartUp::Step step) {
  for (Row& row : rows) {
    if (row.name != name) continue;
    row.step = step;
    return;
  }
  engine::LogError("{} has no place in the order of start or logout", name);
}

}  // namespace

void StartUp::Enter(std::string_view name, Step touch) {
  EnterRow(g_start, name, touch);
}
void StartUp::EnterLogout(std::string_view name, Step clear) {
  EnterRow(g_logout, name, clear);
}

void StartUp::TouchSingletons() {
  for (const Row& row : g_start)
    if (row.step) row.step();
}
void StartUp::ClearModels() {
  for (const Row& row : g_logout)
    if (row.step) row.step();
}

std::vector<std::string_view> StartUp::Missing() {
  std::vector<std::string_view> names;
  for (const Row& row : g_start)
    if (!row.step) names.push_back(row.name);
  for (const Row& row : g_logout)
    if (!row.step) names.push_back(row.name);
  return names;
}

}  // namespace Game
