#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <any>
#include <functional>
#include <memory>
#include <vector>

// A short animation of one object. Left alone, it destroys the object at its end.
class ActionBase {
public:
  // True lets the usual behaviour follow, false replaces it.
  using CustomAction = std::function<bool(ActionBase&)>;
  using CustomDone = CustomAction;
  using CustomClean = CustomAction;

  virtual ~ActionBase() = default;

  CustomAction customAction;              // every frame
  CustomDone customDone;                  // once `done` is set
  CustomClean customClean;                // once `canClean` is set
  std::vector<std::any> data;             // the caller's
  engine::Ref<engine::Transform> target;  // the action ends when it is gone
  double creationTime = 0;
  std::int32_t id = 0;  // another at every use
  bool done = false;
  bool canClean = false;

protected:
  virtual void defaultAction() = 0;
  virtual void defaultDone() {}
  virtual void defaultClean();
  void finish() { done = canClean = true; }

private:
  friend class ObjectAnimator;
  bool onDoneCalled = false;
};

// Runs actions, the newest first. A finished one is used again by the next request of its kind, so what the requests
// return is good only until its clean-up.
class ObjectAnimator : public engine::Behaviour {
public:
  using Target = engine::Ref<engine::Transform>;

  // Metres a second.
  ActionBase& add_moveToPosLinear(Target target, const engine::Vector3& endPos, float velocity);
  // Both wobble in the plane of x and y, so many times a second.
  ActionBase& add_moveToPosWobbleSideways(
      Target target, const engine::Vector3& endPos, float velocity, float wobbleFrequency, float wobbleMagnitude);
  ActionBase& add_moveToPosWobbleCircular(
      Target target, const engine::Vector3& endPos, float velocity, float wobbleFrequency, float wobbleMagnitude);
  // The target's own materials.
  ActionBase& add_fade(Target target, float startOpacity, float endOpacity, float time);
  // Factors of its present scale.
  ActionBase& add_scale(Target target, float startScale, float endScale, float time);
  ActionBase& add(std::unique_ptr<ActionBase> action);
  std::size_t numActions() const { return listActions.size(); }

  void onFrame() override;

private:
  template <class Action, class... Arguments> ActionBase& request(Target target, Arguments... arguments);
  static bool step(ActionBase& action);

  std::vector<std::unique_ptr<ActionBase>> listActions;
  std::vector<std::unique_ptr<ActionBase>> pool;
};
