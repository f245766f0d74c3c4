/*
 * Moves a tab's icon and plays its animation as the tab is chosen or left, and tints its title by
 * whether a badge below it is lit; the second kind of tab only switches a colour and an effect.
 */
#include "lobby/ui_lobby_tab_entry.h"

#include <algorithm>

#include "engine/motion/tween.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/html_color.h"

namespace Game {

DESCRIBED(UILobbyTabEntry)
DESCRIBED(UIPVPTabEntry)

void UILobbyTabEntry::Awake() {
  UITabEntry::Awake();
  // Fetched once here, since Start and both swaps play through it; Play does nothing when the icon
  // has no animator.
  anim_ = ImgIcon->Get<engine::Animator>();
}

void UILobbyTabEntry::Start() {
  ShowHaveRedPointEvent();
}

bool UILobbyTabEntry::HaveRedPoint() const {
  const auto badges = RedPoint->GetAllBelow<CommonRedPoint>(true);
  return std::ranges::any_of(badges,
                             [](const CommonRedPoint* badge) { return badge->Object().ActiveSelf(); });
}

void UILobbyTabEntry::ShowHaveRedPointEvent() {
  const bool lit = HaveRedPoint();
  // The bool is the index: false takes #F7D5A6, true #FFFAAD.
  ParseHtmlColor(colorStrs[lit], Title->color);
  Play(lit ? "out" : "stop");
}

void UILobbyTabEntry::SwapIn() {
  Play("in");
  Raise(_iconYOffset);
  Title->Object().SetActive(true);
}

void UILobbyTabEntry::SwapOut() {
  Play("out");
  Raise(0);
  Title->Object().SetActive(false);
}

void UILobbyTabEntry::Play(std::string_view state) {
  if (anim_) anim_->Play(state);
}

void UILobbyTabEntry::Raise(float height) {
  engine::MoveAnchoredTo(*ImgIcon, engine::Axis::Y, height, 0.4f).SetEase(engine::Ease::OutQuad);
}

void UIPVPTabEntry::Show(bool selected) {
  if (Title) Title->color = selected ? HighlightColor : DefaulColor;
  if (SelectEffect) SelectEffect->SetActive(selected);
}

}  // namespace Game
