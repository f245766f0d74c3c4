#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// One hint of the tutorial: what it shows, where, and for how long.
struct Cfg_Tutorial_JsonData {
  int id = 0;                      // record key; the tutorial step's guidance id
  int type = 0;                    // widget kind: 1 coloured text
  std::string emotionIcon;         // asset of the character picture (kinds 3, 4 and 7 to 11)
  int emotionAlignment = 0;        // alignment code of the character picture
  std::string effectPath;          // asset of the decoration (kinds 7 to 11)
  std::vector<float> effectParam;  // the decoration's placement: four anchor values, then two pivot values
  CFG_TEXT(tips)                   // the guidance text
  CFG_VOICE(vocal)                 // the voice line
  std::vector<int> position;       // x and y of the text widget
  std::vector<float> anchors;      // the text widget's anchor rectangle: min x, min y, max x, max y
  std::vector<float> pivot;        // the text widget's pivot x and y
  float time = 0;                  // seconds the widget stays before the tutorial layer starts to close
  int moveDirection = 0;           // direction code of the character picture's movement
  int arrowDirection = 0;          // two-digit code of the arrowed texts
  std::vector<int> param;          // per kind; kinds 1 and 2: eight values 0 to 255, the background colour

  DESCRIBE_RECORD(Cfg_Tutorial_JsonData,
                  FIELDS(id, type, emotionIcon, emotionAlignment, effectPath, effectParam, tips_language,
                         vocal_vlanguage, position, anchors, pivot, time, moveDirection, arrowDirection,
                         param),
                  METHODS(tips, vocal))
};
class Cfg_Tutorial_JsonReader : public CfgFile<Cfg_Tutorial_JsonData, &Cfg_Tutorial_JsonData::id> {};

/// One node of a story. The file lists the stories by ascending triggerID.
struct Cfg_Dialog_JsonData {
  int id = 0;                // record key and node id
  int triggerID = 0;         // the story the node belongs to
  int nextID = 0;            // node that follows; 0 or less ends the story
  int type = 0;              // 0 a spoken line, 1 a choice
  std::string triggerEvent;  // a function name, then ';' and a parameter, that the story runs at this node
  int option1 = 0;           // node that choice 1 leads to
  std::string optionEvent1;  // function name, ';' and parameter run by choice 1
  CFG_TEXT(optionContent1)   // text of choice 1; an empty key means the choice does not exist
  int option2 = 0;           // as option1 for choice 2
  std::string optionEvent2, optionEvent3;  // as optionEvent1
  CFG_TEXT(optionContent2)
  int option3 = 0;  // as option1 for choice 3
  CFG_TEXT(optionContent3)
  std::string leftPortrait;                   // portrait picture name of the left place
  int flipH_l = 0;                            // 1 mirrors the left portrait
  int light_l = 0;                            // state of the left portrait (lit or dimmed)
  std::string emoji_l;                        // expression picture name shown at the left portrait
  std::vector<float> emojiPos_l;              // x and y of that expression; fewer than two values: 0, 0
  std::string middlePortrait;                 // as leftPortrait for the middle place
  int flipH_m = 0, flipH_r = 0;               // as flipH_l
  int light_m = 0, light_r = 0;               // as light_l
  std::string emoji_m, emoji_r;               // as emoji_l
  std::vector<float> emojiPos_m, emojiPos_r;  // as emojiPos_l
  std::string rightPortrait;                  // as leftPortrait for the right place
  CFG_TEXT(name)                              // speaker's name of a line
  CFG_TEXT(content)                           // the spoken line
  CFG_VOICE(vocal)                            // the line's voice
  std::string bgMusic;                        // background music in the FMOD form of the audio table
  std::string cg;                             // background picture of the story screen at this node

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
  int id = 0;     // record key: the tutorial level number
  CFG_TEXT(name)  // the level's title
  int postLevel = 0;
  std::string battleScene;
  int npcId = 0, certainReward = 0, cardPackId = 0, playerHandNumInit = 0, aiHandNumInit = 0;
  CFG_TEXT(levelPicPath)   // per-language asset name of the level's picture
  CFG_TEXT(levelIconPath)  // per-language asset name of the level's icon in the level list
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
  int eventId = 0;  // record key: the activity id the server uses
  int sort = 0;     // display order of the activity
  CFG_TEXT(name)    // activity name
  int monthly = 0;  // non-zero: a monthly activity
  int taskSwitch = 0, isValid = 0;
  int startDate = 0;       // start, in seconds since 1970 compared with the server time; startDate
  int endDate = 0;         // end, in seconds since 1970
  int bufferDate = 0;      // third time value; only its being 0 is looked at
  int triggerVoice = 0;    // layer type of the hero voice shown on the activity screen
  int eventType = 0;       // activity type
  int jumpButton = 0;      // card pool that the activity's jump button opens; 0 hides the button
  CFG_TEXT(addIcon)        // icon announcing the activity
  int broadcast = 0;       // 1, together with a non-empty addIcon, announces the activity with that icon
  int sequenceUnlock = 0;  // non-zero: each task of taskID after the first needs the one before it
  std::vector<int> taskSequenceUnlock;
  std::vector<int> taskID;  // the activity's task ids, in order
  CFG_TEXT(operationGuide)
  CFG_TEXT(eventGuide)
  CFG_TEXT(floorImage)  // per-language picture
  CFG_TEXT(titleImage)
  CFG_TEXT(sealImage)
  CFG_TEXT(roleImage)
  CFG_TEXT(describeFloorImage)
  CFG_TEXT(unfinishedTaskImage)
  CFG_TEXT(receiveImage)
  CFG_TEXT(taskCompletedImage)
  CFG_TEXT(eventTabActive)   // picture of the selected tab
  CFG_TEXT(eventTabDefault)  // picture of the unselected tab
  CFG_TEXT(part1)            // text part 1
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
  int id = 0;  // record key; the hero detail screen looks up the hero card's id times ten
  int heroId = 0, chapterId = 0;
  CFG_TEXT(desc)  // the story text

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
