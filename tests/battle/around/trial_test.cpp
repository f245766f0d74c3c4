/*
 * Runs two screens of the trial mode over a started battle: the layer that lends equipment and
 * items, and the view whose menu button is usable in the player's own turn. Both listen to
 * broadcast messages, so the tests dispatch turn, reconnect and end events and then read the
 * widgets. The interface bundle and the battle's state have to be loaded first, which the
 * fixture's constructor does.
 */
#include "battle/around/ui_battle_trial_mode_custom_items_layer.h"
#include "battle/around/ui_battle_trial_mode_view.h"
#include "tests/battle/battle_stage.h"

namespace Game {
namespace {

class Rehearsal : public BattleStage {
 protected:
  Rehearsal() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
    Singleton<CardModel>::Ref().InitUnActiveCardItem();
    battle.Init(Start());
  }
  static bool IsOn(const char* toggle) { return Find(toggle)->Get<engine::Toggle>()->IsOn(); }
};

TEST_F(Rehearsal, LendsEquipmentAndItems) {
  // Without the layer animation a few frames are enough for the list to be filled, and later for
  // the layer to go.
  LayerManager::SetEnableLayerAnim(false);
  LayerManager::ShowLayer(LayerType::UIBattleTrialModeCustomItems, 148,
                          Bundle().Put(UIBattleTrialModeCustomItemsLayer::FilterTypeKey, 1));
  Step(3);
  EXPECT_EQ(Find("LoopListView")->Get<engine::ListView>()->Count(), 3);  // twelve, five in a row
  EXPECT_FALSE(Find("OKButton")->Get<engine::Button>()->interactable);
  Tap("ItemCard");
  EXPECT_TRUE(IsOn("ItemCard"));
  EXPECT_FALSE(IsOn("EquipCard"));
  EXPECT_EQ(Find("LoopListView")->Get<engine::ListView>()->Count(), 2);  // eight
  // A second tap on the chosen tab has to leave it on, or no tab would be chosen.
  Tap("ItemCard");
  EXPECT_TRUE(IsOn("ItemCard"));
  MessageCenter::DispatchMessage(PVP::RoleEvent::BattleEndEvent);
  Step(2);
  EXPECT_FALSE(Find("LoopListView"));
}

TEST_F(Rehearsal, MenuWorksInMyTurnOnly) {
  auto* view = UIBattleTrialModeView::Load(*LayerManager::GetInstance().GetRootCanvas());
  ASSERT_TRUE(view);
  const auto* button = Find("MenuButton")->Get<engine::Button>();
  EXPECT_FALSE(button->interactable);
  MessageCenter::DispatchMessage(PvpSceneController::PlayMyTurnAnimEvent);
  EXPECT_TRUE(button->interactable);
  MessageCenter::DispatchMessage(BattleReconnectController::ReconnectEvent);
  EXPECT_FALSE(button->interactable) << "the turn may have passed meanwhile";
  view->OnMovePosition(-1);  // from the first place to the last
  view->OnMovePosition(1);
  EXPECT_TRUE(Find("HeroPositionIndicator")->ActiveSelf());
  Step(320);
  EXPECT_FALSE(Find("HeroPositionIndicator")->ActiveSelf());
  MessageCenter::DispatchMessage(PvpSceneController::PlayMyTurnAnimEvent);
  EXPECT_TRUE(button->interactable);
  // The message below carries no team, so the turn must be changed in the model before it goes
  // out.
  battle.SetTurnMe(false);
  MessageCenter::DispatchMessage(PVP::CardEvent::EventTurnEvent);
  EXPECT_FALSE(button->interactable);
}

}  // namespace
}  // namespace Game
