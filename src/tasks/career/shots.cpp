// How the career is shown for its pictures.

#include <array>

#include "proto/proto_Share/ShareData.pb.h"
#include "tasks/achieve_task_controller.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

void ShowCareer(int number, std::initializer_list<std::array<int, 3>> tasks) {
  Protocol::AchievementTask chapter;
  chapter.set_chapter(number);
  for (const auto& [id, state, step] : tasks) {
    Protocol::Task& task = *chapter.add_tasks();
    task.set_id(id);
    task.set_state(state);
    task.set_step(step);
  }
  AchieveTaskController::InitAchievementTask(chapter);
  AchieveTaskController::OpenAchieveLayer();
}

const ShotOf kCareer({
    // Chapter one with one prize taken and one waiting.
    {"UI_Lobby_Career_Prefab",
     [] { ShowCareer(1, {{1101, 0, 1}, {1006, 1, 1}, {1010, 0, 7}, {1003, 0, 31}}); }},
    {"career.end", [] { ShowCareer(3, {{1103, 1, 3}, {1009, 1, 60}, {1012, 1, 60}, {1011, 1, 200}}); }},
});

}  // namespace

}  // namespace Game
