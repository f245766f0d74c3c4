/*
 * Fills the small dialogs about equipment, a hero and newly unlocked cards from what the intent
 * carries. In the first two, OnEnter writes the texts, adds skill lines and makes the box higher
 * by their height, and Start then moves the box beside the touch. Their skill icons are borrowed,
 * so OnDestroy hands them back before the base class cleans up.
 */
#include "ui/dialogs/card_tips.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "config/desc_expression.h"
#include "config/item_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "ui/award/common_award.h"
#include "ui/dialogs/tips.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"
#include "ui/tiles/skill_icon.h"

namespace Game {

DESCRIBED(EquipTips)
DESCRIBED(NpcTipsItem)
DESCRIBED(NpcTips)
DESCRIBED(NewUnlockLayer)

namespace {

const ShotOf kHero("Ux_Npc_Tips_Prefab",
                   [] { UITools::ShowNpcTips(Singleton<CardModel>::Ref().GetBaseCard(1003)); });

/// Behind a name of whatever length.
void ShowLevel(engine::Text& text, const engine::Text& name, int level) {
  // The name must have its text already, because its width decides where the level goes: a name
  // 120 wide puts the level at x 155. The height stays as it was.
  text.SetText(Format("{0}{1}", level, LanguageMgr::LanguageUI("battle_role_info_1")));
  text.Object().SetAnchoredPosition({name.PreferredWidth() + 35, text.Object().AnchoredPosition().y});
}

void PutBesideTouch(engine::Object& box) {
  // A true result means the box has been dealt with and no touch position is needed.
  if (CentreWithoutTouch(box)) return;
  const auto touch = TouchOnCanvas();
  if (!touch) return;
  const float canvas = LayerManager::GetInstance().GetRootCanvas()->Size().x;
  box.SetAnchoredPosition({BesideTouch(touch->x, box.Size().x, canvas), 0});
}

void GiveIconsBack(engine::Object& lines) {
  // The icons hang below the lines and would be destroyed with the dialog if they weren't recycled
  // first. The search includes hidden ones.
  for (RecycleAsset* icon : lines.GetAllBelow<RecycleAsset>(true)) icon->DoRecycle();
}

}  // namespace

// ---------------------------------------------------------------- equipment

void EquipTips::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Gives null when the extra is missing or holds another kind of card; the dialog then opens with
  // the texts of its prefab.
  const auto equip = std::dynamic_pointer_cast<EquipCard>(intent->Extras().Get(kEquip));
  if (!equip) return;
  TextName->SetText(equip->cfgItem ? equip->cfgItem->itemName() : "");
  ShowLevel(*TextLv, *TextName, equip->lv);
  const auto* row = Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(equip->id, equip->lv);
  TextAttrib->SetText(row ? fmt::format("<color=#BA8C58FF>{}</color> {}",
                                        LanguageMgr::LanguageUI("tip_attr_note"), row->hpMaxAdd)
                          : "");
  // From here on each early return leaves the box at its own height, with name, level and
  // attribute already written.
  if (NpcTipItemPrefab.empty() || !PanelSkills) return;
  engine::Object* line = UITools::LoadPrefab(LayerType(NpcTipItemPrefab).Path(), PanelSkills.Get());
  if (!line) return;
  line->SetLocalPosition(engine::Vec3(0));
  const CardDetailPtr card = CreateSingleCardDetail(equip->id, 0, 0, equip->lv, 1);
  auto* item = line->Get<NpcTipsItem>();
  if (!item || !card || !equip->cfgSkill) return;
  item->Init(equip->cfgSkill->skill_id, card->desc);
  // Has to follow Init, which may make the line higher. A box of 200 with a line of 80 becomes
  // 280.
  TipsBg->SetHeight(TipsBg->Size().y + line->Size().y);
}

void EquipTips::Start() {
  PutBesideTouch(*TipsBg);
}

void EquipTips::OnDestroy() {
  if (PanelSkills) GiveIconsBack(*PanelSkills);
  BaseDialogLayer::OnDestroy();
}

// ---------------------------------------------------------------- a hero

void NpcTipsItem::Init(int skill, const std::string& words) {
  TextSkillDesc->SetText(words);
  // The line grows with its text but never shrinks: at 60 high, a text of 70 makes it 86, while a
  // text of 30 leaves it at 60.
  Object().SetHeight(std::max(Object().Size().y, TextSkillDesc->PreferredHeight() + 16));
  // The icon is optional; the words stay without it. It sits below PanelSkillIcon, where
  // GiveIconsBack finds it later.
  if (auto* icon = UxShareManager::CreateShareUI<SkillIcon>(UxShareManager::SkillIcon, PanelSkillIcon.Get()))
    icon->Init(skill, 0, 0);
}

void NpcTips::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const auto hero = std::dynamic_pointer_cast<HeroCard>(intent->Extras().Get(kHero));
  if (!hero) return;
  const auto value = [](const char* what, int number) {
    return fmt::format("{}<color=#F1E2C7FF>{}</color> ", LanguageMgr::LanguageUI(what), number);
  };
  TextName->SetText(hero->cfg->hero_name());
  ShowLevel(*TextLv, *TextName, hero->lv);
  if (const auto icon = UITools::LoadObject<engine::Sprite>(hero->cfg->career_icon)) ImgIcon->sprite = icon;
  // A hero without a level row shows 0 for both health and attack.
  TextHp->SetText(value("battle_role_info_2", hero->cfgLvUp ? hero->cfgLvUp->hpMax : 0));
  TextAtk->SetText(value("battle_role_info_3", hero->cfgLvUp ? hero->cfgLvUp->attack : 0));

  float below = 0;
  for (const HeroCard::Skill& skill : hero->skills) {
    const auto type = static_cast<SkillType>(skill.cfgSkill ? skill.cfgSkill->skill_type : 0);
    // Skills of these four types, and those without a config, get no line. The config is tested
    // first, so the 0 that stands in for a missing type decides nothing.
    if (!skill.cfgSkill || type == SkillType::ATTACK || type == SkillType::DERIVATIVE_SKILL ||
        type == SkillType::TALENT || type == SkillType::SELECTION)
      continue;
    engine::Object* line = UITools::LoadPrefab(LayerType(PREFAB_NPC_TIPS_ITEM).Path(), PanelSkills.Get());
    auto* item = line ? line->Get<NpcTipsItem>() : nullptr;
    if (!item) continue;
    // The words are worked out for skill level 1, but with the hero's attack at its present level
    // and the level of the player.
    item->Init(skill.id, SkillDescExpression::RunParameterExpr(
                             {.CfgSkillDefine = skill.cfgSkill,
                              .SkillLv = 1,
                              .CurAtk = hero->cfgLvUp ? hero->cfgLvUp->attack : 0,
                              .PlayerLv = Singleton<PlayerModel>::Ref().BaseInfo.playerLv}));
    // Lines are stacked downwards. Two lines of 80 and 100 stand at 0 and -80, and the box grows
    // by 180. Skipped skills leave no gap, as only placed lines add to the sum.
    line->SetAnchoredPosition({0, -below});
    below += line->Size().y;
  }
  TipsBg->SetHeight(TipsBg->Size().y + below);
}

void NpcTips::Start() {
  PutBesideTouch(*TipsBg);
}

void NpcTips::OnDestroy() {
  GiveIconsBack(*PanelSkills);
  BaseDialogLayer::OnDestroy();
}

// ---------------------------------------------------------------- new cards to win

namespace {

constexpr int kWithoutScrolling = 6;

}  // namespace

void NewUnlockLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  if (!intent->GetExtras() || !CardScrollRect) return;
  int shown = 0;
  // Serves both lists, which differ in their key and in the lookup that turns a card id into an
  // item.
  const auto show = [&](Extra<std::vector<int>> cards, const Cfg_Item_JsonData* (*item_of)(int)) {
    for (const int id : intent->Extras().Get(cards)) {
      const Cfg_Item_JsonData* item = item_of(id);
      auto* award = item ? UxShareManager::CreateShareUI<CommonAward>(UxShareManager::CommonAward,
                                                                      CardScrollRect->Content.Get())
                         : nullptr;
      // Cards without an item or a tile aren't counted, so the decision about scrolling rests on
      // what is really there.
      if (!award) continue;
      ++shown;
      // The tile wants the item id, not the card id from the list.
      award->Init(item->itemId, 1, [](CommonAward* tapped) { tapped->ShowItemDesc(); });
    }
  };
  show(NewUnlockHeroListKey, &Cfg_Item_JsonReader::GetItemDataFromHeroCfgId);
  show(NewUnlockEquipListKey, &Cfg_Item_JsonReader::GetItemDataFromEquipCfgId);
  // Up to six awards stand still, and the seventh turns scrolling on.
  CardScrollRect->SetEnabled(shown > kWithoutScrolling);
}

void NewUnlockLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // The member is emptied before the action runs, so the action can't run twice even if it leads
  // back here. It comes after the base class has finished its own exit.
  if (const Action after = std::exchange(OnExitFunc, {})) after();
}

}  // namespace Game
