#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "lobby/main_ui_controller.h"
#include "model/offers/shop_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/red_point_model.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/state.pb.h"
#include "shop/draws/draw_views.h"
#include "tests/login/login_flow.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

constexpr int kTickets = 120608, kNight = 2, kGildedBox = 6, kFirstWin = 16;

/// A player before the pools, and the server that draws.
class CardDraws : public LoginFlow {
 protected:
  CardDraws() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  /// The pool of this week's night, or another one.
  int Open(int pool) {
    const ShopModel& shop = Singleton<ShopModel>::Ref();
    for (int night = kNight; pool == kNight && night <= kNight + 3; ++night)
      if (shop.Exists(night)) pool = night;
    Singleton<MainUIController>::Ref().OnShowCardPool(pool);
    Step(30);
    return pool;
  }
  void Give(int item, int count) {
    Change([&](sandbox::Change& change) {
      Protocol::response1604 push;
      *push.add_awards() = change.Give(item, count);
      push.set_isalert(1);  // without a word
      change.Push(1604, push);
    });
    ASSERT_TRUE(Until([&] { return Singleton<ItemModel>::Ref().GetNum(item) == count; }));
  }
  /// Heroes and equipment.
  static int Owned() {
    int count = 0;
    for (int id = 1001; id <= 2012; ++id)
      if (const CardModel::Card card = Singleton<CardModel>::Ref().GetBaseCard(id)) count += card->active;
    return count;
  }
  /// What the servers count of his things, the client counts, too.
  bool KnowsHisBag() {
    std::string other;
    servers.loop.Do([&] {
      const int user = Singleton<PlayerModel>::Ref().AccountInfo.userId;
      for (const Protocol::BagItem& item : servers.accounts.Find(user)->player->bagitems())
        if (Singleton<ItemModel>::Ref().GetNum(item.itemid()) != item.itemnum())
          other += std::to_string(item.itemid()) + " ";
    });
    EXPECT_EQ(other, "");
    return other.empty();
  }
  int Drawn() {
    return servers.loop.Do([&] {
      const int user = Singleton<PlayerModel>::Ref().AccountInfo.userId;
      int count = 0;
      for (const sandbox::Draws& draws : servers.accounts.Find(user)->saved->draws())
        count += draws.records_size();
      return count;
    });
  }
  static UIDrawCardSingleView* Reveal() {
    return LayerManager::GetInstance().GetRootCanvas()->Parent()->GetBelow<UIDrawCardSingleView>();
  }
  static void TurnCards() {
    for (UIDrawCardBoxItem* box : Reveal()->Object().GetAllBelow<UIDrawCardBoxItem>())
      if (box->Interactive() && !box->AwardDetail().ItemId && box->Object().Active() &&
          box->Object().GetBelow<engine::Button>()->interactable)
        box->OnDrawCardClicked();
  }
  /// Taps and greets until he can leave the reveal by this button.
  bool Watch(std::string_view last = "OK") {
    const auto presses = [](engine::Object* found) {
      auto* button = found && found->Active() ? found->Get<engine::Button>() : nullptr;
      if (!button || !button->interactable) return false;
      button->OnClick();
      return true;
    };
    return UntilLater([&] {
      UIDrawCardSingleView* view = Reveal();
      if (!view) return false;
      presses(Find("CloseBtn"));
      if (presses(view->Object().FindBelow(last))) return true;
      TurnCards();
      return false;
    });
  }
};

TEST_F(CardDraws, ADoubleTapDrawsOnceAndEveryCardIsRevealed) {
  Give(kTickets, 11);
  Open(kNight);
  Tap("MultiObj");
  Tap("MultiObj");
  ASSERT_TRUE(Until([&] { return Reveal() != nullptr; }));
  const int cards = Owned();
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetNum(kTickets), 1);
  EXPECT_TRUE(Watch());
  EXPECT_EQ(Drawn(), 10);
  EXPECT_EQ(Owned(), cards) << "they were his before he saw them";
  EXPECT_TRUE(KnowsHisBag());
  EXPECT_TRUE(Shows(LayerType::DrawCardLayer));
}

TEST_F(CardDraws, WhoWantsMoreDrawsTenMoreAtOnce) {
  Give(kTickets, 20);
  Open(kNight);
  Tap("MultiObj");
  ASSERT_TRUE(Until([&] { return Reveal() != nullptr; }));
  EXPECT_TRUE(Watch("OnceAgain"));
  ASSERT_TRUE(Until([&] { return Singleton<ItemModel>::Ref().GetNum(kTickets) == 0; }));
  EXPECT_TRUE(Watch());
  EXPECT_EQ(Drawn(), 20);
  EXPECT_TRUE(KnowsHisBag());
}

TEST_F(CardDraws, WhoWantsMoreSeesThemAlsoWhenTheFirstHadToWaitForAnAward) {
  Give(kTickets, 20);
  Open(kNight);
  engine::Button& draw = *Find("MultiObj")->GetBelow<engine::Button>();
  Change([](sandbox::Change& change) {
    Protocol::response1604 push;
    *push.add_awards() = change.Give(sandbox::kCoins, 5);
    change.Push(1604, push);
  });
  ASSERT_TRUE(Until([] { return Shows(LayerType::UI_ItemList_Prefab); }));
  draw.OnClick();  // it was on its way when he tapped
  ASSERT_TRUE(Until([] { return Singleton<ItemModel>::Ref().GetNum(kTickets) == 10; }));
  EXPECT_FALSE(Reveal());
  LayerManager::Close(LayerType::UI_ItemList_Prefab);
  ASSERT_TRUE(Until([] { return Reveal() != nullptr; }));
  ASSERT_TRUE(Watch("OnceAgain"));
  ASSERT_TRUE(Until([] { return Singleton<ItemModel>::Ref().GetNum(kTickets) == 0; }));
  Step(2);
  EXPECT_FALSE(Reveal()->Object().FindBelow("OK")->Active()) << "the new ones lie face down";
  EXPECT_TRUE(Watch());
  EXPECT_EQ(Drawn(), 20);
}

TEST_F(CardDraws, EscapeLeavesTheCardsOnceTheyAreTurned) {
  Give(kTickets, 10);
  Open(kNight);
  Tap("MultiObj");
  ASSERT_TRUE(Until([&] { return Reveal() != nullptr; }));
  Step(30);
  LayerManager::GoBack();
  Step(30);
  ASSERT_TRUE(Reveal()) << "they lie face down";
  EXPECT_TRUE(UntilLater([&] {
    if (!Reveal()) return true;
    TurnCards();
    LayerManager::GoBack();
    return false;
  }));
  EXPECT_TRUE(Shows(LayerType::DrawCardLayer));
}

TEST_F(CardDraws, TheFirstWinOfADayLeadsToANewHero) {
  const auto badge = [] { return RedPointLeaf::Find(RedPointConst::drawCarl)().type; };
  EXPECT_NE(badge(), RedPointType::GreenImgAndFreeFont);
  Change([](sandbox::Change& change) { change.player.mutable_newarena()->set_winbattlecount(1); });
  ASSERT_TRUE(Until([&] { return badge() == RedPointType::GreenImgAndFreeFont; }));
  Open(0);
  ASSERT_TRUE(Singleton<ShopModel>::Ref().GetDrawItemAtIndex(0)->ID == kFirstWin) << "it comes first";
  LayerManager::CloseLayer();
  Step(30);
  EXPECT_EQ(badge(), RedPointType::GreenImgAndFreeFont) << "looking at it is not drawing";
  Open(0);
  const int heroes = Owned();
  Tap("FreeObj");
  ASSERT_TRUE(Until([&] { return Reveal() != nullptr; }));
  EXPECT_TRUE(Watch());
  EXPECT_EQ(Owned(), heroes + 1);
  EXPECT_FALSE(Singleton<ShopModel>::Ref().Exists(kFirstWin));
  EXPECT_TRUE(Until([&] { return badge() != RedPointType::GreenImgAndFreeFont; }));
}

TEST_F(CardDraws, WhatHasGoneMeanwhileDoesNotHideTheNewHeroBehindHisCards) {
  Change([](sandbox::Change& change) { change.player.mutable_newarena()->set_winbattlecount(1); });
  ASSERT_TRUE(Until([] { return Singleton<ShopModel>::Ref().Exists(kFirstWin); }));
  Open(0);
  engine::Button& draw = *Find("FreeObj")->GetBelow<engine::Button>();
  UITools::ShowAlert("Hm");  // it was on its way when he tapped
  UITools::ShowCommonWeakNetError();
  draw.OnClick();
  ASSERT_TRUE(Until([&] { return Reveal() != nullptr; }));
  UITools::HideCommonWeakNetError();
  LayerManager::Close(LayerType::AlertDialogLayer);
  ASSERT_TRUE(UntilLater([&] {
    TurnCards();
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return !top->LayerType.SameName(LayerType::DrawCardLayer);
  }));
  EXPECT_GT(LayerManager::GetCurLayerIntent()->GetOrderIndex(),
            Reveal()->Get<engine::Canvas>()->sorting_order)
      << LayerManager::GetCurLayerIntent()->LayerType.Name();
  EXPECT_TRUE(Watch());
}

TEST_F(CardDraws, AKeyLeadsToItsBox) {
  constexpr int kKeys = 120637;
  Give(kKeys, 1);
  Open(kGildedBox);
  Tap("SingleObj");
  ASSERT_TRUE(Until([&] { return Reveal() != nullptr; }));
  EXPECT_TRUE(Watch());
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetNum(kKeys), 0);
  EXPECT_EQ(Drawn(), 1);
}

TEST_F(CardDraws, TheMarkOfANewNightGoesWhenHeHasSeenIt) {
  const auto marks = [] { return RedPointLeaf::Find(RedPointConst::drawCarl)().num; };
  ASSERT_TRUE(Until([&] { return marks() == 1; }));
  Open(kNight);
  LayerManager::CloseLayer();
  EXPECT_TRUE(Until([&] { return marks() == 0; }));
}

TEST_F(CardDraws, ArrowsLeadFromPoolToPoolAndNoFurther) {
  Open(0);
  int pools = 0;
  while (Singleton<ShopModel>::Ref().GetDrawItemAtIndex(pools)) ++pools;
  ASSERT_GT(pools, 1);
  const auto goes = [this](const char* arrow) {
    engine::Object* found = Find(arrow);
    if (!found || !found->Active()) return false;
    Tap(arrow);
    Step(60);
    return true;
  };
  while (goes("PreviousObj")) continue;
  for (int page = 1; page < pools; ++page) EXPECT_TRUE(goes("NextObj")) << page;
  EXPECT_FALSE(goes("NextObj"));
}

TEST_F(CardDraws, APageThatWasTurnedAsTheLineCameBackHasItsButtons) {
  Open(0);
  Tap("NextObj");
  MessageCenter::DispatchMessage(kReconnected);
  Step(60);
  Tap("TipsObj");
  EXPECT_FALSE(Shows(LayerType::DrawCardLayer)) << "the rules lie over it";
}

TEST_F(CardDraws, APoolThatEndsInFrontOfThePlayerMakesRoom) {
  const int night = Open(kNight);
  EXPECT_TRUE(Singleton<ShopModel>::Ref().Exists(night));
  servers.loop.Do([&] { servers.clock.Advance(7 * sandbox::Clock::kDay); });
  EXPECT_TRUE(Until([&] { return !Singleton<ShopModel>::Ref().Exists(night); }));
  Step(5);
  EXPECT_TRUE(Find("MultiObj")->Active());
}

}  // namespace
}  // namespace Game
