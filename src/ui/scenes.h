#pragma once

namespace Game {

/// Makes the engine build our scenes: each from the template that bears its name, such as "Scene_Home", or
/// from "Scene_Common" where it has none of its own. A scene holds a camera, the object "LayerUI" with the
/// layers' canvas, and a BaseScene.
void UseSceneTemplates();

}  // namespace Game
