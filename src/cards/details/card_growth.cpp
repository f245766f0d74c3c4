/*
 * Works out what a card's next level costs, animates a number as it rises, and draws the strip
 * that leads to the next level. The strip remembers its card by id and looks it up anew when it
 * draws, so it follows the collection rather than an old object. Refresh turns the price into
 * labels and buttons and leaves the copies bar to DoProcress, which also runs alone after surplus
 * copies are converted.
 */
#include "cards/details/card_growth.h"

#include <algorithm>
#include <cmath>

#include "cards/card_controller.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "engine/motion/tween.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/item_model.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UICardAttribute)
DESCRIBED(UICardLevelStrip)

// ---- What a level costs ----

std::optional<LevelPrice> LevelPrice::Of(const BaseCard& card) {
  // Hero and equipment rows are different types that share these field names, so one generic
  // lambda reads both. A null row gives no price.
  const auto price = [](const auto* row) {
    return row ? std::optional(LevelPrice{row->consumeId1, row->consumeNum1, row->consumeId2,
                                          row->consumeNum2, row->needCardTotalLevel})
               : std::nullopt;
  };
  if (const auto* hero = dynamic_cast<const HeroCard*>(&card)) return price(hero->cfgLvUp);
  if (const auto* equip = dynamic_cast<const EquipCard*>(&card)) return price(equip->cfgLvUp);
  return std::nullopt;
}

bool LevelPrice::CanPay() const {
  const ItemModel& bag = Singleton<ItemModel>::Ref();
  // The top level is ruled out first, because its -1 is a marker and not a number of copies to
  // compare.
  return !IsTop() && bag.IsEnough(consumeId1, consumeNum1) && bag.IsEnough(consumeId2, consumeNum2) &&
         Singleton<CardModel>::Ref().CheckNeedCardTotalLevel(needCardTotalLevel);
}

// ---- A number that grows ----

void UICardAttribute::Show(int value) {
  // A pulse still running would keep changing the scale that is reset below, and could bring
  // AddValue back at its end.
  engine::KillTweens(*Value);
  Anim->Stop();  // it may still count for another card
  Value->Object().SetLocalScale(Value->unit);
  Value->SetText(Shown(value));
  AddValue->Object().SetActive(false);
}

void UICardAttribute::Grow(int from, int to, int least_pulses) {
  constexpr float kCountTime = 0.65f, kSwellTime = 0.065f, kSwollen = 1.4f;
  Show(from);
  const int gain = to - from;
  if (gain != 0) Anim->Do(Value.Get(), kCountTime, to, with_sign);
  // Growing from 10 to 13 gives three pulses of 0.13 seconds each, while the number counts up over
  // 0.65. With no gain but least_pulses at 1, the text swells once and AddValue stays hidden.
  const int pulses = std::max(gain, least_pulses);
  if (pulses < 1) return;
  AddValue->SetText(Format("+{0}", gain));
  engine::Sequence pulse;
  pulse.Append(engine::ScaleTo(Value->Object(), kSwollen * Value->unit, kSwellTime));
  pulse.Append(engine::ScaleTo(Value->Object(), Value->unit, kSwellTime));
  // The target is what lets KillTweens in Show find this sequence.
  pulse.SetTarget(*Value).SetLoops(pulses);
  pulse.OnComplete(this, [this, gain] { AddValue->Object().SetActive(gain > 0); });
}

// ---- The way to the next level ----

void UICardLevelStrip::Show(const BaseCard& card) {
  id_ = card.id;
  Refresh();
}

void UICardLevelStrip::Refresh() {
  const CardModel::Card card = Singleton<CardModel>::Ref().Get(id_);
  const auto price = card ? LevelPrice::Of(*card) : std::nullopt;
  // Without a card or a price the strip keeps what it last showed.
  if (!price) return;
  Level->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_CardDetail_Level"), card->lv));
  ConsumeNum->SetText(std::to_string(price->consumeNum2));
  PreviewConsumeNum->SetText(std::to_string(price->consumeNum2));
  const Cfg_Item_JsonData* copy = Cfg_Item_JsonReader::GetConfig(price->consumeId1);
  SetPicture(CopyIcon, copy ? copy->icon : "");
  // At the highest level the needed number is passed on as -1, which DoProcress reads as the top.
  DoProcress(Singleton<ItemModel>::Ref().GetNum(price->consumeId1), price->consumeNum1);
  const bool can_pay = price->CanPay();
  UpgradeButton->Object().SetActive(can_pay);
  UpgradeVfx->SetActive(can_pay);
  LevelUpTip->SetActive(can_pay);
  // At most one of the two buttons shows. At the highest level neither does, since CanPay is false
  // there as well.
  PreviewButton->Object().SetActive(!can_pay && !price->IsTop());
}

void UICardLevelStrip::DoProcress(int num, int needNum) {
  const bool top = needNum == -1;
  const CardModel::Card card = Singleton<CardModel>::Ref().Get(id_);
  const bool equipment = card && card->ty == CardItemType::EquipCard;
  ProgressValue->SetText(!top        ? Format("{0}/{1}", num, needNum)
                         : equipment ? std::to_string(num)
                                     : Format("{0}/Max", num));
  OverFlowConvertButton->Object().SetActive(top);
  convert_look_.Show(*OverFlowConvertButton, num > 0);
  const bool full = top ? equipment : num >= needNum;
  ProgressBarFull->Object().SetActive(full);
  ProgressBar->Object().SetActive(!full);
  // Three copies of four fill 0.75 of the bar; six of four are held at 1. A need below 1 skips the
  // division, which also covers the -1 of the top level.
  const float share =
      needNum < 1 ? 1 : std::clamp(static_cast<float>(num) / static_cast<float>(needNum), 0.f, 1.f);
  // At the top, equipment shows the full bar at 1, while a hero's ordinary bar is set to 0 beside
  // its "/Max" text.
  ProgressBar->value = ProgressBarFull->value = top && !equipment ? 0 : share;
}

void UICardLevelStrip::OnUpgradeClicked() {
  if (!busy) CardController::ShowCardUpgradeDialog(id_, false);
}

void UICardLevelStrip::OnPreviewClicked() {
  CardController::ShowCardUpgradeDialog(id_, true);
}

void UICardLevelStrip::OnOverFlowConvertClicked() {
  const CardModel::Card card = Singleton<CardModel>::Ref().Get(id_);
  const auto price = card ? LevelPrice::Of(*card) : std::nullopt;
  if (!price) return;
  const int copies = Singleton<ItemModel>::Ref().GetNum(price->consumeId1);
  if (copies < 1) return ToastManage::MakeUIText(LanguageMgr::LanguageUI("ui_lobby_card_11"));
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(price->consumeId1);
  if (!item) return;
  const Cfg_Item_JsonData* other = Cfg_Item_JsonReader::GetConfig(item->overflowChangeItem);
  // The rate applies to each copy and the total is rounded down: 0.5 for 5 copies makes 2.5, so 2
  // are promised.
  const int made = static_cast<int>(std::floor(item->overflowChangeItemNum * static_cast<float>(copies)));
  // The lambda copies the item's id because the price is a local that is gone by the time the
  // player answers.
  UITools::ShowConfirm(
      Format(LanguageMgr::LanguageUI("ui_lobby_card_12"), copies, item->itemName(), made,
             other ? other->itemName() : ""),
      Owned(this, [id = price->consumeId1] { Singleton<CardController>::Ref().OnReq1305(id); }));
}

void UICardLevelStrip::OnOverFlowConverted(int itemID) {
  const CardModel::Card card = Singleton<CardModel>::Ref().Get(id_);
  const auto price = card ? LevelPrice::Of(*card) : std::nullopt;
  // Conversions of other items are ignored. For its own, the strip is drawn at once as a top level
  // with no copies left.
  if (price && price->consumeId1 == itemID) DoProcress(0, -1);
}

}  // namespace Game
