/*
 * Shows what one more level brings a card and what it costs, and sends the upgrade. OnEnter takes
 * the card from the collection into baseCard_, and the gains, price and awards are all drawn from
 * that object. The preview flag picks the button and shows the line about what is missing, but
 * both buttons can lead to OnClickUpgrade, which works out the price and conditions again before
 * it sends a request. The action passed with the request closes the layer.
 */
#include "cards/details/ui_card_upgrade_award_layer.h"

#include <utility>

#include "cards/card_controller.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/item_model.h"
#include "publisher/sdk_manager.h"
#include "ui/award/common_award.h"
#include "ui/dialogs/price.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UICardUpgradeAwardLayer)

namespace {

const ShotOf kUpgrade("UI_Lobby_CardUpgrade_Award_Prefab",
                      [] { CardController::ShowCardUpgradeDialog(1003, false); });
/// Without the copies that it takes.
const ShotOf kPreview("card.preview", [] { CardController::ShowCardUpgradeDialog(1001, true); });
const ShotOf kEquip("card.upgrade.equipment", [] { CardController::ShowCardUpgradeDialog(2001, true); });

}  // namespace

void UICardUpgradeAwardLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  baseCard_ = Singleton<CardModel>::Ref().GetBaseCard(extras.Get(IDKey));
  const bool preview = extras.Get(PreviewKey);
  UpgradeButton->Object().SetActive(!preview);
  PreviewButton->Object().SetActive(preview);
  MissingTxt->Object().SetActive(preview);
  if (!baseCard_) return;
  // The tile is made once per showing: OnExit recycles it and clears the pointer, so the next
  // entry makes a new one.
  if (!card_)
    card_ = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, CardTrans.Get());
  if (card_) card_->Init(baseCard_->id);
  CurLevel->SetText(std::to_string(baseCard_->lv));
  NextLevel->SetText(std::to_string(baseCard_->lv + 1));
  ShowGains();
  const auto price = LevelPrice::Of(*baseCard_);
  if (!price) return;
  UpgradeConsumeNum->SetText(std::to_string(price->consumeNum2));
  PreviewConsumeNum->SetText(std::to_string(price->consumeNum2));
  MissingTxt->SetText(Missing(*price));
  const auto* hero = dynamic_cast<const HeroCard*>(baseCard_.get());
  // A hero's cfgLvUp cannot be null here, because LevelPrice::Of gives no price for a null row.
  // Equipment passes 0.
  CreateAwardItemList(hero ? hero->cfgLvUp->levelUpAward : 0);
}

void UICardUpgradeAwardLayer::ShowGains() {
  // Gains are the next row less the present one: an hpMax of 120 now and 132 next shows 12.
  // Without a next row both stay 0, and both numbers are hidden.
  int health = 0, attack = 0;
  const int next = baseCard_->lv + 1;
  if (const auto* hero = dynamic_cast<const HeroCard*>(baseCard_.get())) {
    const auto* row = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(hero->id, next);
    if (row && hero->cfgLvUp)
      health = row->hpMax - hero->cfgLvUp->hpMax, attack = row->attack - hero->cfgLvUp->attack;
  } else if (const auto* equip = dynamic_cast<const EquipCard*>(baseCard_.get())) {
    const auto* row = Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(equip->id, next);
    if (row && equip->cfgLvUp)
      health = row->hpMaxAdd - equip->cfgLvUp->hpMaxAdd, attack = row->atkAdd - equip->cfgLvUp->atkAdd;
  }
  for (const auto& [shown, gain] : {std::pair{HpGain, health}, {AttackGain, attack}}) {
    shown->Object().SetActive(gain > 0);
    shown->Show(gain);
  }
}

/// What keeps the card from its next level; empty: nothing.
std::string UICardUpgradeAwardLayer::Missing(const LevelPrice& price) const {
  // The total level is named before anything else. Coins and copies come after it, with a text of
  // their own when both are short.
  const ItemModel& bag = Singleton<ItemModel>::Ref();
  if (!Singleton<CardModel>::Ref().CheckNeedCardTotalLevel(price.needCardTotalLevel))
    return Format(LanguageMgr::LanguageUI("ui_lobby_teamlineup_31"), price.needCardTotalLevel);
  const bool copies = bag.IsEnough(price.consumeId1, price.consumeNum1);
  if (!bag.IsEnough(price.consumeId2, price.consumeNum2))
    return LanguageMgr::LanguageUI(copies ? "ui_lobby_card_coins" : "card_coins_and_copies");
  return copies ? "" : LanguageMgr::LanguageUI("ui_lobby_teamlineup_18");
}

void UICardUpgradeAwardLayer::CreateAwardItemList(int awardID) {
  const Cfg_Award_JsonData* award = Cfg_Award_JsonReader::GetConfig(awardID);
  AwardTitle->SetActive(award);
  if (!award) return;
  const std::pair<int, int> items[] = {{award->itemId1, award->itemNum1},
                                       {award->itemId2, award->itemNum2},
                                       {award->itemId3, award->itemNum3},
                                       {award->itemId4, award->itemNum4}};
  // A slot without a positive id makes no icon, so an award may fill fewer than four.
  for (const auto& [id, num] : items)
    if (id > 0) UICommonAwardIcon::Create({id, num}, AwardTrans.Get(), AwardScale);
}

void UICardUpgradeAwardLayer::OnClickUpgrade() {
  const auto price = baseCard_ ? LevelPrice::Of(*baseCard_) : std::nullopt;
  // Stops at the highest level, where the -1 in the price must not be taken for a number of
  // copies.
  if (!price || price->IsTop()) return;
  const Price coins{price->consumeId2, price->consumeNum2};
  // Coins are offered only once the total level is reached, since buying them sooner would not
  // open the way. By way of OnClickPreview, a card short of copies has already been turned back.
  if (Singleton<CardModel>::Ref().CheckNeedCardTotalLevel(price->needCardTotalLevel) && !coins.Has())
    return coins.AskForMore(this, [this] { OnClose(); });
  // Whatever still stands in the way is told in a toast, and no request goes out.
  if (const std::string missing = Missing(*price); !missing.empty()) return ToastManage::MakeUIText(missing);
  CardController& controller = Singleton<CardController>::Ref();
  // Equipment is named by its id in the request, the other cards by their uid.
  if (baseCard_->ty == CardItemType::EquipCard)
    return controller.OnReq1303(baseCard_->id, {this, [this] { OnClose(); }});
  controller.OnReq1301(baseCard_->uid, {this, [this] {
                                          SDKManager::AddSDKEvents("reportCardUpGrad",
                                                                   static_cast<float>(baseCard_->rare));
                                          OnClose();
                                        }});
}

void UICardUpgradeAwardLayer::OnClickPreview() {
  const auto price = baseCard_ ? LevelPrice::Of(*baseCard_) : std::nullopt;
  // Coins can be bought; without copies they would not help him.
  if (price && !Singleton<ItemModel>::Ref().IsEnough(price->consumeId1, price->consumeNum1))
    return ToastManage::MakeUIText(Missing(*price));
  // The copies are there at this point, so what is lacking can be coins or the total level, and
  // OnClickUpgrade tells the two apart.
  OnClickUpgrade();
}

void UICardUpgradeAwardLayer::OnReconnected() {
  const auto now = baseCard_ ? Singleton<CardModel>::Ref().GetBaseCard(baseCard_->id) : nullptr;
  // The level numbers, gains and price on screen were drawn for the old level, so a card that has
  // moved on closes the layer. Comparing works because baseCard_ still holds the object taken on
  // entering.
  if (now && now->lv != baseCard_->lv) OnClose();
}

void UICardUpgradeAwardLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // OnEnter creates the award icons afresh, so those left here would pile up beside the new ones.
  UICommonAwardIcon::Dispose(*AwardTrans);
  if (card_) card_->DoRecycle();
  card_ = nullptr;
}

}  // namespace Game
