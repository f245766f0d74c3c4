/*
 * Writes five JSON tables of made-up rows from the fields that their row types describe, then
 * measures loading them and looking rows and texts up in them. The two loading benchmarks take the
 * same tables from Tables15 and report their throughput through Count, so their figures can be set
 * side by side. The two lookup benchmarks first make a Loaded, which refills the shared CfgMgr
 * singleton, and then ask by numbers within the generated ranges.
 */
#include "foundation/tables.h"

#include <benchmark/benchmark.h>
#include <simdjson.h>

#include <memory>

#include "config/cfg_mgr.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/language_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "config/skin_tables.h"
#include "engine/core/log.h"

// Loading beside simdjson's own parsing of the same bytes, on one thread.

namespace {

using namespace Game;

struct Table {
  std::string_view name;
  // simdjson may read a little past the end of a text; the padding of this type makes room for
  // that.
  simdjson::padded_string json;
};

/// So many rows with all fields of a table.
template <class Reader>
Table Fill(int rows, int first_key) {
  std::string json = "{";
  for (int i = 0; i < rows; ++i) {
    const std::string key = std::to_string(first_key + i);
    json += (i ? ",\n\"" : "\"") + key + "\":{";
    // The first field repeats the row's key, as a number or at the end of a text. Later fields get
    // filler chosen by their kind and, for texts, by the ending of their name.
    bool is_first = true;
    for (const engine::FieldInfo& field : Reader::Row::StaticClass().fields) {
      json += (is_first ? "\"" : ",\"") + std::string(field.name) + "\":";
      const bool is_text = field.type->kind == engine::Kind::String;
      if (field.type->kind == engine::Kind::List)
        json += field.type->element->kind == engine::Kind::String
                    ? R"(["Char_H1_S1_X1_Hit","Char_H1_S2_X1_Hit"])"
                    : "[501,0,502]";
      else if (is_first)
        json += is_text ? "\"ui_lobby_text_" + key + '"' : key;
      else if (is_text)
        json += field.name.ends_with("_language") ? "\"HeroSkin_" + key + "_words\""
                                                  : R"("造成{0}点伤害，使其怯场。")";
      else
        json += std::to_string(i * 7 % 1000);
      is_first = false;
    }
    json += '}';
  }
  return {Reader::FileName(), simdjson::padded_string(json + "}")};
}

const std::vector<Table>& Tables15() {
  // Built on the first call and kept for later ones, so a benchmark calls this before its timed
  // loop.
  static const std::vector<Table> tables = [] {
    std::vector<Table> made;
    made.push_back(Fill<Cfg_Language_JsonReader>(35000, 1));
    made.push_back(Fill<Cfg_HeroSkin_JsonReader>(800, 10010));
    made.push_back(Fill<Cfg_SkillDefine_JsonReader>(2500, 10010));
    made.push_back(Fill<Cfg_Item_JsonReader>(4000, 1001));
    made.push_back(Fill<Cfg_HeroLvUp_JsonReader>(4000, 100101));
    return made;
  }();
  return tables;
}

void Count(benchmark::State& state) {
  int64_t bytes = 0;
  for (const Table& table : Tables15()) bytes += static_cast<int64_t>(table.json.size());
  // Called after the loop, when iterations() is the number of rounds that ran; one round handles
  // each table once.
  state.SetBytesProcessed(state.iterations() * bytes);
  state.counters["MB"] = static_cast<double>(bytes) / 1e6;
}

void TablesLoaded(benchmark::State& state) {
  engine::SetLogLevel(engine::LogLevel::Error);
  const std::vector<Table>& written = Tables15();  // outside of what is timed
  for (auto _ : state) {
    auto tables = std::make_unique<CfgMgr>();
    for (const Table& table : written) tables->Add(table.name, table.json);
    benchmark::DoNotOptimize(tables->Peek("Cfg_Item_Json.json"));
    state.PauseTiming();  // the game keeps them
    tables = nullptr;
    state.ResumeTiming();
  }
  Count(state);
}
BENCHMARK(TablesLoaded)->Unit(benchmark::kMillisecond);

void TablesOnlyParsed(benchmark::State& state) {
  const std::vector<Table>& written = Tables15();
  for (auto _ : state)
    for (const Table& table : written) {
      // A new parser for each table: one that is kept would use its buffers again and so save
      // allocations.
      simdjson::dom::parser parser;
      benchmark::DoNotOptimize(parser.parse(table.json).error());
    }
  Count(state);
}
BENCHMARK(TablesOnlyParsed)->Unit(benchmark::kMillisecond);

/// The tables of above in force, as after the start of the game.
struct Loaded {
  Loaded() {
    engine::SetLogLevel(engine::LogLevel::Error);
    CfgMgr& tables = Singleton<CfgMgr>::Ref();
    // The singleton outlives this struct and the benchmarks' functions can run more than once, so
    // the tables of an earlier run are dropped before the same ones are added.
    tables.Clear();
    for (const Table& table : Tables15()) tables.Add(table.name, table.json);
    LoadConfigMgr::ServeFoundation();
  }
};

void RowByNumber(benchmark::State& state) {
  const Loaded loaded;
  // Steps of 997 reach all 4000 rows before one repeats, as the two numbers share no factor: 997,
  // 1994, 2991, 3988, 985. With 1001 added they stay within 1001 to 5000, the item keys that
  // Tables15 writes.
  int id = 0;
  for (auto _ : state)
    benchmark::DoNotOptimize(Cfg_Item_JsonReader::GetConfig(1001 + (id = (id + 997) % 4000)));
}
BENCHMARK(RowByNumber);

void TextByKey(benchmark::State& state) {
  const Loaded loaded;
  std::vector<std::string> keys;
  // The numbers run 1, 32, 63 up to 30970, within the 35000 language rows. Building the keys here
  // keeps that work out of the timed loop.
  for (int i = 0; i < 1000; ++i) keys.push_back("ui_lobby_text_" + std::to_string(1 + i * 31));
  size_t i = 0;
  for (auto _ : state) benchmark::DoNotOptimize(LanguageMgr::LanguageUI(keys[i = (i + 1) % keys.size()]));
}
BENCHMARK(TextByKey);

}  // namespace
