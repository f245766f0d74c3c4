/*
 * Declares the icon and the view of the battle's emojis and binds them to the scene and to battle
 * events. The icon knows nothing of the view: it hands its emoji to a callback, which the view
 * sets when it builds the list. Taps come in through the METHODS entries, while EVENTS pairs
 * private handlers with the events that call them.
 */
#pragma once

#include <functional>
#include <vector>

#include "battle/control/emoji_tips.h"
#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "model/battles/emoji_events.h"

namespace Game {

/// One emoji of the list.
class UIBattleEmojiIcon : public engine::Component {
 public:
  using EmojiIcon = CollectingModel::EmojiIcon;
  // Empty until the view sets it; OnClick then does nothing.
  std::function<void(const EmojiIcon&)> OnSelectedEvent;

  void Init(const EmojiIcon& emoji);
  void SetInteractable(bool interactable);
  void OnClick();

 private:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Button> EmojiButon;
  // A copy, so that a later tap doesn't depend on the list from which the icon was made.
  EmojiIcon emoji_;

  DESCRIBE(UIBattleEmojiIcon, engine::Component, FIELDS(Icon, EmojiButon), METHODS(OnClick))
};

/// The emojis of a battle: the list from which the player sends them, the two bubbles in which they appear,
/// and the switch that keeps the rival's away.
class UIBattleEmojiView : public engine::Component {
 public:
  using EmojiIcon = CollectingModel::EmojiIcon;
  static constexpr const char* EMOJI_ICON_ITEM_PATH = "UI_Battle_Emoji_Icon";
  static constexpr size_t kMost = 16;

  void Awake() override;
  void Update() override;

  void OnEmojiClicked();
  void OnEmojiMaskClicked() { ShowList(false); }
  void OnEnemyEmojiToggleClicked();
  // Doesn't ask whether the rival is muted, as OnPlayEmoji does; shows nothing once battleStatus
  // is other than None.
  void PlayEmoji(const EmojiIcon& emoji, bool mine);
  void StopEmoji(bool mine) { Tips(mine).Stop(); }

 private:
  void InitEmojiList();
  void OnSelected(const EmojiIcon& emoji);
  void OnPlayEmoji(const EmojiIcon& emoji, bool mine);
  void OnBattleEnd();
  void OnRebuilt();
  void ShowList(bool show);
  void SetEmojisInteractable(bool on);
  void SetEnemyEmojiState(bool muted);
  void TweenEnemyEmojiState(bool fadeOut);
  // Both bubbles must be bound, for the one chosen is dereferenced unchecked.
  EmojiTips& Tips(bool mine) const { return mine ? *MyEmojiTips : *EnemyEmojiTips; }

  engine::Ref<engine::Object> Grid, EmojiMask;
  engine::Ref<engine::Object> EnemyEmojiState, EnemyEmojiNormal, EnemyEmojiDisabled;
  // Shown and hidden together with EmojiMask, so he can be muted only while the list is open.
  engine::Ref<engine::Object> EnemyEmojiButton;
  engine::Ref<engine::Button> EmojiButton;
  engine::Ref<engine::Text> EnemyEmojiButtonText;
  engine::Ref<EmojiTips> MyEmojiTips, EnemyEmojiTips;
  // Filled once, in Awake; kept to rest and wake the icons together.
  std::vector<engine::Ref<UIBattleEmojiIcon>> icons_;

  // A handler's parameters have to match what its event carries, as OnPlayEmoji's do with
  // kEmojiShown.
  DESCRIBE(UIBattleEmojiView, engine::Component,
           FIELDS(Grid, EmojiMask, EmojiButton, EnemyEmojiState, EnemyEmojiNormal, EnemyEmojiDisabled,
                  EnemyEmojiButton, EnemyEmojiButtonText, MyEmojiTips, EnemyEmojiTips),
           METHODS(OnEmojiClicked, OnEmojiMaskClicked, OnEnemyEmojiToggleClicked),
           EVENTS(OnPlayEmoji, kEmojiShown, OnBattleEnd, PVP::RoleEvent::BattleEndEvent, OnRebuilt,
                  BattleReconnectController::RebuiltEvent))
};

}  // namespace Game
