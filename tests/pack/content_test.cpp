#include <gmock/gmock.h>

#include "config/cfg_mgr.h"
#include "engine/core/log.h"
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
  EXPECT_GE(count, 60);
  for (const auto& line : recorder.Lines()) ADD_FAILURE() << line.text;
}

}  // namespace
}  // namespace pack
