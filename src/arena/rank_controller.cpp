#include "arena/rank_controller.h"

#include "ui/stack/layer_manager.h"

namespace Game {

void RankController::ShowRankLayer(int currentSelectLobby) {
  LayerManager::ShowLayer(LayerType::RankingLayer, LayerKind::PopUpTapOutside,
                          Bundle().PutInt("curLobbyType", currentSelectLobby));
}

}  // namespace Game
