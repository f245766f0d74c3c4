#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// One look and voice of a hero. The id divided by ten gives the hero.
struct Cfg_HeroSkin_JsonData {
  int id = 0;     // the skin id; the key
  int order = 0;  // display order among the hero's skins (skin overview, collectables, shop)
  int isActive = 0;
  CFG_TEXT(skinName)      // skin name
  CFG_TEXT(tips)          // description of the skin and how it is obtained
  int heroId = 0;         // the hero the skin belongs to
  int itemId = 0;         // the skin's item
  int resourceType = 0;   // item id of the first price
  int consume = 0;        // amount of the first price
  int resourceType2 = 0;  // item id of the second price; that item's icon2 is the price icon
  int consume2 = 0;       // amount of the second price
  int profile = 0;        // the skin's rarity (collectable lists, new-skin screen)
  int skillIndex = 0, skillIndex1 = 0, skillIndex2 = 0;
  std::string model;  // the battle character of this skin (Cfg_Hero_JsonData.GetModel)
  std::string uiem;   // the skin's card art: hero card details, profiles, award items
  std::string uiem_JA;
  CFG_VOICE(thinkingVoice)  // voice type 1, thinking
  CFG_VOICE(timingVoice)    // voice type 2, timing
  CFG_VOICE(manaVoice)      // voice type 3, lack of mana
  CFG_VOICE(banningVoice)   // voice type 4, banning
  CFG_VOICE(readyVoice)     // voice type 5, super skill ready
  CFG_VOICE(dieVoice)       // voice type 6, death
  CFG_VOICE(victoryVoice)   // voice type 7, victory
  CFG_VOICE(newVoice)       // spoken on the new-skin screen when the skin is won
  CFG_VOICE(bound1Voice)    // voice type 15, bond line 1
  CFG_VOICE(bound2Voice)    // voice type 16, bond line 2
  CFG_VOICE(bound3Voice)    // voice type 17, bond line 3
  CFG_VOICE(bound4Voice)    // voice type 18, bond line 4
  CFG_VOICE(bound5Voice)    // voice type 19, bond line 5
  CFG_VOICE(likesVoice)     // voice type 13, likes
  CFG_VOICE(dislikesVoice)  // voice type 14, dislikes
  CFG_VOICE(unlockVoice)    // voice type 11, unlock. The default skin's line is spoken on the new-hero
  CFG_VOICE(levelupVoice)   // voice type 12, upgrade. Spoken when the hero is upgraded on the hero detail
  CFG_TEXT(thinkingWords)   // subtitle of the thinking line
  CFG_TEXT(timingWords)     // subtitle of the timing line
  CFG_TEXT(manaWords)       // subtitle of the lack-of-mana line
  CFG_TEXT(banningWords)    // subtitle of the banning line
  CFG_TEXT(readyWords)      // subtitle of the super-skill-ready line
  CFG_TEXT(dieWords)        // subtitle of the death line
  CFG_TEXT(victoryWords)    // subtitle of the victory line
  CFG_TEXT(newWords)        // subtitle of the new-skin line
  CFG_TEXT(bound1Words)     // subtitle of bond line 1
  CFG_TEXT(bound2Words)     // subtitle of bond line 2
  CFG_TEXT(bound3Words)     // subtitle of bond line 3
  CFG_TEXT(bound4Words)     // subtitle of bond line 4
  CFG_TEXT(bound5Words)     // subtitle of bond line 5
  CFG_TEXT(likesWords)      // subtitle of the likes line
  CFG_TEXT(dislikesWords)   // subtitle of the dislikes line
  CFG_TEXT(unlockWords)     // subtitle of the unlock line
  CFG_TEXT(levelupWords)    // subtitle of the upgrade line
  CFG_VOICE(hit1Voice)      // first hurt line in battle (no subtitle)
  CFG_VOICE(hit2Voice)      // second hurt line
  CFG_VOICE(hit3Voice)      // third hurt line
  std::string superSkillPortrait;    // portrait shown while the hero's super skill plays
  std::string peakPortrait;          // large portrait: lobby, hero detail screen, card details
  std::string battleLifeIcon;        // hero icon of player profiles
  std::string battleSettlementIcon;  // hero picture of card tiles
  std::string skinProtrait;          // the skin's picture in collectable lists
  std::string vsProtrait;            // portrait on the battle intro (VS) screen
  std::string newProtrait;           // portrait on the new-hero and new-skin screens
  std::string newCampBg;             // camp background on the new-hero and new-skin screens
  int beginDate = 0;                 // release time of the skin as a collectable
  int beginPurchase = 0;             // time from which the skin can be bought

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
  std::unordered_map<int, std::vector<const Cfg_HeroSkin_JsonData*>> _heroIDToSkinData;

  DESCRIBE_READER(Cfg_HeroSkin_JsonReader, METHODS(GetHeroSkins))
};

}  // namespace Game
