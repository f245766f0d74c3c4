#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/parts/hyperlink_text.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The servers are closed for a while. Opened by UITools::ShowMaintainDialog.
class MaintainDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickClose();
  void OnClickGotoWeb();

 private:
  engine::Ref<engine::Text> TextTitle, TextMsg;
  engine::Ref<engine::Image> Img;  // the template's own until the servers' has come
  std::string url_;
  Action callback_;

  DESCRIBE(MaintainDialogLayer, BaseDialogLayer, FIELDS(TextTitle, TextMsg, Img),
           METHODS(OnClickClose, OnClickGotoWeb))
};

/// The connection is lost and being made anew: counts down, then gives up. A login that succeeds closes it.
/// Opened by UITools::ShowReConnectDialog.
class EmptyDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void Refresh(int reconnectNum) { reconnectNum_ = reconnectNum; }
  void OnClickReturnLogin();

 private:
  engine::Routine Countdown();
  void ShowReturnLoginLayer();
  void StopReConnect();

  engine::Ref<engine::Text> TextMsg;
  int reconnectNum_ = 0;      // attempts that are left
  int maxReconnectTime_ = 0;  // seconds
  bool isStop_ = false;

  DESCRIBE(EmptyDialogLayer, BaseDialogLayer, FIELDS(TextMsg), METHODS(Refresh, OnClickReturnLogin))
};

/// The server has been silent for some beats. Lies above everything and takes no touches. Opened by
/// UITools::ShowCommonWeakNetError.
class CommonWeakNetErrorDialogLayer : public BaseDialogLayer {
  DESCRIBE(CommonWeakNetErrorDialogLayer, BaseDialogLayer)
};

/// Asks to agree to the rules about personal data. Opened by UITools::ShowPrivacyPolicyDialog.
class UIPrivacyPolicyDialog : public BaseDialogLayer {
 public:
  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnClickOK();
  void OnClickCancel();
  void InvokeCancel();

 private:
  engine::Ref<HyperlinkText> hyperlinkText;
  Action callbackOk_, callbackCancel_;

  DESCRIBE(UIPrivacyPolicyDialog, BaseDialogLayer, FIELDS(hyperlinkText),
           METHODS(OnClickOK, OnClickCancel, InvokeCancel))
};

}  // namespace Game
