/*
 * Checks the flights of icons from a gain to its counter. A flight needs two steps: AddEventID
 * queues the kind, and Play later takes the oldest one with the new total and the gain. The
 * fixture's listeners write messages and landings into one string, so the tests compare order as
 * well as content. The tables, which some tests change, are cleared at the end.
 */
#include <set>

#include "config/cfg_mgr.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "lobby/ui_main_ui_top_bars.h"
#include "model/player/player_events.h"
#include "net/connection_events.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/ui/stage.h"
#include "ui/award/award.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

constexpr int kCoins = 13, kCrowns = 21, kNoFlight = 999;

class ResourceFlights : public GameStage {
 protected:
  ResourceFlights() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
    // Comes before the listeners, since Clear sends a refresh that would otherwise stand in told.
    flights.Clear();
    MessageCenter::AddMsgListener(kHoldingsChanged.name, refreshed_);
    MessageCenter::AddMsgListener(kCoinsCount.name, refreshed_);
    MessageCenter::AddMsgListener(kAppearanceCounts.name, refreshed_);
    MessageCenter::AddMsgListener(kShowAppearance.name, appearance_);
  }
  // The handlers write into this object, so they must be off the message centre before it goes.
  ~ResourceFlights() override {
    MessageCenter::RemoveMsgListener(kHoldingsChanged, refreshed_);
    MessageCenter::RemoveMsgListener(kCoinsCount, refreshed_);
    MessageCenter::RemoveMsgListener(kAppearanceCounts, refreshed_);
    MessageCenter::RemoveMsgListener(kShowAppearance, appearance_);
    Singleton<CfgMgr>::Ref().Clear();
  }
  void Play(int num, int gained) {
    flights.Play(num, gained, [this] { told += "landed "; });
  }
  // Counts 60 frames a second and drops the rest: 1.45 seconds are 87 frames.
  void Seconds(float seconds) { Step(static_cast<int>(seconds * 60)); }

  ResourceAnimController flights;
  std::string told;

 private:
  const MessageHandler refreshed_{[this](engine::Args args) {
    told += args.empty() ? "refresh " : std::to_string(args[1].ToInt()) + " ";
  }};
  const MessageHandler appearance_{[this](engine::Args) { told += "appearance "; }};
};

TEST_F(ResourceFlights, TellTheirCounterWhenTheFirstOneArrives) {
  flights.AddEventID(kCoins);
  // A negative gain is shown by its size, as +10.
  Play(150, -10);
  EXPECT_EQ(Find("Number")->Get<engine::Text>()->text, "+10");
  Seconds(1.45f);
  EXPECT_EQ(told, "");
  Seconds(0.15f);
  EXPECT_EQ(told, "150 landed ");
  Seconds(2);
  EXPECT_EQ(told, "150 landed refresh ");
}

TEST_F(ResourceFlights, StayInSightWhenASignOnTopGoes) {
  for (const auto& [show, hide] : {std::pair<Action, Action>{[] { UITools::ShowCommonLoadingIcon(30, 0); },
                                                             &UITools::HideCommonLoadingIcon},
                                   {&UITools::ShowCommonWeakNetError, &UITools::HideCommonWeakNetError}}) {
    show();
    flights.AddEventID(kCoins);
    Play(150, 10);
    hide();
    Seconds(0.5f);
    // A flight hung below the sign would fade with it, so each group from the number up to the
    // root must be opaque.
    for (const engine::Object* above = Find("Number"); above; above = above->Parent())
      if (const auto* group = above->Get<engine::CanvasGroup>()) EXPECT_EQ(group->alpha, 1) << above->Path();
    Seconds(4);
  }
}

TEST_F(ResourceFlights, TakeTheirEventsInOrderUnlessTheOldOnesAreDropped) {
  flights.AddEventID(kCrowns);
  flights.AddEventID(kCoins);
  Play(7, 1);
  Play(150, 1);
  Seconds(4);
  EXPECT_EQ(std::exchange(told, ""), "appearance 7 landed 150 landed refresh ");
  flights.AddEventID(kCrowns);  // of an answer that never came
  // The flag drops the waiting crowns, which sends a refresh at once; 151 then goes with the
  // coins. Without it the crowns, being older, would be taken first.
  flights.AddEventID(kCoins, true);
  Play(151, 1);
  Seconds(4);
  EXPECT_EQ(told, "appearance refresh 151 landed refresh ");
}

TEST_F(ResourceFlights, TheCounterChangesAlsoWhenNothingFlies) {
  // Empties the shared controller, so that no event is waiting and the total must be told at once,
  // without a frame passing.
  Singleton<ResourceAnimController>::Ref().Clear();
  told.clear();
  Protocol::CAwardMsg coins;
  coins.mutable_originaward()->mutable_bagitem()->set_itemnum(100);
  coins.mutable_realaward()->mutable_bagitem()->set_itemid(Constant::CoinItemId);
  coins.mutable_realaward()->mutable_bagitem()->set_itemnum(2600);
  Award(coins).Keep().LetFly([this] { told += "landed"; });
  EXPECT_EQ(told, "2600 landed");
}

TEST_F(ResourceFlights, AwaitNothingThatWentWithTheLine) {
  auto& all = Singleton<ResourceAnimController>::Ref();
  all.AddEventID(kCoins);
  MessageCenter::DispatchMessage(kReconnected);
  EXPECT_FALSE(all.Play(600, 300)) << "what is bought next are diamonds";
}

TEST_F(ResourceFlights, NeedAnEventAndItsRecord) {
  Play(1, 1);
  flights.AddEventID(kNoFlight);
  Play(1, 1);
  // The crowns wait for a Play that comes four seconds later; the earlier calls, without an event
  // or without a record, tell nothing.
  flights.AddEventID(kCrowns);
  Seconds(4);
  EXPECT_EQ(told, "appearance ");
  Play(7, 1);
  Seconds(4);
  EXPECT_EQ(told, "appearance 7 landed refresh ");
}

TEST_F(ResourceFlights, EndWhileTheyWaitButNotInTheAir) {
  Cfg_ResourceAnimation_JsonReader::DataInFile().Get(kCoins)->delay = 0.5f;
  flights.AddEventID(kCoins);
  Play(1, 1);
  flights.Clear();
  Seconds(4);
  EXPECT_EQ(told, "refresh ");
  flights.AddEventID(kCoins);
  Play(2, 1);
  // Past the delay of 0.5 seconds the icons are in the air, so this Clear adds a refresh but the
  // landing still comes. The first Clear fell into the delay, so Play(1, 1) does not land.
  Seconds(0.6f);
  flights.Clear();
  LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);  // the screen below them goes, too
  Seconds(4);
  EXPECT_EQ(told, "refresh refresh 2 landed refresh ");
}

/// With icons and without, everything goes back to its pool: also when the last icon is gone before others
/// have shrunk away, and when the counters are told the truth in the middle of it.
TEST_F(ResourceFlights, LeaveNothingBehind) {
  auto* record = Cfg_ResourceAnimation_JsonReader::DataInFile().Get(kCoins);
  size_t objects = 0;
  // The first round fills the pools and is compared with nothing; from the second on the number of
  // live objects must stay the same, with many icons, two or none.
  for (const int most : {16, 16, 2, 0, 0}) {
    record->upperLimit = most;
    record->scaleInterval = 0.3f;
    record->delay = most == 2 ? 0.1f : 0;
    flights.AddEventID(kCoins);
    Play(1, 500);
    Seconds(1);
    flights.Clear();
    Seconds(4);
    if (objects) EXPECT_EQ(world.LiveObjects(), objects);
    objects = world.LiveObjects();
    const auto free = AssetBundleManager::RecycleRootTranform()->Children();
    for (const engine::Object* container : free)
      if (container->Get<engine::Canvas>()) EXPECT_TRUE(container->Children().empty());
    // A set drops duplicates, so equal sizes show that no object lies in the pool twice.
    EXPECT_EQ(std::set(free.begin(), free.end()).size(), free.size());
  }
}

}  // namespace
}  // namespace Game
