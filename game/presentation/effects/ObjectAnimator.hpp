#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <any>
#include <functional>
#include <memory>
#include <vector>

// A short animation of one object. At its end the object is destroyed, unless `customClean` prevents that.
class ActionBase {
public:
  // Returns true to continue with the default behaviour, false to replace it.
  using CustomAction = std::function<bool(ActionBase&)>;
  using CustomDone = CustomAction;
  using CustomClean = CustomAction;

  virtual ~ActionBase() = default;

  CustomAction customAction;              // called every frame
  CustomDone customDone;                  // called when `done` is set
  CustomClean customClean;                // called when `canClean` is set
  std::vector<std::any> data;             // free for the caller
  engine::Ref<engine::Transform> target;  // the action ends if this is destroyed
  double creationTime = 0;
  std::int32_t id = 0;  // a new id for each use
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

// Runs actions, the newest first. A finished action is reused for the next request of its kind, so the returned
// references are valid only until the clean-up of the action.
class ObjectAnimator : public engine::Behaviour {
public:
  using Target = engine::Ref<engine::Transform>;

  // `velocity` is in metres per second.
  ActionBase& add_moveToPosLinear(Target target, const engine::Vector3& endPos, float velocity);
  // Both wobble in the plane of x and y, `wobbleFrequency` times per second.
  ActionBase& add_moveToPosWobbleSideways(
      Target target, const engine::Vector3& endPos, float velocity, float wobbleFrequency, float wobbleMagnitude);
  ActionBase& add_moveToPosWobbleCircular(
      Target target, const engine::Vector3& endPos, float velocity, float wobbleFrequency, float wobbleMagnitude);
  // Uses copies of the target's materials. `time` is in seconds, here and below.
  ActionBase& add_fade(Target target, float startOpacity, float endOpacity, float time);
  // The scales are factors of the target's present scale.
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
