/*
 * Holds the behavior of dialogs that interrupt play or login: closed servers, a lost connection
 * and the consent to the data rules. Each takes its texts, numbers or callbacks from the extras of
 * its intent in OnEnter and acts on them when a button is tapped. The reconnect dialog also runs a
 * routine that counts down by itself; its two ways out, time running out and the player's button,
 * both go through StopReConnect.
 */
#include "login/login_dialogs.h"

#include <fmt/format.h>

#include <array>

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/services/web_request.h"
#include "foundation/language_mgr.h"
#include "net/login_controller.h"
#include "net/update_heartbeat.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(MaintainDialogLayer)
DESCRIBED(EmptyDialogLayer)
DESCRIBED(CommonWeakNetErrorDialogLayer)
DESCRIBED(UIPrivacyPolicyDialog)

// ---------------------------------------------------------------- maintenance

void MaintainDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  TextTitle->SetText(extras.Get(DialogExtra::kTitle));
  TextMsg->SetText(extras.Get(DialogExtra::kMsg));
  url_ = extras.Get(DialogExtra::kUrl);
  callback_ = extras.Get(DialogExtra::kCallback);
  const std::string picture = extras.Get(DialogExtra::kImg);
  if (picture.empty()) return;
  engine::FetchSprite(picture, 10, this, [this](engine::SpritePtr sprite) {
    // A picture that could not be loaded arrives as null and leaves the present one in place.
    if (sprite) Img->sprite = std::move(sprite);
  });
}

void MaintainDialogLayer::OnClickClose() {
  // The callback is optional and runs while the dialog is still open.
  if (callback_) callback_();
  CloseSelf();
}

void MaintainDialogLayer::OnClickGotoWeb() {
  if (url_.empty()) return;
  engine::LogInfo("OpenURL :{}", url_);
  engine::Device::OpenAddress(url_);
}

// ---------------------------------------------------------------- waiting for the connection

void EmptyDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  maxReconnectTime_ = LoadConfigMgr::GetGlobalInt("maxReconnectTime");
  reconnectNum_ = intent->Extras().Get(DialogExtra::kReconnectNum);
  Run(Countdown());
}

// Shows one text a second and gives up when the time is used up. With 3 seconds it shows ".(3)",
// "..(2)" and "...(1)" after the words, then finds 0 and returns to the login. The dots start at
// index 1 and wrap by the remainder, so the fourth text would have none.
engine::Routine EmptyDialogLayer::Countdown() {
  constexpr std::array kDots{"", ".", "..", "..."};
  const std::string words = LanguageMgr::LanguageUI("system_5");
  for (size_t dots = 1; !isStop_; ++dots) {
    if (maxReconnectTime_ < 1) {
      ShowReturnLoginLayer();
      co_return;
    }
    TextMsg->SetText(fmt::format("{}{}({})", words, kDots[dots % kDots.size()], maxReconnectTime_));
    // Real seconds pass here, and isStop_ is tested after the wait, so a stop ends the routine at
    // its next turn and not at once.
    co_await engine::RealSeconds(1);
    --maxReconnectTime_;
  }
}

// Ends all three parties to the attempt: the countdown through the flag, the login controller and
// the heartbeat.
void EmptyDialogLayer::StopReConnect() {
  isStop_ = true;
  Singleton<LoginController>::Ref().SetReconnectTimeOut();
  UpdateHeartbeat::Instance().StopReConnect();
}

void EmptyDialogLayer::ShowReturnLoginLayer() {
  // Stopped before the next dialog appears, so that no attempt goes on behind the question about
  // returning to the login.
  StopReConnect();
  CloseSelf();
  Singleton<LoginController>::Ref().ShowReturnLoginDialog();
}

void EmptyDialogLayer::OnClickReturnLogin() {
  StopReConnect();
  Singleton<LoginController>::Ref().ClearData();
}

// ---------------------------------------------------------------- personal data

void UIPrivacyPolicyDialog::Awake() {
  BaseDialogLayer::Awake();
  hyperlinkText->SetLinkColor("#FFE96F");
  hyperlinkText->SetText(LanguageMgr::LanguageUI("UI_PrivacyPolicy_3"));
}

void UIPrivacyPolicyDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  callbackOk_ = intent->Extras().Get(DialogExtra::kCallbackOK);
  callbackCancel_ = intent->Extras().Get(DialogExtra::kCallbackCancel);
}

void UIPrivacyPolicyDialog::OnClickOK() {
  CloseSelf();
  if (callbackOk_) callbackOk_();
}

void UIPrivacyPolicyDialog::OnClickCancel() {
  LayerManager::CloseLayerJustName(intent_, false);
  InvokeCancel();
}

// Tells the caller of the refusal without closing the layer; OnClickCancel adds the closing. The
// callback may be empty.
void UIPrivacyPolicyDialog::InvokeCancel() {
  if (callbackCancel_) callbackCancel_();
}

}  // namespace Game
