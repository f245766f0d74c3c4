/*
 * Runs the dialogs that ask before a purchase. The opener passes a BuyInfoModel and a callback
 * through the intent's extras; OnEnter reads them and fills the widgets, and the buttons answer
 * through the callback. The layers for one thing, a card and several things share
 * UIBuyConfirmBaseLayer, whose OnEnter calls the virtual InitUI, so whatever an override needs
 * must be read before the base OnEnter runs. The subscription and draw ticket dialogs fill
 * themselves from the same BuyInfoModel key. ExtensionField changes its meaning with the layer: a
 * second picture for a flash card, but the price text for several things and the subscription.
 */
#include "shop/buy_confirm_layers.h"

#include <algorithm>

#include "battle/core/pvp_scene_controller.h"
#include "cards/card_controller.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "engine/ui/event_system.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/voice_model.h"
#include "model/cards/card_model.h"
#include "model/player/item_model.h"
#include "model/player/reports.h"
#include "shop/discount_item.h"
#include "ui/dialogs/price.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIBuyConfirmBaseLayer)
DESCRIBED(UIBuyConfirmLayer)
DESCRIBED(UICardBuyConfirmLayer)
DESCRIBED(UIMultiItemsBuyConfirmLayer)
DESCRIBED(UIBuySomethingConfirmDialog)
DESCRIBED(UILobbyDrawCardBuyConfirmLayer)

namespace {

using Voice = VoiceModel::ConditionType;

// A null info counts as ItemType::None and gets the default line, as does any type without a case.
Voice VoiceOf(const BuyInfoModel* info) {
  switch (info ? info->Type : ItemType::None) {
    case ItemType::Equip:
      return Voice::Condtn_5001;
    case ItemType::TargetedCard:
      return Voice::Condtn_5002;
    case ItemType::ItemPack:
      return Voice::Condtn_5003;
    case ItemType::Skin:
      return Voice::Condtn_5004;
    default:
      return Voice::Condtn_5005;
  }
}

/// "You have 48250 Coins", marked when they are too few. Nothing of what is paid with money.
void ShowHeld(engine::Text& text, const Price& price) {
  text.Object().SetActive(price.item > 0);
  // Has() decides the colour: plum when the player holds enough, ember when not.
  engine::Parse(price.Has() ? "plum" : "ember", text.color);
  text.SetText(Format(LanguageMgr::LanguageUI("shop_held"), price.Held(), price.Name()));
}

/// Whoever is bought stands there in full; of anything else there is only its icon.
std::string PictureOf(const BuyInfoModel& info) {
  // For heroes and skins Param is looked up as a skin id; without such a row the plain icon path
  // is used.
  const bool is_somebody = info.Type == ItemType::Hero || info.Type == ItemType::Skin;
  const auto* skin = is_somebody ? Cfg_HeroSkin_JsonReader::GetConfig(info.Param) : nullptr;
  return skin ? skin->uiem : info.IconPath;
}

}  // namespace

// ---------------------------------------------------------------- what they share

void UIBuyConfirmBaseLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  buyInfo_ = intent->Extras().Get(BuyInfoModelKey);
  onBuy_ = intent->Extras().Get(OnBuyCallBackKey);
  InitUI();
}

// Without info the widgets stay as they are. Returning here does not stop an override, so each of
// them tests buyInfo_ again after calling this.
void UIBuyConfirmBaseLayer::InitUI() {
  if (!buyInfo_) return;
  const BuyInfoModel& info = *buyInfo_;
  Name->SetText(info.Name);
  SubTitle->SetText(info.SubTitle);
  DescriptionObj->SetActive(!info.Description.empty());
  // With no subtitle, the description takes over half of its space. A subtitle 40 high gives a
  // rise of 20: the block moves up by 20, and a height of 200 becomes 220.
  if (!info.Description.empty() && info.SubTitle.empty()) {
    const float rise = SubTitle->Object().Size().y / 2;
    DescriptionObj->SetAnchoredPosition(DescriptionObj->AnchoredPosition() + engine::Vec2(0, rise));
    DescriptionObj->SetHeight(DescriptionObj->Size().y + rise);
  }
  Description->SetText(info.Description);
  SplitLine->SetActive(!info.SubTitle.empty() && !info.Description.empty());
  if (!info.ConsumeIconPath.empty()) SetPicture(CurrencyIcon, info.ConsumeIconPath);
  CurrencyNum->SetText(std::to_string(info.ConsumeNum));
  RefreshHeld();
  constexpr const char *kTailor = "Hero_1014_Bust", *kKeeper = "Hero_1010_Bust";
  HeroVoice->SetHeroIcon(info.Type == ItemType::Skin ? kTailor : kKeeper, "bubble.low");
  HeroVoice->PlayHeroVoice(static_cast<int>(VoiceModel::LayerType::Shop), static_cast<int>(VoiceOf(&info)));
}

// Separate from InitUI, which moves the description relative to where it stands, so the balance
// can be redrawn alone.
void UIBuyConfirmBaseLayer::RefreshHeld() {
  if (buyInfo_) ShowHeld(*HaveNum, {buyInfo_->ConsumeID, buyInfo_->ConsumeNum});
}

// The answer is recorded before the callback runs, so a further tap stops at the first test.
// OnClose is virtual and closes the layer type of the derived class.
void UIBuyConfirmBaseLayer::OnBuyClicked() {
  if (Answered() || !engine::EventSystem::Get().OncePerRun()) return;
  SetAnswered();  // a double tap buys once
  if (onBuy_) onBuy_();
  OnClose();
}

// A Param below 1 names no skin, so nothing is sent. A skin without a config row is still
// requested, with hero id 0.
void UIBuyConfirmBaseLayer::TryOut() {
  if (!buyInfo_ || buyInfo_->Param < 1 || !engine::EventSystem::Get().OncePerRun()) return;
  const auto* skin = Cfg_HeroSkin_JsonReader::GetConfig(buyInfo_->Param);
  Singleton<PvpSceneController>::Ref().Req1501(skin ? skin->heroId : 0, buyInfo_->Param);
  ReportDoing(Constant::EnumGameModelType::Trial);
}

// ---------------------------------------------------------------- one thing

void UIBuyConfirmLayer::InitUI() {
  UIBuyConfirmBaseLayer::InitUI();
  if (!buyInfo_) return;
  const ItemType type = buyInfo_->Type;
  // The factor shrinks the sprite's native size: an avatar frame 300 wide is drawn 120 wide at
  // 0.4. A type without a case gets 0, which makes its icon vanish, so a type newly sold through
  // this layer needs its own case.
  const auto scale = [&]() -> float {
    switch (type) {
      case ItemType::Coin:
      case ItemType::Emotion:
      case ItemType::FlashCard:
      case ItemType::ItemPack:
        return 1;
      case ItemType::CardBack:
        return 0.82f;
      case ItemType::Monument:
        return 0.8f;
      case ItemType::Avatar:
        return 0.9f;
      case ItemType::BlindBox:
        return 0.75f;
      case ItemType::Skin:
        return 0.54f;
      case ItemType::AvatarFrame:
        return 0.4f;
      default:
        return 0;
    }
  };
  SetPicture(Icon, buyInfo_->IconPath);
  // Has to follow SetPicture, since the native size is that of the sprite just set; the scale
  // below then works on that size.
  Icon->SetNativeSize();
  Icon->Object().SetLocalScale(type == ItemType::Skin ? scale() * SkinZoom : scale());
  RelatedIcon->Object().SetActive(type == ItemType::FlashCard);
  if (type == ItemType::FlashCard && !buyInfo_->ExtensionField.empty())
    SetPicture(RelatedIcon, buyInfo_->ExtensionField);
  SmallBackground->SetActive(type == ItemType::Emotion || type == ItemType::Monument ||
                             type == ItemType::Avatar || type == ItemType::AvatarFrame ||
                             type == ItemType::BlindBox);
  BigBackground->SetActive(type == ItemType::Skin);
  SkinFrame->SetActive(type == ItemType::Skin);
  TrialBtn->SetActive(type == ItemType::Skin || type == ItemType::Hero);
}

void UIBuyConfirmLayer::OnClose() {
  LayerManager::Close(LayerType::UI_BuyConfirm_Layer);
}

// ---------------------------------------------------------------- a card

void UICardBuyConfirmLayer::OnEnter(const IntentPtr& intent) {
  // Read before the base OnEnter, because that call already runs InitUI, which prints the number.
  itemNum_ = intent->Extras().Get(kItemNum);
  UIBuyConfirmBaseLayer::OnEnter(intent);
}

// Adds a shared card widget to the base layout. Heroes and equipment show a count and a preview
// button, battle cards the preview button alone.
void UICardBuyConfirmLayer::InitUI() {
  UIBuyConfirmBaseLayer::InitUI();
  if (!buyInfo_) return;
  const ItemType type = buyInfo_->Type;
  card_ = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, CardTrans.Get());
  ShowCard();
  const bool counts = type == ItemType::Hero || type == ItemType::Equip;
  CardNum->Object().SetActive(counts);
  CardNum->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_2"), itemNum_));
  PreviewBtn->SetActive(counts || type == ItemType::Battle);
}

// A set card_ implies a set buyInfo_, as InitUI returns before creating the card when there is no
// info. That is why testing card_ is enough here and in OnPreviewClicked.
void UICardBuyConfirmLayer::ShowCard() {
  if (card_) ShowGoods(*card_, buyInfo_->ItemID, buyInfo_->Type);
}

void UICardBuyConfirmLayer::OnPreviewClicked() {
  if (card_)
    CardController::ShowCardDetailInfoLayer(
        Singleton<CardModel>::Ref().GetBaseCardByItemID(buyInfo_->ItemID));
}

// The card is handed back for reuse, so the pointer is cleared to keep ShowCard and
// OnPreviewClicked from touching a widget that may by then belong to another screen.
void UICardBuyConfirmLayer::OnExit() {
  if (card_) card_->DoRecycle();
  card_ = nullptr;
  UIBuyConfirmBaseLayer::OnExit();
}

void UICardBuyConfirmLayer::OnClose() {
  LayerManager::Close(LayerType::UI_Card_BuyConfirm_Layer);
}

// ---------------------------------------------------------------- several things

void UIMultiItemsBuyConfirmLayer::Awake() {
  UIBuyConfirmBaseLayer::Awake();
  // Remembered here because InitUI may overwrite the padding with 0, after which the layout no
  // longer holds the original value.
  topPadding_ = AwardLayoutGroup->padding.y;
}

void UIMultiItemsBuyConfirmLayer::OnEnter(const IntentPtr& intent) {
  awards_ = intent->Extras().Get(kAwardList);
  UIBuyConfirmBaseLayer::OnEnter(intent);
}

void UIMultiItemsBuyConfirmLayer::InitUI() {
  UIBuyConfirmBaseLayer::InitUI();
  if (!buyInfo_) return;
  // A parcel, which is no item itself, has a picture that fills the showcase; tickets and the like have an
  // icon.
  const bool isIcon = buyInfo_->ItemID && IsPlainGoods(buyInfo_->Type, buyInfo_->ItemID);
  Halo->SetActive(isIcon);
  Icon->Object().SetActive(!isIcon);
  SetPicture(isIcon ? SmallIcon : Icon, PictureOf(*buyInfo_));
  bool rows = false, cards = false, tries = false;
  previewed_ = 0;
  // Plain goods become rows and card awards become cards; anything else is left out. The |= still
  // calls the maker for each award, where a short-circuiting || would stop after the first
  // success. For a hero, an equipment card with ID 7 and a battle card with ID 9, tries becomes
  // true and previewed_ stays 7, the first card that can be previewed.
  for (const auto& award : awards_) {
    const auto* card = dynamic_cast<const ShopModel::DiscountItem::CardAwardItem*>(award.get());
    if (IsPlainGoods(award->ItemType, award->ItemId)) {
      rows |= UIShopDiscountAwardItem::Make(*award, *AwardItemTrans) != nullptr;
    } else if (card) {
      cards |= MakeCardAward(*card, *AwardLayout, CardAwardScale) != nullptr;
      tries |= card->ItemType == ItemType::Hero || card->ItemType == ItemType::Skin;
      if (!previewed_ && (card->ItemType == ItemType::Equip || card->ItemType == ItemType::Battle))
        previewed_ = card->ID;
    }
  }
  // The top padding is needed just when rows and cards are both there. LayoutNow comes after it so
  // that the new padding counts at once.
  AwardLayoutGroup->padding.y = rows && cards ? topPadding_ : 0;
  engine::LayoutNow(AwardLayoutGroup->Object());
  CurrencyIcon->Object().SetActive(!buyInfo_->ConsumeIconPath.empty());
  // Replaces the number the base InitUI has written, so it must come after that call.
  if (!buyInfo_->ExtensionField.empty()) CurrencyNum->SetText(buyInfo_->ExtensionField);
  TrialBtn->SetActive(tries);
  PreviewBtn->SetActive(previewed_ != 0);
}

void UIMultiItemsBuyConfirmLayer::OnPreviewClicked() {
  CardController::ShowCardDetailInfoLayer(Singleton<CardModel>::Ref().GetBaseCard(previewed_));
}

void UIMultiItemsBuyConfirmLayer::OnClose() {
  LayerManager::Close(LayerType::UI_MultiItems_BuyConfirm_Layer);
}

// ---------------------------------------------------------------- the subscription

void UIBuySomethingConfirmDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // The keys are those of UIBuyConfirmBaseLayer, so an opener fills the same extras for this
  // dialog as for the others.
  onBuy_ = intent->Extras().Get(UIBuyConfirmBaseLayer::OnBuyCallBackKey);
  const auto info = intent->Extras().Get(UIBuyConfirmBaseLayer::BuyInfoModelKey);
  if (!info) return;
  Name->SetText(info->Name);
  SubTitle->SetText(info->SubTitle);
  DescriptionObj->SetActive(!info->Description.empty());
  Description->SetText(info->Description);
  CurrencyNum->SetText(info->ExtensionField);
}

void UIBuySomethingConfirmDialog::OnCloseClicked() {
  CloseSelf();
}

// Closes first and buys afterwards, the reverse of UIBuyConfirmBaseLayer::OnBuyClicked. The
// callback is copied to a local so that no member is touched once CloseSelf has run.
void UIBuySomethingConfirmDialog::OnBuyClicked() {
  if (Answered() || !engine::EventSystem::Get().OncePerRun()) return;
  SetAnswered();
  const Action buy = onBuy_;
  CloseSelf();
  if (buy) buy();
}

// ---------------------------------------------------------------- draw tickets

void UILobbyDrawCardBuyConfirmLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  callback_ = intent->Extras().Get(kCallBack);
  const auto info = intent->Extras().Get(UIBuyConfirmBaseLayer::BuyInfoModelKey);
  if (!info) return;
  Title->SetText(info->Name);
  SubTitle->SetText(info->SubTitle);
  Description->SetText(info->Description);
  SetPicture(Icon, info->IconPath);
  if (!info->ConsumeIconPath.empty()) SetPicture(ConsumeIcon, info->ConsumeIconPath);
  ConsumeNum->SetText(std::to_string(info->ConsumeNum));
  ShowHeld(*HaveNum, {info->ConsumeID, info->ConsumeNum});
}

void UILobbyDrawCardBuyConfirmLayer::OnCloseClicked() {
  LayerManager::Close(LayerType::UI_DrawCard_BuyConfirm_Layer);
}

// Just notes the consent and closes; the callback itself runs in OnExit.
void UILobbyDrawCardBuyConfirmLayer::OnBuyClicked() {
  confirmed_ = true;
  OnCloseClicked();
}

// Gives the answer for every way of closing that ends here: true after OnBuyClicked, otherwise
// whatever confirmed_ held before. The exchange empties callback_ first, so a second exit, or one
// caused by the callback itself, cannot answer twice.
void UILobbyDrawCardBuyConfirmLayer::OnExit() {
  BaseDialogLayer::OnExit();
  const auto callback = std::exchange(callback_, {});
  if (callback) callback(confirmed_);
}

}  // namespace Game
