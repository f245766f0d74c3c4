#pragma once

#include "net/reply_action.h"

namespace Protocol {
class AchievementTask;
}

namespace Game {

/// Claims what the career brings, and leafs through its chapters: `Singleton<AchieveTaskController>`.
class AchieveTaskController {
 public:
  void OnReq2701(int chapter, ReplyAction callback = {});  // asks for it
  void OnReq2702(int chapter, int taskId, ReplyAction callback = {});
  /// The prize at the end of a chapter.
  void OnReqFinalReward(int chapter, int taskId) { OnReq2702(chapter, taskId); }

  static void InitAchievementTask(const Protocol::AchievementTask& record);
  static void InitThisChapter();
  static bool CheckNextButton();
  static bool CheckPreButton();
  // False: there is none to show.
  static bool NextChapter();
  bool PreChapter();
  /// Something of the highest chapter can be taken.
  static bool GetAvailableReward();
  static void OpenAchieveLayer();
};

}  // namespace Game
