#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/asset_bundle.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// What the asset manager knows: the bundles of the manifest, which one holds an asset, when a loaded one
/// goes, and the pools. `Singleton<AssetBundleModel>`. Bundle names and asset paths in lower case. Main
/// thread only.
class AssetBundleModel {
 public:
  enum class LoadType {
    None,           // of a request: nothing special
    Keep,           // stays until a restart
    Release,        // goes at the next scene change
    ManualRelease,  // stays until ReleaseManualReleaseAb
  };

  struct AssetBundleInfo {
    std::string ABName;
    std::shared_ptr<AssetBundle> AB;        // while it is loaded
    std::vector<std::string> DependenceAB;  // all of them, also those of others; forgotten with its release
    LoadType Lty = LoadType::Release;
  };
  using InfoPtr = std::shared_ptr<AssetBundleInfo>;
  using InfoList = std::vector<InfoPtr>;
  template <class T>
  using Table = std::unordered_map<std::string, T>;

  AssetBundleModel();

  // --- folders and names
  static constexpr std::string_view PlatformPath = "Assetbundles/Android";
  static constexpr std::string_view GlobeManifestName = "Android";
  inline static std::string ResRealPath;  // bundles that came with the program
  inline static std::string ResAddPath;   // downloaded ones, which win
  inline static std::string GlobeManifestPath;
  inline static std::string GlobeManifestPathHotRes;
  static constexpr std::string_view AssetBundleSuffix = ".bundle";
  static constexpr std::string_view AssetBundleRoot = "assets/hotres/";
  static constexpr std::string_view AssetBundleDirChar = "assets/hotres/Char";
  static constexpr std::string_view AssetBundleDirHero = "assets/hotres/Hero";
  static constexpr std::string_view AssetBundleDirBattleground = "assets/hotres/Battleground";
  static constexpr std::string_view AssetBundleDirUI = "assets/hotres/UI";
  static constexpr std::string_view AssetBundleDirUICommon = "assets/hotres/UI/UI_Common";
  static constexpr std::string_view AssetBundleDirUIMainCommon = "assets/hotres/UI/UI_MainCommon";
  static constexpr std::string_view AssetBundleDirSglPic = "assets/hotres/SglPic";
  static constexpr std::string_view AssetBundleDirMusic = "assets/hotres/Music";
  static constexpr std::string_view AssetBundleDirVocal = "assets/hotres/Vocal";
  static constexpr std::string_view AssetBundleDirCfg = "assets/hotres/Cfg";
  static constexpr std::string_view AssetBundleDirShaders = "assets/hotres/Shaders";
  static constexpr std::string_view AssetBundleDirAudio = "assets/hotres/Audio";
  static constexpr std::string_view AssetBundleDirLua = "assets/hotres/Lua";
  static constexpr std::string_view AssetBundleDirMaterials = "assets/hotres/Materials";
  static constexpr std::string_view AssetBundNameMultiple = "multiple";

  /// Loaded at start-up and after an update of the bundles, in this order: tables, scripts, sounds, common
  /// screens.
  static const std::vector<std::string> BaseBundles;

  void InitResourcePath();
  /// Where a bundle's file is: the downloaded copy when there is one.
  static std::string GetResBasePath(std::string_view path);
  static std::string GetGlobeManifestPath();

  // --- bundles
  void AddAssetBundleInfo(const std::string& abName, InfoPtr info);  // the first entry of a name stays
  InfoPtr GetAssetBundleInfo(const std::string& abName) const;
  bool CheckAssetBundleInfo(const std::string& abName) const { return AssetBundleInfos.contains(abName); }
  bool RemoveAssetBundleInfo(const std::string& abName) { return AssetBundleInfos.erase(abName) > 0; }
  void ClearAssetBundleInfos() { AssetBundleInfos.clear(); }
  /// After a load: onto the list that its load type names.
  void AddReleaseAb(const InfoPtr& abInfo);
  void AddManualReleaseAb(const InfoPtr& abInfo);
  void ReleaseAssetBundleInfo(const InfoPtr& abInfo);
  void ReleaseManualReleaseAb();

  /// Where the file of this name (lower case, without extension) is: its asset path once its bundle has been
  /// loaded, before that the bundle of the same name; empty when there is neither.
  std::string FindKey(std::string_view key) const;
  /// Enters the assets of a loaded bundle; the first bundle that holds a path owns it.
  void MapAssets(const AssetBundle& bundle, const std::string& abName);

  // --- pools
  RecyclePool& GetAssetRecyclePool(const std::string& assetName);
  void RecycleAsset(::Game::RecycleAsset* asset);
  void ClearAssetRecyclePools(bool isExitGame);

  void Clear();

  Table<InfoPtr> AssetBundleInfos;  // by bundle name
  Table<std::string> AssetPathMap;  // the bundle of every asset met since the last restart
  InfoList ReleaseAbList, KeepAbList, ManualReleaseAbList;
  Table<RecyclePool> AssetRecyclePool;  // by template path

 private:
  Table<std::string> keys_;  // file names without extension, to their paths or to the bundles named like them
};

}  // namespace Game
