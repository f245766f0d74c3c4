#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/singleton.h"

namespace Game {

struct Cfg_GlobalConfig_JsonData;

/// Loads the configuration tables and answers for the two that everybody asks: global settings and the asset
/// paths of resource keys. `Singleton<LoadConfigMgr>`. Main thread only.
class LoadConfigMgr {
 public:
  /// (Re)loads every table; the many small ones on worker threads, and returns when all are there.
  void LoadAll();
  /// Fetches the tables' bundle first.
  void ReLoadAll();
  /// The foundation asks for some tables but lies below them: lets it reach the loaded ones through `Tables`.
  static void ServeFoundation();
  static void LoadCfg(std::span<const std::string_view> names);
  static void LoadCfgAsync(std::span<const std::string_view> names);

  /// None when there is no such setting.
  static const Cfg_GlobalConfig_JsonData* GetGlobalConfig(std::string_view key);
  /// The asset path of a resource key; empty when there is none.
  static std::string GetResourceCode(std::string_view key);

  /// A setting's text; empty when it is missing.
  static std::string GetGlobalText(std::string_view key);
  // Settings as numbers. One that is missing gives `otherwise`, with one warning; one that is no number gives
  // 0.
  static int GetGlobalInt(std::string_view key, int otherwise = 0);
  static float GetGlobalFloat(std::string_view key, float otherwise = 0);
  static std::vector<int> GetGlobalInts(std::string_view key);  // joined by ';', empty parts count as 0

  /// Tells the player when a word may not be used.
  static bool CheckSensitiveWord(std::string_view word);

  static const std::vector<std::string_view> MainSceneTables, SpecialTables, BulkTables;
};

}  // namespace Game
