#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/item_tables.h"
#include "engine/core/event.h"
#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class AchievementTask;
class AwardMsg;
class BagItem;
class Base;
class ItemRecord;
class Task;
}  // namespace Protocol

namespace Game {

struct Cfg_CareerTask_JsonData;
struct Cfg_Task_JsonData;

/// A chapter has other contents, or another one is shown.
inline constexpr engine::Event<int> kChapterChanged{"AchieveTaskController.OnRefreshAchieveTask"};
inline constexpr engine::Event<> kChapterReached{"AchieveTaskController.OnRefreshAchieveTaskNewChapter"};
/// Something that achievements count has changed, or the prize of one was claimed.
inline constexpr engine::Event<> kAchievementsChanged{"AchieveTaskController.OnRedPointRefresh"};
inline constexpr engine::Event<> kBouquetsChanged{"AchieveTaskController.OnRefreshAchievePoint"};

/// The career: achievements in chapters, each with its final task first. `Singleton<AchieveTaskModel>`.
class AchieveTaskModel : public BaseModel {
 public:
  struct BaseTask {
    int loginDays = 0;
    std::string loginDate;
    int taskPointTakeCount = 0;  // prizes taken for bouquets
    int cardSwapCount = 0;
    int totalCostMoney = 0;
  };
  /// What the picture of an award needs.
  struct AwardData {
    std::string IconPath;
    int Num = 0, ItemID = 0;
    ::Game::ItemType ItemType = ::Game::ItemType::None;
    bool IsCard() const {
      return ItemType == ::Game::ItemType::Hero || ItemType == ::Game::ItemType::Equip ||
             ItemType == ::Game::ItemType::Battle;
    }
  };
  /// The conditions that the client can judge by itself (conType).
  enum class TaskType {
    FriendTask = 101,
    RankTask,
    CumulativeloginTask,
    CumulativeRecharge,
    CardTotalLevelTask,
    CollectTask,
    SpecCardWinBattle,
    CardSwap,
    SpecTypeWinBattle
  };
  enum class AchieveAwardState { None = -1, Available, Received };
  using Chapter = std::shared_ptr<Protocol::AchievementTask>;
  using Tasks = google::protobuf::RepeatedPtrField<Protocol::Task>;

  AchieveTaskModel();

  // --- the login fills it in this order
  void ParseBase(const Protocol::Base& base);
  void Init(const google::protobuf::RepeatedPtrField<Protocol::BagItem>& bagItems);
  void ParseBaseCostMoney(int count);
  void ParseAchieve(const Tasks& tasks);
  void Clear() { achievementTasks.clear(); }

  // --- chapters
  /// One that is held already stays as it is.
  void AddAchievementTasks(const Protocol::AchievementTask& record);
  /// Takes over how far its tasks are; a chapter that is not held yet is added.
  void UpdateAchievementTask(const Protocol::AchievementTask& record);
  /// The prize of this task was taken. None: there is no such chapter.
  Chapter UpdateAchievementTask(int chapter, int taskId);
  Chapter GetAchievementTaskByChapter(int chapter) const;
  static const Cfg_Task_JsonData* GetTask(int taskID);
  static const Cfg_CareerTask_JsonData* GetCareerTask(int chapter);
  static int GetTaskCompleteStep(int taskID);
  static int GetTaskStatus(int step, int taskID);
  static AchieveAwardState StateOf(const Protocol::Task& task);
  bool isExistFinishTaskList(int taskID) const;
  void AddFinishTask(const Protocol::Task& task);

  // --- what conditions count
  void OnRefreshCostMoney(int count);
  void OnRefreshCardSwap(int count);
  void OnAchPointAwardReceiveNum(int count);
  void OwnAchieveItemValueChange(int num);
  void MonitorAchieveTaskEvent(const Protocol::AwardMsg& award);
  /// How far the player is, as the client knows it.
  int GetTaskCurNum(const Cfg_Task_JsonData& row) const;
  int GetRedPointNum() const { return JudegeAchieveTaskAvavible(); }
  /// Another prize for bouquets is due.
  bool JudegeAchieveTaskAvavible() const;

  // --- awards
  /// Its first item; empty without one.
  static AwardData GetAwardDataFromAwardID(int awardId);
  static AwardData GetSelectAwardFromSelectID(int selectId);
  /// What a group offers this player; none for no group.
  static std::unique_ptr<google::protobuf::RepeatedPtrField<Protocol::ItemRecord>> GetMultiSelectAwardItems(
      int selectAwardID);

  std::vector<std::shared_ptr<const Protocol::Task>> AchieveTaskData;  // done before this login
  std::unique_ptr<BaseTask> BaseTaskInfo;                              // none before the first login
  int AchieveRewardTotalPoint = 0, AchieveRewardID = 0;
  int OwnAchieveItemPoint = 0;  // bouquets
  std::map<int, Chapter> achievementTasks;
  int curChapter = 0;     // shown
  int curMaxChapter = 0;  // reached
};

inline AchieveTaskModel& AchieveTasks() {
  return Singleton<AchieveTaskModel>::Ref();
}

}  // namespace Game
