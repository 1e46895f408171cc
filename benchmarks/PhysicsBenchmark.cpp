#include "engine/physics/Physics.hpp"
#include "engine/scene/SceneObject.hpp"
#include "tests/support/TestWorld.hpp"

#include <benchmark/benchmark.h>

#include <array>
#include <chrono>

// What a frame asks of physics, on a track of 1 km with 2,000 colliders and on one of 10 km with 20,000: the same run
// switches between the two.

using namespace engine;

namespace {

using Clock = std::chrono::steady_clock;

// Two colliders a metre, in five lanes.
void layOut(Transform& track, int from, int to) {
  for (int i = from * 2; i < to * 2; ++i) {
    const auto object = SceneObject::create("", track);
    object->transform().setPosition({static_cast<float>(i % 5) * 2 - 4, 0.5f, static_cast<float>(i) * 0.5f});
    object->addComponent<BoxCollider>()->setSize({1.5f, 1, 1 + static_cast<float>(i % 7)});
  }
}

class Track {
public:
  Track() : rest(SceneObject::create("Rest")) {
    layOut(SceneObject::create("Start")->transform(), 0, 1000);
    layOut(rest->transform(), 1000, 10000);
  }

  // Alternates between the short and the long track and returns what one round of `work` costs on each, in ns.
  template <class Work> std::pair<double, double> measure(benchmark::State& state, const Work& work) {
    constexpr int rounds = 100;
    std::array<Clock::duration, 2> took{};
    for (auto _ : state)
      for (int isLong = 0; isLong < 2; ++isLong) {
        rest->setActive(isLong);
        work();
        const auto start = Clock::now();
        for (int i = 0; i < rounds; ++i) work();
        took[static_cast<std::size_t>(isLong)] += Clock::now() - start;
      }
    const auto each = [&](Clock::duration time) {
      return std::chrono::duration<double, std::nano>(time).count() / static_cast<double>(state.iterations()) / rounds;
    };
    return {each(took[0]), each(took[1])};
  }

private:
  TestWorld world;
  Ref<SceneObject> rest;
};

// A sweep, an overlap test and four lines for each runner.
void askForEightRunners() {
  std::array<RayHit, 20> hits;
  std::array<Ref<Collider>, 8> overlaps;
  for (int runner = 0; runner < 8; ++runner) {
    const Vector3 place(static_cast<float>(runner % 5) * 2 - 4, 1, 500 + static_cast<float>(runner) * 6);
    benchmark::DoNotOptimize(Physics::sphereSweep(place, 0.5f, {0, 0, 1}, 0.5f, Physics::everyLayer, hits));
    benchmark::DoNotOptimize(Physics::overlapSphere(place, 0.5f, Physics::everyLayer, overlaps));
    for (const Vector3& way : {Vector3(0, -5, 0), Vector3(0, 5, 0), Vector3(2, 0, 0), Vector3(0, 0, 10)})
      benchmark::DoNotOptimize(Physics::lineCast(place, place + way));
  }
}

void queries(benchmark::State& state) {
  Track track;
  const auto [onShort, onLong] = track.measure(state, askForEightRunners);
  state.counters["ns"] = onShort;
  state.counters["timesShortTrack"] = onLong / onShort;
}
BENCHMARK(queries)->Name("queries of eight runners on 10 km (at most 1.3 times those on 1 km)");

void blocks(benchmark::State& state) {
  Track track;
  const auto block = SceneObject::create("Block");
  layOut(block->transform(), 0, 25);
  float z = 0;
  const auto [onShort, onLong] = track.measure(state, [&] {
    block->transform().setPosition({0, 0, z = z < 900 ? z + 30 : 0});
    block->setActive(true);
    benchmark::DoNotOptimize(Physics::lineCast({0, 5, z}, {0, -5, z}));
    block->setActive(false);
  });
  state.counters["us"] = onShort / 1000;
  state.counters["timesShortTrack"] = onLong / onShort;
}
BENCHMARK(blocks)->Name("a block of 50 colliders comes and goes (less than 50 us, the same on 10 km)");

}  // namespace
