#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/component.h"

namespace Game {

/// Counts whole seconds of game time. Lives as long as somebody holds it or it runs.
class Timer : public std::enable_shared_from_this<Timer> {
 public:
  using Action = std::function<void()>;
  static std::shared_ptr<Timer> Create() { return std::make_shared<Timer>(); }

  /// Calls `each` after every second and `finish` after the last. Starting again counts from the beginning.
  std::shared_ptr<Timer> Start(int sec, Action each, Action finish);
  std::shared_ptr<Timer> Start(int sec, Action finish) { return Start(sec, nullptr, std::move(finish)); }
  void Stop();

  int setCount = 0;  // seconds counted so far

 private:
  engine::RoutineHandle running_;
};

/// A delayed, repeated callback, driven by the TimeActiomManager. Times in seconds of game time.
class TimeAction : public std::enable_shared_from_this<TimeAction> {
 public:
  using Action = std::function<void()>;

  /// `loop` repetitions, endless when negative; `onUpdate` is told how many are left.
  std::shared_ptr<TimeAction> Init(float delayTime, float interval, int loop, Action onStar,
                                   std::function<void(int)> onUpdate, Action onComplete);
  void Run();
  void Pause();
  void Resume();
  void Stop();

  bool IsRuning = false;  // its start callback has run and it has not stopped

 private:
  friend class TimeActiomManager;
  void Step(double now);

  bool isPause_ = false;
  double currRunTime_ = 0;
  int currLoop_ = 0;
  float delayTime_ = 0;
  float interval_ = 0;
  int loop_ = 0;
  double lastPauseTime_ = 0;
  double pauseTime_ = 0;  // length of the latest pause, added to the next threshold
  Action onStar_;
  std::function<void(int)> onUpdate_;
  Action onComplete_;
};

/// Steps the timed actions each frame. One persistent object, made at start-up.
class TimeActiomManager : public engine::Component {
 public:
  inline static engine::Ref<TimeActiomManager> Instance;
  static void Create();

  void RegisterTimeAction(const std::shared_ptr<TimeAction>& action);
  void RemoveTimeAction(const std::shared_ptr<TimeAction>& action);
  std::shared_ptr<TimeAction> CreateTimeAction() { return std::make_shared<TimeAction>(); }

  void Awake() override;
  void Update() override;
  void OnDestroy() override { timeActions.clear(); }

 private:
  std::vector<std::shared_ptr<TimeAction>> timeActions;

  DESCRIBE(TimeActiomManager, engine::Component)
};

}  // namespace Game
