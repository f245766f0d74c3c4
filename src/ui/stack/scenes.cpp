/*
 * Connects the engine's scene building to prefabs found by scene name, dresses the area around the
 * picture, and creates a scene's own loading screen. The scene hook has to be installed before the
 * engine builds a scene through it; the loader has to be given its paths before it is asked for a
 * screen.
 */
#include "ui/stack/scenes.h"

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/renderer.h"
#include "foundation/asset_bundle_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/scene_type.h"

namespace Game {

void UseSceneTemplates() {
  engine::World::Get().BuildScene = [](const std::string& scene) {
    GameSceneManager::Instance().PreLoadBundles();
    AssetBundleManager& assets = AssetBundleManager::Instance();
    // The battle's scene travels with its screens.
    if (scene == SceneType::PVPScene.Name) assets.LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
    std::string path = assets.FindPath(scene);
    // A scene without a template of its own gets the common one, so a mistyped name shows up as
    // the common scene and not as an error.
    if (path.empty()) path = assets.FindPath(SceneType::CommonScene.Name);
    if (!assets.LoadPrefabNotPool(path)) engine::LogError("The scene {} has no template", scene);
  };
}

void HangCurtains() {
  engine::Renderer* renderer = engine::Renderer::Get();
  if (!renderer) return;
  engine::Renderer::Surround& surround = renderer->surround;
  surround.curtain = engine::FindSprite("scene.curtain.closed");
  Parse("velvet", surround.above);
  Parse("ledge", surround.below);
  Parse("brass", surround.hem);
}

void SceneExtendLoader::Init(std::vector<std::string> dynamicBundlePath, std::string loaderUIPrefabPath) {
  DynamicBundlePath = std::move(dynamicBundlePath);
  LoaderUIPrefabPath = std::move(loaderUIPrefabPath);
}

BaseLoadingUI* SceneExtendLoader::InitLoadingUI() const {
  // An empty path means that no loading screen was asked for, hence no warning.
  if (LoaderUIPrefabPath.empty()) return nullptr;
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(LoaderUIPrefabPath);
  if (!made) {
    engine::LogWarning("{} loading failed, the file is not exist!", LoaderUIPrefabPath);
    return nullptr;
  }
  if (auto* screen = made->Get<BaseLoadingUI>()) return screen;
  engine::LogWarning("{} loading failed, it is not BaseLoadingUI obj!", LoaderUIPrefabPath);
  // The prefab has already been instantiated here, so the unusable object must be removed or it
  // would stay behind.
  made->Destroy();
  return nullptr;
}

}  // namespace Game
