#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/base_model.h"

namespace Game {

/// Every kind of state that a battle knows, for the help dialog: `Singleton<BattleStatusModel>`.
class BattleStatusModel : public BaseModel {
 public:
  static constexpr const char* UIBattleStatusHelpItemPath = "UI_Battle_StatusHelpItem_Prefab";

  struct BattleStatus {
    int id = 0;  // the kind: `state_type` of the states' table
    std::string name;
    int value = 0;  // 1: the one that is on has a value
    std::string desc;
    std::string iconPath;
    bool isOn = false;  // some hero has it now
  };

  void Create();
  void Clear();
  /// Switches on what the heroes have now; switches nothing off.
  void CheckAllHeroStatus();
  void Refresh(int stateCfgId);
  void Reset();

  const std::vector<BattleStatus>& Get() const { return list_; }
  /// What is on comes first.
  const std::vector<BattleStatus>& GetBySort();

 private:
  std::vector<BattleStatus> list_;
  std::map<int, int> map_;  // kind to its first state
};

}  // namespace Game
