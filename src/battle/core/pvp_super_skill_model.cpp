/*
 * Holds the player's pending choice of heroes in two selections shared by the whole program, one
 * for the super skill and one for a card. A setter replaces a list whole, and a getter returns a
 * reference into it, so a later set or clear changes what the caller holds. SetRoleLayer and
 * ResetRoleLayer both walk the stored roles, which is why the layer has to be reset before the
 * roles are cleared or replaced; otherwise heroes stay lifted.
 */
#include "battle/core/pvp_super_skill_model.h"

#include "battle/core/pvp_card_controller.h"
#include "battle/core/stage.h"
#include "foundation/battle_end.h"

namespace Game {

namespace {

struct Selection {
  PvpSuperSkillModel::Roles roles, targets;

  void Clear() {
    roles.clear();
    targets.clear();
  }
  void Lift(bool lifted) const {
    // Targets are left out: a possible target is lifted only if it is among the roles too.
    for (const PVP::RolePtr& role : roles) PVP::Stage::Heroes().Lift(role, lifted);
  }
};

// There is one choice of each kind at a time.
Selection g_super, g_card;
PVP::SuperSkillPtr g_super_skill;

// The lists own their heroes through shared pointers; clearing them lets the heroes of a finished
// battle go.
const AtBattleEnd kForgetSuperSkill("PvpSuperSkillModel", PvpSuperSkillModel::ClearSelectSkill);
const AtBattleEnd kForgetCard("PvpDirectivitySkillModel", PvpDirectivitySkillModel::ClearSelectTragets);

/// While a target is chosen, no card can be played.
void Lift(const Selection& selection) {
  Hand().HideCardPower();
  selection.Lift(true);
}
void Drop(const Selection& selection) {
  Hand().CheckCardPower();
  selection.Lift(false);
}

}  // namespace

void PvpSuperSkillModel::SetSelectSkill(PVP::SuperSkillPtr skill) {
  g_super_skill = std::move(skill);
}
PVP::SuperSkillPtr PvpSuperSkillModel::GetSelectSkill() {
  return g_super_skill;
}
void PvpSuperSkillModel::SetSelectRoles(Roles roles) {
  g_super.roles = std::move(roles);
}
const PvpSuperSkillModel::Roles& PvpSuperSkillModel::GetSelectRoles() {
  return g_super.roles;
}
void PvpSuperSkillModel::SetSelectTargets(Roles targets) {
  g_super.targets = std::move(targets);
}
const PvpSuperSkillModel::Roles& PvpSuperSkillModel::GetSelectTargets() {
  return g_super.targets;
}
// Empties the targets along with the roles, but keeps the skill that is being aimed.
void PvpSuperSkillModel::ClearSetSelectRoles() {
  g_super.Clear();
}
void PvpSuperSkillModel::ClearSelectSkill() {
  g_super_skill = nullptr;
  g_super.Clear();
}

void PvpSuperSkillModel::SetRoleLayer() {
  Lift(g_super);
  // A live button would catch the touch meant for the hero under it.
  for (const PVP::RolePtr& role : g_super.roles) PVP::Stage::Heroes().EnableSuperSkillButton(role, false);
}
void PvpSuperSkillModel::ResetRoleLayer() {
  Drop(g_super);
  for (const PVP::RolePtr& role : g_super.roles) PVP::Stage::Heroes().EnableSuperSkillButton(role, true);
}

void PvpDirectivitySkillModel::SetSelectRoles(Roles roles) {
  g_card.roles = std::move(roles);
}
const PvpDirectivitySkillModel::Roles& PvpDirectivitySkillModel::GetSelectRoles() {
  return g_card.roles;
}
void PvpDirectivitySkillModel::SetSelectTargets(Roles targets) {
  g_card.targets = std::move(targets);
}
const PvpDirectivitySkillModel::Roles& PvpDirectivitySkillModel::GetSelectTargets() {
  return g_card.targets;
}
void PvpDirectivitySkillModel::ClearSelectTragets() {
  g_card.Clear();
}
void PvpDirectivitySkillModel::SetRoleLayer() {
  Lift(g_card);
}
void PvpDirectivitySkillModel::ResetRoleLayer() {
  Drop(g_card);
}

}  // namespace Game
