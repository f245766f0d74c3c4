#include "battle/control/pvp_control_ui_layer.h"

namespace Game {

void PvpControlUILayer::EnableTurnButton(bool enable) { btnTurn->interactable = enable; }

}  // namespace Game
