/*
 * Runs the consent to terms or privacy policy, the account page, the delete question and both ends
 * of moving an account by code. The account page is the hub from which the others are reached,
 * directly or through a request to SDKManager. Bringing an account in is a chain of events: OK
 * queries the code, a good answer sends the confirmation, and a second good answer leads to a new
 * sign-in. The input field holds the code for both requests, and IsGood judges both answers.
 */
#include "login/account_dialogs.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/services/device.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "publisher/sdk_manager.h"
#include "publisher/sdk_tesmo_japan.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(SdkRuleDialog)
DESCRIBED(SdkAccountDialog)
DESCRIBED(SdkAlertDialog)
DESCRIBED(SdkGetMigrationCodeDialog)
DESCRIBED(SdkConfirmMigrationCodeDialog)

// ---------------------------------------------------------------- terms and privacy

void SdkRuleDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Without extras _enterType keeps its value, 0 at first, which shows the terms.
  if (intent->GetExtras()) _enterType = intent->Extras().Get(SDKTesmoJapan::kEnterType);
  const bool privacy = _enterType != 0;
  ToggleAgree->SetOn(privacy ? SDKTesmoJapan::CheckSdkQbJapanPrivateAgree()
                             : SDKTesmoJapan::CheckSdkQbJapanAgree());
  TxtTitle->SetText(LanguageMgr::LanguageUI(privacy ? "UI_SDK_27_1" : "UI_SDK_5"));
  TxtContent->SetText(LanguageMgr::LanguageUI(privacy ? "UI_SDK_46" : "UI_SDK_15"));
  // Paints the OK button to match the consent just loaded into the toggle.
  OnClickAgree();
}

void SdkRuleDialog::ShowOkButton(bool gray) {
  if (ImgOk) SetPicture(ImgOk, gray ? GRAY_BTN_PATH : NORMAL_BTN_PATH);
  // The bool is the index: false takes the first color, for a usable button, and true the second,
  // for a gray one.
  Parse(_colorAry[gray], TxtBtnOkTxt->color);
}

void SdkRuleDialog::OnClickAgree() {
  ShowOkButton(!ToggleAgree->IsOn());
}

void SdkRuleDialog::OnClickOk() {
  // ShowOkButton changes just the look, so a gray button can still be tapped and the consent has
  // to be tested here.
  if (!ToggleAgree->IsOn()) return;
  // Read before the consent is stored. Terms accepted for the first time go on to the login; terms
  // opened again from the account page just close, and the privacy policy does not start a login.
  const bool first = !SDKTesmoJapan::CheckSdkQbJapanAgree();
  if (_enterType != 0) {
    SDKTesmoJapan::SetSdkQbJapanPrivateAgree();
  } else if (first) {
    SDKTesmoJapan::SetSdkQbJapanAgree();
    SDKManager::GetInstance().DoLogin();
  }
  CloseSelf();
}

void SdkRuleDialog::OnClickClose() {
  CloseSelf();
}

// ---------------------------------------------------------------- the account

void SdkAccountDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  TextID->SetText("Tovani ID:  " + Singleton<SDKData>::Ref().Uuid);
}

void SdkAccountDialog::OnClickDel() {
  SDKTesmoJapan::ShowSdkAlertDialog();
}
void SdkAccountDialog::OnClickIDIn() {
  SDKTesmoJapan::ShowSdkConfirmMigrationCodeDialog();
}
void SdkAccountDialog::OnClickIDOut() {
  SDKManager::GetInstance().GetMigrationCode();
}
void SdkAccountDialog::OnClickLink() {
  SDKTesmoJapan::ShowAccountLinkSettingDialog();
}
void SdkAccountDialog::OnClickRule() {
  SDKTesmoJapan::ShowSdkRuleDialog(0);
}
void SdkAccountDialog::OnClickClose() {
  CloseSelf();
}

void SdkAlertDialog::OnClickOk() {
  // Disabled before the request goes out, so that a second tap cannot send another one.
  BtnOk->interactable = false;
  SDKManager::GetInstance().UnbindAccount();
}
void SdkAlertDialog::OnClickCancel() {
  CloseSelf();
}

// ---------------------------------------------------------------- to another device

void SdkGetMigrationCodeDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  code = intent->Extras().Get(SDKTesmoJapan::kMigrationCode);
  TextID->SetText("ID:  " + code);
}

void SdkGetMigrationCodeDialog::OnClickCopy() {
  engine::Device::SetClipboard(code);
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("friend_64"));
}
void SdkGetMigrationCodeDialog::OnClickOk() {
  CloseSelf();
}

void SdkConfirmMigrationCodeDialog::OnClickPaste() {
  code = engine::Device::Clipboard();
  // OK reads the field and not this copy, so a typed code works as well as a pasted one.
  InputField->SetText(code);
}

void SdkConfirmMigrationCodeDialog::OnClickOk() {
  const double now = engine::World::Get().Time.real_now;
  // Taps less than a second after the last one that counted are dropped: after one at 10.0, a tap
  // at 10.6 is ignored and one at 11.0 goes on. The time is stored before the test for an empty
  // field, so the toast is held back in the same way.
  if (std::abs(_lastTime - now) < 1) return;
  _lastTime = now;
  if (InputField->text.empty()) return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_SDK_20"));
  SDKManager::GetInstance().QueryMigrationCode(InputField->text);
}

void SdkConfirmMigrationCodeDialog::OnClickCancel() {
  CloseSelf();
}

namespace {

/// Whether the answer is good. A bad one is shown; the dialog stays for another try. The log never holds what
/// comes with a good one.
bool IsGood(const std::string& answer, const char* what, const char* fault) {
  // Text that is not JSON gives a discarded value instead of an exception. That is no object, so
  // status and message come out empty and the answer counts as bad. The same helper turns a
  // missing key or a value that is not a string into an empty string.
  const auto json = nlohmann::json::parse(answer, nullptr, /*allow_exceptions=*/false);
  const auto text = [&](const char* key) {
    return json.is_object() && json.contains(key) && json[key].is_string() ? json[key].get<std::string>()
                                                                           : std::string();
  };
  const std::string status = text("status"), message = text("message");
  const bool good = status == "Success";
  engine::LogInfo("[qb japan sdk] {} status={}  message={} ", what, status, good ? "" : message);
  if (good) return true;
  UITools::ShowAlert(message);
  engine::LogError("SDK {}!, status={}  message={}", fault, status, message);
  return false;
}

}  // namespace

void SdkConfirmMigrationCodeDialog::OnQueryMigrationCode(const std::string& answer) {
  if (IsGood(answer, "OnQueryMigrationCode", "查询迁移码失败"))
    SDKManager::GetInstance().ConfirmMigrationCode(InputField->text);
}

void SdkConfirmMigrationCodeDialog::OnConfirmMigrationCode(const std::string& answer) {
  // The new sign-in hangs on the alert as its callback; a bad answer leaves the dialog and its
  // text as they are.
  if (IsGood(answer, "OnConfirmMigrationCode", "确认迁移失败"))
    UITools::ShowAlertBlock(LanguageMgr::LanguageUI("UI_SDK_19"), &SDKTesmoJapan::SignInAnew);
}

}  // namespace Game
