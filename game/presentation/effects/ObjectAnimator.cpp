/*
 * Moves, scales and fades objects by actions that run frame by frame, and recycles the built-in
 * ones. A request takes a spare action of the right type from `pool`, or creates one, sets its
 * target and start values and appends it to `listActions`. From then on `onFrame` steps it through
 * its action, its done callback and its clean-up. After the clean-up a pooled action goes back to
 * `pool`, while one passed to `add` from outside is deleted.
 */
#include "game/presentation/effects/ObjectAnimator.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Renderer.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

#include <algorithm>
#include <cmath>
#include <typeinfo>
#include <utility>

COMPONENT(ObjectAnimator, engine::Behaviour);

using engine::Vector3;

void ActionBase::defaultClean() {
  if (target) engine::destroy(&target->object());
}

namespace {

// Marks the actions that may return to the pool. `step` also ends these by itself when their
// target is gone; other actions keep running and must cope with that.
class PooledAction : public ActionBase {};

class ActionMoveToPosLinear : public PooledAction {
public:
  void reset(const Vector3& end, float metresASecond) {
    endPos = end;
    velocity = metresASecond;
  }

protected:
  void defaultAction() override { target->setPosition(advanced(target->position())); }
  Vector3 advanced(const Vector3& from) {
    const Vector3 to = engine::moveTowards(from, endPos, velocity * engine::Time::frameTime());
    // The last centimetre counts as arrived. At 5 metres per second and 0.02 seconds per frame, a
    // step is 0.1 metres.
    if (engine::distance(to, endPos) < 0.01f) finish();
    return to;
  }

  Vector3 endPos;
  float velocity = 0;
};

// Moves an invisible point straight to the end and places the target beside it. Arrival is judged
// by that point, so the wobble can neither delay nor hasten the end.
class WobblingMove : public ActionMoveToPosLinear {
public:
  void reset(const Vector3& end, float metresASecond, float frequency, float magnitude) {
    ActionMoveToPosLinear::reset(end, metresASecond);
    wobbleFrequency = frequency;
    wobbleMagnitude = magnitude;
    angle = 0;
    // Reads the target, so `request` must set it before it calls `reset`.
    posNoWobble = target->position();
    angleToEnd = std::atan2(end.y - posNoWobble.y, end.x - posNoWobble.x);
  }

protected:
  // The direction of the wobble is at a right angle to this angle, in radians.
  virtual float heading() const = 0;
  void defaultAction() override {
    // One turn of the angle is one wobble. The remainder keeps the angle small, so that it doesn't
    // lose precision in a long move.
    angle = std::fmod(angle + wobbleFrequency * 2 * engine::pi * engine::Time::frameTime(), 2 * engine::pi);
    posNoWobble = advanced(posNoWobble);
    // The heading turned left by 90 degrees: a heading of 0, along x, gives (0, 1), a wobble in y.
    const Vector3 across{-std::sin(heading()), std::cos(heading()), 0};
    target->setPosition(posNoWobble + across * (wobbleMagnitude * std::sin(angle)));
  }

  float angle = 0, angleToEnd = 0;  // radians

private:
  float wobbleFrequency = 0, wobbleMagnitude = 0;
  Vector3 posNoWobble;
};

class ActionMoveToPosWobbleSideways : public WobblingMove {
  float heading() const override { return angleToEnd; }
};

// Since the heading turns with the angle, the offset runs round a circle that touches the
// unwobbled point, with the magnitude as its diameter. With a magnitude of 2, an angle of 45
// degrees gives (-1, 1) and one of 90 degrees gives (-2, 0).
class ActionMoveToPosWobbleCircular : public WobblingMove {
  float heading() const override { return angle; }
};

// Changes a number from one value to another within a number of seconds.
class TimedAction : public PooledAction {
protected:
  // `seconds` must be above zero, because `advanced` divides by it. Both `reset` methods below
  // replace other values.
  void begin(float start, float end, float seconds) {
    from = start;
    to = end;
    time = seconds;
    timePassed = 0;
  }
  float advanced() {
    timePassed += engine::Time::frameTime();
    if (timePassed >= time) finish();
    return engine::lerp(from, to, timePassed / time);
  }

  float from = 0, to = 0, time = 0, timePassed = 0;
};

class ActionFade : public TimedAction {
public:
  void reset(float startOpacity, float endOpacity, float seconds) {
    begin(startOpacity, endOpacity, seconds > 0 ? seconds : 0.001f);
    materials.clear();
    const auto renderer = target->getComponent<engine::Renderer>();
    if (!renderer) return;
    // Copies keep the fade away from other objects that share the materials. Empty slots stay in
    // the list, so the other materials keep their places.
    for (const auto& shared : renderer->sharedMaterials()) materials.push_back(shared ? engine::clone(shared) : shared);
    renderer->setSharedMaterials(materials);
  }

private:
  void defaultAction() override {
    constexpr std::int32_t color = engine::Material::mainColor;
    const float opacity = advanced();
    for (const auto& material : materials)
      if (material && material->hasProperty(color))
        material->setColor(color, material->getColor(color).withAlpha(opacity));
    if (opacity == to) finish();
  }

  std::vector<engine::Asset<engine::Material>> materials;
};

class ActionScale : public TimedAction {
public:
  void reset(float startScale, float endScale, float seconds) {
    begin(startScale, endScale, seconds > 0 ? seconds : 1);
    // The factors apply to this stored scale and not to the current one, or they would multiply up
    // from frame to frame. From a scale of 2, a factor of 0.5 gives 1.
    targetStartScale = target->localScale();
  }

private:
  void defaultAction() override { target->setLocalScale(targetStartScale * advanced()); }

  Vector3 targetStartScale;
};

}  // namespace

template <class Action, class... Arguments> ActionBase& ObjectAnimator::request(Target target, Arguments... arguments) {
  // Compares the exact type, which makes the cast below valid. A `dynamic_cast` would also accept
  // a wobbling move as a linear one.
  auto spare = std::ranges::find_if(pool, [](const auto& action) { return typeid(*action) == typeid(Action); });
  if (spare == pool.end()) spare = pool.insert(spare, std::make_unique<Action>());
  auto& action = static_cast<Action&>(**spare);
  action = Action();  // removes the callbacks of the last use
  action.target = target;
  action.reset(arguments...);
  // Moves the action into `listActions` and leaves a null pointer in the pool, which must be
  // erased at once because the search above dereferences all entries. The object itself stays
  // where it is, so `action` remains valid.
  add(std::move(*spare));
  pool.erase(spare);
  return action;
}

ActionBase& ObjectAnimator::add(std::unique_ptr<ActionBase> action) {
  // Shared by all animators, so an id is not repeated between them. It starts at 1, which leaves 0
  // for an action that was never added.
  static std::int32_t m_id = 1;
  action->id = m_id++;
  action->creationTime = engine::Time::time();
  return *listActions.emplace_back(std::move(action));
}

ActionBase& ObjectAnimator::add_moveToPosLinear(Target target, const Vector3& endPos, float velocity) {
  return request<ActionMoveToPosLinear>(target, endPos, velocity);
}

ActionBase& ObjectAnimator::add_moveToPosWobbleSideways(
    Target target, const Vector3& endPos, float velocity, float wobbleFrequency, float wobbleMagnitude) {
  return request<ActionMoveToPosWobbleSideways>(target, endPos, velocity, wobbleFrequency, wobbleMagnitude);
}

ActionBase& ObjectAnimator::add_moveToPosWobbleCircular(
    Target target, const Vector3& endPos, float velocity, float wobbleFrequency, float wobbleMagnitude) {
  return request<ActionMoveToPosWobbleCircular>(target, endPos, velocity, wobbleFrequency, wobbleMagnitude);
}

ActionBase& ObjectAnimator::add_fade(Target target, float startOpacity, float endOpacity, float time) {
  return request<ActionFade>(target, startOpacity, endOpacity, time);
}

ActionBase& ObjectAnimator::add_scale(Target target, float startScale, float endScale, float time) {
  return request<ActionScale>(target, startScale, endScale, time);
}

// Iterates by index, because a callback may add actions.
void ObjectAnimator::onFrame() {
  // Going backwards, actions added by a callback lie behind `i` and have their first step in the
  // next frame. Erasing at `i` doesn't shift the entries still to be visited.
  for (std::size_t i = listActions.size(); i-- > 0;) {
    if (step(*listActions[i])) continue;
    // The cast must come before the move, which empties the pointer. The action keeps its
    // callbacks, and what they captured, until its next use.
    if (dynamic_cast<PooledAction*>(listActions[i].get())) pool.push_back(std::move(listActions[i]));
    listActions.erase(listActions.begin() + static_cast<std::ptrdiff_t>(i));
  }
}

// Returns false when the action is over.
bool ObjectAnimator::step(ActionBase& action) {
  // A missing callback counts as permission, so the default behaviour runs.
  const auto allows = [&action](const ActionBase::CustomAction& custom) { return !custom || custom(action); };
  if (!action.target && dynamic_cast<PooledAction*>(&action))
    action.finish();
  else if (allows(action.customAction))
    action.defaultAction();
  // `done` may be set long before `canClean`, for example by a custom action. The exchange makes
  // sure that the done callback still runs once, and before the clean-up if both are set in the
  // same frame.
  if (action.done && !std::exchange(action.onDoneCalled, true) && allows(action.customDone)) action.defaultDone();
  if (!action.canClean) return true;
  if (allows(action.customClean)) action.defaultClean();
  return false;
}
