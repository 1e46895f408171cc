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

// Helpers of the race: sizes of obstacles, flights, slow motion. Main thread.
namespace GameUtil {

inline bool ValuesInRangeOf(float a, float b, float range) { return std::abs(a - b) <= range; }
// Since 1970, in ticks of 100 ns.
std::int64_t GetCurrentTimeSpan();

// --- colliders; anything but a box is logged and gives -1

// The y of its top in the world.
float GetBoxColliderHeight(engine::Ref<engine::Collider> collider);
// What its depth and its width come to along the ground when it leans forward.
float GetBoxColliderLength(engine::Ref<engine::Collider> collider);
float GetBoxColliderWidth(engine::Ref<engine::Collider> collider);

// The lane object that the collider belongs to, or none.
engine::Ref<LaneObject> GetLaneObjectFromCollider(engine::Ref<engine::Collider> collider);
// The topmost at this x and z from `checkDistance` above the world's ground to as far below it.
engine::Ref<LaneObject> GetLaneObjectAtPosition(const engine::Vector3& position, float checkDistance);

// --- objects

void DisableObjectAfterDuration(engine::Ref<engine::SceneObject> object, float duration);
void DestroyObjUnscaledTime(engine::Ref<engine::SceneObject> object, float duration);
void SwapChildren(engine::Ref<engine::Transform> one, engine::Ref<engine::Transform> other, bool worldPositionStays);
// None when the list is empty or every object in it disallowed.
engine::Ref<engine::SceneObject> GetClosestObject(std::span<const engine::Ref<engine::SceneObject>> objects,
    engine::Ref<engine::SceneObject> target,
    std::span<const engine::Ref<engine::SceneObject>> disallowed = {});
// Fills the view of the active camera, and returns the new local scale. Keeping the aspect ratio may go beyond it.
engine::Vector3 ResizeSpriteToCameraView(engine::Ref<engine::SpriteRenderer> renderer, bool keepAspectRatio);

// --- moves; what is short or near is done at once

// Leaves alone the axes on which it is there already.
void TransitionToPosition(engine::Ref<engine::Transform> transform,
    const engine::Vector3& target,
    float duration,
    bool useUnscaledDeltaTime = false);

// A point on the way from start to end, t from 0 to 1, that rises by `height` in the middle.
engine::Vector3 Parabola(const engine::Vector3& start, const engine::Vector3& end, float height, float t);
// Flies to the nearest place between the outermost lanes and bounces on from there; each bounce loses
// `bounceReduction` of the one before. The frame that it begins in sets its pace. The routine is that of the first leg.
engine::RoutineHandle FlyToPositionInParabola(engine::Ref<engine::Transform> transform,
    const engine::Vector3& target,
    float duration,
    float arcHeight,
    float bounceReduction,
    std::int32_t maxBounces,
    bool checkLandingPos,
    bool unscaledDeltaTime);
// The curve, from 0 to 1, times `height` is the y in the world.
void FlyToPositionInCurve(engine::Ref<engine::Transform> transform,
    const engine::Vector3& target,
    float duration,
    float height,
    engine::Curve curve);

// --- slow motion

// Runs while slow motion has the time scale to itself.
inline engine::RoutineHandle SlowMotionHandle;
// In real time; replaces the one that runs. Opening the pause screen ends it.
void PlaySlowMotion(float duration, float startingTimeScale, float finalTimeScale);

}  // namespace GameUtil
