/*
 * Keeps the chapters of the career in step with the server and leafs through them. Requests 2701
 * and 2702 are sent from here; their answers change the shared AchieveTasks() model first and
 * dispatch messages afterwards, so that listeners read the new state. In that model curChapter is
 * the page being shown and curMaxChapter the highest one reached.
 */
#include "tasks/achieve_task_controller.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "foundation/message_center.h"
#include "model/offers/achieve_task_model.h"
#include "model/player/player_events.h"
#include "model/player/red_point_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "net/login_data.h"
#include "proto/proto_Request/TaskRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/TaskResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

const AtLogin kChapter("AchieveTaskController.InitAchievementTask", [](const Protocol::response1002& reply) {
  if (reply.pyr().has_achievementtask())
    AchieveTaskController::InitAchievementTask(reply.pyr().achievementtask());
});

// The badge counts 1 or 0, not the number of prizes. The messages listed are dispatched below
// after the model has changed.
const RedPointLeaf kReward(
    RedPointConst::achieveTask,
    [] { return RedPoint{RedPointType::Img, AchieveTaskController::GetAvailableReward() ? 1 : 0}; },
    kChapterChanged, kChapterReached, kAchievementsChanged);

// The chapter is stored before the message goes out, so that a listener which reads curChapter
// finds the new one.
void Show(int chapter) {
  AchieveTasks().curChapter = chapter;
  MessageCenter::DispatchMessage(kChapterChanged, chapter);
}

}  // namespace

void AchieveTaskController::OnReq2701(int chapter, ReplyAction callback) {
  engine::LogUsual("OnReq2701 chapter:{}", chapter);
  Protocol::request2701 request;
  request.set_chapter(chapter);
  Ask(request, std::move(callback));
}

void AchieveTaskController::OnReq2702(int chapter, int taskId, ReplyAction callback) {
  Protocol::request2702 request;
  request.set_chapter(chapter);
  request.set_taskid(taskId);
  Ask(request, std::move(callback), Loading::Icon);
}

namespace {

void HearCareerChapter(const Protocol::response2701& reply) {
  const Protocol::AchievementTask& record = reply.achievementtask();
  engine::LogInfo("OnRsp2701.................................{}", record.chapter());
  AchieveTasks().UpdateAchievementTask(record);
  // The maximum is raised before Show, so CheckNextButton is already right when kChapterChanged
  // arrives. With a maximum of 3, a record for chapter 4 sends both messages; one for chapter 2
  // sends only kChapterChanged.
  if (record.chapter() > AchieveTasks().curMaxChapter) {
    AchieveTasks().curMaxChapter = record.chapter();
    MessageCenter::DispatchMessage(kChapterReached);
  }
  Show(record.chapter());
}
const FromServer kCareerChapter(2701, HearCareerChapter);

void HearCareerReward(const Protocol::response2702& reply) {
  AchieveTasks().UpdateAchievementTask(reply.chapter(), reply.taskid());
  Award(reply.awards()).Present();
  MessageCenter::DispatchMessage(kAchievementsChanged);
  // Sent directly and not through Show: curChapter stays as it is, even if the reward belongs to
  // another chapter.
  MessageCenter::DispatchMessage(kChapterChanged, reply.chapter());
}
const FromServer kCareerReward(2702, HearCareerReward);

}  // namespace

// ---------------------------------------------------------------- chapters

void AchieveTaskController::InitAchievementTask(const Protocol::AchievementTask& record) {
  // A chapter begins when all of the one before is taken, though the answer may have been lost.
  constexpr int kTaken = 1;
  // A record for chapter 4 settles the tasks of chapter 3; a chapter that the model does not hold
  // is skipped.
  if (const auto before = AchieveTasks().GetAchievementTaskByChapter(record.chapter() - 1))
    for (Protocol::Task& task : *before->mutable_tasks()) task.set_state(kTaken);
  AchieveTasks().UpdateAchievementTask(record);
  // Assigned even if it is lower than before, whereas HearCareerChapter only ever raises it.
  AchieveTasks().curMaxChapter = record.chapter();
}

void AchieveTaskController::InitThisChapter() {
  if (AchieveTasks().GetAchievementTaskByChapter(AchieveTasks().curChapter)) Show(AchieveTasks().curChapter);
}

bool AchieveTaskController::CheckNextButton() {
  return AchieveTasks().curChapter < AchieveTasks().curMaxChapter;
}
bool AchieveTaskController::CheckPreButton() {
  return AchieveTasks().curChapter > 1;
}

// Moves only to a chapter that the model already holds; unlike PreChapter it does not ask the
// server for one.
bool AchieveTaskController::NextChapter() {
  const int next = AchieveTasks().curChapter + 1;
  if (!CheckNextButton() || !AchieveTasks().GetAchievementTaskByChapter(next)) return false;
  Show(next);
  return true;
}

// True also when the chapter has to be fetched first. In that case the page turns when
// HearCareerChapter receives the answer and calls Show.
bool AchieveTaskController::PreChapter() {
  const int before = AchieveTasks().curChapter - 1;
  if (!CheckPreButton()) return false;
  if (AchieveTasks().GetAchievementTaskByChapter(before))
    Show(before);
  else
    OnReq2701(before);
  return true;
}

bool AchieveTaskController::GetAvailableReward() {
  const auto chapter = AchieveTasks().GetAchievementTaskByChapter(AchieveTasks().curMaxChapter);
  return chapter && std::ranges::any_of(chapter->tasks(), [](const Protocol::Task& task) {
           // A task for which GetTask finds nothing does not count, whatever its state.
           return AchieveTaskModel::GetTask(task.id()) &&
                  AchieveTaskModel::StateOf(task) == AchieveTaskModel::AchieveAwardState::Available;
         });
}

void AchieveTaskController::OpenAchieveLayer() {
  AchieveTasks().curChapter = AchieveTasks().curMaxChapter;  // the one of which card and badge tell
  LayerManager::ShowLayer(LayerType::UI_Lobby_Career_Prefab, LayerKind::Screen);
}

}  // namespace Game
