/*
 * Instantiates a panel under the given parent; a failed load is logged, a prefab without an
 * IUIView just gives null.
 */
#include "ui/stack/ui_view.h"

namespace Game {

DESCRIBED(IUIView)

IUIView* IUIView::Load(std::string_view key, engine::Object& parent) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  engine::Object* made = assets.LoadPrefabNotPool(assets.FindPath(key), &parent);
  if (!made) engine::LogError("Load {} failed !", key);
  return made ? made->Get<IUIView>() : nullptr;
}

}  // namespace Game
