#pragma once

#include <string>
#include <vector>

#include "ui/stack/base_layer.h"

namespace Game {

/// Makes the engine build our scenes: each from the template that bears its name, such as "Scene_Home", or
/// from "Scene_Common" where it has none of its own. A scene holds a camera, the object "LayerUI" with the
/// layers' canvas, and a BaseScene.
void UseSceneTemplates();
/// Beside a picture that is narrower than its window; once the shared pictures are there.
void HangCurtains();

/// For scenes that bring a loading screen of their own.
class SceneExtendLoader {
 public:
  std::vector<std::string> DynamicBundlePath;  // bundles that the scene needs
  std::string LoaderUIPrefabPath;

  void Init(std::vector<std::string> dynamicBundlePath, std::string loaderUIPrefabPath);
  /// None, with a warning, when there is no such template or it is no loading screen.
  BaseLoadingUI* InitLoadingUI() const;
};

}  // namespace Game
