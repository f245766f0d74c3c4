#include "battle/core/pvp_scene_controller.h"

#include "foundation/message_center.h"

namespace Game {

PvpSceneController::PvpSceneController() = default;

void PvpSceneController::ExitFight() {
  MessageCenter::ClearALLMsgListener();
}

}  // namespace Game
