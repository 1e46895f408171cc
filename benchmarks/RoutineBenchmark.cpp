/*
 * Measures 1,000 frames without routines, starts 1,000 that wait in different ways, measures as
 * many frames again and counts the difference. None of the routines ends by itself, so the load
 * stays the same throughout the second measurement.
 */
#include "engine/time/Routine.hpp"
#include "engine/time/Scheduler.hpp"
#include "tests/support/TestWorld.hpp"

#include <benchmark/benchmark.h>

#include <chrono>

using namespace engine;

namespace {

Routine eachFrame(int& steps) {
  for (;;) {
    ++steps;
    co_await nextFrame;
  }
}
// A million seconds outlast the 10 s of game time that 1,000 frames of 0.01 s make up.
Routine forTime(bool real) { co_await (real ? realSeconds(1e6f) : seconds(1e6f)); }
Routine forCondition(const int& steps) {
  // `steps` only counts up from 0, so the condition is checked without ever coming true.
  co_await until([&steps] { return steps < 0; });
}
Routine forHandle(RoutineHandle other) { co_await other; }
Routine forChild(int& steps) { co_await eachFrame(steps); }

// What 1,000 routines with mixed waits add to a frame, in microseconds: less than 20.
void waitingRoutines(benchmark::State& state) {
  ApplicationSettings settings;
  settings.fixedFrameTime = 0.01f;
  TestWorld world(settings);
  int steps = 0;
  Scheduler& scheduler = Scheduler::shared();
  const auto frames = [&] {
    constexpr int count = 1000;
    const auto start = std::chrono::steady_clock::now();
    world.frames(count);
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / count;
  };
  double added = 0;
  for (auto _ : state) {
    const double without = frames();
    // 200 rounds start five routines each, as the line with the handle starts two. `i` changes
    // between even and odd, so real and game time alternate.
    for (int i = 0; i < 1000; i += 5) {
      scheduler.start(forTime(i % 2 == 0));
      scheduler.start(forCondition(steps));
      scheduler.start(forHandle(scheduler.start(eachFrame(steps))));
      scheduler.start(forChild(steps));
    }
    added += frames() - without;
    // The next iteration needs an empty scheduler for its baseline, and the routines refer to the
    // local `steps`.
    scheduler.killAll();
  }
  state.counters["added µs"] = added / static_cast<double>(state.iterations());
}
BENCHMARK(waitingRoutines)->Unit(benchmark::kMillisecond);

}  // namespace
