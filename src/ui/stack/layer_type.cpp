/*
 * Builds one constant per registry entry and lists them in the same order; a type's path is looked
 * up afresh at each call and not stored.
 */
#include "ui/stack/layer_type.h"

#include <fmt/format.h>

#include "foundation/asset_bundle_manager.h"
#include "foundation/tables.h"

namespace Game {

#define X(name, key) const LayerType LayerType::name{key};
GAME_LAYER_TYPES(X)
#undef X

LayerType::LayerType(std::string name) : name_(std::make_shared<const std::string>(std::move(name))) {}

const std::string& LayerType::Name() const {
  static const std::string kNone;
  return name_ ? *name_ : kNone;
}

std::string LayerType::Path() const {
  // A set resolver answers alone, even with an empty path; otherwise the resource table comes
  // first and the packed bundles only when it has nothing.
  if (ResolveKey) return ResolveKey(Name());
  const std::string path = Tables::ResourcePath(Name());
  return path.empty() ? AssetBundleManager::Instance().FindPath(Name()) : path;
}

std::string LayerType::ToString() const {
  return fmt::format("path : {} name : {}", Path(), Name());
}

const std::vector<const LayerType*>& LayerType::All() {
#define X(name, key) &LayerType::name,
  static const std::vector<const LayerType*> kAll = {GAME_LAYER_TYPES(X)};
#undef X
  return kAll;
}

}  // namespace Game
