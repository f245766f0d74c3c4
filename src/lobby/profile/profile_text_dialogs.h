#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "model/people/social_events.h"
#include "model/player/player_events.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The player's name. The first change is free, the next one costs diamonds, further ones the server refuses.
class ProfileRenameDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickConfirm();
  void OnClickClose() { CloseSelf(); }

 private:
  void ShowPrice();
  bool CheckCondition();  // offers diamonds when there are too few

  engine::Ref<engine::InputField> NameInputField;
  engine::Ref<engine::Text> ConfirmTxt, DiamendTxt;
  engine::Ref<engine::Object> DiamendImg;  // the price, with all that belongs to it
  engine::Ref<engine::Button> ConfirmNameBtn;

  DESCRIBE(ProfileRenameDialog, BaseDialogLayer,
           FIELDS(NameInputField, ConfirmTxt, DiamendTxt, DiamendImg, ConfirmNameBtn),
           METHODS(OnClickConfirm, OnClickClose),
           EVENTS(ShowPrice, kHoldingsChanged, ShowPrice, kExchangesChanged))
};

/// What the player says of himself, and shows his friends if he likes.
class ProfileSignDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickConfirm();
  void OnClickClose() { CloseSelf(); }
  void OnTyped();

 private:
  engine::Ref<engine::InputField> NameInputField;
  engine::Ref<engine::Text> TxtLength;
  engine::Ref<engine::Toggle> ToggleShareFriendGroup;

  DESCRIBE(ProfileSignDialog, BaseDialogLayer, FIELDS(NameInputField, TxtLength, ToggleShareFriendGroup),
           METHODS(OnClickConfirm, OnClickClose, OnTyped))
};

}  // namespace Game
