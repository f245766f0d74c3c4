/*
 * Opens the shop in named states for ShotOf. Each entry of the table at the end goes through Open,
 * which fills the shop's model with an invented reply if there are no servers and then shows the
 * shop. At and Ask build on this: they look up the shop's layer and, after a delay of 0.4, scroll
 * to an area or press the buy button of one tile. The dialogs therefore come from the same click
 * handlers as in play.
 */
#include <memory>
#include <string>

#include "cards/collecting_controller.h"
#include "config/item_tables.h"
#include "config/shop_tables.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/shop_controller.h"
#include "shop/ui_general_shop_view.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

/// Some of everything, as a server would tell it.
void FillShop() {
  Protocol::response1741 told;
  // The times below are seconds added to the server's clock: 20520 is 5 hours 42 minutes, 360000
  // is 100 hours.
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  told.set_nextfreshtime(now + 20520);
  told.set_collectionnextfreshtime(now + 20520);
  told.set_rainbownextfreshtime(now + 360000);
  told.set_limittimenextfreshtime(now + 190000);
  told.add_firstchargeids(4);
  // The index wraps round the row's awards, so each number fits: with three awards, index 7 gives
  // 7 % 3 = 1, the second award. A missing row or one without awards leaves index 0 and no bag
  // item.
  const auto put = [](Protocol::GeneralShop& place, int id, int index) {
    const auto* row = Cfg_Shop_JsonReader::GetConfig(id);
    const auto* award =
        row && !row->commonAwardIds.empty()
            ? Cfg_Award_JsonReader::GetConfig(row->commonAwardIds[index % row->commonAwardIds.size()])
            : nullptr;
    place.set_shopid(id);
    place.set_index(row && !row->commonAwardIds.empty() ? index % static_cast<int>(row->commonAwardIds.size())
                                                        : 0);
    // The comma joins both calls into one statement, so the `if` guards the number as well as the
    // id.
    if (award)
      place.mutable_bagitem()->set_itemid(award->itemId1),
          place.mutable_bagitem()->set_itemnum(award->itemNum1);
  };
  // Rows of type 1 go to the cards and type 2 to the collection; every other type ends up among
  // the rainbow goods. The id also serves as the index, which varies the award from row to row.
  for (const auto& [id, row] : Cfg_Shop_JsonReader::DataInFile()) {
    auto& place = row.shopType == 1   ? *told.add_cardshops()
                  : row.shopType == 2 ? *told.add_collectionshops()
                                      : *told.add_rainbowshops();
    put(place, id, id);
    // Two ids are told as bought, so that the bought look turns up beside the usual one.
    place.set_isbuy(id == 3 || id == 203);
    place.set_buytimes(place.isbuy() ? 1 : 0);
  }
  for (const auto& [id, row] : Cfg_Discount_JsonReader::DataInFile()) {
    Protocol::ShopData& offer =
        row.discountType == row.kLook ? *told.add_limittimeshop() : *told.add_discounts();
    offer.set_shopid(id);
    offer.set_endtime(now + 500000);
  }
  // The model must be filled before ShowShop runs, which is why Open calls this first.
  Singleton<ShopModel>::Ref().Parse(told);
  Singleton<PlayerModel>::Ref().functionSweitchMap["crystalExtractPurchaseSwitch"] = 2;
}

void Open() {
  if (!ShotOf::HasServers()) FillShop();
  ShowShop();
}

/// The shop, scrolled to one of its areas.
ShotOf::Open At(UIGeneralShopView::NavigationType area) {
  // The area is captured by value, because the opening runs long after At has returned.
  return [area] {
    Open();
    if (auto* shop = LayerManager::GetLayer<UIGeneralShopView>(LayerType::ShopLayer))
      shop->Invoke("shot", 0.4f, 0, [shop, area] { shop->OnNavigationTo(static_cast<int>(area)); });
  };
}

/// The purchase dialog of the first such goods.
template <class Tile>
ShotOf::Open Ask(int place) {
  // `place` counts from 0 among the tiles of this type below the shop, in the order in which
  // GetAllBelow gives them.
  return [place] {
    Open();
    auto* shop = LayerManager::GetLayer<UIGeneralShopView>(LayerType::ShopLayer);
    if (!shop) return;
    shop->Invoke("shot", 0.4f, 0, [shop, place] {
      const auto tiles = shop->Object().GetAllBelow<Tile>();
      // With fewer tiles than asked for, nothing is clicked and the shop stays as it is.
      if (place < static_cast<int>(tiles.size())) tiles[place]->OnBuyClicked();
    });
  };
}

// One tile type can lead to several entries: the collecting tiles 2 and 0 give the plain purchase
// dialog and its `.look` variant. A change in the order of the goods changes which dialog an entry
// shows.
const ShotOf kShop({{"UI_Lobby_Shop_Prefab", Open},
                    {"UI_Lobby_Shop_Card_Buy_Confirm_Prefab", Ask<UIShopCardItem>(0)},
                    {"UI_Lobby_Shop_MultiItems_Buy_Confirm_Prefab", Ask<UIGeneralShopDiscountItem>(1)},
                    {"shop.exchange.ticket", Ask<UIShopExchangeItem>(0)},
                    {"shop.exchange.hero", Ask<UIShopExchangeItem>(1)},
                    {"shop.glitter", Ask<UIShopCardItem>(7)},
                    {"UI_Lobby_Shop_Buy_Confirm_Prefab", Ask<UIShopCollectingItem>(2)},
                    {"UI_Lobby_Shop_Buy_Confirm_Prefab.look", Ask<UIShopCollectingItem>(0)},
                    {"UI_Lobby_Shop_Something_Buy_Confirm_Prefab", Ask<UIShopMagicLimbecItem>(0)},
                    {"UI_Lobby_Shop_Prefab.cards", At(UIGeneralShopView::NavigationType::Card)},
                    {"UI_Lobby_Shop_Prefab.wardrobe", At(UIGeneralShopView::NavigationType::Collection)},
                    {"UI_Lobby_Shop_Prefab.exchange", At(UIGeneralShopView::NavigationType::Exchange)},
                    {"UI_Lobby_Shop_Prefab.treasury", At(UIGeneralShopView::NavigationType::Currency)}},
                   2);

}  // namespace
}  // namespace Game
