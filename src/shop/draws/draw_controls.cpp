/*
 * Shows the price, the draws left and the time left of one pool, and takes a tap through to the
 * draw request. Init picks the pool and redraws everything; later messages refresh only what they
 * change. A tap runs through OnDrawClicked, CheckCondition and IsEnough, which may ask the player
 * to buy missing tickets, and the answer comes back through a callback, perhaps much later.
 * _drawItem is shared by all of this and may be null: the handlers called from outside test it,
 * while the refreshing and checking helpers rely on it.
 */
#include "shop/draws/draw_controls.h"

#include <string>

#include "config/item_tables.h"
#include "config/shop_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/reports.h"
#include "publisher/sdk_manager.h"
#include "shop/draws/draw_odds_view.h"
#include "shop/shop_controller.h"
#include "ui/dialogs/price.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIDrawCardControls)

namespace {

constexpr engine::Color kInk{0.141f, 0.102f, 0.149f, 1}, kPaper{0.965f, 0.914f, 0.804f, 1};

// Any type other than Single gets the price of the multiple draw.
Price PriceOf(const ShopModel::DrawItem& pool, DrawType type) {
  return type == DrawType::Single ? Price{pool.ConsumeItemID, pool.ConsumeItemNum}
                                  : Price{pool.MultiConsumeItemID, pool.MultiConsumeItemNum};
}

// A pool that names no item to pay with costs nothing.
bool IsFree(const ShopModel::DrawItem& pool) {
  return pool.ConsumeItemID < 1;
}

std::string Word(std::string_view key) {
  return LanguageMgr::LanguageUI(key);
}

void SetMain(engine::Button& button, bool is_main) {
  const std::string look = is_main ? "button.primary." : "button.secondary.";
  button.Get<engine::Image>()->sprite = engine::FindSprite(look + "normal");
  button.pressed_sprite = engine::FindSprite(look + "pressed");
  // Just the texts directly under the button change colour; those nested deeper keep their own.
  for (engine::Text* text : button.Object().GetAllBelow<engine::Text>())
    if (text->Object().Parent() == &button.Object()) text->color = is_main ? kInk : kPaper;
}

/// Tickets that are missing, for the dialog that sells them.
BuyInfoPtr OfferOf(const Price& missing, const Price& cost) {
  // Gives null when the missing item has no row in the table.
  const auto* item = Cfg_Item_JsonReader::GetConfig(missing.item);
  if (!item) return nullptr;
  const std::string name = item->itemName();
  return std::make_shared<BuyInfoModel>(
      BuyInfoModel{.Type = ItemType::Coin,
                   .ItemID = missing.item,
                   .Name = Format(Word("common_item_not_enough"), name),
                   .SubTitle = Format(Word("UI_Lobby_DrawCard_Buy_Confirm_Prefab_2"), name, missing.count),
                   .Description = Format(Word("UI_Lobby_DrawCard_Buy_Confirm_Prefab_1"), name),
                   .IconPath = item->icon2,
                   .ConsumeID = cost.item,
                   .ConsumeNum = cost.count,
                   .ConsumeIconPath = cost.Icon()});
}

// A sample offer of 9 tickets for 360 diamonds, with no callback for the answer.
const ShotOf kOffer("UI_Lobby_DrawCard_Buy_Confirm_Prefab", [] {
  ShopController::ShowDrawCardBuyConfirmLayer(
      OfferOf({Constant::CardPoolTicketItemId, 9}, {Constant::DiamondItemId, 360}), {});
});

}  // namespace

// ---------------------------------------------------------------- what is shown

void UIDrawCardControls::Init(int index) {
  // If there is no pool at this index, ResetUI leaves the buttons, tips and clock hidden and
  // InitUI stops at once.
  _drawItem = Singleton<ShopModel>::Ref().GetDrawItemAtIndex(index);
  ResetUI();
  InitUI();
}

void UIDrawCardControls::ResetUI() {
  // A fade still running would overwrite the alpha and scale set below, and the old pool's clock
  // would go on ticking for the new one.
  engine::KillTweens(TWEEN_ANIM_ID);
  CancelInvoke("RefreshTime");
  Group->alpha = 1;
  Group->takes_touches = true;  // a page may have been on its way
  RemainingObj->SetActive(false);
  TimeObj->SetActive(false);
  for (const auto& button : {FreeObj, SingleObj, MultiObj}) {
    button->Object().SetActive(false);
    button->Object().SetLocalScale(1);
  }
  TipsObj->SetActive(false);
}

void UIDrawCardControls::InitUI() {
  if (!_drawItem) return;
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(_drawItem->ID);
  NameText->SetText(row ? row->name() : "");
  (IsFree(*_drawItem) ? FreeObj : SingleObj)->Object().SetActive(true);
  TipsObj->SetActive(!IsFree(*_drawItem));
  RemainingObj->SetActive(_drawItem->IsTutorial());
  TimeText->font_size = (_drawItem->IsTutorial() ? 20.0f : 22.0f) / TimeText->unit;
  RefreshRemaining();
  constexpr float kMinute = 60;
  // The first call comes without delay, then one each minute. A pool without an end time keeps its
  // clock hidden, as ResetUI left it.
  if (_drawItem->EndTime > 0) Invoke("RefreshTime", 0, kMinute, [this] { RefreshTime(); });
  RefreshCosts();
}

void UIDrawCardControls::RefreshRemaining() {
  RemainingText->SetText(
      Format(Word("UI_Lobby_DrawCardLayer_Prefab_2"), _drawItem->BuyLimit - _drawItem->BuyCount));
}

void UIDrawCardControls::RefreshTime() {
  int days = 0, hours = 0, minutes = 0;
  const bool is_open = TimeTools::Convert(_drawItem->EndTime, days, hours, minutes);
  TimeObj->SetActive(is_open);
  if (is_open) return TimeText->SetText(Format(Word("UI_Lobby_DrawCardLayer_Prefab_1"), days, hours));
  // Stopped before the message goes out: a listener may give these controls another pool, whose
  // new clock must not be cancelled afterwards.
  CancelInvoke("RefreshTime");
  MessageCenter::DispatchMessage(kDrawPoolEnded);
}

void UIDrawCardControls::RefreshCosts() {
  SetPicture(SingleCostIcon, _drawItem->ConsumeItemIconPath);
  SingleCostText->SetText(std::to_string(_drawItem->ConsumeItemNum));
  // Has to be settled before the choice of the main button below, which asks whether this one is
  // visible.
  MultiObj->Object().SetActive(_drawItem->MultiConsumeItemID > 0 && _drawItem->Available(DrawType::Multi));
  SetPicture(MultiCostIcon, _drawItem->MultiConsumeItemIconPath);
  MultiCostText->SetText(std::to_string(_drawItem->MultiConsumeItemNum));

  const auto mark = [this](engine::Object* corner, DrawType type) {
    const Price price = PriceOf(*_drawItem, type);
    // The number appears only when the tickets cover this draw: at a price of 10, 12 held show 12,
    // while 7 held show 0. The tutorial pool shows none.
    const bool counts = !_drawItem->IsTutorial() && price.item > 0 && price.Has();
    RedPointController::CreateRedPoint(corner, RedPointType::GreenImgAndNum, counts ? price.Held() : 0);
  };
  mark(SingleRedPoint.Get(), DrawType::Single);
  mark(MultiRedPoint.Get(), DrawType::Multi);
  RedPointController::CreateRedPoint(FreeRedPoint.Get(), RedPointType::Img, IsFree(*_drawItem));
  // The lamp shines on the biggest draw that his tickets cover.
  const bool many = MultiObj->Object().ActiveSelf() && (PriceOf(*_drawItem, DrawType::Multi).Has() ||
                                                        !PriceOf(*_drawItem, DrawType::Single).Has());
  // With prices of 1 and 10, 12 tickets light the multiple draw and 4 the single one. With none
  // held the multiple draw is lit again, as long as it is visible.
  SetMain(*MultiObj, many);
  SetMain(*SingleObj, !many);
  // A key is as yellow as the lamp.
  const bool takes_keys = _drawItem->ConsumeItemID == Constant::DrawCardAdvancedKeyItemId;
  KeyPlate->SetActive(takes_keys);
  // Comes after SetMain, which may have given this text the dark ink of a main button.
  if (takes_keys) SingleCostText->color = kPaper;
}

void UIDrawCardControls::OnCardsDrawn(int pool) {
  if (!_drawItem || pool != _drawItem->ID) return;
  // Fetched anew, so that the count of draws is the current one. If the pool is gone, _drawItem
  // stays null and the handlers do nothing from then on.
  _drawItem = Singleton<ShopModel>::Ref().GetDrawItemById(pool);
  if (!_drawItem) return;
  RefreshRemaining();
  RefreshCosts();
}

void UIDrawCardControls::OnDrawCardAgainEvent(int pool, int type) {
  if (_drawItem && pool == _drawItem->ID) OnDrawClicked(type);
}

void UIDrawCardControls::OnRefreshPlayerInfoEvent(int item) {
  // The test for a positive id keeps an update without an item from matching a pool that has no
  // cost item.
  if (_drawItem && item > 0 && (item == _drawItem->ConsumeItemID || item == _drawItem->MultiConsumeItemID))
    RefreshCosts();
}

void UIDrawCardControls::Fade(bool fadeIn, bool animated) {
  if (!_drawItem) return;
  engine::KillTweens(TWEEN_ANIM_ID);
  // Fading in starts both alpha and button scale at SCALE_FROM. Fading out starts at 1, so the
  // buttons keep their size and only the alpha falls.
  const float from = fadeIn ? SCALE_FROM : 1;
  Group->alpha = from;
  // Touches stop as soon as a fade out begins, not when it ends.
  Group->takes_touches = fadeIn;
  for (const auto& button : {FreeObj, SingleObj, MultiObj}) button->Object().SetLocalScale(from);
  const auto grow = [&](engine::Button& button) {
    return engine::ScaleTo(button.Object(), 1, animated ? SCALE_TIME : 0).SetEase(EaseType);
  };
  engine::Sequence sequence;
  // Without animation the same sequence runs with zero durations. The buttons grow after the fade,
  // the multiple one slightly behind the single one.
  sequence.Append(engine::FadeTo(*Group, fadeIn ? 1 : 0, animated ? FADE_TIME : 0));
  if (IsFree(*_drawItem))
    sequence.Append(grow(*FreeObj));
  else
    sequence.Append(grow(*SingleObj)).Join(grow(*MultiObj).SetDelay(animated ? SCALE_DELAY_TIME : 0));
  // This id lets ResetUI and the next Fade stop the sequence.
  sequence.SetId(TWEEN_ANIM_ID);
}

// ---------------------------------------------------------------- drawing

void UIDrawCardControls::OnDrawClicked(int type) {
  if (!_drawItem) return;
  enum GuideStep { kSingle = 301, kMulti, kTutorial };
  const auto draw_type = static_cast<DrawType>(type);
  // Reports 301 for a single draw, 302 for a multiple one and 303 for either in the tutorial pool.
  ReportStep(_drawItem->IsTutorial() ? kTutorial : draw_type == DrawType::Single ? kSingle : kMulti);
  // The answer may come after a dialog, when the controls are gone or show another pool. So the
  // pool's id is copied now, and the controls are held by a reference that is tested before the
  // request.
  CheckCondition(draw_type,
                 [self = engine::Ref<UIDrawCardControls>(this), pool = _drawItem->ID, draw_type](bool may) {
                   if (!may || !self) return;
                   Singleton<ResourceAnimController>::Ref().Clear();
                   Singleton<ShopController>::Ref().OnReq1713(pool, draw_type);
                 });
}

void UIDrawCardControls::CheckCondition(DrawType drawType, Result outVerifyResult) {
  // The value of the draw type is also its number of draws: with a limit of 20 and 12 used, 8 are
  // left, which is too few for a type of value 10.
  const bool is_short = _drawItem->BuyLimit - _drawItem->BuyCount < static_cast<int>(drawType);
  if (!_drawItem->SellOut() && !is_short) return IsEnough(drawType, std::move(outVerifyResult));
  // A sold-out pool that is also short gives both toasts, but still a single answer of false.
  if (is_short) ToastManage::MakeUIText(Word("UI_Lobby_DrawCardLayer_Prefab_10"));
  if (_drawItem->SellOut()) ToastManage::MakeUIText(Word("UI_Lobby_DrawCardLayer_Prefab_5"));
  outVerifyResult(false);
}

void UIDrawCardControls::IsEnough(DrawType drawType, Result outVerifyResult) {
  const Price ticket = PriceOf(*_drawItem, drawType);
  if (ticket.Has()) return outVerifyResult(true);
  // Only the gap is offered: for a price of 10 with 1 held, 9 are missing, and at 40 apiece they
  // cost 360.
  const Price missing{ticket.item, ticket.count - ticket.Held()};
  const Price cost{_drawItem->BuyItemId, _drawItem->BuyItemPrice * missing.count};
  // With no price for the ticket there is nothing to confirm, so the player is asked to get more
  // of it and this draw ends.
  if (cost.count < 1) {  // nobody sells them
    ticket.AskForMore(this);
    return outVerifyResult(false);
  }
  ShopController::ShowDrawCardBuyConfirmLayer(
      OfferOf(missing, cost), [self = engine::Ref<UIDrawCardControls>(this), cost, drawType,
                               result = std::move(outVerifyResult)](bool confirmed) {
        // Checked when the player answers, because what he holds may have changed while the dialog
        // was open.
        const bool can_pay = cost.Has();
        if (confirmed && can_pay)
          SDKManager::AddSDKEvents(SDKManager::SDK_Event_DiamondDraw, static_cast<float>(drawType));
        if (confirmed && !can_pay) cost.AskForMore(self.Get());
        // No purchase is sent from here; a yes leads straight on to the draw request. Declining,
        // or being unable to pay, ends the draw.
        result(confirmed && can_pay);
      });
}

void UIDrawCardControls::OnTipsClicked() {
  if (!_drawItem) return;
  // The additional sentence stands in front of the tips while DrawCardTimes is 0 or 1.
  constexpr int kPromised = 2;
  const std::string promise =
      Singleton<ShopModel>::Ref().DrawCardTimes < kPromised ? Word("UI_Lobby_Basic_DrawCards_Prefab_4") : "";
  UIDrawCardOddsLayer::Show(_drawItem->ID,
                            promise + Format(_drawItem->Tips(), _drawItem->BuyLimit - _drawItem->BuyCount));
}

void UIDrawCardControls::OnDrawCardRecordsClicked() {
  // The kind of pools whose records open when no pool is set.
  constexpr int kStanding = 2;
  ShopController::ShowDrawCardRecordsLayer(_drawItem ? _drawItem->CardPoolType : kStanding);
}

}  // namespace Game
