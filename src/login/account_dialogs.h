#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "foundation/extra.h"
#include "publisher/sdk_tesmo_japan.h"
#include "ui/stack/base_layer.h"

// The account services of the Japanese edition. SDKTesmoJapan opens these dialogs; what they want goes to
// SDKManager::GetInstance().

namespace Game {

/// The terms of use, before the first login, or the privacy policy.
class SdkRuleDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickAgree();
  void OnClickOk();
  void OnClickClose();

 private:
  void ShowOkButton(bool gray);

  static constexpr const char *NORMAL_BTN_PATH = "UI_Sdk_NormalBTN", *GRAY_BTN_PATH = "UI_Sdk_GrayBTN";
  static constexpr const char* _colorAry[] = {"#F6D4BF", "#cccccc"};  // of the button's text: on, off

  engine::Ref<engine::Toggle> ToggleAgree;
  engine::Ref<engine::Image> ImgOk;
  engine::Ref<engine::Text> TxtBtnOkTxt, TxtTitle, TxtContent;
  int _enterType = 0;  // 0 terms, 1 privacy policy

  DESCRIBE(SdkRuleDialog, BaseDialogLayer, FIELDS(ToggleAgree, ImgOk, TxtBtnOkTxt, TxtTitle, TxtContent),
           METHODS(OnClickAgree, OnClickOk, OnClickClose))
};

/// The player's account and the ways to move or delete it.
class SdkAccountDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickDel();
  void OnClickIDIn();
  void OnClickIDOut();
  void OnClickLink();
  void OnClickRule();
  void OnClickClose();

 private:
  engine::Ref<engine::Text> TextID;

  DESCRIBE(SdkAccountDialog, BaseDialogLayer, FIELDS(TextID),
           METHODS(OnClickDel, OnClickIDIn, OnClickIDOut, OnClickLink, OnClickRule, OnClickClose))
};

/// Really delete the account?
class SdkAlertDialog : public BaseDialogLayer {
 public:
  void OnClickOk();  // the answer of the services closes the dialog
  void OnClickCancel();

 private:
  engine::Ref<engine::Button> BtnOk;

  DESCRIBE(SdkAlertDialog, BaseDialogLayer, FIELDS(BtnOk), METHODS(OnClickOk, OnClickCancel))
};

/// The code that brings the account to another device.
class SdkGetMigrationCodeDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickCopy();
  void OnClickOk();

 private:
  engine::Ref<engine::Text> TextID;
  std::string code;

  DESCRIBE(SdkGetMigrationCodeDialog, BaseDialogLayer, FIELDS(TextID), METHODS(OnClickCopy, OnClickOk))
};

/// Takes such a code: asks whose it is, then brings the account here.
class SdkConfirmMigrationCodeDialog : public BaseDialogLayer {
 public:
  void OnClickPaste();
  void OnClickOk();
  void OnClickCancel();

 private:
  void OnQueryMigrationCode(const std::string& answer);
  void OnConfirmMigrationCode(const std::string& answer);

  engine::Ref<engine::InputField> InputField;
  engine::Ref<engine::Button> BtnPaste;
  std::string code;      // pasted last
  double _lastTime = 0;  // of the last OK that counted

  DESCRIBE(SdkConfirmMigrationCodeDialog, BaseDialogLayer, FIELDS(InputField, BtnPaste),
           METHODS(OnClickPaste, OnClickOk, OnClickCancel),
           EVENTS(OnQueryMigrationCode, SDKTesmoJapan::QueryMigrationEvent, OnConfirmMigrationCode,
                  SDKTesmoJapan::ConfirmMigrationEvent))
};

}  // namespace Game
