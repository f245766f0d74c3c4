#pragma once

#include <functional>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// Ranks of scripts.
struct Cfg_ArenaRank_JsonData {
  int id = 0;
  std::string rankName;
  int mode = 0;  // 1 the arena, else the peak
  int rank = 0;
  int totalPoint = 0;  // where it begins
  int displayStar = 0, arenaMatchAiTime = 0, aiMiniAiIntensity = 0, arenaFailureprotect = 0,
      aiIntensityCorrectEsay = 0, arenaExpectMatchNum = 0, arenaSurrenderPenaltiesh = 0,
      seasonCopperAward = 0, seasonSilverAward = 0, seasonGoldAward = 0, seasonCertainAward = 0,
      seasonRankSettlement = 0;
  float seasonScoreSettlement = 0;
  std::string rankIconBig, rankIconNum, rankIcon, rankIconMini;

  DESCRIBE_RECORD(Cfg_ArenaRank_JsonData,
                  FIELDS(id, rankName, mode, rank, totalPoint, displayStar, arenaMatchAiTime,
                         aiMiniAiIntensity, arenaFailureprotect, aiIntensityCorrectEsay, arenaExpectMatchNum,
                         arenaSurrenderPenaltiesh, seasonCopperAward, seasonSilverAward, seasonGoldAward,
                         seasonCertainAward, seasonRankSettlement, seasonScoreSettlement, rankIconBig,
                         rankIconNum, rankIcon, rankIconMini))
};

class Cfg_ArenaRank_JsonReader : public CfgFile<Cfg_ArenaRank_JsonData, &Cfg_ArenaRank_JsonData::id> {
 public:
  struct Stars {
    int StarNum = 0, StarNumMax = 0, Grade = 0;
    DESCRIBE_RECORD(Stars, FIELDS(StarNum, StarNumMax, Grade))
  };
  Cfg_ArenaRank_JsonReader();
  // Mode 1 is the arena's ladder, every other one the peak's.
  const Cfg_ArenaRank_JsonData* GetRankData(int rank, int mode) const;
  const Cfg_ArenaRank_JsonData* GetMinRankData(int mode) const { return Of(mode).min; }
  const Cfg_ArenaRank_JsonData* GetMaxRankData(int mode) const { return Of(mode).max; }
  Stars GetStarNumAndGrade(int Score, int mode = 1) const;

 private:
  struct Ladder {
    const Cfg_ArenaRank_JsonData *min = nullptr, *max = nullptr;
    std::map<int, const Cfg_ArenaRank_JsonData*> ranks;
  };
  const Ladder& Of(int mode) const { return mode == 1 ? arena_ : peak_; }
  Ladder arena_, peak_;

  DESCRIBE_READER(Cfg_ArenaRank_JsonReader,
                  METHODS(GetRankData, GetMinRankData, GetMaxRankData, GetStarNumAndGrade))
};

/// Star rules of scripts.
struct Cfg_ArenaStar_JsonData {
  int id = 0, lowerLimit = 0, upperLimit = 0, winStarChange = 0, loseStarChange = 0, arenaMatchAiTime = 0;

  DESCRIBE_RECORD(Cfg_ArenaStar_JsonData,
                  FIELDS(id, lowerLimit, upperLimit, winStarChange, loseStarChange, arenaMatchAiTime))
};
class Cfg_ArenaStar_JsonReader : public CfgFile<Cfg_ArenaStar_JsonData, &Cfg_ArenaStar_JsonData::id> {};

/// One step of the star road.
struct Cfg_ArenaStarTotal_JsonData {
  int id = 0;
  int lv = 0;
  int awardCode = 0;    // the server names the reward by it
  int totalStar = 0;    // 0: neither reward nor unlocking
  int commonAward = 0;  // a fixed award
  int selectAward = 0;
  int choiceAward1 = 0;  // or one of three; 0: none
  int choiceAward2 = 0, choiceAward3 = 0, choiceAwardCompensate = 0;
  int unlock = 0;  // 1 tasks, 2 the arena, 3 ranked play
  CFG_TEXT(awardName)
  CFG_TEXT(awardDesc)
  std::string awardIcon;
  int oldTotalStar = 0, arenaEnemyLowerLimit = 0, arenaEnemyStarUpperLimit = 0, continuousFail = 0;
  float IntensityCorrectEsay = 0;
  int standardModeAiMatchTime = 0, arenaFailureprotect = 0, aiIntensityCorrectEsay = 0;
  std::string avatarBorder;
  int seasonAward = 0;
  std::string rankIconBig, rankIconNum, rankIcon;
  CFG_TEXT(rankName)
  std::string awardBg;

  DESCRIBE_RECORD(Cfg_ArenaStarTotal_JsonData,
                  FIELDS(id, lv, awardCode, totalStar, commonAward, selectAward, choiceAward1, choiceAward2,
                         choiceAward3, choiceAwardCompensate, unlock, awardName_language, awardDesc_language,
                         awardIcon, oldTotalStar, arenaEnemyLowerLimit, arenaEnemyStarUpperLimit,
                         continuousFail, IntensityCorrectEsay, standardModeAiMatchTime, arenaFailureprotect,
                         aiIntensityCorrectEsay, avatarBorder, seasonAward, rankIconBig, rankIconNum,
                         rankIcon, rankName_language, awardBg),
                  METHODS(awardName, awardDesc, rankName))
};

class Cfg_ArenaStarTotal_JsonReader
    : public CfgFile<Cfg_ArenaStarTotal_JsonData, &Cfg_ArenaStarTotal_JsonData::id> {
 public:
  using Step = const Cfg_ArenaStarTotal_JsonData*;
  Cfg_ArenaStarTotal_JsonReader();
  Step GetArenaStarDataFromLv(int lv) const;
  static Step FindStep(int lv);  // also while the table is not there
  /// The step reached with so many stars, and the next one with a reward that waits.
  std::pair<Step, Step> GetArenaStarTotal(int star) const;
  std::vector<Step> ListData;  // by ascending totalStar
  /// Whether the reward at so many stars is there and not yet taken; the arena tells it.
  inline static std::function<bool(int totalStar)> HasOpenReward;

  DESCRIBE_READER(Cfg_ArenaStarTotal_JsonReader, METHODS(GetArenaStarDataFromLv, GetArenaStarTotal))
};

/// A star level and where it begins.
struct Cfg_ArenaStarLvUp_JsonData {
  int level = 0;
  std::string icon;
  int star = 0;
  CFG_TEXT(name)
  int heroReward = 0, equipReward = 0;

  DESCRIBE_RECORD(Cfg_ArenaStarLvUp_JsonData,
                  FIELDS(level, icon, star, name_language, heroReward, equipReward), METHODS(name))
};

class Cfg_ArenaStarLvUp_JsonReader
    : public CfgFile<Cfg_ArenaStarLvUp_JsonData, &Cfg_ArenaStarLvUp_JsonData::level> {
 public:
  /// From 0 to 1 on the way to the next level.
  static float GetStarLvUpProgress(int star, int starLv);

  DESCRIBE_READER(Cfg_ArenaStarLvUp_JsonReader, METHODS(GetStarLvUpProgress))
};

/// Arena tasks of scripts.
struct Cfg_ArenaTask_JsonData {
  int id = 0, roleOnly = 0, itemId = 0, luckyValueRequire = 0, luckyValueGrowth = 0;
  std::string taskTitle, taskDesc, taskIcon;
  int taskType = 0, heroId = 0, heroType = 0, skillId = 0;
  std::vector<int> skillType;
  int mp = 0, win = 0, missionTargetNumber = 0, taskWeight = 0, taskReward = 0;

  DESCRIBE_RECORD(Cfg_ArenaTask_JsonData,
                  FIELDS(id, roleOnly, itemId, luckyValueRequire, luckyValueGrowth, taskTitle, taskDesc,
                         taskIcon, taskType, heroId, heroType, skillId, skillType, mp, win,
                         missionTargetNumber, taskWeight, taskReward))
};
class Cfg_ArenaTask_JsonReader : public CfgFile<Cfg_ArenaTask_JsonData, &Cfg_ArenaTask_JsonData::id> {};

/// An opponent played by the computer.
struct Cfg_ArenaNPC_JsonData {
  int id = 0;  // the team id of its side in battle
  int point = 0, level = 0, isPvpAI = 0, starNumber = 0, portrait = 0;
  CFG_TEXT(name)
  int lineupIntensity = 0;
  int heroId0 = 0, heroId1 = 0, heroId2 = 0,
      heroId3 = 0;  // 0: an empty place
  int heroLv0 = 0, heroLv1 = 0, heroLv2 = 0, heroLv3 = 0;
  int equip0 = 0, equip1 = 0, equip2 = 0, equip3 = 0, equipLv0 = 0, equipLv1 = 0, equipLv2 = 0, equipLv3 = 0,
      prop1 = 0, prop2 = 0;

  DESCRIBE_RECORD(Cfg_ArenaNPC_JsonData,
                  FIELDS(id, point, level, isPvpAI, starNumber, portrait, name_language, lineupIntensity,
                         heroId0, heroId1, heroId2, heroId3, heroLv0, heroLv1, heroLv2, heroLv3, equip0,
                         equip1, equip2, equip3, equipLv0, equipLv1, equipLv2, equipLv3, prop1, prop2),
                  METHODS(name))
};
class Cfg_ArenaNPC_JsonReader : public CfgFile<Cfg_ArenaNPC_JsonData, &Cfg_ArenaNPC_JsonData::id> {};

/// One rank of a ladder. The file lists each ladder by ascending totalPoint.
struct Cfg_Rank_JsonData {
  int id = 0;
  int mods = 0;  // battle type: 5 standard, 6 peak, 7 ranked
  int rank = 0;
  CFG_TEXT(rankName)
  int totalPoint = 0;  // score at which it begins
  int winPoint = 0, failPoint = 0, winStreakPoint = 0, rankProtect = 0, seasonSettlement = 0, extraPoint = 0,
      extraPointAttenuation = 0, MatchTime = 0, initMatchRange = 0, matchRangeStepLength = 0,
      noobAINeedDefeat = 0, noobAIMatchTime = 0, overTimeAIMatchTime = 0;
  std::string rankIconBig;
  std::string rankIconNum;
  std::string rankIcon;
  std::string rankIconMini;

  DESCRIBE_RECORD(Cfg_Rank_JsonData,
                  FIELDS(id, mods, rank, rankName_language, totalPoint, winPoint, failPoint, winStreakPoint,
                         rankProtect, seasonSettlement, extraPoint, extraPointAttenuation, MatchTime,
                         initMatchRange, matchRangeStepLength, noobAINeedDefeat, noobAIMatchTime,
                         overTimeAIMatchTime, rankIconBig, rankIconNum, rankIcon, rankIconMini),
                  METHODS(rankName))
};

class Cfg_Rank_JsonReader : public CfgFile<Cfg_Rank_JsonData, &Cfg_Rank_JsonData::id> {
 public:
  struct RankModeBigRank {
    int weekReward = 0;
    const Cfg_Rank_JsonData* rankData = nullptr;
  };
  using Rank = const Cfg_Rank_JsonData*;
  Cfg_Rank_JsonReader();
  /// The rank that a score reaches in the ladder of a battle type, and the next one.
  std::pair<Rank, Rank> GetRankTotalPoint(int point, int mode) const;
  Rank GetRankJsonDataFromRank(int rank, int mode) const;
  const std::vector<RankModeBigRank>* GetBigRankFromMods(int mode) const;
  std::unordered_map<int, std::vector<Rank>> DicData;                    // by battle type
  std::unordered_map<int, std::vector<RankModeBigRank>> DicModeBigRank;  // for scripts to fill

  DESCRIBE_READER(Cfg_Rank_JsonReader, METHODS(GetRankTotalPoint, GetRankJsonDataFromRank))
};

/// What a rank earns at the end of a season.
struct Cfg_RankReward_JsonData {
  int id = 0, mods = 0, rankId = 0, month = 0, award = 0;

  DESCRIBE_RECORD(Cfg_RankReward_JsonData, FIELDS(id, mods, rankId, month, award))
};

class Cfg_RankReward_JsonReader : public CfgFile<Cfg_RankReward_JsonData, &Cfg_RankReward_JsonData::id> {
 public:
  Cfg_RankReward_JsonReader();
  std::vector<const Cfg_RankReward_JsonData*> GetRankRewardListFromMonth(int month, int mods) const;
  /// Always none: a month has several rewards, so the screens that ask show none.
  const Cfg_RankReward_JsonData* GetRankRewardFromMonth(int month, int mods) const { return nullptr; }
  std::unordered_map<int, std::vector<const Cfg_RankReward_JsonData*>> dicItemlist;  // by battle type

  DESCRIBE_READER(Cfg_RankReward_JsonReader, METHODS(GetRankRewardListFromMonth, GetRankRewardFromMonth))
};

/// What a run of the peak tournament earns by its wins.
struct Cfg_PeakAward_JsonData {
  int id = 0;  // the wins and one
  int winCount = 0;
  int dropWeight = 0;
  int selectAward = 0;  // a group to choose from; 0: none
  int draw1 = 0, draw2 = 0, draw3 = 0, draw4 = 0, draw5 = 0, award = 0;
  int award1 = 0;  // shown before a free run
  int award2 = 0;  // before others
  CFG_TEXT(awardDesc)
  std::string awardDesc_language1;  // tip and footer before a free run
  std::string awardDesc_language2;
  std::string awardDesc_language3;  // the same before others
  std::string awardDesc_language4;
  CFG_TEXT(awardTitle)
  std::string awardIcon;

  DESCRIBE_RECORD(Cfg_PeakAward_JsonData,
                  FIELDS(id, winCount, dropWeight, selectAward, draw1, draw2, draw3, draw4, draw5, award,
                         award1, award2, awardDesc_language, awardDesc_language1, awardDesc_language2,
                         awardDesc_language3, awardDesc_language4, awardTitle_language, awardIcon),
                  METHODS(awardDesc, awardTitle))
};

class Cfg_PeakAward_JsonReader : public CfgFile<Cfg_PeakAward_JsonData, &Cfg_PeakAward_JsonData::id> {
 public:
  Cfg_PeakAward_JsonReader();
  const Cfg_PeakAward_JsonData* GetPeakAwardDataByWinNum(int winNum) const;
  std::unordered_map<int, const Cfg_PeakAward_JsonData*> winCountToPeakAwardData;
};

/// Kept for scripts.
struct Cfg_DuelModeRankReward_JsonData {
  int id = 0, rank = 0, award = 0;

  DESCRIBE_RECORD(Cfg_DuelModeRankReward_JsonData, FIELDS(id, rank, award))
};
class Cfg_DuelModeRankReward_JsonReader
    : public CfgFile<Cfg_DuelModeRankReward_JsonData, &Cfg_DuelModeRankReward_JsonData::id> {};

}  // namespace Game
