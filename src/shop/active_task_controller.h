#pragma once

#include <functional>

#include "net/reply_action.h"

namespace Protocol {
class response2061;
class response2066;
class response2506;
class response2510;
}

namespace Game {

/// The war order, activities and the award for players who return: `Singleton<ActiveTaskController>`.
class ActiveTaskController {
 public:
  static constexpr int PID2061 = 2061, PID2066 = 2066, PID2506 = 2506, PID2510 = 2510;

  // Bus events.
  static constexpr const char* ProtRsp2061 = "Rsp2061";
  static constexpr const char* ProtRsp2066 = "Rsp2066";  // the pass was paid for; its awards
  static constexpr const char* ProtRsp2510 = "Rsp2510";

  ActiveTaskController();

  void OnReq2506(ReplyAction callback = {});  // what is on

  // Screens.
  /// The activities, beginning with one of them, by its place in ActivityModel.
  static void ShowActiveLayer(int tabSelect, std::function<void()> callback = {});
  static void ShowTaskLayer();
  static void ShowWarOrderLayer();

  /// Claims the award for returning players; the reply shows it and closes its dialog.
  void OnReq2510(ReplyAction callback = {});
  /// Runs the callback when the dialog closes.
  static void ShowBackRewardLayer(std::function<void()> callback = {});

 private:
  void OnRsp2061(const Protocol::response2061& reply);
  void OnRsp2066(const Protocol::response2066& push);
  void OnRsp2506(const Protocol::response2506& reply);
  void OnRsp2510(const Protocol::response2510& reply);
};

}  // namespace Game
