/*
 * Tests when the lobby asks the player to rate the game and what counts as having rated. The tests
 * raise the success flags of AwardController, move the server's day with At, and let Asks look for
 * the prompt and decline it. Time away from the game is measured on the device clock, which the
 * second test replaces with its own.
 */
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "foundation/date_time.h"
#include "foundation/time_tools.h"
#include "lobby/service/score_in_market.h"
#include "model/player/player_model.h"
#include "tests/ui/stage.h"
#include "ui/award/award_controller.h"

namespace Game {
namespace {

class Rating : public GameStage {
 protected:
  Rating() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    player.AccountInfo.userId = 10007;
    player.functionSweitchMap["guideSwitch"] = 1;
    At(0);
  }
  // The device clock is reset first, because the second test's replacement reads a local variable
  // that no longer exists here.
  ~Rating() override {
    SetDeviceClock({});
    AwardController::OnClear();
    player.functionSweitchMap.clear();
    player.AccountInfo = {};
    Singleton<CfgMgr>::Ref().Clear();
  }
  // The server time is in milliseconds: day 8 becomes 1,800,691,200,000. The sum in the brackets
  // is still an int and is widened by the multiplication, so a much larger day would overflow; day
  // 30 is far from that.
  void At(int day) {
    Singleton<TimeTools>::Ref().UpdateServerTime(int64_t{1000} * (1'800'000'000 + day * 86400));
  }
  /// Whether the lobby asks him now; he says no.
  bool Asks(bool forced = false) {
    prompt.GotoScoreInMarket(forced);
    Step();
    const auto top = LayerManager::GetCurLayerIntent();
    if (!top || !top->LayerType.SameName(LayerType::ScoreInMarketLayer)) return false;
    // Declining closes the prompt, so a later call cannot mistake this one for a new one.
    LayerManager::GetLayer<BaseLayer>(LayerType::ScoreInMarketLayer)->Call("OnClickCloseLayer");
    Step(2);
    return true;
  }

  ScoreInMarket& prompt = ScoreInMarket::Instance();
  PlayerModel& player = Singleton<PlayerModel>::Ref();
};

// A refusal still spends the success that was already asked about, while the other waits: on day 8
// the prompt comes without any flag being raised again. By day 30 both kinds have had their turn
// and raising them has no effect. A forced call passes over these limits, but not over the guide
// switch.
TEST_F(Rating, AsksOnceForEachSuccessAndNotEveryDay) {
  EXPECT_FALSE(Asks()) << "nothing has happened";
  AwardController::ExistsNewGoldHeroCard = AwardController::ExistsGoldCardRare = true;
  EXPECT_TRUE(Asks());
  AwardController::ExistsNewGoldHeroCard = AwardController::ExistsGoldCardRare = true;
  EXPECT_FALSE(Asks()) << "he was asked a moment ago";
  EXPECT_FALSE(AwardController::ExistsNewGoldHeroCard) << "used up";
  At(8);
  EXPECT_TRUE(Asks()) << "the other success";
  At(30);
  AwardController::ExistsNewGoldHeroCard = AwardController::ExistsGoldCardRare = true;
  EXPECT_FALSE(Asks());
  EXPECT_TRUE(Asks(true)) << "from the menu at any time";
  player.functionSweitchMap["guideSwitch"] = 0;
  EXPECT_FALSE(Asks(true));
}

// Ten seconds in the store are too short, eleven are enough. The shorter stay has to come first,
// since a rating once noted would remain.
TEST_F(Rating, WhoStaysInTheStoreHasRated) {
  int64_t now = 1'000'000;
  SetDeviceClock([&] { return now; });
  for (const auto& [seconds, rated] : {std::pair(10, false), {11, true}}) {
    // Marks the player as sent to the store; the key begins with his user id. Coming back clears
    // the mark whether or not he stayed long enough.
    engine::Settings::SetInt("10007GotoMarket", 1);
    prompt.OnApplicationPause(true);
    now += seconds * 1000;
    prompt.OnApplicationPause(false);
    EXPECT_EQ(prompt.JudgeHaveScoreInMarket(), rated) << seconds;
    EXPECT_EQ(engine::Settings::GetInt("10007GotoMarket"), 0);
  }
  AwardController::ExistsGoldCardRare = true;
  EXPECT_FALSE(Asks());
}

}  // namespace
}  // namespace Game
