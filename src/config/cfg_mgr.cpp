/*
 * Turns the text of a table file into a filled reader and keeps it under the file's name. Parsing
 * and filling run outside the lock, so workers overlap there and only the insertion is serialised.
 * Lookups take no lock, so they must not overlap with Add or Clear.
 */
#include "config/cfg_mgr.h"

#include "config/cfg_json.h"
#include "engine/core/log.h"

namespace Game {

DESCRIBED(CfgMgr)

void CfgMgr::Add(std::string_view name, std::string_view json) {
  try {
    const size_t dot = name.rfind('.');
    if (dot == name.npos) throw std::runtime_error("a table's name ends in .json");
    // simdjson reads a little past the end of its input, hence the padded copy.
    const simdjson::padded_string text(json);
    simdjson::dom::parser parser;
    CfgJson parsed{parser.parse(text)};
    const std::string reader = std::string(name.substr(0, dot)) + "Reader";
    std::shared_ptr<CfgFileBase> file = MakeCfgReader(reader);
    if (!file) return engine::LogWarning("Game.Config.{} is not exist!", reader);
    file->Init(&parsed);
    const std::lock_guard lock(mutex_);
    if (!cfgFiles_.emplace(name, std::move(file)).second) throw std::runtime_error("it is loaded already");
  } catch (const std::exception& error) {
    engine::LogWarning("无效的Json: {} || Ex:{}", name, error.what());
  }
}

CfgFileBase* CfgMgr::Peek(std::string_view table) const {
  const auto found = cfgFiles_.find(table);
  return found == cfgFiles_.end() ? nullptr : found->second.get();
}

std::shared_ptr<CfgFileBase> CfgMgr::GetFile(std::string_view table) const {
  const auto found = cfgFiles_.find(table);
  return found == cfgFiles_.end() ? nullptr : found->second;
}

void CfgMgr::Clear() {
  // Hands the records to Keep first; otherwise they could go with their readers.
  for (const auto& [name, file] : cfgFiles_) file->Clear();
  cfgFiles_.clear();
}

CfgFileBase* PeekCfgFile(std::string_view table) {
  return Singleton<CfgMgr>::Ref().Peek(table);
}

}  // namespace Game
