// How awards are shown for their pictures.

#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/award/award_items.h"
#include "ui/award/choose_award_layers.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Only the item id differs between the four entries of kMoments; CreateCardItem makes the model
// from it, and the layer gets no callback.
void ShowNewCard(int item) {
  AwardController::ShowNewCardActivatingLayer(NewCardActivatingModel::CreateCardItem(item), {});
}

// Pairs of item id and amount. Single things stand next to amounts of 2, 6, 15 and 2500, so one
// picture shows tiles with small and large numbers.
const std::vector<CfgAwardItem> kEverything = {{120600, 2500}, {1003, 1}, {10011, 1}, {120610, 15},
                                               {5003, 6},      {101, 1},  {200, 1},   {6101, 1},
                                               {2003, 2},      {6301, 1}};

// Takes its own copy of the list and moves it into a new AwardModel, so kEverything stays intact
// however often its entry runs. The model is shared, so it can outlive this call together with the
// layer.
void ShowList(std::vector<CfgAwardItem> items) {
  const auto awards = std::make_shared<AwardModel>();
  awards->OverviewItemList = std::move(items);
  AwardController::ShowItemListLayer(awards, "", {});
}

// mutable_bagitem creates the inner message on the first call and returns the same one on the
// second, so id and number end up in one item. The award itself stays owned by the message it came
// from.
void Fill(Protocol::AwardMsg& award, int item, int num) {
  award.mutable_bagitem()->set_itemid(item);
  award.mutable_bagitem()->set_itemnum(num);
}

// Builds three conversions that differ in the card only. For card 1002 the original and the real
// award are both one 1002, while the original turns into 5 of item 120611 and the real one into
// 25.
void ShowConversions() {
  ConvertMsgs conversions;
  for (const int card : {1002, 1004, 2001}) {
    Protocol::ConvertMsg& one = *conversions.Add();
    Fill(*one.mutable_originaward(), card, 1);
    Fill(*one.mutable_realaward(), card, 1);
    Fill(*one.mutable_tooriginaward(), 120611, 5);
    Fill(*one.mutable_torealaward(), 120611, 25);
  }
  AwardController::ShowAwardConvertOverviewLayer(conversions, {});
}

// Turns bare item ids into records with an amount of 1 and the shared award id 301, in the order
// given.
ItemRecords Offers(std::initializer_list<int> items) {
  ItemRecords offers;
  for (const int item : items) {
    Protocol::ItemRecord& offer = *offers.Add();
    offer.set_itemid(item);
    offer.set_itemnum(1);
    offer.set_awardid(301);
    // Add has already counted the new record, so the select ids start at 1: for {1003, 1006, 2003}
    // they are 1, 2 and 3.
    offer.set_awardselectid(offers.size());
  }
  return offers;
}

void ShowMerge() {
  // ResItemNum is static and keeps its value after the layer is gone. The select layer's entry
  // below sets it to 3, so each of the two sets its own number before it shows anything.
  UISelectAwardLayer::ResItemNum = 30;
  const auto awards = std::make_shared<AwardModel>();
  awards->OverviewItemList = {{1003, 2}};
  AwardController::ShowItemMergeLayer(120610, awards, {});
}

void ShowTalentStones(bool big) {
  engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  for (int i = 0; i < 5; ++i) {
    // The first stone that can't be created ends the whole row; those already made stay.
    auto* stone = UxShareManager::CreateShareUI<UICommonTalentStoneItem>(
        big ? UxShareManager::CommonTalentStoneItemBig : UxShareManager::CommonTalentStoneItem, canvas);
    if (!stone) return;
    // Ids run from 5001 to 5005, with 1, 4, 7, 10 and 13 as the second value.
    stone->Init(5001 + i, 3 * i + 1, big);
    // Centres the row: i from 0 to 4 gives x of -480, -240, 0, 240 and 480.
    stone->Object().SetAnchoredPosition({240 * (i - 2), 0});
  }
}

/// Coins on their way to a counter in the upper right corner.
void ShowFlight() {
  BaseLayer* layer = LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::PassingRoot);
  // Without a layer the counter is created with no parent, and the rest goes on as usual.
  engine::Object& counter = engine::Object::Create("Counter", layer ? &layer->Object() : nullptr);
  counter.SetTag("resEndGold");
  counter.SetPosition({6, 4.4f, counter.Position().z});
  auto& flights = Singleton<ResourceAnimController>::Ref();
  // The start takes the depth of the counter, so both ends of the flight lie in one plane. The
  // event is added before Play is called.
  flights.AddEvent(ResourceAnimController::CreateResourceEvent(13, {-2, -1, counter.Position().z}));
  flights.Play(1350, 350);
}

const ShotOf kMoments({{"UI_Hero_Activating_Prefab", [] { ShowNewCard(1003); }},
                       {"UI_Skin_Activating_Prefab", [] { ShowNewCard(10011); }},
                       {"UI_Equip_Activating_Prefab", [] { ShowNewCard(2003); }},
                       {"UI_Item_Activating_Prefab", [] { ShowNewCard(3004); }}},
                      2.5f);
const ShotOf kMerge("UI_Lobby_Basic_ItemMerge_Prefab", ShowMerge, 4.5f);
const ShotOf kOverview(
    "UI_Common_Reward_Overview_Prefab",
    [] {
      std::vector<CfgAwardItem> rewards;
      for (const int item : {120600, 1001, 2003, 120605, 3002, 10031, 5001, 6002, 120601, 1009, 2005, 120607})
        rewards.push_back({item, 2});
      UITools::ShowRewardOverviewDialog(rewards, 5);
    },
    2);
// The first three keys all lead to ShowList, with ten, one and three rewards, so the same layer is
// seen full, with a single tile and with a short row.
const ShotOf kAwards({
    {"UI_Lobby_Basic_ItemList_Prefab", [] { ShowList(kEverything); }},
    {"awards.one", [] { ShowList({{120601, 20}}); }},
    {"awards.few", [] { ShowList({{1003, 1}, {2003, 1}, {120600, 500}}); }},
    {"UI_Lobby_Basic_AwardConvert_Overview_Prefab", ShowConversions},
    {"UI_Lobby_Basic_TalentStone_Prefab", [] { ShowTalentStones(false); }},
    {"UI_Lobby_Basic_TalentStoneBig_Prefab", [] { ShowTalentStones(true); }},
    {"UI_BackAward_Dialog_Prefab",
     [] { LayerManager::ShowLayer(LayerType::BackAwardLayer, LayerKind::PopUpTapOutside); }},
    {"UI_Lobby_Basic_ResIconParent_Prefab", ShowFlight},
    {"UI_Lobby_Basic_SelectItemLayer_Prefab",
     [] { AwardController::ShowSelectItemLayer(Offers({1003, 1006, 2003}), {}); }},
    {"UI_Lobby_Basic_MutilSelectAwardLayer_Prefab",
     [] {
       UISelectAwardLayer::ResItemNum = 3;
       AwardController::ShowSelectAwardLayer(7001, Offers({1001, 1002, 1003, 1004, 1005, 1006, 1007}), {}, {},
                                             "", true, true);
     }},
});

}  // namespace

}  // namespace Game
