/*
 * Feeds small JSON tables to the shared CfgMgr and checks what the readers make of them, from
 * parsing rules up to lookups that join several tables. A test hands member lists to Load, which
 * completes them through Row and adds them under the reader's file name; the static reader
 * functions then answer from that shared manager. Lookups that cross tables need every table
 * involved to be loaded first, so the order of the Load calls matters. Faults in the data show up
 * in the recorded log, which many tests check along with the values.
 */
#include <gtest/gtest.h>

#include "config/cfg_mgr.h"
#include "config/guide_tables.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/settings_tables.h"
#include "config/shop_tables.h"
#include "config/skill_tables.h"
#include "config/skin_tables.h"
#include "config/task_tables.h"
#include "config/word_tables.h"
#include "engine/core/log.h"
#include "model/player/player_model.h"

namespace Game {
namespace {

/// A row with every number that its table wants, and what the test says of it.
template <class Data>
std::string Row(std::string_view members) {
  // The zeros come from the reflected field list, so a new number in a table needs no change in
  // the tests. Only Int32 and Float fields are filled; texts and lists stay absent, which lets a
  // test check how their absence is treated. The quotes around the searched name keep "id" from
  // matching inside "hero_id".
  std::string row = "{";
  for (const engine::FieldInfo& field : Data::StaticClass().fields) {
    const bool is_number = field.type->kind == engine::Kind::Int32 || field.type->kind == engine::Kind::Float;
    if (is_number && members.find('"' + std::string(field.name) + '"') == members.npos)
      row += '"' + std::string(field.name) + "\":0,";
  }
  // Each filled number brings its own trailing comma, so members must not be empty, or the object
  // would end in a comma. For the tutorial table, "id":1 becomes an object with zeros for the
  // other numbers and "id":1 at its end.
  return row + std::string(members) + "}";
}

// The manager is a singleton that outlives each test, so it is emptied before and after; otherwise
// rows of one test would answer lookups in the next. The log recorder is created anew with each
// fixture, so counts start at zero for each test.
class TablesTest : public testing::Test {
 protected:
  TablesTest() { tables.Clear(); }
  ~TablesTest() override { tables.Clear(); }

  template <class Reader>
  void Load(std::initializer_list<std::string_view> rows) {
    // The length of the text so far names each row: the first gets "r1", as only the brace is
    // there, and later ones get larger numbers because the text only grows. The names are thus
    // unique but carry no meaning; readers find rows by their key member. The same length test
    // leaves out the comma before the first row.
    std::string json = "{";
    for (std::string_view row : rows)
      json += (json.size() > 1 ? "," : "") + ("\"r" + std::to_string(json.size()) + "\":") +
              Row<typename Reader::Row>(row);
    tables.Add(Reader::FileName(), json + "}");
  }
  CfgMgr& tables = Singleton<CfgMgr>::Ref();
  engine::LogRecorder log;
};

struct ReaderCase {
  const char* name;
  const char* rows;  // of the tutorial table, without the members that every row needs
  // Zero differs from -1: an empty object is a valid table without rows, while -1 means that
  // GetFile returns null.
  int loaded;        // -1: the table is left out
};

class ReaderRules : public TablesTest, public testing::WithParamInterface<ReaderCase> {};

TEST_P(ReaderRules, Hold) {
  std::string json = GetParam().rows;
  const std::string numbers =
      R"("type":0,"emotionAlignment":0,"time":0,"moveDirection":0,"arrowDirection":0)";
  // Each '@' becomes the five numbers a tutorial row needs besides its id, so a case can break one
  // thing and keep the rest valid. The search restarts at the front each time and ends because the
  // inserted text holds no '@'.
  for (size_t at = json.find('@'); at != json.npos; at = json.find('@')) json.replace(at, 1, numbers);
  tables.Add("Cfg_Tutorial_Json.json", json);
  const auto file = tables.GetFile("Cfg_Tutorial_Json.json");
  EXPECT_EQ(file != nullptr, GetParam().loaded >= 0);
  // The row count is read only for a table that was accepted; for a refused one the null file and
  // the log line are the whole result.
  if (file) EXPECT_EQ(static_cast<int>(Cfg_Tutorial_JsonReader::DataInFile().size()), GetParam().loaded);
  EXPECT_EQ(log.Has("无效的Json: Cfg_Tutorial_Json.json"), GetParam().loaded < 0);
}

// One bad row refuses the whole table, not just that row. RepeatedKey has distinct JSON names "a"
// and "b" but the same id, so it is the id that must be unique. UnknownMember shows that a member
// without a field is skipped, even when it holds nested values.
INSTANTIATE_TEST_SUITE_P(
    Tables, ReaderRules,
    testing::Values(ReaderCase{"Empty", "{}", 0}, ReaderCase{"Two", R"({"a":{"id":1,@},"b":{"id":2,@}})", 2},
                    ReaderCase{"MissingNumber", R"({"a":{"id":1}})", -1},
                    ReaderCase{"TextForNumber", R"({"a":{"id":"1",@}})", -1},
                    ReaderCase{"NumberForText", R"({"a":{"id":1,@,"emotionIcon":5}})", -1},
                    ReaderCase{"NullText", R"({"a":{"id":1,@,"emotionIcon":null}})", -1},
                    ReaderCase{"WrongListMember", R"({"a":{"id":1,@,"position":[1,"2"]}})", -1},
                    ReaderCase{"RepeatedKey", R"({"a":{"id":1,@},"b":{"id":1,@}})", -1},
                    ReaderCase{"UnknownMember", R"({"a":{"id":1,@,"other":{"x":[]}}})", 1},
                    ReaderCase{"RowIsNoObject", R"({"a":5})", -1}, ReaderCase{"TopIsList", "[]", -1},
                    ReaderCase{"CutShort", R"({"a":{"id":1,)", -1}, ReaderCase{"NoJson", "<html>", -1}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(TablesTest, CutsNumbersTowardZeroAndTellsAbsentListsFromEmptyOnes) {
  // The id 2.9 is cut to 2, which is the key looked up below, and -2.9 gives -2 where rounding
  // down would give -3. The row with id 2 comes before id 1 on purpose, so that sorting by key
  // would be noticed.
  Load<Cfg_Tutorial_JsonReader>({R"("id":2.9,"moveDirection":-2.9,"time":0.5,"param":[])", R"("id":1)"});
  const auto* row = Cfg_Tutorial_JsonReader::GetConfig(2);
  ASSERT_TRUE(row);
  EXPECT_EQ(row->moveDirection, -2);
  EXPECT_FLOAT_EQ(row->time, 0.5f);
  EXPECT_TRUE(IsGiven(row->param));
  EXPECT_FALSE(IsGiven(row->position));
  EXPECT_EQ(Cfg_Tutorial_JsonReader::DataInFile().begin()->first, 2);  // the order of the file
}

TEST_F(TablesTest, LeavesOutRowsWithoutTheirTextKey) {
  // Five rows go in and four remain, since the second has no id; unlike a missing number, a
  // missing text key costs only its own row.
  Load<Cfg_GlobalConfig_JsonReader>({R"("id":"maxReconnectNum","value":"9")", R"("value":"1")",
                                     R"("id":"word","value":"abc")", R"("id":"list","value":"5;x;7")",
                                     R"("id":"blank","value":";")"});
  EXPECT_EQ(Cfg_GlobalConfig_JsonReader::DataInFile().size(), 4u);
  EXPECT_FALSE(LoadConfigMgr::GetGlobalConfig("maxreconnectnum"));
  EXPECT_EQ(LoadConfigMgr::GetGlobalInt("maxReconnectNum", 3), 9);
  // The fallback 3 is for absent settings only. A setting that is present but is no number gives
  // 0, and in a list each bad or empty part gives 0 in its place, so ";" yields two zeros.
  EXPECT_EQ(LoadConfigMgr::GetGlobalInt("word", 3), 0);
  EXPECT_EQ(LoadConfigMgr::GetGlobalInts("list"), (std::vector{5, 0, 7}));
  EXPECT_EQ(LoadConfigMgr::GetGlobalInts("blank"), (std::vector{0, 0}));
  static int runs = 0;  // each needs a setting of which the program has not complained yet
  const std::string missing = "no such setting " + std::to_string(++runs);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(LoadConfigMgr::GetGlobalInt(missing, 3), 3);
  EXPECT_TRUE(log.Has(missing));
  // Three lookups of the same absent setting give one warning. The count covers the whole test, so
  // neither the dropped row nor the unreadable "abc" may have logged a warning of its own.
  EXPECT_EQ(log.Count(engine::LogLevel::Warning), 1);
}

TEST_F(TablesTest, AReloadReplacesReadersWhileOldRecordsStayReadable) {
  Load<Cfg_HeroStory_JsonReader>({R"("id":10010,"desc_language":"old")"});
  // This plain pointer is held across the Clear and the reload, as a caller might do. Its record
  // must stay readable although the manager has let go of the table.
  const auto* old_row = Cfg_HeroStory_JsonReader::GetConfig(10010);
  const auto old_file = tables.GetFile("Cfg_HeroStory_Json.json");
  tables.Clear();
  EXPECT_FALSE(Cfg_HeroStory_JsonReader::GetConfig(10010));
  Load<Cfg_HeroStory_JsonReader>({R"("id":10010,"desc_language":"new")"});
  // The old reader shows no rows any more while old_row can still be read, so a record must not
  // depend on its reader's row table to stay alive.
  EXPECT_EQ(static_cast<Cfg_HeroStory_JsonReader&>(*old_file).Rows().size(), 0u);
  EXPECT_EQ(old_row->desc_language, "old");
  EXPECT_EQ(Cfg_HeroStory_JsonReader::GetConfig(10010)->desc_language, "new");
}

TEST_F(TablesTest, DoublesTheSizeTagsOfTexts) {
  // Only a size tag with a number changes: 20 becomes 40, and 7 becomes 14, which also makes the
  // text longer. Closing tags and "size=x" pass through as they are.
  EXPECT_EQ(CfgFileBase::ReplaceRichTextFontSize("<size=20>a<size=7>b</size> <size=x>"),
            "<size=40>a<size=14>b</size> <size=x>");
  EXPECT_EQ(CfgFileBase::ReplaceRichTextFontSize("plain"), "plain");
}

TEST_F(TablesTest, FindsForbiddenWords) {
  // The empty and the absent filter must match nothing; if they counted as words, the clean name
  // "ab" would fail below.
  Load<Cfg_NameFilter_JsonReader>({R"("id":1,"filter":"aBc")", R"("id":2,"filter":"xyz")",
                                   R"("id":3,"filter":"")", R"("id":4,"filter":"坏人")", R"("id":5)"});
  auto* filter = Cfg_NameFilter_JsonReader::Get<Cfg_NameFilter_JsonReader>();
  ASSERT_TRUE(filter);
  // CheckName ignores both case and spaces, so "A b C" hits "aBc". Replace ignores case but not
  // spaces, which is why "x y z" passes there.
  EXPECT_FALSE(filter->CheckName("A b C"));
  EXPECT_TRUE(filter->CheckName("ab"));
  struct Case {
    const char *text, *masked;
    bool hit;
  };
  // An ASCII letter is masked by one sign, but each of the two characters of "坏人" by two, giving
  // four; the mask follows neither the character count nor the six UTF-8 bytes. Without a hit,
  // masked still receives the full text.
  for (const Case& row :
       {Case{"xyz", "***", true}, Case{"aXYZb", "a***b", true}, Case{"x y z", "x y z", false},
        Case{"大坏人A", "大****A", true}, Case{"", "", false}}) {
    std::string masked;
    EXPECT_EQ(Cfg_NameFilter_JsonReader::Replace(row.text, masked, '*'), row.hit) << row.text;
    EXPECT_EQ(masked, row.masked);
  }
}

TEST_F(TablesTest, HeroesKnowTheirSkillsLevelsAndTalents) {
  // Hero 1001 has a derived skill that is listed only when the flag is true, after the hero's own
  // skills. The two rarities, 4 and 2, serve the talent costs at the end of this test.
  Load<Cfg_Hero_JsonReader>({R"("hero_id":1001,"rare":4,"skills":"1001;1002","derivedSkill":"3001")",
                             R"("hero_id":1002,"rare":2,"skills":"","skillUnlockLv":"5")"});
  EXPECT_EQ(Cfg_Hero_JsonReader::GetOwerSkillIDList(1001, true), (std::vector{1001, 1002, 3001}));
  EXPECT_EQ(Cfg_Hero_JsonReader::GetOwerSkillIDList(1001, false), (std::vector{1001, 1002}));
  EXPECT_TRUE(Cfg_Hero_JsonReader::GetOwerSkillIDList(9, true).empty());

  // The ids are hero_id * 100 + heroLv, so hero 1001 at level 2 has 100102. The highest level
  // comes first in the file, so taking the last row as the maximum would give 2 instead of 10.
  Load<Cfg_HeroLvUp_JsonReader>(
      {R"("id":100110,"hero_id":1001,"heroLv":10)", R"("id":100102,"hero_id":1001,"heroLv":2)"});
  EXPECT_EQ(Cfg_HeroLvUp_JsonReader::Get<Cfg_HeroLvUp_JsonReader>()->GetHeroMaxLv(1001), 10);
  EXPECT_EQ(Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(1001, 2)->heroLv, 2);
  EXPECT_FALSE(Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(1001, 3));

  Load<Cfg_SkillDefine_JsonReader>({R"("skill_id":1001,"skill_type":2)", R"("skill_id":100,"skill_type":2)",
                                    R"("skill_id":4001,"skill_type":2)",
                                    R"("skill_id":4002,"skill_type":7)"});
  // The talent's own skill text is empty, and its list starts with the hero's skills 1001 and
  // 1002, then adds the talent's derived ones. The hero's derived 3001 is not part of it.
  Load<Cfg_HeroTalent_JsonReader>({R"("id":1,"heroId":1001,"skill":"","derivedSkill":"4001;4002;1005")"});
  EXPECT_EQ(Cfg_HeroTalent_JsonReader::GetSkillList(1), (std::vector{1001, 1002, 4001, 4002, 1005}));
  struct Case {
    const char* skill;
    bool granted;
  };
  // Only 4001 is granted: it is among the talent's derived skills and has type 2. 4002 is listed
  // too but has type 7, and 1001 is the hero's own. "100" is defined with type 2 but appears only
  // as the start of longer ids such as 1005, so ids must match whole.
  for (const Case& row :
       {Case{"4001", true}, Case{"4002", false}, Case{"1001", false}, Case{"100", false}, Case{"", false}}) {
    const Cfg_HeroTalent_JsonData* talent = nullptr;
    EXPECT_EQ(Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill(row.skill, 1001, talent), row.granted)
        << row.skill;
    EXPECT_EQ(talent != nullptr, row.granted);
  }

  Load<Cfg_HeroTalentConsume_JsonReader>(
      {R"("count":1,"goldCardConsume":30,"silverCardConsume":20,"bronzeCardConsume":10)"});
  // The cost depends on the hero's rarity: 1001 with rarity 4 pays nothing, 1002 with rarity 2
  // pays the silver 20, and the unknown hero 77 pays the bronze 10.
  EXPECT_EQ(Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(1, 1001), 0);
  EXPECT_EQ(Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(1, 1002), 20);
  EXPECT_EQ(Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(1, 77), 10);
}

TEST_F(TablesTest, EffectsComeInTheVariantOfTheSkin) {
  Load<Cfg_HeroSkin_JsonReader>(
      {R"("id":10010,"heroId":1001)", R"("id":10011,"heroId":1001,"skillIndex":1)",
       R"("id":10012,"heroId":1001,"skillIndex":2,"skillIndex1":3,"skillIndex2":4)"});
  EXPECT_EQ(Cfg_HeroSkin_JsonReader::Get<Cfg_HeroSkin_JsonReader>()->GetHeroSkins(1001).size(), 3u);
  struct Case {
    int skin;
    std::vector<std::string> names;
    int state;
    const char* chosen;
  };
  // Skin 10011 has skillIndex 1 and takes the second name; skin 0 and the unknown 77 take the
  // first. For 10012 index 2 lies beyond the two names, and the result is the first name with its
  // S and X numbers set to 3 and 4. State 0 inserts "T1", one more than the state, while -1
  // inserts nothing.
  for (const Case& row :
       {Case{10011, {"A", "B"}, -1, "B"}, Case{0, {"A", "B"}, -1, "A"}, Case{10011, {}, 0, ""},
        Case{10012, {"Char_H12_S1_X1_Hit", "B"}, -1, "Char_H12_S3_X4_Hit"},
        Case{0, {"Char_H12_S1_X1_Hit"}, 0, "Char_H12_S1_X1_T1_Hit"}, Case{77, {"A", "B"}, -1, "A"}})
    EXPECT_EQ(Cfg_HeroSkin_JsonReader::FindVariant(row.skin, row.names, row.state), row.chosen);
}

TEST_F(TablesTest, ItemsAreFoundByWhatTheyGive) {
  Load<Cfg_Item_JsonReader>({R"("itemId":5,"itemType":12,"para1":1001)",
                             R"("itemId":6,"itemType":3,"para1":1001)",
                             R"("itemId":7,"itemType":3,"para1":1001)",
                             R"("itemId":8,"itemType":16,"para1":9,"beginDate":2000000000)",
                             R"("itemId":9,"itemType":6,"para1":1001)"});
  // Nothing has been looked up yet, so the clash of items 6 and 7 must be reported while the table
  // loads. The first of them keeps the hero, as the next line shows.
  EXPECT_TRUE(log.Has("Item Config Error! hero item6 and item7 has the same para1:1001"));
  EXPECT_EQ(Cfg_Item_JsonReader::GetItemDataFromHeroCfgId(1001)->itemId, 6);
  EXPECT_EQ(Cfg_Item_JsonReader::GetItemDataFromBattleItemCfgId(1001)->itemId, 9);
  EXPECT_EQ(Cfg_Item_JsonReader::GetConfigByParam(1001)->itemId,
            6);  // the card, not the talent stone before it
  EXPECT_EQ(Cfg_Item_JsonReader::GetItemCountByType(ItemType::FlashCard, false), 1);
  EXPECT_TRUE(Cfg_Item_JsonReader::IsBeginData(6, 1));
  EXPECT_FALSE(Cfg_Item_JsonReader::IsBeginData(8, 1));

  // The award names items of the table loaded above. Its first slot is empty, which does not end
  // the list, and item 8 with its far beginDate gives no line. What remains is two of item 7,
  // checked as 7 * 10 + 2 = 72.
  Load<Cfg_Award_JsonReader>({R"("id":1,"itemId2":7,"itemNum2":2,"itemId4":8,"itemNum4":1)"});
  const auto lines = Cfg_Award_JsonReader::BuildAwardItemList(1);
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_EQ(lines[0].id * 10 + lines[0].num, 72);
  EXPECT_TRUE(Cfg_Award_JsonReader::BuildAwardItemList(3).empty());
  EXPECT_TRUE(log.Has("3 is not exsit in award table."));

  // The ids are equipId * 100 + level, so equip 10 reaches level 10 through id 1010, although that
  // row is not the last. Level 6 would be id 1006, which the log message names.
  Load<Cfg_EquipLvUp_JsonReader>({R"("id":1001)", R"("id":1010)", R"("id":1005)"});
  EXPECT_EQ(Cfg_EquipLvUp_JsonReader::Get<Cfg_EquipLvUp_JsonReader>()->GetEquipMaxLv(10), 10);
  EXPECT_FALSE(Cfg_EquipLvUp_JsonReader::GetData(10, 6));
  EXPECT_TRUE(log.Has("equipId:10, lv:6, id:1006 not found!"));

  // Both levels unlock item 9, and the lower one wins although it comes later; the message lists
  // them in file order.
  Load<Cfg_PlayerLevel_JsonReader>(
      {R"("playerLv":5,"unlockBattleItem":9)", R"("playerLv":3,"unlockBattleItem":9)"});
  EXPECT_EQ(Cfg_PlayerLevel_JsonReader::Get<Cfg_PlayerLevel_JsonReader>()->GetItemUnlockLv(9), 3);
  EXPECT_TRUE(log.Has("itemId: 9, has been unlock more than one lv! Lv:5,3."));
}

TEST_F(TablesTest, PricesFollowThePlayersCountry) {
  // The price list is itself JSON inside a text member, hence the escaped quotes. The second row's
  // text cannot be parsed, yet its table still loads and only its amount text is empty.
  Load<Cfg_Recharge_JsonReader>({R"("id":1,"countryCode":"[[\"US\",\"USD\",650],[\"JP\",\"JPY\",12000]]")",
                                 R"("id":2,"countryCode":"[[US,USD],garbage")"});
  std::string& country = Singleton<PlayerModel>::Ref().CountryCode;
  country = "JP";
  EXPECT_EQ(Cfg_Recharge_JsonReader::GetRechargeConfig(1)->theCurrency, "JPY");
  country = "FR";  // known only now: the price must not stay in the first country
  EXPECT_EQ(Cfg_Recharge_JsonReader::GetRechargeConfig(1)->theCurrency, "USD");
  EXPECT_EQ(Cfg_Recharge_JsonReader::GetRechargeAmountText(2), "");
  struct Case {
    int amount;
    const char* text;
  };
  // Amounts are in hundredths and lose trailing zeros: 650 gives "6.5" and 600 gives "6". The
  // space at the end belongs to the result.
  for (const Case& row : {Case{99, "0.99 "}, Case{600, "6 "}, Case{650, "6.5 "}, Case{1999, "19.99 "}})
    EXPECT_EQ(Cfg_Recharge_JsonReader::GetRechargeAmountFormat(row.amount, "USD"), row.text);
  // The country lives in the shared PlayerModel, which the fixture does not reset, so it is set
  // here for later tests. The checks above are all EXPECT, so a failed one does not skip this
  // line.
  country = "US";
}

TEST_F(TablesTest, RanksFollowFromScores) {
  Load<Cfg_Rank_JsonReader>({R"("id":1,"mods":7,"rank":1)", R"("id":2,"mods":7,"rank":2,"totalPoint":100)",
                             R"("id":3,"mods":7,"rank":3,"totalPoint":250)"});
  const auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  struct Case {
    int score, rank, next;
  };
  // A threshold counts as reached at its exact score: 99 is still rank 1, 100 is rank 2. At the
  // top rank next is the same row as own, not null.
  for (const Case& row :
       {Case{0, 1, 2}, Case{99, 1, 2}, Case{100, 2, 3}, Case{250, 3, 3}, Case{10000, 3, 3}}) {
    const auto [own, next] = ranks->GetRankTotalPoint(row.score, 7);
    EXPECT_EQ(own->rank, row.rank) << row.score;
    EXPECT_EQ(next->rank, row.next) << row.score;
  }
  EXPECT_FALSE(ranks->GetRankTotalPoint(5, 99).first);

  Load<Cfg_ArenaRank_JsonReader>({R"("id":1,"mode":1,"rank":1)",
                                  R"("id":2,"mode":1,"rank":2,"totalPoint":100)",
                                  R"("id":3,"mode":1,"rank":3,"totalPoint":250)"});
  const auto* arena = Cfg_ArenaRank_JsonReader::Get<Cfg_ArenaRank_JsonReader>();
  // Stars within a grade count from one: 100 - 100 + 1 = 1, out of 250 - 100 = 150. The top grade
  // has no next threshold, so 260 gives 260 - 250 + 1 = 11 with a maximum of 0.
  const auto two = arena->GetStarNumAndGrade(100);
  EXPECT_EQ(std::tuple(two.Grade, two.StarNum, two.StarNumMax), std::tuple(2, 1, 150));
  const auto top = arena->GetStarNumAndGrade(260);
  EXPECT_EQ(std::tuple(top.Grade, top.StarNum, top.StarNumMax), std::tuple(3, 11, 0));
}

TEST_F(TablesTest, TheStarRoadLeadsToTheNextRewardThatWaits) {
  Load<Cfg_ArenaStarTotal_JsonReader>({R"("id":3,"totalStar":10)", R"("id":1)", R"("id":2,"totalStar":4)",
                                       R"("id":4,"totalStar":20)", R"("id":5,"totalStar":30)"});
  const auto* road = Cfg_ArenaStarTotal_JsonReader::Get<Cfg_ArenaStarTotal_JsonReader>();
  int open = 0;
  // The static hook holds a reference to the local open, so it must be emptied before this test
  // returns. Any later call would otherwise read a variable that is gone.
  Cfg_ArenaStarTotal_JsonReader::HasOpenReward = [&](int totalStar) { return totalStar == open; };
  struct Case {
    int stars, open, reached, next;
  };
  // With 4 stars and the reward at 20 open, next skips the row at 10. If no reward ahead is open,
  // next is simply the following row. With 99 stars the open reward at 10 lies behind, so the last
  // row is both reached and next. The rows are loaded out of order, so the road has to follow
  // totalStar and not the file.
  for (const Case& row : {Case{0, 0, 1, 2}, {4, 0, 2, 3}, {4, 20, 2, 4}, {12, 30, 3, 5}, {99, 10, 5, 5}}) {
    open = row.open;
    const auto [reached, next] = road->GetArenaStarTotal(row.stars);
    EXPECT_EQ(reached->id, row.reached) << row.stars;
    EXPECT_EQ(next->id, row.next) << row.stars;
  }
  Cfg_ArenaStarTotal_JsonReader::HasOpenReward = {};
}

TEST_F(TablesTest, OfficialCommentsEndWithTheirGroup) {
  // Row 4 belongs to group 1 but stands after the row of group 2, and it is not in the list. Rows
  // of a group therefore have to be adjacent in the file. Within the group sort decides, so row 2
  // comes first.
  Load<Cfg_OfficialCircle_JsonReader>(
      {R"("id":1,"groupID":1,"display":1,"sort":2)", R"("id":2,"groupID":1,"display":1,"sort":1)",
       R"("id":3,"groupID":2,"display":1)", R"("id":4,"groupID":1,"display":1)"});
  const auto comments = Cfg_OfficialCircle_JsonReader::GetOfficialCommentList(1, 99);
  ASSERT_EQ(comments.size(), 2u);
  // The reviewer number is 100000000 plus the row id; the bare base, with no id added, is not
  // official.
  EXPECT_EQ(comments[0].reviewer, 100000002);
  EXPECT_FALSE(Cfg_OfficialCircle_JsonReader::IsOfficial(100000000));
}

}  // namespace
}  // namespace Game
