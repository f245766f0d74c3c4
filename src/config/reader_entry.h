#pragma once

#include <initializer_list>
#include <memory>
#include <string_view>

#include "config/cfg_file_base.h"
#include "foundation/scripts/lua_classes.h"

namespace Game {

/// Enters the tables of one file, so that the loader and the scripts find them. Each file has its own list: a
/// new column costs the compiler only these.
///
///   static const CfgReaders kEntered{CFG_READER(Hero), CFG_READER(HeroLvUp)};
struct CfgReaders {
  struct Entry {
    std::string_view name;
    std::unique_ptr<CfgFileBase> (*make)();
  };
  CfgReaders(std::initializer_list<Entry> entries);

  template <class Reader>
  static Entry Make(std::string_view name) {
    return {name, [] { return std::unique_ptr<CfgFileBase>(std::make_unique<Reader>()); }};
  }
  /// Scripts see every table as we do: Cfg_Hero_JsonReader.GetConfig(1001):hero_name()
  template <class Reader>
  static Entry MakeForScripts(std::string_view name) {
    static const ScriptRecord<typename Reader::Row> rows;
    LuaClasses::AddGlobal(Reader::StaticClass());
    LuaClasses::AddGlobal(Reader::Row::StaticClass());
    return Make<Reader>(name);
  }
};

#define CFG_READER(table) CfgReaders::MakeForScripts<Cfg_##table##_JsonReader>("Cfg_" #table "_JsonReader")

}  // namespace Game
