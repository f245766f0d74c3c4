// What cards are worth with all states that act on them, and whether the player can still do anything: the
// part of PvpNCardController that shows nothing.

#include <algorithm>
#include <cmath>

#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "foundation/message_center.h"

namespace Game {

using PVP::StateType;

namespace {

/// What the keys make of a number of the card, those for its type and those for all types.
float Factor(const PVP::Card& card, std::initializer_list<std::string_view> keys) {
  // Each key is looked up twice, for the card's own type and for 0, which stands for all types.
  // Different lookups multiply instead of adding up: 0.5 from one and 0.2 from another give 1.5 *
  // 1.2 = 1.8. A sum below -1 is held at 0, so two strong reductions can't multiply into a gain.
  float product = 1;
  for (const std::string_view key : keys)
    for (const int type : {card.CfgSkillType, 0})
      product *= std::max(0.0f, 1 + PvpNCardController::GetBuffValue(card, StateType::AddSuffix(key, type)));
  return product;
}

bool CanUseSuperSkill(const PVP::Role& role) {
  return role.IsAngerFull() && role.CanActionSuperskill;
}

}  // namespace

// Adds the shares of the team, the hero and the card itself. Without a team the answer is 0 even
// if the card has states of its own; a missing hero only leaves out his share.
float PvpNCardController::GetBuffValue(const PVP::Card& card, std::string_view stateType) {
  const PVP::TeamPtr team = Battle().GetTeam(card.IsEnemy ? TeamType::Other : TeamType::My);
  if (!team) return 0;
  const RolePtr role = Battle().GetRole(card.OwnerCellId);
  return team->GetBuffValueAdd(stateType) + (role ? role->GetBuffValueAdd(stateType) : 0) +
         card.GetBuffValueAdd(stateType);
}

// Doubled works as a switch: one such state or three, the factor is 2.
float PvpNCardController::GetDamageBuffValue(const PVP::Card& card) {
  return Factor(card, {StateType::Damage, StateType::MoreDamage, StateType::Power}) *
         (card.GetStateTypeCount(StateType::Doubled) > 0 ? 2.0f : 1.0f);
}

float PvpNCardController::GetHealBuffValue(const PVP::Card& card) {
  return Factor(card, {StateType::Healing, StateType::Power});
}

float PvpNCardController::GetShieldBuffValue(const PVP::Card& card) {
  return Factor(card, {StateType::Shielding, StateType::Power});
}

int PvpNCardController::GetAtkValueAdd(int baseAtk, const PVP::Card& card) {
  return valueAddFunc(static_cast<float>(baseAtk), GetBuffValue(card, StateType::AttackShare),
                      GetBuffValue(card, StateType::Attack));
}

int PvpNCardController::GetAtkValueAdd(int baseAtk, const PVP::Role& role) {
  return valueAddFunc(static_cast<float>(baseAtk), role.GetBuffValueAdd(StateType::AttackShare),
                      role.GetBuffValueAdd(StateType::Attack));
}

int PvpNCardController::GetMaxHpValueAdd(int baseMaxHp, const PVP::Card& card) {
  return valueAddFunc(static_cast<float>(baseMaxHp), GetBuffValue(card, StateType::HealthShare),
                      GetBuffValue(card, StateType::Health));
}

int PvpNCardController::GetMaxHpValueAdd(int baseMaxHp, const PVP::Role& role) {
  return valueAddFunc(static_cast<float>(baseMaxHp), role.GetBuffValueAdd(StateType::HealthShare),
                      role.GetBuffValueAdd(StateType::Health));
}

// `a` is the base, `b` a share of it and `c` a flat addition that the share does not raise. With
// 101, 0.5 and 10 this is 1.5 * 101 = 151.5, then 161.5, rounded down to 161. The result never
// falls below 1, however large the reductions are.
int PvpNCardController::valueAddFunc(float a, float b, float c) {
  // Rounded after each step, as the server does: a fused one gives another whole number now and then.
#pragma clang fp contract(off)
  const float factor = b + 1;
  const float product = factor * a;
  return std::max(1, PVP::Whole(std::floor(product + c)));
}

float PvpNCardController::GetTiredValues() {
  return 1 - Battle().GetTiredRound() / 100;
}

// Sends nothing in the rival's turn or while a card is being played, so listeners hear of it only
// when the player could really act.
void PvpNCardController::DoEnableSkillAction() {
  if (!Battle().CheckTurnMe() || IsCardPlaying()) return;
  MessageCenter::DispatchMessage(PVP::CardEvent::EnableSkillActionEvent, CheckEnableSkillAction());
}

// Only yes or no matters here, so the hero's place is thrown away. The hand is looked at only when
// no hero is ready.
bool PvpNCardController::CheckEnableSkillAction() {
  int heroIndex = 0;
  return CheckEnableSuperSkillAction(heroIndex) || CheckEnableCardSkillAction();
}

// Reports the place of the first ready hero in the team's order. Go by the result and not by
// `heroIndex`, which is 0 when there is none.
bool PvpNCardController::CheckEnableSuperSkillAction(int& heroIndex) {
  heroIndex = 0;
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team) return false;
  for (const RolePtr& role : team->Roles) {
    if (!CanUseSuperSkill(*role)) continue;
    heroIndex = role->Pos;
    return true;
  }
  return false;
}

bool PvpNCardController::CheckEnableCardSkillAction() {
  // GetCards leaves out cards that are played but not yet taken by the server, so a card on its
  // way does not count as a move that is left.
  const PVP::Cards hand = Cards().GetCards(TeamType::My);
  return std::any_of(hand.begin(), hand.end(), [](const CardPtr& card) { return card->CanAcion; });
}

// The same test limited to certain types; with an empty list the answer is false.
bool PvpNCardController::CheckEnableCardSkillAction(std::span<const SkillType> skillTypes) {
  const PVP::Cards hand = Cards().GetCards(TeamType::My);
  return std::any_of(hand.begin(), hand.end(), [&](const CardPtr& card) {
    return card->CanAcion && std::find(skillTypes.begin(), skillTypes.end(),
                                       static_cast<SkillType>(card->CfgSkillType)) != skillTypes.end();
  });
}

bool PvpNCardController::CheckHaveOutlineFx(const CardPtr& card) {
  return card && PVP::Stage::Cards().HasOutline(card);
}

}  // namespace Game
