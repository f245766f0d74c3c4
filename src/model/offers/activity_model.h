#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class ActivityTask;
class CommonActivity;
class MagicLimbec;
class SignStats;
}  // namespace Protocol

namespace Game {

struct Cfg_EventConfig_JsonData;
struct Cfg_Item_JsonData;
struct Cfg_Task_JsonData;

/// What is on at the moment: sign-in, tasks of an event, the subscription. `Singleton<ActivityModel>`.
class ActivityModel : public BaseModel {
 public:
  enum class ActivityStatus { None, Received, Finished };  // nothing yet; to be claimed; claimed
  enum class ActivityOpnSta { None, Start, End };
  enum class ActivityType { Custom, Daily, Magic, GoldActivity, ReturnActivity, Daily2, Count };
  using ServerTasks = google::protobuf::RepeatedPtrField<Protocol::ActivityTask>;

  struct SignStats {
    int activityId = 0;
    int signId = 1;     // today's day
    int signStats = 1;  // 1: to be signed; 2: signed
    int section = 0;    // the first or the second week; 0: unknown
  };
  struct ActivityTask {
    int activityId = 0;
    std::string activityName;
    int taskId = 0;
    int preTaskId = 0;  // which must be done before; 0: none
    int step = 0;       // no more than the task asks for
    bool isNewTask = false;
    ActivityStatus taskStats = ActivityStatus::None;
    ActivityOpnSta ActivityStats = ActivityOpnSta::None;
    const Cfg_Task_JsonData* taskCfg = nullptr;

    bool IsAvailable() const;
  };
  struct ActivityItem {
    explicit ActivityItem(const Cfg_EventConfig_JsonData& event);

    int id = 0;
    std::string name;
    ActivityType activityType = ActivityType::Custom;
    int sort = 0;
    int curTaskId = 0;
    ActivityStatus curStatus = ActivityStatus::None;
    std::shared_ptr<const Protocol::MagicLimbec> magic;
    std::shared_ptr<SignStats> signStats;  // none: no sign-in
    std::vector<ActivityTask> activityTask;
    const Cfg_EventConfig_JsonData* eventCfg = nullptr;
  };
  using Item = std::shared_ptr<ActivityItem>;

  /// Before a login: until the first list comes the server's marks tell what is new.
  void Clear();
  // A new list: empty it, parse each of its records, then InitActiviyConfig.
  void ClearActivityList() { ActivityList.clear(); }
  void SetInitActivity() { _initServerActivityData = true; }
  void ParseActivityMagiclimbec(int activityId, const Protocol::MagicLimbec& magic);
  void ParseCommonActivity(int activityId, const Protocol::CommonActivity& commonAct);
  void ParseSignActivity(int activityId, const Protocol::SignStats* signStats);
  void RefreshSignActivity(const Protocol::SignStats& signStats);
  /// The award of a task was claimed.
  void ParseActivityAwardState(int activityId, int taskId);
  void RemoveNewActivityTask(int activityId, const std::vector<int>& taskIds);
  void InitActiviyConfig();

  /// None when there is no such event.
  Item CreateActivityItem(int activityId);
  Item Find(int activityId) const;  // none: it is not on
  static ActivityOpnSta GetActivityStatus(const Cfg_EventConfig_JsonData& event, bool preTaskFinish);
  static bool GetPreTaskStatus(int preTaskId, const ServerTasks* tasks);
  static int GetPreTaskId(const Cfg_EventConfig_JsonData* event, int taskId);
  int GetActivityTaskAwardId(int activityId, int taskId) const;
  /// The first item of an award, and how many.
  static std::pair<const Cfg_Item_JsonData*, int> GetAwardData(int awardId);
  /// "3 days" or "5 hours" before `str`; else `str` is the format for both. Empty once it is over.
  static std::string GetTimeStr(const std::string& str, int64_t time, bool isSingle);

  int GetActivityRedNum() const;     // to be claimed
  int GetActivityNewRedNum() const;  // new tasks

  std::vector<Item> ActivityList;               // as they are shown
  std::vector<std::string> ActivityLobbyIcons;  // pictures of the lobby's banner
  std::vector<int> ActivityLobbyIds;            // the activities that they announce

 private:
  bool _initServerActivityData = false;
};

/// Seconds until the player's subscription ends; it runs while they are more than 0.
int64_t SubscribedFor();

}  // namespace Game
