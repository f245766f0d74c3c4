/*
 * Fills the shop's parcel tiles and carries out their purchase. SetDiscount stores the parcel,
 * Reset clears what the last one left, and RefreshUI fills the tile from the config row and the
 * parcel; the larger tile extends both steps with contents, time left and savings. A tap leads to
 * Buy, through the purchase dialog if there is something to pay, and Buy either starts a payment
 * or sends a request. All steps share discount_, which can be replaced or emptied in the middle of
 * a refresh when the parcel's time turns out to be over.
 */
#include "shop/discount_item.h"

#include <algorithm>

#include "cards/card_controller.h"
#include "config/load_config_mgr.h"
#include "config/shop_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"
#include "model/offers/shop_events.h"
#include "model/player/item_model.h"
#include "model/player/red_point_model.h"
#include "model/player/reports.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "shop/payment.h"
#include "shop/shop_controller.h"
#include "ui/award/common_award.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

DESCRIBED(UIShopDiscountAwardItem)
DESCRIBED(UIShopDiscountSkinItem)
DESCRIBED(UIShopGiftItem)
DESCRIBED(UIGeneralShopDiscountItem)

namespace {

int CurrencyOf(const ShopModel::DiscountItem& gift) {
  return CurrencyOfOffer(gift.BuyType);
}
// An offer without a currency item costs real money. Its BuyParam is then the id of a recharge
// row; for the others it is the price itself. Code that reads BuyParam has to ask this first.
bool IsForMoney(const ShopModel::DiscountItem& gift) {
  return !CurrencyOf(gift);
}

engine::Object* Load(std::string_view key, engine::Object& parent) {
  return UITools::LoadPrefab(LoadConfigMgr::GetResourceCode(key), &parent);
}

// Ids below 1 are not looked up. Callers must expect none.
const Cfg_Discount_JsonData* GetDiscountCfg(int id) {
  return id < 1 ? nullptr : Cfg_Discount_JsonReader::GetConfig(id);
}

}  // namespace

engine::Object* OpenShop() {
  if (!LayerManager::IsOpen(LayerType::ShopLayer)) return nullptr;
  return &LayerManager::GetLayer<BaseLayer>(LayerType::ShopLayer)->Object();
}

void TellNewGoods() {
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("shop_new_goods"));
}

// ---------------------------------------------------------------- contents

bool IsPlainGoods(ItemType type, int item) {
  // For these the type alone decides. The two draw tickets are recognised by their item, whatever
  // type they come with.
  switch (type) {
    case ItemType::Coin:
    case ItemType::TargetedCard:
    case ItemType::BlindBox:
    case ItemType::MiniDrawBox:
    case ItemType::ItemPack:
    case ItemType::Optional:
      return true;
    default:
      return item == Constant::CardPoolTicketItemId || item == Constant::DrawCardAdvancedKeyItemId;
  }
}

void ShowGoods(CommonCardItem& card, int item, ItemType type) {
  card.Init(item);
  card.SetShowAwardNum(false, 0);
  card.HideStar();
  card.HideProgressLevelUpIcon(true);
  card.SetTalentActive(false);
  if (type == ItemType::Battle) card.HideRarity();
}

// Gives none if the prefab cannot be loaded or lacks the component. The scale multiplies the
// prefab's own size: 100 wide at 1.32 becomes 132. What a tap does is left to the caller.
UICommonItem* MakeCardAward(const ShopModel::DiscountItem::CardAwardItem& award, engine::Object& parent,
                            float scale) {
  engine::Object* made = Load("UI_Lobby_Basic_CommonItem", parent);
  auto* item = made ? made->Get<UICommonItem>() : nullptr;
  if (!item) return nullptr;
  made->SetSize(made->Size() * scale);
  item->Init(award.ID, award.IconPath, award.TypeIconPath, award.RarityIconPath);
  item->SetName(award.Name());
  return item;
}

UIShopDiscountAwardItem* UIShopDiscountAwardItem::Make(const ShopModel::DiscountItem::AwardItem& award,
                                                       engine::Object& parent) {
  engine::Object* made = Load("UI_Lobby_Shop_Discount_AwardItem", parent);
  auto* item = made ? made->Get<UIShopDiscountAwardItem>() : nullptr;
  if (item) item->SetAward(award);
  return item;
}

void UIShopDiscountAwardItem::SetAward(const ShopModel::DiscountItem::AwardItem& award) {
  SetPicture(Icon, award.IconPath);
  // A single piece shows no number: 1 gives an empty text, 2 gives "2".
  Num->SetText(award.ItemNum >= 2 ? std::to_string(award.ItemNum) : "");
  Name->SetText(award.Name());
}

void UIShopDiscountSkinItem::SetAward(const ShopModel::DiscountItem::CardAwardItem& award) {
  // The costume's picture is in ExtensionField; IconPath is what the other awards use.
  SetPicture(Icon, award.ExtensionField);
  Name->SetText(award.Name());
}

// ---------------------------------------------------------------- a parcel

void UIShopGiftItem::SetDiscount(ShopModel::DiscountItemPtr gift) {
  discount_ = std::move(gift);
  // Both steps read discount_, so it is stored first. They are virtual, so a derived tile clears
  // and fills its own parts here too. With no parcel the tile just stays blank.
  Reset();
  RefreshUI();
}

void UIShopGiftItem::Reset() {
  Name->SetText("");
  CurrencyNum->SetText("");
  // Off just while a payment for this very parcel is under way. In every other case it is switched
  // on again, which also undoes what a paid purchase did to the button for an earlier parcel.
  BuyButton->interactable =
      !discount_ || !IsForMoney(*discount_) ||
      !Singleton<Payment>::Ref().IsOnItsWay({.recharge = discount_->BuyParam, .shop = discount_->ID});
  Img->Object().SetActive(false);
}

void UIShopGiftItem::RefreshUI() {
  const auto* row = discount_ ? GetDiscountCfg(discount_->ID) : nullptr;
  // Without a config row the tile stays as Reset left it, with no name, price or picture.
  if (!row) return;
  Name->SetText(row->name());
  if (const std::string icon = row->icon(); !icon.empty()) {
    SetPicture(Img, icon);
    Img->Object().SetActive(true);
  }
  SetCurrency();
}

// Three cases. For money: the amount as text and no icon. For a currency at 60: the icon and "60".
// At 0: a text from the language table instead of a number, and no icon.
void UIShopGiftItem::SetCurrency() {
  const int price = discount_->BuyParam;
  CurrencyIcon->Object().SetActive(!IsForMoney(*discount_) && price > 0);
  if (IsForMoney(*discount_))
    return CurrencyNum->SetText(Cfg_Recharge_JsonReader::GetRechargeAmountText(price));
  CurrencyNum->SetText(price < 1 ? LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_1")
                                 : std::to_string(price));
  if (const auto* currency = Cfg_Item_JsonReader::GetConfig(CurrencyOf(*discount_)); currency && price > 0)
    SetPicture(CurrencyIcon, currency->icon2);
}

BuyInfoPtr UIShopGiftItem::CreateBuyInfoModel() const {
  const auto* row = GetDiscountCfg(discount_->ID);
  const auto* currency = Cfg_Item_JsonReader::GetConfig(CurrencyOf(*discount_));
  auto info = std::make_shared<BuyInfoModel>();
  info->Type = ItemType::ItemPack;
  // The first hero or costume lends its Param to the dialog and ends the search. Awards that are
  // no cards fail the cast and are passed over; if nothing fits, Param keeps its default.
  for (const auto& award : discount_->Awards) {
    const auto* card = dynamic_cast<const ShopModel::DiscountItem::CardAwardItem*>(award.get());
    if (!card || (card->ItemType != ItemType::Hero && card->ItemType != ItemType::Skin)) continue;
    info->Param = card->Param;
    break;
  }
  if (row) {
    info->Name = row->name();
    info->Description = row->desc();
    info->IconPath = row->icon();
  }
  info->ConsumeID = CurrencyOf(*discount_);
  info->ConsumeNum = discount_->BuyParam;
  if (currency) info->ConsumeIconPath = currency->icon2;
  // For money ConsumeNum holds the recharge id and is no price to show, so the readable amount
  // travels here.
  if (IsForMoney(*discount_))
    info->ExtensionField = Cfg_Recharge_JsonReader::GetRechargeAmountText(discount_->BuyParam);
  return info;
}

/// The parcel that he has seen, whatever the tile shows by the time he answers.
void UIShopGiftItem::OnBuyClicked() {
  if (!discount_) return;
  // Both functions share ownership of the parcel, so it outlives a change of the tile. If the tile
  // is gone, another one must show the same ID and the same BuyParam: a parcel whose price has
  // changed does not match, and he is told of new goods instead of paying a price he has not seen.
  const Action buy = BoughtThrough<UIShopGiftItem>(
      this,
      [gift = discount_](const UIShopGiftItem& tile) {
        return tile.discount_ && tile.discount_->ID == gift->ID && tile.discount_->BuyParam == gift->BuyParam;
      },
      [gift = discount_](UIShopGiftItem& tile) { tile.Buy(*gift); });
  // A free parcel needs no confirmation and is taken at once. Recharge ids are above 0, so parcels
  // for money go through the dialog.
  if (discount_->BuyParam > 0)
    ShopController::ShowMultiItemsBuyConfirmLayer(CreateBuyInfoModel(), discount_->Awards, buy);
  else
    buy();
}

// Works on the parcel handed in and not on discount_, which may be another one by now.
void UIShopGiftItem::Buy(const ShopModel::DiscountItem& gift) {
  if (IsForMoney(gift)) {
    constexpr int kPaying = 203;
    const auto* row = Cfg_Recharge_JsonReader::GetRechargeConfig(gift.BuyParam);
    if (!row) return;
    const auto answer = [this, id = gift.ID, name = row->name(),
                         price = static_cast<float>(row->currencyNum) / 100](bool paid) {
      if (!paid) return;
      KesTrinSDKManager::OnBuy(name, price, 1, "@last");
      // The tile may show a different parcel when the payment is answered, and that one must stay
      // buyable.
      if (discount_ && discount_->ID == id) BuyButton->interactable = false;
    };
    const bool begun =
        Singleton<Payment>::Ref().Pay({.recharge = gift.BuyParam, .shop = gift.ID}, {this, answer});
    // Reports that a payment has begun, not that it succeeded.
    if (begun) ReportStep(kPaying);
    return;
  }
  const int currency = CurrencyOf(gift);
  if (!Singleton<ItemModel>::Ref().IsEnough(currency, gift.BuyParam)) {
    // Passes on which currency is lacking, so that the screen can offer that one. Nothing is
    // requested in this case.
    if (CurrencyNotEnoughEvent) CurrencyNotEnoughEvent(currency);
    return;
  }
  Singleton<ShopController>::Ref().OnReq1712(gift.ID);
  // Parcels for money have returned above, so 0 here means a gift.
  if (gift.BuyParam == 0) SDKManager::AddSDKEvents(SDKManager::SDK_Event_FWBonus);
}

// ---------------------------------------------------------------- one of the offers

void UIGeneralShopDiscountItem::Reset() {
  UIShopGiftItem::Reset();
  ExpireDateObj->SetActive(false);
  CountDownTimeTxt->SetText("");
  RateObj->SetActive(false);
  RateTxt->SetText("");
  // The list is emptied before its objects go. They are destroyed at once because RefreshUI fills
  // and lays out the same rows right after this; leftovers would be counted in. An object that is
  // already gone is skipped.
  for (const auto& content : std::exchange(contents_, {}))
    if (content) content->DestroyNow();
}

void UIGeneralShopDiscountItem::RefreshUI() {
  UIShopGiftItem::RefreshUI();
  if (!discount_) return;
  // Comes before the contents, as it may send the message that makes a listener change this very
  // tile.
  DoCountDown();
  if (!discount_) return;  // it was over: whoever heard that has taken it away
  RateObj->SetActive(discount_->Rate > 0);
  RateTxt->SetText(
      Format(LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_9"), std::to_string(discount_->Rate)));
  ShowContents();
  SetNewTag();
}

void UIGeneralShopDiscountItem::ShowContents() {
  bool plain = false, cards = false, costumes = false;
  for (const auto& row : {AwardLayout, AwardItemTrans}) row->SetActive(true);
  // Remembers the object so that Reset can destroy it, and notes that its kind is present. A tile
  // that could not be made leaves the flag alone, so a row in which everything failed is hidden
  // below.
  const auto keep = [&](engine::Component* made, bool& kind) {
    if (!made) return;
    contents_.emplace_back(made->Object());
    kind = true;
  };
  for (const auto& award : discount_->Awards) {
    const auto* card = dynamic_cast<const ShopModel::DiscountItem::CardAwardItem*>(award.get());
    if (!card) {
      keep(UIShopDiscountAwardItem::Make(*award, *AwardItemTrans), plain);
    } else if (card->ItemType == ItemType::Skin) {
      engine::Object* made = Load("UI_Lobby_Shop_Discount_SkinItem", *AwardLayout);
      auto* costume = made ? made->Get<UIShopDiscountSkinItem>() : nullptr;
      if (costume) costume->SetAward(*card);
      keep(costume, costumes);
    } else {
      UICommonItem* tile = MakeCardAward(*card, *AwardLayout, CardAwardScale);
      // The tap shows the base card for the tile's ID. The action captures nothing and reads the
      // ID from the tile that was tapped.
      if (tile)
        tile->SetClickAction([](UICommonItem* tapped) {
          CardController::ShowCardDetailInfoLayer(Singleton<CardModel>::Ref().GetBaseCard(tapped->ID));
        });
      keep(tile, cards);
    }
  }
  AwardLayout->SetActive(cards || costumes);  // an empty row would push the other one aside
  AwardItemTrans->SetActive(plain);
  // Space is needed just where both rows show. With paddings {20, 35}, coins and a costume get 35,
  // a card added to them makes it 20, and a costume alone gets 0. Fractions are cut off, and a
  // list too short for the place gives 0.
  const size_t place = cards ? 0 : 1;
  const bool both = plain && (cards || costumes) && place < AwardLayoutTopPadding.size();
  AwardLayoutGroup->padding.y = both ? static_cast<float>(static_cast<int>(AwardLayoutTopPadding[place])) : 0;
  engine::LayoutNow(AwardLayoutGroup->Object());
}

void UIGeneralShopDiscountItem::DoCountDown() {
  if (!discount_) return;
  if (discount_->Invalid()) {
    // Compares the parcel object and not its ID, so a newly loaded parcel with the same ID is
    // announced again. The pointer is weak and does not keep an old parcel alive; once that is
    // gone it equals no current one.
    if (announced_.lock() == discount_) return;
    // Noted before the message goes out: a listener may refresh this tile during the dispatch, and
    // that would announce the same parcel again without end.
    announced_ = discount_;
    MessageCenter::DispatchMessage(kShopItemChanged, static_cast<int>(ShopModel::Type::Discount),
                                   discount_->ID);
    return;
  }
  int days = 0, hours = 0, minutes = 0;
  // An EndTime of 0 or less means no end. The text is then still written, but its object is
  // hidden.
  const bool ends = discount_->EndTime > 0 && TimeTools::Convert(discount_->EndTime, days, hours, minutes);
  constexpr int kForEver = 365;
  CountDownTimeTxt->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_7"), days, hours));
  // With 364 days left the time is shown, with 365 or more it counts as endless.
  ExpireDateObj->SetActive(ends && days < kForEver);
}

bool UIGeneralShopDiscountItem::IsNew() const {
  // -1 is the answer for a parcel without a red point; any other value makes it new.
  return discount_ && Singleton<RedPointModel>::Ref().GetRedPosDataTypeFromID(RedPosType::DiscountShop,
                                                                              discount_->ID) != -1;
}

void UIGeneralShopDiscountItem::SetNewTag() {
  // Set during a refresh, so a red point that goes out later stays visible here until the next
  // one.
  NewObj->SetActive(IsNew());
}

}  // namespace Game
