#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/image.h"
#include "foundation/asset_bundle.h"
#include "foundation/asset_bundle_model.h"

namespace Game {

/// The one loader of game content. Callers name an asset by its path, in any letter case ("path|2" is the
/// third asset of its kind in the path's bundle); the manager finds and loads the bundle that holds it.
/// Whatever is missing is logged and answered with none. Main thread only.
///
///   auto icon = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(path);
///   auto* tile = AssetBundleManager::Instance().LoadPrefab<CardTile>(path);    ... tile->DoRecycle();
///
/// Callbacks fall silent with their owner.
class AssetBundleManager : public engine::Component {
 public:
  using LoadType = AssetBundleModel::LoadType;
  using Action = std::function<void()>;
  template <class T>
  using Loaded = std::function<void(std::shared_ptr<const T>)>;
  template <class T>
  using Made = std::function<void(T*)>;

  static AssetBundleManager& Create();
  /// The live manager, made when there is none.
  static AssetBundleManager& Instance() { return Create(); }
  static bool Exists();
  /// Parent of the free pooled instances; none without a manager.
  static engine::Object* RecycleRootTranform();

  // --- bundles
  void LoadMainManifestAsync(Action callback);
  /// With all that it depends on.
  void LoadAssetBundle(std::string_view abName);
  void LoadAssetBundle(std::span<const std::string> abNames);
  void LoadAssetBundleAsync(std::string_view abName, engine::Owner owner, Action callback = {});
  void LoadAssetBundleAsync(std::vector<std::string> abNames, engine::Owner owner, Action callback = {});
  /// What was taken from it stays alive.
  void UnloadAssetbundle(std::string_view abName);
  /// At a scene change: free pooled instances and the bundles that are not kept.
  void Release();
  void ReleaseManualReleaseAb();
  void ReleaseForRestartGame();
  /// Loads the bundle of a sprite atlas that is asked for late.
  void RequestAtlas(std::string_view tag);

  // --- assets: engine::Sprite, Texture, Template, SoundClip; TextAsset, Font
  template <class T>
  std::shared_ptr<const T> LoadAsset(std::string_view assetName, LoadType loadType = LoadType::None) {
    return std::static_pointer_cast<const T>(Load(assetName, kAssetKind<T>, loadType));
  }
  /// Never calls back when the bundle cannot be loaded.
  template <class T>
  void LoadAssetAsync(std::string_view assetName, engine::Owner owner, Loaded<T> callback) {
    StartLoad(assetName, kAssetKind<T>, std::move(owner), Typed<T>(std::move(callback)));
  }
  template <class T>
  void LoadAssetAsync(std::vector<std::string> assetNames, engine::Owner owner, Action callback) {
    StartLoads(std::move(assetNames), kAssetKind<T>, std::move(owner), std::move(callback));
  }

  // --- instances of templates
  /// From the template's pool, or new; `isPreLoad` puts it straight back. T is a RecycleAsset.
  template <class T>
  T* LoadPrefab(std::string_view assetName, bool isPreLoad = false) {
    return static_cast<T*>(TakeInstance(assetName, isPreLoad, Kind<T>()));
  }
  /// At once when a free one waits. Silent when the template's bundle cannot be loaded.
  template <class T>
  void LoadPrefabAsync(std::string_view assetName, engine::Owner owner, Made<T> callback) {
    StartInstance(assetName, false, Kind<T>(), std::move(owner), TypedMade<T>(std::move(callback)));
  }
  template <class T>
  void PreLoadPrefabAsync(std::string_view assetName, engine::Owner owner, Made<T> callback = {}) {
    StartInstance(assetName, true, Kind<T>(), std::move(owner), TypedMade<T>(std::move(callback)));
  }
  /// Belongs to the caller, below `parent` from the start when one is given.
  engine::Object* LoadPrefabNotPool(std::string_view assetName, engine::Object* parent = nullptr);

  // --- the same as routines, to be awaited by others
  engine::Routine LoadManifestEnumerator(std::string mainPath, Action callback);
  engine::Routine LoadAssetBundleCo(std::string abName, engine::Owner owner = {}, Action callback = {});
  engine::Routine LoadAssetBundlesCo(std::vector<std::string> abNames, engine::Owner owner = {},
                                     Action callback = {});
  template <class T>
  engine::Routine LoadAssetCo(std::string assetName, engine::Owner owner, Loaded<T> callback) {
    return LoadCo(std::move(assetName), kAssetKind<T>, std::move(owner), Typed<T>(std::move(callback)));
  }
  template <class T>
  engine::Routine PreLoadPrefabCo(std::string assetName, engine::Owner owner = {}, Made<T> callback = {}) {
    return PreLoadCo(std::move(assetName), Kind<T>(), std::move(owner), TypedMade<T>(std::move(callback)));
  }
  template <class T>
  engine::Routine PreLoadPrefabCo(std::vector<std::string> assetNames, engine::Owner owner = {},
                                  Action callback = {}) {
    return PreLoadsCo(std::move(assetNames), Kind<T>(), std::move(owner), std::move(callback));
  }

  // --- for the scripts
  /// Opens a screen that a script drives; its object, or none.
  engine::Object* LoadWindow(std::string_view assetName);
  engine::Object* LuaLoadPrefabNotPool(std::string_view assetName);
  std::shared_ptr<const engine::SoundClip> LuaLoadAudio(std::string_view assetName);
  std::shared_ptr<const engine::Texture> LuaLoadTexture(std::string_view assetName);
  std::shared_ptr<const engine::Sprite> LuaLoadSprite(std::string_view assetName);
  std::shared_ptr<const engine::Sprite> LuaLoadSpriteFormResources(std::string_view assetName);
  std::shared_ptr<const Font> LuaLoadFont(std::string_view assetName);
  std::shared_ptr<const TextAsset> LuaLoadTextAsset(std::string_view assetName);
  /// Shows a downloaded picture in an image as wide as that is. Its frame and, around that, its item with a
  /// text below the frame grow to fit.
  void DownFromURLSprite(std::string_view url, engine::Image* img);
  /// The bytes of a text asset; nothing when there is none.
  engine::Value LoadCode(std::string_view assetName);

  /// The path of an asset by its path or by its key (its file name without extension), loading its bundle
  /// when only that is known. Empty when there is none such.
  std::string FindPath(std::string_view nameOrKey);

  /// What every new instance gets: texts drawn at double size and half scale.
  static void AddSpecialComponent(engine::Object& obj);
  static void AddAutoScaleTextComponent(engine::Object& obj);
  static void AddAutoChangeTextFontByLangComponent(engine::Object& obj);

  /// "path|2" into the path and 2; -1 when the name has no index.
  static void ParseAssetFileName(const std::string& name, std::string& newName, int& index);

  void Awake() override;
  void OnDestroy() override;

 private:
  using AnyLoaded = std::function<void(AssetPtr)>;
  using AnyMade = std::function<void(RecycleAsset*)>;

  /// How a pooled view of one class is found on an instance, or added to it.
  struct ViewKind {
    RecycleAsset* (*find)(engine::Object&);
    RecycleAsset* (*add)(engine::Object&);
  };
  template <class T>
  static ViewKind Kind() {
    static_assert(std::is_base_of_v<RecycleAsset, T>);
    return {[](engine::Object& object) -> RecycleAsset* { return object.Get<T>(); },
            [](engine::Object& object) -> RecycleAsset* { return &object.Add<T>(); }};
  }
  template <class T>
  static AnyLoaded Typed(Loaded<T> callback) {
    if (!callback) return {};
    return [callback = std::move(callback)](AssetPtr asset) {
      callback(std::static_pointer_cast<const T>(asset));
    };
  }
  template <class T>
  static AnyMade TypedMade(Made<T> callback) {
    if (!callback) return {};
    return [callback = std::move(callback)](RecycleAsset* made) { callback(static_cast<T*>(made)); };
  }

  AssetPtr Load(std::string_view assetName, AssetKind kind, LoadType loadType);
  void StartLoad(std::string_view assetName, AssetKind kind, engine::Owner owner, AnyLoaded callback);
  void StartLoads(std::vector<std::string> assetNames, AssetKind kind, engine::Owner owner, Action callback);
  RecycleAsset* TakeInstance(std::string_view assetName, bool isPreLoad, ViewKind kind);
  void StartInstance(std::string_view assetName, bool isPreLoad, ViewKind kind, engine::Owner owner,
                     AnyMade callback);
  engine::Routine LoadCo(std::string assetName, AssetKind kind, engine::Owner owner, AnyLoaded callback);
  engine::Routine LoadsCo(std::vector<std::string> assetNames, AssetKind kind, engine::Owner owner,
                          Action callback);
  engine::Routine PreLoadCo(std::string assetName, ViewKind kind, engine::Owner owner, AnyMade callback);
  engine::Routine PreLoadsCo(std::vector<std::string> assetNames, ViewKind kind, engine::Owner owner,
                             Action callback);

  void Store(const AssetBundleModel::InfoPtr& info, std::shared_ptr<AssetBundle> bundle,
             const std::string& abName);
  RecycleAsset* MakeInstance(const engine::Template& from, const std::string& path, ViewKind kind);
  static RecycleAsset* Fitting(RecycleAsset* free, ViewKind kind);
  static RecycleAsset* HandOut(RecycleAsset* instance, bool isPreLoad);

  engine::Ref<engine::Object> RecycleObjRoot;

  DESCRIBE(AssetBundleManager, engine::Component,
           METHODS(Create, RecycleRootTranform, LoadMainManifestAsync, UnloadAssetbundle,
                   ReleaseManualReleaseAb, ReleaseForRestartGame, LoadWindow, LuaLoadPrefabNotPool,
                   LuaLoadAudio, LuaLoadTexture, LuaLoadSprite, LuaLoadSpriteFormResources, LuaLoadFont,
                   LuaLoadTextAsset, LoadCode, DownFromURLSprite))
};

}  // namespace Game
