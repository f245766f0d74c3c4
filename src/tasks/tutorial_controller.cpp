#include "tasks/tutorial_controller.h"

#include <string>

#include "engine/services/settings.h"
#include "foundation/start_up.h"
#include "model/player_model.h"
#include "model/tutorial_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/TutorialRequest.pb.h"

namespace Game {

static const AtStart<TutorialController> kStarts("TutorialController");

namespace {

/// In the settings of this device: 1 once it has been explained.
std::string DoneKey(TutorialController::TutorialType type) {
  const char* name = type == TutorialController::TutorialType::CardLibrary ? "CardLibrary" : "";
  return name + std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

}  // namespace

void TutorialController::RequestTutorialLevel() {
  Protocol::request2201 request;
  request.set_tutorialid(Singleton<TutorialModel>::Ref().CurTutorialLevel());
  Singleton<PBNetMgr>::Ref().SendMessage(2201, request);
}

void TutorialController::RequestTutorialLevelOnReconnect() {
  if (Singleton<TutorialModel>::Ref().IsTutorialLevel()) RequestTutorialLevel();
}

bool TutorialController::IsNewbie() {
  return Singleton<TutorialModel>::Ref().ArenaWins < 1;
}

bool TutorialController::CheckTriggerTutorial(TutorialType type) const {
  return type == TutorialType::CardLibrary && !Singleton<TutorialModel>::Ref().IsTutorialLevel() &&
         engine::Settings::GetInt(DoneKey(type)) != 1;
}

void TutorialController::SetTriggeredTutorial(TutorialType type) {
  engine::Settings::SetInt(DoneKey(type), 1);
}

void TutorialController::TriggerTutorial(TutorialType type, std::function<void()> next) {
  if (next) next();
}

}  // namespace Game
