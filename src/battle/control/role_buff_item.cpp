/*
 * Fills one row about a state from its config entry and the numbers passed in, then sets the row's
 * height to fit its text.
 */
#include "battle/control/role_buff_item.h"

#include "battle/core/battle_state.h"
#include "config/skill_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(RoleBuffItem)

void PutBehind(engine::Text& text, const engine::Text& name) {
  text.Object().SetAnchoredPosition(
      {name.Object().AnchoredPosition().x + name.PreferredWidth() + 10, text.Object().AnchoredPosition().y});
}

void RoleBuffItem::FillUI(int stacknum, int duration, int buffCfgID, float value,
                          const std::string& showValue) {
  const auto* state = Cfg_SkillState_JsonReader::GetConfig(buffCfgID);
  if (!state) return;
  if (const auto picture = UITools::LoadObject<engine::Sprite>(state->icon)) BuffIcon->sprite = picture;
  if (BuffFrame) BuffFrame->Object().SetActive(state->remove == 0);
  TextBuffName->SetText(state->name());
  // A state with an effect_language shows effect() and its turns; one without shows desc() and
  // leaves the turns blank.
  const bool counts_turns = !state->effect_language.empty();
  TextBuff->SetText(
      Format(counts_turns ? state->effect() : state->desc(), static_cast<int>(value), stacknum));
  const char* turns = duration == 0   ? "battle_role_over"
                      : duration == 1 ? "battle_role_turn"
                                      : "battle_role_turns";
  const bool is_counted = counts_turns && duration < PVP::State::kForGood;
  TextTurns->SetText(is_counted ? Format(LanguageMgr::LanguageUI(turns), duration) : "");
  // The name must be set by now, as its width places the turns: a name at x 20 and 100 wide puts
  // them at 130.
  PutBehind(*TextTurns, *TextBuffName);
  // With stack_effet 1 the badge counts turns: duration 3 and stacknum 1 show 3. A count below 2
  // hides it unless showValue is given.
  const int count = state->stack_effet == 1 ? duration : stacknum;
  TextStacknum->Object().SetActive(!showValue.empty() || count > 1);
  TextStacknum->SetText(showValue.empty() ? std::to_string(count) : showValue);
  BuffItemHeight = TextBuff->PreferredHeight() + 30;
  Object().SetHeight(BuffItemHeight);
}

}  // namespace Game
