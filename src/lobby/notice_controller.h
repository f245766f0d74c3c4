#pragma once

#include "ui/stack/bundle.h"

namespace Game {

/// The publisher's announcements, which the scripts show: `Singleton<NoticeController>`.
class NoticeController {
 public:
  /// Whether the scripts have a panel for them.
  bool HasPanel() const;
  void ShowNoticeLayer(Action closeLayerCallback = {});
  /// The scripts call it when their panel closes.
  void LuaToDoCloseLayerCallback();

 private:
  Action closeLayerCallback_;
};

}  // namespace Game
