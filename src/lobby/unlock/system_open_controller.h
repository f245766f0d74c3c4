#pragma once

#include <functional>

#include "engine/core/event.h"
#include "lobby/unlock/system_open_model.h"
#include "net/reply_action.h"

namespace Game {

/// Celebrates features that have just opened, one after the other, and tells the server once the player has
/// seen it: `Singleton<SystemOpenController>`.
class SystemOpenController {
 public:
  static constexpr int PID2301 = 2301;
  using SystemID = SystemOpenModel::EnumSystemID;

  static constexpr engine::Event<> ProtRsp2301{"Rsp2301"};
  /// A feature's entry may open now.
  static engine::Event<SystemOpenModel::SystemOpenPtr> EventOf(SystemID id);

  void OnReq2301(SystemID id, ReplyAction callback = {});
  bool CheckSystemOpen(SystemID id) const;
  /// A screen has opened: what is due on it opens before the player's eyes.
  void ExcuteSystemOpen(SystemOpenModel::EnumTriggerLayer triggerLayer);

  /// Runs `play` when it is this one's turn; whoever plays calls PlaySystemOpenAnimFinish at the end.
  void PlaySystemOpenAnim(const SystemOpenModel::SystemOpenPtr& systemOpen, std::function<void()> play);
  void PlaySystemOpenAnimFinish();

 private:
  static void ShowSystemOpenLayer();
};

}  // namespace Game
