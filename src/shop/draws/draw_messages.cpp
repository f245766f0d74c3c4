// What the server tells of card draws, and how drawn cards show themselves, whatever screen is open.

#include "config/shop_tables.h"
#include "foundation/message_center.h"
#include "model/offers/shop_events.h"
#include "model/offers/shop_model.h"
#include "net/from_server.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/draws/draw_views.h"
#include "ui/award/award_controller.h"
#include "ui/parts/resource_anim_controller.h"

namespace Game {

namespace {

void HearPools(const Protocol::response1711& reply) {
  // The model is filled before the message goes out, because the draw screen counts and rebuilds
  // its pages from it while handling the message.
  Singleton<ShopModel>::Ref().Init(reply.shop().drawcards());
  MessageCenter::DispatchMessage(kDrawPoolsChanged);
}
const FromServer kPools(1711, HearPools);

/// What came on top of the cards is in the bag already; it flies to its counter.
void Fly(int event, const Awards& extra) {
  if (extra.empty()) return;
  const auto tell = [extra] { Award(extra).Tell(); };
  ResourceAnimController& flights = Singleton<ResourceAnimController>::Ref();
  flights.AddEventID(event, true);
  // When no flight starts, the notice is given here at once; otherwise it is left to the flight to
  // call. Only the first extra award is handed to the flight, but the notice covers them all.
  if (!flights.Play(extra[0], tell)) tell();
}

void ShowDrawn(int pool, const AwardResults& awards, const Awards& extra) {
  if (awards.empty()) return;
  // Booked before a way of showing is chosen: the callbacks below only tell of the extra, so what
  // the player owns does not hang on a layer being closed.
  Award(extra).Keep();
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(pool);
  // A pool without a row is treated like one with animate 0: the plain layer, and no flight
  // afterwards.
  if (!row || row->animate == 0) {
    AwardController::ShowDrawCardsLayer(awards, true, true, [extra] { Award(extra).Tell(); });
    return;
  }
  constexpr int kOne = 28, kMany = 27;  // events of the resource animation table
  const CfgAwardItem first = extra.empty() ? CfgAwardItem()
                                           : CfgAwardItem{extra[0].originaward().bagitem().itemid(),
                                                          extra[0].originaward().bagitem().itemnum()};
  AwardModel drawn;
  drawn.Init(awards);
  if (drawn.CreateCardAwardDetailList(true).size() <= 1)
    return AwardController::ShowSingleDrawCardLayer(awards, first, true, [extra] { Fly(kOne, extra); });
  // A draw view that is already open takes the new cards in place instead of getting a second
  // layer over it. No callback is passed on this path, so the extra is told right away.
  if (const engine::Ref<UIDrawCardView> view = UIDrawCardView::Current()) {
    view->SetResults(AwardController::OnRefreshAward(awards));
    return Award(extra).Tell();
  }
  AwardController::ShowDrawCardsLayer(awards, first, pool, true, [extra] { Fly(kMany, extra); });
}

void HearDraw(const Protocol::response1713& reply) {
  ShopModel& shop = Singleton<ShopModel>::Ref();
  ++shop.DrawCardTimes;
  const Protocol::ShopResult& result = reply.shopresult();
  Award(result.cost()).Take();
  const int pool = result.shopdata().shopid();
  ShopModel::DrawItemPtr left;
  // An update that succeeds but hands back no item means that the pool is gone. The draw screen
  // answers with a refresh and falls back to its first page if its index no longer exists.
  if (shop.Update(&result.shopdata(), ShopModel::Type::DrawCard, left) && !left)
    MessageCenter::DispatchMessage(kDrawPoolSoldOut);
  MessageCenter::DispatchMessage(kCardsDrawn, pool);
  // Comes last, so that cost, count and pool are settled before cards appear.
  ShowDrawn(pool, result.awards(), reply.backawards());
}
const FromServer kDraw(1713, HearDraw);

}  // namespace

}  // namespace Game
