#include "tasks/tutorial_controller.h"

#include "foundation/start_up.h"
#include "model/tutorial_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/TutorialRequest.pb.h"

namespace Game {

static const AtStart<TutorialController> kStarts("TutorialController");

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

void TutorialController::TriggerTutorial(TutorialType type, std::function<void()> next) {
  if (next) next();
}

}  // namespace Game
