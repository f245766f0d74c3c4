#include "cards/collecting/ui_collecting_item.h"
#include "cards/collecting_controller.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/ui/button.h"
#include "foundation/message_center.h"
#include "model/cards/collecting_model.h"
#include "tests/ui/stage.h"
#include "ui/parts/tab_group.h"

namespace Game {
namespace {

class Wardrobe : public GameStage {
 protected:
  Wardrobe() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Things().Clear();
    CollectingController::ShowMyCollectingLayer();
    Step(3);
  }
  ~Wardrobe() override {
    Things().Clear();
    Singleton<CfgMgr>::Ref().Clear();
  }

  static CollectingModel& Things() { return Singleton<CollectingModel>::Ref(); }
  void Show(CollectingType type) {
    Find("Tabs")->Get<UITabGroup>()->SelectTabEntry(static_cast<int>(type));
    Step(3);
  }
  /// The first tile of the list in sight.
  void TapFirst(std::string_view list) {
    Find(list)->GetBelow<UICollectingItem>()->OnItemClicked();
    Step(2);
  }
};

TEST_F(Wardrobe, FacesMoveBetweenShelfAndStage) {
  Show(CollectingType::Emoji);
  const int all = Things().Count(CollectingType::Emoji);
  ASSERT_GT(all, 2);
  TapFirst("EmojiList");
  TapFirst("EmojiList");
  EXPECT_EQ(Things().Count(CollectingType::Emoji), all - 2);
  const std::vector<int> worn = Things().EmojisInUsing();
  ASSERT_EQ(worn.size(), 2u);
  Find("Slot")->Get<engine::Button>()->OnClick();
  Step(2);
  EXPECT_EQ(Things().EmojisInUsing(), std::vector{worn[1]});
  EXPECT_EQ(Things().Count(CollectingType::Emoji), all - 1);
}

TEST_F(Wardrobe, WhatIsForSaleIsOfferedAndNotWorn) {
  TapFirst("List");
  const int worn = Things().GetInUsingID(CollectingType::CardBack);
  EXPECT_GT(worn, 0);
  const auto tiles = Find("List")->GetAllBelow<UICollectingItem>();
  ASSERT_GT(tiles.size(), 1u);
  tiles[1]->OnItemClicked();
  Step(2);
  EXPECT_EQ(Things().GetInUsingID(CollectingType::CardBack), worn);
  EXPECT_TRUE(LayerManager::IsOpen(LayerType::UI_BuyOptions_Layer));
  // Bought: the offer closes, and the new one can be worn.
  MessageCenter::DispatchMessage(kCollectableUnlocked, CollectingType::CardBack, 2, 0);
  Step(2);
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::UI_BuyOptions_Layer));
  tiles[1]->OnItemClicked();
  EXPECT_NE(Things().GetInUsingID(CollectingType::CardBack), worn);
}

TEST_F(Wardrobe, ThePictureOneIsChoosingOutlivesALostConnection) {
  LayerManager::CloseLayer();
  CollectingController::ShowAvatarLayer();
  Step(3);
  const auto faces = Find("List")->GetAllBelow<UICollectingItem>();
  ASSERT_GT(faces.size(), 2u);
  faces[2]->OnItemClicked();
  const int chosen = Things().GetInUsingID(CollectingType::Avatar);
  ASSERT_GT(chosen, 0);
  const int back = 6101;
  Things().Parse(std::vector{back});  // the server tells everything anew
  EXPECT_EQ(Things().GetInUsingID(CollectingType::Avatar), chosen);
  EXPECT_EQ(Things().GetInUsingID(CollectingType::CardBack), back);
}

}  // namespace
}  // namespace Game
