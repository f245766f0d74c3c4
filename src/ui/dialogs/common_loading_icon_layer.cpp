/*
 * Holds a waiting layer that shows its icon after a configured delay and closes itself at a time
 * limit. OnEnter reads the extras, hides both icons and starts two timers, one leading to ShowIcon
 * and the other to Close. The close callback runs only from Close, while the network info is
 * cleared on every exit.
 */
#include "ui/dialogs/common_loading_icon_layer.h"

#include <utility>

#include "foundation/do_on_main_thread.h"
#include "foundation/tables.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(CommonLoadingIconLayer)

namespace {

constexpr int kCommonLoading = 0;
constexpr int kWeakNetWorkLoading = 1;

/// Requests open and close the icon through the main-thread queue, which lies below the UI.
const bool g_bound = [] {
  // Whole seconds only: 2.7 becomes 2.
  DoOnMainThread::OpenLoadingIcon = [](float seconds, int style) {
    UITools::ShowCommonLoadingIcon(static_cast<int>(seconds), style);
  };
  DoOnMainThread::CloseLoadingIcon = &UITools::HideCommonLoadingIcon;
  // The flag exists so that both hooks are set during static initialisation.
  return true;
}();

// Without a config reader or a setting the delay is 1 second; a setting that cannot be parsed
// gives 0.
float IconDelay() {
  const auto setting = Tables::GlobalConfig ? Tables::GlobalConfig("showCommonLoadingTime") : std::nullopt;
  if (!setting) return 1;
  double seconds = 0;
  return engine::ParseText(*setting, seconds) ? static_cast<float>(seconds) : 0;
}

}  // namespace

void CommonLoadingIconLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  auto_close_seconds_ = extras.Get(kAutoCloseSce);
  // Zero stands for no limit given and becomes 5 seconds.
  if (auto_close_seconds_ == 0) auto_close_seconds_ = 5;
  loading_style_ = extras.Get(kLoadingStyle);
  close_callback_ = extras.Get(CloseCallbackKey);
  icon_delay_ = IconDelay();
  ShowPanel();
  AutoShowIcon();
  AutoClose();
}

void CommonLoadingIconLayer::OnExit() {
  BaseDialogLayer::OnExit();
  DoOnMainThread::ClearNetWorkInfo();
}

void CommonLoadingIconLayer::ShowPanel() {
  // A style other than these two shows neither panel.
  CommonPanel->SetActive(loading_style_ == kCommonLoading);
  WeakNetPanel->SetActive(loading_style_ == kWeakNetWorkLoading);
  CommonIcon->SetActive(false);
  WeakNetIcon->SetActive(false);
}

void CommonLoadingIconLayer::AutoShowIcon() {
  Invoke("ShowIcon", icon_delay_, 0, [this] { ShowIcon(); });
}

void CommonLoadingIconLayer::AutoClose() {
  Invoke("Close", static_cast<float>(auto_close_seconds_), 0, [this] { Close(); });
}

void CommonLoadingIconLayer::ShowIcon() {
  CommonIcon->SetActive(loading_style_ == kCommonLoading);
  WeakNetIcon->SetActive(loading_style_ == kWeakNetWorkLoading);
}

void CommonLoadingIconLayer::Close() {
  DoOnMainThread::ClearNetWorkInfo();
  // Taken out before closing, so it runs at most once and after CloseSelf.
  const Action callback = std::exchange(close_callback_, {});
  CloseSelf();
  if (callback) callback();
}

}  // namespace Game
