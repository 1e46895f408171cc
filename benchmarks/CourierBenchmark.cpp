#include "tests/support/Couriers.hpp"

#include <benchmark/benchmark.h>

namespace {

// What the runners of a race cost in an undrawn frame: below 25 µs.
void eightCouriersRun(benchmark::State& run) {
  Couriers world;
  for (int i = 0; i < 8; ++i) world.assemble()->getComponent<engine::Animator>()->play("Run");
  for (auto _ : run) world.frames();
}

// All of it at once, with the drawing into the atlas: below 1 ms.
void assembleACourier(benchmark::State& run) {
  Couriers world(engine::ApplicationSettings::Display::Offscreen);
  world.assemble();  // builds the shader
  for (auto _ : run) {
    engine::destroy(world.assemble()->object());
    world.frames();
  }
}

}  // namespace

BENCHMARK(eightCouriersRun)->Unit(benchmark::kMicrosecond);
BENCHMARK(assembleACourier)->Unit(benchmark::kMicrosecond)->Iterations(200);
