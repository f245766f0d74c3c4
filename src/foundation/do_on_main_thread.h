#pragma once

#include <deque>
#include <functional>
#include <mutex>

#include "engine/core/component.h"

namespace Game {

/// Actions that any thread may append and that the main thread runs in their order.
class ActionQueue {
 public:
  using Action = std::function<void()>;
  void Enqueue(Action action);
  /// False when it is empty.
  bool TryDequeue(Action& action);
  bool Empty() const;

 private:
  mutable std::mutex mutex_;
  std::deque<Action> actions_;
};

/// Runs on the main thread what other threads have posted, once a frame until nothing is left. Sits on the
/// start-up object; what is posted before that waits. Also remembers for which request the loading icon
/// shows.
class DoOnMainThread : public engine::Component {
 public:
  /// The only structure that worker threads write.
  static ActionQueue& ExecuteOnMainThread();
  static void Post(ActionQueue::Action action) { ExecuteOnMainThread().Enqueue(std::move(action)); }

  /// Shows the loading icon until the reply to message `cmdID` comes, 30 seconds at most. Does nothing while
  /// another request's icon is pending. Safe on every thread. `loadingStyle` is a PBNetMgr::EnumLoadingStyle.
  static void ShowNetWorkLoading(int cmdID, int loadingStyle);
  /// Closes the icon when `recvCmdID` is the message it waits for.
  static void HideNetWorkLoading(int recvCmdID);
  static void ClearNetWorkInfo();

  /// How the icon is opened and closed; the UI sets both.
  inline static std::function<void(float seconds, int loadingStyle)> OpenLoadingIcon;
  inline static std::function<void()> CloseLoadingIcon;

  void Update() override;

  DESCRIBE(DoOnMainThread, engine::Component)
};

}  // namespace Game
