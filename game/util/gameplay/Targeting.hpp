#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <cstdint>
#include <span>
#include <vector>

class ObjectGlobalInfo;

namespace engine {
class Camera;
class Transform;
}  // namespace engine

// Picks objects out of a list: near ones, visible ones, ones ahead. Of equally good ones the last in the list wins.
// Main thread.
namespace Tools {

using TargetList = std::span<const engine::Ref<ObjectGlobalInfo>>;

// Who may be picked: types with all these flags, and nobody of the caller's team, if it has one.
struct TargetFilter {
  static constexpr std::int8_t noTeam = -1;
  GLOBALTYPE_FLAG includeFlag{};
  std::int8_t callerTeamId = noTeam;
};

// None and index -1 when there is no such target. `origin` itself is none.
engine::Ref<engine::Transform> ReturnNearestTarget(
    TargetList list, engine::Ref<engine::Transform> origin, TargetFilter filter, int* index = nullptr);
engine::Ref<engine::Transform> ReturnNearestTarget(
    TargetList list, const engine::Vector3& position, GLOBALTYPE_FLAG includeFlag, int* index = nullptr);
engine::Ref<engine::Transform> ReturnRandomTarget(TargetList list);

// What can be seen: alive, in the camera's view and, with a layer mask, not hidden from the caller's eyes at yHeight
// above its place.
struct TargetView {
  engine::Ref<engine::Camera> camera;
  float yHeight = 0;
  std::int32_t layerMask = 0;
};
engine::Ref<engine::Transform> ReturnNearestVisibleOnScreenTarget(
    TargetList list, engine::Ref<engine::Transform> caller, TargetFilter filter, const TargetView& view);
// The one that is least off the forward direction.
engine::Ref<engine::Transform> ReturnNearestVisibleOnScreenTargetAtClosestAngle(TargetList list,
    engine::Ref<engine::Transform> caller,
    TargetFilter filter,
    const TargetView& view,
    const engine::Vector3& forward);

// These add to `targets`.
void ReturnTargetsBasedOnDistance(std::vector<engine::Ref<engine::Transform>>& targets,
    TargetList list,
    engine::Ref<engine::Transform> centre,
    float maxDistance,
    GLOBALTYPE_FLAG includeFlag);
// On the ground; the angle is the whole cone's, in degrees.
void GetEnemiesInCone(TargetList list,
    const engine::Vector3& start,
    const engine::Vector3& direction,
    float coneAngle,
    float maxDistance,
    std::vector<engine::Ref<engine::Transform>>& targets);
// Draws so many times, adds the positions in the list that were not there, and returns how many it added.
int ReturnRandomEnemyTargets(
    TargetList list, std::vector<int>& indexes, GLOBALTYPE_FLAG enemyFlag, int maxToReturn, int attempts);

// A new velocity for the rigid body of `aiming`: three times its speed, along the ground towards the near target that
// is least off its course, if one is within the angle; else twice its velocity.
engine::Vector3 AutoAimToTarget(TargetList list, float maxAngle, engine::Ref<engine::Transform> aiming);

}  // namespace Tools
