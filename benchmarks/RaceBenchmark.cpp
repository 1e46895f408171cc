#include "benchmarks/OwnProcess.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "tests/support/RunWorld.hpp"
#include "tools/races/ThreadTime.hpp"

#include <benchmark/benchmark.h>

#include <malloc.h>
#include <algorithm>
#include <numeric>

// Thirty races of three rounds on autopilot, undrawn, in processor time of the main thread. Limits: a frame of a round
// takes 0.25 ms on average and one in a thousand at most 2 ms; no frame of the lobby, behind which the runners are put
// together, takes more than 8 ms; the memory at the end is within 5 % of that after the third race.

namespace {

struct RaceFigures {
  double meanMicroseconds = 0, slowMicroseconds = 0, longestMicroseconds = 0;
  double longestLobbyMicroseconds = 0;
  double betweenMicroseconds = 0;  // from one finish line to the next start, with all that is loaded and unloaded
  double earlyMegabytes = 0, lateMegabytes = 0;
};

double heapMegabytes() {
  const struct mallinfo2 heap = mallinfo2();
  return static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6;
}

RaceFigures thirtyRaces() {
  constexpr std::uint32_t races = 30;
  RunWorld world;
  RaceFigures figures;
  const auto timeFrame = [&] {
    const double began = threadMicroseconds();
    world.frames();
    return threadMicroseconds() - began;
  };
  RaceDirector director([&] {
    const double took = timeFrame();
    figures.betweenMicroseconds += took / (races * 3);
    if (GUIPanels::instance && GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_Matchmaking))
      figures.longestLobbyMicroseconds = std::max(figures.longestLobbyMicroseconds, took);
  });

  std::vector<double> frames;
  frames.reserve(races * 3 * 3600);  // or they would count as a leak
  for (std::uint32_t number = 0; number < races; ++number) {
    for (const std::int32_t round : {1, 2, 3}) {
      // The first three show all sites, and the last is on that of the third.
      if (!director.start({.race = static_cast<std::int32_t>(1 + number % 6), .round = round, .seed = 1 + number}))
        return {};
      RaceDirector::startAutopilot();
      while (!world.level().runEndedCalled && frames.size() < frames.capacity()) frames.push_back(timeFrame());
      if (!director.reachResult()) return {};
    }
    (number < 3 ? figures.earlyMegabytes : figures.lateMegabytes) = heapMegabytes();
  }
  std::ranges::sort(frames, std::greater{});
  figures.meanMicroseconds = std::accumulate(frames.begin(), frames.end(), 0.0) / static_cast<double>(frames.size());
  figures.slowMicroseconds = frames[frames.size() / 1000];
  figures.longestMicroseconds = frames.front();
  return figures;
}

void ThirtyRaces(benchmark::State& state) {
  for (auto _ : state) {
    const RaceFigures figures = inOwnProcess(thirtyRaces).value_or(RaceFigures{});
    if (figures.lateMegabytes == 0) return state.SkipWithError("a round did not come about");
    state.SetIterationTime(figures.meanMicroseconds / 1e6);
    state.counters["slow_us"] = figures.slowMicroseconds;
    state.counters["longest_us"] = figures.longestMicroseconds;
    state.counters["lobby_us"] = figures.longestLobbyMicroseconds;
    state.counters["between_us"] = figures.betweenMicroseconds;
    state.counters["memory"] = figures.lateMegabytes / figures.earlyMegabytes;
    state.counters["MB"] = figures.lateMegabytes;
  }
}

BENCHMARK(ThirtyRaces)->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);

}  // namespace
