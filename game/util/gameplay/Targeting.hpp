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

// Choose objects from a list: near ones, visible ones, or ones ahead. If several are equally good, the last in the list
// wins. Main thread only.
namespace Tools {

using TargetList = std::span<const engine::Ref<ObjectGlobalInfo>>;

// Accepts only types with all flags of `includeFlag`. If `callerTeamId` is set, leaves out members of that team.
struct TargetFilter {
  static constexpr std::int8_t noTeam = -1;
  GLOBALTYPE_FLAG includeFlag{};
  std::int8_t callerTeamId = noTeam;
};

// Return null, and set `index` to -1, if there is no such target. `origin` itself is never returned.
engine::Ref<engine::Transform> ReturnNearestTarget(
    TargetList list, engine::Ref<engine::Transform> origin, TargetFilter filter, int* index = nullptr);
engine::Ref<engine::Transform> ReturnNearestTarget(
    TargetList list, const engine::Vector3& position, GLOBALTYPE_FLAG includeFlag, int* index = nullptr);
engine::Ref<engine::Transform> ReturnRandomTarget(TargetList list);

// Accepts only objects that are alive and in the camera's view. With a `layerMask`, nothing on these layers may block
// the line of sight from the point `yHeight` above the caller.
struct TargetView {
  engine::Ref<engine::Camera> camera;
  float yHeight = 0;
  std::int32_t layerMask = 0;
};
engine::Ref<engine::Transform> ReturnNearestVisibleOnScreenTarget(
    TargetList list, engine::Ref<engine::Transform> caller, TargetFilter filter, const TargetView& view);
// Returns the target whose direction is closest to `forward`.
engine::Ref<engine::Transform> ReturnNearestVisibleOnScreenTargetAtClosestAngle(TargetList list,
    engine::Ref<engine::Transform> caller,
    TargetFilter filter,
    const TargetView& view,
    const engine::Vector3& forward);

// This function and the next append to `targets`.
void ReturnTargetsBasedOnDistance(std::vector<engine::Ref<engine::Transform>>& targets,
    TargetList list,
    engine::Ref<engine::Transform> centre,
    float maxDistance,
    GLOBALTYPE_FLAG includeFlag);
// Ignores the height. `coneAngle` is the whole angle of the cone, in degrees.
void GetEnemiesInCone(TargetList list,
    const engine::Vector3& start,
    const engine::Vector3& direction,
    float coneAngle,
    float maxDistance,
    std::vector<engine::Ref<engine::Transform>>& targets);
// Draws up to `attempts` random objects of the list. Appends the indices of those that have `enemyFlag` and are not in
// `indexes` yet, at most `maxToReturn`, and returns how many it appended.
int ReturnRandomEnemyTargets(
    TargetList list, std::vector<int>& indexes, GLOBALTYPE_FLAG enemyFlag, int maxToReturn, int attempts);

// Returns a new velocity for the rigid body of `aiming`. If a target is within 30 m and within `maxAngle` degrees of
// its course, the body gets three times its speed, along the ground, towards the target closest to its course.
// Otherwise it gets twice its velocity.
engine::Vector3 AutoAimToTarget(TargetList list, float maxAngle, engine::Ref<engine::Transform> aiming);

}  // namespace Tools
