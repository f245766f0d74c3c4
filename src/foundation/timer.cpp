/*
 * Runs two kinds of timers on game time, both through one persistent component. A Timer counts
 * seconds in a routine that the component runs. A TimeAction is set up by Init and registered by
 * Run; the component then steps it each frame through its delay and its repetitions, until Stop
 * takes it off the list.
 */
#include "foundation/timer.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace Game {

DESCRIBED(TimeActiomManager)

namespace {

double Now() {
  return engine::World::Get().Time.now;
}

// Everything is taken by value because it must outlive the call of Start; the shared pointer keeps
// the timer alive while it counts. With 0 seconds it finishes without waiting.
engine::Routine Count(std::shared_ptr<Timer> timer, int seconds, Timer::Action each, Timer::Action finish) {
  while (seconds > timer->setCount) {
    co_await engine::Seconds(1);
    ++timer->setCount;
    if (each) each();
  }
  if (finish) finish();
}

}  // namespace

std::shared_ptr<Timer> Timer::Start(int sec, Action each, Action finish) {
  // An earlier routine must end first, or two of them would raise the same count.
  Stop();
  setCount = 0;
  if (!TimeActiomManager::Instance) TimeActiomManager::Create();
  running_ =
      TimeActiomManager::Instance->Run(Count(shared_from_this(), sec, std::move(each), std::move(finish)));
  return shared_from_this();
}

void Timer::Stop() {
  running_.Stop();
}

std::shared_ptr<TimeAction> TimeAction::Init(float delayTime, float interval, int loop, Action onStar,
                                             std::function<void(int)> onUpdate, Action onComplete) {
  delayTime_ = delayTime;
  interval_ = interval;
  loop_ = loop;
  onStar_ = std::move(onStar);
  onUpdate_ = std::move(onUpdate);
  onComplete_ = std::move(onComplete);
  return shared_from_this();
}

void TimeAction::Run() {
  // Unlike Timer::Start, this does not create the manager; without one the action is not
  // registered.
  if (TimeActiomManager::Instance) TimeActiomManager::Instance->RegisterTimeAction(shared_from_this());
  currRunTime_ = Now();
  isPause_ = false;
}

void TimeAction::Stop() {
  // Completion is reported on an early stop from outside as well as after the last repetition.
  if (onComplete_) onComplete_();
  IsRuning = false;
  if (TimeActiomManager::Instance) TimeActiomManager::Instance->RemoveTimeAction(shared_from_this());
}

void TimeAction::Pause() {
  lastPauseTime_ = Now();
  isPause_ = true;
}

void TimeAction::Resume() {
  isPause_ = false;
  pauseTime_ = Now() - lastPauseTime_;
}

void TimeAction::Step(double now) {
  if (isPause_) return;
  if (!IsRuning) {
    // Until the start, currRunTime_ is the time of Run: run at 10 with a delay of 2, the action
    // starts in the first frame after 12. A pause of 3 seconds moves that to 15.
    if (now <= currRunTime_ + delayTime_ + pauseTime_) return;
    currRunTime_ = now;
    pauseTime_ = 0;
    if (onStar_) onStar_();
    IsRuning = true;
  }
  // From here on currRunTime_ is the time of the next update. In the frame of the start it equals
  // now, so the first update comes a frame later at the earliest.
  if (now <= currRunTime_ + pauseTime_) return;
  pauseTime_ = 0;
  // Counted from this frame, not from the missed threshold, so a long frame is not made up for by
  // extra updates.
  currRunTime_ = now + interval_;
  // With a loop of 3 the callback is told 3, 2 and 1; an endless action is told its negative loop
  // each time.
  if (onUpdate_) onUpdate_(loop_ - currLoop_);
  if (loop_ >= 0 && ++currLoop_ == loop_) Stop();
}

void TimeActiomManager::Create() {
  engine::LogUsual("TimeActiomManager Create");
  engine::Object& object = engine::Object::Create("TimeActiomManager");
  object.Persist();
  Instance = object.Add<TimeActiomManager>();
}

void TimeActiomManager::Awake() {
  if (!Instance) Instance = this;
}

void TimeActiomManager::RegisterTimeAction(const std::shared_ptr<TimeAction>& action) {
  // Running an action again must not enter it twice, or it would be stepped twice a frame.
  if (std::find(timeActions.begin(), timeActions.end(), action) == timeActions.end())
    timeActions.push_back(action);
}

void TimeActiomManager::RemoveTimeAction(const std::shared_ptr<TimeAction>& action) {
  std::erase(timeActions, action);
}

void TimeActiomManager::Update() {
  const double now = Now();
  // Goes by index because a callback may register another action, and a growing vector invalidates
  // iterators.
  for (size_t i = 0; i < timeActions.size(); ++i) {
    const std::shared_ptr<TimeAction> action = timeActions[i];  // it may remove itself
    action->Step(now);
  }
}

}  // namespace Game
