#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <span>
#include <vector>

namespace engine {
class CanvasGroup;
class RectTransform;
}  // namespace engine

namespace Kelpin::UI {

// Throws icons out in an arc and flies them to a counter. The icons are its children, each with a CanvasGroup.
class UiContent_PickUp : public engine::Behaviour {
public:
  // Degrees from straight up, against the clock: where the arc begins, and how wide it is.
  float angle = 90;
  float arc = 180;
  // Lengths are in the canvas' units, times in seconds.
  float radius1 = 100;
  float radius2 = 200;
  float spawnInterval = 0.2f;
  float appearDuration = 0.4f;
  float pauseDuration = 0.6f;
  float toGoalDuration = 1;
  float atGoalDuration = 0.4f;
  float midPointCurve = 30;  // how far the way to the goal bends to its left
  bool isOneByOne = false;   // each waits for the one before it
  engine::Ref<engine::Transform> goal;
  FIELDS(angle,
      arc,
      radius1,
      radius2,
      spawnInterval,
      appearDuration,
      pauseDuration,
      toGoalDuration,
      atGoalDuration,
      midPointCurve,
      isOneByOne,
      goal)

  // Once for each icon that arrives; set it before Play.
  std::function<void()> onGoal;

  // Returns how many really fly: no more than it has children. `goalPosArr` gives each its own goal in the world.
  std::int32_t Play(
      std::int32_t count, float toGoalDurationOffset = 0, std::span<const engine::Vector2> goalPosArr = {});
  // They freeze where they are.
  void Stop() { playing = false; }
  // Until Stop, also when all have arrived.
  bool IsPlaying() const { return playing; }
  // Those that fly, in their order.
  std::vector<engine::Ref<engine::RectTransform>> GetParticles() const;

  void onEnable() override;
  void onFrame() override;

private:
  struct PickUpParticle {
    engine::Ref<engine::RectTransform> rectTransform;
    engine::Ref<engine::CanvasGroup> canvasGroup;
    float standbyDuration = 0, pauseDuration = 0, toGoalDuration = 0;
    engine::Vector2 startPos, slideOutPos, midGoal, goal;
    float TimePassed = 0;
    bool isGoal = false;
  };

  void hideAll();
  engine::Vector2 randomInArc() const;
  // True from its arrival on.
  bool show(const PickUpParticle& particle) const;

  bool playing = false;
  std::vector<PickUpParticle> particles;
};

}  // namespace Kelpin::UI

using Kelpin::UI::UiContent_PickUp;
