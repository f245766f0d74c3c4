#include "battle/perform/hurt_value_normal.h"

#include <algorithm>
#include <cmath>

#include "engine/core/object.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"

namespace Game {

DESCRIBED(HurtValueNormal)

namespace {

constexpr float kPlain = 0.8f;                 // a critical one is 1
constexpr float kLittle = 1.5f, kMost = 2.4f;  // of the letters in it
constexpr float kMuch = 0.6f;                  // of a hero's health

}  // namespace

int HurtValueNormal::GetStateFontIndex(std::string_view state) {
  for (const std::string_view kind = "ABCD"; const char letter : kind)
    if (state.find(letter) != state.npos) return letter - 'A' + 1;
  return 5;
}

void HurtValueNormal::Init(const std::string& toastText, const std::string& state, bool isCrit, float aside,
                           float share) {
  words_ = toastText;
  curState = state;
  IsCrit = isCrit;
  aside_ = aside;
  share_ = share;
  Refresh();
}

void HurtValueNormal::LateUpdate() {
  const auto* canvas = Object().GetAbove<engine::Canvas>();
  const engine::Camera* camera = canvas ? canvas->SeenBy() : nullptr;
  const auto letters =
      std::ranges::find_if(Letters, [](const auto& each) { return each && each->Object().ActiveSelf(); });
  if (!camera || letters == Letters.end()) return;
  constexpr float kMargin = 12;
  const float half = (*letters)->PreferredWidth() * (*letters)->Object().LocalScale().x / 2;
  const auto on_screen = [&](float x) { return camera->WorldToScreen(Root->LocalToWorld({x, 0, 0})).x; };
  const float left = on_screen(-half), right = on_screen(half), edge = camera->PixelRect().size.x;
  if (right <= left) return;
  const float out = std::max(0.0f, kMargin - left) - std::max(0.0f, right - edge + kMargin);
  if (out == 0) return;
  const float unit = 2 * half * Root->LocalScale().x / (right - left);  // of its parent, to a pixel
  Root->SetLocalPosition(Root->LocalPosition() + engine::Vec3(out * unit, 0, 0));
}

void HurtValueNormal::Refresh() {
  if (CritImage) CritImage->Object().SetActive(IsCrit);  // fades with the letters: both lie in the same group
  Root->SetLocalScale(IsCrit ? 1 : kPlain);
  Root->SetLocalPosition(ShowOffset + engine::Vec3(aside_, 0, 0));
  const std::string_view font = DamageFontPath[GetStateFontIndex(curState)];
  const float size = std::lerp(kLittle, kMost, std::min(share_ / kMuch, 1.0f));
  for (const auto& letters : Letters) {
    // Once shown, a text has a longer name.
    const bool shown = letters && letters->Object().Name().starts_with(font);
    if (letters) letters->Object().SetActive(shown);
    if (!shown) continue;
    letters->Object().SetLocalScale(size * letters->unit);
    letters->SetText(words_);
  }
}

}  // namespace Game
