#include "battle/perform/hurt_value_normal.h"

namespace Game {

namespace {

constexpr float kPlain = 0.8f, kHeavy = 1.4f;  // sizes

}  // namespace

int HurtValueNormal::GetStateFontIndex(std::string_view state) {
  for (const std::string_view kind = "ABCD"; const char letter : kind)
    if (state.find(letter) != state.npos) return letter - 'A' + 1;
  return 5;
}

void HurtValueNormal::Init(const std::string& toastText, const std::string& state, bool isCrit, float aside) {
  words_ = toastText;
  curState = state;
  IsCrit = isCrit;
  aside_ = aside;
  Refresh();
}

void HurtValueNormal::Refresh() {
  if (CritImage) CritImage->Object().SetActive(IsCrit);  // fades with the letters: both lie in the same group
  const bool heavy = curState.find('F') != std::string::npos;
  Root->SetLocalScale((IsCrit ? 1 : kPlain) * (heavy ? kHeavy : 1));
  Root->SetLocalPosition(ShowOffset + engine::Vec3(aside_, 0, 0));
  const std::string_view font = DamageFontPath[GetStateFontIndex(curState)];
  for (const auto& letters : Letters) {
    // Once shown, a text has a longer name.
    const bool shown = letters && letters->Object().Name().starts_with(font);
    if (letters) letters->Object().SetActive(shown);
    if (shown) letters->SetText(words_);
  }
}

}  // namespace Game
