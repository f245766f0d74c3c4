#pragma once

#include "engine/core/component.h"
#include "engine/graphics/sprite.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

/// The first scene's component: turns the bare process into a running client and hands over to the login
/// scene once the server list is there. Its object, with the persistent managers on it, lives to the end.
class MainScene : public BaseScene {
 public:
  /// Makes the first scene. No bundle is loaded yet, so its template stands in the code.
  static void Open();

  void Awake() override;
  void Start() override;
  void Update() override;

 private:
  void LoadBaseAssetBundle();
  void LoadAssetBundleFInish();
  void InitSDK();
  void ReplaceScene();
  void WatchOver(const std::string& scene);
  void BeginAgain();

  engine::Ref<engine::Object> backdrop_;  // the curtain, behind whatever there is to say before the login
  bool GetSererlistSuccess = false;       // the login scene has been entered
  engine::SpritePtr backdrop_picture_;
  std::string watched_;    // the scene of the player's next step
  float dark_ = 0;         // seconds that it has not been there; below 0: it has been seen
  bool is_stuck_ = false;  // with downloads that cannot be thrown away

  DESCRIBE(MainScene, BaseScene)
};

}  // namespace Game
