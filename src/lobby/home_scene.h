#pragma once

#include "ui/stack/game_scene_manager.h"

namespace Game {

/// The lobby scene: where the player arrives after the login and after each battle.
class HomeScene : public BaseScene {
 public:
  void Start() override;

 private:
  void LoadUILobby();

  DESCRIBE(HomeScene, BaseScene)
};

}  // namespace Game
