/*
 * Fills the story tab of a hero from the card in the bundle: texts and pictures first, then the
 * six abilities as letters and as a polygon that unfolds. Everything is drawn once on entry, and
 * nothing here listens for later changes.
 */
#include "cards/details/ui_hero_detail_story_view.h"

#include "cards/details/ui_card_detail_info_layer.h"
#include "config/guide_tables.h"
#include "config/hero_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "ui/parts/html_color.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UIHeroDetailStoryView)

void UIHeroDetailStoryView::OnEnter(const BundlePtr& bundle) {
  const auto card = bundle ? bundle->Get(UICardDetailInfoLayer::BaseCardKey) : nullptr;
  // A missing bundle, a missing card and a card that is no hero all give null here, so one check
  // covers them. The pointer is borrowed from card, which must outlive it.
  const auto* hero = dynamic_cast<const HeroCard*>(card.get());
  if (!hero) return;
  // Story rows are keyed by ten times the hero's id: hero 12 reads row 120. Without a row the
  // description is emptied.
  const Cfg_HeroStory_JsonData* story = Cfg_HeroStory_JsonReader::GetConfig(hero->id * 10);
  Description->SetText(story ? story->desc() : "");
  Camp->SetText(hero->cfg->campName());
  SetPicture(CampIcon, hero->cfg->campIcon);
  SetPicture(Figure, FigureOf(hero->cfg->GetPeakPortrait(hero->activeSkinID)));
  Birthday->SetText(hero->cfg->heroBirth());
  Aligment->SetText(hero->cfg->heroAligment());
  DrawAbility(*hero->cfg);
}

std::string UIHeroDetailStoryView::AbilityLevel(int value) {
  constexpr std::array<std::string_view, 5> kLevels{"D", "C", "B", "A", "S"};
  const std::string_view level = Constant::Pick(kLevels, value);
  // A value for which Pick finds no letter becomes "E".
  return level.empty() ? "E" : std::string(level);
}

void UIHeroDetailStoryView::DrawAbility(const Cfg_Hero_JsonData& hero) {
  constexpr float MAX_MEASURE_VALUE = 6;
  const std::array values{hero.heroDimensional_str, hero.heroDimensional_int, hero.heroDimensional_dex,
                          hero.heroDimensional_wis, hero.heroDimensional_con, hero.heroDimensional_ext};
  // Paired with values by position, so both lists must keep the same order.
  const std::array texts{Str, Int, Dex, Wis, Con, Ext};
  UIAbilityModel->distances.clear();
  for (size_t i = 0; i < values.size(); ++i) {
    texts[i]->SetText(AbilityLevel(values[i]));
    // A value of 2 gives 3 / 6 = 0.5 and a value of 5 reaches the full 1.
    UIAbilityModel->distances.push_back(static_cast<float>(values[i] + 1) / MAX_MEASURE_VALUE);
  }
  // The first corner is repeated to close the outline, which makes seven distances for six
  // abilities.
  UIAbilityModel->distances.push_back(UIAbilityModel->distances.front());
  ParseHtmlColor(Constant::Pick(Constant::ColorList16, hero.heroType), UIAbilityModel->color);
  constexpr float kUnfoldTime = 0.4f;
  // The tween grows from the present scale, so it has to be set to zero first.
  UIAbilityModel->Object().SetLocalScale(0);
  engine::ScaleTo(UIAbilityModel->Object(), 1, kUnfoldTime).SetEase(engine::Ease::OutBack);
}

}  // namespace Game
