/*
 * Runs the clearing steps of a battle's end in the fixed order of one table. AtBattleEnd objects
 * enter their step by name; Run skips rows without one.
 */
#include "battle/core/battle_end.h"

#include "engine/core/log.h"

namespace Game {

namespace {

struct Row {
  std::string_view name;
  AtBattleEnd::Step clear = nullptr;
};

// constinit has the table ready before dynamic initialisation, so a static AtBattleEnd in another
// file can enter its step however early it is built.
constinit Row g_rows[] = {
    {"PvpCardModel"},
    {"UIAnims"},
    {"PVPCardSortController"},
    {"PvpNCardController"},
    {"HeroVoiceTipsController"},
    {"PvpSuperSkillModel"},
    {"PvpDirectivitySkillModel"},
    {"PvpInitCardController"},
    {"PvpHistoryCardController"},
    {"HeroChatTipsController"},
    {"PeakModel"},
    {"BattleStatusModel"},
    {"CollectingModel"},
    {"PvpCardController"},
    {"AudioMgr"},
};

}  // namespace

AtBattleEnd::AtBattleEnd(std::string_view name, Step clear) {
  for (Row& row : g_rows) {
    if (row.name != name) continue;
    row.clear = clear;
    return;
  }
  engine::LogError("{} has no place in the order of a battle's end", name);
}

void AtBattleEnd::Run() {
  for (const Row& row : g_rows)
    if (row.clear) row.clear();
}

}  // namespace Game
