/*
 * Moves the server's clock over midnight while a page of the arena is open, and checks that the
 * page brings itself up to date without being opened again. The fixture sets the date and logs in,
 * each test opens its page and notes what it shows, and PassTheNight moves the time on.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "arena/entry/buy2_dialog_layer.h"
#include "arena/peak_controller.h"
#include "arena/ranks/rank_board.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/battles/match_level_model.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/draft.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "tests/login/login_flow.h"

namespace Game {
namespace {

/// Somebody looks at the arena while a day ends. The next night ends the month, too.
class ArenaAtMidnight : public LoginFlow {
 protected:
  ArenaAtMidnight() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    servers.loop.Do([&] {
      sandbox::Clock& clock = servers.clock;
      clock.Advance(clock.NextMonth() - clock.Now());  // too little of this one may be left
      // From the 1st at 0:00 in a month of 30 days this goes 28.5 days on, to noon on the 29th.
      // The first night then leads to the 30th, and only the second into the next month.
      clock.Advance(clock.NextMonth() - clock.Now() - sandbox::Clock::kDay * 3 / 2);
    });
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  void PassTheNight() {
    // One second past midnight, so that the new day has begun for certain.
    servers.loop.Do([&] { servers.clock.Advance(servers.clock.Midnight() - servers.clock.Now() + 1); });
    Step(30);
  }
};

TEST_F(ArenaAtMidnight, AListMovesOnWhereItStands) {
  int lists = 0;
  MessageCenter::AddMsgListener(RankController::EventRefreshRank,
                                MessageHandler([&](engine::Args) { ++lists; }));
  RankController::ShowRankLayer(0);
  EXPECT_FALSE(Find("MyRecord")->Active()) << "a white row before the server has answered";
  ASSERT_TRUE(Until([&] { return lists > 0; }));
  Step(30);
  auto& rows = *Find("Board")->GetBelow<engine::ListView>();
  constexpr int kPlace = 5;
  rows.MoveToItem(kPlace);
  Step(5);
  ASSERT_EQ(rows.FirstShownIndex(), kPlace);
  // A reference, so that each later look reads the label as it is then.
  const auto& score = Find("MyRecord")->FindBelow("textMaxLevelNum")->Get<engine::Text>()->text;
  const auto tells = [&](int points) {
    return score == std::to_string(
                        MatchLevelModel::GetRankDataFromPoint(points, MatchLevelModel::kStandard).currPoint);
  };
  const auto win = [&](int points) {
    Change([&](sandbox::Change& change) { change.player.mutable_standard()->set_score(points); });
    Step(30);
  };
  // The new score alone brings no new list: the count stays at 1 from the opening, and each
  // midnight adds one.
  win(500);
  EXPECT_EQ(lists, 1) << "it doesn't follow each battle";
  PassTheNight();
  EXPECT_TRUE(Until([&] { return lists == 2; }));
  EXPECT_TRUE(tells(500)) << score;
  EXPECT_EQ(rows.FirstShownIndex(), kPlace);
  PassTheNight();
  EXPECT_TRUE(Until([&] { return lists == 3; }));
  EXPECT_TRUE(tells(250)) << score << ": the new month begins with half of them";
}

TEST_F(ArenaAtMidnight, TheDraftHasItsNewCards) {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  const auto shown = [&] {
    std::vector<int> cards;
    for (const auto* kind : {&peak.heroPeakCards, &peak.equipPeakCards, &peak.itemPeakCards})
      for (const PeakModel::PeakCard& card : *kind) cards.push_back(card.id);
    std::ranges::sort(cards);
    return cards;
  };
  // Asks the server's clock at each call, so after the night it means the new day's cards. Both
  // sides are sorted, as only which cards there are matters, not their order.
  const auto todays = [&] {
    return servers.loop.Do([&] {
      std::vector<int> cards = sandbox::battle::Draft::PoolOf(servers.tables, servers.clock.Today());
      std::ranges::sort(cards);
      return cards;
    });
  };
  PeakController::ShowPeakCardPoolLayer();
  EXPECT_TRUE(Until([&] { return shown() == todays(); }));
  PassTheNight();
  EXPECT_TRUE(Until([&] { return shown() == todays(); }));
  const std::string& next = Find("TextInfo")->Get<engine::Text>()->text;
  // Just after midnight, 23 full hours are left until the next one.
  EXPECT_NE(next.find("23"), next.npos) << next;
}

TEST_F(ArenaAtMidnight, TheEntryIsFreeAgain) {
  Change([](sandbox::Change& change) {
    // Marks the free entry as used today; after midnight the day kept here is no longer today, and
    // the button has to come back on the open page.
    change.saved.set_free_draft_day(change.servers.clock.Today());
    change.player.mutable_newpeak()->set_currstate(1);
  });
  Step(30);
  PeakController::ShowPeakBuyLayer();
  Step(30);
  EXPECT_FALSE(Find("BtnFree")->Active());
  PassTheNight();
  EXPECT_TRUE(Until([] { return Find("BtnFree")->Active(); }));
}

}  // namespace
}  // namespace Game
