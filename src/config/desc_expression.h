#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "config/hero_tables.h"
#include "config/skill_tables.h"

// The texts of cards and talents: a row of a table holds a text with places for numbers, and a formula for
// each.
//
//   ExpressionParam input{.CfgSkillDefine = skill, .CurAtk = hero.attack, .MaxHp = hero.hpMax};
//   text = SkillDescExpression::RunParameterExpr(input);
//   // "造成<color=#63b336>24</color>点伤害"

namespace Game {

/// What the formulas may ask for. What a battle changes is a function; without one it counts as unchanged.
template <class Record>
struct DescParam {
  using Live = std::function<float()>;
  using Stacks = std::function<int(int state)>;

  const Record* CfgSkillDefine = nullptr;
  int SkillLv = 0;
  int CurAtk = 0;  // the owner's
  int MyAvgInitAtk = 0, OtherAvgInitAtk = 0;
  int CurHp = 0, MaxHp = 0;
  Live Damage, Heal, Shield, Energy;  // multipliers of the card
  int PlayerLv = 0, EquipLv = 0;
  int CurMp = 0, MaxMp = 0;
  Live CardsNowNum, DeadAtkCellsNum, DeadAllCellsNum;
  Stacks FuncCardStateStack, FuncCellStateStack;  // of a state on the card, on its owner
};
using ExpressionParam = DescParam<Cfg_SkillDefine_JsonData>;
using TalentExpressionParam = DescParam<Cfg_HeroTalent_JsonData>;

class SkillDescExpression {
 public:
  /// The card's text. Numbers that the battle has raised are green, lowered ones red.
  static std::string RunParameterExpr(const ExpressionParam& exprParam);
  /// Its second text.
  static std::string RunParameterExprExtra(const ExpressionParam& exprParam);
  /// One formula's number, in its colour; empty when it has none.
  static std::string RunParameterExpr(std::string_view exprStr, const ExpressionParam& exprParam);
  /// The number now and the one that the battle has not changed. False, with a warning, when the formula is
  /// broken. Takes the attack as it is, while whole texts first weigh it with the setting "atkNowRatio".
  static bool RunParameterExpNum(std::string_view aExpression, const ExpressionParam& exprParam, int& showVal,
                                 int& expVal);
};

/// The same for talents.
class TalentDescExpression {
 public:
  static std::string RunParameterExpr(const TalentExpressionParam& exprParam);
  static std::string RunParameterExpr(std::string_view exprStr, const TalentExpressionParam& exprParam);
  static bool RunParameterExpNum(std::string_view aExpression, const TalentExpressionParam& exprParam,
                                 int& showVal, int& expVal);
};

}  // namespace Game
