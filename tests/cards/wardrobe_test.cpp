/*
 * Checks the screens where a player chooses card backs, emojis and his picture, and the collecting
 * model behind them. The first fixture opens the screen without servers and plays their part by
 * calling the model or sending messages itself. The second logs in to running servers and compares
 * what the client shows with what the account there holds. Taps change the choice in the model at
 * once; the shopping tests then wait for the servers to learn of it after the screen is closed or
 * left.
 */
#include <algorithm>
#include <stdexcept>
#include <string>

#include "cards/collecting/ui_buy_options_layer.h"
#include "cards/collecting/ui_collecting_item.h"
#include "cards/collecting_controller.h"
#include "config/cfg_mgr.h"
#include "config/collectable_tables.h"
#include "config/load_config_mgr.h"
#include "engine/ui/button.h"
#include "foundation/message_center.h"
#include "model/cards/collecting_model.h"
#include "model/player/item_model.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "tests/login/login_flow.h"
#include "ui/parts/tab_group.h"

namespace Game {
namespace {

class Wardrobe : public GameStage {
 protected:
  Wardrobe() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    // The model is shared by the whole program, so it is emptied before the screen opens and reads
    // it.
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
    // Tabs are selected by the number of the enum value, so the order of the tabs must match
    // CollectingType.
    Find("Tabs")->Get<UITabGroup>()->SelectTabEntry(static_cast<int>(type));
    Step(3);
  }
  /// The first tile of the list in sight.
  void TapFirst(std::string_view list) {
    // Looks the tile up anew on each call, because a tap may change which tile comes first.
    Find(list)->GetBelow<UICollectingItem>()->OnItemClicked();
    Step(2);
  }
};

TEST_F(Wardrobe, FacesMoveBetweenShelfAndStage) {
  Show(CollectingType::Emoji);
  const int all = Things().Count(CollectingType::Emoji);
  // Two emojis are put on below, and more than two are needed so that the shelf does not run
  // empty.
  ASSERT_GT(all, 2);
  TapFirst("EmojiList");
  TapFirst("EmojiList");
  // Count leaves out what is worn: each tap takes one from the shelf, and taking one off puts it
  // back.
  EXPECT_EQ(Things().Count(CollectingType::Emoji), all - 2);
  const std::vector<int> worn = Things().EmojisInUsing();
  ASSERT_EQ(worn.size(), 2u);
  // Finds the first slot, which holds the first emoji worn, so the second one must be left over.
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
  // The second card back is not owned yet. Tapping it must open the offer and leave the worn one
  // as it is.
  tiles[1]->OnItemClicked();
  Step(2);
  EXPECT_EQ(Things().GetInUsingID(CollectingType::CardBack), worn);
  EXPECT_TRUE(LayerManager::IsOpen(LayerType::UI_BuyOptions_Layer));
  // Collects the labels of the buttons on the layer in their order. A third button, or a different
  // order, would change the string.
  std::string buttons;
  for (const auto* button : Find("UIMainLayer")->GetAllBelow<engine::Button>())
    if (const auto* label = button->Object().GetBelow<engine::Text>()) buttons += label->text + " ";
  EXPECT_EQ(buttons, "去买一些 付款 ") << "the shop sells diamonds, and no wardrobe coins";
  // Bought: the offer closes, and the new one can be worn.
  MessageCenter::DispatchMessage(kCollectableUnlocked, CollectingType::CardBack, 2, 0);
  Step(2);
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::UI_BuyOptions_Layer));
  // Uses the tile pointers from before the offer, so the list must keep its tile objects while the
  // offer opens and closes.
  tiles[1]->OnItemClicked();
  EXPECT_NE(Things().GetInUsingID(CollectingType::CardBack), worn);
}

TEST_F(Wardrobe, WhatOneIsChoosingOutlivesALostConnection) {
  TapFirst("List");
  const int chosenBack = Things().GetInUsingID(CollectingType::CardBack);
  Show(CollectingType::Emoji);
  TapFirst("EmojiList");
  const std::vector<int> faces = Things().EmojisInUsing();
  const std::vector told{6102};  // the server tells everything anew
  // The list names another card back and no emoji at all. While the screen is open, neither may
  // replace what the player has picked.
  Things().Hear(told);
  EXPECT_EQ(Things().GetInUsingID(CollectingType::CardBack), chosenBack);
  EXPECT_EQ(Things().EmojisInUsing(), faces);
  LayerManager::CloseLayer();
  // After closing, the same list counts, and the card back becomes 6102.
  Things().Hear(told);
  EXPECT_EQ(Things().GetInUsingID(CollectingType::CardBack), told[0]) << "he has chosen";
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
  // Only pictures are chosen on this screen. The list must therefore still set the card back,
  // while the picture stays as tapped.
  Things().Parse(std::vector{back});  // the server tells everything anew
  EXPECT_EQ(Things().GetInUsingID(CollectingType::Avatar), chosen);
  EXPECT_EQ(Things().GetInUsingID(CollectingType::CardBack), back);
}

TEST_F(Wardrobe, WhatOneGetsInTheShopIsThereWhenOneIsBack) {
  LayerManager::CloseLayer();
  CollectingController::ShowAvatarLayer();
  Step(3);
  const auto faces = [] { return Find("List")->GetAllBelow<UICollectingItem>(); };
  faces()[2]->OnItemClicked();
  const int chosen = Things().GetInUsingID(CollectingType::Avatar),
            before = Things().Count(CollectingType::Avatar);
  // Any dialog on top will do: the award arrives while the picture screen is covered, and the
  // screen must show it when it is uncovered.
  LayerManager::ShowLayer(LayerType::UI_Rule_Dialog_Prefab, LayerKind::PopUpTapOutside);
  Step(3);
  // Takes the first picture that a player does not own from the start, and awards the item that
  // unlocks it. One more picture must then be counted, without a change of the chosen one.
  for (const auto& [id, face] : Cfg_Portrait_JsonReader::DataInFile()) {
    if (face.defaultPossess) continue;
    Protocol::AwardMsg bought;
    bought.mutable_bagitem()->set_itemid(face.activeItem);
    bought.mutable_bagitem()->set_itemnum(1);
    Singleton<ItemModel>::Ref().ParseAward(bought);
    break;
  }
  LayerManager::CloseLayer();
  Step(3);
  EXPECT_EQ(Things().Count(CollectingType::Avatar), before + 1);
  EXPECT_EQ(Things().GetInUsingID(CollectingType::Avatar), chosen);
}

/// The same with the servers, for a newcomer and his 300 diamonds.
class WardrobeShopping : public LoginFlow {
 protected:
  WardrobeShopping() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  static CollectingModel& Things() { return Singleton<CollectingModel>::Ref(); }
  // Skips inactive tiles, which may still carry an item from earlier use. Throws if none fits, so
  // a test ends with the item's number instead of following a null pointer.
  static UICollectingItem& TileOf(int item) {
    for (UICollectingItem* tile : Find("List")->GetAllBelow<UICollectingItem>())
      if (tile->Object().Active() && tile->ActivateItemID() == item) return *tile;
    throw std::out_of_range("no tile of " + std::to_string(item));
  }
  // Reads the account on the servers' loop, so the test does not look at it while the loop is
  // changing it. The result comes back by value.
  template <class Read>
  auto Theirs(Read read) {
    const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
    return servers.loop.Do([&] { return read(*servers.accounts.Find(me)->player); });
  }
  // Closes whatever lies above the screen, such as layers that show an award. The limit of 20 ends
  // the loop if the screen never appears.
  void CloseDownTo(const LayerType& screen) {
    for (int i = 0; i < 20 && !Shows(screen); ++i) {
      LayerManager::CloseLayer();
      Step(30);
    }
    ASSERT_TRUE(Shows(screen));
  }
  // The earlier messages are dropped first, or the wait for "in " could be satisfied by the
  // previous login. The model is emptied too, so what is worn afterwards must come from the
  // servers.
  void ComeBack() {
    told.clear();
    Singleton<PBNetMgr>::Ref().DisConnect();
    Things().Clear();
    LogIn();
    ASSERT_TRUE(UntilTold("in "));
  }
};

TEST_F(WardrobeShopping, ACardBackIsPaidForOnceAndStillWornTheNextTime) {
  constexpr int kLamp = 6101, kMoon = 6102, kCost = 200;
  const auto wears = [&](int back) {
    return Theirs([&](auto& player) { return std::ranges::count(player.baseinfo().mycollects(), back) > 0; });
  };
  CollectingController::ShowMyCollectingLayer();
  Step(30);
  TileOf(kMoon).OnItemClicked();
  Step(30);
  auto* offer = LayerManager::GetLayer<UIBuyOptionsLayer>(LayerType::UI_BuyOptions_Layer);
  ASSERT_TRUE(offer);
  // Two taps before the answer arrives must cost one price: 300 - 200 leaves 100, both in the
  // client and in the account.
  offer->OnClickOption1();
  offer->OnClickOption1();
  ASSERT_TRUE(Until([] { return !LayerManager::IsOpen(LayerType::UI_BuyOptions_Layer); }));
  Step(30);
  CloseDownTo(LayerType::UI_MyCollecting_Layer);
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetNum(sandbox::kDiamonds), 300 - kCost);
  EXPECT_EQ(Theirs([](auto& player) { return sandbox::Held(player, sandbox::kDiamonds); }), 300 - kCost);

  // Buying does not put the card back on; it takes another tap, and closing the screen sends the
  // choice.
  TileOf(kMoon).OnItemClicked();
  LayerManager::CloseLayer();
  EXPECT_TRUE(Until([&] { return wears(kMoon); }));
  ComeBack();
  EXPECT_EQ(Things().GetInUsingID(CollectingType::CardBack), kMoon);
  // Card back and emojis share one list in the account. Saving a new card back must keep the
  // emojis in it.
  EXPECT_FALSE(Things().EmojisInUsing().empty()) << "nothing else was taken off";

  // What he chooses while the line is broken is told when it has been mended.
  CollectingController::ShowMyCollectingLayer();
  Step(30);
  TileOf(kLamp).OnItemClicked();
  // The line is cut after the tap and before the screen closes, so the choice cannot be sent at
  // that moment and has to wait for the next connection.
  servers.loop.Do([&] { servers.game.CloseAll(); });
  LayerManager::CloseLayer();
  EXPECT_TRUE(Until([&] { return wears(kLamp); }));

  // Nor does he pay twice when the answer was lost.
  constexpr int kLeaf = 6103;
  CollectingController::ShowMyCollectingLayer();
  Step(30);
  TileOf(kLeaf).OnItemClicked();
  Step(30);
  ASSERT_TRUE(LayerManager::IsOpen(LayerType::UI_BuyOptions_Layer));
  // The item is given and the connections are closed in one job of the loop. The offer has to
  // close because the player is found to own the item, not because a payment was answered.
  servers.loop.Do([&] {
    sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId,
                          [](sandbox::Change& change) { change.Give(kLeaf, 1); });
    servers.game.CloseAll();
  });
  EXPECT_TRUE(Until([] { return !LayerManager::IsOpen(LayerType::UI_BuyOptions_Layer); }));
}

TEST_F(WardrobeShopping, APictureIsChosenForGood) {
  CollectingController::ShowAvatarLayer();
  Step(30);
  const int before = Things().GetInUsingID(CollectingType::Avatar);
  int chosen = 0;
  // Ends with the last visible tile that is not the current picture, so choosing it is sure to be
  // a change.
  for (UICollectingItem* tile : Find("List")->GetAllBelow<UICollectingItem>())
    if (tile->Object().Active() && tile->ActivateItemID() != before) chosen = tile->ActivateItemID();
  ASSERT_GT(chosen, 0);
  TileOf(chosen).OnItemClicked();
  LayerManager::CloseLayer();
  EXPECT_TRUE(Until([&] { return Singleton<PlayerModel>::Ref().BaseInfo.avatarID == chosen; }));
  ComeBack();
  EXPECT_EQ(Singleton<PlayerModel>::Ref().BaseInfo.avatarID, chosen);

  // The same when the line breaks as he closes it.
  CollectingController::ShowAvatarLayer();
  Step(30);
  // Goes back to the first picture, so the wait below cannot be met by the value already stored.
  TileOf(before).OnItemClicked();
  servers.loop.Do([&] { servers.game.CloseAll(); });
  LayerManager::CloseLayer();
  EXPECT_TRUE(Until([&] { return Singleton<PlayerModel>::Ref().BaseInfo.avatarID == before; }));

  // And when a battle begins before he has closed it.
  CollectingController::ShowAvatarLayer();
  Step(30);
  TileOf(chosen).OnItemClicked();
  // The layer is not closed by the test here: leaving the home scene alone must be enough to save
  // the picture.
  LayerManager::GetInstance().StoreData("Scene_Home", true);
  EXPECT_TRUE(Until([&] { return Singleton<PlayerModel>::Ref().BaseInfo.avatarID == chosen; }));
}

}  // namespace
}  // namespace Game
