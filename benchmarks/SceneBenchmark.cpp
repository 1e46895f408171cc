/*
 * Sets three parts of the engine against plain C++: the frame callbacks against a loop over
 * pointers, reading through a reference against reading through a pointer, and instantiating a
 * template against building similar structures by hand. Each benchmark prepares its data first and
 * then hands two functions to one shared timing loop, which returns the mean time of both. The
 * counters are made from these two means, as a ratio or as a difference.
 */
#include "engine/base/Registration.hpp"
#include "engine/scene/FrameLists.hpp"
#include "engine/scene/ObjectMaker.hpp"
#include "tests/support/TestWorld.hpp"

#include <benchmark/benchmark.h>

#include <chrono>
#include <memory>

// Each measures against the plainest way to do the same within one run, so the counters hold on any machine. Limits:
// 10,000 frame callbacks take at most twice a plain loop, reading a reference at most 3 ns more than a pointer,
// instantiating a tree of 30 objects at most 4 times making it by hand.

using namespace engine;

namespace {

using Clock = std::chrono::steady_clock;

// Runs both in turn, so that a busy machine slows both alike; `after` does not count.
template <class Ours, class Plain, class After>
std::pair<double, double> measureBoth(benchmark::State& state, Ours ours, Plain plain, After after) {
  Clock::duration oursTook{}, plainTook{};
  for (auto _ : state) {
    const auto start = Clock::now();
    ours();
    const auto between = Clock::now();
    plain();
    const auto end = Clock::now();
    oursTook += between - start;
    plainTook += end - between;
    after();
  }
  // Mean nanoseconds for one call, which is why it is worked out after the loop, when the number
  // of iterations is final.
  const auto each = [&](Clock::duration time) {
    return std::chrono::duration<double, std::nano>(time).count() / static_cast<double>(state.iterations());
  };
  return {each(oursTook), each(plainTook)};
}

class Counter : public Behaviour {
public:
  int count = 0;
  void onFrame() override { ++count; }
};
COMPONENT(Counter, Behaviour);

void frameCallbacks(benchmark::State& state) {
  TestWorld world;
  std::vector<Behaviour*> all;
  for (int i = 0; i < 10'000; ++i) all.push_back(SceneObject::create("")->addComponent<Counter>().get());
  // One whole frame goes by first, so the first frame of the new components is not part of the
  // timing.
  world.frames();
  const auto [ours, plain] = measureBoth(
      state,
      [] { FrameLists::runFrames(); },
      [&all] {
        // Calls through the base class, so the plain loop pays for a virtual call per object as
        // well.
        for (Behaviour* behaviour : all) behaviour->onFrame();
      },
      [] {});
  state.counters["times a plain loop"] = ours / plain;
}
BENCHMARK(frameCallbacks);

void readReference(benchmark::State& state) {
  TestWorld world;
  constexpr int count = 1000;
  std::vector<Ref<Counter>> references;
  std::vector<Counter*> pointers;
  for (int i = 0; i < count; ++i) {
    references.push_back(SceneObject::create("")->addComponent<Counter>());
    pointers.push_back(references.back().get());
  }
  // One generic body serves both lists, so the only difference is what `->` costs. Without
  // DoNotOptimize the compiler could drop the sum, and the loop with it.
  const auto sum = [](const auto& all) {
    int total = 0;
    for (const auto& counter : all) total += counter->count;
    benchmark::DoNotOptimize(total);
  };
  const auto [ours, plain] = measureBoth(
      state, [&] { sum(references); }, [&] { sum(pointers); }, [] {});
  // Each call reads 1,000 counters, so 2,000 ns more for a call would be 2 ns more for a read.
  state.counters["added ns"] = (ours - plain) / count;
}
BENCHMARK(readReference);

class Part : public Behaviour {
public:
  Ref<SceneObject> neighbour;
  Vector3 direction;
  float speed = 0;
  int kind = 0;
  FIELDS(neighbour, direction, speed, kind)
};
COMPONENT(Part, Behaviour);

// A tree of 30 objects with a placement and one part each, of which three stand below each other object.
constexpr int treeSize = 30;
// Objects 1 to 3 stand below 0, objects 4 to 6 below 1, and the last, 29, below 9. A parent's
// index is always smaller than the child's, so the parent is already made when it is looked up.
// Index 0 would give 0 as well, so callers must treat the root apart.
constexpr int parentOf(int index) { return (index - 1) / 3; }

SceneObject& makeTemplate() {
  std::vector<SceneObject*> made;
  for (int i = 0; i < treeSize; ++i) {
    SceneObject* parent = i == 0 ? nullptr : made[parentOf(i)];
    SceneObject& object =
        ObjectMaker::make("part", parent ? &parent->transform() : nullptr, ObjectMaker::Place::Template);
    auto& part = static_cast<Part&>(*ObjectMaker::add(object, classInfo<Part>()));
    // Each part refers to the object above it, so the template holds references within its own
    // tree; that of the root is null.
    part.neighbour = parent;
    part.direction = Vector3::up;
    made.push_back(&object);
  }
  return *made.front();
}

// The same made by hand.
struct PlainPart {
  // Has the same four fields as `Part`, with a bare pointer in place of the reference.
  virtual ~PlainPart() = default;
  const void* neighbour = nullptr;
  Vector3 direction;
  float speed = 0;
  int kind = 0;
};
// The pointers to parent and children own nothing; each placement belongs to its `PlainObject`,
// and those belong to the list they are made in.
struct PlainPlacement {
  virtual ~PlainPlacement() = default;
  Vector3 position, scale = Vector3::one;
  Quaternion rotation;
  PlainPlacement* parent = nullptr;
  std::vector<PlainPlacement*> children;
  Matrix4 inWorld;
};
struct PlainObject {
  std::string name, tag;
  std::unique_ptr<PlainPlacement> placement;
  std::vector<std::unique_ptr<PlainPart>> parts;
};

// `made` has to be empty on entry, because the parents are looked up by their index from its
// front. The caller clears it after each round.
void makeByHand(std::vector<std::unique_ptr<PlainObject>>& made) {
  for (int i = 0; i < treeSize; ++i) {
    PlainObject* parent = i == 0 ? nullptr : made[parentOf(i)].get();
    auto object = std::make_unique<PlainObject>();
    object->name = "part";
    object->tag = "Untagged";
    object->placement = std::make_unique<PlainPlacement>();
    if (parent) {
      object->placement->parent = parent->placement.get();
      parent->placement->children.push_back(object->placement.get());
    }
    auto part = std::make_unique<PlainPart>();
    part->neighbour = parent;
    part->direction = Vector3::up;
    object->parts.push_back(std::move(part));
    made.push_back(std::move(object));
  }
}

void instantiateTemplate(benchmark::State& state) {
  TestWorld world;
  const Ref<SceneObject> source = makeTemplate();
  Ref<SceneObject> copy;
  std::vector<std::unique_ptr<PlainObject>> made;
  // Room for the whole tree is set aside once and survives `clear`, so growing this list is not
  // charged to the plain side.
  made.reserve(treeSize);
  const auto [ours, plain] = measureBoth(
      state,
      [&] { copy = instantiate(source); },
      [&] { makeByHand(made); },
      [&] {
        // Clearing up both trees happens in the untimed step, so only the making is compared and
        // each round starts with just the template.
        destroyNow(copy);
        SceneFrame::freeDestroyed();
        made.clear();
      });
  state.counters["times by hand"] = ours / plain;
}
BENCHMARK(instantiateTemplate);

}  // namespace
