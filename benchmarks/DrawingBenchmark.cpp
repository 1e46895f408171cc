#include "benchmarks/OwnProcess.hpp"
#include "engine/graphics/Graphics.hpp"
#include "tests/support/RunWorld.hpp"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>

// A drawn frame at 540 × 960, in processor time of all threads. Limits with the software driver, in a race among eight
// runners: 210 ms with four samples a pixel, as offscreen pictures have them, and 85 ms with one, as in a window.
//
// `inAWindow` measures the frames a second of a race in a real window, which are at most 60. Limit with the software
// driver on 8 cores, while nothing else runs: 50. It needs a display, for example that of
//   xvfb-run -s '-screen 0 800x1000x24' build/dev/benchmarks --benchmark_filter=inAWindow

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
double race(std::int32_t number, int samples) {
  RunWorld world([samples](auto& settings) {
    settings.display = engine::ApplicationSettings::Display::Offscreen;
    settings.samples = samples;
  });
  if (!world.startRace({.race = number})) return -1;
  RaceDirector::startAutopilotWithoutBoost(60);
  return meanDrawnFrame(world.application, 45);
}

void drawnFrame(benchmark::State& state, std::int32_t raceNumber) {
  const auto samples = static_cast<int>(state.range(0));
  for (auto _ : state) {
    const double seconds = inOwnProcess([&] { return race(raceNumber, samples); }).value_or(-1);
    if (seconds < 0) return state.SkipWithError("it did not start");
    state.SetIterationTime(seconds);
  }
}

void eachCase(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgName("samples")->Arg(4)->Arg(1)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(drawnFrame, Downtown, 1)->Apply(eachCase);
BENCHMARK_CAPTURE(drawnFrame, Mexico, 2)->Apply(eachCase);
BENCHMARK_CAPTURE(drawnFrame, China, 3)->Apply(eachCase);

// Lets the game run in real time for 15 seconds of a race.
double framesASecond(std::int32_t raceNumber) {
  constexpr int frames = 900;
  RunWorld world([](auto& settings) { settings.display = engine::ApplicationSettings::Display::Window; });
  if (!world.startRace({.race = raceNumber})) return -1;
  RaceDirector::startAutopilotWithoutBoost(60);
  world.application.setFixedFrameTime(std::nullopt);
  const auto begin = std::chrono::steady_clock::now();
  world.application.run(frames);
  return frames / std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

void inAWindow(benchmark::State& state) {
  for (auto _ : state) {
    const auto race = static_cast<std::int32_t>(state.range(0));
    state.counters["fps"] = inOwnProcess([race] { return framesASecond(race); }).value_or(-1);
  }
}
BENCHMARK(inAWindow)->ArgName("race")->DenseRange(1, 8)->Iterations(1);

}  // namespace
