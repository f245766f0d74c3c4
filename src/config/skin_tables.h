#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// One look and voice of a hero. The id divided by ten gives the hero.
struct Cfg_HeroSkin_JsonData {
  int id = 0;
  int order = 0;
  int isActive = 0;
  CFG_TEXT(skinName)
  CFG_TEXT(tips)  // what it is and where it comes from
  int heroId = 0;
  int itemId = 0;        // the item that gives it
  int resourceType = 0;  // first price: item
  int consume = 0;
  int resourceType2 = 0;  // second price; its icon2 stands beside it
  int consume2 = 0;
  int profile = 0;  // rarity
  int skillIndex = 0, skillIndex1 = 0, skillIndex2 = 0;
  std::string model;  // the figure in battle
  std::string uiem;   // card art
  std::string uiem_JA;
  CFG_VOICE(thinkingVoice)  // what the hero says, and below the words to it
  CFG_VOICE(timingVoice)
  CFG_VOICE(manaVoice)
  CFG_VOICE(banningVoice)
  CFG_VOICE(readyVoice)
  CFG_VOICE(dieVoice)
  CFG_VOICE(victoryVoice)
  CFG_VOICE(newVoice)
  CFG_VOICE(bound1Voice)
  CFG_VOICE(bound2Voice)
  CFG_VOICE(bound3Voice)
  CFG_VOICE(bound4Voice)
  CFG_VOICE(bound5Voice)
  CFG_VOICE(likesVoice)
  CFG_VOICE(dislikesVoice)
  CFG_VOICE(unlockVoice)
  CFG_VOICE(levelupVoice)
  CFG_TEXT(thinkingWords)
  CFG_TEXT(timingWords)
  CFG_TEXT(manaWords)
  CFG_TEXT(banningWords)
  CFG_TEXT(readyWords)
  CFG_TEXT(dieWords)
  CFG_TEXT(victoryWords)
  CFG_TEXT(newWords)
  CFG_TEXT(bound1Words)
  CFG_TEXT(bound2Words)
  CFG_TEXT(bound3Words)
  CFG_TEXT(bound4Words)
  CFG_TEXT(bound5Words)
  CFG_TEXT(likesWords)
  CFG_TEXT(dislikesWords)
  CFG_TEXT(unlockWords)
  CFG_TEXT(levelupWords)
  CFG_VOICE(hit1Voice)
  CFG_VOICE(hit2Voice)
  CFG_VOICE(hit3Voice)
  std::string superSkillPortrait;
  std::string peakPortrait;          // large
  std::string battleLifeIcon;        // of profiles
  std::string battleSettlementIcon;  // of card tiles
  std::string skinProtrait;          // of the collection
  std::string vsProtrait;            // before a battle
  std::string newProtrait;           // when it is won
  std::string newCampBg;
  int beginDate = 0;      // from when it is seen
  int beginPurchase = 0;  // from when it can be bought

  DESCRIBE_RECORD(
      Cfg_HeroSkin_JsonData,
      FIELDS(id, order, isActive, skinName_language, tips_language, heroId, itemId, resourceType, consume,
             resourceType2, consume2, profile, skillIndex, skillIndex1, skillIndex2, model, uiem, uiem_JA,
             thinkingVoice_vlanguage, timingVoice_vlanguage, manaVoice_vlanguage, banningVoice_vlanguage,
             readyVoice_vlanguage, dieVoice_vlanguage, victoryVoice_vlanguage, newVoice_vlanguage,
             bound1Voice_vlanguage, bound2Voice_vlanguage, bound3Voice_vlanguage, bound4Voice_vlanguage,
             bound5Voice_vlanguage, likesVoice_vlanguage, dislikesVoice_vlanguage, unlockVoice_vlanguage,
             levelupVoice_vlanguage, thinkingWords_language, timingWords_language, manaWords_language,
             banningWords_language, readyWords_language, dieWords_language, victoryWords_language,
             newWords_language, bound1Words_language, bound2Words_language, bound3Words_language,
             bound4Words_language, bound5Words_language, likesWords_language, dislikesWords_language,
             unlockWords_language, levelupWords_language, hit1Voice_vlanguage, hit2Voice_vlanguage,
             hit3Voice_vlanguage, superSkillPortrait, peakPortrait, battleLifeIcon, battleSettlementIcon,
             skinProtrait, vsProtrait, newProtrait, newCampBg, beginDate, beginPurchase),
      METHODS(skinName, tips, thinkingVoice, timingVoice, manaVoice, banningVoice, readyVoice, dieVoice,
              victoryVoice, newVoice, bound1Voice, bound2Voice, bound3Voice, bound4Voice, bound5Voice,
              likesVoice, dislikesVoice, unlockVoice, levelupVoice, thinkingWords, timingWords, manaWords,
              banningWords, readyWords, dieWords, victoryWords, newWords, bound1Words, bound2Words,
              bound3Words, bound4Words, bound5Words, likesWords, dislikesWords, unlockWords, levelupWords,
              hit1Voice, hit2Voice, hit3Voice))
};

class Cfg_HeroSkin_JsonReader : public CfgFile<Cfg_HeroSkin_JsonData, &Cfg_HeroSkin_JsonData::id> {
 public:
  Cfg_HeroSkin_JsonReader();
  /// In the order of the table.
  std::vector<const Cfg_HeroSkin_JsonData*> GetHeroSkins(int roleID) const;
  /// The skin, or the hero's default one for id 0; none when there is no such row.
  static const Cfg_HeroSkin_JsonData* Find(int skinID, int heroID) {
    return GetConfig(skinID ? skinID : heroID * 10);
  }
  /// The name in a list of effects or sounds that this skin uses, while the hero looks as `specialStateFlag`
  /// says (-1: as always). Empty when the list is.
  static std::string FindVariant(int skinID, const std::vector<std::string>& names, int specialStateFlag);

 private:
  std::unordered_map<int, std::vector<const Cfg_HeroSkin_JsonData*>> heroIDToSkinData_;

  DESCRIBE_READER(Cfg_HeroSkin_JsonReader, METHODS(GetHeroSkins))
};

}  // namespace Game
