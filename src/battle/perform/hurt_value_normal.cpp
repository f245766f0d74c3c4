/*
 * Shows a number in the letters that suit its kind and keeps it inside the screen. Init stores
 * what to show and Refresh switches on the matching text; LateUpdate then hands the first active
 * one to StageView::KeepWhole each frame. WholeWords does the same for a lone text.
 */
#include "battle/perform/hurt_value_normal.h"

#include <algorithm>

#include "battle/control/stage_view.h"
#include "engine/core/object.h"
#include "engine/motion/animator.h"

namespace Game {

DESCRIBED(HurtValueNormal)
DESCRIBED(WholeWords)

namespace {

constexpr float kPlain = 0.8f;  // a critical one is 1

}  // namespace

int HurtValueNormal::GetStateFontIndex(std::string_view state) {
  // The order of the alphabet decides, not the place in the state: "DB" gives 2, as B is tried
  // before D.
  for (const std::string_view kind = "ABCD"; const char letter : kind)
    if (state.find(letter) != state.npos) return letter - 'A' + 1;
  return 5;
}

void HurtValueNormal::Init(const std::string& toastText, const std::string& state, bool isCrit) {
  words_ = toastText;
  curState = state;
  IsCrit = isCrit;
  auto* animator = Get<engine::Animator>();
  // "F" only adds the heavy movement; the font does not depend on it.
  if (animator && state.find('F') != state.npos) animator->Play("heavy");
  Refresh();
}

void HurtValueNormal::Refresh() {
  if (CritImage) CritImage->Object().SetActive(IsCrit);  // fades with the letters: both lie in the same group
  Root->SetLocalScale(IsCrit ? 1 : kPlain);
  Root->SetLocalPosition(ShowOffset);
  // Several indices share a font name, so 1, 3 and 4 light up the same text.
  const std::string_view font = DamageFontPath[GetStateFontIndex(curState)];
  for (const auto& letters : Letters) {
    // Once shown, a text has a longer name.
    const bool shown = letters && letters->Object().Name().starts_with(font);
    if (letters) letters->Object().SetActive(shown);
    if (shown) letters->SetText(words_);
  }
}

void HurtValueNormal::LateUpdate() {
  const auto shown = std::ranges::find_if(
      Letters, [](const auto& letters) { return letters && letters->Object().ActiveSelf(); });
  if (shown != Letters.end()) StageView::KeepWhole(*Root, ShowOffset, **shown);
}

void WholeWords::LateUpdate() {
  if (const auto* words = Get<engine::Text>()) StageView::KeepWhole(Object(), {}, *words);
}

}  // namespace Game
