#pragma once

#include <benchmark/benchmark.h>

#include <cstddef>

/// How often the program has asked for memory so far.
size_t Allocations();

/// Reports the allocations of one iteration, counted from here to the end of the benchmark.
class AllocationCount {
 public:
  explicit AllocationCount(benchmark::State& state) : state_(state) {}
  ~AllocationCount() {
    state_.counters["allocations"] =
        static_cast<double>(Allocations() - before_) / static_cast<double>(state_.iterations());
  }

 private:
  benchmark::State& state_;
  size_t before_ = Allocations();
};
