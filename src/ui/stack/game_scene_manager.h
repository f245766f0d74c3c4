#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "ui/stack/scene_type.h"

namespace Game {

/// Moves the game from scene to scene: covers the old one with a loading layer when asked, keeps its layer
/// stack when asked, releases its bundles, and warms up what the next one needs. One persistent object.
class GameSceneManager : public engine::Component {
 public:
  static GameSceneManager& Instance();
  static void Create() { Instance(); }

  static void ReplaceScene(const SceneType& sceneType) { ReplaceScene(sceneType, nullptr, {}); }
  /// No loading type: no loading layer.
  static void ReplaceScene(const SceneType& sceneType, const SceneType* loadingSceneType, Action onCompleted);
  void ReplaceSceneAsync(const SceneType& sceneType, const SceneType* loadingSceneType, Action onCompleted);

  void EnterLoginScene(bool needLoadingScene);
  void EnterHomeScene(bool needLoadingScene);
  void EnterBattleScene(bool needLoadingScene, bool isShowVSLoading, bool storeData,
                        Action onSceneLoadCompleted);
  void EnterCommonScene(std::string_view preloadBundlePath, Action onSceneLoadCompleted);
  void EnterUpgradeScene();
  void EnterObbScene();
  void EnterReconnectBattleScene();

  // What the next scene warms up before its first layer.
  void AddPreLoadAssetBund(const std::vector<std::string>& paths);
  void AddPreLoadAssetBund(std::string_view path);
  void AddPreLoadAsset(const std::vector<std::string>& paths);
  void AddPreLoadPrefab(const std::vector<std::string>& paths);
  void AddPreLoadPrefab(std::string_view path);
  void AddPreLoadRecyclePrefab(const std::vector<std::string>& paths);
  void AddPreLoadFunc(Action action);
  /// Before the next scene is made, whose template lies in one of them.
  void PreLoadBundles();
  void PreLoad();
  void CLaerPreLoad();

  /// Whether the next switch keeps the layer stack of the scene it leaves.
  void SetIsStoreData(bool store) { store_data_ = store; }

  /// Name of the scene last activated; empty before the first switch.
  const std::string& CurScene() const { return current_scene_; }
  const SceneType& CurSceneType() const { return current_type_; }
  /// The scene that was asked for last; during a switch it is still to come.
  const SceneType& NextSceneType() const { return next_type_; }
  /// At once, unless one is on its way: what opens above its curtain goes with the old one.
  void WhenSceneStands(Action action);
  static std::string GetCurScene();

  void CreateCommonRootLayer();
  void CreateLoadingLayer(const SceneType& loadingSceneType);
  void StoreLastSceneData();

  void Awake() override;

 private:
  engine::Routine Replace(SceneType sceneType, std::optional<SceneType> loadingSceneType, Action onCompleted);
  engine::Routine EnterBattleSoon(bool needLoadingScene, bool isShowVSLoading, Action onSceneLoadCompleted);
  void ReleaseOldScene();

  std::string current_scene_;
  SceneType current_type_ = SceneType::MainScene, next_type_ = SceneType::MainScene;
  std::weak_ptr<int> on_its_way_;  // alive while one scene takes the place of another
  std::vector<Action> when_it_stands_;
  bool store_data_ = false;
  std::vector<std::string> preload_bundles_, preload_assets_, preload_prefabs_, preload_recycle_prefabs_;
  std::vector<Action> preload_actions_;

  DESCRIBE(GameSceneManager, engine::Component,
           METHODS(EnterLoginScene, EnterHomeScene, EnterBattleScene, EnterCommonScene, EnterUpgradeScene,
                   EnterObbScene, EnterReconnectBattleScene, CreateCommonRootLayer, SetIsStoreData, CurScene))
};

/// The component of each scene: binds the layer stack to the scene's canvas.
class BaseScene : public engine::Component {
 public:
  void Awake() override;

 protected:
  engine::Ref<engine::Object> rootUiCanvas;

  DESCRIBE(BaseScene, engine::Component, FIELDS(rootUiCanvas))
};

}  // namespace Game
