#pragma once

#include <vector>

#include "battle/core/battle_types.h"
#include "battle/core/role.h"

namespace Game {

/// The super skill that the player aims, and the heroes lifted out of the darkened battle meanwhile: possible
/// targets and the caster.
class PvpSuperSkillModel {
 public:
  using Roles = std::vector<PVP::RolePtr>;
  using SuperSkill = PVP::SuperSkill;

  static void SetSelectSkill(PVP::SuperSkillPtr skill);
  static PVP::SuperSkillPtr GetSelectSkill();  // none while none is aimed
  static void SetSelectRoles(Roles roles);
  static const Roles& GetSelectRoles();
  static void SetSelectTargets(Roles targets);
  static const Roles& GetSelectTargets();
  static void ClearSetSelectRoles();
  static void ClearSelectSkill();
  static void SetRoleLayer();
  static void ResetRoleLayer();
};

/// The same for a card that needs a target.
class PvpDirectivitySkillModel {
 public:
  using Roles = std::vector<PVP::RolePtr>;

  static void SetSelectRoles(Roles roles);
  static const Roles& GetSelectRoles();
  static void SetSelectTargets(Roles targets);
  static const Roles& GetSelectTargets();
  static void ClearSelectTragets();
  static void SetRoleLayer();
  static void ResetRoleLayer();
};

}  // namespace Game
