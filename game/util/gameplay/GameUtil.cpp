/*
 * Measures box colliders, finds lane objects, and moves, scales, hides or destroys scene objects.
 * Work that lasts longer than a frame runs as a routine on the shared scheduler. An object can
 * disappear between two frames, so the flights test their transform after each wait. A flight in a
 * parabola goes from fly to its handler, which calls bounce on landing, and bounce calls fly again
 * until the limits are reached. Slow motion keeps its routine in SlowMotionHandle, so that a new
 * one can stop the old one.
 */
#include "game/util/gameplay/GameUtil.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Curve.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/SpriteRenderer.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "engine/time/Tween.hpp"
#include "engine/ui/Screen.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/TransformExtensions.hpp"
#include "game/util/scene/ViewTools.hpp"

#include <algorithm>

using engine::Collider;
using engine::nextFrame;
using engine::Ref;
using engine::Routine;
using engine::SceneObject;
using engine::Time;
using engine::Transform;
using engine::Vector3;

namespace GameUtil {

std::int64_t GetCurrentTimeSpan() { return Tools::getTicks() - Tools::TicksEpoch; }

// --- colliders

static const engine::BoxCollider* boxOrError(Ref<Collider> collider) {
  // The type test makes the static cast valid. Null takes the same path as a wrong type.
  if (collider && collider->isA<engine::BoxCollider>()) return static_cast<const engine::BoxCollider*>(collider.get());
  Log::WriteError("Collider is null or not a BoxCollider");
  return nullptr;
}

// The angle is in degrees and std::cos takes radians. A box 4 units long that leans by 60 degrees
// counts as 2 units, since the cosine is 0.5.
static float cosineOfLean(const Collider& collider) {
  return std::cos(collider.transform().localEulerAngles().x * engine::degreesToRadians);
}

float GetBoxColliderHeight(Ref<Collider> collider) {
  const auto* const box = boxOrError(collider);
  return box ? box->bounds().max.y : -1;
}

float GetBoxColliderLength(Ref<Collider> collider) {
  const auto* const box = boxOrError(collider);
  return box ? box->size().z * cosineOfLean(*box) : -1;
}

float GetBoxColliderWidth(Ref<Collider> collider) {
  const auto* const box = boxOrError(collider);
  return box ? box->size().x * cosineOfLean(*box) : -1;
}

Ref<LaneObject> GetLaneObjectFromCollider(Ref<Collider> collider) {
  return collider ? collider->getComponentInParents<LaneObject>() : Ref<LaneObject>();
}

Ref<LaneObject> GetLaneObjectAtPosition(const Vector3& position, float checkDistance) {
  // The line runs downwards, so the first hit is the topmost object. The y of the position plays
  // no part.
  const Vector3 top(position.x, checkDistance, position.z);
  const Vector3 bottom(position.x, -checkDistance, position.z);
  return GetLaneObjectFromCollider(engine::Physics::lineCast(top, bottom, Gval::LayerMask_Ground).collider);
}

// --- objects

static Routine DisableObj(Ref<SceneObject> object, float duration) {
  co_await engine::seconds(duration);
  // The object may have been destroyed during the wait.
  if (object) object->setActive(false);
}

// Waits in real time, so a changed time scale does not shift the moment of destruction.
static Routine DestroyObjUnscaled(Ref<SceneObject> object, float duration) {
  co_await engine::realSeconds(duration);
  engine::destroyNow(object);
}

void DisableObjectAfterDuration(Ref<SceneObject> object, float duration) {
  engine::Scheduler::shared().start(DisableObj(object, duration));
}

void DestroyObjUnscaledTime(Ref<SceneObject> object, float duration) {
  engine::Scheduler::shared().start(DestroyObjUnscaled(object, duration));
}

void SwapChildren(Ref<Transform> one, Ref<Transform> other, bool worldPositionStays) {
  // Both lists are taken before the first child moves. Otherwise the second list would include the
  // children that have just arrived, and they would be moved straight back.
  const auto childrenOfOne = TransformExtensions::GetAllChildren(one);
  const auto childrenOfOther = TransformExtensions::GetAllChildren(other);
  for (const Ref<Transform>& child : childrenOfOne) child->setParent(other, worldPositionStays);
  for (const Ref<Transform>& child : childrenOfOther) child->setParent(one, worldPositionStays);
}

// The target and the objects in the list must not be null, as their transforms are read without a
// test. Of several objects at the same distance, the first one wins.
Ref<SceneObject> GetClosestObject(
    std::span<const Ref<SceneObject>> objects, Ref<SceneObject> target, std::span<const Ref<SceneObject>> disallowed) {
  const Vector3 place = target->transform().position();
  Ref<SceneObject> closest;
  float closestDistance = std::numeric_limits<float>::infinity();
  for (const Ref<SceneObject>& object : objects) {
    const float distance = engine::distance(object->transform().position(), place);
    // The distance is compared first, so the search through the disallowed objects runs only for a
    // candidate that is closer than the best so far.
    if (distance >= closestDistance || std::ranges::find(disallowed, object) != disallowed.end()) continue;
    closest = object;
    closestDistance = distance;
  }
  return closest;
}

static engine::Vector2 viewSizeAt(const engine::Camera& camera, float z) {
  if (camera.orthographic) {
    // orthographicSize is half the height of the view, and the distance to the camera has no
    // influence. A size of 5 on a screen of 1920 by 1080 gives a view about 17.8 wide and 10 high.
    const float height = 2 * camera.orthographicSize;
    return {
        height / static_cast<float>(engine::Screen::height()) * static_cast<float>(engine::Screen::width()), height};
  }
  // Takes a distance that is a fifth larger, so that no edge shows.
  const float distance = std::abs(z - camera.transform().position().z) * 1.2f;
  return Tools::CameraViewportSize(camera.fieldOfView, camera.aspect(), distance);
}

Vector3 ResizeSpriteToCameraView(Ref<engine::SpriteRenderer> renderer, bool keepAspectRatio) {
  // Converts pixels to units at scale 1. A sprite of 200 by 100 pixels with 100 pixels per unit is
  // 2 by 1.
  const engine::Vector2 size = renderer->sprite()->size() / renderer->sprite()->pixelsPerUnit;
  const engine::Vector2 view = viewSizeAt(*MainBase::ActiveCamera, renderer->transform().position().z);
  Vector3 scale(view.x / size.x, view.y / size.y, 1);
  if (keepAspectRatio) {
    if (scale.x > scale.y)
      scale.y = size.y / size.x * scale.x;
    else
      scale.x = size.x / size.y * scale.y;
  }
  renderer->transform().setLocalScale(scale);
  return scale;
}

// --- moves

static bool isDoneAtOnce(Transform& transform, const Vector3& target, float duration) {
  // Both the duration and the distance must exceed their limits for a move over time. The flight
  // handlers divide by the duration, so their callers rely on this test to keep out zero.
  if (duration > 0.01f && engine::distance(transform.position(), target) > 0.1f) return false;
  transform.setPosition(target);
  return true;
}

void TransitionToPosition(Ref<Transform> transform, const Vector3& target, float duration, bool useUnscaledDeltaTime) {
  if (isDoneAtOnce(*transform, target, duration)) return;
  const Vector3 from = transform->position();
  const bool sameX = engine::approximately(from.x, target.x);
  const bool sameY = engine::approximately(from.y, target.y);
  const bool sameZ = engine::approximately(from.z, target.z);
  const engine::TweenOptions options{.unscaled = useUnscaledDeltaTime};
  // At least one coordinate differs here, because distances up to 0.1 have been dealt with above.
  // A move along two or three axes takes the last branch.
  if (sameY && sameZ)
    engine::moveX(transform, target.x, duration, options);
  else if (sameX && sameZ)
    engine::moveY(transform, target.y, duration, options);
  else if (sameX && sameY)
    engine::moveZ(transform, target.z, duration, options);
  else
    engine::moveTo(transform, target, duration, options);
}

Vector3 Parabola(const Vector3& start, const Vector3& end, float height, float t) {
  // The factor 4 * (t - t * t) is 0 at both ends and 1 at t = 0.5. With height 2 and t = 0.25 it
  // is 0.75, which lifts the point by 1.5 above the straight line.
  return engine::lerp(start, end, t) + Vector3(0, height * 4 * (t - t * t), 0);
}

// Returns true if the flight must end early, because the object is gone or the game is leaving the race.
static bool isCutShort(Ref<Transform> transform) {
  return !transform || (MainBase::instance && MainBase::instance->menuIsLoading);
}

static bool isNear(const Transform& transform, const Vector3& target) {
  // The limit applies to the squared length, so a distance of up to about 0.32 counts as near.
  return (transform.position() - target).lengthSquared() <= 0.1f;
}

namespace {

// The settings of one arc. They are passed by value, so bounce can derive the next arc from a copy
// while the current one stays unchanged.
struct Flight {
  Vector3 target;
  float duration;
  float arcHeight;
  float bounceReduction;
  std::int32_t maxBounces;
  bool checkLandingPos;
  bool unscaledDeltaTime;

  float frameTime() const { return unscaledDeltaTime ? MainBase::unscaledDeltaTime : Time::frameTime(); }
};

// Declared ahead because bounce calls fly, while fly starts the handler that calls bounce.
engine::RoutineHandle fly(Ref<Transform> transform, Flight flight);

float landingHeight(const Vector3& place, bool checkLandingPos) {
  const float ground = LevelController::GetGroundYPos();
  if (!checkLandingPos) return ground;
  // Looks from the place down to y 0 for an obstacle or a ramp. Without a hit the height of the
  // place is kept, but the result is never below the ground. A place at y 3 over a surface at 1.2,
  // with the ground at 0, gives 1.2.
  const auto hit = engine::Physics::lineCast(place, {place.x, 0, place.z}, Gval::LayerMask_Ground);
  return std::max(hit ? hit.point.y : place.y, ground);
}

// Starts the next bounce. Returns false when the flight is over.
bool bounce(Ref<Transform> transform, const Vector3& start, const Flight& flight) {
  // The share that remains after the reduction: 0.4 leaves 0.6. The cap of 0.99 makes the bounces
  // shrink even if the reduction is zero or negative.
  const float rest = engine::clamp(1 - flight.bounceReduction, 0, 0.99f);
  Flight next = flight;
  next.duration *= rest;
  next.arcHeight *= rest;
  --next.maxBounces;
  // maxBounces is the largest number of bounces after the first landing. With 2, the landings
  // leave 1, 0 and -1, so the third one ends the flight. Arcs that have become too short or too
  // flat end it sooner.
  if (rest <= 0.01f || next.maxBounces < 0 || next.duration < 0.05f || next.arcHeight < 0.05f) return false;

  // Continues in the direction of the last arc. From z 0 to 10 with a rest of 0.6, the next target
  // is at z 16. The height is looked up afterwards, because it depends on the new x and z.
  next.target += (flight.target - start) * rest;
  next.target.y = landingHeight(next.target, flight.checkLandingPos);
  fly(transform, next);
  return true;
}

Routine FlyToPosInParabolaHandler(Ref<Transform> transform, Flight flight) {
  constexpr std::int32_t land = engine::hash("CollisionAnimLand");
  const Ref<engine::Animator> animator = transform->getComponentInChildren<engine::Animator>();
  const Vector3 start = transform->position();
  float step = flight.frameTime();
  for (float elapsed = 0;;) {
    elapsed += step;
    const float t = elapsed / flight.duration;
    // A step can overshoot the end. Such a point is not used, and the exact target is set after
    // the loop.
    if (t <= 1) transform->setPosition(Parabola(start, flight.target, flight.arcHeight, t));
    if (t >= 1 || isNear(*transform, flight.target)) break;
    co_await nextFrame;
    // Must come directly after the wait, before the transform is used again. An early end skips
    // the landing animation, the bounce and the overlap check.
    if (isCutShort(transform)) co_return;
    // If the flight begins while the game is paused, the first frame after the pause sets the step.
    if (step <= 0) step = flight.frameTime();
  }

  if (animator) animator->setTrigger(land);
  transform->setPosition(flight.target);
  // If another arc follows, that arc takes care of the steps below when it lands.
  if (bounce(transform, start, flight)) co_return;
  const auto character = transform->getComponent<MainCharacterController>();
  if (character && character->ActiveController) character->ActiveController->CheckOverlaps = true;
}

engine::RoutineHandle fly(Ref<Transform> transform, Flight flight) {
  if (isDoneAtOnce(*transform, flight.target, flight.duration)) return {};
  const float left = LevelController::GetLaneXPos(LevelController::MinLane(), 1);
  const float right = LevelController::GetLaneXPos(LevelController::MaxLane(), 1);
  // Bounces pass through here too, so they cannot leave the outermost lanes either.
  flight.target.x = engine::clamp(flight.target.x, left, right);
  return engine::Scheduler::shared().start(FlyToPosInParabolaHandler(transform, flight));
}

// Moves x and z evenly and takes y from the curve alone, so the heights of the start and the
// target do not shape the path. Unlike the parabola, it reads the frame time anew in each frame.
// The curve is held by value because the routine outlives the call that started it.
Routine FlyToPosInCurveHandler(
    Ref<Transform> transform, Vector3 target, float duration, float height, engine::Curve curve) {
  const Vector3 start = transform->position();
  for (float elapsed = 0;;) {
    elapsed += Time::frameTime();
    const float t = elapsed / duration;
    if (t <= 1) {
      const Vector3 onGround = engine::lerp(start, target, t);
      transform->setPosition({onGround.x, curve.evaluate(t) * height, onGround.z});
    }
    if (t >= 1 || isNear(*transform, target)) break;
    co_await nextFrame;
    if (isCutShort(transform)) co_return;
  }
  transform->setPosition(target);
}

}  // namespace

engine::RoutineHandle FlyToPositionInParabola(Ref<Transform> transform,
    const Vector3& target,
    float duration,
    float arcHeight,
    float bounceReduction,
    std::int32_t maxBounces,
    bool checkLandingPos,
    bool unscaledDeltaTime) {
  return fly(transform, {target, duration, arcHeight, bounceReduction, maxBounces, checkLandingPos, unscaledDeltaTime});
}

void FlyToPositionInCurve(
    Ref<Transform> transform, const Vector3& target, float duration, float height, engine::Curve curve) {
  if (isDoneAtOnce(*transform, target, duration)) return;
  engine::Scheduler::shared().start(FlyToPosInCurveHandler(transform, target, duration, height, std::move(curve)));
}

// --- slow motion

static bool isPauseScreenUp() {
  return GUIPanelsBase::_instance && GUIPanelsBase::_instance->isPanelActiveOrLoading(GUIPANEL::UiCanvas_PauseMenu);
}

// Changes the time scale evenly from one value to the other. It counts unscaled time, as otherwise
// it would slow itself down. From 0.2 to 1 over 2 seconds, the scale after 0.5 seconds is 0.2 +
// 0.25 * 0.8 = 0.4.
static Routine SlowMotion(float duration, float from, float to) {
  for (float elapsed = 0; elapsed < duration;) {
    // Leaves the time scale untouched once the pause screen is up.
    if (isPauseScreenUp()) co_return;
    elapsed = std::min(elapsed + Time::unscaledFrameTime(), duration);
    Time::setTimeScale(std::max(0.0f, from + elapsed / duration * (to - from)));
    co_await nextFrame;
  }
  // The pause screen may have opened during the last wait. With a duration of zero the loop is
  // skipped and this line alone sets the scale.
  if (!isPauseScreenUp()) Time::setTimeScale(to);
}

void PlaySlowMotion(float duration, float startingTimeScale, float finalTimeScale) {
  // Keeps the game from standing still at the start.
  const float start = std::max(startingTimeScale, 0.01f);
  Time::setTimeScale(start);
  // Two routines running together would overwrite each other's time scale.
  SlowMotionHandle.kill();
  SlowMotionHandle = engine::Scheduler::shared().start(SlowMotion(duration, start, finalTimeScale));
}

}  // namespace GameUtil
