#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "engine/time/RoutineHandle.hpp"

#include <cmath>
#include <cstdint>
#include <span>

class LaneObject;

namespace engine {
class Collider;
class SceneObject;
class SpriteRenderer;
class Transform;
struct Curve;
}  // namespace engine

// Helpers for the race: sizes of obstacles, flights of objects, slow motion. Main thread only.
namespace GameUtil {

inline bool ValuesInRangeOf(float a, float b, float range) { return std::abs(a - b) <= range; }
// The time since 1970, in ticks of 100 ns.
std::int64_t GetCurrentTimeSpan();

// --- colliders. Anything but a box collider is logged and returns -1

// The y coordinate of the top of the box, in the world.
float GetBoxColliderHeight(engine::Ref<engine::Collider> collider);
// The depth and the width of the box, times the cosine of its tilt about the x axis.
float GetBoxColliderLength(engine::Ref<engine::Collider> collider);
float GetBoxColliderWidth(engine::Ref<engine::Collider> collider);

// The lane object to which the collider belongs, or null.
engine::Ref<LaneObject> GetLaneObjectFromCollider(engine::Ref<engine::Collider> collider);
// The topmost lane object at the x and z of `position`, from `checkDistance` above y 0 to `checkDistance` below it.
// Null if there is none.
engine::Ref<LaneObject> GetLaneObjectAtPosition(const engine::Vector3& position, float checkDistance);

// --- objects

void DisableObjectAfterDuration(engine::Ref<engine::SceneObject> object, float duration);
void DestroyObjUnscaledTime(engine::Ref<engine::SceneObject> object, float duration);
void SwapChildren(engine::Ref<engine::Transform> one, engine::Ref<engine::Transform> other, bool worldPositionStays);
// Returns null if the list is empty or all its objects are in `disallowed`.
engine::Ref<engine::SceneObject> GetClosestObject(std::span<const engine::Ref<engine::SceneObject>> objects,
    engine::Ref<engine::SceneObject> target,
    std::span<const engine::Ref<engine::SceneObject>> disallowed = {});
// Scales the sprite to fill the view of the active camera, and returns its new local scale. With `keepAspectRatio`, it
// may extend beyond the view.
engine::Vector3 ResizeSpriteToCameraView(engine::Ref<engine::SpriteRenderer> renderer, bool keepAspectRatio);

// --- moves. If the duration or the way is very short, they move the object at once

// If only one axis differs from `target`, moves only along that axis.
void TransitionToPosition(engine::Ref<engine::Transform> transform,
    const engine::Vector3& target,
    float duration,
    bool useUnscaledDeltaTime = false);

// A point on the arc from `start` to `end`, for `t` from 0 to 1. The arc is `height` higher in the middle.
engine::Vector3 Parabola(const engine::Vector3& start, const engine::Vector3& end, float height, float t);
// Flies to `target`, whose x is limited to the outermost lanes, and bounces on from there. Each bounce is shorter than
// the one before by the share `bounceReduction`. The time of the first frame sets the step of the whole flight. Returns
// the routine of the first flight, without the bounces.
engine::RoutineHandle FlyToPositionInParabola(engine::Ref<engine::Transform> transform,
    const engine::Vector3& target,
    float duration,
    float arcHeight,
    float bounceReduction,
    std::int32_t maxBounces,
    bool checkLandingPos,
    bool unscaledDeltaTime);
// The y coordinate in the world is the value of `curve`, evaluated from 0 to 1, times `height`.
void FlyToPositionInCurve(engine::Ref<engine::Transform> transform,
    const engine::Vector3& target,
    float duration,
    float height,
    engine::Curve curve);

// --- slow motion

// Running while slow motion controls the time scale.
inline engine::RoutineHandle SlowMotionHandle;
// `duration` is in seconds of real time. Replaces a running slow motion. Ends when the pause screen opens.
void PlaySlowMotion(float duration, float startingTimeScale, float finalTimeScale);

}  // namespace GameUtil
