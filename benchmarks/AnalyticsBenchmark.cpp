#include "benchmarks/OwnProcess.hpp"
#include "game/services/ads/module/AdsModule.hpp"
#include "game/services/analytics/module/AnalyticsModule.hpp"
#include "tests/support/GameWorld.hpp"

#include <benchmark/benchmark.h>

#include <chrono>

// Limit: analytics and adverts add less than 5 µs to a frame in which nothing is reported.

namespace {

// Their callbacks; the two routines that wait for the attribution service only test a flag each.
double quietFrame() {
  constexpr int frames = 1'000'000;
  GameWorld world;
  if (!world.reachMenu()) return -1;
  world.seconds(1);
  AnalyticsModule& analytics = *engine::Scenes::findAll<AnalyticsModule>().at(0);
  AdsModule& adverts = *engine::Scenes::findAll<AdsModule>().at(0);
  const auto begin = std::chrono::steady_clock::now();
  for (int frame = 0; frame < frames; ++frame) {
    analytics.onFrame();
    analytics.onLateFrame();
    adverts.onLateFrame();
  }
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() / frames;
}

void QuietFrameOfAnalytics(benchmark::State& state) {
  for (auto _ : state) {
    const double seconds = inOwnProcess(quietFrame).value_or(-1);
    if (seconds < 0) return state.SkipWithError("the game did not reach its menu");
    state.SetIterationTime(seconds);
  }
}

BENCHMARK(QuietFrameOfAnalytics)->UseManualTime()->Iterations(3)->Unit(benchmark::kNanosecond);

}  // namespace
