/*
 * Drives the award screens on a test stage: awards are built as protocol messages and handed to
 * the controller, the models or the network dispatcher, and the layers that open are closed one by
 * one until the root layer is on top again. Callbacks and observed messages append to one string,
 * so a single comparison checks both what was reported and in which order. Models and config are
 * singletons, which is why the fixture loads them before a test and clears them after it. Further
 * tests tap, drag or hold on a screen and read back what it shows.
 */
#include <cmath>
#include <map>

#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/ui/button.h"
#include "engine/ui/list_view.h"
#include "foundation/constant.h"
#include "foundation/time_tools.h"
#include "lobby/player_controller.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/cards/talent_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/back_award.h"
#include "tests/receive.h"
#include "tests/ui/stage.h"
#include "ui/award/award.h"
#include "ui/award/award_controller.h"
#include "ui/award/award_items.h"
#include "ui/award/award_queue.h"
#include "ui/award/choose_award_layers.h"
#include "ui/award/common_award.h"
#include "ui/award/common_hero_and_equip_award.h"
#include "ui/award/item_merge_layer.h"
#include "ui/award/reward_overview.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {
namespace {

using Layers = LayerManager;

constexpr int kCoin = Constant::CoinItemId, kDiamond = Constant::DiamondItemId;
constexpr int kGoldHero = 1003, kHero = 1002, kEquip = 2001, kBattleItem = 3001, kSkin = 10011, kAvatar = 101;
constexpr int kUnknown = 987654;

// The same message type serves for a change and for a total: origin awards carry what was gained
// or, below zero, taken, and real awards carry what is held afterwards.
void Fill(Protocol::AwardMsg& award, int item, int num) {
  award.mutable_bagitem()->set_itemid(item);
  award.mutable_bagitem()->set_itemnum(num);
}

/// Adds an award of `gained` pieces of an item, of which the player then holds `held`.
Protocol::CAwardMsg& Add(Awards& awards, int item, int gained, int held) {
  Protocol::CAwardMsg& award = *awards.Add();
  Fill(*award.mutable_originaward(), item, gained);
  Fill(*award.mutable_realaward(), item, held);
  return award;
}

/// A spare card, turned into diamonds.
void AddConverted(Awards& awards, int item) {
  // The card is first entered as an ordinary gain. The conversion then takes one away, leaving 1,
  // and brings 5 diamonds, making 25. Listeners hear only of the conversion, as "1002:1+-1
  // 120601:25+5".
  Protocol::ConvertMsg& conversion = *Add(awards, item, 1, 1).mutable_convertmsg();
  Fill(*conversion.mutable_originaward(), item, -1);
  Fill(*conversion.mutable_realaward(), item, 1);
  Fill(*conversion.mutable_tooriginaward(), kDiamond, 5);
  Fill(*conversion.mutable_torealaward(), kDiamond, 25);
}

// Tests compare the collected text as a whole, so a message too many fails them just like a
// missing one.
class AwardScreens : public GameStage {
 protected:
  AwardScreens() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<CardModel>::Ref().InitUnActiveCardItem();
    // The controller is a singleton with static members and outlives a single test, so it is
    // cleared before each one.
    AwardController::OnClear();
    // Walk stops at the root layer, so that layer has to be open before an award is shown.
    Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
    for (const char* event : kEvents) MessageCenter::AddMsgListener(event, tell_);
  }
  ~AwardScreens() override {
    // The handler captures the fixture and must be unregistered before the fixture is gone. It is
    // a member so that the same object can be passed for adding and for removing.
    for (const char* event : kEvents) MessageCenter::RemoveMsgListener(event, tell_);
    Singleton<CardModel>::Ref().Clear();
    Singleton<ItemModel>::Ref().InitItems({});
    Singleton<CfgMgr>::Ref().Clear();
  }

  // Puts one piece into the bag without a screen. This adds nothing to the collected text, so
  // later comparisons see only what the award under test reports.
  static void Own(int item) {
    Awards awards;
    Add(awards, item, 1, 1);
    Singleton<ItemModel>::Ref().ParseAwards(awards);
  }
  static AwardController& Awarder() { return Singleton<AwardController>::Ref(); }
  // The returned action points back to this fixture and may run only while the test is alive. The
  // trailing space separates it from the next entry.
  Action Note(std::string what) {
    return [this, what] { told += what + " "; };
  }
  // Gives an empty string when no layer is open, so callers can compare without a null check.
  static std::string Top() {
    const IntentPtr top = Layers::GetCurLayerIntent();
    return top ? top->LayerType.Name() : "";
  }
  /// What the player sees, screen after screen, closing each in this way.
  std::string Walk(const std::function<void()>& close = [] { Layers::CloseLayer(); }) {
    std::string seen;
    // The limit of twenty rounds turns a screen that refuses to close into a failed comparison
    // instead of an endless loop.
    for (int i = 0; i < 20 && Top() != LayerType::UI_CommonRootLayer.Name(); ++i) {
      seen += Top() + " ";
      Step(2);
      close();
    }
    return seen;
  }
  std::string told;

 private:
  static constexpr const char* kEvents[] = {"CardController.OnRefreshCard",
                                            "PlayerController.RefreshPlayerInfo",
                                            "PlayerController.PlayerTalentStoneNumChangedEvent"};
  // A message with arguments is written as item:held+gained. 50 coins won by a player who then
  // holds 150 become "120600:150+50"; a message without arguments becomes "refresh".
  const MessageHandler tell_{[this](engine::Args args) {
    if (args.empty()) {
      told += "refresh ";
      return;
    }
    told += fmt::format("{}:{}+{} ", args[0].ToInt(), args[1].ToInt(), args[2].ToInt());
  }};
};

// The names end in a space because Walk puts one after every screen, so sums of these constants
// can be compared with its result directly.
const std::string kHeroScreen = "UI_Hero_Activating_Prefab ", kEquipScreen = "UI_Equip_Activating_Prefab ",
                  kItemScreen = "UI_Item_Activating_Prefab ", kSkinScreen = "UI_Skin_Activating_Prefab ",
                  kList = "UI_Lobby_Basic_ItemList_Prefab ",
                  kConversions = "UI_Lobby_Basic_AwardConvert_Overview_Prefab ";

struct Closing {
  const char* name;
  void (*close)();
};
// The fixture already brings the test base class, so the parameter is added through
// WithParamInterface; TestWithParam would bring in that base a second time.
class AwardChain : public AwardScreens, public testing::WithParamInterface<Closing> {};

// Hero 1002 is in the bag beforehand, so only 1003 gets a hero screen, and the spare copy shows up
// among the conversions. The bag holds the new totals as soon as the call returns, while the
// messages and the callback are still outstanding and follow in the order of the awards.
TEST_P(AwardChain, GoesThroughItsScreensAndTellsAtTheEnd) {
  Own(kHero);
  Awards awards;
  Add(awards, kGoldHero, 1, 1);
  Add(awards, kCoin, 50, 150);
  AddConverted(awards, kHero);
  Awarder().ShowCommonAward(awards, true, "", true, Note("done"));
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetItem(kCoin)->num, 150);  // before the first screen
  EXPECT_EQ(told, "");
  EXPECT_EQ(Walk(GetParam().close), kHeroScreen + kList + kConversions);
  EXPECT_EQ(told, "1003:1+1 120600:150+50 1002:1+-1 120601:25+5 done ");
  EXPECT_TRUE(AwardController::ExistsNewGoldHeroCard);
}

// The chain has to go on whichever layer call closes a screen. The last row rebuilds the open
// layers first, which must neither lose nor repeat the rest of the chain. The lambdas capture
// nothing, so they convert to the plain function pointer in Closing.
INSTANTIATE_TEST_SUITE_P(
    Ui, AwardChain,
    testing::Values(Closing{"back", [] { Layers::CloseLayer(); }},
                    Closing{"by_type", [] { Layers::Close(Layers::GetCurLayerIntent()->LayerType); }},
                    Closing{"down_to_it", [] { Layers::CloseLayerByName(Layers::GetCurLayerIntent()); }},
                    Closing{"rebuilt_first",
                            [] {
                              Layers::RefreshAllLayer();
                              Layers::CloseLayer();
                            }}),
    [](const auto& row) { return std::string(row.param.name); });

// The first award brings the purse to 150, the second to 180. Take reports at once; Present
// reports when its list is closed, and then with the 180 held by that time, not with the 150 from
// its own award.
TEST_F(AwardScreens, PursesCountToWhatIsHeldWhenTheyAreSeen) {
  Awards shown, later;
  Add(shown, kCoin, 50, 150);
  Add(later, kCoin, 30, 180);
  Award(shown).Present();
  Award(later).Take();
  EXPECT_EQ(Walk(), kList);
  EXPECT_EQ(told, "120600:180+30 120600:180+50 ");
}

TEST_F(AwardScreens, APushedAwardIsShownOrOnlyKept) {
  // With isalert set, the award goes into the bag without a screen and its item is reported before
  // the refresh. Without it the refresh comes first, and the coins are reported after the list has
  // been closed.
  for (const bool quiet : {true, false}) {
    Protocol::response1604 push;
    Add(*push.mutable_awards(), quiet ? kDiamond : kCoin, 5, 20);
    push.set_isalert(quiet);
    // The reply travels serialized inside an outer message whose cmdid says which reply it is.
    Protocol::Lv1Msg frame;
    frame.mutable_fields()->set_cmdid(1604);
    frame.set_lv2msg(push.SerializeAsString());
    EXPECT_TRUE(Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(frame.SerializeAsString()));
    EXPECT_EQ(Walk(), quiet ? "" : kList);
  }
  EXPECT_EQ(told, "120601:20+5 refresh refresh 120600:20+5 ");
}

TEST_F(AwardScreens, WhatIsPushedIntoTheBagArrives) {
  Protocol::response2101 push;
  Add(*push.mutable_awards(), kCoin, 150, 150);
  Protocol::Lv1Msg frame;
  frame.mutable_fields()->set_cmdid(2101);
  frame.set_lv2msg(push.SerializeAsString());
  EXPECT_TRUE(Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(frame.SerializeAsString()));
  EXPECT_TRUE(Singleton<ItemModel>::Ref().IsEnough(kCoin, 150));
  // The collected text is passed by reference and read only when the two strings are joined, so it
  // includes whatever Walk caused.
  EXPECT_EQ(Walk() + told, "refresh ");
}

TEST_F(AwardScreens, AModelAddsUpWhatIsListedAndKeepsEachCard) {
  Awards awards;
  Add(awards, kGoldHero, 3, 3);
  Add(awards, kUnknown, 1, 1);
  Add(awards, kCoin, 10, 110);
  Add(awards, kGoldHero, 2, 5);
  Fill(*awards.Add()->mutable_realaward(), kDiamond, 1);  // no change to show
  AwardModel model;
  model.Init(awards);
  const auto lines = [](const std::vector<CfgAwardItem>& items) {
    std::string text;
    for (const CfgAwardItem& item : items) text += fmt::format("{}x{} ", item.id, item.num);
    return text;
  };
  // Equal ids are merged at the place where they first appear, here 3 + 2 = 5. The unknown id
  // stays in the first list but is left out of the overview, and only the hero is up for
  // activation. The entry without an origin award appears nowhere.
  EXPECT_EQ(lines(model.OriginBagItemList), "1003x5 987654x1 120600x10 ");
  EXPECT_EQ(lines(model.OverviewItemList), "1003x5 120600x10 ");
  EXPECT_EQ(lines(model.activatingItemList), "1003x5 ");
  std::string cards;
  // Here the two gains of the same hero stay apart. The held number grows from 3 to 5, while the
  // number in the card detail is that of the gain, 3 and then 2.
  for (const AwardDetail& card : model.CreateCardAwardDetailList(true))
    cards += fmt::format("{}+{}={} {} ", card.ItemId, card.ItemAddedNum, card.ItemNum, card.CardDetail->num);
  EXPECT_EQ(cards, "1003+3=3 3 1003+2=5 2 ");
  model.RemoveActivatedItem(kGoldHero);
  EXPECT_TRUE(model.CreateNewCardActivatingList().empty());
}

struct CardScreen {
  const char* name;
  int item;
  float seconds;  // until it may be closed
};
class NewCard : public AwardScreens, public testing::WithParamInterface<CardScreen> {};

TEST_P(NewCard, IsNotTappedAway) {
  AwardController::ShowNewCardActivatingLayer(NewCardActivatingModel::CreateCardItem(GetParam().item),
                                              Note("next"));
  engine::Object* button = Find("CloseBtn");
  // The click goes straight to the button, so its place on the screen and what may lie over it
  // play no part.
  const auto tap = [&] { button->Get<engine::Button>()->OnPointerClick({}); };
  // Stops three frames short of the limit, at frame 117 for the two seconds of a hero. The tap
  // there must do nothing; the same button has to work 61 frames later.
  Step(static_cast<int>(GetParam().seconds * 60) - 3);
  tap();
  Step();
  EXPECT_EQ(told, "");
  Step(60);
  tap();
  Step();
  EXPECT_EQ(told, "next ");
}

INSTANTIATE_TEST_SUITE_P(Ui, NewCard,
                         testing::Values(CardScreen{"hero", kGoldHero, 2}, CardScreen{"costume", kSkin, 2},
                                         CardScreen{"equipment", kEquip, 1},
                                         CardScreen{"item", kBattleItem, 1}),
                         [](const auto& row) { return std::string(row.param.name); });

/// Whose hero it is, is asked; every answer ends the screen, once.
TEST_F(AwardScreens, ACostumeMayBePutOnAtOnce) {
  Protocol::CAwardMsg hero;
  hero.mutable_realaward()->mutable_role()->set_roleuid("odo");
  // The hero's id is the costume's id without its last digit: 10011 / 10 gives 1001. He must be
  // owned, or there would be nobody to put the costume on.
  hero.mutable_realaward()->mutable_role()->set_rolecfgid(kSkin / 10);
  for (const char* answer : {"OkBtn", "CancelBtn"}) {
    Singleton<ItemModel>::Ref().ParseAward(hero);
    AwardController::ShowNewCardActivatingLayer(NewCardActivatingModel::CreateCardItem(kSkin), Note("next"));
    // Three seconds are more than the two for which a costume screen cannot be tapped away.
    Step(60 * 3);
    Tap("CloseBtn");
    Step(30);
    EXPECT_EQ(Top(), LayerType::ConfirmDialogLayer.Name());
    Tap(answer);
    Step();
    EXPECT_EQ(Top(), LayerType::UI_CommonRootLayer.Name());
  }
  EXPECT_EQ(told, "next next ");
}

struct Display {
  const char* name;
  std::vector<int> owned;
  std::vector<int> awards;  // one of each; below 0: converted
  std::string seen;
  std::string told;
};
class AwardDisplay : public AwardScreens, public testing::WithParamInterface<Display> {};

TEST_P(AwardDisplay, ShowsWhatIsNewThenEverything) {
  for (const int item : GetParam().owned) Own(item);
  Awards awards;
  // The cast gives both branches of the conditional the type void, since Add returns a reference.
  for (const int item : GetParam().awards)
    item < 0 ? AddConverted(awards, -item) : (void)Add(awards, item, 1, 1);
  Awarder().ShowCommonAward(awards, true, "", true, Note("done"));
  EXPECT_EQ(Walk(), GetParam().seen);
  EXPECT_EQ(told, GetParam().told);
}

// The hero, equipment, item and costume screens come only for what is new, so a hero owned before
// goes straight to the list. A hero won twice gets one screen but two messages. An unknown id
// still opens the list yet sends no message, and a costume sends none of the observed ones. With
// no awards the callback runs without a screen. The last row is a conversion that gets no
// conversion screen and reports only the diamonds.
INSTANTIATE_TEST_SUITE_P(
    Ui, AwardDisplay,
    testing::Values(
        Display{"nothing", {}, {}, "", "done "},
        Display{"each_kind",
                {},
                {kSkin, kEquip, kBattleItem, kCoin},
                kSkinScreen + kEquipScreen + kItemScreen + kList,
                "2001:1+1 3001:1+1 120600:1+1 done "},
        Display{"one_hero", {}, {kGoldHero}, kHeroScreen + kList, "1003:1+1 done "},
        Display{"a_hero_and_what_he_had",
                {kHero},
                {kGoldHero, -kHero},
                kHeroScreen + kList + kConversions,
                "1003:1+1 1002:1+-1 120601:25+5 done "},
        Display{"twice_the_same", {}, {kGoldHero, kGoldHero}, kHeroScreen + kList, "1003:1+1 1003:1+1 done "},
        Display{"known_hero", {kGoldHero}, {kGoldHero}, kList, "1003:1+1 done "},
        Display{"unknown_item", {}, {kUnknown, kCoin}, kList, "120600:1+1 done "},
        Display{"only_unknown", {}, {kUnknown}, kList, "done "},
        Display{"little_extra", {}, {-Constant::ExtraCheeseAwardItemId}, kList, "120601:25+5 done "}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(AwardScreens, TheListHoldsAllThatWasWon) {
  Awards awards;
  for (const int item : {kGoldHero, 1005, 1006, kCoin}) Add(awards, item, 1, 1);
  Awarder().ShowCommonAward(awards, true, "", true, Note("done"));
  // Three new heroes mean three screens before the list; the list then has a tile for each of them
  // and one for the coins.
  for (int hero = 0; hero < 3; ++hero) Layers::CloseLayer();
  ASSERT_EQ(Top() + " ", kList);
  EXPECT_EQ(Find("Content")->Children().size(), 4u);
}

TEST_F(AwardScreens, AwardsWaitForTheOneBeforeThem) {
  Awards coins;
  Add(coins, kCoin, 10, 10);
  const auto show = [&](std::initializer_list<const char*> names) {
    for (const char* name : names) Awarder().ShowCommonAward(coins, false, name, false, Note(name));
  };
  // Three requests in a row open one list; the others follow as the one before is closed, and
  // their callbacks keep that order.
  show({"first", "second", "third"});
  EXPECT_EQ(Walk(), kList + kList + kList);
  EXPECT_EQ(std::exchange(told, ""), "first second third ");

  show({"below"});
  UITools::ShowAlert("Something else has happened");
  // The alert lies over the first list. The new award does not open on top of it but takes its
  // turn behind the list already open.
  show({"above"});
  EXPECT_EQ(Walk(), LayerType::AlertDialogLayer.Name() + " " + kList + kList);
  EXPECT_EQ(std::exchange(told, ""), "below above ");

  // Showing the root layer again takes away the list that was open. GoOn brings that one back
  // although it had been on screen before, then the one behind it, and neither callback is lost.
  show({"kept", "waiting"});
  Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072);  // as in the next scene
  Step();
  AwardQueue::GoOn();
  EXPECT_EQ(Walk(), kList + kList);
  EXPECT_EQ(std::exchange(told, ""), "kept waiting ");

  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  // Awards are held back while a loading screen or this main layer is on top. They are not
  // dropped: once the root layer is back, GoOn shows them.
  for (const LayerType& busy :
       {LayerType::UI_CommonLoadingLayer_Prefab, LayerType::UI_Lobby_Peak_MainLayer_Prefab}) {
    Layers::ShowLayer(busy, LayerKind::Curtain);
    show({"later"});
    EXPECT_EQ(Top(), busy.Name());
    Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
    AwardQueue::GoOn();
    EXPECT_EQ(Walk(), kList);
    EXPECT_EQ(std::exchange(told, ""), "later ");
  }

  show({"of another player"});
  Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
  Step();
  // With a different user id the queue is not carried on: GoOn opens nothing and the callback does
  // not run.
  Singleton<PlayerModel>::Ref().AccountInfo.userId += 1;
  AwardQueue::GoOn();
  EXPECT_EQ(Walk() + told, "");
}

TEST_F(AwardScreens, WhoGoesOnFromADrawToAnotherScreenSeesThereWhatHeBuys) {
  AwardResults drawn;
  Fill(*drawn.Add()->mutable_award()->mutable_originaward(), kEquip, 1);
  // The draw keeps the coins won after it from opening a list, so the root layer stays on top.
  AwardController::ShowSingleDrawCardLayer(drawn, {}, false, Note("drawn"));
  Awards coins;
  Add(coins, kCoin, 10, 10);
  Awarder().ShowCommonAward(coins, false, "", false, Note("won"));
  EXPECT_EQ(Top(), LayerType::UI_CommonRootLayer.Name()) << "after the draw";

  // Opening another screen ends that wait. The coins bought there appear at once, even over the
  // open question, and by the end neither the callback of the draw nor that of the coins won with
  // it has run.
  Layers::ShowLayer(LayerType::AlertDialogLayer, LayerKind::Screen);
  UITools::ShowConfirm("Is it this one?", {});
  Awarder().ShowCommonAward(coins, false, "", false, Note("bought"));
  EXPECT_EQ(Top() + " ", kList);
  Layers::CloseLayer();
  EXPECT_EQ(told, "bought ");
}

/// What still waited of the first list is dropped, the new list is shown whole, and both callers hear of it.
TEST_F(AwardScreens, ANewListOfCardsTakesThePlaceOfTheOldOne) {
  const auto card = [](int item) { return NewCardActivatingModel::CreateCardItem(item); };
  Awarder().ShowNewCardActivatingLayer({card(1003), card(1005)}, Note("first"));
  // Card 1003 is already on screen and stays until it is closed; 1005 was still waiting and
  // disappears. The walk therefore meets 1003, 1006, the equipment and 1007.
  Awarder().ShowNewCardActivatingLayer({card(1006), card(kEquip), card(1007)}, Note("second"));
  std::string names;
  // The name has to be read before the layer is closed, so this walk brings its own way of
  // closing.
  const std::string seen = Walk([&] {
    names += Find("Ribbon")->GetBelow<engine::Text>(true)->text + " ";
    Layers::CloseLayer();
  });
  EXPECT_EQ(seen, kHeroScreen + kHeroScreen + kEquipScreen + kHeroScreen) << names;
  EXPECT_EQ(names.find(card(1005)->Name), names.npos);
  EXPECT_NE(names.find(card(1006)->Name), names.npos);
  EXPECT_NE(names.find(card(1007)->Name), names.npos);
  EXPECT_EQ(told, "first second ");
}

TEST_F(AwardScreens, AnAwardThatComesWhileAnotherIsShownWaitsUntilThatIsThrough) {
  Awards coins, hero;
  Add(coins, kCoin, 5, 5);
  Add(hero, kGoldHero, 1, 1);
  Awarder().ShowCommonAward(coins, true, "", true, Note("coins"));
  Awarder().ShowCommonAward(hero, true, "", true, Note("hero"));
  // The first award goes through to its callback before the hero's screen counts as next, so the
  // messages of the two are never mixed.
  EXPECT_EQ(Walk(), kList + kHeroScreen + kList);
  EXPECT_EQ(told, "120600:5+5 coins 1003:1+1 hero ");
}

TEST_F(AwardScreens, AMergeReachesTheBagAfterItsScreen) {
  Awards awards;
  Add(awards, kGoldHero, 1, 1);
  Awarder().ShowMergeAward(120610, awards, true, Note("done"));
  // In contrast to ShowCommonAward, the bag does not have the hero yet when the call returns. Code
  // that reads the bag straight after a merge sees the old state.
  EXPECT_FALSE(Singleton<ItemModel>::Ref().GetItem(kGoldHero));
  Walk();
  EXPECT_EQ(told, "1003:1+1 done ");
}

TEST_F(AwardScreens, AnEventsDustShowsItsCardThenEverything) {
  Protocol::response2507 reply;
  Protocol::CommAwardsResult& result = *reply.mutable_awardsresult();
  Add(*result.mutable_awards(), kCoin, 50, 50);
  Add(*result.mutable_awards(), kGoldHero, 2, 2);
  // The reply names both the item that was used and the card it became; this is what puts the
  // merge screen in front of the usual ones.
  result.mutable_magicitemshow()->set_magicitemid(
      Cfg_Item_JsonReader::GetConfigByItemType(ItemType::TargetedCard)->itemId);
  result.mutable_magicitemshow()->set_magicawardid(kGoldHero);
  Receive(2507, reply);
  Step();
  ASSERT_EQ(Top(), LayerType::UI_ItemMerge_Prefab.Name());
  const auto shown = Layers::GetCurLayerIntent()->Extras().Get(UIItemMergeLayer::AwardKey);
  // The hero leads the list handed to the merge screen, although the coins were added to the reply
  // first.
  EXPECT_EQ(shown->OverviewItemList.front().id, kGoldHero);
  EXPECT_EQ(Walk(), "UI_Lobby_Basic_ItemMerge_Prefab " + kHeroScreen + kList);
  EXPECT_TRUE(Singleton<ItemModel>::Ref().IsEnough(kCoin, 50) &&
              Singleton<ItemModel>::Ref().GetItem(kGoldHero));
}

struct Merge {
  const char* name;
  int dust;
  const char* effect;
  float seconds;  // in which the dust is used up
};
class MergedDust : public AwardScreens, public testing::WithParamInterface<Merge> {};

TEST_P(MergedDust, IsCountedDownWhileItFlies) {
  // The number of dust pieces is static state read by the merge screen, so it is set before the
  // screen opens.
  UISelectAwardLayer::ResItemNum = GetParam().dust;
  Awards awards;
  Add(awards, kGoldHero, 2, 2);
  Awarder().ShowMergeAward(120610, awards, false, Note("done"));
  Step();
  auto* layer = Layers::GetLayer<UIItemMergeLayer>(LayerType::UI_ItemMerge_Prefab);
  Find("Stage")->Get<engine::Animator>()->SetEnabled(false);  // its own mark would come later
  layer->PlayAnimCallback();
  EXPECT_NE(Find("vfxParent")->Child(0)->Name().find(GetParam().effect), std::string::npos);
  const auto left = [](float seconds_from_now, auto& test) {
    // Seconds become frames by rounding: 0.06 s is 3.6 frames and has to count as 4, where a plain
    // cast would give 3.
    test.Step(static_cast<int>(std::round(seconds_from_now * 60)));
    return Find("TextItemNum")->Get<engine::Text>()->text;
  };
  const std::string all = std::to_string(GetParam().dust), next = std::to_string(GetParam().dust - 1);
  // The full number stands with an "x" for 1.2 s; then the count starts and the "x" is gone. With
  // 9 pieces the text is "x9", then "8", and it reaches "0" about 0.6 s later. The check at 70
  // percent makes sure it does not get there too early.
  EXPECT_EQ(left(1.2f, *this), "x" + all);
  EXPECT_EQ(left(0.06f, *this), next);
  EXPECT_NE(left(GetParam().seconds * 0.7f, *this), "0");
  EXPECT_EQ(left(GetParam().seconds * 0.3f, *this), "0");
  Layers::CloseLayer();
  EXPECT_EQ(told, "done ");
}

// 9 and 10 lie on either side of the border between the first and the second effect; more dust
// also takes longer to fly.
INSTANTIATE_TEST_SUITE_P(Ui, MergedDust,
                         testing::Values(Merge{"little", 9, "_01_fx", 0.6f},
                                         Merge{"some", 10, "_02_fx", 1.2f},
                                         Merge{"much", 50, "_03_fx", 1.8f}),
                         [](const auto& row) { return std::string(row.param.name); });

/// A box, then what was in it, then what of that was traded in; only then the bag.
TEST_F(AwardScreens, TwoPartsShowOneAfterTheOther) {
  constexpr int kTrunk = 7004;
  AwardResults box, content;
  Awards awards;
  Own(kHero);
  *box.Add()->mutable_award() = Add(awards, kTrunk, 1, 1);
  // This becomes the second entry, which is why index 1 is copied as the content. The full list
  // still holds both, and the messages are drawn from it.
  AddConverted(awards, kHero);
  *content.Add()->mutable_award() = awards[1];
  Awarder().ShowSegmentedAwards(0, 0, box, content, awards, Note("done"));
  EXPECT_EQ(told, "");
  EXPECT_EQ(Walk(), kList + kList + kConversions);
  EXPECT_EQ(told, "1002:1+-1 120601:25+5 done ");
}

struct Overview {
  const char* name;
  int rewards, lines, boxes;  // boxes: to be seen in the first line
};
class RewardOverview : public AwardScreens, public testing::WithParamInterface<Overview> {};

TEST_P(RewardOverview, FillsItsLines) {
  UITools::ShowRewardOverviewDialog(std::vector<CfgAwardItem>(GetParam().rewards, {kCoin, 1}), 5);
  const auto touches = [] { return Find("CloseButton")->Get<engine::Button>()->interactable; };
  // The wait before the button works grows with the number of lines: one line is checked after 13
  // frames, three lines after 43.
  Step(GetParam().lines * 15 - 2);
  EXPECT_FALSE(touches());
  Step(40);
  EXPECT_TRUE(touches());
  auto* list = Find("ScrollView")->Get<engine::ListView>();
  EXPECT_EQ(list->Count(), GetParam().lines);
  int boxes = 0;
  for (const engine::Object* box : list->ShownItem(0)->Children())
    boxes += box->Name() == "Boxes" && box->Active();
  EXPECT_EQ(boxes, GetParam().boxes);
}

// Five rewards fit into a line, so 12 need three lines and the first is full, while 3 leave two
// places of the only line unused.
INSTANTIATE_TEST_SUITE_P(Ui, RewardOverview,
                         testing::Values(Overview{"short", 3, 1, 3}, Overview{"long", 12, 3, 5}),
                         [](const auto& row) { return std::string(row.param.name); });

/// Tiles are filled anew while the list scrolls, also before they have come up.
TEST_F(AwardScreens, ATileOfAnOverviewForgetsWhatItShowed) {
  UITools::ShowRewardOverviewDialog(std::vector<CfgAwardItem>(15, {kCoin, 1}), 5);
  Step(22);  // the title has come, and with it the first rows
  auto* list = Find("ScrollView")->Get<engine::ListView>();
  ASSERT_TRUE(list->ShownItem(1));
  auto* reward = list->ShownItem(1)->GetBelow<UICommonRewardOverviewItem>(true);
  // The first fill has set the tile to come up later. Switched off and filled anew, it must stay
  // off; a leftover of that first appearance would switch it on during the next 60 frames.
  reward->Object().SetActive(false);
  reward->Init(kCoin, 1, engine::Vec3(0), -1, -1);
  Step(60);
  EXPECT_FALSE(reward->Object().ActiveSelf());

  const auto shown = [&] {
    // The avatar part may not exist in a tile at all, so the pointer is tested before its state is
    // read.
    const engine::Object* avatar = reward->Object().FindBelow("AvatarObj");
    return std::string(avatar && avatar->ActiveSelf() ? "avatar " : "") +
           (reward->Object().GetBelow<CommonSkinAward>(true) ? "costume " : "");
  };
  std::string seen;
  // The coins after the avatar and after the costume are the point here: both extras must be gone
  // when the same tile is used again.
  for (const int item : {kAvatar, kCoin, kSkin, kCoin}) {
    reward->Init(item, 1, engine::Vec3(0), -1, -1);
    seen += shown() + "| ";
  }
  EXPECT_EQ(seen, "avatar | | costume | | ");
}

TEST_F(AwardScreens, AFramedAwardTellsWhatItIs) {
  auto* frame = UxShareManager::CreateShareUI<CommonAward>(UxShareManager::CommonAward,
                                                           Layers::GetInstance().GetRootCanvas());
  // Heroes and equipment have tips of their own; the other three, among them the unknown id, share
  // the common one.
  for (const int item : {kHero, kEquip, kBattleItem, kCoin, kUnknown}) {
    frame->Init(item, 2);
    frame->ShowItemDesc();
    told += Top() + " ";
    Layers::CloseLayer();
  }
  const std::string words = LayerType::UI_Common_Item_Tips_Prefab.Name() + " ";
  EXPECT_EQ(told,
            LayerType::NpcTips.Name() + " " + LayerType::EquipTips.Name() + " " + words + words + words);
}

TEST_F(AwardScreens, CopiesAddUpToTheirPrice) {
  engine::Object* tile =
      UxShareManager::CreateAward(kGoldHero, 1, Layers::GetInstance().GetRootCanvas(), false, false, false);
  auto* card = tile->Get<CommonHeroAndEquipAward>();
  std::string counted;
  for (const int price : {10, 20, -1}) {  // -1: the top level has none
    // 7 and 5 make 12 copies. The shown number stops at the price, so 12 becomes 10 of 10, stays
    // 12 of 20, and is not capped when the price is -1.
    card->DoProcressWithAnimation(7, price, 5);
    Step(70);
    counted += fmt::format("{}/{} ", card->CurNum, card->NeedNum);
  }
  EXPECT_EQ(counted, "10/10 12/20 12/-1 ");
}

TEST_F(AwardScreens, PlayersWhoReturnSeeHowLongTheirAwardWaits) {
  constexpr int kNow = 1'700'000'000, kDay = 86400, kHour = 3600, kMinute = 60;
  // Server time is set in milliseconds. The LL suffix is needed because 1,700,000,000 * 1000 does
  // not fit into an int.
  Singleton<TimeTools>::Ref().UpdateServerTime(kNow * 1000LL);
  PlayerModel::Account& account = Singleton<PlayerModel>::Ref().AccountInfo;
  account.comebackAwardTime = kNow + kDay + 2 * kHour + 5 * kMinute;
  AssetBundleManager& assets = AssetBundleManager::Instance();
  engine::Object* icon =
      assets.LoadPrefabNotPool(assets.FindPath("UI_BackAward_Icon"), Layers::GetInstance().GetRootCanvas());
  const auto shown = [&] {
    return icon->Find("Icon")->Active() ? icon->GetBelow<engine::Text>()->text : "hidden";
  };
  Step();
  EXPECT_EQ(shown(), "1天2时5分");
  // Of these 41 minutes the server clock takes one and the 61 steps of one second another, which
  // leaves 39. Just the first two characters are compared, since the rest of the text is not of
  // interest.
  account.comebackAwardTime = kNow + 41 * kMinute;
  Singleton<TimeTools>::Ref().UpdateServerTime((kNow + kMinute) * 1000LL);
  Step(61, 1);  // it looks again every minute
  EXPECT_EQ(shown().substr(0, 2), "39");
  // The message alone does not hide the icon; it makes the icon look at the time again. It goes
  // only once that time is 0, and then without waiting for the next minute.
  MessageCenter::DispatchMessage(kReturnAwardTaken);
  EXPECT_NE(shown(), "hidden");
  account.comebackAwardTime = 0;
  MessageCenter::DispatchMessage(kReturnAwardTaken);
  EXPECT_EQ(shown(), "hidden");
}

/// Any drag but a long one to the right goes on, unless a call interrupts it; the mark of the chosen one
/// comes back with its page.
TEST_F(AwardScreens, OffersLieOnPages) {
  // Three offers fit on one page, so neither arrow works; seven need a second one.
  for (const int count : {3, 7}) {
    ItemRecords offers;
    for (int i = 1; i <= count; ++i) {
      Protocol::ItemRecord& offer = *offers.Add();
      offer.set_itemid(kCoin);
      offer.set_itemnum(i);
      offer.set_awardselectid(i);
    }
    AwardController::ShowSelectAwardLayer(7001, offers, {}, [](int) {}, "", true, false);
    Step(60);
    Tap("ImgIconRect");
    std::string seen;
    // Writes one state as text: "<" or ">" for an arrow that works, and between them "x" or "o"
    // for a mark that is seen or not.
    const auto look = [&] {
      const auto works = [](const char* name) { return Find(name)->Get<engine::Button>()->interactable; };
      seen += works("BtnLeftScroller") ? "<" : "";
      seen += Find("HighlightBgEffectObj")->Active() ? "x" : "o";
      seen += works("BtnRightScroller") ? "> " : " ";
    };
    const auto drag = [&](float way, bool called = false) {
      engine::Input::Get().Press({700, 260});
      Step();
      for (const float part : {0.2f, 1.f}) {  // it counts from where the drag is noticed
        engine::Input::Get().Move({700 + way * part, 260});
        Step();
      }
      called ? engine::Input::Get().Interrupt() : engine::Input::Get().Release({700 + way, 260});
      // Looks twice, after 20 frames while the page is still settling and after 60 when it has
      // come to rest.
      Step(20);
      look();
      Step(40);
      look();
    };
    // With seven offers the interrupted drag changes nothing. The next one leads to the second
    // page, where 60 to the right is too short to go back. 160 does go back, and the mark returns
    // only after the page has settled: "o>" and then "x>". With three offers the page stays, and
    // the mark merely disappears for a moment.
    look();
    drag(-30, true);
    drag(-30);
    drag(60);
    drag(160);
    EXPECT_EQ(seen, count == 3 ? "x x x o x o x o x " : "x> x> x> <o <o <o <o o> x> ");
    Layers::CloseLayer();
  }
}

TEST_F(AwardScreens, TheChosenOneStandsBeforeALightOfItsOwnSize) {
  constexpr int kTalentStones = 5001;
  constexpr float kRim = 40;
  for (const int item : {kGoldHero, kEquip, kCoin, kTalentStones}) {
    ItemRecords offers;
    offers.Add()->set_itemid(item);
    AwardController::ShowSelectAwardLayer(7001, offers, {}, [](int) {}, "", true, false);
    Step(60);
    const engine::Object& tile = *Find("Content")->Child(0);
    const engine::Vec3 middle = engine::Camera::Main()->WorldToScreen(tile.Position());
    // The camera and the tap count the height from opposite edges of a screen 720 high, hence the
    // subtraction.
    Tap(engine::Vec2(middle.x, 720 - middle.y));
    const engine::Object& light = *Find("HighlightBgEffectObj");
    ASSERT_TRUE(light.Active()) << item;
    // Light and tile may be scaled differently, so the light's corners are taken through world
    // space into the tile's own space before they are compared. There they may stand out by less
    // than 40 units at the top and bottom.
    const auto height = [&](engine::Vec2 corner) {
      return tile.WorldToLocal(light.LocalToWorld(engine::Vec3(corner, 0))).y;
    };
    EXPECT_GT(height(light.LocalRect().min), tile.LocalRect().min.y - kRim) << item;
    EXPECT_LT(height(light.LocalRect().Max()), tile.LocalRect().Max().y + kRim) << item;
    Layers::CloseLayer();
  }
}

TEST_F(AwardScreens, HoldingAnOfferedCardTellsAllAboutIt) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  for (const auto& [item, details] : {std::pair(kGoldHero, LayerType::UI_Lobby_Hero_DetailInfo),
                                      std::pair(kBattleItem, LayerType::UI_Lobby_Item_DetailInfo)}) {
    ItemRecords offers;
    offers.Add()->set_itemid(item);
    AwardController::ShowSelectItemLayer(offers, [](int) {}, "");
    Step(60);
    auto* tile = Layers::GetInstance().GetRootCanvas()->GetBelow<CommonHeroAndEquipAward>();
    ASSERT_TRUE(tile);
    const engine::Vec3 middle = engine::Camera::Main()->WorldToScreen(tile->Object().Position());
    engine::Input::Get().Press({middle.x, 720 - middle.y});
    // A press held for a second counts as a request for details, not as a tap.
    Step(60);
    EXPECT_EQ(Top(), details.Name());
    engine::Input::Get().Release({middle.x, 720 - middle.y});
    // Closing the details has to lead back to the choice: neither holding nor letting go may have
    // chosen the card.
    Layers::CloseLayer();
    EXPECT_EQ(Top(), LayerType::UI_SelectItemLayer_Prefab.Name()) << "he still has to choose";
    Layers::CloseLayer();
    // The next round looks for its tile from the root canvas down, so the closed screen gets a
    // second to finish first.
    Step(60);
  }
}

TEST_F(AwardScreens, HoldingOfferedTalentStonesTellsAboutThemNotTheirHero) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  constexpr int kTalentStones = 5001;
  ItemRecords offers;
  offers.Add()->set_itemid(kTalentStones);
  AwardController::ShowSelectItemLayer(offers, [](int) {}, "");
  Step(60);
  // Talent stones have a tile type of their own, so the search used for heroes and items would not
  // fit here.
  auto* tile = Layers::GetInstance().GetRootCanvas()->GetBelow<UICommonTalentStoneAward>();
  ASSERT_TRUE(tile);
  const engine::Vec3 middle = engine::Camera::Main()->WorldToScreen(tile->Object().Position());
  engine::Input::Get().Press({middle.x, 720 - middle.y});
  Step(60);
  EXPECT_EQ(Top(), LayerType::UI_Common_Item_Tips_Prefab.Name());
  engine::Input::Get().Release({middle.x, 720 - middle.y});
}

TEST_F(AwardScreens, ATalentTrunkPassesOverWhoHasLearnedEverything) {
  constexpr int kTalentTrunk = 7006;
  TalentModel& talents = Singleton<TalentModel>::Ref();
  talents.Init();
  for (const int hero : {1001, 1002, 1003, 1004}) {
    // What is learned adds up over the rounds, so the offers shrink from 3 to 2 to 1. After the
    // fourth hero nobody is left to learn, and all 4 are offered again rather than an empty
    // choice.
    for (const int talent : {1, 2}) talents.LearnTalent(hero * 10 + talent);
    AwardController::ShowTargetedChoice(kTalentTrunk, -1, [](int) {});
    const auto offers = Layers::GetCurLayerIntent()->Extras().Get(ChooseAwardLayer::ItemRecordInfoKey);
    EXPECT_EQ(offers.size(), hero == 1004 ? 4 : 1004 - hero) << "a trunk of no use can still be opened";
    Layers::CloseLayer();
  }
  // The fixture does not clear the talents, so the test does it; otherwise later tests would find
  // these heroes fully trained.
  talents.Clear();
}

TEST_F(AwardScreens, OnlyTheReceiveButtonAnswers) {
  ItemRecords offers;
  for (const int item : {kGoldHero, kCoin, kUnknown}) {
    Protocol::ItemRecord& offer = *offers.Add();
    offer.set_itemid(item);
    offer.set_itemnum(1);
    // The size is read after the entry was added, so the ids are 101, 102 and 103. They differ
    // from the item ids to show which of the two a screen passes on.
    offer.set_awardselectid(100 + offers.size());
  }
  const auto choose = [this](int id) { told += std::to_string(id) + " "; };
  for (const bool pages : {false, true}) {
    const auto open = [&](const char* tips) {
      if (pages)
        AwardController::ShowSelectAwardLayer(7001, offers, Note("nothing"), choose, tips, true, false);
      else
        AwardController::ShowSelectItemLayer(offers, choose, tips);
      Step(60);
    };
    const char* receive = pages ? "BtnReceive" : "ReceiveAwardBtn";
    open("");
    Tap(receive);  // nothing is chosen yet
    Layers::CloseLayer();
    EXPECT_EQ(told, "");
    // A screen opened with a tip text lets the player choose, but its receive button has no
    // effect.
    open("not today");
    Tap("ImgIconRect");
    Tap(receive);
    EXPECT_EQ(told, "");
    Layers::CloseLayer();
    open("");
    Tap("ImgIconRect");
    Tap(receive);
    // The first plain icon found is that of the coins, the second offer. The screen with pages
    // reports its select id, 102, and the other one the item id, 120600. Callers must not mix up
    // the two.
    EXPECT_EQ(told, pages ? "102 " : "120600 ");
    EXPECT_EQ(Top(), LayerType::UI_CommonRootLayer.Name());
    told.clear();
  }
  // Without offers the other callback runs at once, and nothing has to be tapped.
  AwardController::ShowSelectAwardLayer(7001, {}, Note("nothing"), choose, "", true, false);
  EXPECT_EQ(told, "nothing ");
}

}  // namespace
}  // namespace Game
