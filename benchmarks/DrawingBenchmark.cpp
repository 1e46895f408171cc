#include "benchmarks/OwnProcess.hpp"
#include "engine/graphics/Graphics.hpp"
#include "tests/support/RunWorld.hpp"

#include <benchmark/benchmark.h>

#include <ctime>

// A drawn frame at 540 × 960, in processor time of all threads. Limit: with the software driver a race among eight
// runners takes at most 210 ms.

namespace {

constexpr int drawnFrames = 40;

// Of frames that lie so many steps apart.
double meanDrawnFrame(engine::Application& application, int stepsApart) {
  std::clock_t spent = 0;
  for (int frame = -3; frame < drawnFrames; ++frame) {  // the first ones build the shaders
    for (int step = 1; step < stepsApart; ++step) application.step();
    engine::Graphics::readPixel(0, 0);  // hands over what was built meanwhile
    const std::clock_t begin = std::clock();
    application.step();
    engine::Graphics::readPixel(0, 0);
    if (frame >= 0) spent += std::clock() - begin;
  }
  return static_cast<double>(spent) / CLOCKS_PER_SEC / drawnFrames;
}

// The player is one of the slower ones, and has the others before him.
double race(std::int32_t number) {
  RunWorld world([](auto& settings) { settings.display = engine::ApplicationSettings::Display::Offscreen; });
  if (!world.startRace({.race = number})) return -1;
  RaceDirector::startAutopilotWithoutBoost(60);
  return meanDrawnFrame(world.application, 45);
}

void drawnFrame(benchmark::State& state, std::int32_t raceNumber) {
  for (auto _ : state) {
    const double seconds = inOwnProcess([&] { return race(raceNumber); }).value_or(-1);
    if (seconds < 0) return state.SkipWithError("it did not start");
    state.SetIterationTime(seconds);
  }
}

BENCHMARK_CAPTURE(drawnFrame, Downtown, 1)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawnFrame, Mexico, 2)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawnFrame, China, 3)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
