/*
 * Fills a list cell with a hero's card and decides when its words are explained. UpdateContent
 * sets the flag for the rising level before handing the card to the inherited Init, and
 * UpdatePosition, given the cell's place in the list, starts or hides the tips. AddFirstTip puts
 * the line on the card's kind in the given place.
 */
#include "ui/award/card_detail_cell.h"

#include <utility>

#include "config/hero_tables.h"
#include "config/skill_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "ui/dialogs/battle_card_tip_item.h"

namespace Game {

DESCRIBED(UICardDetailCell)

void UICardDetailCell::UpdateContent(CardDetailPtr cardDetail) {
  SetShowUpgradeAnim();
  Init(std::move(cardDetail), false, true);
}

void UICardDetailCell::UpdatePosition(float position) {
  constexpr float kMiddle = 0.5f, kMoment = 0.3f;
  // An exact comparison: only the cell resting at 0.5 gets its tips, after 0.3 seconds, while one
  // at 0.49 hides them.
  if (position == kMiddle)
    DelayShowKeyWordTip(kMoment);
  else
    HideShowKeyWordTip();
}

void UICardDetailCell::AddFirstTip(engine::Object& place) {
  const CardDetail& card = *GetCardDetail();
  if (!card.cfgSkillDefine) return;
  const auto word = [](const char* key) { return LanguageMgr::LanguageUI(key); };
  const auto add = [&](const std::string& title, const std::string& icon, std::string_view color) {
    BattleCardTipItem::Add(&place, title, icon, "", std::string(color));
  };
  const auto type = static_cast<SkillType>(card.cfgSkillDefine->skill_type);
  // Tools and gear return before the hero is looked at, so they get their line even without one;
  // every other kind needs cfgHero for name, icon and colour.
  if (type == SkillType::SPECIAL || type == SkillType::ITEM)
    return add("<color=#c7c4c3>" + word("ui_battle_37") + "</color>", "UI_Common_IconTool", "#6b625f");
  if (type == SkillType::EQUIP)
    return add("<color=#ebe7e6>" + word("ui_battle_36") + "</color>", "UI_Common_IconGear", "#aba19d");
  if (!card.cfgHero) return;
  const char* kind = type == SkillType::ATTACK        ? "ui_battle_35"
                     : type == SkillType::SUPER_SKILL ? "ui_battle_44"
                                                      : "ui_battle_34";
  add(Format(word("common_of_whom"), card.cfgHero->hero_name(), word(kind)), card.cfgHero->career_icon,
      Constant::Pick(Constant::ColorList16, card.cfgHero->heroType));
}

void UICardDetailCell::OnRefreshCard() {
  if (showUpgradeAnim_ && Object().Active()) AudioMgr::PlayEffect("LevelUp");
}

}  // namespace Game
