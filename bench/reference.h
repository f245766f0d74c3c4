#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <functional>

/// Measures a reference, then reports how many times as long an iteration of the benchmark takes. Make it
/// right before the loop.
class Reference {
 public:
  Reference(benchmark::State& state, const std::function<void()>& run) : state_(state) {
    run();
    for (int round = 0; round < 20; ++round) {  // the best one: what else the machine does is not ours
      const auto began = Clock::now();
      int runs = 0;
      do ++runs, run();
      while (Clock::now() - began < std::chrono::microseconds(500));
      seconds_ = std::min(seconds_, Seconds(Clock::now() - began) / runs);
    }
    began_ = Clock::now();
  }
  ~Reference() {
    const double each = Seconds(Clock::now() - began_) / static_cast<double>(state_.iterations());
    state_.counters["times_reference"] = each / seconds_;
  }

 private:
  using Clock = std::chrono::steady_clock;
  static double Seconds(std::chrono::duration<double> time) { return time.count(); }

  benchmark::State& state_;
  double seconds_ = 1e9;
  Clock::time_point began_;
};
