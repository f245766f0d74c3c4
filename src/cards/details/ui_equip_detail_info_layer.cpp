/*
 * Shows one equipment card: the layer supplies the title, the first tab and the skill's table row,
 * and the view draws picture, story, stars and numbers. The view keeps the card's id from the
 * bundle and looks the card up in CardModel for each redraw, so it shows what the model holds at
 * that moment. On a new level both classes handle the same event: the layer shows the skill's
 * gain, the view grows HP and attack. Both take lv - 1 as the level before, so the model must be
 * raised before the event is sent.
 */
#include "cards/details/ui_equip_detail_info_layer.h"

#include "config/item_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIEquipDetailInfoLayer)
DESCRIBED(UIEquipDetailInfoView)

namespace {

// The card travels under BaseCardKey, the same key from which the view's OnEnter takes its id.
const ShotOf kEquipDetailInfoShot("UI_Lobby_Equip_DetailInfo_Prefab", [] {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_Equip_DetailInfo, LayerKind::Screen,
      Bundle().Put(UICardDetailInfoLayer::BaseCardKey, Singleton<CardModel>::Ref().GetBaseCard(2004)));
});

}  // namespace

std::string UIEquipDetailInfoLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_10");
}

IUIView* UIEquipDetailInfoLayer::InitTabView(int tabIndex) {
  return tabIndex == Info ? UIEquipDetailInfoView::Load(*ContentTrans)
                          : UIItemDetailInfoLayer::InitTabView(tabIndex);
}

// Hides the gain until OnCardUpgradeEvent finds a new one.
void UIEquipDetailInfoLayer::Reset() {
  UIItemDetailInfoLayer::Reset();
  SkillUpgradeAddedValue->Object().SetActive(false);
}

// Null when no card is shown or the card is not an EquipCard; callers must test it.
const Cfg_SkillDefine_JsonData* UIEquipDetailInfoLayer::SkillDefineJsonData() const {
  const auto equip = std::dynamic_pointer_cast<EquipCard>(UICardDetailInfoLayer::Card());
  return equip ? equip->cfgSkill : nullptr;
}

void UIEquipDetailInfoLayer::OnCardUpgradeEvent(const std::shared_ptr<BaseCard>& card) {
  const auto* skill = SkillDefineJsonData();
  // The event also comes for cards that are not on this screen, and the cards are compared by
  // pointer, not by id.
  if (!card || !skill || card != UICardDetailInfoLayer::Card()) return;
  Refresh();
  // The card already has its new level here: one just raised to 5 asks for the step from 4.
  const int gain = GetSkillAddedAttack(CreateEquipCardUpgradeTipsCell(card->id, card->lv - 1, *skill));
  SkillUpgradeAddedValue->Object().SetActive(gain > 0);
  SkillUpgradeAddedValue->SetText(Format("+{0}", gain));
}

// ---- The first tab ----

void UIEquipDetailInfoView::OnEnter(const BundlePtr& bundle) {
  const auto card = bundle ? bundle->Get(UICardDetailInfoLayer::BaseCardKey) : nullptr;
  // With id 0 Card() returns null, and Show and RefreshUI then leave the view as it is.
  id_ = card ? card->id : 0;
  UpgradeObj->busy = false;
  UpgradeEffect->SetActive(false);
  Show();
}

void UIEquipDetailInfoView::Show() {
  const auto equip = Card();
  if (!equip) return;
  Name->SetText(equip->cfgItem ? equip->cfgItem->itemName() : "");
  Story->SetText(equip->cfg->story());
  TextStar->SetText(std::to_string(equip->star()));
  SetPicture(CardRarityIcon, Constant::Pick(Constant::ImgCardRarePaths, equip->rare));
  // An owned card gets the level strip, one not owned the other object; the two are never switched
  // on together here.
  UpgradeObj->Object().SetActive(equip->active);
  UnActiveObj->SetActive(!equip->active);
  FlashCard->Show(*equip);
  RefreshUI();
}

std::shared_ptr<EquipCard> UIEquipDetailInfoView::Card() const {
  return id_ ? std::dynamic_pointer_cast<EquipCard>(Singleton<CardModel>::Ref().GetBaseCard(id_)) : nullptr;
}

void UIEquipDetailInfoView::RefreshUI() {
  const auto equip = Card();
  if (!equip) return;
  HP->Show(equip->cfgLvUp ? equip->cfgLvUp->hpMaxAdd : 0);
  Attack->Show(equip->cfgLvUp ? equip->cfgLvUp->atkAdd : 0);
  if (equip->active) UpgradeObj->Show(*equip);
}

void UIEquipDetailInfoView::OnCardUpgradeEvent(const std::shared_ptr<BaseCard>& card) {
  RefreshUI();
  const auto equip = Card();
  const auto* before = equip ? Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(id_, equip->lv - 1) : nullptr;
  // Tested after RefreshUI, so the numbers are right even when there is no row for the level
  // before or the event is about another card.
  if (!before || !equip->cfgLvUp || card != equip) return;
  // Off and on again, so that the effect starts anew if the last level left it active.
  UpgradeEffect->SetActive(false);
  UpgradeEffect->SetActive(true);
  HP->Grow(before->hpMaxAdd, equip->cfgLvUp->hpMaxAdd, 1);
  Attack->Grow(before->atkAdd, equip->cfgLvUp->atkAdd);
}

}  // namespace Game
