/*
 * Checks the game's real tables, not samples, for gaps and contradictions between them. The
 * fixture loads them all, fixes time and language, and records the log, so a test can also demand
 * that no warning was written. Some tests ask for known answers, and these must be changed
 * together with the content. Others walk through whole tables and follow ids from one to another:
 * heroes to cards, pictures and voices, offers to awards, seasons to festivals. A few use the
 * sandbox's own view of the tables to see that client and servers agree.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <regex>
#include <set>

#include "config/battle_tables.h"
#include "config/cfg_mgr.h"
#include "config/collectable_tables.h"
#include "config/guide_tables.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/settings_tables.h"
#include "config/shop_tables.h"
#include "config/skill_tables.h"
#include "config/skin_tables.h"
#include "config/split.h"
#include "config/task_tables.h"
#include "config/word_tables.h"
#include "engine/core/log.h"
#include "engine/sound/sound.h"
#include "foundation/constant.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/tables.h"
#include "foundation/time_tools.h"
#include "model/cards/card_detail_model.h"
#include "model/cards/card_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/items.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/player/start_player.h"
#include "sandbox/tables.h"
#include "tests/ui/stage.h"
#include "ui/dialogs/toast.h"
#include "ui/parts/picture.h"

namespace Game {
namespace {

/// Whether the player who may choose from this group finds the item there.
bool CanChoose(int group, int item) {
  const auto options = Cfg_SelectAward_JsonReader::GetSelectAwards(group);
  return std::ranges::count(options, item, &Cfg_SelectAward_JsonData::itemId) > 0;
}

/// Whether a place of the shop may sell the item.
bool IsSold(int item) {
  // Goes from the shop place to its awards and from the award to its item. Only the first item of
  // an award counts, and an award without a row sells nothing.
  const auto gives_it = [&](int award) {
    const auto* row = Cfg_Award_JsonReader::GetConfig(award);
    return row && row->itemId1 == item;
  };
  return std::ranges::any_of(Cfg_Shop_JsonReader::DataInFile(), [&](const auto& place) {
    return std::ranges::any_of(place.second.commonAwardIds, gives_it);
  });
}

/// The game's own tables, out of their bundle.
class LoadedContent : public GameStage {
 protected:
  LoadedContent() {
    // A fixed time, so that answers which depend on the date do not change with the day of the
    // run.
    Singleton<TimeTools>::Ref().UpdateServerTime(1'798'000'000'000);
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<LanguageMgr>::Ref().SetLanguage("Chinese");
  }
  ~LoadedContent() override {
    // Drops the tables and the functions that give access to them, so a later test cannot read
    // this content by accident.
    Singleton<CfgMgr>::Ref().Clear();
    Tables::Language = nullptr;
    Tables::LanguageVoice = Tables::GlobalConfig = Tables::ResourceCode = nullptr;
    Tables::Audio = nullptr;
    Tables::TriggerVoices = nullptr;
  }

  // Members are built before the constructor's body runs, so warnings from loading the tables are
  // recorded too.
  engine::LogRecorder log;
};

TEST_F(LoadedContent, IsComplete) {
  for (const auto& list :
       {LoadConfigMgr::MainSceneTables, LoadConfigMgr::SpecialTables, LoadConfigMgr::BulkTables})
    for (std::string_view table : list) EXPECT_TRUE(Singleton<CfgMgr>::Ref().GetFile(table)) << table;
  EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0);
}

TEST_F(LoadedContent, LoadsWithoutATableThatIsMissing) {
  CfgMgr& tables = Singleton<CfgMgr>::Ref();
  // Without this, the hero table loaded by the fixture would still be there and prove nothing.
  tables.Clear();
  // The missing table comes first, so the second is found only if loading goes on after the
  // failure.
  const std::vector<std::string_view> names = {"Cfg_Nothing_Json.json", "Cfg_Hero_Json.json"};
  LoadConfigMgr::LoadCfgAsync(names);
  EXPECT_TRUE(tables.GetFile(names[1]));
  EXPECT_TRUE(log.Has("Assets/HotRes/Cfg/Cfg_Nothing_Json.json is not exist!"));
  // An empty list is allowed and leaves just a message in the log.
  LoadConfigMgr::LoadCfg({});
  EXPECT_TRUE(log.Has("Load Cfgs is empty"));
}

// Follows each hero through the tables that refer to him. The ids are built from his own: hero
// 1001 has cards from 10010, effects from 100101 and talents 10011 and 10012. A new hero needs
// rows in each of the tables asked here.
TEST_F(LoadedContent, GivesEveryHeroAllThatItNeeds) {
  const auto* levels = Cfg_HeroLvUp_JsonReader::Get<Cfg_HeroLvUp_JsonReader>();
  const auto* skins = Cfg_HeroSkin_JsonReader::Get<Cfg_HeroSkin_JsonReader>();
  std::map<int, int> classes;
  std::set<std::string> names;
  for (auto& [id, hero] : Cfg_Hero_JsonReader::DataInFile()) {
    ++classes[hero.heroType];
    names.insert(hero.hero_name());
    std::map<int, int> kinds;
    for (int skill : Cfg_Hero_JsonReader::GetOwerSkillIDList(id, true)) {
      const auto* card = Cfg_SkillDefine_JsonReader::GetConfig(skill);
      ASSERT_TRUE(card) << skill;
      ++kinds[card->skill_type];
      EXPECT_NE(card->name(), "") << skill;
      // The first step of a card's effect has the card's id with a 1 behind it, so card 10010
      // needs row 100101.
      EXPECT_TRUE(Cfg_SkillEffect_JsonReader::GetConfig(skill * 10 + 1)) << skill;
    }
    EXPECT_EQ(kinds, (std::map<int, int>{{1, 1}, {2, 2}, {3, 1}})) << id;  // attack, two skills, super skill
    // Openings and blows that a class has in common, like Battle_Skill_3 and Sfx_Hit_3.
    const auto expect_his_class = [&](const std::vector<std::string>& paths, int row) {
      // The second group is the class number in the file name. Paths that do not match, such as
      // those made for one hero, are not judged; Battle_Skill_1.prefab belongs to class 1.
      static const std::regex kOfClass("_(Skill|Hit)_([1-5])[.]");
      std::smatch found;
      for (const std::string& path : paths)
        if (std::regex_search(path, found, kOfClass))
          EXPECT_EQ(found[2], std::to_string(hero.heroType)) << row;
    };
    // Tries all ten possible card ids of the hero, 10010 to 10019 for 1001, and so reaches cards
    // that the list above may not name. Ids without a row are skipped, as are effect steps below.
    for (int skill = id * 10; skill < id * 10 + 10; ++skill) {
      if (const auto* card = Cfg_SkillDefine_JsonReader::GetConfig(skill))
        expect_his_class(card->skillFx, skill);
      for (int number = skill * 10; number < skill * 10 + 10; ++number)
        if (const auto* step = Cfg_SkillEffect_JsonReader::GetConfig(number)) {
          expect_his_class(step->hitFx, number);
          expect_his_class(step->hitAudio, number);
        }
    }
    EXPECT_EQ(levels->GetHeroMaxLv(id), 10);
    EXPECT_EQ(levels->GetHeroLvUps(id).size(), 10u);
    // Level 10 is the last, and its row has -1 where an amount to consume would stand.
    EXPECT_EQ(Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(id, 10)->consumeNum1, -1);
    ASSERT_FALSE(skins->GetHeroSkins(id).empty()) << id;
    // The list of skins must begin with the default one, which is the row found under number 0 for
    // this hero.
    EXPECT_EQ(skins->GetHeroSkins(id)[0], Cfg_HeroSkin_JsonReader::Find(0, id));
    EXPECT_TRUE(Cfg_HeroStory_JsonReader::GetConfig(id * 10));
    EXPECT_EQ(Cfg_Item_JsonReader::GetItemDataFromHeroCfgId(id)->itemId, id);
    for (const int talent : {id * 10 + 1, id * 10 + 2})
      EXPECT_TRUE(Cfg_HeroTalent_JsonReader::GetConfig(talent)) << talent;
    // Whoever owns him can dress his card and hang him on the door, and he greets everybody.
    std::set<int> foils;
    // Collects the orders of the hero's rows; rows of another card type may have the same id and
    // are left out. More orders than 0, 2 and 4 are allowed.
    for (const auto& [row, foil] : Cfg_FlashCard_JsonReader::DataInFile())
      if (foil.cardType == 0 && foil.cardId == id) foils.insert(foil.order);
    EXPECT_THAT(foils, testing::IsSupersetOf({0, 2, 4})) << id << " lacks a row of Cfg_FlashCard_Json";
    // A picture counts if it shows the same icon as the hero's item and can be had: owned from the
    // start or sold in the shop.
    const auto shows_him = [&](const auto& row) {
      return row.second.Portrait == Cfg_Item_JsonReader::GetConfig(id)->icon &&
             (row.second.defaultPossess == 1 || IsSold(row.second.activeItem));
    };
    EXPECT_TRUE(std::ranges::any_of(Cfg_Portrait_JsonReader::DataInFile(), shows_him))
        << id << " has no row in Cfg_Portrait_Json, or the wardrobe does not sell it";
    for (const Cfg_HeroSkin_JsonData* skin : skins->GetHeroSkins(id)) {
      // The greeting must belong to this skin and repeat its unlock words exactly, in the language
      // set by the fixture.
      const auto greets = [&](const auto& talk) {
        return talk.second.dialogueType == 2 && talk.second.leftSkin == skin->id &&
               talk.second.content1() == skin->unlockWords();
      };
      EXPECT_TRUE(std::ranges::any_of(Cfg_BattleChat_JsonReader::DataInFile(), greets))
          << skin->id << " has no greeting in Cfg_BattleChat_Json";
    }
    // The numbers are ids of groups in the table; kStones follows kGlitter and is 5. The first two
    // groups must offer the hero himself, the last one the stone his talents consume.
    enum Group { kTrunk = 1, kGlitter = 4, kStones };
    for (const auto& [group, item] :
         {std::pair(kTrunk, id), {kGlitter, id}, {kStones, hero.talentStoneConsume}})
      EXPECT_TRUE(CanChoose(group, item))
          << id << " is missing in group " << group << " of Cfg_SelectAward_Json";
    // Pictures, voices and words of the default look.
    for (const engine::MethodInfo& method : Cfg_Hero_JsonData::StaticClass().methods)
      EXPECT_NE(method(&hero).ToText(), method.name == "Refresh" ? "-" : "") << id << ' ' << method.name;
  }
  // What costs much, or is super, is seen to fly or land.
  constexpr int kCostly = 3;
  for (const auto& [id, card] : Cfg_SkillDefine_JsonReader::DataInFile())
    if (card.mp >= kCostly || card.skill_type == static_cast<int>(SkillType::SUPER_SKILL))
      EXPECT_NE(LoadConfigMgr::GetResourceCode("Thing_" + std::to_string(id)), "")
          << "card " << id << " throws nothing: assets/pictures/things.json lacks \"Thing_" << id << '"';
  // The set drops duplicates, so equal sizes mean that no two heroes share a name.
  EXPECT_EQ(names.size(), Cfg_Hero_JsonReader::DataInFile().size());
  EXPECT_EQ(classes.size(), 5u);
  for (const auto& [type, heroes] : classes) EXPECT_GE(heroes, 4) << type;

  Singleton<CardModel>::Ref().InitUnActiveCardItem();
  EXPECT_EQ(Cfg_HeroTalent_JsonReader::GetConfig(10011)->GetTalentDescription(), "开场获得6点护盾。");
  for (const auto& [id, talent] : Cfg_HeroTalent_JsonReader::DataInFile()) {
    const std::string text = talent.GetTalentDescription();
    // A brace left in the text is a placeholder that was not filled in.
    EXPECT_TRUE(!text.empty() && text.find('{') == text.npos) << id << ": " << text;
  }
  EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0);
  // The model was filled for the descriptions above and is shared, so it is emptied again.
  Singleton<CardModel>::Ref().Clear();
}

TEST_F(LoadedContent, AnswersEveryQuestion) {
  EXPECT_EQ(LoadConfigMgr::GetGlobalInts("initTeam").size(), 4u);
  EXPECT_FLOAT_EQ(LoadConfigMgr::GetGlobalFloat("loadTime"), 2.5f);
  EXPECT_NE(LoadConfigMgr::GetResourceCode("UI_Common_Alert_Dialog_Prefab"), "");
  EXPECT_EQ(Cfg_Channel_JsonReader::GetChannelConfig("ch_5"), Cfg_Channel_JsonReader::GetConfig(1));
  EXPECT_NE(Cfg_NameRandom_JsonReader::Get<Cfg_NameRandom_JsonReader>()->CreateRandomName(), "");
  std::string masked;
  EXPECT_TRUE(Cfg_NameFilter_JsonReader::Replace("an Official", masked, '*'));
  // Case and the words around it are kept out of it: the eight letters of the word become eight
  // stars, and "an " stays.
  EXPECT_EQ(masked, "an ********");

  // Talent 10012 adds card 10014 to the hero's own four. The two lookups below go the other way,
  // from the card to the talent.
  EXPECT_EQ(Cfg_HeroTalent_JsonReader::GetSkillList(10012), (std::vector{10010, 10011, 10012, 10013, 10014}));
  const Cfg_HeroTalent_JsonData* talent = nullptr;
  EXPECT_TRUE(Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill("10014", 1001, talent));
  EXPECT_EQ(talent->id, 10012);
  EXPECT_TRUE(Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill(10014, 1001, 10012, talent));
  EXPECT_EQ(Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(2, 1001), 12);
  EXPECT_EQ(Tables::TriggerVoices(-1, 1001).size(), 3u);
  constexpr int kTapped = 7001;
  // Whichever guide an activity names, there must be at least one line for the tap, or the screen
  // would stay silent.
  for (const auto& [id, event] : Cfg_EventConfig_JsonReader::DataInFile())
    EXPECT_FALSE(Tables::TriggerVoices(event.triggerVoice, kTapped).empty())
        << "the guide of activity " << id << " says nothing when tapped";
  const auto* card = Cfg_SkillDefine_JsonReader::GetConfig(10010);
  EXPECT_TRUE(card->GetSkillAudio(10010, -1).ends_with("@event:/Battle/Attack"));
  EXPECT_TRUE(card->GetSkillFx(10010, -1).ends_with("Battle_Skill_1.prefab"));
  // These cards have no effect of their own at the sides: both calls must give an empty path.
  EXPECT_EQ(card->GetLeftFx(0, -1) + card->GetRightFx(0, 0), "");
  EXPECT_NE(Cfg_SkillEffect_JsonReader::GetConfig(100101)->GetHitAudio(10010, -1), "");
  EXPECT_TRUE(Cfg_KeyWord_JsonReader::GetConfig(501));

  EXPECT_EQ(Cfg_Item_JsonReader::GetItemDataFromEquipCfgId(2001)->itemId, 2001);
  EXPECT_EQ(Cfg_Item_JsonReader::GetItemDataFromBattleItemCfgId(3001)->itemId, 3001);
  EXPECT_EQ(Cfg_Item_JsonReader::GetAllBattleItems().size(), 8u);
  EXPECT_EQ(Cfg_Item_JsonReader::GetItemsByType(ItemType::Equip).size(), 12u);
  // Each row of the portrait table needs exactly one item of this type, otherwise the two counts
  // drift apart.
  EXPECT_EQ(Cfg_Item_JsonReader::GetItemCountByType(ItemType::Avatar, true),
            Cfg_Portrait_JsonReader::DataInFile().size());
  EXPECT_EQ(Cfg_Item_JsonReader::GetConfigByParam(1001)->itemId, 1001);
  EXPECT_EQ(Cfg_Item_JsonReader::GetConfigByItemType(ItemType::Optional)->itemId, 7001);
  EXPECT_TRUE(Cfg_Item_JsonReader::IsBeginData(1001, 0));
  EXPECT_EQ(Cfg_Award_JsonReader::BuildAwardItemList(305).size(), 3u);
  EXPECT_EQ(Cfg_SelectAward_JsonReader::GetSelectAwards(1).size(), Cfg_Hero_JsonReader::DataInFile().size());
  EXPECT_NE(Cfg_Equip_JsonReader::GetConfig(2010)->GetRareName(), "");
  EXPECT_EQ(Cfg_EquipLvUp_JsonReader::Get<Cfg_EquipLvUp_JsonReader>()->GetEquipMaxLv(2012), 10);
  EXPECT_TRUE(Cfg_EquipLvUp_JsonReader::GetData(2012, 10));
  EXPECT_EQ(Cfg_PlayerLevel_JsonReader::Get<Cfg_PlayerLevel_JsonReader>()->GetItemUnlockLv(3002), 2);
  EXPECT_TRUE(Cfg_ResourceAnimation_JsonReader::GetResourceAnimConfig(13));
  EXPECT_TRUE(Cfg_FlashCard_JsonReader::GetConfig(1001) && Cfg_Portrait_JsonReader::GetConfig(100) &&
              Cfg_PortraitFrame_JsonReader::GetConfig(200) && Cfg_CardBack_JsonReader::GetConfig(1) &&
              Cfg_Monument_JsonReader::GetConfig(1) && Cfg_Emotion_JsonReader::GetConfig(1) &&
              Cfg_BattleScene_JsonReader::GetConfig(1));

  EXPECT_TRUE(Cfg_Shop_JsonReader::GetConfig(1) && Cfg_DrawShop_JsonReader::GetConfig(1) &&
              Cfg_Discount_JsonReader::GetConfig(1));
  EXPECT_TRUE(Cfg_Recharge_JsonReader::GetRechargeAmountText(1).starts_with("0.99 "));
  const auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  EXPECT_EQ(ranks->GetRankTotalPoint(8, 7).first, ranks->GetRankJsonDataFromRank(3, 7));
  const auto* rewards = Cfg_RankReward_JsonReader::Get<Cfg_RankReward_JsonReader>();
  EXPECT_EQ(rewards->GetRankRewardListFromMonth(12, 5).size(), 8u);
  EXPECT_FALSE(rewards->GetRankRewardFromMonth(12, 5));
  EXPECT_EQ(Cfg_PeakAward_JsonReader::Get<Cfg_PeakAward_JsonReader>()->GetPeakAwardDataByWinNum(7)->id, 8);
  const auto* road = Cfg_ArenaStarTotal_JsonReader::Get<Cfg_ArenaStarTotal_JsonReader>();
  EXPECT_EQ(road->GetArenaStarDataFromLv(5)->totalStar, 8);
  // Level 5 begins at 8 stars in total, so 9 stars are still level 5.
  EXPECT_EQ(road->GetArenaStarTotal(9).first->lv, 5);
  EXPECT_FLOAT_EQ(Cfg_ArenaStarLvUp_JsonReader::GetStarLvUpProgress(4, 3), 0.5f);
  EXPECT_TRUE(Cfg_ArenaNPC_JsonReader::GetConfig(101));

  const auto [free, paid] =
      Cfg_ActiveReward_JsonReader::Get<Cfg_ActiveReward_JsonReader>()->GetSortedAwardsCfgs(1);
  // Ten rewards are free and ten are paid; the script test further down counts the paid ones
  // alone.
  EXPECT_EQ(free.size() + paid.size(), 20u);
  EXPECT_TRUE(Cfg_ActiveReward_JsonReader::IsAwardValid(free.back()));
  EXPECT_EQ(Cfg_ActiveSeason_JsonReader::GetActiveLevelLimit(1), 10);
  EXPECT_EQ(Cfg_OfficialCircle_JsonReader::GetOfficialCommentList(1, 1).size(), 2u);
  EXPECT_TRUE(Cfg_Task_JsonReader::GetConfig(1001) && Cfg_CareerTask_JsonReader::GetConfig(1) &&
              Cfg_SignInReward_JsonReader::GetConfig(7) && Cfg_EventConfig_JsonReader::GetConfig(1) &&
              Cfg_Tutorial_JsonReader::GetConfig(2) && Cfg_Dialog_JsonReader::GetConfig(1) &&
              Cfg_NewerLevel_JsonReader::GetConfig(1));
  // Each of the lookups above must also have gone through without a warning in the log.
  EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0);
}

TEST_F(LoadedContent, ShowsEveryHeroInAllMoodsAndCostumes) {
  // Looks only whether a sprite can be found under the name, and names the missing picture when it
  // fails.
  const auto exists = [](const std::string& picture) { EXPECT_TRUE(engine::FindSprite(picture)) << picture; };
  for (auto& [id, skin] : Cfg_HeroSkin_JsonReader::DataInFile()) {
    for (const Mood mood : {Mood::Striking, Mood::Hurt, Mood::Triumphant})
      exists(InMood(skin.peakPortrait, mood));
    // The full figure has two moods only; there is none for striking.
    for (const Mood mood : {Mood::Hurt, Mood::Triumphant}) exists(InMood(FigureOf(skin.peakPortrait), mood));
    // Costumes change the pictures of cards, too, so each skin needs one for each card of its
    // hero.
    for (const int card : Cfg_Hero_JsonReader::GetOwerSkillIDList(skin.heroId, false))
      exists(InCostume(Cfg_SkillDefine_JsonReader::GetConfig(card)->image, id));
  }
}

/// How long it takes to read: 15 letters a second, or 6 Chinese ones, which are three bytes long each.
float ReadingTime(std::string_view words) {
  // Short words count as 1.5 seconds. A Chinese letter takes three bytes of 1/18, so 18 of them
  // are 54 bytes or 3 seconds; 30 Latin letters are 2.
  constexpr float kShortest = 1.5f, kLetter = 1 / 15.f, kChineseByte = 1 / 18.f;
  constexpr unsigned char kLastLetter = 0x7f;
  float seconds = 0;
  // Works byte by byte in UTF-8: each byte above 0x7f counts as a third of a Chinese letter, which
  // holds for Chinese punctuation of three bytes as well.
  for (const unsigned char byte : words) seconds += byte > kLastLetter ? kChineseByte : kLetter;
  return std::max(kShortest, seconds);
}

// There his bubble closes after a while, however long his voice is.
TEST_F(LoadedContent, SaysNothingInBattlesThatTakesTooLongToRead) {
  // Leaves room for 35 Latin letters (2.33 seconds) or 14 Chinese ones (42 bytes, also 2.33). One
  // more of either is too long.
  constexpr float kBubble = 2.35f;
  for (const char* language : {"Chinese", "English"}) {
    // The words are looked up in the language that is set, so it must be switched before the rows
    // are read.
    Singleton<LanguageMgr>::Ref().SetLanguage(language);
    for (const auto& [id, skin] : Cfg_HeroSkin_JsonReader::DataInFile())
      for (const std::string& words : {skin.thinkingWords(), skin.timingWords(), skin.manaWords(),
                                       skin.banningWords(), skin.readyWords()})
        EXPECT_LE(ReadingTime(words), kBubble) << words;
  }
}

/// How long a voice speaks.
float VoiceTime(const std::string& path) {
  // A missing clip fails here with its path. The 0 returned then keeps the caller from using a
  // null pointer.
  const auto clip = AssetBundleManager::Instance().LoadAsset<engine::SoundClip>(path);
  EXPECT_TRUE(clip) << path;
  return clip ? clip->length : 0;
}

// Bubbles close with the voice.
TEST_F(LoadedContent, SpeaksForAsLongAsItsWordsTakeToRead) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/audio.bundle");
  const auto expect_read = [](const std::string& words, const std::string& voice) {
    EXPECT_GE(VoiceTime(voice), ReadingTime(words)) << voice << ": " << words;
  };
  for (const char* language : {"Chinese", "English"}) {
    Singleton<LanguageMgr>::Ref().SetLanguage(language);
    for (const auto& [id, line] : Cfg_TriggerVoice_JsonReader::DataInFile())
      expect_read(line.content(), line.voice());
    for (const auto& [id, talk] : Cfg_BattleChat_JsonReader::DataInFile()) {
      expect_read(talk.content1(), talk.voice1());
      // Without a right skin there is no second speaker, and his words and voice are not asked
      // for.
      if (talk.rightSkin) expect_read(talk.content2(), talk.voice2());
    }
    for (const auto& [id, skin] : Cfg_HeroSkin_JsonReader::DataInFile())
      for (int type = 1; type < static_cast<int>(VoiceType::Count); ++type) {
        const VoiceItem line = HeroVoices::GetVoice(skin, static_cast<VoiceType>(type));
        // A skin need not have words for each occasion; only where there are some must a voice
        // cover them.
        if (line.VoiceWords.empty()) continue;
        expect_read(line.VoiceWords, line.VoicePath);
      }
  }
}

// A story types its lines at the pace of their voice, and under lessons the music is low as long as it
// speaks.
TEST_F(LoadedContent, KeepsVoicesShortWhereWordsStayWithoutThem) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/audio.bundle");
  constexpr float kShort = 2;
  // Lines without a voice are left out; their path is empty and could not be loaded.
  for (const auto& [id, line] : Cfg_Dialog_JsonReader::DataInFile())
    if (!line.vocal().empty()) EXPECT_LE(VoiceTime(line.vocal()), kShort) << id;
  for (const auto& [id, line] : Cfg_Tutorial_JsonReader::DataInFile())
    if (!line.vocal().empty()) EXPECT_LE(VoiceTime(line.vocal()), kShort) << id;
}

// Its tiles show a coin, and count the player's coins, whatever the row says.
TEST_F(LoadedContent, SellsCardsForCoins) {
  constexpr int kCards = 1;
  int places = 0;
  for (auto& [id, row] : Cfg_Shop_JsonReader::DataInFile()) {
    if (row.shopType != kCards) continue;
    ++places;
    EXPECT_EQ(row.buyNeedItemId, Constant::CoinItemId) << "place " << id;
  }
  // If no place had this type, the loop would check nothing and the test would pass by mistake.
  EXPECT_GT(places, 0);
}

// Whoever pays real money sees one counter of the top bar rise, and nothing else.
TEST_F(LoadedContent, SellsForMoneyOnlyWhatIsSeenToArrive) {
  for (auto& [id, offer] : Cfg_Discount_JsonReader::DataInFile()) {
    // Offers that are paid with a currency of the game are not meant here; only those without one
    // remain.
    if (CurrencyOfOffer(offer.buyType)) continue;
    // The award is stored as text. If it is no number it becomes 0, and the size check below then
    // reports the offer.
    const auto content = Cfg_Award_JsonReader::BuildAwardItemList(ParseInt(offer.award).value_or(0));
    ASSERT_EQ(content.size(), 1u) << "offer " << id;
    EXPECT_THAT(content[0].id,
                testing::AnyOf(Constant::CoinItemId, Constant::DiamondItemId, Constant::AppearanceItemId))
        << "offer " << id;
  }
}

// Whoever buys a costume and wins it, too, gets his price back.
TEST_F(LoadedContent, SellsWhatASeasonTicketBringsForNoMoreThanASecondOneIsWorth) {
  const sandbox::Tables servers(Data());
  // Gives the first item of an award, or 0 if the award has no row. The 0 is sorted out before it
  // gets into the set.
  const auto look_of = [](int award) {
    const auto* row = Cfg_Award_JsonReader::GetConfig(award);
    return row ? row->itemId1 : 0;
  };
  std::set<int> won;
  // Keeps only rewards that the sandbox counts as looks, such as costumes; coins and the like may
  // be sold anywhere.
  for (auto& [id, reward] : Cfg_ActiveReward_JsonReader::DataInFile())
    if (const int item = look_of(reward.commonAward); item && sandbox::IsLook(sandbox::KindOf(servers, item)))
      won.insert(item);
  EXPECT_EQ(won.size(), 5u);
  // These items may not be among the offers at all, since the comparison of prices below covers
  // only the shop.
  for (auto& [id, offer] : Cfg_Discount_JsonReader::DataInFile())
    EXPECT_FALSE(won.contains(look_of(ParseInt(offer.award).value_or(0)))) << "offer " << id;
  for (auto& [id, place] : Cfg_Shop_JsonReader::DataInFile())
    for (size_t i = 0; i < place.commonAwardIds.size(); ++i) {
      const int item = look_of(place.commonAwardIds[i]);
      if (!won.contains(item)) continue;
      Protocol::Player player;
      // The first gift brings the look itself, the second what the servers give for a duplicate.
      // That must be at least the price in the same currency, or a buyer who wins it later would
      // lose by it.
      for (int times = 0; times < 2; ++times) sandbox::Give(player, servers, item, 1);
      EXPECT_GE(sandbox::Held(player, place.buyNeedItemId), place.commonBuyNums.at(i)) << item;
    }
}

TEST_F(LoadedContent, AsksForNothingThatIsNotCounted) {
  using sandbox::Feat;
  for (auto& [id, task] : Cfg_Task_JsonReader::DataInFile()) {
    const auto feat = static_cast<Feat>(task.conType);
    // Feats form two valid stretches: those that are counted and those read from the player's
    // state. A number between or beyond them has no source, so its task could not be finished.
    EXPECT_TRUE((feat >= Feat::None && feat <= sandbox::kLastCounted) ||
                (feat >= Feat::Friends && feat <= sandbox::kLastRead))
        << "nobody could finish task " << id;
  }
}

TEST_F(LoadedContent, HasASeasonWithRewardsAndAFestivalForEachMonth) {
  using namespace std::chrono;
  const sandbox::Tables servers(Data());
  const auto* rewards = Cfg_ActiveReward_JsonReader::Get<Cfg_ActiveReward_JsonReader>();
  // Seconds from the epoch to midnight UTC on the first of the month. They fit into an int because
  // the last month asked for ends before 2038 is three weeks old, when 31 bits run out.
  const auto begin_of = [](year_month month) {
    return static_cast<int>(sys_seconds(sys_days(month / 1)).time_since_epoch().count());
  };
  for (year_month month = year(2026) / December; month < year(2038) / January; month += months(1)) {
    const int begin = begin_of(month), end = begin_of(month + months(1));
    const int season = sandbox::SeasonAt(servers, begin);
    const auto* row = Cfg_ActiveSeason_JsonReader::GetConfig(season);
    ASSERT_TRUE(row) << season;
    // The end of a season equals the beginning of the next month, so seasons follow each other
    // without a gap or an overlap.
    EXPECT_EQ(std::pair(row->beginDate, row->endDate), std::pair(begin, end));
    EXPECT_EQ(year(row->year) / row->month, month);
    const auto [free, paid] = rewards->GetSortedAwardsCfgs(season);
    EXPECT_EQ(free.size() + paid.size(), 20u) << season;
    const auto is_its_festival = [&](const auto& event) {
      // The festival has to start within the month, not on its very first or last second; how long
      // it lasts is not checked.
      return begin < event.second.startDate && event.second.startDate < end;
    };
    EXPECT_TRUE(std::ranges::any_of(Cfg_EventConfig_JsonReader::DataInFile(), is_its_festival)) << season;
  }
}

TEST_F(LoadedContent, TellsThePlayerWhatMayNotBeSaid) {
  // Searches the world anew each time, because the toast does not exist until a word has been
  // refused.
  const auto toast = [&] { return world.FindComponent<GameManaTips>(); };
  EXPECT_TRUE(LoadConfigMgr::CheckSensitiveWord("Finch"));
  EXPECT_FALSE(toast());
  // The space inside does not help: the word is still recognized, and the player is told.
  EXPECT_FALSE(LoadConfigMgr::CheckSensitiveWord("Ad min"));
  ASSERT_TRUE(toast());
  EXPECT_EQ(toast()->text->text, LanguageMgr::LanguageUI("profile_13"));
}

TEST_F(LoadedContent, IsThereForScripts) {
  LuaManager& scripts = LuaManager::Instance();
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/lua.bundle");
  scripts.Init();
  const auto ask = [&](const std::string& expression) {
    // Written first, so an expression that raises an error leaves "failed" and not the answer to
    // the question before.
    scripts.SetValue("", "answer", "failed");
    scripts.DoString("answer = tostring(" + expression + ")");
    return scripts.GetValue("", "answer").ToText();
  };
  EXPECT_EQ(ask("Cfg_Hero_JsonReader.GetConfig(1001).heroType"), "1");
  EXPECT_EQ(ask("Cfg_Hero_JsonReader.GetConfig(1001):hero_name()"),
            Cfg_Hero_JsonReader::GetConfig(1001)->hero_name());
  EXPECT_EQ(ask("Cfg_Hero_JsonReader.GetConfig(7)"), "nil");
  // Scripts may read rows but not change them. The assignment raises an error, which pcall turns
  // into false.
  EXPECT_EQ(ask("pcall(function() Cfg_Hero_JsonReader.GetConfig(1001).heroType = 2 end)"), "false");
  EXPECT_EQ(ask("#CfgMgr.Ref():GetFile('Cfg_Hero_Json.json'):DataInFile()"),
            std::to_string(Cfg_Hero_JsonReader::DataInFile().size()));
  EXPECT_EQ(ask("CfgMgr.Ref():GetFile('Cfg_Nothing_Json.json')"), "nil");
  // Lists begin at 1 in Lua, so [2] is the second skin, the first after the default one.
  EXPECT_EQ(ask("CfgMgr.Ref():GetFile('Cfg_HeroSkin_Json.json'):GetHeroSkins(1001)[2].id"), "10011");
  // A pair reaches the script as a table, with its first part at [1] and its second at [2].
  EXPECT_EQ(ask("CfgMgr.Ref():GetFile('Cfg_Rank_Json.json'):GetRankTotalPoint(8, 7)[1].rank"), "3");
  EXPECT_EQ(ask("#CfgMgr.Ref():GetFile('Cfg_ActiveReward_Json.json'):GetSortedAwardsCfgs(1)[2]"), "10");
  EXPECT_EQ(ask("Cfg_Award_JsonReader.BuildAwardItemList(305)[2].num"), "2");
  // A script can add a table from JSON text. The row is stored under the key "a" but found by its
  // id, 3.
  scripts.DoString(
      R"(CfgMgr.Ref():Add('Cfg_Draw_Json.json', '{"a": {"id": 3, "drawId": 4, "dropWeight": 5, "award": 6}}'))");
  EXPECT_EQ(ask("Cfg_Draw_JsonReader.GetConfig(3).award"), "6");

  // Takes the language table away, so the text below can only come from what the script has loaded
  // again. The call itself returns no value, hence "nil".
  Tables::Language = nullptr;
  EXPECT_EQ(ask("LanguageMgr.Ref():LoadLanguageCfg()"), "nil");
  EXPECT_NE(LanguageMgr::LanguageUI("profile_13"), "");
  scripts.Close();
}

}  // namespace
}  // namespace Game
