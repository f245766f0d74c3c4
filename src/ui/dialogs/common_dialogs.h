#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// One message, one button. Opened by UITools::ShowAlert and its like.
class AlertDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  /// The callback runs first, then the alert closes. The callback may open the next alert.
  void OnClickOK();

 private:
  Action callback_;
  engine::Ref<engine::Text> MessageText, ButtonText;
  engine::Ref<engine::Image> ButtonIcon;

  DESCRIBE(AlertDialogLayer, BaseDialogLayer, FIELDS(MessageText), OPTIONAL(ButtonText, ButtonIcon),
           METHODS(OnClickOK))
};

/// A question with two answers. The close callback runs on every way out, before the answer's own.
class ConfirmDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickOK();
  void OnClickCancel();

 private:
  Action callback_ok_, callback_cancel_, callback_close_;
  engine::Ref<engine::Text> MessageText, TitleText, ButtonText;
  engine::Ref<engine::Image> ButtonIcon;

  DESCRIBE(ConfirmDialogLayer, BaseDialogLayer, FIELDS(MessageText, TitleText),
           OPTIONAL(ButtonText, ButtonIcon), METHODS(OnClickOK, OnClickCancel))
};

/// An alert with a title and, when given, a description above the message and a tip below it.
class UIAlertDialogLayer : public BaseDialogLayer {
 public:
  enum UIAlertActionStyle { Default, OK };  // with and without a cancel button

  static constexpr Extra<std::string> TitleKey{"UIAlertDialogLayer.Title"};
  static constexpr Extra<std::string> DescriptionKey{"UIAlertDialogLayer.Description"};
  static constexpr Extra<std::string> MessageKey{"UIAlertDialogLayer.Message"};
  static constexpr Extra<std::string> AlertTipsKey{"UIAlertDialogLayer.AlertTips"};
  static constexpr Extra<std::string> CancelButtonTextKey{"UIAlertDialogLayer.CancelButtonText"};
  static constexpr Extra<std::string> OKButtonTextKey{"UIAlertDialogLayer.OKButtonText"};
  static constexpr Extra<int> UIAlertActionStyleKey{"UIAlertDialogLayer.UIAlertActionStyle"};
  static constexpr Extra<Action> CallbackKey{"UIAlertDialogLayer.Callback"};

  /// Empty texts take the usual ones.
  static void Show(const std::string& msg, const std::string& okButtonText = {}, Action callback = {},
                   UIAlertActionStyle alertActionStyle = Default, const std::string& title = {},
                   const std::string& desc = {}, const std::string& alertTips = {},
                   const std::string& cancelButtonText = {});

  void OnEnter(const IntentPtr& intent) override;
  void OnOKClicked();
  void OnCancelClicked() { CloseSelf(); }
  void OnClose() { CloseSelf(); }

 private:
  Action callback_;
  engine::Ref<engine::Text> TitleText, DescriptionText, MessageText, TipsText, CancelButtonText, OKButtonText;
  engine::Ref<engine::LayoutElement> Description;
  engine::Ref<engine::Object> Tips, CancelButton;

  DESCRIBE(UIAlertDialogLayer, BaseDialogLayer,
           FIELDS(TitleText, Description, DescriptionText, MessageText, Tips, TipsText, CancelButton,
                  CancelButtonText, OKButtonText),
           METHODS(OnOKClicked, OnCancelClicked, OnClose))
};

/// Only a message.
class CommonDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;

 private:
  engine::Ref<engine::Text> MessageText;

  DESCRIBE(CommonDialogLayer, BaseDialogLayer, FIELDS(MessageText))
};

/// A text of any length: the sheet is as tall as it, and one scrolls through what is longer.
class CommonScrollDialog : public BaseDialogLayer {
 public:
  static constexpr Extra<std::string> kCommonScrollDialogTitle{"CommonScrollDialogTitle"};
  static constexpr Extra<std::string> kCommonScrollDialogBody{"CommonScrollDialogBody"};
  static constexpr Extra<engine::TextAnchor> kTextAnchor{"textAnchor"};

  void OnEnter(const IntentPtr& intent) override;
  void OnClickOK();
  void OnClickClose();

 private:
  void FitText();

  Action callback_ok_;
  engine::Ref<engine::Object> Panel, Body;
  engine::Ref<engine::Text> TitleText, BodyText, ButtonText;

  DESCRIBE(CommonScrollDialog, BaseDialogLayer, FIELDS(Panel, Body, TitleText, BodyText, ButtonText),
           METHODS(OnClickOK, OnClickClose))
};

}  // namespace Game
