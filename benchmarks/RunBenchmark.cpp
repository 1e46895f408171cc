#include "benchmarks/OwnProcess.hpp"
#include "tests/support/RunWorld.hpp"
#include "tools/races/ThreadTime.hpp"

#include <benchmark/benchmark.h>

#include <malloc.h>
#include <algorithm>

// A free run of 20 km on autopilot, undrawn. Limits: against the kilometres from the fifth on, where top speed has been
// reached, the last ones cost at most 1.1 times as much a frame and hold at most 5 % more memory.

namespace {

struct Stretch {
  double microseconds = 0;  // of the main thread, a frame
  double longestMicroseconds = 0;
  double megabytes = 0;  // at the most
};

// Long enough to pass through both sites.
Stretch runFrom(RunWorld& world, float z) {
  constexpr float metres = 3000;
  Stretch stretch;
  world.runTo(z, 1000);
  int frames = 0;
  for (; world.position().z < z + metres && frames < 20'000; ++frames) {
    const double began = threadMicroseconds();
    world.frames();
    const double took = threadMicroseconds() - began;
    stretch.microseconds += took;
    stretch.longestMicroseconds = std::max(stretch.longestMicroseconds, took);
    if (frames % 30 != 0) continue;
    const struct mallinfo2 heap = mallinfo2();
    stretch.megabytes = std::max(stretch.megabytes, static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6);
  }
  stretch.microseconds /= frames;
  return stretch;
}

std::array<Stretch, 2> earlyAndLate() {
  RunWorld world;
  if (!world.startFreeRun()) return {};
  RaceDirector::startAutopilot();
  const Stretch early = runFrom(world, 4000), late = runFrom(world, 17'000);
  return world.position().z >= 20'000 ? std::array{early, late} : std::array<Stretch, 2>{};
}

void LongFreeRun(benchmark::State& state) {
  for (auto _ : state) {
    const auto [early, late] = inOwnProcess(earlyAndLate).value_or(std::array<Stretch, 2>{});
    if (late.megabytes == 0) return state.SkipWithError("the run did not get so far");
    state.SetIterationTime(late.microseconds / 1e6);
    state.counters["cost"] = late.microseconds / early.microseconds;
    state.counters["memory"] = late.megabytes / early.megabytes;
    state.counters["MB"] = late.megabytes;
    state.counters["longest_us"] = std::max(early.longestMicroseconds, late.longestMicroseconds);
  }
}

BENCHMARK(LongFreeRun)->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);

}  // namespace
