#include "lobby/main_ui_controller.h"

#include "ui/stack/layer_manager.h"

namespace Game {

void MainUIController::ShowMainUILayout() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Main_Prefab,
                          Intent::ACTION_ROOT_LAYER | Intent::ACTION_MASK_ALL);
}

}  // namespace Game
