/*
 * Fills a small pooled tile with a battle card and passes taps on to its owner. SetCard compares
 * the new card with the last one, which survives recycling, and reloads background and picture
 * only where they differ.
 */
#include "battle/view/simple_card_view.h"

#include "battle/core/card_words.h"
#include "battle/core/pvp_scene_model.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "foundation/asset_bundle_manager.h"
#include "model/cards/flash_card_model.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIBattleSimpleCardView)

UIBattleSimpleCardView* UIBattleSimpleCardView::CreateSimpleCardView(engine::Object* parent) {
  auto* view = AssetBundleManager::Instance().LoadPrefab<UIBattleSimpleCardView>(
      LoadConfigMgr::GetResourceCode(BATTLE_SIMPLE_CARD));
  if (view) UITools::AddChildToParent(parent, &view->Object());
  return view;
}

void UIBattleSimpleCardView::OnClicked() {
  if (clicked_) clicked_(card_);
}

void UIBattleSimpleCardView::OnRecycle() {
  RecycleAsset::OnRecycle();
  // A pooled tile must not keep alive or call what its last user captured.
  clicked_ = nullptr;
}

std::string UIBattleSimpleCardView::GetBackgroundPath(const PVP::Card& card) {
  if (card.Owner == 0) return FlashCardModel::CardFront("Item", 0, "Small");
  const PVP::RolePtr hero = Battle().GetRole(card.OwnerCellId);
  // A missing hero or configuration falls back to type 0.
  return FlashCardModel::SmallCardFront(hero && hero->Cfg ? hero->Cfg->heroType : 0, 0);
}

void UIBattleSimpleCardView::SetTalent(const PVP::Card& card) {
  const Cfg_HeroTalent_JsonData* talent = nullptr;
  // The table is searched only for owned cards that are neither equipment nor items. The owner in
  // the card's configuration goes before the one on the card.
  const bool by_talent = card.Owner != 0 && card.CfgSkillType != static_cast<int>(SkillType::EQUIP) &&
                         card.CfgSkillType != static_cast<int>(SkillType::ITEM) &&
                         Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill(
                             card.SkillId, card.Cfg ? card.Cfg->owner : card.Owner, talent) &&
                         talent;
  TalentIcon->Object().SetActive(by_talent);
  if (by_talent) TalentIcon->sprite = UITools::LoadObject<engine::Sprite>(talent->icon_small);
}

void UIBattleSimpleCardView::SetCard(const PVP::CardPtr& card) {
  if (!card) return;
  // Holding the old pointer keeps that card alive for the comparisons below.
  const PVP::CardPtr old = std::exchange(card_, card);
  const bool other_hero = !old || old->Owner != card->Owner || old->OwnerCellId != card->OwnerCellId;
  if (other_hero) Background->sprite = UITools::LoadObject<engine::Sprite>(GetBackgroundPath(*card));
  SetTalent(*card);  // a tile from the pool has lost it, whatever it showed before
  Title->SetText(card->Name);
  // When old is null other_hero is true, so old->Cfg is not reached.
  if (other_hero || old->Cfg != card->Cfg)
    Icon->sprite = card->Cfg ? UITools::LoadObject<engine::Sprite>(PictureOfCard(card)) : nullptr;
}

}  // namespace Game
