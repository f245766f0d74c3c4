#include "foundation/do_on_main_thread.h"

namespace Game {

DESCRIBED(DoOnMainThread)

namespace {

constexpr float kLoadingIconSeconds = 30;

// The pending request: 0 and false when no icon is due. Requests may be sent from socket threads.
std::mutex g_loading_mutex;
int cmdID_ = 0;
bool isShowNetWorkLoading_ = false;

}  // namespace

void ActionQueue::Enqueue(Action action) {
  const std::lock_guard lock(mutex_);
  actions_.push_back(std::move(action));
}

bool ActionQueue::TryDequeue(Action& action) {
  const std::lock_guard lock(mutex_);
  if (actions_.empty()) return false;
  action = std::move(actions_.front());
  actions_.pop_front();
  return true;
}

bool ActionQueue::Empty() const {
  const std::lock_guard lock(mutex_);
  return actions_.empty();
}

ActionQueue& DoOnMainThread::ExecuteOnMainThread() {
  static ActionQueue& queue = *new ActionQueue;  // socket threads may outlive static objects
  return queue;
}

void DoOnMainThread::ShowNetWorkLoading(int cmdID, int loadingStyle) {
  {
    const std::lock_guard lock(g_loading_mutex);
    if (isShowNetWorkLoading_) return;
    isShowNetWorkLoading_ = true;
    cmdID_ = cmdID;
  }
  Post([loadingStyle] {
    if (OpenLoadingIcon) OpenLoadingIcon(kLoadingIconSeconds, loadingStyle);
  });
}

void DoOnMainThread::HideNetWorkLoading(int recvCmdID) {
  {
    const std::lock_guard lock(g_loading_mutex);
    if (recvCmdID == 0 || recvCmdID != cmdID_) return;
  }
  ClearNetWorkInfo();
  if (CloseLoadingIcon) CloseLoadingIcon();
}

void DoOnMainThread::ClearNetWorkInfo() {
  const std::lock_guard lock(g_loading_mutex);
  cmdID_ = 0;
  isShowNetWorkLoading_ = false;
}

void DoOnMainThread::Update() {
  // An action that throws ends this frame's pass; those behind it run in the next frame.
  ActionQueue::Action action;
  while (ExecuteOnMainThread().TryDequeue(action))
    if (action) action();
}

}  // namespace Game
