/*
 * Chooses targets from a list by testing and scoring them. The nearest, on-screen and auto-aim
 * searches hand a test and a score to `best`, which scans the list once and keeps the lowest
 * score; the on-screen ones get there through `bestVisible`, which adds the tests for visibility.
 * The random picks and the functions that fill a vector have their own code. A test for flags
 * reads the type table through `ResLoadBase::_instance`, which must exist by then.
 */
#include "game/util/gameplay/Targeting.hpp"

#include "engine/base/Random.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/physics/RigidBody.hpp"
#include "game/framework/core/ObjectGlobalInfo.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/objects/GlobalTypeInfoAsset.hpp"
#include "game/runner/character/CharacterBase.hpp"

#include <algorithm>

using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace Tools {

namespace {

// An empty flag accepts any type and returns before the type table is touched.
bool hasFlags(const ObjectGlobalInfo& target, GLOBALTYPE_FLAG flags) {
  return flags == GLOBALTYPE_FLAG{} || ResLoadBase::_instance->globalTypeInfoAsset->checkFlag(target.globalType, flags);
}

// Any negative `callerTeamId` turns the team test off and saves the component lookup. An object
// without a `CharacterBase` has no team and passes.
bool passes(const ObjectGlobalInfo& target, const TargetFilter& filter) {
  if (!hasFlags(target, filter.includeFlag)) return false;
  if (filter.callerTeamId < 0) return true;
  const auto character = target.getComponent<CharacterBase>();
  return !character || character->myPlayerData.teamId != filter.callerTeamId;
}

// The angle in degrees; 0 if one of the vectors has no length.
float angleBetween(const Vector3& a, const Vector3& b) {
  const float lengths = std::sqrt(a.lengthSquared() * b.lengthSquared());
  // Rounding can bring the quotient for parallel vectors slightly above 1, where acos gives NaN,
  // so it is clamped first.
  return lengths < 1e-15f ? 0 : std::acos(engine::clamp(a.dot(b) / lengths, -1, 1)) * engine::radiansToDegrees;
}

// Returns the allowed target with the lowest score, or null.
template <class Allowed, class Score> Ref<Transform> best(TargetList list, int* index, Allowed allowed, Score score) {
  int bestIndex = -1;
  float bestScore = std::numeric_limits<float>::infinity();
  // Runs from the end, and a later find must be strictly better to replace the current one. With
  // equal scores at indices 2 and 7, 7 is seen first and stays.
  for (int i = static_cast<int>(list.size()) - 1; i >= 0; --i) {
    // The null test must come first, because `allowed` takes a reference.
    if (!list[i] || !allowed(*list[i])) continue;
    const float found = score(list[i]->myTransform->position());
    if (found >= bestScore) continue;
    bestScore = found;
    bestIndex = i;
  }
  if (index) *index = bestIndex;
  return bestIndex < 0 ? Ref<Transform>() : list[bestIndex]->myTransform;
}

bool isVisible(const ObjectGlobalInfo& target, const Vector3& callerPosition, const TargetView& view) {
  const Vector3 position = target.myTransform->position();
  const Vector3 onScreen = view.camera->worldToViewport(position);
  // A point behind the camera can also be projected to x and y between 0 and 1, so the depth z has
  // to be positive as well.
  const bool inView = onScreen.x > 0 && onScreen.x < 1 && onScreen.y > 0 && onScreen.y < 1 && onScreen.z > 0;
  if (target.killed || !inView) return false;
  if (view.layerMask <= 0) return true;
  // Measured from the caller's position, not from the eyes, so the ray is the direct line shifted
  // up by `yHeight`. With a height of 1.5 it starts 1.5 above the caller and ends 1.5 above the
  // target's position.
  const Vector3 way = position - callerPosition;
  const Vector3 eyes = callerPosition + Vector3(0, view.yHeight, 0);
  return !engine::Physics::rayCast(eyes, way, way.length(), view.layerMask);
}

// `score` gets the vector from the caller to the target instead of a position, so the same search
// can rank by distance or by angle.
template <class Score>
Ref<Transform> bestVisible(
    TargetList list, Ref<Transform> caller, const TargetFilter& filter, const TargetView& view, Score score) {
  const Vector3 position = caller->position();
  const auto allowed = [&](const ObjectGlobalInfo& target) {
    // The order matters for the cost: `isVisible` projects the point and may cast a ray, so it
    // runs last.
    return target.myTransform != caller && passes(target, filter) && isVisible(target, position, view);
  };
  return best(list, nullptr, allowed, [&](const Vector3& target) { return score(target - position); });
}

}  // namespace

Ref<Transform> ReturnNearestTarget(TargetList list, Ref<Transform> origin, TargetFilter filter, int* index) {
  const Vector3 position = origin->position();
  return best(
      list,
      index,
      [&](const ObjectGlobalInfo& target) { return target.myTransform != origin && passes(target, filter); },
      [&](const Vector3& target) { return engine::distance(target, position); });
}

// No object is left out here, as there is no `origin` to compare with. An object exactly at
// `position` has distance 0, so nothing can be nearer.
Ref<Transform> ReturnNearestTarget(TargetList list, const Vector3& position, GLOBALTYPE_FLAG includeFlag, int* index) {
  return best(
      list,
      index,
      [&](const ObjectGlobalInfo& target) { return hasFlags(target, includeFlag); },
      [&](const Vector3& target) { return engine::distance(target, position); });
}

Ref<Transform> ReturnRandomTarget(TargetList list) {
  return list.empty() ? Ref<Transform>() : list[engine::Random::range(0, static_cast<int>(list.size()))]->myTransform;
}

Ref<Transform> ReturnNearestVisibleOnScreenTarget(
    TargetList list, Ref<Transform> caller, TargetFilter filter, const TargetView& view) {
  return bestVisible(list, caller, filter, view, [](const Vector3& way) { return way.length(); });
}

// Distance plays no part in the ranking: a target 50 m away and 2 degrees off wins against one 5 m
// away and 10 degrees off. A target at the caller's own position counts as straight ahead.
Ref<Transform> ReturnNearestVisibleOnScreenTargetAtClosestAngle(
    TargetList list, Ref<Transform> caller, TargetFilter filter, const TargetView& view, const Vector3& forward) {
  return bestVisible(list, caller, filter, view, [&](const Vector3& way) { return angleBetween(forward, way); });
}

// Appends in reverse order of the list, not sorted by distance. A target at exactly `maxDistance`
// is left out.
void ReturnTargetsBasedOnDistance(std::vector<Ref<Transform>>& targets,
    TargetList list,
    Ref<Transform> centre,
    float maxDistance,
    GLOBALTYPE_FLAG includeFlag) {
  for (int i = static_cast<int>(list.size()) - 1; i >= 0; --i) {
    const Ref<Transform> target = list[i]->myTransform;
    if (target != centre && hasFlags(*list[i], includeFlag) &&
        engine::distance(target->position(), centre->position()) < maxDistance)
      targets.push_back(target);
  }
}

void GetEnemiesInCone(TargetList list,
    const Vector3& start,
    const Vector3& direction,
    float coneAngle,
    float maxDistance,
    std::vector<Ref<Transform>>& targets) {
  const Vector3 ahead(direction.x, 0, direction.z);
  for (int i = static_cast<int>(list.size()) - 1; i >= 0; --i) {
    const Vector3 position = list[i]->myTransform->position();
    const Vector3 way(position.x - start.x, 0, position.z - start.z);
    // The angle is taken to either side of the axis, so a cone of 60 degrees accepts less than 30.
    // An object straight above or below `start` has no horizontal way and counts as angle 0.
    if (angleBetween(way, ahead) < coneAngle / 2 && way.length() < maxDistance) targets.push_back(list[i]->myTransform);
  }
}

int ReturnRandomEnemyTargets(
    TargetList list, std::vector<int>& indexes, GLOBALTYPE_FLAG enemyFlag, int maxToReturn, int attempts) {
  int added = 0;
  // Every draw uses up an attempt, also a rejected one, so the loop ends even if too few objects
  // match. With 5 attempts and at most 3 wanted, the draws 4, 4, 1, 4, 2 append 4, 1 and 2 if all
  // have the flag.
  for (; attempts > 0 && added < maxToReturn && !list.empty(); --attempts) {
    const int index = engine::Random::range(0, static_cast<int>(list.size()));
    // Entries from before the call count as duplicates too, so `indexes` must refer to the same
    // list.
    if (std::ranges::find(indexes, index) != indexes.end() || !hasFlags(*list[index], enemyFlag)) continue;
    indexes.push_back(index);
    ++added;
  }
  return added;
}

Vector3 AutoAimToTarget(TargetList list, float maxAngle, Ref<Transform> aiming) {
  constexpr float reach = 30;
  const Vector3 position = aiming->position();
  const Vector3 velocity = aiming->getComponent<engine::RigidBody>()->velocity;
  // Serves both as the limit and as the score. A body at rest has angle 0 to each target, and its
  // new speed along the ground is 0.
  const auto offCourse = [&](const Vector3& target) { return angleBetween(velocity, target - position); };
  const auto allowed = [&](const ObjectGlobalInfo& target) {
    const Vector3 place = target.myTransform->position();
    return engine::distance(place, position) < reach && offCourse(place) <= maxAngle;
  };
  const Ref<Transform> target = best(list, nullptr, allowed, offCourse);
  if (!target) return velocity * 2;
  const Vector3 way = target->position() - position;
  // The heading lies in the xz plane, and the height difference is dropped. For a way of (3, 5, 4)
  // and a speed of 10, the result is (18, 0.1, 24).
  const float heading = std::atan2(way.z, way.x);
  const float speed = 3 * velocity.length();
  return {std::cos(heading) * speed, 0.1f, std::sin(heading) * speed};
}

}  // namespace Tools
