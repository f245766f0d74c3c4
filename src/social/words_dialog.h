#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Base of the dialogs in which the player says something to others: a field with a limit, and a button that
/// sends it once no word of it is forbidden.
class UIFriendGroupMomentBase : public BaseDialogLayer {
 public:
  /// Sends it; there are words, unless AllowEmpty.
  virtual void OnSubmit() = 0;
  virtual void OnClose() { CloseSelf(); }
  virtual void InitUI();

  std::string Content() const { return ContentInputField ? ContentInputField->text : std::string(); }
  void SetSubmitButtonEnabled(bool enabled);

  void OnEnter(const IntentPtr& intent) override;
  void OnInputFieldEndEdit();
  void OnSubmitClicked();
  void OnCloseClicked() { OnClose(); }

 protected:
  bool AllowEmpty = false;

  engine::Ref<engine::InputField> ContentInputField;
  engine::Ref<engine::Text> OverWordsLimitTxt;  // by how much it is too long
  engine::Ref<engine::Button> SubmitButton;

 private:
  DESCRIBE(UIFriendGroupMomentBase, BaseDialogLayer, FIELDS(AllowEmpty, ContentInputField, SubmitButton),
           OPTIONAL(OverWordsLimitTxt), METHODS(OnInputFieldEndEdit, OnSubmitClicked, OnCloseClicked))
};

}  // namespace Game
