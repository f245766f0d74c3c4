#pragma once

#include <memory>
#include <random>
#include <string>
#include <vector>

#include "battle/core/battle_types.h"
#include "battle/core/stage.h"
#include "battle/view/camera_controller.h"
#include "engine/graphics/camera.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

/// The battle's scene: its cameras and places, the battlefield with its music, and the clock of the replay
/// (PVP::SceneStates), which it steps once a frame.
class PvpScene : public BaseScene {
 public:
  /// None outside of a battle.
  static PvpScene* Instance() { return instance_.Get(); }

  void Awake() override;
  void Start() override;
  void Update() override;
  void OnDestroy() override;

  PVP::SceneState GetState() const;
  void SetState(PVP::SceneState state, bool pushOldState);
  void PopState();
  /// The hands are there: the replay begins, in a tutorial level after its lesson.
  void LoadUILayerFinish();
  void StartFight();
  /// The next piece, and so on for the whole battle.
  void PlayBgMusic();
  /// Without the battlefield's dark of a super skill.
  void ShowPlainBackground();

  /// What friends see of it: Constant::EnumGameModelType.
  static int ModeOf(PVP::BattleType type);
  static void SendBattleType();

  engine::Ref<CameraController> SceneCameraRoot;
  engine::Ref<engine::Camera> SceneCamera, SelectTargetCamera, SelectTargetFx, UICamera;
  engine::Ref<engine::Object> fightRoot, sceneObjRoot;
  engine::Vec3 CameraOrignPos{0};

 private:
  class States;

  void InitBattleBg();
  void InitMusic();
  std::string GetBgMusic();

  inline static engine::Ref<PvpScene> instance_;
  std::unique_ptr<PVP::OnStage<PVP::SceneStage>> stage_;
  States* states_ = nullptr;  // on that stage
  std::vector<std::string> audioIDs_, randomMusics, randomMusicsRm;
  std::minstd_rand random_{std::random_device{}()};

  DESCRIBE(PvpScene, BaseScene,
           FIELDS(SceneCameraRoot, SceneCamera, SelectTargetCamera, SelectTargetFx, UICamera, fightRoot,
                  sceneObjRoot))
};

}  // namespace Game
