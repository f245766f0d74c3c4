/*
 * Runs coroutines over many frames, with one stack of frames for each running routine. Start
 * resumes a routine at once, up to its first wait. Step and StepEndOfFrame later ask the stored
 * waits and hand the ready ones to Advance, which resumes the innermost frame. Awaiting another
 * Routine pushes its frame on the same stack, while awaiting a plain wait or a handle stores a
 * condition in the State.
 */
#include "engine/core/routine.h"

#include <algorithm>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/world.h"

namespace engine {

struct Routine::State {
  explicit State(Routine routine) : root(std::move(routine)) {}
  // Owns the outermost frame. An inner frame belongs to the Routine object being awaited, so the
  // stack holds handles that own nothing.
  Routine root;
  std::vector<Frame> stack;  // innermost last
  Ref<Component> host;
  Wait wait;
  bool waiting = false;
  bool busy = false;  // its code is on the call stack right now
  bool stop = false;
  bool done = false;
};

// Only puts the inner frame on top and returns; control goes back to the loop in Advance, which
// resumes it from there.
void Routine::await_suspend(Frame outer) {
  State* state = outer.promise().state;
  frame_.promise().state = state;
  state->stack.push_back(frame_);
}

void Routine::await_resume() {
  if (frame_ && frame_.promise().error)
    std::rethrow_exception(std::exchange(frame_.promise().error, nullptr));
}

void WaitFor::await_suspend(Routine::Frame frame) {
  Routine::State* state = frame.promise().state;
  state->wait = std::move(wait);
  state->waiting = true;
}

void RoutineHandle::await_suspend(Routine::Frame frame) const {
  // The condition shares the state, so the flag can still be read after the runner has dropped
  // that routine. Being stopped sets it too.
  WaitFor waits{{[other = state_] { return other->done; }}};
  waits.await_suspend(frame);
}

WaitFor NextFrame() {
  return {{[from = World::Get().Time.frame] { return World::Get().Time.frame > from; }}};
}

WaitFor EndOfFrame() {
  return {{[] { return true; }, true}};
}

WaitFor Seconds(float seconds) {
  const Time& time = World::Get().Time;
  // The frame check makes even Seconds(0) wait for a later frame; the small margin keeps rounding
  // from costing one more.
  return {{[from = time.frame, at = time.now + seconds] {
    const Time& time = World::Get().Time;
    return time.frame > from && time.now >= at - 1e-6;
  }}};
}

WaitFor RealSeconds(float seconds) {
  const Time& time = World::Get().Time;
  return {{[from = time.frame, at = time.real_now + seconds] {
    const Time& time = World::Get().Time;
    return time.frame > from && time.real_now >= at - 1e-6;
  }}};
}

WaitFor Until(std::function<bool()> ready) {
  return {{std::move(ready)}};
}

void RoutineHandle::Stop() {
  if (!state_ || state_->done) return;
  state_->stop = true;
  if (state_->busy) return;
  // Marked done before the frames are destroyed: their clean-up may call Stop again, which then
  // returns at the top.
  state_->done = true;
  state_->stack.clear();
  const Routine ended = std::move(state_->root);  // its clean-up may start or stop others
}

bool RoutineHandle::Running() const {
  return state_ && !state_->done && !state_->stop;
}

RoutineHandle RoutineRunner::Start(Component& host, Routine routine) {
  RoutineHandle handle;
  handle.state_ = std::make_shared<Routine::State>(std::move(routine));
  Routine::State& state = *handle.state_;
  if (!host.Object().Active()) {
    LogWarning("A routine of {} was not started: its object is not active", Describe(host));
    state.done = true;
    return handle;
  }
  state.host = host;
  state.root.frame_.promise().state = &state;
  state.stack.push_back(state.root.frame_);
  running_.push_back(handle.state_);
  Advance(handle.state_);
  return handle;
}

void RoutineRunner::StopAll(const Component& host) {
  const auto now = running_;
  for (const auto& state : now) {
    if (state->host != &host) continue;
    RoutineHandle handle;
    handle.state_ = state;
    handle.Stop();
  }
}

void RoutineRunner::Advance(const std::shared_ptr<Routine::State>& state) {
  state->waiting = false;
  state->busy = true;
  while (!state->stack.empty() && !state->stop && !state->waiting) {
    const Routine::Frame frame = state->stack.back();
    if (state->host.Died() || frame.promise().owner.Died()) {
      // Dropped without being resumed. If only an inner frame lost its owner, the outer one goes
      // on as if the inner one had ended.
      state->stack.pop_back();
      continue;
    }
    frame.resume();
    if (!frame.done()) continue;  // it waits, or waits for an inner one that now stands on top
    state->stack.pop_back();
    if (state->stack.empty() && frame.promise().error) {
      try {
        std::rethrow_exception(frame.promise().error);
      } catch (const std::exception& error) {
        LogError("A routine of {} ended: {}", state->host ? Describe(*state->host) : "a destroyed component",
                 error.what());
      } catch (...) {
        LogError("A routine ended with an unknown exception");
      }
    }
  }
  state->busy = false;
  if (state->stop || state->stack.empty()) {
    state->done = true;
    state->stack.clear();
    const Routine ended = std::move(state->root);
  }
}

void RoutineRunner::Step() {
  StepWhere(false);
}
void RoutineRunner::StepEndOfFrame() {
  StepWhere(true);
}

void RoutineRunner::StepWhere(bool end_of_frame) {
  // Whoever waits for another routine goes on in the frame in which that one ends: repeat while any ended.
  // Those that start meanwhile have their turn in the next frame, or one that starts itself anew never ends.
  const auto now = running_;
  // If A waits for B's handle but stands before B in the list, the first pass ends B and the
  // second resumes A.
  for (bool ended = true; ended;) {
    ended = false;
    for (const auto& state : now) {
      if (state->done || state->busy || !state->waiting || state->wait.end_of_frame != end_of_frame) continue;
      bool ready = state->host.Died();
      if (!ready) {
        // A condition that throws is logged and counts as ready, so the routine goes on instead of
        // failing again every frame.
        ready = !Guard("a routine's wait", [&] { ready = state->wait.ready(); }) || ready;
      }
      if (!ready) continue;
      Advance(state);
      ended |= state->done;
    }
    // EndOfFrame is ready at once, so a second pass could resume the same loop twice in one frame.
    if (end_of_frame) break;
  }
  std::erase_if(running_, [](const auto& state) { return state->done; });
}

}  // namespace engine
