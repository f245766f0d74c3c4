#include "ui/dialogs/card_tips.h"

#include <fmt/format.h>

#include <utility>

#include "config/item_tables.h"
#include "foundation/language_mgr.h"
#include "model/card_model.h"
#include "ui/award/common_award.h"
#include "ui/dialogs/tips.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

// ---------------------------------------------------------------- equipment

void EquipTips::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const auto equip =
      std::dynamic_pointer_cast<EquipCard>(intent->Extras().GetObject<CardModel::Card>("equip"));
  if (!equip) return;
  TextName->SetText(equip->cfgItem ? equip->cfgItem->itemName() : "");
  TextLv->SetText(fmt::format("{}{}", equip->lv, LanguageMgr::LanguageUI("battle_role_info_1")));
  engine::Object& level = TextLv->Object();
  level.SetAnchoredPosition({TextName->PreferredWidth() + 35, level.AnchoredPosition().y});
  const auto* row = Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(equip->id, equip->lv);
  TextAttrib->SetText(row ? fmt::format("<color=#BA8C58FF>{}</color> {}",
                                        LanguageMgr::LanguageUI("tip_attr_note"), row->hpMaxAdd)
                          : "");
  if (!NpcTipItemPrefab.empty() && PanelSkills)
    if (engine::Object* line = UITools::LoadPrefab(LayerType(NpcTipItemPrefab).Path(), PanelSkills.Get()))
      line->SetLocalPosition(engine::Vec3(0));
}

void EquipTips::Start() {
  if (CentreWithoutTouch(*TipsBg)) return;
  const auto touch = TouchOnCanvas();
  if (!touch) return;
  const float canvas = LayerManager::GetInstance().GetRootCanvas()->Size().x;
  TipsBg->SetAnchoredPosition({BesideTouch(touch->x, TipsBg->Size().x, canvas), 0});
}

// ---------------------------------------------------------------- new cards to win

namespace {

constexpr int kWithoutScrolling = 6;

}  // namespace

void NewUnlockLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  if (!intent->GetExtras() || !CardScrollRect) return;
  int shown = 0;
  const auto show = [&](const char* key, const Cfg_Item_JsonData* (*item_of)(int)) {
    for (const int id : intent->Extras().GetObject<std::vector<int>>(key)) {
      const Cfg_Item_JsonData* item = item_of(id);
      auto* award = item ? UxShareManager::CreateShareUI<CommonAward>(UxShareManager::CommonAward,
                                                                      CardScrollRect->Content.Get())
                         : nullptr;
      if (!award) continue;
      ++shown;
      award->Init(item->itemId, 1, [](CommonAward* tapped) { tapped->ShowItemDesc(); });
    }
  };
  show(NewUnlockHeroListKey, &Cfg_Item_JsonReader::GetItemDataFromHeroCfgId);
  show(NewUnlockEquipListKey, &Cfg_Item_JsonReader::GetItemDataFromEquipCfgId);
  CardScrollRect->SetEnabled(shown > kWithoutScrolling);
}

void NewUnlockLayer::OnExit() {
  BaseDialogLayer::OnExit();
  if (const Action after = std::exchange(OnExitFunc, {})) after();
}

}  // namespace Game
