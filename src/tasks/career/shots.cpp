// How the career is shown for its pictures.

#include "foundation/singleton.h"
#include "model/achieve_task_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tasks/achieve_task_controller.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

/// Chapter one with one prize taken and one waiting.
void ShowCareer() {
  Protocol::AchievementTask chapter;
  chapter.set_chapter(1);
  const auto add = [&](int id, int state, int step) {
    Protocol::Task& task = *chapter.add_tasks();
    task.set_id(id);
    task.set_state(state);
    task.set_step(step);
  };
  add(1101, 0, 1);
  add(1006, 1, 1);
  add(1010, 0, 7);
  add(1003, 0, 31);
  AchieveTaskController::InitAchievementTask(chapter);
  Singleton<AchieveTaskModel>::Ref().curMaxChapter = 2;
  AchieveTaskController::OpenAchieveLayer();
}
const ShotOf kCareer("UI_Lobby_Career_Prefab", ShowCareer);

}  // namespace

}  // namespace Game
