/*
 * Keeps the bookkeeping behind bundle loading: which file to open for a bundle, which bundle holds
 * an asset, which bundles are dropped together, and where free instances wait. Bundles are first
 * entered by name; once one is loaded, its asset paths are mapped and its info joins a release
 * list according to its load type. The table and the lists share the same info objects, so a
 * release through a list is also seen by name lookups. The folder paths are static and are filled
 * by the constructor, so a model must exist before the static path lookups are used.
 */
#include "foundation/asset_bundle_model.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/services/device.h"
#include "foundation/file_tools.h"

namespace Game {

namespace {

// Compares pointers, not names, so two separate infos for one bundle would both be listed.
void AddOnce(AssetBundleModel::InfoList& list, const AssetBundleModel::InfoPtr& info) {
  if (std::find(list.begin(), list.end(), info) == list.end()) list.push_back(info);
}

/// How many free instances of a template stay across scene changes.
int KeepCount(std::string_view template_path) {
  // The comparison is exact, so this path has to match the pool's key letter for letter, in lower
  // case.
  constexpr std::string_view kClickEffect =
      "assets/hotres/ui/ui_common/ui_common_toucheffect/ui_common_fx_click_prefab.prefab";
  return template_path == kClickEffect ? 2 : 0;
}

}  // namespace

const std::vector<std::string> AssetBundleModel::BaseBundles = {"assets/hotres/cfg.bundle",
                                                                "assets/hotres/shaders.bundle",
                                                                "assets/hotres/ui/ui_maincommon.bundle",
                                                                "assets/hotres/ui/ui_common.bundle",
                                                                "assets/hotres/materials.bundle",
                                                                "assets/hotres/audio.bundle",
                                                                "assets/hotres/lua.bundle"};

AssetBundleModel::AssetBundleModel() {
  InitResourcePath();
}

void AssetBundleModel::InitResourcePath() {
  const auto folder = [](const std::filesystem::path& root) { return (root / PlatformPath).string(); };
  ResRealPath = folder(engine::Device::BuiltInFolder());
  ResAddPath = folder(engine::Device::PersistentFolder());
  GlobeManifestPath = ResRealPath + "/" + std::string(GlobeManifestName);
  GlobeManifestPathHotRes = ResAddPath + "/" + std::string(GlobeManifestName);
  engine::LogInfo("streamingAssetsPath:{}", ResRealPath);
  engine::LogInfo("persistentDataPath:{}", ResAddPath);
}

std::string AssetBundleModel::GetResBasePath(std::string_view path) {
  std::string downloaded = ResAddPath + "/" + std::string(path);
  std::error_code error;
  // The error_code overload does not throw; a failed query counts as no download and leads to the
  // built-in path, which is returned unchecked.
  if (std::filesystem::is_regular_file(downloaded, error)) return downloaded;
  return ResRealPath + "/" + std::string(path);
}

std::string AssetBundleModel::GetGlobeManifestPath() {
  std::error_code error;
  // An empty downloaded manifest is passed over in favour of the built-in one.
  const bool downloaded = std::filesystem::is_regular_file(GlobeManifestPathHotRes, error) &&
                          FileTools::GetFileLength(GlobeManifestPathHotRes) > 0;
  return downloaded ? GlobeManifestPathHotRes : GlobeManifestPath;
}

void AssetBundleModel::AddAssetBundleInfo(const std::string& abName, InfoPtr info) {
  // emplace leaves an existing key alone, so of two bundles with the same stem the first keeps the
  // short name, while both are entered under their full names.
  keys_.emplace(AssetBundle::Stem(abName), abName);
  AssetBundleInfos.emplace(abName, std::move(info));
}

AssetBundleModel::InfoPtr AssetBundleModel::GetAssetBundleInfo(const std::string& abName) const {
  const auto found = AssetBundleInfos.find(abName);
  return found == AssetBundleInfos.end() ? nullptr : found->second;
}

void AssetBundleModel::AddReleaseAb(const InfoPtr& abInfo) {
  // Manual bundles are entered through AddManualReleaseAb instead. None is treated like Release
  // below.
  if (!abInfo || abInfo->Lty == LoadType::ManualRelease) return;
  AddOnce(abInfo->Lty == LoadType::Keep ? KeepAbList : ReleaseAbList, abInfo);
}

void AssetBundleModel::AddManualReleaseAb(const InfoPtr& abInfo) {
  // Keep outranks a manual request, so such a bundle is not dropped by ReleaseManualReleaseAb.
  if (abInfo) AddOnce(abInfo->Lty == LoadType::Keep ? KeepAbList : ManualReleaseAbList, abInfo);
}

void AssetBundleModel::ReleaseAssetBundleInfo(const InfoPtr& abInfo) {
  if (!abInfo) return;
  // Gives up only this reference; the bundle object lives on while others share it. The info stays
  // in its table and lists, ready for another load.
  abInfo->AB = nullptr;
  abInfo->DependenceAB.clear();
}

void AssetBundleModel::ReleaseManualReleaseAb() {
  for (const InfoPtr& info : ManualReleaseAbList) {
    ReleaseAssetBundleInfo(info);
    // Without this reset, AddReleaseAb would skip the bundle after its next load and it would be
    // on no list.
    info->Lty = LoadType::Release;
  }
  ManualReleaseAbList.clear();
}

std::string AssetBundleModel::FindKey(std::string_view key) const {
  const auto found = keys_.find(std::string(key));
  return found == keys_.end() ? "" : found->second;
}

void AssetBundleModel::MapAssets(const AssetBundle& bundle, const std::string& abName) {
  for (const std::string& path : bundle.AssetPaths()) {
    // The two tables treat duplicates differently: a path stays with its first bundle, whereas a
    // short key moves to the latest path, also replacing a bundle name entered under the same
    // stem.
    AssetPathMap.emplace(path, abName);
    keys_.insert_or_assign(std::string(AssetBundle::Stem(path)), path);
  }
}

RecyclePool& AssetBundleModel::GetAssetRecyclePool(const std::string& assetName) {
  // Creates an empty pool on first use. The reference survives later insertions but not the
  // erasure in ClearAssetRecyclePools.
  return AssetRecyclePool[assetName];
}

// The parameter type is fully qualified because this method's name hides the class inside this
// scope.
void AssetBundleModel::RecycleAsset(::Game::RecycleAsset* asset) {
  if (asset) GetAssetRecyclePool(asset->GetAssetKey()).DoRecycle(asset);
}

void AssetBundleModel::ClearAssetRecyclePools(bool isExitGame) {
  for (auto pool = AssetRecyclePool.begin(); pool != AssetRecyclePool.end();) {
    // On exit nothing is kept; at a scene change the click effect's pool is trimmed with a limit
    // of 2 and the others are cleared and erased.
    const int keep = isExitGame ? 0 : KeepCount(pool->first);
    if (keep > 0) {
      (pool++)->second.JudgeNeedClear(keep);
    } else {
      pool->second.Clear();
      // erase returns the next valid iterator, so the loop advances here or by the post-increment
      // above, not in its header.
      pool = AssetRecyclePool.erase(pool);
    }
  }
}

// Bundles must be entered again afterwards, since lookups by name, path or key now find nothing.
// The folder paths remain set.
void AssetBundleModel::Clear() {
  AssetPathMap.clear();
  KeepAbList.clear();
  ReleaseAbList.clear();
  ManualReleaseAbList.clear();
  AssetBundleInfos.clear();
  keys_.clear();
  ClearAssetRecyclePools(true);
  AssetBundle::ForgetAssets();
}

}  // namespace Game
