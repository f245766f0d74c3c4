/*
 * Limits the log to errors, then runs the benchmarks that the arguments select.
 */
#include <benchmark/benchmark.h>

#include "engine/core/log.h"

int main(int count, char** arguments) {
  engine::SetLogLevel(engine::LogLevel::Error);
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
