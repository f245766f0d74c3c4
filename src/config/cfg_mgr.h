#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

#include "config/cfg_file_base.h"
#include "foundation/singleton.h"

namespace Game {

/// The loaded tables by file name ("Cfg_Hero_Json.json"). `Singleton<CfgMgr>`.
/// Filled by worker threads while the main thread waits; read by the main thread alone.
class CfgMgr {
 public:
  /// Reads a table and enters it. A fault is logged and leaves this one table out.
  void Add(std::string_view name, std::string_view json);
  /// None when the table is not loaded.
  std::shared_ptr<CfgFileBase> GetFile(std::string_view table) const;
  CfgFileBase* Peek(std::string_view table) const;
  void Clear();

 private:
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  };
  std::unordered_map<std::string, std::shared_ptr<CfgFileBase>, Hash, std::equal_to<>> cfgFiles_;
  std::mutex mutex_;  // while several tables are entered at once

  DESCRIBE_RECORD(CfgMgr, METHODS(Add, GetFile, Clear))
};

/// Makes the reader of this class name ("Cfg_Hero_JsonReader"); none when there is no such class.
std::unique_ptr<CfgFileBase> MakeCfgReader(std::string_view name);

}  // namespace Game
