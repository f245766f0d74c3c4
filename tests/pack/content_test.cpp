/*
 * Puts the real tables through the packer in memory, loads them with the game's own reader, and
 * looks up in them the keys that the source code names. Faults of the packer and lines in the log
 * both become test failures. The folders assets and src are given as relative paths, so the tests
 * have to run in the folder that holds them.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <regex>

#include "app/template_check.h"
#include "config/cfg_mgr.h"
#include "engine/core/log.h"
#include "tests/ui/stage.h"
#include "tools/pack/table_sources.h"

namespace pack {
namespace {

/// The game's own tables, as they leave the packer, in the readers of the game.
TEST(Content, EveryTableLoads) {
  AssetTree assets;
  Faults faults;
  assets.Add("assets");
  WriteOutTables(assets, "assets/texts", faults);
  EXPECT_THAT(faults.Lines(), testing::IsEmpty());

  engine::LogRecorder recorder;
  Game::CfgMgr tables;
  int count = 0;
  for (const auto& [path, asset] : assets.All()) {
    if (!path.starts_with("assets/hotres/cfg/")) continue;
    const std::string file = asset.key + ".json";
    tables.Add(file, asset.bytes);
    EXPECT_TRUE(tables.GetFile(file)) << file;
    ++count;
  }
  // Without a lower limit the test would also pass when the prefix above matches no table at all.
  EXPECT_GE(count, 60);
  for (const auto& line : recorder.Lines()) ADD_FAILURE() << line.text;
}

TEST(Content, EveryTemplateFitsItsClasses) {
  EXPECT_THAT(Game::FaultsInTemplates(GameStage::Data()), testing::IsEmpty());
}

/// Texts, sounds and assets that the code asks for by a literal key. One that ends in '_' is the beginning of
/// several keys.
TEST(Content, HasWhatTheCodeNames) {
  AssetTree assets;
  Faults faults;
  assets.Add("assets");
  WriteOutTables(assets, "assets/texts", faults);
  const auto rows = [&](const char* table) {
    // The tree's paths are in lower case, and at() throws if the table is missing.
    return nlohmann::json::parse(assets.All().at(Lower("Assets/HotRes/Cfg/" + std::string(table))).bytes);
  };
  const auto texts = rows("Cfg_Language_Json.json"), sounds = rows("Cfg_Audio_Json.json");
  // The groups are the function, the literal and a plus sign after it. PlayEffect("hit_" + kind)
  // gives "PlayEffect", "hit_" and " +"; that plus, not the underscore, lets the beginning of a
  // row's key suffice. The raw string needs its own delimiter because the pattern contains a
  // bracket followed by a quote.
  const std::regex call(
      R"re(\b(LanguageUI|LanguageMgr::Language|PlayEffect|PlayAudioByKey|PlayBGMByKey)\("([^"]+)"(\s*\+)?)re");
  int found = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    if (entry.path().extension() != ".cpp") continue;
    const std::string code = ReadFile(entry.path());
    for (std::sregex_iterator match(code.begin(), code.end(), call), end; match != end; ++match, ++found) {
      const auto& keys = (*match)[1].str().starts_with("Play") ? sounds : texts;
      const std::string key = (*match)[2];
      const bool is_there = keys.contains(key) ||
                            ((*match)[3].matched && std::ranges::any_of(keys.items(), [&](const auto& row) {
                               return row.key().starts_with(key);  // the code adds the rest
                             }));
      EXPECT_TRUE(is_there) << entry.path() << ": " << match->str();
    }
  }
  // Guards against a pattern that no longer matches any call and so would check nothing.
  EXPECT_GT(found, 0);
}

}  // namespace
}  // namespace pack
