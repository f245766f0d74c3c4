#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// A battlefield. Battles use the first active one.
struct Cfg_BattleScene_JsonData {
  int id = 0;
  int isActive = 0;        // 1: the scenery is in use. Every battle uses the first record in table order
  std::string scene_path;  // the battlefield object. Its asset bundle is named by the path up to its last
  std::string sceneCurtain_path;  // the curtain object, placed inside the battlefield object under its child
  std::vector<std::string> audio_id;  // audio keys of the battle music

  DESCRIBE_RECORD(Cfg_BattleScene_JsonData, FIELDS(id, isActive, scene_path, sceneCurtain_path, audio_id))
};
class Cfg_BattleScene_JsonReader : public CfgFile<Cfg_BattleScene_JsonData, &Cfg_BattleScene_JsonData::id> {};

/// What heroes say to each other when a battle opens.
struct Cfg_BattleChat_JsonData {
  int id = 0;
  int leftSkin = 0;      // skin id of the hero who speaks the first line in battle
  int rightSkin = 0;     // skin id of the hero who answers (exchanges only)
  int isVisable = 0;     // 0: the line is not listed on the hero voice page; any other value
  int dialogueType = 0;  // 1: an exchange between two heroes (a question and a reply); 2
  int skinID1 = 0;       // on the hero voice page: the skin that speaks the first line of an exchange
  CFG_TEXT(content1)     // subtitle of the first line
  CFG_VOICE(voice1)      // voice of the first line
  int skinID2 = 0;       // on the hero voice page: the skin that speaks the reply
  CFG_TEXT(content2)     // subtitle of the reply
  CFG_VOICE(voice2)      // voice of the reply
  int beginDate = 0;     // release time: the hero voice page lists the line once it is reached

  DESCRIBE_RECORD(Cfg_BattleChat_JsonData,
                  FIELDS(id, leftSkin, rightSkin, isVisable, dialogueType, skinID1, content1_language,
                         voice1_vlanguage, skinID2, content2_language, voice2_vlanguage, beginDate),
                  METHODS(content1, voice1, content2, voice2))
};
class Cfg_BattleChat_JsonReader : public CfgFile<Cfg_BattleChat_JsonData, &Cfg_BattleChat_JsonData::id> {};

/// An emoji of battles, also a collectable.
struct Cfg_Emotion_JsonData {
  int id = 0;              // the emoji id; the key. Emojis are items of kind Emotion
  int order = 0;           // display order among the collectable emojis
  int defaultPossess = 0;  // 1: every player has the emoji from the start
  CFG_TEXT(tips)           // description and how to obtain it
  int show = 0;            // 0: the emoji is never listed among the collectables
  int firstHero = 0, emotionType = 0, needWins = 0, needCoin = 0;
  int activeItem = 0;     // item id that activates the emoji
  int resourceType = 0;   // item id of the first price
  int consume = 0;        // amount of the first price
  int resourceType2 = 0;  // item id of the second price; that item's icon2 is the price icon
  int consume2 = 0;       // amount of the second price
  std::string image;      // the emoji picture: collectables, award items, emojis shown in battle
  std::string audio;
  int beginPurchase = 0;  // time from which the emoji can be bought
  int beginDate = 0;      // release time: before it is reached the emoji is listed only if the player

  DESCRIBE_RECORD(Cfg_Emotion_JsonData,
                  FIELDS(id, order, defaultPossess, tips_language, show, firstHero, emotionType, needWins,
                         needCoin, activeItem, resourceType, consume, resourceType2, consume2, image, audio,
                         beginPurchase, beginDate),
                  METHODS(tips))
};
class Cfg_Emotion_JsonReader : public CfgFile<Cfg_Emotion_JsonData, &Cfg_Emotion_JsonData::id> {};

}  // namespace Game
