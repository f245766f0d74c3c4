#pragma once

#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Covers the screen while a request or a payment is pending: blocks touches at once, shows its icon only
/// when that takes long, and gives up by itself.
class CommonLoadingIconLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kAutoCloseSce{"autoCloseSce"};
  static constexpr Extra<int> kLoadingStyle{"loadingStyle"};

  static constexpr Extra<Action> CloseCallbackKey{"CloseCallback"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void ShowPanel();
  void AutoShowIcon();
  void AutoClose();
  void ShowIcon();
  /// Its time is over: the close callback runs.
  void Close();

 private:
  int auto_close_seconds_ = 0;
  int loading_style_ = 0;  // PBNetMgr::EnumLoadingStyle
  float icon_delay_ = 1;   // seconds
  Action close_callback_;
  engine::Ref<engine::Object> CommonPanel, WeakNetPanel, CommonIcon, WeakNetIcon;

  DESCRIBE(CommonLoadingIconLayer, BaseDialogLayer,
           FIELDS(CommonPanel, WeakNetPanel, CommonIcon, WeakNetIcon))
};

}  // namespace Game
