#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// A battlefield. Battles use the first active one.
struct Cfg_BattleScene_JsonData {
  int id = 0;
  int isActive = 0;                   // 1: in use
  std::string scene_path;             // the battlefield, in a bundle of its folder
  std::string sceneCurtain_path;      // hung into the battlefield's node "Location"
  std::vector<std::string> audio_id;  // keys of the music, played in random order

  DESCRIBE_RECORD(Cfg_BattleScene_JsonData, FIELDS(id, isActive, scene_path, sceneCurtain_path, audio_id))
};
class Cfg_BattleScene_JsonReader : public CfgFile<Cfg_BattleScene_JsonData, &Cfg_BattleScene_JsonData::id> {};

/// What heroes say to each other when a battle opens.
struct Cfg_BattleChat_JsonData {
  int id = 0;
  int leftSkin = 0;      // speaks first in battle
  int rightSkin = 0;     // answers; exchanges only
  int isVisable = 0;     // 0: not on the hero's voice page
  int dialogueType = 0;  // 1 an exchange of two heroes, 2 what one says to anybody
  int skinID1 = 0;       // speaks first on the voice page
  CFG_TEXT(content1)
  CFG_VOICE(voice1)
  int skinID2 = 0;  // answers there
  CFG_TEXT(content2)
  CFG_VOICE(voice2)
  int beginDate = 0;  // from when the voice page has it

  DESCRIBE_RECORD(Cfg_BattleChat_JsonData,
                  FIELDS(id, leftSkin, rightSkin, isVisable, dialogueType, skinID1, content1_language,
                         voice1_vlanguage, skinID2, content2_language, voice2_vlanguage, beginDate),
                  METHODS(content1, voice1, content2, voice2))
};
class Cfg_BattleChat_JsonReader : public CfgFile<Cfg_BattleChat_JsonData, &Cfg_BattleChat_JsonData::id> {};

/// An emoji of battles, also a collectable.
struct Cfg_Emotion_JsonData {
  int id = 0;              // also the first parameter of its item
  int order = 0;           // place in the collection
  int defaultPossess = 0;  // 1: owned from the start
  CFG_TEXT(tips)
  int show = 0;  // 0: not in the collection
  int firstHero = 0, emotionType = 0, needWins = 0, needCoin = 0;
  int activeItem = 0;    // the item that gives it, and its name
  int resourceType = 0;  // first price: item
  int consume = 0;
  int resourceType2 = 0;  // second price; its icon2 stands beside it
  int consume2 = 0;
  std::string image;
  std::string audio;
  int beginPurchase = 0;  // from when it can be bought
  int beginDate = 0;      // from when others than its owners see it

  DESCRIBE_RECORD(Cfg_Emotion_JsonData,
                  FIELDS(id, order, defaultPossess, tips_language, show, firstHero, emotionType, needWins,
                         needCoin, activeItem, resourceType, consume, resourceType2, consume2, image, audio,
                         beginPurchase, beginDate),
                  METHODS(tips))
};
class Cfg_Emotion_JsonReader : public CfgFile<Cfg_Emotion_JsonData, &Cfg_Emotion_JsonData::id> {};

}  // namespace Game
