#pragma once

#include <asio.hpp>
#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <thread>
#include <type_traits>

namespace sandbox {

/// The one thread on which all stand-in servers live. Whoever asks from another thread goes through Do().
class Loop {
 public:
  Loop() : work_(asio::make_work_guard(io)), thread_([this] { io.run(); }) {}
  ~Loop() { Stop(); }
  /// Nothing runs on it any more after this.
  void Stop() {
    io.stop();
    if (thread_.joinable()) thread_.join();
  }

  /// Runs `work` between two events and waits for its result.
  template <class F>
  auto Do(F&& work) {
    if (std::this_thread::get_id() == thread_.get_id()) return work();
    std::packaged_task<std::invoke_result_t<F>()> task(std::forward<F>(work));
    auto result = task.get_future();
    asio::post(io, [&task] { task(); });
    return result.get();
  }

  /// Runs `work` on the loop after so many seconds.
  void Later(float seconds, std::function<void()> work) {
    const auto timer = std::make_shared<asio::steady_timer>(
        io, std::chrono::milliseconds(static_cast<int64_t>(seconds * 1000)));
    timer->async_wait([timer, work = std::move(work)](const asio::error_code& error) {
      if (!error) work();
    });
  }

  asio::io_context io;

 private:
  asio::executor_work_guard<asio::io_context::executor_type> work_;
  std::thread thread_;
};

}  // namespace sandbox
