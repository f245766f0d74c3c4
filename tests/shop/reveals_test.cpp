#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/ui/button.h"
#include "model/card_detail.h"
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
  Reveals() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<CardModel>::Ref().InitUnActiveCardItem();
    LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
  }
  ~Reveals() override {
    if (auto* view = LayerManager::GetInstance().GetRootCanvas()->Parent()->GetBelow<UIDrawCardView>())
      view->Object().DestroyNow();
    Singleton<CfgMgr>::Ref().Clear();
  }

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
  static engine::Button* Active(const UIDrawCardView& view, std::string_view name) {
    engine::Object* found = view.Object().FindBelow(name);
    return found && found->Active() ? found->Get<engine::Button>() : nullptr;
  }

  /// Taps on whatever can be tapped until only the screen below is left.
  bool Leave() {
    engine::Object& canvas = *LayerManager::GetInstance().GetRootCanvas();
    for (int i = 0; i < 200; ++i) {
      Step(10);
      const bool reveals = canvas.Parent()->GetBelow<UIDrawCardSingleView>();
      if (!reveals && LayerManager::GetCurLayerIntent()->LayerType.SameName(LayerType::UI_CommonRootLayer))
        return true;
      for (engine::Button* button : canvas.Parent()->GetAllBelow<engine::Button>())
        if (button->interactable) button->OnClick();
    }
    return false;
  }

  int closed = 0;
};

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
    for (const int pool : {2, kNothingMore}) {  // with lanterns, and one that nobody knows: with cards
      SCOPED_TRACE(std::string(name) + " " + std::to_string(pool));
      Protocol::response1713 reply;
      reply.mutable_shopresult()->mutable_shopdata()->set_shopid(pool);
      for (const int item : items) Add(*reply.mutable_shopresult()->mutable_awards(), item);
      Own(reply.shopresult().awards());
      Protocol::Lv1Msg message;
      message.mutable_fields()->set_cmdid(1713);
      message.set_lv2msg(reply.SerializeAsString());
      ASSERT_TRUE(Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(message.SerializeAsString()));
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

TEST_F(Reveals, WhoIsInAHurryOpensAllAtOnce) {
  AwardResults results;
  for (int i = 0; i < 10; ++i) Add(results, 1001 + i);
  UIDrawCardView& view = Show(results);
  Step(120);
  view.OnSkipClicked();
  view.OnSkipClicked();
  Step(400);
  EXPECT_TRUE(Active(view, "OK"));
  for (const UIDrawCardBoxItem* box : Boxes(view)) EXPECT_TRUE(box->IsNew());
}

}  // namespace
}  // namespace Game
