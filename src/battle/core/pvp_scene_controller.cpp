#include "battle/core/pvp_scene_controller.h"

#include "foundation/message_center.h"

namespace Game {

void PvpSceneController::ExitFight() {
  MessageCenter::ClearALLMsgListener();
}

}  // namespace Game
