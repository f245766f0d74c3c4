/*
 * Keeps one shared entry for each row of the unlock table and tells which features have become
 * due. Init fills the list from the player's arena segment; later GetSystemOpen finds entries
 * still closed although their condition is now met, and Update marks them. Entries are shared
 * pointers, so that change also shows in lists handed out earlier.
 */
#include "lobby/unlock/system_open_model.h"

#include <algorithm>
#include <iterator>
#include <tuple>

#include "config/guide_tables.h"

namespace Game {

void SystemOpenModel::Init(int arenaSegment) {
  Clear();
  for (const auto& [id, row] : Cfg_SystemOpen_JsonReader::DataInFile())
    _systemOpenList.push_back(std::make_shared<SystemOpen>(
        SystemOpen{static_cast<EnumSystemID>(id), row.openCondition <= arenaSegment, &row}));
}

void SystemOpenModel::Clear() {
  _systemOpenList.clear();
  SystemOpenAnimList.clear();
  IsPlayingSystemOpen = false;
}

SystemOpenModel::SystemOpenPtr SystemOpenModel::Get(EnumSystemID id) const {
  const auto found = std::ranges::find(_systemOpenList, id, &SystemOpen::id);
  return found == _systemOpenList.end() ? nullptr : *found;
}

// After Init(3) a row with openCondition 4 is closed; asked with segment 4, this returns it each
// time until Update(id, true).
std::vector<SystemOpenModel::SystemOpenPtr> SystemOpenModel::GetSystemOpen(EnumTriggerLayer triggerLayer,
                                                                           int arenaSegment) const {
  std::vector<SystemOpenPtr> due;
  std::ranges::copy_if(_systemOpenList, std::back_inserter(due), [&](const SystemOpenPtr& entry) {
    return !entry->isOpen && entry->cfg->triggerLayer == static_cast<int>(triggerLayer) &&
           entry->cfg->openCondition <= arenaSegment;
  });
  std::ranges::sort(due, {}, [](const SystemOpenPtr& entry) {
    return std::tuple(entry->cfg->openCondition, entry->cfg->order, entry->id);
  });
  return due;
}

SystemOpenModel::SystemOpenPtr SystemOpenModel::Update(EnumSystemID id, bool isOpen) {
  SystemOpenPtr entry = Get(id);
  if (entry) entry->isOpen = isOpen;
  return entry;
}

}  // namespace Game
