#pragma once

#include <functional>

#include "net/reply_action.h"

namespace Protocol {
class response2510;
}

namespace Game {

/// The war order, activities and the award for players who return: `Singleton<ActiveTaskController>`.
class ActiveTaskController {
 public:
  static constexpr int PID2510 = 2510;
  static constexpr const char* ProtRsp2510 = "Rsp2510";

  ActiveTaskController();

  /// Claims the award for returning players; the reply shows it and closes its dialog.
  void OnReq2510(ReplyAction callback = {});
  /// Runs the callback when the dialog closes.
  static void ShowBackRewardLayer(std::function<void()> callback = {});

 private:
  void OnRsp2510(const Protocol::response2510& reply);
};

}  // namespace Game
