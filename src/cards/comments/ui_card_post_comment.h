/*
 * Declares the dialog for writing a card comment, together with the two extras its opener passes
 * in: the card's id and the earlier text, which also decides the title.
 */
#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The player writes a comment on a card, or changes his own.
class UICardPostComment : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kCardId{"CardId"};
  static constexpr Extra<std::string> kComment{"Comment"};  // as it was; empty: a new one

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  // Sets the button, the counter and its colour from the length of the text; OnEnter calls it too.
  void OnInputFieldEndEdit();
  void OnSubmitClicked();
  void Close() { CloseSelf(); }

 private:
  int cardId_ = 0;
  // The counter takes the first colour while the text still fits and the second once it is too
  // long.
  engine::Color ApproachedMaxLimitColor, OverWordsColor;
  engine::Ref<engine::Text> Title, CardName, OverWordsLimitTxt;
  engine::Ref<engine::Image> CardIcon;
  engine::Ref<engine::InputField> ContentInputField;
  engine::Ref<engine::Button> SubmitButton;

  DESCRIBE(UICardPostComment, BaseDialogLayer,
           FIELDS(ApproachedMaxLimitColor, OverWordsColor, Title, CardName, OverWordsLimitTxt, CardIcon,
                  ContentInputField, SubmitButton),
           METHODS(OnInputFieldEndEdit, OnSubmitClicked, Close))
};

}  // namespace Game
