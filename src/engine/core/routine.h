#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

class Component;
class Object;

/// One step-by-step action that spreads over frames: a coroutine that a component hosts.
///
///   Routine BattleView::Strike(int place) {
///     co_await MoveTo(place);        // another routine: goes on in the frame in which that one ends
///     co_await Seconds(0.2f);
///     co_await Until([this] { return ready_; });
///   }
///   RoutineHandle running = Run(Strike(3));
///
/// Parameters by value; look scene objects up again through `Ref` after every wait; never a capturing lambda.
class Routine {
 public:
  struct promise_type;
  using Frame = std::coroutine_handle<promise_type>;

  /// What a suspended frame waits for. `ready` is asked once a frame.
  struct Wait {
    std::function<bool()> ready;
    bool end_of_frame = false;
  };
  struct State;  // the stack of frames of one running routine

  struct promise_type {
    promise_type() = default;
    /// A member routine is told its object: it ends when that one dies, whoever hosts it.
    template <class C, class... A>
      requires std::is_base_of_v<Tracked, C>
    promise_type(C& self, A&&...) : owner(&self) {}

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
    Owner owner;
    State* state = nullptr;
    std::exception_ptr error;
  };

  Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(frame_, other.frame_);
    return *this;
  }
  ~Routine() {
    if (frame_) frame_.destroy();
  }

  // Awaiting a routine runs it inside the waiting one. An exception in it reaches the awaiting one.
  bool await_ready() const { return !frame_; }
  void await_suspend(Frame outer);
  void await_resume();

 private:
  friend class RoutineRunner;
  explicit Routine(Frame frame) : frame_(frame) {}
  Frame frame_;
};

/// Stops or watches a running routine. Copies share it; letting go of it changes nothing.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  /// From inside the routine itself: it still runs on to its next wait, then ends.
  void Stop();
  bool Running() const;

  bool await_ready() const { return !Running(); }
  void await_suspend(Routine::Frame frame) const;
  void await_resume() const {}

 private:
  friend class RoutineRunner;
  std::shared_ptr<Routine::State> state_;
};

/// Base of the plain waits.
struct WaitFor {
  Routine::Wait wait;
  bool await_ready() const { return false; }
  void await_suspend(Routine::Frame frame);
  void await_resume() const {}
};

WaitFor NextFrame();
WaitFor EndOfFrame();                // after everything of this frame was drawn
WaitFor Seconds(float seconds);      // of game time: follows the time scale
WaitFor RealSeconds(float seconds);  // of real time
WaitFor Until(std::function<bool()> ready);

/// Runs the routines of the world. The engine steps it; features use `Component::Run`.
class RoutineRunner {
 public:
  /// Ends with `host`; pauses for good when the host's object becomes inactive, as stopping does.
  RoutineHandle Start(Component& host, Routine routine);
  void StopAll(const Component& host);
  void Step();
  void StepEndOfFrame();
  size_t Count() const { return running_.size(); }

 private:
  void Advance(const std::shared_ptr<Routine::State>& state);
  void StepWhere(bool end_of_frame);
  std::vector<std::shared_ptr<Routine::State>> running_;
};

}  // namespace engine
