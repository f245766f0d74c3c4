/*
 * Turns the computed odds of a pool into labels, both on a pool page and on the sheet with its
 * rules. The static Show packs pool and tips into a bundle under typed keys, and OnEnter takes
 * them out again by the same keys, so the two must change together. The tips travel as one string
 * and are split into lines only when the sheet fills itself.
 */
#include "shop/draws/draw_odds_view.h"

#include <cmath>
#include <string>

#include "config/split.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/offers/shop_model.h"
#include "shop/draws/draw_odds.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(DrawOddsView)
DESCRIBED(UIDrawCardOddsLayer)

void DrawOddsView::Show(int pool) {
  const DrawOdds odds = DrawOdds::Of(pool);
  // Each chance is rounded on its own, so the labels need not add up to 100: 2.5, 10.5 and 87 read
  // 3%, 11% and 87%.
  const auto percent = [](float value) { return std::to_string(static_cast<int>(std::lround(value))) + "%"; };
  EpicText->SetText(percent(odds.Rarity[2]));
  RareText->SetText(percent(odds.Rarity[1]));
  CommonText->SetText(percent(odds.Rarity[0]));
  CommonRow->SetActive(odds.Rarity[0] > 0);
  // Stays empty for a pool that has commons and no promise; setting it anyway clears the words of
  // the pool shown before.
  std::string promise;
  if (odds.EpicHeroWithin)
    promise =
        Format(LanguageMgr::LanguageUI("UI_Lobby_Draw_Item_1"), odds.EpicHeroWithin, percent(odds.EpicInAll));
  else if (odds.Rarity[0] == 0)
    promise = LanguageMgr::LanguageUI("UI_Lobby_Draw_Item_13");
  PromiseText->SetText(promise);
}

void UIDrawCardOddsLayer::Show(int pool, const std::string& tips) {
  LayerManager::ShowLayer(
      kLayer, LayerKind::Dialog,
      Bundle().Put(UIDrawCardOddsLayer::kPool, pool).Put(UIDrawCardOddsLayer::kTips, tips));
}

void UIDrawCardOddsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  Odds->Show(intent->Extras().Get(kPool));
  const std::string tips = intent->Extras().Get(kTips);
  std::string rules;
  // Empty lines are skipped, so a doubled or trailing line break leaves no bare bullet.
  for (const std::string_view rule : Split(tips, '\n'))
    if (!rule.empty()) rules += "<color=#d64a2c>\u25C6</color>  " + std::string(rule) + "\n";
  TipsText->SetText(rules);
}

static void ShowRules(int pool) {
  ShopModel::DrawItem draw;
  draw.ID = pool;
  UIDrawCardOddsLayer::Show(pool, LanguageMgr::LanguageUI("UI_Lobby_Basic_DrawCards_Prefab_4") + draw.Tips());
}
static const ShotOf kOdds({{"UI_Lobby_DrawCard_Odds_Prefab", [] { ShowRules(2); }},
                           {"draw.odds.gilded", [] { ShowRules(6); }}});

}  // namespace Game
