/*
 * Plays a customer against sandbox servers that run on a loop of their own. A test presses a shop
 * tile, confirms in the dialog, waits with Until for the answer and then compares two accounts of
 * the same purse: Mine reads the client's model, Theirs asks the servers. Believe changes the
 * client's side alone, which lets a test provoke a refusal or slip past one. Server state is
 * touched through servers.loop.Do, and an empty Do serves as a barrier before something is said
 * not to have happened.
 */
#include <algorithm>
#include <future>

#include "config/hero_tables.h"
#include "config/skin_tables.h"
#include "foundation/app_info.h"
#include "foundation/time_tools.h"
#include "lobby/main_ui_controller.h"
#include "model/cards/card_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/red_point_tree.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/qb_sdk2_bridge_callback.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/state.pb.h"
#include "shop/buy_confirm_layers.h"
#include "shop/currency_packs.h"
#include "shop/payment.h"
#include "shop/ui_general_shop_view.h"
#include "tests/login/login_flow.h"
#include "ui/dialogs/price.h"
#include "ui/dialogs/toast.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

using sandbox::kCoins, sandbox::kDiamonds, sandbox::kZest;

/// A newcomer with 2000 coins and 300 diamonds stands in the shop.
class ShopScreen : public LoginFlow {
 protected:
  // Payment is switched on and the clock is set before the login. If the coming midnight is also
  // the start of a month, the clock moves on by one day, so that a test that crosses midnight does
  // not cross a month as well.
  ShopScreen() {
    AppInfo::publisherPay = true;
    QBSDK2BridgeCallback::Instance();
    servers.loop.Do([&] {  // the end of a month has windows of its own
      if (servers.clock.Midnight() == servers.clock.NextMonth()) servers.clock.Advance(sandbox::Clock::kDay);
    });
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    Singleton<MainUIController>::Ref().OnShowShopLayer();
    EXPECT_TRUE(Until([&] { return !Singleton<ShopModel>::Ref().Shop().CardItems.empty(); }));
    Step(30);
    // Do comes back when the loop has run the task, so even an empty one waits its turn behind
    // work posted earlier. The steps after it give the client time to take in the answers.
    servers.loop.Do([] {});  // what was heard is known there
    Step(5);
  }
  // The AppInfo switches are static and outlive the fixture, so they are put back for the tests
  // that follow.
  ~ShopScreen() override {
    AppInfo::publisherPay = false;
    AppInfo::publisherFails = AppInfo::publisherCancels = "";
    Singleton<ShopModel>::Ref().Clear();
    Singleton<Payment>::Del();
  }

  static UIGeneralShopView& Screen() {
    return *LayerManager::GetLayer<UIGeneralShopView>(LayerType::ShopLayer);
  }
  // Counts inactive tiles as well, so a place does not shift when a tile is hidden. A place beyond
  // the last one throws.
  template <class Tile>
  static Tile& TileAt(size_t place) {
    return *Screen().Object().GetAllBelow<Tile>(true).at(place);
  }
  static int Mine(int item) { return Singleton<ItemModel>::Ref().GetNum(item); }
  /// The client believes so; the servers know better.
  static void Believe(int item, int count) {
    // The count replaces what was held and is not added to it: after 250 and then 40 the client
    // holds 40.
    Protocol::AwardMsg held;
    held.mutable_bagitem()->set_itemid(item);
    held.mutable_bagitem()->set_itemnum(count);
    Singleton<ItemModel>::Ref().ParseAward(held);
  }
  // The lookup runs on the servers' loop and the caller waits for its result, so the state is not
  // read while the loop is changing it.
  int Theirs(int item) {
    return servers.loop.Do([&] {
      return sandbox::Held(*servers.accounts.Find(Singleton<PlayerModel>::Ref().AccountInfo.userId)->player,
                           item);
    });
  }
  // Closes layer after layer until the shop is on top again, at most 20 times. With the shop
  // already on top it does nothing, so it may be called whether or not an award screen opened.
  void CloseAwards() {
    for (int i = 0; i < 20 && !Shows(LayerType::ShopLayer); ++i) {
      LayerManager::CloseLayer();
      Step(30);
    }
  }
};

TEST_F(ShopScreen, ADoubleTapBuysACardOnce) {
  // The goods are kept from before the purchase, because the tile may hold another item afterwards
  // and the price is needed for the sums.
  auto& tile = TileAt<UIShopCardItem>(0);
  const auto goods = tile.Item();
  tile.OnBuyClicked();
  ASSERT_FALSE(Shows(LayerType::ShopLayer)) << "he is asked first";
  Step(30);
  Tap("BuyBtn");
  // The second tap is made if the dialog still has its button; either way the price may leave the
  // purse once.
  if (Find("BuyBtn")) Tap("BuyBtn");
  ASSERT_TRUE(Until([&] { return tile.Item()->Sellout; }));
  CloseAwards();
  EXPECT_EQ(Mine(kCoins), 2000 - goods->Price);
  EXPECT_EQ(Theirs(kCoins), 2000 - goods->Price);
  tile.OnBuyClicked();
  EXPECT_TRUE(Shows(LayerType::ShopLayer)) << "it is sold";
}

// The servers hold 300 diamonds throughout, so it is the client's belief of 299 that leads to the
// question instead of a purchase. Agreeing scrolls the shop to the right by more than 1000, and
// the servers' count shows that nothing was spent.
TEST_F(ShopScreen, WhoCannotPayIsAskedAndLedToTheTreasury) {
  const float before = Screen().Object().GetBelow<engine::ScrollView>()->Offset().x;
  auto& costume = TileAt<UIShopCollectingItem>(0);
  ASSERT_EQ(costume.Item()->ConsumeId, kDiamonds);
  Believe(kDiamonds, 299);
  costume.OnBuyClicked();
  Step(30);
  Tap("BuyBtn");
  Step(30);
  ASSERT_TRUE(Shows(LayerType::ConfirmDialogLayer));
  Tap("OkBtn");
  Step(60);
  EXPECT_TRUE(Shows(LayerType::ShopLayer));
  EXPECT_GT(Screen().Object().GetBelow<engine::ScrollView>()->Offset().x, before + 1000);
  EXPECT_EQ(Theirs(kDiamonds), 300);
}

// A portion brings 60 zest and costs 30 diamonds, which takes 300 down to 270. A belief of 29 is
// then one short, while the servers could still pay, so an unchanged 270 there shows that no
// purchase was sent.
TEST_F(ShopScreen, ZestIsSoldToWhoCanPayAndNobodyElseIsAsked) {
  auto& zest = TileAt<UIShopCheeseItem>(0);
  const int before = Mine(kZest);
  const auto buy = [&] {
    zest.OnBuyClicked();
    Step(30);
    ASSERT_TRUE(Shows(LayerType::ConfirmDialogLayer));
    Tap("OkBtn");
    Step(60);
  };
  buy();
  ASSERT_TRUE(Until([&] { return Mine(kZest) == before + 60; }));
  EXPECT_EQ(Mine(kDiamonds), 270);
  CloseAwards();
  Believe(kDiamonds, 29);
  buy();  // he is led to the treasury
  servers.loop.Do([] {});
  Step(5);
  EXPECT_EQ(Theirs(kDiamonds), 270);
}

TEST_F(ShopScreen, ThePacksBringWhatStandsOnThem) {
  // Reads the first run of digits on a label, so signs or words around it do no harm. A hidden
  // label or one without digits counts as 0, which lets a pack without a bonus go through the same
  // sum.
  const auto number = [](engine::Component& tile, std::string_view name) {
    const engine::Object* mark = tile.Object().FindBelow(name);
    const std::string& words = mark->Get<engine::Text>()->text;
    const size_t start = words.find_first_of("0123456789");
    return !mark->Active() || start == words.npos ? 0 : std::stoi(words.substr(start));
  };
  auto& diamonds = TileAt<UIRechargeItem>(0);
  int before = Mine(kDiamonds);
  // Read before the click, since the bonus for a first purchase is gone from the tile afterwards.
  const int bought = number(diamonds, "DiamondNum") + number(diamonds, "BonusTxt");
  EXPECT_TRUE(diamonds.Object().FindBelow("FirstObj")->Active());
  diamonds.OnClickItem();
  ASSERT_TRUE(Until([&] { return Mine(kDiamonds) > before; }));
  EXPECT_EQ(Mine(kDiamonds), before + bought);
  EXPECT_NEAR(Find("Number")->Position().x, diamonds.Object().Position().x, 0.1f) << "they fly from the pack";
  CloseAwards();
  EXPECT_FALSE(diamonds.Object().FindBelow("FirstObj")->Active()) << "more only the first time";

  const auto packs = Screen().Object().GetAllBelow<UICoinsItem>(true);
  EXPECT_FALSE(packs.empty());
  for (auto* coins : packs) {
    SCOPED_TRACE(coins->ID);
    const int price = number(*coins, "Price"),
              brought = number(*coins, "CoinNum") + number(*coins, "BonusTxt");
    // The servers get the price on top of what is there, and the client is then set to the same
    // total. This way each pack can be paid for, whatever the ones before it cost.
    Change([&](sandbox::Change& change) { change.Give(kDiamonds, price); });
    Believe(kDiamonds, Theirs(kDiamonds));
    const int held = Mine(kCoins), purse = Mine(kDiamonds);
    coins->OnItemClicked();
    Step(30);
    Tap("BuyBtn");
    ASSERT_TRUE(Until([&] { return Mine(kCoins) > held; }));
    EXPECT_EQ(Mine(kCoins), held + brought);
    EXPECT_EQ(Mine(kDiamonds), purse - price);
    EXPECT_EQ(Theirs(kDiamonds), purse - price);
    CloseAwards();
    Step(60);
  }
}

TEST_F(ShopScreen, WhatHeHasTriedOutHeCanStillBuy) {
  // Changes the scene and waits until it has arrived. An ASSERT in this lambda leaves the lambda
  // alone, so the test itself goes on.
  const auto go = [&](const SceneType& scene) {
    GameSceneManager::Instance().AddPreLoadAssetBund("assets/hotres/ui/ui_lobby.bundle");
    GameSceneManager::ReplaceScene(scene, nullptr, {});
    ASSERT_TRUE(Until([&] { return GameSceneManager::GetCurScene() == scene.Name; })) << scene.Name;
    engine::Object::Create("start").Add<DoOnMainThread>();  // went with the scene
    Step(30);
  };
  go(SceneType::HomeScene);
  Singleton<MainUIController>::Ref().OnShowShopLayer();
  Step(30);
  const auto page = [] { return Screen().Object().GetBelow<engine::ScrollView>()->Offset().x; };
  Screen().OnNavigationTo(static_cast<int>(UIGeneralShopView::NavigationType::Collection));
  Step(60);
  const float place = page();
  EXPECT_GT(place, 100);
  TileAt<UIShopCollectingItem>(0).OnBuyClicked();
  Step(30);
  // Set before leaving, so that the way back can restore the shop. Both the scroll position and
  // the open question have to return, and the question must still be able to buy.
  GameSceneManager::Instance().SetIsStoreData(true);
  go(SceneType::PVPScene);
  go(SceneType::HomeScene);
  EXPECT_NEAR(page(), place, 1);
  auto* question = LayerManager::GetLayer<UIBuyConfirmLayer>(LayerType::UI_BuyConfirm_Layer);
  ASSERT_TRUE(question);
  question->OnBuyClicked();
  EXPECT_TRUE(Until([&] { return Mine(kDiamonds) < 300; }));
}

TEST_F(ShopScreen, AFingerThatTapsOnAfterAPurchaseBuysNothingElse) {
  auto* coins = Screen().Object().GetAllBelow<UICoinsItem>(true).front();
  const int held = Mine(kCoins), purse = Mine(kDiamonds);
  // Presses the tile directly and the dialog's button five steps later. The first time this buys;
  // repeated right after a purchase, the same rhythm must not.
  const auto tap_on = [&] {
    coins->OnItemClicked();  // whatever lies below the button
    Step(5);
    Tap("BuyBtn");
  };
  tap_on();
  ASSERT_TRUE(Until([&] { return Mine(kCoins) > held; }));
  const int left = Mine(kDiamonds);
  EXPECT_LT(left, purse);
  // Two more taps on the button fall five steps apart and must both be ignored. The empty Do lets
  // the servers finish anything that was sent before their count is compared. After 60 quiet steps
  // the next tap counts again.
  tap_on();
  Step(5);
  Tap("BuyBtn");
  servers.loop.Do([] {});
  Step(60);
  EXPECT_EQ(Theirs(kDiamonds), left);
  Tap("BuyBtn");
  EXPECT_TRUE(Until([&] { return Mine(kDiamonds) < left; })) << "now he means it";
}

TEST_F(ShopScreen, ASubscriberSeesHowLongItLastsAndCannotPayForTooLong) {
  constexpr int64_t kDay = 24 * 3600;
  auto& tile = TileAt<UIShopMagicLimbecItem>(0);
  const auto says = [&](const std::string& words) {
    return tile.Object().FindBelow("ExtraBonusTxt")->Get<engine::Text>()->text.find(words) !=
           std::string::npos;
  };
  // The four values cover an expired subscription, an ordinary one and both sides of the limit:
  // with 58 days left he can still pay, with 59 the mask lies over the tile.
  for (const int days : {-1, 5, 58, 59}) {
    SCOPED_TRACE(days);
    // The expiry is in milliseconds. The extra 60 seconds keep the remaining time just above the
    // whole number of days while the test runs; for -1 the result is still well in the past.
    Singleton<PlayerModel>::Ref().AccountInfo.subExpires =
        (Singleton<TimeTools>::Ref().GetServerTime() + days * kDay + 60) * 1000;
    tile.Refresh();
    EXPECT_EQ(says(LanguageMgr::LanguageUI("UI_Shop_UIActivityMagicLimbec_6")), days < 0);
    // The number is looked for between the ends of two tags, so 5 is not found inside a longer
    // number such as 58.
    EXPECT_EQ(says(">" + std::to_string(days) + "<"), days > 0);
    EXPECT_EQ(tile.Object().FindBelow("DisabledMask")->ActiveSelf(), days == 59);
  }
}

TEST_F(ShopScreen, WhoSubscribesIsToldWhatItBringsAndPaysWhatHeSees) {
  TileAt<UIShopMagicLimbecItem>(0).OnBuyClicked();
  ASSERT_TRUE(Shows(LayerType::UI_BuySomethingConfirm_Layer));
  const auto& dialog =
      *LayerManager::GetLayer<UIBuySomethingConfirmDialog>(LayerType::UI_BuySomethingConfirm_Layer);
  const std::string& rules = dialog.Object().FindBelow("Rules")->Get<engine::Text>()->text;
  for (const int item : {kDiamonds, sandbox::kMagicDust})
    EXPECT_NE(rules.find(Price{item}.Name()), std::string::npos) << rules;

  const auto goods = Screen().Object().GetAllBelow<UIShopCardItem>(true);
  const auto glitter = std::ranges::find_if(goods, [](const auto* tile) {
    return tile->Item() && tile->Item()->ItemType == ItemType::TargetedCard;
  });
  ASSERT_NE(glitter, goods.end());
  // A reference to the label's own string, so it shows the new price as soon as the tile is
  // refreshed; the copy below it keeps the old one for comparison.
  const std::string& price = (*glitter)->Object().FindBelow("Price")->Get<engine::Text>()->text;
  const std::string before = price;
  Tap("BuyBtn");
  EXPECT_TRUE(Until([&] { return price != before; })) << "it is cheaper now";

  CloseAwards();
  const int to_pay = std::stoi(price), held = Theirs(kCoins);
  // With exactly the reduced price in the purse, a check against the old, higher price would
  // refuse the purchase. The dialog and the servers must agree on the same sum.
  Believe(kCoins, to_pay);  // just enough
  (*glitter)->OnBuyClicked();
  Step(30);
  EXPECT_EQ(Find("CurrencyNum")->Get<engine::Text>()->text, price);
  Tap("BuyBtn");
  Step(60);
  // A card has to be picked first; then the choice is confirmed, and the coins are taken after
  // that.
  Tap("ui_common_commoncarditem_prefab");
  Tap("BtnReceive");
  EXPECT_TRUE(Until([&] { return Theirs(kCoins) < held; }));
  EXPECT_EQ(Theirs(kCoins), held - to_pay);
}

TEST_F(ShopScreen, WhateverTheWardrobeSellsIsSeenAndNamed) {
  auto& tile = TileAt<UIShopCollectingItem>(0);
  for (const ItemType type : {ItemType::Avatar, ItemType::AvatarFrame, ItemType::CardBack, ItemType::Skin}) {
    SCOPED_TRACE(static_cast<int>(type));
    // Works on a copy, so the item that the shop model holds keeps its type.
    const auto goods = std::make_shared<ShopModel::CollectingItem>(*tile.Item());
    goods->ItemType = type;
    tile.SetItem(goods);
    EXPECT_GT(tile.Object().FindBelow("Icon")->LocalScale().x, 0);
    EXPECT_FALSE(tile.Object().FindBelow("TypeTxt")->Get<engine::Text>()->text.empty());
  }
}

TEST_F(ShopScreen, MoneyIsTakenOnceOrNotAtAll) {
  // One parcel is tried three times: the payment fails, then it is cancelled, then it succeeds.
  // The servers must show 300 diamonds after the first two and 600 at the end.
  auto& parcel = TileAt<UIGeneralShopDiscountItem>(0);
  ASSERT_EQ(parcel.discount()->BuyType, 1);
  const auto buy = [&] {
    parcel.OnBuyClicked();
    Step(30);
    Tap("BuyBtn");
  };
  // The loading icon tells whether a payment is still under way; it has to go after a refusal too.
  const auto waits = [] { return UITools::IsCommonLoadingIcon(); };
  for (std::string* refusal : {&AppInfo::publisherFails, &AppInfo::publisherCancels}) {
    *refusal = "doPay";
    buy();
    EXPECT_TRUE(Until([&] { return !waits(); }));
    refusal->clear();
    EXPECT_EQ(Theirs(kDiamonds), 300);
    // At 60 steps to the second the guard takes 180 steps, and ten more are added to be past it.
    Step(190);  // the guard against double taps lasts three seconds
  }
  buy();
  // Noted down before the answer comes, since the parcel leaves the shop once it is bought. The
  // second Pay for the same goods must be turned away while the first is running.
  const Payment::Goods goods{.recharge = parcel.discount()->BuyParam, .shop = parcel.discount()->ID};
  EXPECT_FALSE(Singleton<Payment>::Ref().Pay(goods));
  EXPECT_TRUE(Until([&] { return Mine(kDiamonds) > 300; }));
  EXPECT_EQ(Theirs(kDiamonds), 600);
  EXPECT_EQ(Mine(kDiamonds), 600);
  EXPECT_TRUE(Shows(LayerType::ShopLayer)) << "only a subscription opens the award screen";
  EXPECT_TRUE(Until([&] { return !Singleton<ShopModel>::Ref().Shop().FindDiscountItem(goods.shop); }));
  // The tile may be hidden or may have been given another parcel; what it must not do is go on
  // showing the one just bought.
  EXPECT_FALSE(parcel.Object().ActiveSelf() && parcel.discount()->ID == goods.shop);
}

// The callback has to run for a refusal as well as for a success. The string records both the
// number and the order of the calls, so a doubled or a lost one would show.
TEST_F(ShopScreen, WhoPaysHearsHowItWent) {
  std::string heard;
  for (const bool fails : {true, false}) {
    AppInfo::publisherFails = fails ? "doPay" : "";
    const int recharge = fails ? 1 : 2;  // the same one twice in three seconds would be a double tap
    EXPECT_TRUE(Singleton<Payment>::Ref().Pay(
        {.recharge = recharge}, {{}, [&](bool paid) { heard += paid ? "paid " : "refused "; }}));
    EXPECT_TRUE(Until([&] { return !UITools::IsCommonLoadingIcon(); }));
  }
  EXPECT_EQ(heard, "refused paid ");
}

TEST_F(ShopScreen, NothingWaitsWhereNobodyCanPay) {
  // Switched off after the login, so the shop is already open when paying becomes impossible. Pay
  // must say no at once, explain itself in a dialog and leave no loading icon behind.
  AppInfo::publisherPay = false;
  EXPECT_FALSE(Singleton<Payment>::Ref().Pay({.recharge = 1}));
  Step();
  EXPECT_TRUE(Shows(LayerType::ConfirmDialogLayer));
  EXPECT_FALSE(UITools::IsCommonLoadingIcon());
}

// A question about yesterday's goods is open when the day changes. The shop must close it, bring
// new items and scroll back to the start, and no coins may be spent.
TEST_F(ShopScreen, MidnightTakesBackWhatWasAsked) {
  const auto yesterday = TileAt<UIShopCardItem>(0).Item();
  const auto scrolled = [] { return Screen().Object().GetBelow<engine::ScrollView>()->Offset().x; };
  Screen().OnNavigationTo(static_cast<int>(UIGeneralShopView::NavigationType::Currency));
  Step(60);
  EXPECT_GT(scrolled(), 1000);
  TileAt<UIShopCardItem>(0).OnBuyClicked();
  Step(30);
  ASSERT_FALSE(Shows(LayerType::ShopLayer)) << "he is asked first";
  // Goes one unit past midnight, since landing exactly on the boundary might not count as the new
  // day.
  servers.loop.Do([&] { servers.clock.Advance(servers.clock.Midnight() - servers.clock.Now() + 1); });
  EXPECT_TRUE(Until([&] { return Shows(LayerType::ShopLayer); }));
  const auto today = TileAt<UIShopCardItem>(0).Item();
  EXPECT_NE(today, yesterday);
  Step(5);
  EXPECT_EQ(scrolled(), 0) << "the new goods are seen from the start";
  const std::string& left = Find("CardRefreshCountDownTxt")->Get<engine::Text>()->text;
  // Just after midnight nearly the whole day remains, so the first number of the countdown, its
  // hours, is 23 or more.
  EXPECT_GE(std::stoi(left.substr(left.find_first_of("0123456789"))), 23) << "they stay for a day: " << left;
  EXPECT_EQ(Theirs(kCoins), 2000);
}

TEST_F(ShopScreen, GoodsWhoseWordsHaveGoneSayWhatIsMissing) {
  // The texts are destroyed at once and the tile is then filled with no item at all. A
  // std::logic_error is expected, not a crash on the null item.
  const auto lose_words = [](auto& tile) {
    for (engine::Text* text : tile.Object().template GetAllBelow<engine::Text>(true))
      text->Object().DestroyNow();
    EXPECT_THROW(tile.SetItem(nullptr), std::logic_error);
  };
  lose_words(TileAt<UIShopCardItem>(0));
  lose_words(TileAt<UIShopCollectingItem>(0));
  lose_words(TileAt<UIShopExchangeItem>(0));
}

TEST_F(ShopScreen, TheLobbySaysFreeUntilTheFreeCardIsTaken) {
  // Without any points the node's type means nothing, so the badge then answers with a type other
  // than the free one. The last check therefore passes both when the badge is gone and when it has
  // become an ordinary number.
  const auto badge = [] {
    const RedPointNode& shop = *Singleton<RedPointManager>::Ref().GetLeafRedPointNode(RedPointConst::shop);
    return shop.pointNum > 0 ? shop.redPointType : RedPointType::RedImgAndNum;
  };
  EXPECT_EQ(badge(), RedPointType::GreenImgAndFreeFont);
  const auto tiles = Screen().Object().GetAllBelow<UIShopCardItem>();
  const auto free = std::ranges::find_if(tiles, [](const auto* tile) { return tile->Item()->Price == 0; });
  ASSERT_NE(free, tiles.end());
  (*free)->OnBuyClicked();
  ASSERT_TRUE(Until([&] { return (*free)->Item()->Sellout; }));
  servers.loop.Do([] {});
  Step(5);
  EXPECT_FALSE(world.FindComponent<GameManaTips>()) << "nothing went wrong";
  EXPECT_NE(badge(), RedPointType::GreenImgAndFreeFont);
}

TEST_F(ShopScreen, OnASlowLineWhatIsConfirmedTwiceIsBoughtTwiceAndAPresentIsTakenOnce) {
  const auto find = [](const auto& tiles, auto fits) { return *std::ranges::find_if(tiles, fits); };
  // The goods must allow more than one purchase, and targeted cards and optional goods are left
  // out because they ask for a choice before they are bought.
  auto* often = find(Screen().Object().GetAllBelow<UIShopExchangeItem>(), [](const auto* tile) {
    const ItemType type = tile->Item()->ItemType;
    return tile->Item()->BuyTimesLimit > 1 && type != ItemType::TargetedCard && type != ItemType::Optional;
  });
  auto* free = find(Screen().Object().GetAllBelow<UIShopCardItem>(),
                    [](const auto* tile) { return tile->Item()->Price == 0; });
  // More than enough by the client's reckoning, so it sends both purchases. Only requests are
  // counted here, so it does not matter what the servers say to them.
  Believe(often->Item()->ConsumeId, 9999);
  std::promise<void> answers;
  // Blocks the servers' loop until the promise is kept, so no answer can arrive during the taps.
  // No servers.loop.Do may stand in between, as it would wait for a loop that is itself waiting.
  asio::post(servers.loop.io, [&] { answers.get_future().wait(); });
  for (int i = 0; i < 2; ++i) {
    often->OnBuyClicked();
    Step(60);
    Tap("BuyBtn");
    free->OnBuyClicked();
  }
  answers.set_value();
  const auto asked = [&] { return std::ranges::count(servers.game.Received(), 1742); };
  // Two confirmed exchanges and one free card make three requests, though the free card was
  // pressed twice. Waiting for at least three and then comparing exactly, some steps later, also
  // catches a fourth.
  EXPECT_TRUE(Until([&] { return asked() >= 3; }));
  Step(5);
  EXPECT_EQ(asked(), 3);
}

// The dialog's extras carry a costume id, not the hero's id. The costume's table row must lead
// back to the hero on the tile. One hero is enough, and a shop without any fails the test.
TEST_F(ShopScreen, AHeroInTheExchangeIsTriedOutInHisOwnCostume) {
  for (auto* tile : Screen().Object().GetAllBelow<UIShopExchangeItem>()) {
    if (tile->Item()->ItemType != ItemType::Hero) continue;
    tile->OnBuyClicked();
    Step(30);
    const auto info = LayerManager::GetCurLayerIntent()->Extras().Get(UIBuyConfirmBaseLayer::BuyInfoModelKey);
    const auto* costume = Cfg_HeroSkin_JsonReader::GetConfig(info->Param);
    ASSERT_TRUE(costume);
    EXPECT_EQ(costume->heroId, tile->Item()->Param);
    return;
  }
  FAIL() << "no hero is for exchange";
}

TEST_F(ShopScreen, OnlyAPictureFillsTheShowcaseOfADialog) {
  for (auto* tile : Screen().Object().GetAllBelow<UIShopExchangeItem>()) {
    // Heroes and equipment have card pictures that fill the large frame; other goods use the small
    // icon. Both are checked for each tile, so exactly one of the two may be visible.
    const bool is_card =
        tile->Item()->ItemType == ItemType::Hero || tile->Item()->ItemType == ItemType::Equip;
    tile->OnBuyClicked();
    Step(30);
    const engine::Object& dialog =
        LayerManager::GetLayer<UIMultiItemsBuyConfirmLayer>(LayerType::UI_MultiItems_BuyConfirm_Layer)
            ->Object();
    EXPECT_EQ(dialog.FindBelow("GoodsIcon")->Active(), is_card) << tile->Item()->Name();
    EXPECT_EQ(dialog.FindBelow("SmallIcon")->Active(), !is_card) << tile->Item()->Name();
    Tap("CloseBtn");
    Step(30);
  }
}

TEST_F(ShopScreen, ACostumeHearsThatItsHeroWasBoughtBesideIt) {
  auto& costume = TileAt<UIShopCollectingItem>(0);
  const auto tiles = Screen().Object().GetAllBelow<UIShopExchangeItem>();
  const auto hero =
      std::ranges::find_if(tiles, [](const auto* tile) { return tile->Item()->ItemType == ItemType::Hero; });
  ASSERT_NE(hero, tiles.end());
  // A copy of the costume is made to belong to the hero on sale: a hero with id 1003 would get
  // costume 10030. While he is not owned, the tile shows its hint.
  const auto goods = std::make_shared<ShopModel::CollectingItem>(*costume.Item());
  goods->ItemType = ItemType::Skin;
  goods->Param = (*hero)->Item()->Param * 10;  // the one costume that each hero has
  costume.SetItem(goods);
  const engine::Object& missing = *costume.Object().FindBelow("TipsObj");
  ASSERT_TRUE(missing.ActiveSelf());

  const int currency = (*hero)->Item()->ConsumeId, price = (*hero)->Item()->Price;
  // The price goes to the servers and to the client separately, so that neither side refuses the
  // purchase.
  servers.loop.Do([&] {
    sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId,
                          [&](sandbox::Change& change) { change.Give(currency, price); });
  });
  Believe(currency, price);
  (*hero)->OnBuyClicked();
  Step(30);
  Tap("BuyBtn");
  ASSERT_TRUE(Until([&] { return Singleton<CardModel>::Ref().Get((*hero)->Item()->Param) != nullptr; }));
  CloseAwards();
  // The test does not fill the costume's tile again; it has to take away the hint by itself when
  // the hero arrives.
  EXPECT_FALSE(missing.ActiveSelf());
}

// The bought costume disappears from the page, which changes the layout under the scroll position.
// Exactly one entry of the bar must still be lit: neither none nor two.
TEST_F(ShopScreen, ThePartOfTheShopWhereHeBuysStaysLit) {
  constexpr int kWardrobe = 2;
  Screen().OnNavigationTo(kWardrobe);
  Step(60);
  auto& costume = TileAt<UIShopCollectingItem>(0);
  costume.OnBuyClicked();
  Step(30);
  Tap("BuyBtn");
  ASSERT_TRUE(Until([&] { return Mine(kDiamonds) < 300; }));
  Step(30);
  CloseAwards();
  ASSERT_FALSE(costume.Object().ActiveSelf());
  const auto lit = [](const engine::Object* bar) {
    return bar->FindBelow("NavigationHighlights")->ActiveSelf();
  };
  const auto bars = Screen().Object().FindBelow("NavigationBar")->Children();
  EXPECT_EQ(std::ranges::count_if(bars, lit), 1);
}

TEST_F(ShopScreen, TheLitPartFollowsTheWheelAndTheHand) {
  // Gives the place of the first lit entry, or the number of entries if none is lit, so it can be
  // compared without a special case.
  const auto lit = [] {
    const auto bars = Screen().Object().FindBelow("NavigationBar")->Children();
    return std::ranges::find_if(bars,
                                [](const engine::Object* bar) {
                                  return bar->FindBelow("NavigationHighlights")->ActiveSelf();
                                }) -
           bars.begin();
  };
  const auto first = lit();
  auto& page = *Screen().Object().GetBelow<engine::ScrollView>();
  engine::PointerEvent turn;
  for (const float way : {-100.f, 100.f, -100.f}) {  // to the right end, back, and there again
    turn.wheel = way;
    page.OnWheel(turn);
    Step(2);
    EXPECT_EQ(lit() == first, way > 0) << way;
  }
  page.OnBeginDrag({});
  // The page reaches the start while the finger still holds it, so there is no movement left when
  // it lets go. The end of the drag has to set the lit entry even so.
  page.ScrollToStart();
  Step(60);  // it rests before it lets go
  page.OnEndDrag({});
  EXPECT_EQ(lit(), first);
}

TEST_F(ShopScreen, TheExchangeTellsWhatIsLeftOfWhatItTakes) {
  const int taken = Singleton<ShopModel>::Ref().Shop().ExchangeItems.at(0)->ConsumeId;
  const engine::Object* purse = Screen().Object().FindBelow("ExchangePurses");
  ASSERT_TRUE(purse && purse->Active());
  for (const int held : {250, 40}) {
    Believe(taken, held);
    // The change is announced by hand, and the purse must then show the client's new count, going
    // down as well as up.
    MessageCenter::DispatchMessage(kHoldingsChanged);
    EXPECT_EQ(purse->GetBelow<engine::Text>()->text, std::to_string(held));
  }
}

}  // namespace
}  // namespace Game
