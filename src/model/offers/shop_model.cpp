/*
 * Joins the server's shop records with their config rows and keeps two stores: the pools of the
 * card draw, filled by Init, and the goods of the general shop, filled by Parse. Purchases then
 * reach them through the two Update methods and SetSellCompleted, which put a changed copy in the
 * place of the old record, so a pointer handed out earlier goes on showing the former state.
 * Expiry, ownership and the pass are asked for at the moment of the call, not stored. The badge at
 * the end adds up the server's marks and what the stores say, and a logout empties both stores.
 */
#include "model/offers/shop_model.h"

#include <algorithm>

#include "config/collectable_tables.h"
#include "config/load_config_mgr.h"
#include "config/shop_tables.h"
#include "config/skin_tables.h"
#include "config/split.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"
#include "model/cards/flash_card_model.h"
#include "model/offers/active_task_model.h"
#include "model/offers/shop_events.h"
#include "model/player/item_model.h"
#include "model/player/player_events.h"
#include "model/player/red_point_events.h"
#include "model/player/red_point_model.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtLogout kForgetShopModel("ShopModel", [] { Singleton<ShopModel>::Ref().Clear(); });

namespace {

constexpr int kLookCoins = Constant::AppearanceItemId;

// The three parts are thrown away; what counts is whether Convert could express the time as
// something still to come.
bool IsOver(int64_t time) {
  int days, hours, minutes;
  return !TimeTools::Convert(time, days, hours, minutes);
}

std::string SmallIcon(int item) {
  const auto* row = Cfg_Item_JsonReader::GetConfig(item);
  return row ? row->icon2 : "";
}

std::string ClassIcon(const CardModel::BaseCard& card) {
  return LoadConfigMgr::GetResourceCode(Constant::Pick(Constant::ImgHeroCardTypePath, card.colorTy));
}

std::string RarityFrame(const CardModel::BaseCard& card) {
  return Format(LoadConfigMgr::GetResourceCode("UI_Lobby_DrawCard_frame"), card.rare);
}

/// One of several records, changed. Who shows the old one keeps it.
template <class T, class Change>
std::shared_ptr<const T> Renew(std::vector<std::shared_ptr<const T>>& list, int T::* id, int wanted,
                               Change change) {
  // Only the first record with this id is renewed, in its old position, and null means that there
  // is none. The change is applied to the copy before it enters the list. The list is not sorted
  // again, so a change must leave Priority and ID alone.
  const auto found = std::ranges::find(list, wanted, [&](const auto& each) { return (*each).*id; });
  if (found == list.end()) return nullptr;
  auto renewed = std::make_shared<T>(**found);
  change(*renewed);
  return *found = renewed;
}

template <class T>
std::shared_ptr<const T> Find(const std::vector<std::shared_ptr<const T>>& list, int T::* id, int wanted) {
  // The member may be any int field of the record, not just its id; the first match wins.
  const auto found = std::ranges::find(list, wanted, [&](const auto& each) { return (*each).*id; });
  return found == list.end() ? nullptr : *found;
}

// Equal priorities fall back to the lower ID, which keeps the order the same from one sort to the
// next although the sort is not stable. Priorities 5, 9, 5 with IDs 3, 8, 1 come out as 8, 1, 3.
constexpr auto kHighestFirst = [](const auto& a, const auto& b) {
  return a->Priority != b->Priority ? a->Priority > b->Priority : a->ID < b->ID;
};

}  // namespace

// ---------------------------------------------------------------- card draws

bool ShopModel::ShopItem::Invalid() const {
  // An EndTime of 0 means no end, so such an item does not expire.
  return EndTime >= 1 && IsOver(EndTime);
}

bool ShopModel::DrawItem::Available(DrawType drawType) const {
  // A multiple draw needs room for all ten. With a limit of 50 and 41 bought, 9 are left: a single
  // draw is possible, a multiple one is not.
  return BuyLimit - BuyCount >= (drawType == DrawType::Multi ? 10 : 1);
}

std::vector<int> ShopModel::DrawItem::GetConvertedAwardNum() {
  std::vector<int> counts;
  for (const int row : LoadConfigMgr::GetGlobalInts("drawOwnedEquipAward")) {
    const auto* award = Cfg_Award_JsonReader::GetConfig(row);
    // A missing award adds a 0 instead of being skipped, so that each count keeps the position of
    // its entry in the config list.
    counts.push_back(award ? award->itemNum1 : 0);
  }
  return counts;
}

std::string ShopModel::DrawItem::ImagePath() const {
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(ID);
  return row ? row->back_icon() : "";
}
std::string ShopModel::DrawItem::TitleImagePath() const {
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(ID);
  return row ? row->icon() : "";
}
std::string ShopModel::DrawItem::ThemeImagePath() const {
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(ID);
  return row ? row->icon1() : "";
}
std::string ShopModel::DrawItem::TipsImagePath() const {
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(ID);
  return row ? row->icon2() : "";
}
std::string ShopModel::DrawItem::Tips() const {
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(ID);
  return row ? row->tips() : "";
}
std::string ShopModel::DrawItem::FeaturedImagePath() const {
  constexpr int kFeatures = 5;
  // Pools of another type get an empty path, even if their row names a picture.
  const auto* row = CardPoolType == kFeatures ? Cfg_DrawShop_JsonReader::GetConfig(ID) : nullptr;
  return row ? row->upCardIcon() : "";
}

void ShopModel::Init(const Repeated<Protocol::ShopData>& drawCards) {
  // The pools are built as new objects; whoever still holds an old one keeps it unchanged.
  drawItems_.clear();
  for (const Protocol::ShopData& data : drawCards) {
    const auto* row = Cfg_DrawShop_JsonReader::GetConfig(data.shopid());
    // Limit, prices and order come from the row, so a pool without one cannot be offered and is
    // left out.
    if (!row) continue;
    auto item = std::make_shared<DrawItem>();
    item->Type = Type::DrawCard;
    item->ID = data.shopid();
    item->BuyCount = data.buycount();
    item->EndTime = data.endtime();
    item->BuyLimit = row->buyLimit;
    item->Priority = row->showPriority;
    item->CardPoolType = row->cardPoolType;
    item->ConsumeItemID = row->singDrawConsumeId;
    item->ConsumeItemNum = row->singDrawConsumeNum;
    item->ConsumeItemIconPath = SmallIcon(row->singDrawConsumeId);
    item->MultiConsumeItemID = row->drawConsumeId;
    item->MultiConsumeItemNum = row->drawConsumeNum;
    item->MultiConsumeItemIconPath = SmallIcon(row->drawConsumeId);
    item->BuyItemId = row->drawItemPriceType;
    item->BuyItemPrice = row->drawItemPrice;
    // The row names items, while rarity and class belong to cards. The item's para1 leads to the
    // card, and an entry that leads to none is skipped, so UpItems may be shorter than the row's
    // list.
    for (const int featured : row->upItems) {
      const auto* thing = Cfg_Item_JsonReader::GetConfig(featured);
      const auto card = thing ? Singleton<CardModel>::Ref().GetBaseCard(thing->para1) : nullptr;
      if (!card) continue;
      item->UpItems.push_back({card->id, featured, thing->avatarIcon,
                               card->ty == CardItemType::HeroCard
                                   ? ClassIcon(*card)
                                   : LoadConfigMgr::GetResourceCode("UI_Common_IconGear"),
                               RarityFrame(*card)});
    }
    drawItems_.push_back(std::move(item));
  }
  // Done once the list is complete, since records are added above without a look at their count or
  // end time.
  RemoveAllInvalid();
  SortDrawItems();
}

ShopModel::DrawItemPtr ShopModel::GetDrawItemAtIndex(int index) const {
  // An index beyond either end gives null, so callers may ask without checking Count() first.
  return index >= 0 && index < Count() ? drawItems_[index] : nullptr;
}
ShopModel::DrawItemPtr ShopModel::GetDrawItemById(int id) const {
  const auto found = std::ranges::find(drawItems_, id, &DrawItem::ID);
  return found == drawItems_.end() ? nullptr : *found;
}
int ShopModel::GetShopItemIndex(int drawShopId) const {
  // No particular pool asked for means the first one, also when the list is empty. An id that is
  // asked for but not there gives -1, so the two cases must be told apart.
  if (drawShopId < 1) return 0;
  const auto found = std::ranges::find(drawItems_, drawShopId, &DrawItem::ID);
  return found == drawItems_.end() ? -1 : static_cast<int>(found - drawItems_.begin());
}

bool ShopModel::Update(const Protocol::ShopData* shopData, Type type, DrawItemPtr& left) {
  // Cleared first, so the caller can tell three outcomes apart: false for an unknown pool, true
  // with a pool for one that goes on, and true with null for one that has just sold out and left
  // the list.
  left = nullptr;
  if (!shopData) return false;
  const auto found = std::ranges::find_if(
      drawItems_, [&](const auto& item) { return item->ID == shopData->shopid() && item->Type == type; });
  if (found == drawItems_.end()) return false;
  // Changed as a copy, because the old pool may still be on show somewhere.
  auto renewed = std::make_shared<DrawItem>(**found);
  renewed->BuyCount = shopData->buycount();
  if (renewed->SellOut()) {
    drawItems_.erase(found);
  } else {
    left = *found = renewed;
  }
  return true;
}

void ShopModel::RemoveAllInvalid() {
  // The end times are held against the clock, so a later call can remove pools that an earlier one
  // kept.
  std::erase_if(drawItems_, [](const auto& item) { return item->SellOut() || item->Invalid(); });
}
void ShopModel::SortDrawItems() {
  std::ranges::sort(drawItems_, kHighestFirst);
}

// ---------------------------------------------------------------- goods

std::string ShopModel::DiscountItem::AwardItem::Name() const {
  const auto* row = Cfg_Item_JsonReader::GetConfig(ItemId);
  return row ? row->itemName() : "";
}

std::string ShopModel::DiscountItem::ImagePath() const {
  const auto* row = Cfg_Discount_JsonReader::GetConfig(ID);
  return row ? row->icon() : "";
}

bool ShopModel::CollectingItem::OwnItem() const {
  return Singleton<ItemModel>::Ref().Contains(ItemId, true);
}
bool ShopModel::CollectingItem::IsLocked() const {
  // The pass is asked for at each call, so the goods unlock as soon as it is paid, without a new
  // Parse.
  return Locked && !Singleton<ActiveTaskModel>::Ref().IsPaid();
}
std::string ShopModel::CollectingItem::Name() const {
  const auto* row = Cfg_Item_JsonReader::GetConfig(ItemId);
  return row ? row->itemName() : "";
}
std::string ShopModel::CollectingItem::SubTitle() const {
  // Param is the id of a card front or of a skin, depending on ItemType. From there the way leads
  // to the card it belongs to, whose name is the subtitle; other kinds have none.
  if (Param < 1) return {};
  if (ItemType == ItemType::FlashCard) {
    const auto* front = Cfg_FlashCard_JsonReader::GetConfig(Param);
    return front ? Singleton<CardModel>::Ref().GetCardName(front->cardId) : "";
  }
  if (ItemType == ItemType::Skin) {
    const auto* skin = Cfg_HeroSkin_JsonReader::GetConfig(Param);
    return skin ? Singleton<CardModel>::Ref().GetCardName(skin->heroId) : "";
  }
  return {};
}

namespace {

/// What an item is and looks like in the shop.
void Picture(ShopModel::CollectingItem& goods) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(goods.ItemId);
  // Without an item row the goods keep their defaults, and Goods then finds no special kind for
  // the price.
  if (!item) return;
  goods.ItemType = item->GetItemType();
  goods.Param = item->para1;
  // The item's own icon is set first as a fallback. The branches below replace it only when they
  // find a picture that suits the kind better.
  goods.IconPath = item->icon;
  if (goods.ItemType == ItemType::FlashCard) {
    std::string front;
    ShopModel::GetFlashCardIconPath(Cfg_FlashCard_JsonReader::GetConfig(item->para1), front,
                                    goods.ExtensionField);
    if (!front.empty()) goods.IconPath = front;
  } else if (goods.ItemType == ItemType::CardBack) {
    if (const auto* back = Cfg_CardBack_JsonReader::GetConfig(item->para1)) goods.IconPath = back->cardBack;
  } else if (goods.ItemType == ItemType::Skin) {
    if (const auto* skin = Cfg_HeroSkin_JsonReader::GetConfig(item->para1)) {
      goods.IconPath = skin->uiem;
      // What ExtensionField holds depends on the kind: for a skin this fixed name, for a card
      // front the related icon that GetFlashCardIconPath delivers.
      goods.ExtensionField = "UI_Lobby_General_Shop_Prefab_28";
    }
  }
}

int At(const std::vector<int>& list, int index) {
  // An index that the server sends may lie outside a row's price list; it then gives 0 instead of
  // a read past the end.
  return index >= 0 && index < static_cast<int>(list.size()) ? list[index] : 0;
}

ShopModel::CollectingItemPtr Goods(const Protocol::GeneralShop& told, bool cardPrices) {
  auto goods = std::make_shared<ShopModel::CollectingItem>();
  goods->Id = told.shopid();
  goods->ItemId = told.bagitem().itemid();
  goods->ItemNum = told.bagitem().itemnum();
  goods->Sellout = told.isbuy();
  goods->BuyTimes = told.buytimes();
  // Must come before the price, which is chosen by the ItemType that this fills in.
  Picture(*goods);
  const auto* row = Cfg_Shop_JsonReader::GetConfig(goods->Id);
  // Goods unknown to the table stay in the list with their item and count, but without currency,
  // limit or price.
  if (!row) return goods;
  goods->ConsumeId = row->buyNeedItemId;
  goods->ConsumeIconPath = SmallIcon(goods->ConsumeId);
  goods->BuyTimesLimit = row->buyTimesLimit;
  goods->CheckItemType = row->hideIfItemTypeFull;
  goods->Locked = row->goldPassExclusive == 1;
  // Three ways to a price. A targeted card costs the dust price for each piece in the card shop,
  // so 3 pieces at 20 make 60, and the first common price elsewhere. A battle item has one price
  // for all. The rest take the entry at the server's index from the special or the common list:
  // index 1 of 100, 80 is 80.
  if (goods->ItemType == ItemType::TargetedCard)
    goods->Price = cardPrices ? LoadConfigMgr::GetGlobalInt("cardShopDustPrice") * goods->ItemNum
                              : At(row->commonBuyNums, 0);
  else if (goods->ItemType == ItemType::Battle)
    goods->Price = LoadConfigMgr::GetGlobalInt("battleItemPrice");
  else
    goods->Price = At(told.special() ? row->specialBuyNums : row->commonBuyNums, told.index());
  return goods;
}

ShopModel::DiscountItemPtr Gift(const Protocol::ShopData& told, const Cfg_Discount_JsonData& row) {
  auto gift = std::make_shared<ShopModel::DiscountItem>();
  gift->ID = told.shopid();
  gift->BuyCount = told.buycount();
  gift->EndTime = told.endtime();
  gift->BuyLimit = row.buyLimit;
  gift->Priority = row.showPriority;
  gift->DiscountType = row.discountType;
  gift->BuyType = row.buyType;
  gift->BuyParam = row.buyParam;
  gift->Rate = row.showMultiple;
  // Only the first award of the list is shown: "12;13" leads to row 12. Text that is no number
  // becomes 0.
  const auto pieces = Split(row.award, ';');
  const auto* award =
      pieces.empty() ? nullptr : Cfg_Award_JsonReader::GetConfig(ParseInt(pieces[0]).value_or(0));
  // The gift is still offered when its award has no row; it just shows no contents.
  if (!award) return gift;
  const std::pair<int, int> contents[] = {{award->itemId1, award->itemNum1},
                                          {award->itemId2, award->itemNum2},
                                          {award->itemId3, award->itemNum3}};
  // Empty slots and kinds that cannot be shown give null and are passed over, so Awards holds
  // between none and three entries.
  for (const auto& [item, num] : contents)
    if (auto thing = ShopModel::FormatDiscountAwardItem(item, num)) gift->Awards.push_back(std::move(thing));
  return gift;
}

ShopModel::CollectingItemPtr Look(const Protocol::ShopData& told, const Cfg_Discount_JsonData& row) {
  auto look = std::make_shared<ShopModel::CollectingItem>();
  look->Id = told.shopid();
  look->BuyTimes = told.buycount();
  look->Price = row.buyParam;
  const int currency = CurrencyOfOffer(row.buyType);
  look->ConsumeId = currency ? currency : Constant::CoinItemId;  // no look is sold for money
  look->ConsumeIconPath = SmallIcon(look->ConsumeId);
  // Here the text is read as one number and not split, unlike that of a gift.
  const auto* award = Cfg_Award_JsonReader::GetConfig(ParseInt(row.award).value_or(0));
  // Without an item the look keeps its price and currency, but has nothing to show or to be owned.
  if (!award || award->itemId1 <= 0) return look;
  look->ItemId = award->itemId1;
  look->ItemNum = award->itemNum1;
  Picture(*look);
  return look;
}

}  // namespace

void ShopModel::GetFlashCardIconPath(const Cfg_FlashCard_JsonData* row, std::string& icon,
                                     std::string& related) {
  // Both are emptied first, so a missing row or card leaves no picture from an earlier call.
  icon.clear();
  related.clear();
  const auto card = row ? Singleton<CardModel>::Ref().GetBaseCard(row->cardId) : nullptr;
  if (!card) return;
  // A hero's front is chosen by the colour of the card, that of equipment and battle items by a
  // fixed word. The related picture comes from the hero's skin or from the item's icon.
  if (card->ty == CardItemType::HeroCard) {
    icon = FlashCardModel::SmallCardFront(card->colorTy, row->order);
    if (const auto* skin = Cfg_HeroSkin_JsonReader::Find(0, card->id)) related = skin->battleSettlementIcon;
  } else {
    const bool equip = card->ty == CardItemType::EquipCard;
    icon = FlashCardModel::CardFront(equip ? "Equip" : "Item", row->order, "Small");
    // Equipment and battle items are each looked up by their own config id, so the card's kind
    // must decide which search is used.
    const auto* item = equip ? Cfg_Item_JsonReader::GetItemDataFromEquipCfgId(card->id)
                             : Cfg_Item_JsonReader::GetItemDataFromBattleItemCfgId(card->id);
    if (item) related = item->icon;
  }
}

ShopModel::DiscountItem::Award ShopModel::FormatDiscountAwardItem(int itemId, int itemNum) {
  const auto* item = itemId > 0 ? Cfg_Item_JsonReader::GetConfig(itemId) : nullptr;
  if (!item) return nullptr;
  const ::Game::ItemType kind = item->GetItemType();
  // For a hero, equipment or battle item para1 is the card itself. For a skin it is the skin's id,
  // and the hero's card takes its place below.
  int card_id = item->para1;
  const Cfg_HeroSkin_JsonData* skin = nullptr;
  switch (kind) {
    // These kinds have no card behind them: the item's icon and the given number are enough.
    case ItemType::Coin:
    case ItemType::TargetedCard:
    case ItemType::BlindBox:
    case ItemType::MiniDrawBox:
    case ItemType::ItemPack: {
      auto thing = std::make_shared<DiscountItem::AwardItem>();
      thing->ItemId = itemId;
      thing->ItemNum = itemNum;
      thing->ItemType = kind;
      thing->IconPath = item->icon;
      return thing;
    }
    case ItemType::Skin:
      skin = Cfg_HeroSkin_JsonReader::GetConfig(item->para1);
      if (!skin) return nullptr;
      card_id = skin->heroId;
      break;
    case ItemType::Hero:
    case ItemType::Equip:
    case ItemType::Battle:
      break;
    default:
      // Other kinds are not shown among a gift's contents, and Gift skips the null.
      return nullptr;
  }
  const auto card = Singleton<CardModel>::Ref().GetBaseCard(card_id);
  if (!card) return nullptr;
  auto thing = std::make_shared<DiscountItem::CardAwardItem>();
  thing->ID = card->id;
  thing->ItemId = itemId;
  // One piece, whatever number the award names; itemNum counts only for the kinds without a card.
  thing->ItemNum = 1;
  thing->ItemType = kind;
  thing->IconPath = item->avatarIcon;
  thing->RarityIconPath = RarityFrame(*card);
  // The id that goes with the kind: the skin's own, ten times the card's for a hero, so 101
  // becomes 1010, and otherwise the card's.
  thing->Param = skin ? skin->id : kind == ItemType::Hero ? card->id * 10 : card->id;
  thing->TypeIconPath = kind == ItemType::Equip    ? LoadConfigMgr::GetResourceCode("UI_Common_IconGear")
                        : kind == ItemType::Battle ? LoadConfigMgr::GetResourceCode("UI_Common_IconTool")
                                                   : ClassIcon(*card);
  if (skin) thing->ExtensionField = skin->uiem;
  return thing;
}

bool ShopModel::CheckItem(int shopId) {
  const auto* row = Cfg_Shop_JsonReader::GetConfig(shopId);
  // Goods without a row or without a kind to watch are always let through.
  if (!row || row->hideIfItemTypeFull <= 0) return true;
  const auto kind = static_cast<ItemType>(row->hideIfItemTypeFull);
  // True while something of the kind is still missing: with 12 in the table, 11 owned lets the
  // goods stay and 12 hides them.
  return Singleton<ItemModel>::Ref().GetTotalNumByItemType(kind) <
         Cfg_Item_JsonReader::GetItemCountByType(kind, true);
}

// ---------------------------------------------------------------- the shop

const ShopModel::GeneralShop& ShopModel::Parse(const Protocol::response1741& reply) {
  // Each reply replaces the whole shop, so nothing may remain from the one before. The reference
  // returned is to this store and shows later changes too.
  shop_ = {};
  shop_.NextFreshTime = reply.nextfreshtime();
  shop_.TimeLimitedNextFreshTime = reply.limittimenextfreshtime();
  shop_.CollectionNextFreshTime = reply.collectionnextfreshtime();
  shop_.ExchangeNextFreshTime = reply.rainbownextfreshtime();
  shop_.FirstRechargeIds.assign(reply.firstchargeids().begin(), reply.firstchargeids().end());
  for (const auto& told : reply.cardshops()) shop_.CardItems.push_back(Goods(told, true));
  for (const auto& told : reply.discounts()) {
    const auto* row = told.shopid() >= 1 ? Cfg_Discount_JsonReader::GetConfig(told.shopid()) : nullptr;
    // Gifts bought up to their limit do not enter the list, and neither do rows of the type kLook.
    if (row && told.buycount() < row->buyLimit && row->discountType != row->kLook)
      shop_.DiscountItems.push_back(Gift(told, *row));
  }
  std::ranges::sort(shop_.DiscountItems, kHighestFirst);
  // Unlike the gifts, the looks are not sorted and keep the server's order.
  for (const auto& told : reply.limittimeshop()) {
    const auto* row = told.shopid() >= 1 ? Cfg_Discount_JsonReader::GetConfig(told.shopid()) : nullptr;
    if (row && told.buycount() < row->buyLimit) shop_.TimeLimitedAppearanceItems.push_back(Look(told, *row));
  }
  // Checked before the goods are built: collection goods whose kind the player owns in full do not
  // appear at all. The exchange below has no such check.
  for (const auto& told : reply.collectionshops())
    if (CheckItem(told.shopid())) shop_.CollectingItems.push_back(Goods(told, false));
  for (const auto& told : reply.rainbowshops()) shop_.ExchangeItems.push_back(Goods(told, false));
  return shop_;
}

bool ShopModel::Update(const Protocol::ShopData* shopData, Type type) {
  if (!shopData) return false;
  const int id = shopData->shopid(), count = shopData->buycount();
  switch (type) {
    case Type::Collection:
      // A bought piece leaves the collection altogether, whatever its count; true means that it
      // was there.
      return std::erase_if(shop_.CollectingItems, [&](const auto& goods) { return goods->Id == id; }) > 0;
    case Type::TimeLimitedAppearance:
      return Renew(shop_.TimeLimitedAppearanceItems, &CollectingItem::Id, id, [&](CollectingItem& look) {
               look.BuyTimes = count;
               // One purchase is enough to close a look, without regard to the count.
               look.Sellout = true;
             }) != nullptr;
    case Type::Discount: {
      const auto gift = Renew<DiscountItem>(shop_.DiscountItems, &DiscountItem::ID, id,
                                            [&](DiscountItem& each) { each.BuyCount = count; });
      // Renew returned the very pointer that now stands in the list, so comparing pointers finds
      // it. The caller still gets true, as the gift was known.
      if (gift && gift->SellOut()) std::erase(shop_.DiscountItems, gift);
      return gift != nullptr;
    }
    default:
      // Other types change nothing here; the pools of the card draw have their own Update.
      return false;
  }
}

ShopModel::CollectingItemPtr ShopModel::SetSellCompleted(int shopId, int buyTimes) {
  // The three lists are tried in turn and the first one that knows the id takes the purchase. Null
  // means that none does. A card is sold out after one purchase.
  if (auto card = Renew(shop_.CardItems, &CollectingItem::Id, shopId, [&](CollectingItem& goods) {
        goods.BuyTimes = buyTimes;
        goods.Sellout = true;
      }))
    return card;
  if (auto look = Renew(shop_.CollectingItems, &CollectingItem::Id, shopId, [&](CollectingItem& goods) {
        goods.BuyTimes = buyTimes;
        // With a limit the count decides: of 3, the second purchase leaves it open and the third
        // closes it. Without one, CheckItem decides by what the player owns now, so the new item
        // must have reached ItemModel before this runs.
        goods.Sellout = goods.BuyTimesLimit > 0 ? buyTimes >= goods.BuyTimesLimit : !CheckItem(shopId);
      }))
    return look;
  return Renew(shop_.ExchangeItems, &CollectingItem::Id, shopId, [&](CollectingItem& goods) {
    goods.BuyTimes = buyTimes;
    goods.Sellout = !goods.Available();
  });
}

void ShopModel::AddRecharge(int id) {
  // Kept free of duplicates, since a recharge can be reported more than once.
  if (!Contains(shop_.FirstRechargeIds, id)) shop_.FirstRechargeIds.push_back(id);
}

bool ShopModel::GeneralShop::ContainsFirstRecharge(int rechargeItemId) const {
  // Compared by what the ids map to, not by the ids themselves: two recharges with the same
  // RechargeItemID count as one.
  return std::ranges::any_of(FirstRechargeIds,
                             [&](int id) { return RechargeItemID(id) == RechargeItemID(rechargeItemId); });
}
ShopModel::CollectingItemPtr ShopModel::GeneralShop::FindCardItem(int id) const {
  return Find(CardItems, &CollectingItem::Id, id);
}
ShopModel::CollectingItemPtr ShopModel::GeneralShop::FindExchangeItem(int id) const {
  return Find(ExchangeItems, &CollectingItem::Id, id);
}
ShopModel::DiscountItemPtr ShopModel::GeneralShop::FindDiscountItem(int id) const {
  return Find<DiscountItem>(DiscountItems, &DiscountItem::ID, id);
}
ShopModel::DiscountItemPtr ShopModel::GeneralShop::FreeItem() const {
  return Find(DiscountItems, &DiscountItem::DiscountType, Cfg_Discount_JsonData::kLook);
}

bool ShopModel::GeneralShop::Exists(ShopType shopType) const {
  switch (shopType) {
    case ShopType::Discount:
      return std::ranges::any_of(DiscountItems, [](const auto& gift) { return !gift->SellOut(); });
    case ShopType::TimeLimitedAppearance:
      // A look that the player already owns is no reason to show the tab, even if it is not sold
      // out.
      return std::ranges::any_of(TimeLimitedAppearanceItems,
                                 [](const auto& look) { return !look->Sellout && !look->OwnItem(); });
    case ShopType::Card:
      // For cards and exchange any goods will do, sold out or not, whereas the other lists need
      // something that can still be had.
      return !CardItems.empty();
    case ShopType::Exchange:
      return !ExchangeItems.empty();
    case ShopType::Collection:
      return std::ranges::any_of(CollectingItems, [](const auto& goods) { return !goods->Sellout; });
    case ShopType::Currency:
      return true;
  }
  // Reached only by a value outside the cases above.
  return false;
}

bool ShopModel::GeneralShop::ExistsFreeCard() const {
  // A price of 0 is what marks a card as free, and it must still be available.
  return std::ranges::any_of(CardItems,
                             [](const auto& card) { return card->Price == 0 && card->Available(); });
}
bool ShopModel::GeneralShop::IsUnActive(int consumeId) {
  // Goods priced in this currency count as inactive while the player has no entry for it in
  // ItemModel. GetCollectShopRedPointNum applies the same test to its marks.
  return consumeId == kLookCoins && !Singleton<ItemModel>::Ref().GetItem(kLookCoins);
}

bool ShopModel::GeneralShop::DiscountExpired() const {
  // Each gift has its own end, so a single one that is over makes the list due for renewal. The
  // other lists have one refresh time for all their goods.
  return std::ranges::any_of(DiscountItems, [](const auto& gift) { return gift->Invalid(); });
}
bool ShopModel::GeneralShop::CardExpired() const {
  return IsOver(NextFreshTime);
}
bool ShopModel::GeneralShop::CollectionExpired() const {
  return IsOver(CollectionNextFreshTime);
}
bool ShopModel::GeneralShop::TimeLimitedAppearanceExpired() const {
  return IsOver(TimeLimitedNextFreshTime);
}
bool ShopModel::GeneralShop::ExchangeExpired() const {
  return IsOver(ExchangeNextFreshTime);
}

// ---------------------------------------------------------------- red points

int ShopModel::GetTimeLimitedAppearanceRedPointNum() const {
  const int marked = Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(RedPosType::LimitTime);
  const auto owned = std::ranges::count_if(shop_.TimeLimitedAppearanceItems, [](const auto& look) {
    return look->Available() && look->OwnItem();
  });
  // Looks that are still on sale but already owned should raise no mark: 3 marked and 1 owned
  // leave 2. The marks need not include the owned looks, hence the floor at 0.
  return std::max(0, marked - static_cast<int>(owned));
}

int ShopModel::GetCollectShopRedPointNum() const {
  const std::vector<int> marked =
      Singleton<RedPointModel>::Ref().GetRedPosListFromType(RedPosType::CollectionShop);
  // With the currency at hand all marks count. Without it, goods that cost it are left out: of
  // three marked, one of them priced in it, 2 remain. A mark whose goods have no row still counts.
  if (Singleton<ItemModel>::Ref().GetItem(kLookCoins)) return static_cast<int>(marked.size());
  return static_cast<int>(std::ranges::count_if(marked, [](int id) {
    const auto* row = Cfg_Shop_JsonReader::GetConfig(id);
    return !row || row->buyNeedItemId != kLookCoins;
  }));
}

static const RedPointLeaf kWaitsInTheShop(
    RedPointConst::shop,
    [] {
      const ShopModel& shop = Singleton<ShopModel>::Ref();
      // Looks and collection go through the shop's own methods, which leave out what is owned or
      // cannot be paid for. The other three take the server's marks as they are.
      int fresh = shop.GetTimeLimitedAppearanceRedPointNum() + shop.GetCollectShopRedPointNum();
      for (const RedPosType type : {RedPosType::CardShop, RedPosType::DiscountShop, RedPosType::Radinbow})
        fresh += Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(type);
      // Something free changes the style of the badge and adds 1, so it shows even when nothing
      // else is marked: 0 becomes 1 and 3 becomes 4.
      return shop.ExistsFree() ? RedPoint{RedPointType::GreenImgAndFreeFont, fresh + 1}
                               : RedPoint{RedPointType::Img, fresh};
    },
    kMarksChanged, kEntriesChanged, kShopMarksChanged, kGoodsBought, kAppearanceCounts);

void ShopModel::Clear() {
  // Pools and goods that others still hold live on through their shared pointers, but a reference
  // that Parse returned now shows an empty shop.
  drawItems_.clear();
  shop_ = {};
}

}  // namespace Game
