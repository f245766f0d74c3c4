// How card draws are shown for their pictures.

#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "foundation/time_tools.h"
#include "model/offers/shop_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/draws/draw_cards_layer.h"
#include "shop/draws/draw_views.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/doors.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Makes results as if they had been drawn, one piece of each item. The original and the real award
// are filled alike, so neither differs from the other in the pictures.
AwardResults Drawn(std::initializer_list<int> items) {
  AwardResults results;
  for (const int item : items) {
    Protocol::AwardResult& result = *results.Add();
    result.set_awardid(item);
    for (Protocol::AwardMsg* award :
         {result.mutable_award()->mutable_originaward(), result.mutable_award()->mutable_realaward()}) {
      award->mutable_bagitem()->set_itemid(item);
      award->mutable_bagitem()->set_itemnum(1);
    }
  }
  return results;
}

/// Somebody taps one lantern after the other, and greets who steps out.
void TapThem(IUIView* view, float every) {
  // ShowOne passes on the outcome of a search, which may be empty.
  if (!view) return;
  const auto boxes = view->Object().GetAllBelow<UIDrawCardBoxItem>();
  for (size_t i = 0; i < boxes.size(); ++i)
    boxes[i]->Invoke("Tap", 1 + every * static_cast<float>(i), 0,
                     [box = boxes[i]] { box->OnDrawCardClicked(); });
  // The reveal takes no further box from its queue until the screen of a new card has given the
  // turn, so these layers are closed instead of being left to stand.
  view->Invoke("Greet", 5.5f, 3, [] {
    LayerManager::Close(LayerType::UI_Hero_Activating_Prefab);
    LayerManager::Close(LayerType::UI_Equip_Activating_Prefab);
  });
}

void ShowOne(int item) {
  AwardController::ShowSingleDrawCardLayer(Drawn({item}), {66, 1}, false, {});
  // The search begins at the parent of the root canvas, so it also reaches a view that hangs
  // beside the canvas.
  engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  TapThem(canvas->Parent()->GetBelow<UIDrawCardSingleView>(), 0);
}

void ShowTen() {
  // Ten items fill exactly one page, so one round of taps is enough. With a step of 0.2 the delays
  // run from 1 for the first box to 1 + 0.2 * 9 = 2.8 for the tenth.
  TapThem(AwardController::ShowDrawCardsLayer(
              Drawn({1009, 2004, 1012, 1014, 2001, 1002, 2002, 1008, 1010, 2006}), {66, 1}, 2, false, {}),
          0.2f);
}

/// Cards on the table, most of them turned over.
void ShowTable() {
  AwardController::ShowDrawCardsLayer(Drawn({1009, 2004, 1012, 1014, 2001, 1002, 2002, 1008, 1010, 2006}),
                                      false, false, {});
  size_t number = 0;
  // Every fourth card is left as it lies: of ten, numbers 4 and 8 stay and eight are turned.
  // Number 2 is turned as a new card.
  for (UIDrawCardItem* card : LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<UIDrawCardItem>(true))
    if (++number % 4)
      card->Invoke("Tap", 1, 0, [card, is_new = number == 2] { card->PlayDrawCardAnim(is_new); });
}
const ShotOf kTable("UI_Lobby_Basic_DrawCards_Prefab", ShowTable, 3);

/// The pools of a week; with servers they are there already.
void ShowPools(int first) {
  if (!ShotOf::HasServers()) {
    google::protobuf::RepeatedPtrField<Protocol::ShopData> pools;
    for (const int id : {1, 2, 6, 16}) {
      Protocol::ShopData& pool = *pools.Add();
      pool.set_shopid(id);
      // Two days and five hours from now, 190800 seconds, counted from the server time so that the
      // time left is the same whenever the picture is taken.
      if (id == 2) pool.set_endtime(Singleton<TimeTools>::Ref().GetServerTime() + 2 * 86400 + 5 * 3600);
    }
    Singleton<ShopModel>::Ref().Init(pools);
  }
  ShowDraws(first);
}

// One layer in three pictures, which differ in the pool that is shown first. Each of these ids
// must be among those that ShowPools makes.
const ShotOf kPoolShots({{"UI_Lobby_DrawCardLayer_Prefab", [] { ShowPools(2); }},
                         {"UI_Lobby_DrawCardLayer_Prefab.free", [] { ShowPools(16); }},
                         {"UI_Lobby_DrawCardLayer_Prefab.gilded", [] { ShowPools(6); }}});
const ShotOf kReveals({{"UI_Lobby_DrawCard_x1_ItemVFX", [] { ShowOne(1014); }},
                       {"UI_Lobby_DrawCard_x1_ItemVFX.owned", [] { ShowOne(2002); }},
                       {"UI_Lobby_DrawCard_x10_ItemVFX",
                        [] {
                          // The pools go first, because the reveal looks its pool up in ShopModel
                          // when a page is finished.
                          ShowPools(2);
                          ShowTen();
                        }}},
                      8);

}  // namespace

}  // namespace Game
