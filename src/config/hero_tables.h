#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

enum class HeroType { Defense = 1, Physic, Magic, Assist, Export };

/// The word for a card's rarity from 1 to 4.
std::string RareName(int rare);

/// One hero. Its default skin has the id hero_id * 10, its levels the ids hero_id * 100 + level.
struct Cfg_Hero_JsonData {
  int hero_id = 0;  // the server names heroes by it
  CFG_TEXT(hero_name)
  CFG_TEXT(hero_name1)  // short, in large letters
  int rare = 0;
  int heroType = 0;         // a HeroType; also the colour of the card
  std::string career_icon;  // of the class
  int sex = 0, camp = 0;
  CFG_TEXT(campName)
  std::string hero_cv;  // text key of the voice actor; "{0}" is the voice language
  std::string campIcon;
  std::string hero_illustration;  // shown once the card has enough stars
  CFG_TEXT(heroBirth)
  int heroBirthMonth = 0, heroBirthDay = 0;
  CFG_TEXT(heroAligment)
  int heroDimensional_con = 0;  // six abilities, drawn as a star
  int heroDimensional_str = 0;
  int heroDimensional_dex = 0;
  int heroDimensional_int = 0;
  int heroDimensional_wis = 0;
  int heroDimensional_ext = 0;
  int selectable = 0;  // 1: can be tried out
  int max_anger = 0, init_anger = 0;
  std::vector<int> skins;
  std::string skills;         // of the card, joined by ;
  std::string skillUnlockLv;  // the level of each
  std::string derivedSkill;   // more skills, where they are asked for
  int initLevel = 0;          // shown while the player has no such card
  int peakRandom = 0;
  int active = 0;                 // 1: in the game
  int beginDate = 0;              // released from then on
  std::vector<int> specialState;  // states that change the look; the n-th makes it look n
  int talentStoneConsume = 0;     // the item that pays for talents
  int graduationAward = 0;

  HeroType eHeroType() const { return static_cast<HeroType>(heroType); }
  std::string GetRareName() const;
  std::string GetHeroTypeName() const;
  std::string GetHeroCV() const;
  /// Fills SkillIdToUnlockLv; for scripts.
  void Refresh();
  std::map<int, int> SkillIdToUnlockLv;

  // What the hero's skin says; 0 stands for the default one. Empty when neither has a row.
  std::string GetModel(int skinID) const;
  std::string GetUIem(int skinID) const;
  std::string GetSkinProtrait(int skinID) const;
  std::string GetThinkingVoice(int skinID) const;
  std::string GetTimingVoice(int skinID) const;
  std::string GetManaVoice(int skinID) const;
  std::string GetBanningVoice(int skinID) const;
  std::string GetReadyVoice(int skinID) const;
  std::string GetThinkingWords(int skinID) const;
  std::string GetTimingWords(int skinID) const;
  std::string GetManaWords(int skinID) const;
  std::string GetBanningWords(int skinID) const;
  std::string GetReadyWords(int skinID) const;
  std::string GetDieVoice(int skinID) const;
  std::string GetHitVoice1(int skinID) const;
  std::string GetHitVoice2(int skinID) const;
  std::string GetHitVoice3(int skinID) const;
  std::string GetSuperSkillPortrait(int skinID) const;
  std::string GetPeakPortrait(int skinID) const;
  std::string GetBattleLifeIcon(int skinID) const;
  std::string GetBattleSettlementIcon(int skinID) const;
  std::string GetVsProtraitVoice(int skinID) const;  // a picture, whatever its name says

  DESCRIBE_RECORD(Cfg_Hero_JsonData,
                  FIELDS(hero_id, hero_name_language, hero_name1_language, rare, heroType, career_icon, sex,
                         camp, campName_language, hero_cv, campIcon, hero_illustration, heroBirth_language,
                         heroBirthMonth, heroBirthDay, heroAligment_language, heroDimensional_con,
                         heroDimensional_str, heroDimensional_dex, heroDimensional_int, heroDimensional_wis,
                         heroDimensional_ext, selectable, max_anger, init_anger, skins, skills, skillUnlockLv,
                         derivedSkill, initLevel, peakRandom, active, beginDate, specialState,
                         talentStoneConsume, graduationAward),
                  METHODS(hero_name, hero_name1, campName, heroBirth, heroAligment, GetRareName,
                          GetHeroTypeName, GetHeroCV, Refresh, GetModel, GetUIem, GetSkinProtrait,
                          GetThinkingVoice, GetTimingVoice, GetManaVoice, GetBanningVoice, GetReadyVoice,
                          GetThinkingWords, GetTimingWords, GetManaWords, GetBanningWords, GetReadyWords,
                          GetDieVoice, GetHitVoice1, GetHitVoice2, GetHitVoice3, GetSuperSkillPortrait,
                          GetPeakPortrait, GetBattleLifeIcon, GetBattleSettlementIcon, GetVsProtraitVoice))
};

class Cfg_Hero_JsonReader : public CfgFile<Cfg_Hero_JsonData, &Cfg_Hero_JsonData::hero_id> {
 public:
  /// The hero's own skills, then its derived ones if asked for.
  static std::vector<int> GetOwerSkillIDList(int heroID, bool derivativeSkill);
  std::vector<int> GetRankUnlockHeroIdList(int rankGrade) const;
  std::unordered_map<int, std::vector<int>> RankUnlockHeroCfgId;  // for scripts to fill

  DESCRIBE_READER(Cfg_Hero_JsonReader, METHODS(GetOwerSkillIDList, GetRankUnlockHeroIdList))
};

/// A hero at one level; the id is hero_id * 100 + heroLv.
struct Cfg_HeroLvUp_JsonData {
  int id = 0;  // hero_id * 100 + heroLv
  int hero_id = 0;
  int heroLv = 0;
  int hpMax = 0;
  int attack = 0;
  int consumeId1 = 0;   // price of the next level: copies of the card
  int consumeNum1 = 0;  // -1: this is the highest level
  int consumeId2 = 0;
  int consumeNum2 = 0;
  int needCardTotalLevel = 0;  // levels of all the player's cards together
  int overflowLimit = 0;
  int levelUpAward = 0;

  DESCRIBE_RECORD(Cfg_HeroLvUp_JsonData,
                  FIELDS(id, hero_id, heroLv, hpMax, attack, consumeId1, consumeNum1, consumeId2, consumeNum2,
                         needCardTotalLevel, overflowLimit, levelUpAward))
};

class Cfg_HeroLvUp_JsonReader : public CfgFile<Cfg_HeroLvUp_JsonData, &Cfg_HeroLvUp_JsonData::id> {
 public:
  Cfg_HeroLvUp_JsonReader();
  static int GetHeroLvUpId(int heroCfgId, int heroLv) { return heroCfgId * 100 + heroLv; }
  static const Cfg_HeroLvUp_JsonData* GetHeroLvUpCfg(int heroCfgId, int heroLv) {
    return GetConfig(GetHeroLvUpId(heroCfgId, heroLv));
  }
  std::vector<const Cfg_HeroLvUp_JsonData*> GetHeroLvUps(int heroId) const;
  int GetHeroMaxLv(int heroId) const;
  std::unordered_map<int, std::vector<const Cfg_HeroLvUp_JsonData*>> HeroIdToList;
  std::unordered_map<int, int> HeroIdToMaxLv;

  DESCRIBE_READER(Cfg_HeroLvUp_JsonReader, METHODS(GetHeroLvUpId, GetHeroLvUpCfg, GetHeroLvUps, GetHeroMaxLv))
};

/// A talent that one hero can learn, and what it grants.
struct Cfg_HeroTalent_JsonData {
  int id = 0;  // the server names talents by it
  int heroId = 0;
  int sort = 0;
  int visible = 0;  // 1: listed and counted
  CFG_TEXT(name)
  CFG_TEXT(desc)  // with places {0} to {2}
  CFG_TEXT(story)
  std::string A, B, C, D;                       // numbers of the formulas
  std::string descPara1, descPara2, descPara3;  // formulas for {0} to {2}
  int dscParaType = 0;                          // a SkillType
  std::string icon;
  std::string icon_small;    // on the cards that it grants
  std::string skill;         // granted instead of the hero's own; empty: those stay
  std::string derivedSkill;  // granted besides
  int effectId = 0;
  int talentForgetStart = 0;  // a learned talent can be forgotten from here
  int talentForgetEnd = 0;    // to here

  /// The description with the numbers of the hero's card.
  std::string GetTalentDescription() const;
  /// With those of another level.
  std::string DescriptionAt(const Cfg_HeroLvUp_JsonData* level) const;
  /// The level that the player's hero has reached; none for one that he doesn't know. The collection answers.
  static inline const Cfg_HeroLvUp_JsonData* (*LevelReached)(int heroId) = nullptr;

  DESCRIBE_RECORD(Cfg_HeroTalent_JsonData,
                  FIELDS(id, heroId, sort, visible, name_language, desc_language, story_language, A, B, C, D,
                         descPara1, descPara2, descPara3, dscParaType, icon, icon_small, skill, derivedSkill,
                         effectId, talentForgetStart, talentForgetEnd),
                  METHODS(name, desc, story, GetTalentDescription))
};

class Cfg_HeroTalent_JsonReader : public CfgFile<Cfg_HeroTalent_JsonData, &Cfg_HeroTalent_JsonData::id> {
 public:
  /// The skills that a talent grants: its own or else the hero's, then the derived ones.
  static std::vector<int> GetSkillList(int talentID);
  static std::vector<int> GetHeroSkillList(int heroID) {
    return Cfg_Hero_JsonReader::GetOwerSkillIDList(heroID, true);
  }
  /// Which talent of the hero has brought this card into the game. False for the hero's ordinary cards.
  static bool TryGetHeroTalentBySkill(std::string_view skillStr, int heroID,
                                      const Cfg_HeroTalent_JsonData*& talentCfg);
  static bool TryGetHeroTalentBySkill(int skillID, int heroID, int talentID,
                                      const Cfg_HeroTalent_JsonData*& talentCfg);
};

/// How many talent stones the hero's n-th talent costs.
struct Cfg_HeroTalentConsume_JsonData {
  int count = 0;              // 1 for a hero's first talent
  int goldCardConsume = 0;    // rarity 3
  int silverCardConsume = 0;  // rarity 2
  int bronzeCardConsume = 0;  // rarity 1

  DESCRIBE_RECORD(Cfg_HeroTalentConsume_JsonData,
                  FIELDS(count, goldCardConsume, silverCardConsume, bronzeCardConsume))
};

class Cfg_HeroTalentConsume_JsonReader
    : public CfgFile<Cfg_HeroTalentConsume_JsonData, &Cfg_HeroTalentConsume_JsonData::count> {
 public:
  static int GetTalentConsumeNum(int cfgID, int heroID);
};

/// A line that the guide speaks on a screen.
struct Cfg_TriggerVoice_JsonData {
  int id = 0;
  int layerType = 0;    // -1: the shops; else the triggerVoice of an activity
  int triggerNode = 0;  // a VoiceModel::ConditionType
  CFG_TEXT(content)
  CFG_VOICE(voice)

  DESCRIBE_RECORD(Cfg_TriggerVoice_JsonData,
                  FIELDS(id, layerType, triggerNode, content_language, voice_vlanguage),
                  METHODS(content, voice))
};

class Cfg_TriggerVoice_JsonReader
    : public CfgFile<Cfg_TriggerVoice_JsonData, &Cfg_TriggerVoice_JsonData::id> {
 public:
  Cfg_TriggerVoice_JsonReader();
  std::vector<const Cfg_TriggerVoice_JsonData*> GetLayerVoiceNoteList(int layerType, int condition) const;
  std::unordered_map<int, std::vector<const Cfg_TriggerVoice_JsonData*>> layerTypeDicVoiceData;
};

}  // namespace Game
