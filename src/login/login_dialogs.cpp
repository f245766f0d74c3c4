#include "login/login_dialogs.h"

#include <fmt/format.h>

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/services/web_request.h"
#include "foundation/language_mgr.h"
#include "net/login_controller.h"
#include "net/update_heartbeat.h"
#include "ui/layer_manager.h"
#include "ui/ui_tools.h"

namespace Game {

// ---------------------------------------------------------------- maintenance

void MaintainDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  TextTitle->SetText(extras.GetString("title"));
  TextMsg->SetText(extras.GetString("msg"));
  _url = extras.GetString("url");
  _callback = extras.GetObject<Action>("callback");
  WebButton->SetActive(!_url.empty());
  const std::string picture = extras.GetString("img");
  if (picture.empty()) return;
  engine::FetchSprite(picture, 10, this, [this](engine::SpritePtr sprite) {
    if (sprite) Img->sprite = std::move(sprite);
  });
}

void MaintainDialogLayer::OnClickClose() {
  if (_callback) _callback();
  CloseSelf();
}

void MaintainDialogLayer::OnClickGotoWeb() {
  if (_url.empty()) return;
  engine::LogInfo("OpenURL :{}", _url);
  engine::Device::OpenAddress(_url);
}

// ---------------------------------------------------------------- waiting for the connection

void EmptyDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  _maxReconnectTime = LoadConfigMgr::GetGlobalInt("maxReconnectTime");
  _reconnectNum = intent->Extras().GetInt("reconnectNum");
  Run(Countdown());
}

engine::Routine EmptyDialogLayer::Countdown() {
  constexpr const char* _dotStrs[] = {"", ".", "..", "..."};
  const std::string msg = LanguageMgr::LanguageUI("system_5");
  for (int dots = 1; !_isStop; dots = (dots + 1) % 4) {
    if (_maxReconnectTime < 1) {
      ShowReturnLoginLayer();
      co_return;
    }
    TextMsg->SetText(fmt::format("{}{}({})", msg, _dotStrs[dots], _maxReconnectTime));
    co_await engine::RealSeconds(1);
    --_maxReconnectTime;
  }
}

void EmptyDialogLayer::StopReConnect() {
  _isStop = true;
  Singleton<LoginController>::Ref().SetReconnectTimeOut();
  UpdateHeartbeat::Instance().StopReConnect();
}

void EmptyDialogLayer::ShowReturnLoginLayer() {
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
  _callbackOk = intent->Extras().GetObject<Action>("callbackOK");
  _callbackCancel = intent->Extras().GetObject<Action>("callbackCancel");
}

void UIPrivacyPolicyDialog::OnClickOK() {
  CloseSelf();
  if (_callbackOk) _callbackOk();
}

void UIPrivacyPolicyDialog::OnClickCancel() {
  LayerManager::CloseLayerJustName(m_Intent, false);
  InvokeCancel();
}

void UIPrivacyPolicyDialog::InvokeCancel() {
  if (_callbackCancel) _callbackCancel();
}

}  // namespace Game
