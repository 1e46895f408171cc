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

// Throws icons out in an arc, then lets them fly to a counter. The icons are its children, each with a CanvasGroup.
class UiContent_PickUp : public engine::Behaviour {
public:
  // Start and width of the arc, in degrees, counterclockwise from straight up.
  float angle = 90;
  float arc = 180;
  // Lengths are in units of the canvas, times in seconds.
  float radius1 = 100;
  float radius2 = 200;
  float spawnInterval = 0.2f;
  float appearDuration = 0.4f;
  float pauseDuration = 0.6f;
  float toGoalDuration = 1;
  float atGoalDuration = 0.4f;
  float midPointCurve = 30;  // how far the way to the goal bends to the left
  bool isOneByOne = false;   // each icon waits for the one before it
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

  // Called once for each icon that arrives. Set it before calling `Play`.
  std::function<void()> onGoal;

  // Returns the number of icons that fly, which is at most the number of children. `goalPosArr` gives each icon its own
  // goal, in world coordinates.
  std::int32_t Play(
      std::int32_t count, float toGoalDurationOffset = 0, std::span<const engine::Vector2> goalPosArr = {});
  // The icons stay where they are.
  void Stop() { playing = false; }
  // True until `Stop` is called, even if all icons have arrived.
  bool IsPlaying() const { return playing; }
  // The icons that fly, in their order.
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
  // Moves the icon to its present position. Returns true if it has arrived.
  bool show(const PickUpParticle& particle) const;

  bool playing = false;
  std::vector<PickUpParticle> particles;
};

}  // namespace Kelpin::UI

using Kelpin::UI::UiContent_PickUp;
