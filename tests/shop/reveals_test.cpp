/*
 * Puts card draws in front of the reveal screens and plays the person who taps through them. A
 * draw comes in by one of two ways: Show hands an award list straight to AwardController, while
 * Hear wraps the items in a serialized message and gives it to the network dispatcher, as if a
 * reply had arrived. Own credits awards beforehand, which decides whether a reveal counts them as
 * news. The tests then step frames, press buttons and check how many boxes, announcements and
 * closings came of it.
 */
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/ui/button.h"
#include "model/cards/card_detail.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/draws/draw_views.h"
#include "tests/ui/stage.h"
#include "ui/award/award_controller.h"

namespace Game {
namespace {

/// Somebody who has some cards, and draws.
class Reveals : public GameStage {
 protected:
  // The common root layer is shown last and stays at the bottom of the stack; Leave takes it for
  // the sign that the reveals are over.
  Reveals() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<CardModel>::Ref().InitUnActiveCardItem();
    LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
  }
  // A test that stops at a failed ASSERT can leave its draw view open, so the view is destroyed
  // here, before the config tables are cleared.
  ~Reveals() override {
    if (auto* view = LayerManager::GetInstance().GetRootCanvas()->Parent()->GetBelow<UIDrawCardView>())
      view->Object().DestroyNow();
    Singleton<CfgMgr>::Ref().Clear();
  }

  // Writes the same item and count as the original and as the real award, so no entry looks
  // converted into something else. The last element is the one just added, which is why rbegin
  // finds it.
  static void Add(AwardResults& results, int item, int count = 1) {
    Protocol::AwardMsg& gained = *results.Add()->mutable_award()->mutable_originaward();
    gained.mutable_bagitem()->set_itemid(item);
    gained.mutable_bagitem()->set_itemnum(count);
    *results.rbegin()->mutable_award()->mutable_realaward() = gained;
  }
  static void Own(const AwardResults& results) { AwardController::RefreshAward(results); }
  UIDrawCardView& Show(const AwardResults& results) {
    return dynamic_cast<UIDrawCardView&>(
        *AwardController::ShowDrawCardsLayer(results, {}, 2, false, [this] { ++closed; }));
  }
  static std::vector<UIDrawCardBoxItem*> Boxes(const UIDrawCardView& view) {
    return view.Object().GetAllBelow<UIDrawCardBoxItem>();
  }
  // Gives null for a missing object as well as for an inactive one, so a test can use the result
  // as a yes or no before clicking.
  static engine::Button* Active(const UIDrawCardView& view, std::string_view name) {
    engine::Object* found = view.Object().FindBelow(name);
    return found && found->Active() ? found->Get<engine::Button>() : nullptr;
  }

  /// What the server tells of a draw.
  static bool Hear(int pool, const std::vector<int>& items) {
    // The reply is packed twice: its bytes become the lv2msg of an outer message whose command id
    // selects the handler. Nothing is credited here; a test that wants the items known beforehand
    // calls Own first.
    Protocol::response1713 reply;
    reply.mutable_shopresult()->mutable_shopdata()->set_shopid(pool);
    for (const int item : items) Add(*reply.mutable_shopresult()->mutable_awards(), item);
    Protocol::Lv1Msg message;
    message.mutable_fields()->set_cmdid(1713);
    message.set_lv2msg(reply.SerializeAsString());
    return Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(message.SerializeAsString());
  }
  // Projects the centre of the button's rectangle to the screen and asks what a tap there would
  // hit. A button that lies under another graphic is out of reach, even if it is active and
  // interactable.
  static bool InReach(const engine::Button& button) {
    const engine::Object& object = button.Object();
    const engine::Vec3 middle = object.LocalToWorld({object.LocalRect().Center(), 0});
    const engine::Graphic* hit =
        engine::EventSystem::HitTest(engine::Vec2(engine::Camera::Main()->WorldToScreen(middle)));
    return hit && hit->Object().IsChildOf(object);
  }

  /// Taps on whatever can be tapped, but in no hurry, until only the screen below is left.
  bool Leave(const std::function<void(const LayerType&)>& sees = {}) {
    // Gives up after 400 rounds of 10 steps and returns false, so a screen without a way out fails
    // the test instead of hanging it.
    engine::Object& canvas = *LayerManager::GetInstance().GetRootCanvas();
    IntentPtr last;
    for (int i = 0; i < 400; ++i) {
      Step(10);
      // The single-card view is looked up apart from the layer stack: the root layer on top does
      // not count as the end while such a view still exists.
      const bool reveals = canvas.Parent()->GetBelow<UIDrawCardSingleView>();
      const IntentPtr top = LayerManager::GetCurLayerIntent();
      // The exchange stores the new top and compares the old one with it, so the callback runs
      // once per change of the top intent and not once per round.
      if (std::exchange(last, top) != top && sees) sees(top->LayerType);
      if (!reveals && top->LayerType.SameName(LayerType::UI_CommonRootLayer)) return true;
      const std::vector<engine::Button*> buttons = canvas.Parent()->GetAllBelow<engine::Button>();
      // Searched from the back, so that among the reachable buttons the last one found below the
      // canvas is tapped.
      const auto topmost = std::find_if(buttons.rbegin(), buttons.rend(), [](const engine::Button* button) {
        return button->interactable && InReach(*button);
      });
      if (topmost != buttons.rend()) (*topmost)->OnClick();
    }
    return false;
  }

  int closed = 0;
};

// Owning the items first leaves nothing to announce, so no box has to be tapped. Thirteen awards
// make a page of 10 and one of 3; the first offers Continue and the last offers OK. The second
// click on OK must not report the closing again.
TEST_F(Reveals, PagesWithoutNewsOpenByThemselvesAlsoWhenTheLastIsNotFull) {
  AwardResults results;
  for (int i = 0; i < 13; ++i) Add(results, 2001 + i % 3);
  Own(results);
  UIDrawCardView& view = Show(results);
  EXPECT_EQ(Boxes(view).size(), 10u);
  Step(400);
  EXPECT_FALSE(Active(view, "OK"));
  ASSERT_TRUE(Active(view, "Continue"));
  Active(view, "Continue")->OnClick();
  Step(1);
  EXPECT_EQ(Boxes(view).size(), 3u);
  Step(400);
  ASSERT_TRUE(Active(view, "OK"));
  Active(view, "OK")->OnClick();
  Active(view, "OK")->OnClick();
  Step(2);
  EXPECT_EQ(closed, 1);
}

// The counts 1, 2 and 3 serve as marks that tell the copies of 2004 apart, so the collected list
// proves their order. Nothing is owned beforehand: the first 2004 and the 2005 are new, which
// makes two screens for four boxes.
TEST_F(Reveals, CopiesComeInTheServersOrderAndOnlyTheFirstIsNew) {
  AwardResults results;
  Add(results, 2004, 1);
  Add(results, 2005, 1);
  Add(results, 2004, 2);
  Add(results, 2004, 3);
  UIDrawCardView& view = Show(results);
  Step(120);
  std::vector<int> copies;
  int screens = 0;
  for (UIDrawCardBoxItem* box : Boxes(view)) {
    ASSERT_TRUE(box->Interactive());
    box->OnDrawCardClicked();
    if (box->AwardDetail().ItemId == 2004) copies.push_back(box->AwardDetail().ItemAddedNum);
    // The loop runs on after a close button was pressed, so a second announcement for the same box
    // would be counted too.
    for (int i = 0; i < 400; ++i) {
      Step();
      engine::Object* close = Find("CloseBtn");
      if (!close || !close->Active() || !close->Get<engine::Button>()->interactable) continue;
      ++screens;
      close->Get<engine::Button>()->OnClick();
    }
  }
  EXPECT_EQ(copies, (std::vector{1, 2, 3}));
  EXPECT_EQ(screens, 2);
  EXPECT_TRUE(Active(view, "OK"));
}

TEST_F(Reveals, EveryDrawHasAWayOutWhateverItHeld) {
  constexpr int kCoins = 120600, kStones = 5001, kHero = 1001, kNothingMore = -1;
  struct Case {
    const char* name;
    std::vector<int> items;
    size_t lanterns;
  };
  for (const auto& [name, items, lanterns] : {
           Case{"ten talent stones", std::vector(10, kStones), 10},
           Case{"a hero among stones", {kStones, kHero, kStones, kStones}, 4},
           Case{"one stone", {kStones}, 1},
           Case{"coins only", {kCoins, kCoins}, 0},
       }) {
    // The number of boxes is compared for pool 2 alone; with -1 the test asks just that the reveal
    // can be left.
    for (const int pool : {2, kNothingMore}) {  // with lanterns, and one that nobody knows: with cards
      SCOPED_TRACE(std::string(name) + " " + std::to_string(pool));
      AwardResults known;
      for (const int item : items) Add(known, item);
      Own(known);
      ASSERT_TRUE(Hear(pool, items));
      Step(3);
      const auto shown = [] {
        return LayerManager::GetInstance().GetRootCanvas()->Parent()->GetBelow<UIDrawCardSingleView>();
      };
      if (pool > 0)
        EXPECT_EQ(shown() ? shown()->Object().GetAllBelow<UIDrawCardBoxItem>().size() : 0, lanterns);
      EXPECT_TRUE(Leave());
    }
  }
}

TEST_F(Reveals, WhatIsNewTurnsOverWhateverWasOpen) {
  // In the case of ten, 1001 is not owned either, so its first copy is news beside 1003, and the
  // other eight are not: 2 in total.
  constexpr int kHero = 1003, kOtherHero = 1004, kEquip = 2001, kSkin = 10011;
  struct Case {
    const char* name;
    std::vector<int> items;
    size_t news;
  };
  for (const bool over_an_award : {false, true})
    for (const auto& [name, items, news] : {
             Case{"a hero", {kHero}, 1},
             Case{"a piece of equipment", {kEquip}, 1},
             Case{"a look", {kSkin}, 1},
             Case{"one of ten", {1001, 1001, 1001, kHero, 1001, 1001, 1001, 1001, 1001, 1001}, 2},
             Case{"two, tapped quickly", {kHero, kOtherHero}, 2},
         })
      for (const int pool : {2, -1}) {  // with lanterns, and with cards
        SCOPED_TRACE(fmt::format("{} {} {}", name, pool, over_an_award));
        // The rounds reuse the same items, which would no longer be news if an earlier round had
        // left them in the account.
        ForgetAccount();
        Singleton<CardModel>::Ref().InitUnActiveCardItem();
        if (over_an_award) {
          AwardResults present;
          Add(present, 120600);
          Singleton<AwardController>::Ref().ShowCommonAward(present, true, "", true);
        }
        ASSERT_TRUE(Hear(pool, items));
        size_t greeted = 0;
        // Leave reports a layer when it comes to the top, so an announcement is counted once,
        // however many rounds it stays there.
        EXPECT_TRUE(Leave([&](const LayerType& opened) {
          greeted += opened.Name().find("Activating") != std::string::npos;
        }));
        EXPECT_EQ(greeted, news);
      }
}

}  // namespace
}  // namespace Game
