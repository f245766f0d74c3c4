/*
 * Switches scenes in a coroutine and gathers beforehand what the coming scene has to load. The
 * Enter methods queue what their scene needs, if anything, and ask for the switch; Replace then
 * shows a curtain if one is wanted, releases the old bundles, stores the layer stack when asked
 * and loads the scene. When that scene awakes, BaseScene binds the layer manager to its canvas and
 * calls PreLoad, which works through the queues and empties them. Whatever is to be warmed up must
 * therefore be queued before then. Actions given to WhenSceneStands during a switch run at its
 * end.
 */
#include "ui/stack/game_scene_manager.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/render_texture.h"
#include "engine/services/settings.h"
#include "engine/sound/sound.h"
#include "engine/window/input.h"
#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/running_battle.h"
#include "foundation/singleton.h"
#include "foundation/tables.h"
#include "model/player/tutorial_model.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

DESCRIBED(GameSceneManager)
DESCRIBED(BaseScene)

namespace {

engine::Ref<GameSceneManager> g_instance;

void Append(std::vector<std::string>& list, const std::vector<std::string>& more) {
  list.insert(list.end(), more.begin(), more.end());
}

/// How long the VS screen stands; not at all when the setting is missing or no number.
float VsSeconds() {
  // A table hook that is not set counts as a missing setting. The text "2.5" gives 2.5 seconds.
  const auto setting = Tables::GlobalConfig ? Tables::GlobalConfig("loadTime") : std::nullopt;
  double seconds = 0;
  return setting && engine::ParseText(*setting, seconds) ? static_cast<float>(seconds) : 0;
}

/// Loads an asset ahead of its first use; its name tells the kind.
void Warm(const std::string& path) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  // The endings are compared with their case, and whatever matches none of them is loaded as a
  // sprite, so "a.WAV" would be, too.
  if (path.ends_with(".prefab"))
    assets.LoadAsset<engine::Template>(path);
  else if (path.ends_with(".wav") || path.ends_with(".ogg") || path.ends_with(".mp3"))
    assets.LoadAsset<engine::SoundClip>(path);
  else
    assets.LoadAsset<engine::Sprite>(path);
}

}  // namespace

GameSceneManager& GameSceneManager::Instance() {
  if (!g_instance) {
    // The dereference below relies on Awake having run by then, because nothing else sets
    // `g_instance`.
    engine::Object::Create("GameSceneManager").Add<GameSceneManager>();
    engine::LogInfo("GameSceneManager Created!");
  }
  return *g_instance;
}

void GameSceneManager::Awake() {
  // The first one stays: a second removes its whole object and returns before it touches the frame
  // rate, input or log settings.
  if (g_instance) {
    Object().Destroy();
    return;
  }
  Object().Persist();
  g_instance = this;
  engine::Pace().rate = engine::Settings::GetInt("MAXFPS", 60);
  engine::Input::Get().multi_touch = false;
  if (!AppInfo::IsDebug() && !AppInfo::Rehearsal) engine::SetLogLevel(engine::LogLevel::Error);
}

std::string GameSceneManager::GetCurScene() {
  // Reads the pointer instead of calling Instance(), so that a mere question does not create the
  // manager.
  return g_instance ? g_instance->current_scene_ : std::string();
}

// ---------------------------------------------------------------- switching

void GameSceneManager::ReplaceScene(const SceneType& sceneType, const SceneType* loadingSceneType,
                                    Action onCompleted) {
  Instance().ReplaceSceneAsync(sceneType, loadingSceneType, std::move(onCompleted));
}

void GameSceneManager::ReplaceSceneAsync(const SceneType& sceneType, const SceneType* loadingSceneType,
                                         Action onCompleted) {
  // The loading type is copied out of its pointer, because the routine goes on for frames after
  // the caller has returned.
  Run(Replace(sceneType, loadingSceneType ? std::optional(*loadingSceneType) : std::nullopt,
              std::move(onCompleted)));
}

engine::Routine GameSceneManager::Replace(SceneType sceneType, std::optional<SceneType> loadingSceneType,
                                          Action onCompleted) {
  // One after the other: the scene that goes first has no place for a curtain any more.
  while (!on_its_way_.expired()) co_await engine::NextFrame();
  auto change = std::make_shared<int>();
  // `change` lives in this coroutine and the member only watches it. Should the routine be
  // destroyed halfway, the watch expires as well and the next switch is not kept waiting.
  on_its_way_ = change;
  next_type_ = sceneType;
  if (loadingSceneType) {
    CreateLoadingLayer(*loadingSceneType);
    if (*loadingSceneType == SceneType::VsScene) co_await engine::Seconds(VsSeconds());
    // Lets the frame with the curtain finish before the old scene's bundles are released.
    co_await engine::EndOfFrame();
  }
  ReleaseOldScene();
  co_await engine::EndOfFrame();
  // Has to come before `current_scene_` changes, since the stack is filed under the name of the
  // scene that is being left.
  StoreLastSceneData();

  const std::shared_ptr<engine::SceneLoad> load = engine::World::Get().LoadScene(sceneType.Name);
  load->hold = true;
  current_type_ = sceneType;
  // The load is held until its progress reaches 0.9, and the new name is set before it is let go.
  // The scene's root layer looks for a stored stack under GetCurScene(), so it must already find
  // the new name there.
  while (!load->done) {
    if (load->hold && load->progress >= 0.9f) {
      current_scene_ = sceneType.Name;
      load->hold = false;
    }
    co_await engine::NextFrame();
  }
  // Ends the switch before a callback runs. Otherwise an action in the loop below that calls
  // WhenSceneStands would have its own action queued until the next switch.
  change.reset();
  if (onCompleted) onCompleted();
  // The list is swapped out first: an action may start another switch, and what is then queued
  // goes into the emptied member without disturbing this loop.
  for (const Action& action : std::exchange(when_it_stands_, {}))
    engine::Guard("what a scene was awaited for", action);
}

void GameSceneManager::WhenSceneStands(Action action) {
  // A switch counts from the moment Replace takes its turn. During the short wait in
  // EnterBattleSoon none has begun yet, so an action given then runs at once unless another switch
  // is under way.
  if (on_its_way_.expired()) return action();
  when_it_stands_.push_back(std::move(action));
}

void GameSceneManager::ReleaseOldScene() {
  AssetBundleManager::Instance().Release();
  DoOnMainThread::ClearNetWorkInfo();
}

// Every type other than LoadingScene gets the VS layer.
void GameSceneManager::CreateLoadingLayer(const SceneType& loadingSceneType) {
  LayerManager::ShowLayer(loadingSceneType == SceneType::LoadingScene
                              ? LayerType::UI_CommonLoadingLayer_Prefab
                              : LayerType::UI_Common_VsLayer_Prefab,
                          LayerKind::Curtain);
}

void GameSceneManager::CreateCommonRootLayer() {
  LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::PassingRoot);
}

void GameSceneManager::StoreLastSceneData() {
  // The exchange makes the wish good for one switch. Without it the old stack is left alone here
  // and is cleared when Init binds the next canvas.
  if (std::exchange(store_data_, false)) LayerManager::GetInstance().StoreData(current_scene_, true);
}

void GameSceneManager::EnterLoginScene(bool needLoadingScene) {
  AddPreLoadAssetBund("assets/hotres/ui/ui_active.bundle");
  AddPreLoadAssetBund("assets/hotres/ui/ui_sdk.bundle");
  ReplaceScene(SceneType::LoginScene, needLoadingScene ? &SceneType::LoadingScene : nullptr, {});
}

/// The first dialog blurs what lies behind it. Drivers translate that when it is first drawn: now, unseen.
static void WarmBlur() {
  // Queued instead of run, so that it happens in PreLoad, when the new scene awakes.
  GameSceneManager::Instance().AddPreLoadFunc([] { engine::BlurredScreen(); });
}

void GameSceneManager::EnterHomeScene(bool needLoadingScene) {
  RunningBattle::Get().StopWatching();
  AddPreLoadAssetBund("assets/hotres/ui/ui_lobby.bundle");
  CommonCardItem::AddPreLoad();
  CommonCardSimple::AddPreLoad();
  WarmBlur();
  ReplaceScene(SceneType::HomeScene, needLoadingScene ? &SceneType::LoadingScene : nullptr, {});
}

void GameSceneManager::EnterBattleScene(bool needLoadingScene, bool isShowVSLoading, bool storeData,
                                        Action onSceneLoadCompleted) {
  store_data_ = storeData;
  Run(EnterBattleSoon(needLoadingScene, isShowVSLoading, std::move(onSceneLoadCompleted)));
}

engine::Routine GameSceneManager::EnterBattleSoon(bool needLoadingScene, bool isShowVSLoading,
                                                  Action onSceneLoadCompleted) {
  co_await engine::Seconds(0.1f);
  AddPreLoadAssetBund("assets/hotres/ui/ui_battle.bundle");
  AddPreLoadAssetBund("assets/hotres/char/char_common.bundle");
  if (Singleton<TutorialModel>::Ref().IsTutorialLevel()) {  // a newcomer has not yet seen the lobby
    AddPreLoadAssetBund("assets/hotres/ui/ui_tutoriallevel.bundle");
    WarmBlur();
  }
  // `needLoadingScene` decides whether there is a curtain, `isShowVSLoading` only which one: false
  // and true together give none.
  const SceneType* loading = isShowVSLoading ? &SceneType::VsScene : &SceneType::LoadingScene;
  ReplaceScene(SceneType::PVPScene, needLoadingScene ? loading : nullptr, std::move(onSceneLoadCompleted));
}

void GameSceneManager::EnterCommonScene(std::string_view preloadBundlePath, Action onSceneLoadCompleted) {
  AddPreLoadAssetBund(preloadBundlePath);
  // The root layer needs the canvas that the new scene binds when it awakes, so it is made on
  // completion. The caller's action follows it and can open layers above it.
  ReplaceScene(SceneType::CommonScene, nullptr, [this, onSceneLoadCompleted] {
    CreateCommonRootLayer();
    if (onSceneLoadCompleted) onSceneLoadCompleted();
  });
}

void GameSceneManager::EnterUpgradeScene() {
  ReplaceScene(SceneType::UpgradeScene);
}
void GameSceneManager::EnterObbScene() {
  ReplaceScene(SceneType::ObbScene);
}
void GameSceneManager::EnterReconnectBattleScene() {
  ReplaceScene(SceneType::ReconnectBattleLoadingScene);
}

// ---------------------------------------------------------------- what the next scene warms up

void GameSceneManager::AddPreLoadAssetBund(const std::vector<std::string>& paths) {
  Append(preload_bundles_, paths);
}
void GameSceneManager::AddPreLoadAssetBund(std::string_view path) {
  // An empty path is dropped here, whereas the overload for lists takes its entries as they are.
  // Duplicates stay in both.
  if (!path.empty()) preload_bundles_.emplace_back(path);
}
void GameSceneManager::AddPreLoadAsset(const std::vector<std::string>& paths) {
  Append(preload_assets_, paths);
}
void GameSceneManager::AddPreLoadPrefab(const std::vector<std::string>& paths) {
  Append(preload_prefabs_, paths);
}
void GameSceneManager::AddPreLoadPrefab(std::string_view path) {
  if (!path.empty()) preload_prefabs_.emplace_back(path);
}
void GameSceneManager::AddPreLoadRecyclePrefab(const std::vector<std::string>& paths) {
  Append(preload_recycle_prefabs_, paths);
}
void GameSceneManager::AddPreLoadFunc(Action action) {
  preload_actions_.push_back(std::move(action));
}

// Leaves the queue as it is, so PreLoad asks for the same bundles once more when this has been
// called on its own before.
void GameSceneManager::PreLoadBundles() {
  for (const std::string& path : preload_bundles_) AssetBundleManager::Instance().LoadAssetBundle(path);
}

void GameSceneManager::PreLoad() {
  PreLoadBundles();
  AssetBundleManager& assets = AssetBundleManager::Instance();
  for (const std::string& path : preload_assets_) Warm(path);
  for (const std::string& path : preload_prefabs_) assets.LoadPrefab<RecycleAsset>(path, true);
  for (const std::string& path : preload_recycle_prefabs_) assets.LoadPrefab<SelfRecycle>(path, true);
  // Walks a copy, because an action may queue another one and so move the vector's storage. What
  // is added that way does not run now and is cleared below.
  const std::vector<Action> actions = preload_actions_;
  for (const Action& action : actions) engine::Guard("what a scene warms up", action);
  CLaerPreLoad();
}

void GameSceneManager::CLaerPreLoad() {
  preload_bundles_.clear();
  preload_assets_.clear();
  preload_prefabs_.clear();
  preload_recycle_prefabs_.clear();
  preload_actions_.clear();
  // A wish to keep the stack does not outlast the arrival of a scene.
  store_data_ = false;
}

void BaseScene::Awake() {
  // The canvas is bound first: Init destroys the children that it finds there, and a warm-up
  // action that opens a layer needs a canvas to show it on.
  LayerManager::Init(rootUiCanvas.Get());
  GameSceneManager::Instance().PreLoad();
}

}  // namespace Game
