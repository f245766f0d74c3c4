/*
 * Keeps a table of reader factories by name and connects the config tables to the scripts.
 * CfgReaders objects fill the table while static objects are made, and MakeCfgReader later looks a
 * name up there and runs its factory.
 */
#include <map>

#include "config/cfg_mgr.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/reader_entry.h"
#include "config/version_reader.h"
#include "foundation/scripts/lua_classes.h"

namespace Game {

namespace {

// Groups of tables enter theirs while the program's static objects are made.
auto& Entered() {
  // Made on first use, so a CfgReaders object in another source file can enter its tables before
  // the statics here are made.
  static std::map<std::string_view, std::unique_ptr<CfgFileBase> (*)()> entered;
  return entered;
}

const ScriptSingleton<CfgMgr> g_tables_for_scripts;
const ScriptRecord<CfgAwardItem> g_award_items_for_scripts;
const ScriptRecord<Cfg_ArenaRank_JsonReader::Stars> g_stars_for_scripts;
const bool g_readers_for_scripts = [] {
  // Scripts get a shared reader as its own class, told by GetClass(); an empty pointer gives an
  // empty target.
  LuaClasses::AddPlain(typeid(std::shared_ptr<CfgFileBase>), [](std::any& held) {
    CfgFileBase* reader = std::any_cast<std::shared_ptr<CfgFileBase>>(&held)->get();
    return reader ? LuaClasses::Target{reader, &reader->GetClass()} : LuaClasses::Target{};
  });
  LuaClasses::AddExtras(
      "Utility",
      {{{"GetCfgJson", +[](std::string_view table) { return Singleton<CfgMgr>::Ref().GetFile(table); }},
        false}});
  LuaClasses::AddGlobal(CfgFileBase::StaticClass());
  // After a script has brought tables of texts.
  LuaClasses::AddExtras("LanguageMgr", {{{"LoadLanguageCfg", &LoadConfigMgr::ServeFoundation}, false}});
  return true;
}();

const CfgReaders kVersion{CfgReaders::Make<versionReader>("versionReader")};

}  // namespace

CfgReaders::CfgReaders(std::initializer_list<Entry> entries) {
  // emplace keeps the first entry of a name and ignores later ones.
  for (const Entry& entry : entries) Entered().emplace(entry.name, entry.make);
}

std::unique_ptr<CfgFileBase> MakeCfgReader(std::string_view name) {
  const auto found = Entered().find(name);
  // Null for a name that nobody entered; otherwise each call makes a new reader.
  return found == Entered().end() ? nullptr : found->second();
}

}  // namespace Game
