/*
 * Fills the tiles of three shops and takes a click on them through to a purchase. SetItem clears a
 * tile and fills it from shared goods; a click builds the dialog's data from the same goods and
 * hands over an action that is tied to the tile and to what it showed. When that action runs, the
 * balance is checked, and then either a request or event goes out or the shortage is told. The
 * tiles for cards and for the exchange change their look after a purchase through OnBuySucceeded,
 * not at the click.
 */
#include "shop/goods_items.h"

#include <algorithm>
#include <array>

#include "cards/card_controller.h"
#include "cards/collecting_controller.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "model/cards/skin_model.h"
#include "model/offers/active_task_model.h"
#include "model/offers/activity_model.h"
#include "model/player/item_model.h"
#include "model/player/red_point_model.h"
#include "model/player/reports.h"
#include "shop/active_task_controller.h"
#include "shop/shop_controller.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UIShopCardItem)
DESCRIBED(UIShopCollectingItem)
DESCRIBED(UIShopExchangeItem)

namespace {

std::string Ui(std::string_view key) {
  return LanguageMgr::LanguageUI(key);
}

// An empty tile is never marked, and -1 is the answer for goods without a mark.
bool IsMarked(RedPosType type, const ShopModel::CollectingItemPtr& goods) {
  return goods && Singleton<RedPointModel>::Ref().GetRedPosDataTypeFromID(type, goods->Id) != -1;
}

// Builds a fresh object with each call, so the callers may overwrite fields for their own dialog:
// the card tile puts in the reduced price, the wardrobe its subtitle and description. An item
// without a row in the table gets an empty description.
std::shared_ptr<BuyInfoModel> InfoOf(const ShopModel::CollectingItem& goods) {
  const auto* row = Cfg_Item_JsonReader::GetConfig(goods.ItemId);
  auto info = std::make_shared<BuyInfoModel>();
  info->Type = goods.ItemType;
  info->ItemID = goods.ItemId;
  // A hero is tried out in his own costume.
  info->Param = goods.ItemType == ItemType::Hero ? SkinModel::GetCfgSkinID(0, goods.Param) : goods.Param;
  info->Name = goods.Name();
  info->SubTitle = goods.SubTitle();
  info->Description = row ? row->itemDesc() : "";
  info->IconPath = goods.IconPath;
  info->ConsumeID = goods.ConsumeId;
  info->ConsumeNum = goods.Price;
  info->ConsumeIconPath = goods.ConsumeIconPath;
  return info;
}

/// What a dialog shows of goods that are no card.
std::vector<ShopModel::DiscountItem::Award> ContentOf(const ShopModel::CollectingItem& goods) {
  // If no card can be formed, the plain entry below is used instead, so the dialog has exactly one
  // entry either way.
  if (!IsPlainGoods(goods.ItemType, goods.ItemId))
    if (auto card = ShopModel::FormatDiscountAwardItem(goods.ItemId, goods.ItemNum)) return {card};
  auto thing = std::make_shared<ShopModel::DiscountItem::AwardItem>();
  thing->ItemType = goods.ItemType;
  thing->ItemId = goods.ItemId;
  thing->ItemNum = goods.ItemNum;
  thing->IconPath = goods.IconPath;
  return {thing};
}

// A choice of 0 goes along with goods that leave nothing to pick.
void Request(int goods, int choice, Constant::EnumAnimType shown) {
  Singleton<ShopController>::Ref().OnReq1742(goods, choice, static_cast<int>(shown));
}

/// He picks one of what the goods offer, and gets that. `count` -1: it is a present.
void ChooseOne(engine::Owner owner, const ShopModel::CollectingItem& goods, int count,
               Constant::EnumAnimType shown) {
  // The choice comes later, when the goods behind the reference may be gone, so the id is copied
  // out. If the owner has died by then, nothing is requested.
  AwardController::ShowTargetedChoice(goods.ItemId, count, [owner, id = goods.Id, shown](int choice) {
    if (!owner.Died()) Request(id, choice, shown);
  });
}

/// What the card shop draws by its icon, and sells with the dialog of parcels; all else there is a card.
bool HasOnlyAnIcon(const ShopModel::CollectingItem& goods) {
  // Fill and OnBuyClicked both ask this, which keeps the look of a tile and its dialog in step. An
  // active task is drawn by its icon too, but is tested for separately in Fill and keeps the card
  // dialog.
  return goods.ItemType == ItemType::TargetedCard || goods.ItemType == ItemType::MiniDrawBox ||
         goods.ItemId == Constant::DrawCardAdvancedKeyItemId ||
         goods.ItemId == Constant::CardPoolTicketItemId;
}

// Ties a purchase to what the tile showed when it was asked for. Id, item and price are compared,
// not pointers, because a tile may be given a new object for the same goods: OnBuySucceeded does
// so. If the price went from 300 to 250 while the dialog was open, the test fails. The tile must
// hold goods when this is called, as the goods are read without a check.
template <class Tile>
Action BoughtThrough(Tile* asks, std::function<void(Tile&)> buy) {
  return Game::BoughtThrough<Tile>(
      asks,
      [goods = asks->Item()](const Tile& tile) {
        const auto& shown = tile.Item();
        return shown && shown->Id == goods->Id && shown->ItemId == goods->ItemId &&
               shown->Price == goods->Price;
      },
      std::move(buy));
}

void TellShortage(int item) {
  const auto* row = Cfg_Item_JsonReader::GetConfig(item);
  ToastManage::MakeUIText(Format(Ui("common_item_not_enough"), row ? row->itemName() : ""));
}

void ShowTips(int item) {
  if (const auto* row = Cfg_Item_JsonReader::GetConfig(item))
    UITools::ShowItemTips(row->itemName(), row->itemDesc());
}

}  // namespace

// Where a click on a locked card ends. The dialog leads to the battle pass, and no purchase of the
// card is requested.
void OfferTicket(engine::Owner asks) {
  UITools::ShowConfirm(Ui("system_1"), Ui("UI_Lobby_General_Shop_Prefab_24"), Ui("system_11"),
                       Owned(std::move(asks), [] {
                         constexpr int kToTheTicket = 213;
                         ActiveTaskController::ShowBattlePassBuyToast();
                         ReportStep(kToTheTicket);
                       }));
}

// ---------------------------------------------------------------- cards

void UIShopCardItem::Awake() {
  // A percentage of the price; 100 leaves it as it is.
  discount_ = LoadConfigMgr::GetGlobalInt("distillerMagicDustDiscount", 100);
}

void UIShopCardItem::OnDestroy() {
  // The card is a shared part on loan from UxShareManager, so it is handed back instead of being
  // left to go with the tile.
  if (card_) card_->DoRecycle();
  card_ = nullptr;
}

// Null is allowed and leaves an empty tile. Reset comes first, since Fill may put a new card into
// card_ and the former one has to be handed back before that.
void UIShopCardItem::SetItem(ShopModel::CollectingItemPtr goods) {
  goods_ = std::move(goods);
  Reset();
  if (goods_) Fill();
}

void UIShopCardItem::Reset() {
  if (card_) card_->DoRecycle();
  card_ = nullptr;
  for (engine::Object* part : {&*Background, &Icon->Object(), &*CardNumStyle, &*FreeObj, &*LockedObj,
                               &*NewObj, &ListedPrice->Object()})
    part->SetActive(false);
  for (const auto& text : {Name, CardNum, Num, Price}) text->SetText("");
}

void UIShopCardItem::Fill() {
  const ShopModel::CollectingItem& goods = *goods_;
  // Goods with an icon get the background and the picture; all others borrow a card. If none can
  // be had, card_ stays null, which is why the later steps test it.
  if (goods.ItemType == ItemType::ActiveTask || HasOnlyAnIcon(goods)) {
    Name->SetText(goods.Name());
    SetPicture(Icon, goods.IconPath);
    Icon->Object().SetActive(true);
    Background->SetActive(true);
  } else if ((card_ = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem,
                                                                    CardTrans.Get()))) {
    card_->EnableTouch(false);  // the tile itself is the button
    ShowCard();
  }
  // A battle item that he has is nothing new.
  NewObj->SetActive(
      IsNew() && (goods.ItemType != ItemType::Battle || !Singleton<ItemModel>::Ref().GetItem(goods.ItemId)));
  CardNumStyle->SetActive(goods.ItemType == ItemType::Hero || goods.ItemType == ItemType::Equip);
  CardNum->SetText(Format(Ui("UI_Lobby_General_Shop_Prefab_2"), goods.ItemNum));
  // A single piece goes without a number.
  Num->SetText(goods.ItemNum >= 2 ? std::to_string(goods.ItemNum) : "");
  ShowPrice();
  // Goes by the listed price, not by the reduced one.
  FreeObj->SetActive(goods.Price == 0);
  LockedObj->SetActive(goods.IsLocked());
  // Comes after the card has been made, because it greys the card as well. It sets every part both
  // ways, so a tile used again loses the look of its former goods.
  SetSellout(goods.Sellout);
}

void UIShopCardItem::ShowCard() {
  if (card_) ShowGoods(*card_, goods_->ItemId, goods_->ItemType);
}

void UIShopCardItem::ShowPrice() {
  if (!goods_) return;
  const int price = PriceToPay();
  Price->SetText(std::to_string(price));
  // The listed price appears beside the price to pay only when the two differ.
  ListedPrice->Object().SetActive(price != goods_->Price);
  ListedPrice->SetText(std::to_string(goods_->Price));
}

int UIShopCardItem::PriceToPay() const {
  // The reduction is for targeted cards alone, and only under a subscription. The goods must be
  // there; ShowPrice and OnBuyClicked test that beforehand.
  if (goods_->ItemType != ItemType::TargetedCard || SubscribedFor() <= 0) return goods_->Price;
  // Rounded up: 99 at 80 percent is 7920, plus 99 makes 8019, and that gives 80 instead of 79. So
  // a price of 1 stays 1 at any discount from 1 to 100. The product is taken in 64 bits, as a high
  // price times the percentage could overflow an int.
  return static_cast<int>((static_cast<int64_t>(goods_->Price) * discount_ + 99) / 100);
}

void UIShopCardItem::SetSellout(bool soldOut) {
  if (card_) card_->SetGray(soldOut);
  DisabledMask->SetActive(soldOut);
  SelloutObj->SetActive(soldOut);
  UITools::Gray(soldOut, CardNumStyleImg.Get());
  CardNumStyleImg->color = soldOut ? DisabledColor : engine::Color::White;
  CardNum->color = soldOut ? DisabledTextColor : engine::Color::White;
}

bool UIShopCardItem::IsNew() const {
  return IsMarked(RedPosType::CardShop, goods_);
}

void UIShopCardItem::OnBuyClicked() {
  if (!goods_ || goods_->Sellout) return;
  if (goods_->IsLocked()) return OfferTicket(this);
  // Taken once at the click, so that the dialog shows the same amount that Buy later checks. The
  // action keeps its own hold on the goods, which have to outlive the dialog even if the tile is
  // given others.
  const int price = PriceToPay();
  const Action buy = BoughtThrough<UIShopCardItem>(
      this, [goods = goods_, price](UIShopCardItem& tile) { tile.Buy(*goods, price); });
  // Free goods skip the dialog but use the same action, so its test against the tile still
  // applies.
  if (price < 1) {
    constexpr int kApplauseFlies = 18;
    if (goods_->ItemType == ItemType::ActiveTask)
      Singleton<ResourceAnimController>::Ref().AddEvent(
          ResourceAnimController::CreateResourceEvent(kApplauseFlies, Object().Position()), true);
    return buy();
  }
  const auto info = InfoOf(*goods_);
  info->ConsumeNum = price;
  if (HasOnlyAnIcon(*goods_))
    ShopController::ShowMultiItemsBuyConfirmLayer(info, ContentOf(*goods_), buy);
  else
    ShopController::ShowCardBuyConfirmLayer(info, goods_->ItemNum, buy);
}

void UIShopCardItem::Buy(const ShopModel::CollectingItem& goods, int price) {
  constexpr int kBought = 210;
  // All that lies here costs coins, whatever its row says: the tiles have no other sign.
  if (!Singleton<ItemModel>::Ref().IsEnough(Constant::CoinItemId, price)) {
    if (CurrencyNotEnoughEvent) CurrencyNotEnoughEvent(Constant::CoinItemId);
  } else if (goods.ItemType == ItemType::TargetedCard) {
    // Here the request has to wait for the choice; ChooseOne sends it.
    ChooseOne(this, goods, goods.ItemNum, Constant::EnumAnimType::Merge);
  } else {
    Request(goods.Id, 0, Constant::EnumAnimType::None);
  }
  ReportStep(kBought);
}

void UIShopCardItem::OnLongClickEvent() {
  if (!goods_) return;
  // A borrowed card opens its details. Among the tiles with an icon, only targeted cards and mini
  // draw boxes have something to tell; on the others a long press does nothing.
  if (card_)
    CardController::ShowCardDetailInfoLayer(card_->GetBaseCard());
  else if (goods_->ItemType == ItemType::TargetedCard || goods_->ItemType == ItemType::MiniDrawBox)
    ShowTips(goods_->ItemId);
}

void UIShopCardItem::OnWarOrderPaid() {
  // Goods that never had a lock are left alone; for the others IsLocked is asked afresh.
  if (goods_ && goods_->Locked) LockedObj->SetActive(goods_->IsLocked());
}

void UIShopCardItem::OnBuySucceeded() {
  if (!goods_) return;
  // OnBuyClicked goes by Sellout in the goods and not by the mask, so the state held by the model
  // is taken over. If the model no longer has the goods, the old ones stay and the tile is still
  // drawn as sold out.
  if (auto sold = Singleton<ShopModel>::Ref().Shop().FindCardItem(goods_->Id)) goods_ = sold;
  if (card_) card_->HideProgressLevelUpIcon(true);
  SetSellout(true);
}

// ---------------------------------------------------------------- the wardrobe

void UIShopCollectingItem::SetItem(ShopModel::CollectingItemPtr goods) {
  goods_ = std::move(goods);
  Reset();
  if (goods_) Fill();
}

void UIShopCollectingItem::Reset() {
  for (const auto& text : {Name, TypeTxt, Price}) text->SetText("");
  CollectingTypeObj->SetActive(false);
}

void UIShopCollectingItem::Fill() {
  // Pictures come in different sizes by type, so each is set to its native size first and then
  // scaled, an avatar to 0.8 for instance. A type that is not listed gets 0 and its icon cannot be
  // seen; a new type needs its own case.
  const auto scale = [](ItemType type) -> float {
    switch (type) {
      case ItemType::Monument:
      case ItemType::FlashCard:
      case ItemType::Coin:
      case ItemType::BlindBox:
      case ItemType::ItemPack:
        return 1;
      case ItemType::Avatar:
        return 0.8f;
      case ItemType::Skin:
        return 0.92f;
      case ItemType::CardBack:
      case ItemType::AvatarFrame:
        return 0.5f;
      default:
        return 0;
    }
  };
  const ShopModel::CollectingItem& goods = *goods_;
  const ItemType type = goods.ItemType;
  SetPicture(Icon, goods.IconPath);
  Icon->SetNativeSize();
  Icon->Object().SetLocalScale(scale(type));
  Name->SetText(goods.Name());
  CollectingTypeObj->SetActive(type != ItemType::BlindBox && type != ItemType::Coin);
  TypeTxt->SetText(SubTitle());
  RelatedObj->SetActive(type == ItemType::FlashCard);
  ShowMissingHero();
  // The extension field depends on the type: for a flash card it is the path of a second picture,
  // for a costume the key of the text in the tip.
  if (type == ItemType::FlashCard && !goods.ExtensionField.empty())
    SetPicture(RelatedIcon, goods.ExtensionField);
  if (type == ItemType::Skin && !goods.ExtensionField.empty()) Tips->SetText(Ui(goods.ExtensionField));
  SetPicture(ConsumeIcon, goods.ConsumeIconPath);
  Price->SetText(std::to_string(goods.Price));
  NewObj->SetActive(IsNew());
}

/// A costume says so when nobody could wear it.
void UIShopCollectingItem::ShowMissingHero() {
  // Param is the id of the costume here, and its row names the hero. Goods of another type, or a
  // costume without a row, leave the tip hidden.
  const auto* skin = goods_ && goods_->ItemType == ItemType::Skin
                         ? Cfg_HeroSkin_JsonReader::GetConfig(goods_->Param)
                         : nullptr;
  TipsObj->SetActive(skin && !Singleton<CardModel>::Ref().Get(skin->heroId));
}

// Used for the tile and again for the dialog, so both name the type alike. Types without a label
// get an empty text.
std::string UIShopCollectingItem::SubTitle() const {
  switch (goods_->ItemType) {
    case ItemType::Skin:
      return Format(Ui("UI_Lobby_General_Shop_Prefab_16"), goods_->SubTitle());
    case ItemType::CardBack:
      return Ui("UI_Lobby_General_Shop_Prefab_18");
    case ItemType::Monument:
      return Ui("UI_Lobby_General_Shop_Prefab_19");
    case ItemType::FlashCard:
      return Format(Ui("UI_Lobby_General_Shop_Prefab_15"), goods_->SubTitle());
    case ItemType::AvatarFrame:
      return Ui("UI_Lobby_General_Shop_Prefab_17");
    case ItemType::Avatar:
      return Ui("UI_Common_Award_Tip01");
    default:
      return {};
  }
}

bool UIShopCollectingItem::IsNew() const {
  // This tile serves more than one shop, and Type decides which set of marks is asked.
  return IsMarked(
      Type == ShopModel::ShopType::Collection ? RedPosType::CollectionShop : RedPosType::LimitTime, goods_);
}

void UIShopCollectingItem::OnBuyClicked() {
  if (!goods_ || goods_->Sellout) return;
  const auto info = InfoOf(*goods_);
  info->SubTitle = SubTitle();
  info->ExtensionField = goods_->ExtensionField;
  // A costume is described by the tips in its own table, in place of the item's text that InfoOf
  // has put in.
  if (goods_->ItemType == ItemType::Skin) {
    const auto* skin = Cfg_HeroSkin_JsonReader::GetConfig(goods_->Param);
    info->Description = skin ? skin->tips() : "";
  }
  CollectingController::ShowBuyConfirmLayer(
      info, BoughtThrough<UIShopCollectingItem>(this, [goods = goods_](UIShopCollectingItem& tile) {
        constexpr int kBought = 208;
        tile.Buy(goods->Id, goods->ConsumeId, goods->Price);
        ReportStep(kBought);
      }));
}

void UIShopCollectingItem::Buy(int id, int consumeId, int price) {
  // Sends no request itself: with enough in hand it raises OnBuyConfirmedEvent and leaves the rest
  // to whoever listens. A lack of coins or diamonds is passed on as an event, while for any other
  // currency a toast names what is missing.
  if (Singleton<ItemModel>::Ref().IsEnough(consumeId, price)) {
    if (OnBuyConfirmedEvent) OnBuyConfirmedEvent(id);
  } else if (UITools::IsCoin(consumeId) || UITools::IsDiamond(consumeId)) {
    if (CurrencyNotEnoughEvent) CurrencyNotEnoughEvent(consumeId);
  } else {
    TellShortage(consumeId);
  }
}

// ---------------------------------------------------------------- the exchange

void UIShopExchangeItem::SetItem(ShopModel::CollectingItemPtr goods) {
  goods_ = std::move(goods);
  Reset();
  if (goods_) Fill();
}

void UIShopExchangeItem::Reset() {
  for (const auto& text : {Name, Num, LeftCount, Price}) text->SetText("");
}

void UIShopExchangeItem::Fill() {
  Name->SetText(goods_->Name());
  SetPicture(Icon, goods_->IconPath);
  constexpr std::array kCards{ItemType::Hero, ItemType::Equip, ItemType::Battle};
  // The frame belongs to the three kinds of cards; other goods are shown without it.
  Frame->SetActive(std::ranges::find(kCards, goods_->ItemType) != kCards.end());
  Num->SetText(goods_->ItemNum >= 2 ? std::to_string(goods_->ItemNum) : "");
  SetPicture(ConsumeIcon, goods_->ConsumeIconPath);
  Price->SetText(std::to_string(goods_->Price));
  NewObj->SetActive(IsNew());
  ShowLeft();
}

// Kept apart from Fill because a purchase changes only this part. The count is held at 0 or above:
// a limit of 5 with 6 bought shows 0, not -1. Once nothing is available, the price gives way to
// the sold-out sign.
void UIShopExchangeItem::ShowLeft() {
  const bool available = goods_->Available();
  LeftCount->SetText(
      Format(Ui("UI_Lobby_General_Shop_Prefab_30"), std::max(0, goods_->BuyTimesLimit - goods_->BuyTimes)));
  DisabledMask->SetActive(!available);
  SelloutObj->SetActive(!available);
  CurrencyObj->SetActive(available);
}

bool UIShopExchangeItem::IsNew() const {
  return IsMarked(RedPosType::Radinbow, goods_);
}

void UIShopExchangeItem::OnBuyClicked() {
  // Sellout and the limit on purchases are separate conditions, and either one stops the click.
  if (!goods_ || goods_->Sellout || !goods_->Available()) return;
  ShopController::ShowMultiItemsBuyConfirmLayer(
      InfoOf(*goods_), ContentOf(*goods_),
      BoughtThrough<UIShopExchangeItem>(this,
                                        [goods = goods_](UIShopExchangeItem& tile) { Buy(&tile, *goods); }));
}

void UIShopExchangeItem::Buy(engine::Owner owner, const ShopModel::CollectingItem& goods) {
  // The balance is checked when the dialog has been confirmed and not at the click, since it may
  // have changed in between.
  if (!Singleton<ItemModel>::Ref().IsEnough(goods.ConsumeId, goods.Price))
    return TellShortage(goods.ConsumeId);
  // Both of these types wait for a choice. A targeted card passes its number of pieces and the
  // merging animation, an optional one passes -1 and no animation.
  if (goods.ItemType == ItemType::TargetedCard)
    ChooseOne(std::move(owner), goods, goods.ItemNum, Constant::EnumAnimType::Merge);
  else if (goods.ItemType == ItemType::Optional)
    ChooseOne(std::move(owner), goods, -1, Constant::EnumAnimType::None);
  else
    Request(goods.Id, 0, Constant::EnumAnimType::None);
}

void UIShopExchangeItem::OnBuySucceeded(int buyCount) {
  if (!goods_) return;
  // The goods are shared, also with an action that a dialog may still hold, so a changed copy
  // takes their place. The count is the new total and not an increase: with a limit of 5, a count
  // of 2 leaves 3.
  auto bought = std::make_shared<ShopModel::CollectingItem>(*goods_);
  bought->BuyTimes = buyCount;
  goods_ = bought;
  ShowLeft();
}

void UIShopExchangeItem::OnLongClickEvent() {
  if (goods_) ShowTips(goods_->ItemId);
}

}  // namespace Game
