/*
 * Checks how the formulas in skill and talent texts become numbers. A formula draws on the card's
 * parameters, on the values in the input and on the level tables that the fixture fills in. A
 * value changed by the battle gets a colour, a name without a value counts as 0, and a formula
 * that cannot be parsed gives an empty text and a line in the log.
 */
#include "config/desc_expression.h"

#include <gtest/gtest.h>

#include "config/cfg_mgr.h"
#include "engine/core/log.h"
#include "foundation/tables.h"

namespace Game {
namespace {

/// Formulas over a card with A = 0.15, B = 2, an attack of 100 and 33 of 50 health.
class Descriptions : public testing::Test {
 protected:
  Descriptions() {
    CfgMgr& tables = Singleton<CfgMgr>::Ref();
    // The tables are shared by the whole program, so they are emptied before and after each test.
    tables.Clear();
    tables.Add("Cfg_PlayerLevel_Json.json",
               R"({"a": {"playerLv": 3, "needPlayerExp": 0, "unlockBattleItem": 0, "playerStdAtk": 7}})");
    tables.Add("Cfg_EquipLvUp_Json.json",
               R"({"a": {"id": 200102, "consumeId1": 0, "consumeNum1": 0, "consumeId2": 0, "consumeNum2": 0,
                   "equipStdAtk": 9, "hpMaxAdd": 0, "atkAdd": 0, "needCardTotalLevel": 0, "overflowLimit": 0}})");
    skill.skill_id = 2001;
    skill.A = "0.15";
    skill.B = "2";
    skill.C = "x";
    input.CfgSkillDefine = &skill;
    input.CurAtk = 100;
    input.CurHp = 33;
    input.MaxHp = 50;
    input.PlayerLv = 3;
    input.EquipLv = 2;
  }
  ~Descriptions() override { Singleton<CfgMgr>::Ref().Clear(); }

  Cfg_SkillDefine_JsonData skill;
  ExpressionParam input;
  engine::LogRecorder log;
};

TEST_F(Descriptions, ShowWhatTheBattleHasChanged) {
  struct Case {
    const char* formula;
    float damage;  // 0: no battle
    const char* text;
  };
  // Some rows by numbers: 0.15 * 33 = 4.95 shows as 5, while 7 from the player's level and 9 from
  // the equipment's make 16. A factor of 1.2 turns 100 into 120 in the colour for a rise. In the
  // row with the stacks, 3 comes from the function set below and the other two terms add 0.
  for (const Case& row : {Case{"", 0, ""},
                          {"attacker.curAtk*Damage", 0, "100"},
                          {"attacker.curAtk*Damage", 1.2f, "<color=#63b336>120</color>"},
                          {"attacker.curAtk*Damage", 0.5f, "<color=#b24034>50</color>"},
                          {"A*curHp", 0, "5"},
                          {"A*curHp*Damage", 0.9f, "4"},  // both numbers rounded down
                          {"toClamp(A)+toInt(B+0.9)+toCeil(B+0.1)", 0, "6"},
                          {"playerStdAtk+equipStdAtk", 0, "16"},
                          {"unknown+C+2", 0, "2"},
                          {"cardStateStack(3)+cellStateStack(4)+cardsNowNum", 0, "3"},
                          {"1/0", 0, "2147483520"}}) {
    // The function refers to the row of this pass and must not be called after it.
    input.Damage = row.damage ? [&] { return row.damage; } : ExpressionParam::Live();
    input.FuncCardStateStack = [](int state) { return state; };
    EXPECT_EQ(SkillDescExpression::RunParameterExpr(row.formula, input), row.text) << row.formula;
  }
  EXPECT_TRUE(log.Lines().empty());
  EXPECT_EQ(SkillDescExpression::RunParameterExpr("(A", input), "");
  EXPECT_TRUE(log.Has("解析出错:(A,"));
}

TEST_F(Descriptions, WeighTheAttackOfWholeTextsOnly) {
  CfgMgr& tables = Singleton<CfgMgr>::Ref();
  tables.Add("Cfg_GlobalConfig_Json.json", R"({"a": {"id": "atkNowRatio", "value": "0.505"}})");
  constexpr std::string_view text = "{0}/{1}/{2}{3}";
  Tables::Language = [&](std::string_view) { return Tables::Text{text, text, text, text}; };
  skill.skillDesc_language = skill.skillDesc_extra_language = "hit";
  skill.descPara1 = "attacker.curAtk";
  skill.descPara3 = "B";
  int now = 0, unchanged = 0;
  EXPECT_TRUE(SkillDescExpression::RunParameterExpNum(skill.descPara1, input, now, unchanged));
  EXPECT_EQ(now, 100);
  // The whole text weighs the attack: 100 * 0.505 = 50.5, shown as 50, while the single number
  // above stays 100. The empty second parameter leaves nothing between the slashes.
  EXPECT_EQ(SkillDescExpression::RunParameterExpr(input), "50//2");
  EXPECT_EQ(SkillDescExpression::RunParameterExprExtra(input), "50//2");

  Cfg_HeroTalent_JsonData talent;
  talent.desc_language = "hit";
  talent.descPara1 = "attacker.curAtk+playerStdAtk";  // talents know no such thing: 0
  // A talent fills three places, so {3} stays in the text, whereas a skill fills it too.
  EXPECT_EQ(TalentDescExpression::RunParameterExpr({.CfgSkillDefine = &talent, .CurAtk = 100}), "50//{3}");
  // The function refers to a local of this test, so it has to be taken back before that is gone.
  Tables::Language = nullptr;
}

}  // namespace
}  // namespace Game
