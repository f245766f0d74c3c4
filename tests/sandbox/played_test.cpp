#include "sandbox/played.h"

#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/sandbox.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

TEST(PlayedBattles, TurnZestIntoApplause) {
  constexpr int kZest = 120604, kFull = 120;
  const Tables tables(GameStage::Data());
  Protocol::Player player;
  Give(player, tables, kZest, kFull);
  int applause = 0;
  for (const int left : {90, 60, 30, 0, 0}) {
    Protocol::response1444 result;
    Played(player, tables, {.type = 5, .won = true, .now = 1000}, result);
    const int more = result.result().incas().empty() ? 0 : result.result().incas().begin()->second;
    applause += 30 + more;
    EXPECT_EQ(Held(player, kZest), left);
    EXPECT_EQ(player.active().allexp(), applause);
    EXPECT_EQ(result.has_cheese(), more > 0);
  }
  EXPECT_EQ(applause, 5 * 30 + kFull);
  EXPECT_EQ(player.baseinfo().cheeseupdatetime(), 1000) << "it grows from the battle on, not from long ago";
}

}  // namespace
}  // namespace sandbox
