#include "benchmarks/OwnProcess.hpp"
#include "tests/support/GameWorld.hpp"

#include <benchmark/benchmark.h>

#include <chrono>

// The real game, undrawn and unpaced. Limits: a frame of the idle menu takes less than 0.2 ms, a second start reaches
// the menu in less than half a second.

namespace {

using Clock = std::chrono::steady_clock;

double secondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

double start(const std::filesystem::path& data) {
  const Clock::time_point begin = Clock::now();
  GameWorld world(data);
  return world.reachMenu() ? secondsSince(begin) : -1;
}

double idleFrame(const std::filesystem::path& data) {
  constexpr int frames = 5000;
  GameWorld world(data);
  if (!world.reachMenu()) return -1;
  world.seconds(3);
  const Clock::time_point begin = Clock::now();
  world.frames(frames);
  return secondsSince(begin) / frames;
}

void measure(benchmark::State& state, double (*run)(const std::filesystem::path& data)) {
  const TestFolder data;
  inOwnProcess([&] { return start(data.path); });  // the first start also makes the database
  for (auto _ : state) {
    const double seconds = inOwnProcess([&] { return run(data.path); }).value_or(-1);
    if (seconds < 0) return state.SkipWithError("the game did not reach its menu");
    state.SetIterationTime(seconds);
  }
}

BENCHMARK_CAPTURE(measure, SecondStart, start)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(measure, IdleMenuFrame, idleFrame)->UseManualTime()->Iterations(5)->Unit(benchmark::kMicrosecond);

}  // namespace
