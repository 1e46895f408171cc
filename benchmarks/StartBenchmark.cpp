#include "tests/support/GameWorld.hpp"

#include <benchmark/benchmark.h>

#include <chrono>

// The real game, undrawn and unpaced. Limits: a frame of the idle menu takes less than 0.2 ms, a second start reaches
// the menu in less than a second.

namespace {

using Clock = std::chrono::steady_clock;

// What `run` answers in a process of its own, for a process has one game.
double inOwnProcess(double (*run)(const std::filesystem::path& data), const std::filesystem::path& data) {
  int ends[2];
  if (pipe(ends) != 0) return -1;
  if (fork() == 0) {
    const double result = run(data);
    std::_Exit(write(ends[1], &result, sizeof result) != sizeof result);
  }
  close(ends[1]);
  double result = -1;
  if (read(ends[0], &result, sizeof result) != sizeof result) result = -1;
  close(ends[0]);
  wait(nullptr);
  return result;
}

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
  inOwnProcess(start, data.path);  // the first start also makes the database
  for (auto _ : state) {
    const double seconds = inOwnProcess(run, data.path);
    if (seconds < 0) return state.SkipWithError("the game did not reach its menu");
    state.SetIterationTime(seconds);
  }
}

BENCHMARK_CAPTURE(measure, SecondStart, start)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(measure, IdleMenuFrame, idleFrame)->UseManualTime()->Iterations(5)->Unit(benchmark::kMicrosecond);

}  // namespace
