// Whom a card or super skill may be aimed at, and how the stage marks them.

#include <algorithm>
#include <iterator>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"

namespace Game {

using PVP::CardType;
using PVP::RolePtr;
using PVP::Screen;
using PVP::Stage;

// Finds the kind of target the card has at this moment. The entries of MagicCardType are tried in
// their own order, and the first whose state is among the owner's buffs decides; later matches are
// not looked at. The card keeps its own Type when no entry matches, when its owner isn't found, or
// while the owner has an OwnTargets state.
CardType PvpSceneController::GetCardType(const PVP::Card& card) const {
  const RolePtr owner = Battle().GetRole(card.OwnerCellId);
  if (!owner || owner->GetStateTypeCount(PVP::StateType::OwnTargets) > 0) return card.Type;
  for (const auto& [state, kind] : card.MagicCardType)
    if (PvpBuffController::GetBuffsStateID(owner->Buffs, state)) return kind;
  return card.Type;
}

/// Whom a card of this kind, which belongs to hero `roleID`, may be played on.
static PvpSceneController::Roles TargetsOf(CardType ty, int roleID) {
  PvpSceneController::Roles found;
  const PVP::TeamPtr mine = Battle().GetMyTeam();
  const PVP::TeamPtr other = Battle().GetOtherTeam();
  // The lambdas below dereference both sides, so without a battle the result is simply empty.
  if (!mine || !other) return found;
  // While the other side has a Spotlight hero, `wanted` is ignored for that side, whichever kind
  // of card asks. My own side is filtered as usual, so AllTeamOne then gives my living heroes and
  // the opponents' Spotlight heroes.
  const auto add = [&](const PVP::TeamPtr& team, auto wanted) {
    // Whoever draws all blows is the only target of his side.
    if (const auto taunting = other->GetHasStateTypeRole(PVP::StateType::Spotlight, false);
        team == other && !taunting.empty())
      found.insert(found.end(), taunting.begin(), taunting.end());
    else
      std::ranges::copy_if(team->Roles, std::back_inserter(found),
                           [&](const RolePtr& role) { return wanted(*role); });
  };
  const auto anybody = [](const PVP::Role&) { return true; };
  const auto living = [](const PVP::Role& role) { return role.IsAlive(); };
  const auto fallen = [](const PVP::Role& role) { return !role.IsAlive(); };
  const auto friends = [&](const PVP::Role& role) { return role.IsAlive() && role.Id != roleID; };
  // In front stands the living opponent with the smallest Pos. With a fallen hero at 0 and living
  // ones at 2 and 3, the one at 2 is chosen: the fallen one doesn't count, and 3 has a living hero
  // before it.
  const auto first = [&](const PVP::Role& role) {
    return role.IsAlive() && std::ranges::none_of(other->Roles, [&](const RolePtr& each) {
             return each->IsAlive() && each->Pos < role.Pos;
           });
  };

  switch (ty) {
    case CardType::OtherOne:
      add(other, living);
      break;
    case CardType::MyOne:
      add(mine, living);
      break;
    case CardType::MyOneNoMe:
      add(mine, friends);
      break;
    case CardType::MyDieOne:
      add(mine, fallen);
      break;
    case CardType::MyOneIncludeDead:
      add(mine, anybody);
      break;
    case CardType::AllTeamOne:
      for (const PVP::TeamPtr& team : Battle().teamList) add(team, living);
      break;
    case CardType::MyOneOrOtherOneIncludeDead:
      for (const PVP::TeamPtr& team : Battle().teamList) add(team, anybody);
      break;
    case CardType::NotMyOne:
      add(other, living);
      add(mine, friends);
      break;
    case CardType::OtherFrontRow:
      add(other, first);
      break;
    // Kinds without a case, such as MySelf or OtherAll, give no targets here;
    // ShowSuerSkillTargetAction deals with those itself.
    default:
      break;
  }
  return found;
}

// Returns the targets whether it shows or hides them. An opponent with Spotlight gets `true` even
// when bIsShow is false, so hiding through this call leaves his mark on; HideAllHeroTargetAction
// is what passes `false` for him as well.
PvpSceneController::Roles PvpSceneController::ShowHeroTargetAction(CardType ty, int roleID, bool bIsShow,
                                                                   bool isSuerSkill) {
  const auto mark =
      isSuerSkill ? &PVP::HeroStage::SetHeroTargetEffectForSuperSkill : &PVP::HeroStage::SetHeroTargetEffect;
  const PVP::TeamPtr other = Battle().GetOtherTeam();
  const Roles targets = TargetsOf(ty, roleID);
  for (const RolePtr& role : targets) {
    if (other && role->TeamId == other->TeamId && role->GetStateTypeCount(PVP::StateType::Spotlight) > 0)
      Stage::Heroes().SetHeroTargetEffect(role, true);  // one always sees who draws all blows
    else
      (Stage::Heroes().*mark)(role, bIsShow);
  }
  return targets;
}

PvpSceneController::Roles PvpSceneController::ShowSuerSkillTargetAction(CardType ty, const RolePtr& role,
                                                                        bool bIsShow) {
  if (!role) return {};
  // For the kinds handled in the switch below this marks nobody and returns an empty list, so
  // MySelf ends with the caster alone.
  Roles found = ShowHeroTargetAction(ty, role->Id, bIsShow, true);
  const auto livingOf = [](const PVP::TeamPtr& team) {
    Roles living;
    if (team)
      std::copy_if(team->Roles.begin(), team->Roles.end(), std::back_inserter(living),
                   [](const RolePtr& each) { return each->IsAlive(); });
    return living;
  };
  switch (ty) {
    case CardType::MySelf:
      Stage::Heroes().SetHeroTargetEffectForSuperSkill(role, bIsShow);
      found.push_back(role);
      return found;
    // Spotlight doesn't narrow these kinds: every living opponent is returned, for OtherRandom
    // too. The effect is switched once by kind, not hero by hero.
    case CardType::OtherAll:
    case CardType::OtherRandom:
    case CardType::SkillAll:
      SuperSkillTargetEffect(ty, bIsShow);
      return livingOf(Battle().GetOtherTeam());
    case CardType::MyAll:
      SuperSkillTargetEffect(ty, bIsShow);
      return livingOf(Battle().GetMyTeam());
    default:
      return found;
  }
}

void PvpSceneController::SuperSkillTargetEffect(CardType ty, bool isShow) {
  Stage::Heroes().SuperSkillTargetEffect(ty, isShow);
}

void PvpSceneController::HeroTargetEffect(int pos, bool isShow) {
  if (pos < 0 || pos >= PVP::kHeroPlaces) {
    engine::LogWarning("HeroTargetEffect pos out of range! pos == {0}", pos);
    return;
  }
  for (const RolePtr& role : Battle().GetAllRoles())
    if (role->Pos == pos) Stage::Heroes().SetHeroTargetEffect(role, isShow);
}

// Goes through the heroes of both sides, fallen ones included, because some kinds of card mark the
// dead too. Group effects are switched off by the kind of each hero's super skill, and a hero may
// have none.
void PvpSceneController::HideAllHeroTargetAction() {
  for (const RolePtr& role : Battle().GetAllRoles()) {
    Stage::Heroes().SetHeroTargetEffect(role, false);
    if (role->SuperSkillData) SuperSkillTargetEffect(role->SuperSkillData->SuperSkillCardType, false);
  }
}

// Ends all aiming: the marks go first, then the layers and the choices held by the two skill
// models, and last the screens.
void PvpSceneController::ClearAllTargetAction() {
  HideAllHeroTargetAction();
  PvpSuperSkillModel::ResetRoleLayer();
  PvpDirectivitySkillModel::ResetRoleLayer();
  PvpDirectivitySkillModel::ClearSelectTragets();
  PvpSuperSkillModel::ClearSelectSkill();
  Stage::Screens().Close(Screen::SuperSkill);
  Stage::Screens().Close(Screen::DirectivitySkill);
}

void PvpSceneController::ShowRoleSuperSkillReady(std::string_view cellID) {
  if (const RolePtr role = Battle().GetRole(cellID)) Stage::Heroes().ShowReadySuperSkilFx(role, true);
}

// An empty cellID means all heroes of the other side; mine are left as they are. An ID that no
// hero has changes nothing, since the return comes before the loop is reached.
void PvpSceneController::HideRoleSuperSkillReady(std::string_view cellID) {
  if (!cellID.empty()) {
    if (const RolePtr role = Battle().GetRole(cellID)) Stage::Heroes().ShowReadySuperSkilFx(role, false);
    return;
  }
  if (const PVP::TeamPtr other = Battle().GetOtherTeam())
    for (const RolePtr& role : other->Roles) Stage::Heroes().ShowReadySuperSkilFx(role, false);
}

void PvpSceneController::HideAllHeroReadyEffect() {
  for (const RolePtr& role : Battle().GetAllRoles()) Stage::Heroes().HideAllFx(role);
}

void PvpSceneController::StopAllHeroChatTips() {
  Stage::Heroes().EndDialogue();  // or the next one would speak as soon as the first is silent
  for (const RolePtr& role : Battle().GetAllRoles()) Stage::Heroes().StopVoice(role);
}

// A null role is ignored, so the result of a GetRole lookup can be passed on unchecked.
void PvpSceneController::ShowOrHideHeroOptionBar(const RolePtr& role, bool isShow) {
  if (role) Stage::Heroes().ShowHeroBar(role, isShow);
}

}  // namespace Game
