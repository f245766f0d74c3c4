#pragma once

#include <string>
#include <vector>

#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

/// Both players and their heroes, as a scene of its own.
class VsScene : public BaseScene {
 public:
  void Awake() override;

  DESCRIBE(VsScene, BaseScene)
};

/// An empty scene that waits for a battle.
class BattleLoadingScene : public BaseScene {
 public:
  void Awake() override;

  DESCRIBE(BattleLoadingScene, BaseScene)
};

/// Waits for the battle that goes on. When none comes the player is taken to the lobby.
class ReconnectBattleLoadingScene : public BaseScene {
 public:
  void Start() override;
  void Update() override;

 private:
  static constexpr float kPatience = 10;  // seconds
  double since_ = 0;
  bool gave_up_ = false;

  DESCRIBE(ReconnectBattleLoadingScene, BaseScene)
};

/// "Back into the battle...": one lantern lights with each dot, then the battle begins.
class ReconnectBattleDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;

 private:
  engine::Routine AutoBattle();
  void ShowDots(size_t dots);

  engine::Ref<engine::Text> TextTitle, TextMsg;
  std::vector<engine::Ref<engine::Object>> Lights;
  std::string message_;

  DESCRIBE(ReconnectBattleDialogLayer, BaseDialogLayer, FIELDS(TextTitle, TextMsg), OPTIONAL(Lights))
};

}  // namespace Game
