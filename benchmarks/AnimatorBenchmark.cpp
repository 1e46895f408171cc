/*
 * Times the animation step alone for 200 animators that share one controller. The name passed by
 * each benchmark at the end picks the state they all play: a looping clip without tracks, a clip
 * that has run out, or a clip that loops over three tracks. The world is built and run forward
 * before the timing starts.
 */
#include "engine/animation/AnimationSteps.hpp"
#include "engine/animation/Animator.hpp"
#include "engine/scene/Transform.hpp"
#include "tests/support/TestWorld.hpp"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

Asset<AnimationClip> sway(std::string_view name, bool loop) {
  auto clip = createAsset<AnimationClip>();
  clip->setName(name);
  clip->loop = loop;
  for (const char* value : {"position.x", "position.y", "rotation.z"})
    clip->tracks.push_back({"", value, Curve::linear(0, 0, 1, 1)});
  return clip;
}

// What stands along a track: opened, or waiting in a state without movement, with a few triggers to listen for.
Asset<AnimatorController> obstacle() {
  auto waiting = createAsset<AnimationClip>();
  waiting->loop = true;
  auto controller = createAsset<AnimatorController>();
  AnimatorLayer layer;
  layer.states = {{"Waiting", waiting}, {"Open", sway("Open", false)}, {"Swaying", sway("Sway", true)}};
  // The trigger "Open" leads to the state of that name, the other four lead to "Waiting".
  for (const char* name : {"Open", "Close", "Hit", "Fall", "Reset"}) {
    controller->parameters.push_back({name});
    layer.transitions.push_back({"", name == std::string_view("Open") ? "Open" : "Waiting", {{name}}});
  }
  controller->layers = {layer};
  return controller;
}

// 200 animators in one state; idle ones must stay below 20 µs a frame.
void animators(benchmark::State& run, std::string_view state) {
  ApplicationSettings settings;
  settings.fixedFrameTime = 1.0f / 60;
  TestWorld world(settings);
  const auto controller = obstacle();
  for (int i = 0; i < 200; ++i) {
    const auto animator = SceneObject::create("obstacle")->addComponent<Animator>();
    animator->setController(controller);
    animator->play(state);
  }
  // 100 frames of 1/60 s are about 1.67 s, longer than the one-second curves, so the clip of
  // "Open" is over before the timing starts.
  world.frames(100);
  for (auto _ : run) AnimationSteps::run();
}

}  // namespace

BENCHMARK_CAPTURE(animators, idleWaiting, "Waiting")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(animators, idleAfterItsClip, "Open")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(animators, moving, "Swaying")->Unit(benchmark::kMicrosecond);
