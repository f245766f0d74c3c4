#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "foundation/asset_bundle_manager.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/bundle.h"

namespace Game {

/// A panel that a layer loads into one of its own containers: the page of a tab, say. The layer calls it.
class IUIView : public engine::Component {
 public:
  /// One whose class the layer doesn't know, by its template; none when that is missing.
  static IUIView* Load(std::string_view key, engine::Object& parent);

  virtual void OnEnter(const BundlePtr& bundle) {}  // shown, with the layer's own arguments
  virtual void OnResume() {}                        // the layer is on top again
  virtual void OnLeave() {}                         // hidden

  DESCRIBE(IUIView, engine::Component)
};

/// Base of one sub-view class, which names its template:
///
///   class HeroInfoView : public UIView<HeroInfoView> {
///    public:
///     static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Hero_Info_View;
///     ...
///     DESCRIBE(HeroInfoView, IUIView, EVENTS(OnHeroChanged, kCardGained))
///   };
///   HeroInfoView* view = HeroInfoView::Load(*Content);
template <class T>
class UIView : public IUIView {
 public:
  /// Asset path of the template; empty (logged) when its key is unknown.
  static std::string GetURL() {
    std::string path = AssetBundleManager::Instance().FindPath(T::kViewPath);
    if (path.empty()) engine::LogError("{}'s URL is Null !", T::StaticClass().name);
    return path;
  }

  /// None when the template or its component is missing.
  static T* Load(engine::Object& parent) {
    const std::string path = GetURL();
    if (path.empty()) return nullptr;
    engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(path, &parent);
    if (!made) engine::LogError("Load {} failed !", T::StaticClass().name);
    return made ? made->Get<T>() : nullptr;
  }

  /// Calls back exactly once; with none when the template is missing, or the parent has gone meanwhile.
  static void LoadAsync(engine::Object& parent, std::function<void(T*)> callback) {
    const std::string path = GetURL();
    if (path.empty()) {
      callback(nullptr);
      return;
    }
    AssetBundleManager& assets = AssetBundleManager::Instance();
    assets.Run(LoadLater(path, parent, std::move(callback)));
  }

  void OnDestroy() override { engine::LogInfo("{}'s OnDestroy", T::StaticClass().name); }

 private:
  static engine::Routine LoadLater(std::string path, engine::Ref<engine::Object> parent,
                                   std::function<void(T*)> callback) {
    co_await engine::NextFrame();
    const auto loaded = std::make_shared<std::shared_ptr<const engine::Template>>();
    co_await AssetBundleManager::Instance().LoadAssetCo<engine::Template>(
        path, {}, [loaded](auto asset) { *loaded = asset; });
    if (!*loaded) engine::LogError("Async Load {}'s prefab failed !", T::StaticClass().name);
    engine::Object* made =
        *loaded && parent ? AssetBundleManager::Instance().LoadPrefabNotPool(path, parent.Get()) : nullptr;
    callback(made ? made->Get<T>() : nullptr);
  }
};

}  // namespace Game
