/*
 * Sends a typed gift code to the server and tells the player the result. OnClickCdKeyReceive posts
 * the code, and OnAnswer reads the reply: success closes the dialog, while the other results leave
 * it open for another try.
 */
#include "lobby/service/ui_settings_cd_key_layer.h"

#include "engine/core/log.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "net/http_mgr.h"
#include "net/login_model.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {

DESCRIBED(UISettingsCdKeyLayer)

namespace {

/// For the log: whoever reads it must not be able to use the code.
std::string Masked(const std::string& code) {
  // "ABCD1234" is logged as "AB..."; a code of up to four characters shows nothing of itself.
  return code.size() > 4 ? code.substr(0, 2) + "..." : "...";
}

}  // namespace

void UISettingsCdKeyLayer::OnClickCdKeyReceive() {
  const std::string code = CdKeyInputField->text;
  if (code.empty()) return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_CdKey_Input_Null"));
  // The code travels with the callback as a copy, so the answer names the code that was sent even
  // if the field has changed since.
  Singleton<HttpMgr>::Ref().HttpPost(
      this, Constant::DEFAULT_CDKEY_URL(), Singleton<LoginModel>::Ref().CreateCdKeyRequest(code),
      [this, code](const std::string& reply) { OnAnswer(code, reply); }, {}, {.onFailure = true});
}

void UISettingsCdKeyLayer::OnAnswer(const std::string& code, const std::string& reply) {
  if (Answered()) return;  // this one answers a hasty second tap
  const int result = Singleton<LoginModel>::Ref().ParseCdKeyResult(reply);
  if (result == 0) {
    // Set before closing, so a reply that still arrives is dropped by the check above.
    SetAnswered();
    engine::LogInfo("领取成功 cdKeyCode={}.......", Masked(code));
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Common_Setting_Prefab_27"));
    CloseSelf();
  } else if (result == -1) {
    engine::LogWarning("服务器出错了 cdKeyCode={}.......?", Masked(code));
    // Only the log gets the masked form; the player sees his whole code.
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Common_Setting_Prefab_28") + "  " + code);
  } else {
    ToastManage::MakeUIText(LanguageMgr::LanguageErrorCode(result));
  }
}

}  // namespace Game
