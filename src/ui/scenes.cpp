/*
 * Installs the engine's scene builder as a callback that looks up the asset manager and the
 * template path on each run, so neither is needed at installation.
 */
#include "ui/scenes.h"

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "ui/scene_type.h"

namespace Game {

void UseSceneTemplates() {
  engine::World::Get().BuildScene = [](const std::string& scene) {
    AssetBundleManager& assets = AssetBundleManager::Instance();
    std::string path = assets.FindPath(scene);
    if (path.empty()) path = assets.FindPath(SceneType::CommonScene.Name);
    if (!assets.LoadPrefabNotPool(path)) engine::LogError("The scene {} has no template", scene);
  };
}

}  // namespace Game
