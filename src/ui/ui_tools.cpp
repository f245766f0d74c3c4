/*
 * Loads prefabs through the AssetBundleManager, searches the object tree by name and hangs objects
 * below a parent.
 */
#include "ui/ui_tools.h"

#include "foundation/asset_bundle_manager.h"

namespace Game {

// ---------------------------------------------------------------- templates and children

engine::Object* UITools::LoadPrefab(const std::string& fullName, engine::Object* parent,
                                    bool worldPositionStays) {
  // The loader can attach the object itself. Only when the world position must stay is it made
  // without a parent and attached afterwards, with true.
  if (!worldPositionStays) return AssetBundleManager::Instance().LoadPrefabNotPool(fullName, parent);
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(fullName);
  if (made && parent) made->SetParent(parent, true);
  return made;
}

engine::Object* UITools::SeekName(const engine::Object* parent, std::string_view childName) {
  if (!parent) return nullptr;
  // The parent's own Find goes first, then each child's subtree in order; the first hit ends the
  // search.
  if (engine::Object* child = parent->Find(childName)) return child;
  for (const engine::Object* child : parent->Children())
    if (engine::Object* found = SeekName(child, childName)) return found;
  return nullptr;
}

void UITools::AddChildToParent(engine::Object* parent, engine::Object* child) {
  if (!child) return;
  child->SetParent(parent);
  child->ResetLocal();
}

}  // namespace Game
