#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// A task of any kind: achievement, battle pass, activity.
struct Cfg_Task_JsonData {
  int id = 0, group = 0, weight = 0;
  CFG_TEXT(task_name)
  CFG_TEXT(taskDesc)          // while it is open
  CFG_TEXT(taskCompleteDesc)  // when it is done
  int needOwnItem = 0;
  int conType = 0;           // what counts; 101 to 109 are achievements
  mutable int conPara1 = 0;  // how much of it. The battle pass fills it in for conType 29
  std::string conPara2;      // depends on conType, like the next
  int conPara3 = 0;
  std::string mods;  // battle types, joined by ;
  int awardID = 0;
  std::string taskIcon;
  int beginDate = 0;  // counts from then on
  int endDate = 0;

  DESCRIBE_RECORD(Cfg_Task_JsonData,
                  FIELDS(id, group, weight, task_name_language, taskDesc_language, taskCompleteDesc_language,
                         needOwnItem, conType, conPara1, conPara2, conPara3, mods, awardID, taskIcon,
                         beginDate, endDate),
                  METHODS(task_name, taskDesc, taskCompleteDesc))
};
class Cfg_Task_JsonReader : public CfgFile<Cfg_Task_JsonData, &Cfg_Task_JsonData::id> {};

/// Main and weekly tasks of scripts.
struct Cfg_MainTask_JsonData {
  int id = 0, preTask = 0, position = 0;
  std::string taskDesc, taskIcon;
  int taskType = 0, roleOnly = 0;
  std::vector<int> taskPara1;
  int taskPara2 = 0, taskWeight = 0, certainReward = 0, cardPackId = 0, itemReward = 0, selectReward = 0,
      rewardSize = 0;

  DESCRIBE_RECORD(Cfg_MainTask_JsonData,
                  FIELDS(id, preTask, position, taskDesc, taskIcon, taskType, roleOnly, taskPara1, taskPara2,
                         taskWeight, certainReward, cardPackId, itemReward, selectReward, rewardSize))
};

class Cfg_MainTask_JsonReader : public CfgFile<Cfg_MainTask_JsonData, &Cfg_MainTask_JsonData::id> {
 public:
  using Tasks = std::vector<const Cfg_MainTask_JsonData*>;
  Cfg_MainTask_JsonReader();
  const Tasks& GetConfig(bool isWeekly) const { return isWeekly ? weeklyConfigs : mainConfigs; }
  int GetCount(bool isWeekly) const {
    return isWeekly ? maxWeeklyPosition : static_cast<int>(mainConfigs.size());
  }
  Tasks mainConfigs, weeklyConfigs;
  int maxWeeklyPosition = 0;

  DESCRIBE_READER(Cfg_MainTask_JsonReader, METHODS(GetConfig, GetCount))
};

/// One chapter of the career.
struct Cfg_CareerTask_JsonData {
  int id = 0;
  std::string chapterName;
  int sort = 0, awardCode1 = 0, awardCode2 = 0, awardCode3 = 0, awardCode4 = 0, taskID1 = 0, taskID2 = 0,
      taskID3 = 0, taskID4 = 0;

  DESCRIBE_RECORD(Cfg_CareerTask_JsonData, FIELDS(id, chapterName, sort, awardCode1, awardCode2, awardCode3,
                                                  awardCode4, taskID1, taskID2, taskID3, taskID4))
};
class Cfg_CareerTask_JsonReader : public CfgFile<Cfg_CareerTask_JsonData, &Cfg_CareerTask_JsonData::id> {};

/// Daily tasks of scripts.
struct Cfg_DailyCycleTask_JsonData {
  int id = 0, taskType = 0, taskPara = 0, copperRate = 0, silverRate = 0, goldRate = 0, copperReward1 = 0,
      copperReward2 = 0, copperReward3 = 0, silverReward1 = 0, silverReward2 = 0, silverReward3 = 0,
      goldReward1 = 0, goldReward2 = 0, goldReward3 = 0;

  DESCRIBE_RECORD(Cfg_DailyCycleTask_JsonData,
                  FIELDS(id, taskType, taskPara, copperRate, silverRate, goldRate, copperReward1,
                         copperReward2, copperReward3, silverReward1, silverReward2, silverReward3,
                         goldReward1, goldReward2, goldReward3))
};
class Cfg_DailyCycleTask_JsonReader
    : public CfgFile<Cfg_DailyCycleTask_JsonData, &Cfg_DailyCycleTask_JsonData::id> {};

/// Activities of scripts.
struct Cfg_Activity_JsonData {
  int activityId = 0;
  std::string title, desc;
  int startDate = 0, endDate = 0;
  std::string bgurl;
  int isValid = 0, activityType = 0;
  CFG_TEXT(addIcon)
  int broadcast = 0;

  DESCRIBE_RECORD(Cfg_Activity_JsonData,
                  FIELDS(activityId, title, desc, startDate, endDate, bgurl, isValid, activityType,
                         addIcon_language, broadcast),
                  METHODS(addIcon))
};
class Cfg_Activity_JsonReader : public CfgFile<Cfg_Activity_JsonData, &Cfg_Activity_JsonData::activityId> {};

/// Activities of scripts, newer form.
struct Cfg_ActivityConfig_JsonData {
  int activityId = 0;
  CFG_TEXT(name)
  int isValid = 0, startDate = 0, endDate = 0, bufferDate = 0, sort = 0;
  CFG_TEXT(addIcon)
  int activityType = 0, broadcast = 0, sequenceUnlock = 0;
  std::vector<int> taskID;
  int rechargeTag = 0;

  DESCRIBE_RECORD(Cfg_ActivityConfig_JsonData,
                  FIELDS(activityId, name_language, isValid, startDate, endDate, bufferDate, sort,
                         addIcon_language, activityType, broadcast, sequenceUnlock, taskID, rechargeTag),
                  METHODS(name, addIcon))
};
class Cfg_ActivityConfig_JsonReader
    : public CfgFile<Cfg_ActivityConfig_JsonData, &Cfg_ActivityConfig_JsonData::activityId> {};

/// Their conditions.
struct Cfg_ActivityCon_JsonData {
  int conId = 0, activityId = 0, conType = 0, param1 = 0, param2 = 0;
  std::string param3;
  int awardId1 = 0, awardId2 = 0;

  DESCRIBE_RECORD(Cfg_ActivityCon_JsonData,
                  FIELDS(conId, activityId, conType, param1, param2, param3, awardId1, awardId2))
};
class Cfg_ActivityCon_JsonReader
    : public CfgFile<Cfg_ActivityCon_JsonData, &Cfg_ActivityCon_JsonData::conId> {};

/// One season of the battle pass.
struct Cfg_ActiveSeason_JsonData {
  int season = 0;
  int beginDate = 0;
  int endDate = 0;  // the first moment of the next
  int month = 0;
  int year = 0;
  int goldBattlePassRechargeTag = 0;  // recharge product of the paid pass
  int goldBattlePassReward = 0, goldPassDefaultVal = 0;
  int spBattlePassRechargeTag = 0;  // and of the better one
  int spBattlePassReward = 0;
  CFG_TEXT(goldBattlePassDesc)
  CFG_TEXT(spBattlePassDesc)
  std::string goldBattlePassBgImg, spBattlePassBgImg;
  CFG_TEXT(markVisible)      // "1": the time left is shown
  CFG_TEXT(bgImg)            // picture by language
  int canBuyCheese = 0;      // 1: levels can be bought
  int activeLevelLimit = 0;  // the highest level

  DESCRIBE_RECORD(Cfg_ActiveSeason_JsonData,
                  FIELDS(season, beginDate, endDate, month, year, goldBattlePassRechargeTag,
                         goldBattlePassReward, goldPassDefaultVal, spBattlePassRechargeTag,
                         spBattlePassReward, goldBattlePassDesc_language, spBattlePassDesc_language,
                         goldBattlePassBgImg, spBattlePassBgImg, markVisible_language, bgImg_language,
                         canBuyCheese, activeLevelLimit),
                  METHODS(goldBattlePassDesc, spBattlePassDesc, markVisible, bgImg))
};

class Cfg_ActiveSeason_JsonReader
    : public CfgFile<Cfg_ActiveSeason_JsonData, &Cfg_ActiveSeason_JsonData::season> {
 public:
  static const Cfg_ActiveSeason_JsonData* GetActiveSeasonConfig(int season) { return GetConfig(season); }
  /// 0 without such a season.
  static int GetActiveLevelLimit(int season);
};

/// A level of the battle pass and the experience that it takes in all.
struct Cfg_ActiveLevel_JsonData {
  int activeLv = 0, needActiveExp = 0;

  DESCRIBE_RECORD(Cfg_ActiveLevel_JsonData, FIELDS(activeLv, needActiveExp))
};
class Cfg_ActiveLevel_JsonReader
    : public CfgFile<Cfg_ActiveLevel_JsonData, &Cfg_ActiveLevel_JsonData::activeLv> {};

/// What a level of the battle pass gives.
struct Cfg_ActiveReward_JsonData {
  int id = 0;
  int activeLv = 0;
  int season = 0;
  int awardType = 0;  // 1: free
  std::string awardIcon;
  CFG_TEXT(awardDesc)
  int commonAward = 0;  // a fixed award
  int selectAward = 0;
  int choiceAward1 = 0;  // or one of three; 0: none
  int choiceAward2 = 0, choiceAward3 = 0;

  DESCRIBE_RECORD(Cfg_ActiveReward_JsonData,
                  FIELDS(id, activeLv, season, awardType, awardIcon, awardDesc_language, commonAward,
                         selectAward, choiceAward1, choiceAward2, choiceAward3),
                  METHODS(awardDesc))
};

class Cfg_ActiveReward_JsonReader
    : public CfgFile<Cfg_ActiveReward_JsonData, &Cfg_ActiveReward_JsonData::id> {
 public:
  using Rewards = std::vector<const Cfg_ActiveReward_JsonData*>;
  Cfg_ActiveReward_JsonReader();
  /// The rewards of a season up to its last level, by level: the free ones and the paid ones.
  std::pair<Rewards, Rewards> GetSortedAwardsCfgs(int month) const;
  static bool IsAwardValid(const Cfg_ActiveReward_JsonData* config) {
    return config && (config->commonAward != 0 || config->choiceAward1 != 0);
  }
  Rewards normalCfgs, forPayCfgs;

  DESCRIBE_READER(Cfg_ActiveReward_JsonReader, METHODS(GetSortedAwardsCfgs, IsAwardValid))
};

/// One day of a sign-in activity.
struct Cfg_SignInReward_JsonData {
  int id = 0, signInDays = 0, award = 0;
  CFG_TEXT(title)

  DESCRIBE_RECORD(Cfg_SignInReward_JsonData, FIELDS(id, signInDays, award, title_language), METHODS(title))
};
class Cfg_SignInReward_JsonReader
    : public CfgFile<Cfg_SignInReward_JsonData, &Cfg_SignInReward_JsonData::id> {};

/// A post of the makers, or a comment under one. The file lists them by ascending groupID.
struct Cfg_OfficialCircle_JsonData {
  int id = 0;
  int sort = 0;     // order of comments
  int groupID = 0;  // a post and its comments
  int display = 0;  // 0: no comment
  int startTime = 0;
  CFG_TEXT(speaker)
  std::string portrait;
  std::string portraitFrame;
  CFG_TEXT(interviewee)  // whom a comment answers
  CFG_TEXT(content)
  CFG_TEXT(roleDescription)  // of the writer of a post
  CFG_TEXT(image)

  DESCRIBE_RECORD(Cfg_OfficialCircle_JsonData,
                  FIELDS(id, sort, groupID, display, startTime, speaker_language, portrait, portraitFrame,
                         interviewee_language, content_language, roleDescription_language, image_language),
                  METHODS(speaker, interviewee, content, roleDescription, image))
};

/// A comment of the makers, as the feed shows it.
struct OfficialComment {
  int64_t time = 0, reviewer = 0, addressee = 0;
  std::string nickname, content, avatar, addresseeName;
  int order = 0;
};

class Cfg_OfficialCircle_JsonReader
    : public CfgFile<Cfg_OfficialCircle_JsonData, &Cfg_OfficialCircle_JsonData::id> {
 public:
  static constexpr int64_t kOfficialIds = 100000000;
  static int64_t GetOfficialId(int id) { return id + kOfficialIds; }
  static int GetConfigId(int64_t officialId) { return static_cast<int>(officialId - kOfficialIds); }
  static bool IsOfficial(int64_t id) { return id > kOfficialIds; }
  static std::vector<OfficialComment> GetOfficialCommentList(int groupId, int atId);
};

}  // namespace Game
