/*
 * Keeps one entry per kind of state and marks the kinds that heroes have now. Create fills the
 * list from the states' table and then looks at the heroes. Refresh adds marks and leaves the
 * others alone, so Reset has to come first when a state may have gone.
 */
#include "battle/core/battle_status_model.h"

#include <algorithm>
#include <tuple>

#include "battle/core/pvp_scene_model.h"
#include "config/skill_tables.h"
#include "foundation/battle_end.h"
#include "foundation/singleton.h"

namespace Game {

static const AtBattleEnd kForgetBattleStatusModel("BattleStatusModel",
                                                  [] { Singleton<BattleStatusModel>::Ref().Clear(); });

void BattleStatusModel::Create() {
  Clear();
  for (const auto& [id, state] : Cfg_SkillState_JsonReader::DataInFile()) {
    // Several states may share a kind: the first row met gives name, text and icon. Kind 0 is left
    // out.
    if (state.state_type == 0 || !map_.emplace(state.state_type, id).second) continue;
    list_.push_back(
        {.id = state.state_type, .name = state.name(), .desc = state.desc(), .iconPath = state.icon});
  }
  CheckAllHeroStatus();
}

void BattleStatusModel::Clear() {
  list_.clear();
  map_.clear();
}

void BattleStatusModel::CheckAllHeroStatus() {
  for (const PVP::RolePtr& role : Battle().GetAllRoles())
    for (const PVP::StatePtr& buff : role->Buffs)
      if (!buff->Disable) Refresh(buff->StateCfgId);
}

void BattleStatusModel::Refresh(int stateCfgId) {
  const auto* state = Cfg_SkillState_JsonReader::GetConfig(stateCfgId);
  if (!state) return;
  for (BattleStatus& status : list_) {
    if (status.id != state->state_type) continue;
    status.isOn = true;
    // Stays 1 until Reset, even if a later state of this kind has no value.
    if (!state->state_value.empty()) status.value = 1;
  }
}

void BattleStatusModel::Reset() {
  for (BattleStatus& status : list_) {
    status.isOn = false;
    status.value = 0;
  }
}

const std::vector<BattleStatusModel::BattleStatus>& BattleStatusModel::GetBySort() {
  // Sorts the list itself, so Get shows this order afterwards too.
  std::stable_sort(list_.begin(), list_.end(), [](const auto& a, const auto& b) {
    return std::make_tuple(!a.isOn, a.id) < std::make_tuple(!b.isOn, b.id);
  });
  return list_;
}

}  // namespace Game
