/*
 * Runs the clean-up steps that classes enter through static objects: those for a battle's end in
 * the order of a fixed table, those for a new battle in the order they were entered. Guard wraps
 * each step separately.
 */
#include "foundation/battle_end.h"

#include <vector>

#include "engine/core/log.h"
#include "engine/core/signal.h"

namespace Game {

namespace {

struct BattleEndStep {
  std::string_view name;
  AtBattleEnd::Step clear = nullptr;
};

// The table is ready before any dynamic initialisation, so static AtBattleEnd objects in other
// source files can fill it in whatever order they are constructed. A row nobody has filled stays
// null and is skipped.
constinit BattleEndStep g_battle_end[] = {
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
    {"PvpCardController"},
    {"PvpSceneController"},
    {"AudioMgr"},
};

std::vector<AtBattleEnd::Step>& WhatNewBattlesForget() {
  // Made on first use, for the same reason.
  static std::vector<AtBattleEnd::Step> steps;
  return steps;
}

}  // namespace

AtBattleEnd::AtBattleEnd(std::string_view name, Step clear) {
  for (BattleEndStep& row : g_battle_end) {
    if (row.name != name) continue;
    row.clear = clear;
    return;
  }
  engine::LogError("{} has no place in the order of a battle's end", name);
}

/// One that fails keeps nobody in the battle.
void AtBattleEnd::Run() {
  for (const BattleEndStep& row : g_battle_end)
    if (row.clear) engine::Guard(row.name, row.clear);
}

AtNewBattle::AtNewBattle(AtBattleEnd::Step forget) {
  WhatNewBattlesForget().push_back(forget);
}

void AtNewBattle::Run() {
  for (const AtBattleEnd::Step forget : WhatNewBattlesForget()) engine::Guard("a new battle", forget);
}

}  // namespace Game
