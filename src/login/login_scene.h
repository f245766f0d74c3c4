#pragma once

#include "engine/ui/image.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

/// Where the player signs in; also where he comes back to when the connection is given up.
class LoginScene : public BaseScene {
 public:
  void Start() override;

  DESCRIBE(LoginScene, BaseScene)
};

/// Nothing but the closed curtain.
class LoadingScene : public BaseScene {
 public:
  void Awake() override;

  DESCRIBE(LoadingScene, BaseScene)
};

/// The curtain while one scene gives way to another: it closes over the old one.
class LoadingLayer : public BaseLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void Start() override;

 private:
  static constexpr const char* BACKGROUND_PATH = "SglPic_Loading_BgImg";
  engine::Ref<engine::Image> ImgBg;

  DESCRIBE(LoadingLayer, BaseLayer, OPTIONAL(ImgBg))
};

}  // namespace Game
