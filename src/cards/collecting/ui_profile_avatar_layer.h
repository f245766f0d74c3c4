/*
 * Declares the dialog for avatar and frame, a CollectingDialog that redraws its preview when the
 * choice or the ownership changes.
 */
#pragma once

#include "cards/collecting/collecting_dialog.h"
#include "ui/tiles/player_avatar.h"

namespace Game {

/// The player's picture and its frame, as others see them.
class UIProfileAvatarLayer : public CollectingDialog {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 protected:
  void InitItems() override;
  void SendChoice() override;
  void ShowType(CollectingType type) override;
  // Overrides the handler that the base already registers, so it is not in EVENTS below.
  void OnUnlocked(CollectingType type, int id) override;

 private:
  void ShowChoice();

  engine::Ref<engine::Object> AvatarTrans, AvatarRedPoint, AvatarFrameRedPoint, More;
  engine::Ref<engine::Text> TxtPlayer, TxtName, TxtTips, TxtCount;
  // Null before OnEnter and after OnExit.
  engine::Ref<PlayerAvatar> playerAvatar_;

  DESCRIBE(UIProfileAvatarLayer, CollectingDialog,
           FIELDS(AvatarTrans, AvatarRedPoint, AvatarFrameRedPoint, More, TxtPlayer, TxtName, TxtTips,
                  TxtCount),
           EVENTS(ShowChoice, kCollectableChosen))
};

}  // namespace Game
