/*
 * Pins down the formula language, oddities included: what a formula computes, which ones are
 * refused with which words, and how callers add constants and functions. Eval goes from text to
 * number in one call, while EvaluateExpression returns a parsed formula whose parameters can be
 * set and whose Value can be asked for repeatedly.
 */
#include "foundation/expression.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

using namespace Game;

constexpr float kInfinity = std::numeric_limits<float>::infinity();

TEST(Expression, Computes) {
  struct Case {
    const char* formula;
    float result;
  };
  // Powers group from the right, 2^(3^2) = 512, and bind tighter than a leading minus. A missing
  // operand and an unknown name count as 0, and round takes halves to the even number. A function
  // needs its exact case and no space before the bracket: otherwise what stands before it is
  // dropped, so `sqrt (16)` is 16.
  for (const Case& row : {Case{"2+3*4", 14},
                          {"(2+3)*4", 20},
                          {"2^3^2", 512},
                          {"-2^2", -4},
                          {"10/2/5", 1},
                          {"8/2*3", 12},
                          {"3-", 3},
                          {"-", 0},
                          {"2*(-3)", -6},
                          {"-3*2", -6},
                          {"2^(-1)", 0.5f},
                          {"1e3", 1000},
                          {"max(3, 7)+1", 8},
                          {"(4,5)", 4},
                          {"round(2.5)", 2},
                          {"round(3.5)", 4},
                          {"sqrt(16)", 4},
                          {"sqrt (16)", 16},
                          {"Sqrt(16)", 16},
                          {"2(3)", 3},
                          {"5/0", kInfinity},
                          {"min(2,(1+1)*3)", 2},
                          {"atan2(1,1)*4", 3.1415927f},
                          {"10-(2-(3-4))-1", 6},
                          {"floor(-1.5)", -2},
                          {"$a+\u00a7b", 0},
                          {"inf+nan", 0},  // names like others
                          {"PI", 3.1415927f}})
    EXPECT_FLOAT_EQ(ExpressionParser::Eval(row.formula), row.result) << row.formula;
}

TEST(Expression, RefusesWhatItCannotRead) {
  struct Case {
    const char* formula;
    const char* complaint;
  };
  // A minus right after an operator is refused, though `2*(-3)` works; `1e-3` fails likewise,
  // while `1e3` is a number.
  for (const Case& row : {Case{"2*-3", "Reached unexpected end within the parsing tree"},
                          {"2^-1", "Reached unexpected end within the parsing tree"},
                          {"1e-3", "Reached unexpected end within the parsing tree"},
                          {"1+2)", "Reached unexpected end within the parsing tree"},
                          {"x y", "Reached unexpected end within the parsing tree"},
                          {"()", "Bracket not closed!"},
                          {"(1+2", "Bracket not closed!"},
                          {"&7;", "Can't parse substitude token"},
                          {"(&0;)", "Can't parse substitude token"}}) {  // names itself
    try {
      ExpressionParser::Eval(row.formula);
      ADD_FAILURE() << row.formula;
    } catch (const ExpressionParser::ParseException& error) {
      EXPECT_STREQ(error.what(), row.complaint) << row.formula;
    }
  }
  // Parsing a lone slash succeeds; the failure comes when the value is asked for.
  const auto nothing = ExpressionParser().EvaluateExpression("/");
  EXPECT_THROW(nothing->Value(), std::runtime_error);
}

TEST(Expression, NamesConstantsAndFunctionsComeFromTheCaller) {
  ExpressionParser parser;
  float damage = 10;
  parser.AddConst("Damage", [&] { return damage; });
  parser.AddFunc("toCeil", [](const std::vector<float>& a) { return std::ceil(a.at(0)); });
  EXPECT_FALSE(parser.ContainsConst("Damage"));
  const auto formula = parser.EvaluateExpression("toCeil(attacker.curAtk*A/100)+attacker.curAtk+Damage");
  EXPECT_TRUE(parser.ContainsConst("Damage"));
  // `attacker.curAtk` stands twice but counts once, `A` is the other, and Damage is a constant. A
  // constant is listed in the parser after a formula has used it, not when it is added.
  EXPECT_EQ(formula->Parameters.size(), 2u);
  formula->Set("attacker.curAtk", 33);
  formula->Set("A", 10);
  formula->Set("B", 1);  // not in the formula
  // 33 * 10 / 100 = 3.3 is rounded up to 4. Damage is asked for anew with each Value, so 47
  // becomes 57 below without another parse.
  EXPECT_FLOAT_EQ(formula->Value(), 4 + 33 + 10);
  damage = 20;
  EXPECT_FLOAT_EQ(formula->Value(), 4 + 33 + 20);
}

}  // namespace
