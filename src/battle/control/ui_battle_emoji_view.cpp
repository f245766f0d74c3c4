/*
 * Fills the emoji list on waking, sends the ID of a tapped emoji to the server and shows arriving
 * emojis in one of two bubbles. A tap goes from the icon's button through OnSelectedEvent to
 * OnSelected, which rests the icons, closes the list and makes the request; it shows no bubble
 * itself. Arriving emojis pass the mute check in OnPlayEmoji before PlayEmoji picks the bubble.
 * The mute flag lives in the CollectingModel singleton, so it outlives this component, and the
 * badge has to be brought in line with it on waking and after a rebuild.
 */
#include "battle/control/ui_battle_emoji_view.h"

#include <algorithm>

#include "battle/control/pvp_card_control_layer.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/load_config_mgr.h"
#include "engine/motion/tween.h"
#include "engine/ui/event_system.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIBattleEmojiIcon)
DESCRIBED(UIBattleEmojiView)

namespace {

constexpr engine::Color kResting{0.55f, 0.55f, 0.6f, 0.6f};
constexpr const char* kBadge = "TweenEnemyEmojiState";

CollectingModel& Collection() {
  return Singleton<CollectingModel>::Ref();
}
bool IsEmojiForbidden() {
  return Battle().IsSpectator();
}

}  // namespace

void UIBattleEmojiIcon::Init(const EmojiIcon& emoji) {
  emoji_ = emoji;
  // A picture that cannot be loaded leaves the sprite of the prefab in place.
  if (const auto picture = UITools::LoadObject<engine::Sprite>(emoji.IconPath)) Icon->sprite = picture;
}

void UIBattleEmojiIcon::SetInteractable(bool interactable) {
  EmojiButon->interactable = interactable;
  Icon->color = interactable ? engine::Color::White : kResting;
}

void UIBattleEmojiIcon::OnClick() {
  if (OnSelectedEvent) OnSelectedEvent(emoji_);
}

void UIBattleEmojiView::Awake() {
  InitEmojiList();
  ShowList(false);
  EmojiButton->interactable = !IsEmojiForbidden();
  const bool muted = Collection().ForbidEmoji;  // before the line was lost
  SetEnemyEmojiState(muted);
  // SetEnemyEmojiState has just switched the badge on whatever the flag says, so it is switched
  // off again here unless he is muted.
  EnemyEmojiState->SetActive(muted);
  if (muted) TweenEnemyEmojiState(false);
}

/// A new battle in the old scene: he is muted no longer.
void UIBattleEmojiView::OnRebuilt() {
  if (Collection().ForbidEmoji) return;
  SetEnemyEmojiState(false);
  EnemyEmojiState->SetActive(false);
}

/// Only a tap is spent on closing the list: whoever pulls a card past it plays that.
void UIBattleEmojiView::Update() {
  if (!EmojiMask->Active()) return;
  for (const engine::InputEvent& event : engine::Input::Get().Events()) {
    if (event.kind != engine::InputEvent::Kind::Press ||
        !PvpCardControlLayer::HasCardBelow(*EmojiMask, event.position))
      continue;
    // The list closes before the press is delivered again, else the mask would still lie over the
    // card.
    ShowList(false);
    return engine::EventSystem::Get().PressAgain(event.pointer);
  }
}

void UIBattleEmojiView::InitEmojiList() {
  const auto& emojis = Collection().BattleEmojis();
  const std::string path = LoadConfigMgr::GetResourceCode(EMOJI_ICON_ITEM_PATH);
  // Emojis beyond the first kMost are left out: of 20, the list shows 16.
  for (size_t i = 0; i < std::min(emojis.size(), kMost); ++i) {
    engine::Object* item = UITools::LoadPrefab(path, Grid.Get());
    auto* icon = item ? item->Get<UIBattleEmojiIcon>() : nullptr;
    if (!icon) continue;
    icon->Init(emojis[i]);
    // The callback holds a bare `this`, so an icon must not be tapped after the view is gone.
    icon->OnSelectedEvent = [this](const EmojiIcon& emoji) { OnSelected(emoji); };
    icons_.push_back(icon);
  }
}

void UIBattleEmojiView::ShowList(bool show) {
  EmojiMask->SetActive(show);
  EnemyEmojiButton->SetActive(show);
}

void UIBattleEmojiView::OnEmojiClicked() {
  if (IsEmojiForbidden()) return;
  ShowList(true);
}

/// None is shown any more, though the last blow may still be seen.
void UIBattleEmojiView::OnBattleEnd() {
  ShowList(false);
  EmojiButton->interactable = false;
}

void UIBattleEmojiView::OnSelected(const EmojiIcon& emoji) {
  SetEmojisInteractable(false);
  ShowList(false);
  // The icons rest until this delayed call wakes them, which keeps the player from sending one
  // emoji right after another.
  Invoke("rest", 3, 0, [this] { SetEmojisInteractable(true); });
  Net().Req1121(emoji.ID);
}

void UIBattleEmojiView::SetEmojisInteractable(bool on) {
  for (const auto& icon : icons_)
    if (icon) icon->SetInteractable(on);
}

void UIBattleEmojiView::OnPlayEmoji(const EmojiIcon& emoji, bool mine) {
  if (emoji.IconPath.empty()) return;
  // The player's own emojis and the surrender emoji get through even while the rival is muted.
  if (mine || emoji.ID == Constant::SurrenderEmojiID || !Collection().ForbidEmoji) PlayEmoji(emoji, mine);
}

void UIBattleEmojiView::PlayEmoji(const EmojiIcon& emoji, bool mine) {
  if (Battle().battleStatus == PVP::BattleStatus::None) Tips(mine).Init(emoji);
}

// ---------------------------------------------------------------- the rival's are kept away

void UIBattleEmojiView::OnEnemyEmojiToggleClicked() {
  if (IsEmojiForbidden()) return;
  // A reference: the flip below changes the model's own flag, which OnPlayEmoji reads.
  bool& muted = Collection().ForbidEmoji;
  muted = !muted;
  SetEnemyEmojiState(muted);
  TweenEnemyEmojiState(!muted);
}

// Also switches the badge on, so a caller that doesn't want it seen must hide it afterwards.
void UIBattleEmojiView::SetEnemyEmojiState(bool muted) {
  EnemyEmojiState->SetActive(true);
  EnemyEmojiNormal->SetActive(!muted);
  EnemyEmojiDisabled->SetActive(muted);
  EnemyEmojiButtonText->SetText(LanguageMgr::LanguageUI(muted ? "ui_battle_40" : "ui_battle_39"));
}

// Pops the badge up from nothing to 0.6 in half a second. With fadeOut it then stays for 1.5 and
// shrinks away in 0.35, 2.35 in total; without, it stays as the sign that he is muted.
void UIBattleEmojiView::TweenEnemyEmojiState(bool fadeOut) {
  // A quick second toggle would otherwise leave two sequences scaling the same badge.
  engine::KillTweens(kBadge);
  EnemyEmojiState->SetLocalScale(0);
  engine::Sequence badge;
  badge.Append(engine::ScaleTo(*EnemyEmojiState, 0.705f, 0.2f))
      .Append(engine::ScaleTo(*EnemyEmojiState, 0.648f, 0.15f))
      .Append(engine::ScaleTo(*EnemyEmojiState, 0.6f, 0.15f));
  if (fadeOut)
    badge.Wait(1.5f)
        .Append(engine::ScaleTo(*EnemyEmojiState, 0.705f, 0.2f))
        .Append(engine::ScaleTo(*EnemyEmojiState, 0, 0.15f).SetEase(engine::Ease::OutExpo));
  badge.SetId(kBadge);
}

}  // namespace Game
