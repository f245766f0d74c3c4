/*
 * Turns the formulas of skill and talent rows into whole numbers, and these into coloured text.
 * Fill weighs the attack and sends each formula of a row through InColour, which calls Evaluate;
 * that parses the formula once, lets Bind supply the plain inputs, and reads the value without and
 * with the battle's changes. Both public classes forward to these shared templates. Skills alone
 * also get the standard attacks of player and equipment, and toCeil.
 */
#include "config/desc_expression.h"

#include <algorithm>
#include <cmath>

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/constant.h"
#include "foundation/expression.h"
#include "foundation/text_format.h"

namespace Game {

namespace {

template <class Record>
constexpr bool kIsSkill = std::is_same_v<Record, Cfg_SkillDefine_JsonData>;

// Tells a missing table from a missing row: the first throws, which Evaluate turns into a warning
// and a failed formula, while the second gives null, which Bind counts as 0.
template <class Reader>
const typename Reader::Row* Find(int id) {
  if (!Reader::template Get<Reader>()) throw std::runtime_error(Reader::FileName() + " is not loaded");
  return Reader::GetConfig(id);
}

// Text that is no number counts as 0, so a parameter left blank does not break the formula.
float Number(const std::string& text) {
  double number = 0;
  return engine::ParseText(text, number) ? static_cast<float>(number) : 0;
}

// Converting a float outside the range of int is undefined, so the value is clamped first. NaN
// would pass through the clamp and is caught before it.
int Whole(float value) {
  constexpr float kMost = 2147483520;  // the largest that fits
  return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value, -kMost, kMost));
}

template <class Record>
void Bind(Expression& formula, const DescParam<Record>& input) {
  // Not compiled for talents, so their formulas need neither of these two tables.
  if constexpr (kIsSkill<Record>) {
    const auto* player = Find<Cfg_PlayerLevel_JsonReader>(input.PlayerLv);
    const auto* equip = Find<Cfg_EquipLvUp_JsonReader>(
        Cfg_EquipLvUp_JsonReader::GetEquipLvUpId(input.CfgSkillDefine->skill_id, input.EquipLv));
    formula.Set("playerStdAtk", player ? static_cast<float>(player->playerStdAtk) : 0);
    formula.Set("equipStdAtk", equip ? static_cast<float>(equip->equipStdAtk) : 0);
  }
  for (const auto& [name, value] : {std::pair("attacker.curAtk", input.CurAtk),
                                    {"curHp", input.CurHp},
                                    {"maxHp", input.MaxHp},
                                    {"myTeam.avgInitAtk", input.MyAvgInitAtk},
                                    {"otherTeam.avgInitAtk", input.OtherAvgInitAtk},
                                    {"playerLv", input.PlayerLv},
                                    {"curMp", input.CurMp},
                                    {"maxMp", input.MaxMp}})
    formula.Set(name, static_cast<float>(value));
  formula.Set("A", Number(input.CfgSkillDefine->A));
  formula.Set("B", Number(input.CfgSkillDefine->B));
  formula.Set("C", Number(input.CfgSkillDefine->C));
  formula.Set("D", Number(input.CfgSkillDefine->D));
}

// Both results count only after true: a fault in the second reading leaves unchanged set and now
// as the caller had it.
template <class Record>
bool Evaluate(std::string_view text, const DescParam<Record>& input, int& now, int& unchanged) {
  // A row may use fewer formulas than it has places for, so an empty one fails without a warning.
  if (text.empty()) return false;
  try {
    ExpressionParser parser;
    bool is_live = false;  // the formula is read twice: without the battle's changes, and with them
    const auto add = [&](const char* name, const std::function<float()>& live, float neutral) {
      // The function is held by reference and lives in input, which outlasts the parser; neutral
      // is a parameter of add and must be copied.
      parser.AddConst(name, [&, neutral] { return is_live && live ? live() : neutral; });
    };
    const std::pair<const char*, const std::function<float()>&> multipliers[] = {
        {"Damage", input.Damage}, {"Energy", input.Energy}, {"Heal", input.Heal}, {"Shield", input.Shield}};
    for (const auto& [name, live] : multipliers) add(name, live, 1);
    add("cardsNowNum", input.CardsNowNum, 0);
    add("deadAtkCellsNum", input.DeadAtkCellsNum, 0);
    add("deadAllCellsNum", input.DeadAllCellsNum, 0);

    using Numbers = std::vector<float>;
    // Stacks do not look at is_live: both readings ask the same function, so a stack count by
    // itself does not colour a number. Without a function or an argument the count is 0.
    const auto add_stacks = [&](const char* name, const std::function<int(int)>& stacks) {
      parser.AddFunc(name, [&stacks](const Numbers& a) {
        return stacks && !a.empty() ? static_cast<float>(stacks(Whole(a[0]))) : 0;
      });
    };
    add_stacks("cardStateStack", input.FuncCardStateStack);
    add_stacks("cellStateStack", input.FuncCellStateStack);
    parser.AddFunc("toInt", [](const Numbers& a) { return a.empty() ? 0 : std::floor(a[0]); });
    // Only a lower bound: 0.4 becomes 1, while 3 stays 3.
    parser.AddFunc("toClamp", [](const Numbers& a) { return a.empty() ? 1 : std::max(a[0], 1.0f); });
    if (kIsSkill<Record>)
      parser.AddFunc("toCeil", [](const Numbers& a) { return a.empty() ? 0 : std::ceil(a[0]); });

    const auto formula = parser.EvaluateExpression(text);
    Bind(*formula, input);
    // A lowered number is rounded down, and with it the one that it is compared with.
    float multiplier = 1;
    // The first multiplier in the list that has a function and occurs in the formula decides the
    // rounding for both readings; with none it stays 1, which rounds up.
    for (const auto& [name, live] : multipliers) {
      if (!live || !parser.ContainsConst(name)) continue;
      multiplier = live();
      break;
    }
    // For 12.5 * Damage, a Damage of 1.1 gives 13.75 and 12.5, rounded up to 14 and 13; at 0.9 it
    // gives 11.25 and 12.5, rounded down to 11 and 12. The tolerance is relative, about 0.00012 at
    // 120, so float noise does not turn 120 into 121.
    const auto round = [&](float value) {
      const float nearest = std::round(value);  // 100 * 1.2 is a little more than 120 in single precision
      if (std::abs(value - nearest) <= std::abs(value) * 1e-6f) return Whole(nearest);
      return Whole(multiplier >= 1 ? std::ceil(value) : std::floor(value));
    };
    unchanged = round(formula->Value());
    // The unchanged value must be read before this switch, since from here on the constants return
    // the battle's values.
    is_live = true;
    now = round(formula->Value());
    return true;
  } catch (const std::exception& error) {
    engine::LogWarning("解析出错:{},{}", text, error.what());
    return false;
  }
}

// Compares the rounded numbers, so a change that rounding swallows stays uncoloured. A failed
// formula becomes empty text.
template <class Record>
std::string InColour(std::string_view text, const DescParam<Record>& input) {
  int now = 0, unchanged = 0;
  if (!Evaluate(text, input, now, unchanged)) return "";
  if (now == unchanged) return std::to_string(now);
  return fmt::format("<color={}>{}</color>",
                     now > unchanged ? Constant::COLOR_GREEN_16 : Constant::COLOR_RED_16, now);
}

// Takes input by value, because the weighted attack replaces CurAtk and must not reach the caller.
// A ratio of 1.5 turns 25 into 37. A failed formula still passes its empty text, so the later ones
// keep their places.
template <class Record, class... Formulas>
std::string Fill(const std::string& text, DescParam<Record> input, const Formulas&... formulas) {
  const float ratio = LoadConfigMgr::GetGlobalFloat("atkNowRatio", 1);
  input.CurAtk = Whole(std::floor(ratio * static_cast<float>(input.CurAtk)));
  return Format(text, InColour(formulas, input)...);
}

}  // namespace

// CfgSkillDefine must be set: it is followed here without a check, and again in Bind.
std::string SkillDescExpression::RunParameterExpr(const ExpressionParam& exprParam) {
  const auto& skill = *exprParam.CfgSkillDefine;
  return Fill(skill.skillDesc(), exprParam, skill.descPara1, skill.descPara2, skill.descPara3,
              skill.descPara4);
}
// Uses the same four formulas as the main text, so a place means the same number in both.
std::string SkillDescExpression::RunParameterExprExtra(const ExpressionParam& exprParam) {
  const auto& skill = *exprParam.CfgSkillDefine;
  return Fill(skill.skillDesc_extra(), exprParam, skill.descPara1, skill.descPara2, skill.descPara3,
              skill.descPara4);
}
// Does not go through Fill, so CurAtk is unweighted and the number can differ from the one in the
// whole text.
std::string SkillDescExpression::RunParameterExpr(std::string_view exprStr,
                                                  const ExpressionParam& exprParam) {
  return InColour(exprStr, exprParam);
}
bool SkillDescExpression::RunParameterExpNum(std::string_view aExpression, const ExpressionParam& exprParam,
                                             int& showVal, int& expVal) {
  return Evaluate(aExpression, exprParam, showVal, expVal);
}

// Talents have three formulas, where skills have four.
std::string TalentDescExpression::RunParameterExpr(const TalentExpressionParam& exprParam) {
  const auto& talent = *exprParam.CfgSkillDefine;
  return Fill(talent.desc(), exprParam, talent.descPara1, talent.descPara2, talent.descPara3);
}
// The row is needed even for a formula passed in, since Bind reads A to D from it.
std::string TalentDescExpression::RunParameterExpr(std::string_view exprStr,
                                                   const TalentExpressionParam& exprParam) {
  return InColour(exprStr, exprParam);
}
bool TalentDescExpression::RunParameterExpNum(std::string_view aExpression,
                                              const TalentExpressionParam& exprParam, int& showVal,
                                              int& expVal) {
  return Evaluate(aExpression, exprParam, showVal, expVal);
}

}  // namespace Game
