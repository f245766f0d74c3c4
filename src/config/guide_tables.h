#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// One hint of the tutorial: what it shows, where, and for how long.
struct Cfg_Tutorial_JsonData {
  int id = 0;
  int type = 0;  // 1 text on colour, 2 several, 3 and 4 a character speaks, 5 and 6 with an arrow, 7 to 11
                 // with decorations
  std::string emotionIcon;  // the character; types 3, 4 and 7 to 11
  int emotionAlignment = 0;
  std::string effectPath;          // the decoration; types 7 to 11
  std::vector<float> effectParam;  // its place: four anchor values, two of the pivot
  CFG_TEXT(tips)
  CFG_VOICE(vocal)
  std::vector<int> position;   // of the text; then that of the decoration
  std::vector<float> anchors;  // of the text: min x, min y, max x, max y; then those of the words beside
  std::vector<float> pivot;    // the same
  float time = 0;              // seconds until it goes by itself; 0: it stays
  int moveDirection = 0;       // of the character
  int arrowDirection = 0;      // two digits: side and place of the arrow
  /// Types 1, 2 and 11: colours of the sheet and of the text, 0 to 255. Type 2: then how far the text stands
  /// from what it is about; type 11: then the same of the decoration and of the text. Types 8 to 10: only
  /// that of the text.
  std::vector<int> param;

  DESCRIBE_RECORD(Cfg_Tutorial_JsonData,
                  FIELDS(id, type, emotionIcon, emotionAlignment, effectPath, effectParam, tips_language,
                         vocal_vlanguage, position, anchors, pivot, time, moveDirection, arrowDirection,
                         param),
                  METHODS(tips, vocal))
};
class Cfg_Tutorial_JsonReader : public CfgFile<Cfg_Tutorial_JsonData, &Cfg_Tutorial_JsonData::id> {};

/// One node of a story. The file lists the stories by ascending triggerID.
struct Cfg_Dialog_JsonData {
  int id = 0;
  int triggerID = 0;         // the story
  int nextID = 0;            // 0: the end
  int type = 0;              // 0 a line, 1 a choice
  std::string triggerEvent;  // a function and its parameter, joined by ;
  int option1 = 0;           // the node it leads to
  std::string optionEvent1;  // as triggerEvent
  CFG_TEXT(optionContent1)   // empty: there is no such choice
  int option2 = 0;
  std::string optionEvent2, optionEvent3;
  CFG_TEXT(optionContent2)
  int option3 = 0;
  CFG_TEXT(optionContent3)
  std::string leftPortrait;  // file name, with "|2" for its third picture
  int flipH_l = 0;           // 1: mirrored
  int light_l = 0;           // lit or dimmed
  std::string emoji_l;       // file name
  std::vector<float> emojiPos_l;
  std::string middlePortrait;
  int flipH_m = 0, flipH_r = 0;
  int light_m = 0, light_r = 0;
  std::string emoji_m, emoji_r;
  std::vector<float> emojiPos_m, emojiPos_r;
  std::string rightPortrait;
  CFG_TEXT(name)  // of the speaker
  CFG_TEXT(content)
  CFG_VOICE(vocal)
  std::string bgMusic;  // "bank@event"
  std::string cg;       // picture behind the scene

  DESCRIBE_RECORD(Cfg_Dialog_JsonData,
                  FIELDS(id, triggerID, nextID, type, triggerEvent, option1, optionEvent1,
                         optionContent1_language, option2, optionEvent2, optionContent2_language, option3,
                         optionEvent3, optionContent3_language, leftPortrait, flipH_l, light_l, emoji_l,
                         emojiPos_l, middlePortrait, flipH_m, light_m, emoji_m, emojiPos_m, rightPortrait,
                         flipH_r, light_r, emoji_r, emojiPos_r, name_language, content_language,
                         vocal_vlanguage, bgMusic, cg),
                  METHODS(optionContent1, optionContent2, optionContent3, name, content, vocal))
};
class Cfg_Dialog_JsonReader : public CfgFile<Cfg_Dialog_JsonData, &Cfg_Dialog_JsonData::id> {};

/// One level of the tutorial.
struct Cfg_NewerLevel_JsonData {
  int id = 0;
  CFG_TEXT(name)
  int postLevel = 0;
  std::string battleScene;
  int npcId = 0, certainReward = 0, cardPackId = 0, playerHandNumInit = 0, aiHandNumInit = 0;
  CFG_TEXT(levelPicPath)
  CFG_TEXT(levelIconPath)
  std::vector<int> lineUpHeroes, lineUpEquips, lineUpItems;

  DESCRIBE_RECORD(Cfg_NewerLevel_JsonData,
                  FIELDS(id, name_language, postLevel, battleScene, npcId, certainReward, cardPackId,
                         playerHandNumInit, aiHandNumInit, levelPicPath_language, levelIconPath_language,
                         lineUpHeroes, lineUpEquips, lineUpItems),
                  METHODS(name, levelPicPath, levelIconPath))
};
class Cfg_NewerLevel_JsonReader : public CfgFile<Cfg_NewerLevel_JsonData, &Cfg_NewerLevel_JsonData::id> {};

/// One activity.
struct Cfg_EventConfig_JsonData {
  int eventId = 0;
  int sort = 0;
  CFG_TEXT(name)
  int monthly = 0;  // 1: its tasks count for the month in which it starts
  int taskSwitch = 0, isValid = 0;
  int startDate = 0;  // all three dates 0: always on
  int endDate = 0;
  int bufferDate = 0;
  int triggerVoice = 0;  // layerType of what the guide says there
  int eventType = 0;
  int jumpButton = 0;  // the card pool that its button opens; 0: no button
  CFG_TEXT(addIcon)
  int broadcast = 0;       // 1: announced with addIcon
  int sequenceUnlock = 0;  // 1: each task needs the one before it
  std::vector<int> taskSequenceUnlock;
  std::vector<int> taskID;
  CFG_TEXT(operationGuide)
  CFG_TEXT(eventGuide)
  CFG_TEXT(floorImage)  // pictures by language
  CFG_TEXT(titleImage)
  CFG_TEXT(sealImage)
  CFG_TEXT(roleImage)
  CFG_TEXT(describeFloorImage)
  CFG_TEXT(unfinishedTaskImage)
  CFG_TEXT(receiveImage)
  CFG_TEXT(taskCompletedImage)
  CFG_TEXT(eventTabActive)
  CFG_TEXT(eventTabDefault)
  CFG_TEXT(part1)
  CFG_TEXT(part2)
  CFG_TEXT(part3)
  CFG_TEXT(part4)
  CFG_TEXT(part5)
  std::string partColor, taskColor, tabHighLightColor, tabDimColor, progressColor, lockColor, eventTimeColor;

  DESCRIBE_RECORD(Cfg_EventConfig_JsonData,
                  FIELDS(eventId, sort, name_language, monthly, taskSwitch, isValid, startDate, endDate,
                         bufferDate, triggerVoice, eventType, jumpButton, addIcon_language, broadcast,
                         sequenceUnlock, taskSequenceUnlock, taskID, operationGuide_language,
                         eventGuide_language, floorImage_language, titleImage_language, sealImage_language,
                         roleImage_language, describeFloorImage_language, unfinishedTaskImage_language,
                         receiveImage_language, taskCompletedImage_language, eventTabActive_language,
                         eventTabDefault_language, part1_language, part2_language, part3_language,
                         part4_language, part5_language, partColor, taskColor, tabHighLightColor, tabDimColor,
                         progressColor, lockColor, eventTimeColor),
                  METHODS(name, addIcon, operationGuide, eventGuide, floorImage, titleImage, sealImage,
                          roleImage, describeFloorImage, unfinishedTaskImage, receiveImage,
                          taskCompletedImage, eventTabActive, eventTabDefault, part1, part2, part3, part4,
                          part5))
};
class Cfg_EventConfig_JsonReader
    : public CfgFile<Cfg_EventConfig_JsonData, &Cfg_EventConfig_JsonData::eventId> {};

/// A hero's story; its id is the hero's times ten.
struct Cfg_HeroStory_JsonData {
  int id = 0;  // the hero's number times ten
  int heroId = 0, chapterId = 0;
  CFG_TEXT(desc)

  DESCRIBE_RECORD(Cfg_HeroStory_JsonData, FIELDS(id, heroId, chapterId, desc_language), METHODS(desc))
};
class Cfg_HeroStory_JsonReader : public CfgFile<Cfg_HeroStory_JsonData, &Cfg_HeroStory_JsonData::id> {};

/// Talks of scripts.
struct Cfg_Dialogue_JsonData {
  std::string id, nextid;
  std::vector<std::string> left, right;
  std::string voice, music;
  int musicstop = 0, show_bg = 0;
  std::string name_sc, sentence_sc, name_tc, sentence_tc, name_en, sentence_en;

  DESCRIBE_RECORD(Cfg_Dialogue_JsonData,
                  FIELDS(id, nextid, left, right, voice, music, musicstop, show_bg, name_sc, sentence_sc,
                         name_tc, sentence_tc, name_en, sentence_en))
};
class Cfg_Dialogue_JsonReader : public CfgFile<Cfg_Dialogue_JsonData, &Cfg_Dialogue_JsonData::id> {};

/// Levels of scripts.
struct Cfg_Level_JsonData {
  int id = 0;
  std::string name, levelDisc;
  int levelType = 0, postLevel = 0, sort = 0, demandChar = 0, demandCharLevel = 0, unlockRank = 0,
      levelDrop = 0;
  std::string battleScene;
  int npcId = 0;

  DESCRIBE_RECORD(Cfg_Level_JsonData, FIELDS(id, name, levelDisc, levelType, postLevel, sort, demandChar,
                                             demandCharLevel, unlockRank, levelDrop, battleScene, npcId))
};
class Cfg_Level_JsonReader : public CfgFile<Cfg_Level_JsonData, &Cfg_Level_JsonData::id> {};

/// Unlockings of scripts.
struct Cfg_SystemOpen_JsonData {
  int id = 0;
  std::string name;
  int openCondition = 0, order = 0, triggerLayer = 0;

  DESCRIBE_RECORD(Cfg_SystemOpen_JsonData, FIELDS(id, name, openCondition, order, triggerLayer))
};
class Cfg_SystemOpen_JsonReader : public CfgFile<Cfg_SystemOpen_JsonData, &Cfg_SystemOpen_JsonData::id> {};

}  // namespace Game
