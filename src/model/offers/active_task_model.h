#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace Protocol {
class Active;
class ActiveTasks;
class AwardMsg;
}  // namespace Protocol

namespace Game {

struct Cfg_ActiveReward_JsonData;
struct Cfg_Task_JsonData;

/// The war order, this season's battle pass: `Singleton<ActiveTaskModel>`.
class ActiveTaskModel : public BaseModel {
 public:
  enum class LevelRewardType { Small = 1, Big };  // big: it begins with a skin
  enum class AwardType { Normal = 1, ForPay };    // the free row and the paid one
  enum class AwardState { None = -1, CanReceived, Received, NoneTask };
  enum class ActiveType { Day, Week, Month };

  /// One reward that the server has on record.
  struct Record {
    int activeLv = 0;
    AwardType awardType = AwardType::Normal;
    AwardState receiveState = AwardState::CanReceived;
  };
  struct Active {
    int payState = 0;          // 0 free, 1 the gold pass, 2 the one above it
    bool pState = false;       // paid
    int allExp = 0;            // of the season
    int level = 0, lvExp = 0;  // and what that makes: the level, and how far beyond it
    int weekExp = 0;           // of this week, which has a limit
    int lastAllExp = 0, lastLevel = 0, lastLvExp = 0;  // before the last change
    std::vector<Record> awards;                        // by level
    int64_t resetTime = 0;                             // the end of the season; 0: unknown
    bool resetPrompt = false;  // the player does not know yet that a new one has begun
    int month = 0;             // the season's number
    int extraAwardNum = 0;     // beyond the last level, to be claimed
  };
  /// What a level brings. A row that is missing brings nothing.
  struct ActiveLevelReward {
    int level = 0;
    LevelRewardType normallevelRewardType = LevelRewardType::Small,
                    forPaylevelRewardType = LevelRewardType::Small;
    int param1 = 0, param2 = 0;  // how many of the first item
    const Cfg_ActiveReward_JsonData *normalReward = nullptr, *forPayReward = nullptr;
  };
  struct WarOrderTask {
    int taskId = 0;
    ActiveType taskType = ActiveType::Day;
    AwardState state = AwardState::None;
    AwardState serverState = AwardState::CanReceived;
    int step = 0;
    const Cfg_Task_JsonData* taskData = nullptr;
  };
  struct DailyTasks {
    std::map<ActiveType, std::vector<WarOrderTask>> warOrderTaskDic;
    std::array<int, 3> nextTaskResetTime{};  // by ActiveType
  };

  // --- the season
  void ParseActive(const Protocol::Active& active);
  void Clear();
  /// New experience, from whatever message; nothing without a season.
  void UpdateActiveData(int totalExp);
  /// Some of what goes into the bag is experience or waits here to be claimed.
  void MonitorActiveTaskEvent(const Protocol::AwardMsg& award);
  void UpdateActiveExtraCheeseConvert(int count);
  void SetResetPromptState(bool invalid);
  static int64_t GetActiveSeasonEndData(int seasonId);
  bool IsPaid() const { return curActive && curActive->pState; }

  // --- levels
  static int GetLevelFromExp(int exp);
  static int GetCurExpFromLevel(int level, int exp);
  /// What lies between a level and the one before it; 0 for one that is not there.
  static int GetLevelUpExp(int level);
  /// Steps a bar level by level: how full it is in `lv`. `outPreTotalExp` carries what the level before took.
  static float GetActiveProgress(int lv, int& outLvExp, int& outPreTotalExp);

  // --- what they bring
  int CreateLevelRewardList(int season);
  const std::vector<ActiveLevelReward>& LevelRewards() const { return levelRewardList; }
  int GetLevelRewardIndex(int level) const;  // -1: none
  const Cfg_ActiveReward_JsonData* FindLevelReward(int level, AwardType type) const;
  AwardState GetLevelRewardState(int level, AwardType type) const;
  bool ExistsAwards(int level, AwardType type) const;     // claimed
  bool ExistsAwardItem(int level, AwardType type) const;  // something to claim up to this level
  bool ExistsAwardItem(int level) const;
  /// Where the list of rewards opens.
  int GetLatestRewardLevel() const;
  bool IsReachMaxRewardLevel() const;
  /// To be claimed up to the level after this one; -1: in all.
  int GetRedPointNum(int level) const;

  // --- its tasks
  void ParseActiveTaskData(const Protocol::ActiveTasks& tasks);
  /// A task whose award has been claimed leaves.
  void RefreshActiveTaskData(int taskID, ActiveType taskType);
  int GetTaskRedNumByTaskType(ActiveType type) const;  // 1: one of them is done
  int GetTaskRedNumLocal() const;
  /// So many percent of the tasks of this month's events, in whole steps.
  static int GetTaskFromEventConfig(int percent, int step);
  /// Whether a task asks for this hero: the war order has no such tasks.
  bool IsHeroDoTask(int) const { return false; }

  std::optional<Active> curActive = Active();  // none after a logout
  std::optional<DailyTasks> curActiveTask;     // none until the server has told them
  double lastTaskItemClickTime = 0;            // claims come no faster than every two seconds
  bool IsOptionalItemReward = false;           // the latest sign-in award was one of several

 private:
  const Record* FindRecord(int level, AwardType type) const;
  bool Unclaimed(const ActiveLevelReward& reward, AwardType type) const;

  std::vector<ActiveLevelReward> levelRewardList;  // by level
};

inline ActiveTaskModel& ActiveTasks() {
  return Singleton<ActiveTaskModel>::Ref();
}

}  // namespace Game
