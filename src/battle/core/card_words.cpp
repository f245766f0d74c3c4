/*
 * Writes the texts of cards and talents by filling their formulas with the numbers of the running
 * battle. NumbersOf gathers these from the card, its hero and the scene, and the Describe
 * functions pass them to the expression runner. A talent has no card, so one is made up for it and
 * takes the same path. Texts are built anew at each call and so follow the battle's state at that
 * moment.
 */
#include "battle/core/card_words.h"

#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/desc_expression.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "model/cards/card_model.h"

namespace Game {

namespace {

/// What the formulas of a card may ask for.
template <class Record>
DescParam<Record> NumbersOf(const PVP::CardPtr& card, const Record* record) {
  const PvpSceneModel& battle = Battle();
  const PVP::RolePtr hero = battle.GetRole(card->OwnerCellId);
  const auto equipment = hero ? hero->HaveEquip() : nullptr;
  // The hero may be missing; then attack and health count as 0 and the equipment level as 1.
  DescParam<Record> input;
  input.CfgSkillDefine = record;
  input.EquipLv = equipment ? equipment->lv : 1;
  input.CurAtk = hero ? PvpNCardController::GetAtkValueAdd(hero->Atk(), *card) : 0;
  input.CurHp = hero ? hero->CurHp : 0;
  input.MaxHp = hero ? hero->MaxHp() : 0;
  input.CurMp = battle.GetCurMp(true);
  input.MaxMp = battle.GetMaxMp(true);
  // Follows the owner of the card, not the player who reads it.
  input.PlayerLv = card->IsEnemy ? battle.GetOtherTeamLevel() : battle.GetMyTeamLevel();
  // Asked only by the formulas that need them.
  input.Damage = [card] { return PvpNCardController::GetDamageBuffValue(*card); };
  // The functions hold the card by shared pointer, so the made-up card of a talent lives as long
  // as they do.
  input.Energy = [card] { return PvpNCardController::GetEnergyBuffValue(*card); };
  input.Heal = [card] { return PvpNCardController::GetHealBuffValue(*card); };
  input.Shield = [card] { return PvpNCardController::GetShieldBuffValue(*card); };
  input.CardsNowNum = [] { return static_cast<float>(Cards().GetCards(PVP::TeamType::My).size()); };
  input.DeadAtkCellsNum = [&battle] { return static_cast<float>(battle.GetDeadAtkCellsNum(true)); };
  input.DeadAllCellsNum = [&battle] { return static_cast<float>(battle.GetDeadAllCellsNum()); };
  input.FuncCardStateStack = [card](int state) {
    return PvpBuffController::GetBuffsStateNum(card->Buffs, state);
  };
  input.FuncCellStateStack = [hero](int state) {
    return hero ? PvpBuffController::GetBuffsStateNum(hero->Buffs, state) : 0;
  };
  return input;
}

}  // namespace

std::string DescribeCard(const PVP::CardPtr& card) {
  return card && card->Cfg ? SkillDescExpression::RunParameterExpr(NumbersOf(card, card->Cfg))
                           : std::string();
}

std::string DescribeCardInFull(const PVP::CardPtr& card) {
  // Without an extra text the short one serves, which also turns a missing card into an empty
  // string.
  if (!card || !card->Cfg || card->Cfg->skillDesc_extra().empty()) return DescribeCard(card);
  return SkillDescExpression::RunParameterExprExtra(NumbersOf(card, card->Cfg));
}

std::string DescribeTalent(const PVP::RolePtr& role) {
  const auto* talent = role ? Cfg_HeroTalent_JsonReader::GetConfig(role->TalentID) : nullptr;
  return talent ? DescribeTalent(role, *talent) : std::string();
}

// Needs a role: unlike the overload above, it doesn't check for null.
std::string DescribeTalent(const PVP::RolePtr& role, const Cfg_HeroTalent_JsonData& talent) {
  // As if the hero played a card of that kind.
  const auto card = std::make_shared<PVP::Card>();
  card->OwnerCellId = role->CellId;
  // Lets effects that count per skill type apply to the talent's numbers.
  card->CfgSkillType = talent.dscParaType;
  card->IsEnemy = !Battle().IsMyTeam(role->TeamId);
  TalentExpressionParam input = NumbersOf(card, &talent);
  // Must follow NumbersOf, which gives 1 to a hero without equipment; talents count that as level
  // 0.
  if (!role->HaveEquip()) input.EquipLv = 0;
  return TalentDescExpression::RunParameterExpr(input);
}

std::string NameOfCard(const PVP::CardPtr& card) {
  if (!card || !card->Cfg) return {};
  // Level 1 shows the bare name; levels 2 and 3 both get a single plus.
  return card->Lv > 1 ? card->Cfg->name() + "+" : card->Cfg->name();
}

std::string PictureOfCard(const PVP::CardPtr& card) {
  if (!card || !card->Cfg) return {};
  const PVP::RolePtr hero = Battle().GetRole(card->OwnerCellId);
  return hero ? InCostume(card->Cfg->image, hero->Skin()) : card->Cfg->image;
}

}  // namespace Game
