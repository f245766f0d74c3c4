#pragma once

#include <functional>

#include "engine/core/component.h"
#include "model/player/notice_model.h"
#include "ui/stack/bundle.h"

namespace Game {

/// Fetches the publisher's announcements, shows them and remembers which were opened:
/// `Singleton<NoticeController>`. The scripts may bring a panel of their own for them.
class NoticeController {
 public:
  /// Asks the user centre, for somebody: nothing happens once he has gone.
  void GetNotice(engine::Component* obj, Action callback);
  /// The same for a dialog of the scripts.
  void LuaGetNotice(engine::Object* obj, Action callback);

  /// The player has opened this one; it counts as read.
  void RefreshNoticesStatus(int id);
  void SetLocalNoticeEntity(NoticeModel::Notice& notice);
  /// Forgets the opened ones that are gone, counts the others and tells it.
  int ParseLocalNoticeEntity();
  NoticeModel::LocalNoticeEntity& GetLocalNoticeEntity();

  /// Opens the panel when something waits to be read; else goes on at once.
  void AutoShowNoticeLayer(Action callback, Action tutorialCallback);
  void ShowNoticeLayer(Action closeLayerCallback = {});
  /// The scripts call it when their panel closes.
  void LuaToDoCloseLayerCallback();

  // Once a day, for the scripts.
  void SaveDayFirstShow();
  bool JudgeNoticeIsDayFirstShow() const;

 private:
  void SaveNoticeEntity();

  Action closeLayerCallback_;

  DESCRIBE_RECORD(NoticeController, METHODS(GetNotice, LuaGetNotice, RefreshNoticesStatus,
                                            AutoShowNoticeLayer, ShowNoticeLayer, LuaToDoCloseLayerCallback))
};

}  // namespace Game
