// Handles the obstacles, collectables and holes that a runner's movement hits.
#include "game/framework/core/Log.hpp"
#include "game/level/objects/Collectable.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <utility>

using engine::RayHit;
using engine::Vector3;
using RunnerSupport::hundredths;
using RunnerSupport::isFrontFace;
using RunnerSupport::isOnLayer;
using RunnerSupport::isSideFace;
using RunnerSupport::topOf;
using RunnerSupport::vectorText;
using State = MOVEMENTSTATE;

namespace {

// Only the direct parent counts: it must be on the ramp layer and carry a box collider of its own.
// While the runner is on a ramp, such an obstacle is treated as a part of the ramp and not as a
// collision.
bool belongsToRamp(const RayHit& hit) {
  const engine::Ref<engine::Transform> parent = hit.collider->transform().parent();
  return parent && parent->object().layer() == Gval::layer_Ramp && parent->getComponent<engine::BoxCollider>();
}

}  // namespace

// Runs for a hit before it is stored as a contact. Only the lifting branch returns true and so
// consumes the hit. The climb and the ramp lane change react and return false, so the same hit
// still goes on to `OnEnter` or `OnStay`.
bool MovementController::InterceptHit(const RayHit& hit) {
  if (IsIn(State::WallClimb)) {
    ClimbStateHit(hit);
  } else if (LaneChangeOnRampInProgress) {
    if (hit.normal.y > 0) {
      // A normal that points up is a surface to land on, so the runner drops towards it. The
      // amount follows the step time: a step of 0.02 s lowers the movement by 0.2 m.
      Movement.y -= StepTime() * 10;
      ChangeMovementState(State::Dropping);
    }
  } else if (IsIn(State::Lifting) && IsOverlapping(hit.collider) && isOnLayer(hit, Gval::layer_Obstacle)) {
    LiftingStateHit(hit);
    return true;
  }
  return false;
}

void MovementController::OnEnter(const RayHit& hit) {
  CheckCollisionHit(hit);
  CheckCollectableHit(hit);
}

// The hole check is missing from `OnEnter`, so a hole takes effect from the second step in a row
// that touches it.
void MovementController::OnStay(const RayHit& hit) {
  CheckCollisionHit(hit);
  CheckRampHit(hit);
  CheckCollectableHit(hit);
  CheckHoleHitOnStay(hit);
}

void MovementController::CheckCollisionHit(const RayHit& hit) {
  if (isOnLayer(hit, Gval::layer_Ramp) && !IsOnRamp) CheckRampSideHit(hit);
  const bool solid = isOnLayer(hit, Gval::layer_Obstacle);
  if (!solid && !isOnLayer(hit, Gval::layer_ObstacleTrigger)) return;

  // A runner at or below the bottom layer has come down from the ramp, so even an obstacle that
  // belongs to the ramp is handled here as a normal one.
  if (IsOnRamp && Position().y <= LevelController::GetLayerYPos(LAYER::Bottom)) {
    if (IsIn(State::Running)) ExitRamp(false);
  } else if (IsOnRamp && belongsToRamp(hit)) {
    return;
  }

  // Set before the search for a `LaneObject`, so a collider without one still blocks the later
  // hits of this step, except triggers.
  CollidedOnThisFrame = true;
  const engine::Ref<LaneObject> obstacle = hit.collider->getComponentInParents<LaneObject>();
  if (!obstacle) return;
  // Feet less than 0.1 m below the top pass without a hit. With a top at 1.0, feet at 0.95 give
  // 1.05 and are ignored, while feet at 0.85 give 0.95 and are processed. The flag switches this
  // allowance off.
  if (!IsIn(State::Lifting) && (GetColliderBottomPos().y + 0.1f < obstacle->GetTopPosition().y ||
                                   obstacle->CheckFlag(LaneObjectFlags::IgnoreCollisionHeightCheck)))
    obstacle->ProcessHit(*this);
  if (solid && (LaneChangeInProgress || Movement.x != 0) && !IsIn(State::WallRun, State::WallClimb, State::Lifting))
    CheckSideHit(hit, *obstacle);
}

// Handles a lane change that hits an obstacle. The runner runs along a flat side, and is thrown back by a slanted edge.
void MovementController::CheckSideHit(const RayHit& hit, const LaneObject& obstacle) {
  const int sideways = std::abs(hundredths(hit.normal.x));
  const int forward = hundredths(hit.normal.z);
  // A normal that points sideways with no forward part is a flat side. A corner normal such as
  // (-0.7, 0, -0.7) has a forward part and goes on to the checks below.
  if (sideways >= 20 && forward == 0) return StartSuddenWallRun(*hit.collider);
  if (!LaneChangeInProgress) return;

  const bool glancing = forward > 1 || sideways <= 10 || (hit.normal.y > 0.01f && forward >= 0);
  if (glancing || GetColliderBottomPos().y < obstacle.GetTopPosition().y + 0.5f) return;
  LaneChangeInterruptionPending = true;
  SideCollision(obstacle);
}

void MovementController::StartSuddenWallRun(const engine::Collider& wall) {
  const engine::Bounds box = wall.bounds();
  // 1 means that the wall is on the side of greater x, -1 the opposite side.
  const float side = Position().x < box.center().x ? 1 : -1;
  // The wall is remembered here even if the wall run is refused below, so the next hit on it
  // counts as the same wall.
  const bool isSameWall = std::exchange(lastSideHit, &wall) == &wall;
  if (std::exchange(hasUsedSwipe, true) || isSameWall) {
    // One wall pays once, and so does one swipe. The runner does not run along this wall, but returns to its lane.
    if (Movement.x * side > 0) {
      // Only movement towards the wall is stopped. With the wall at side 1, a movement of 0.2 is
      // cancelled, while -0.2 already leads away and is kept.
      LaneChangeInterruptionPending = true;
      Movement.x = 0;
    }
    return;
  }
  LaneChangeInterruptionPending = true;
  suddenObstacleHit = true;
  wallRunDirection = side;
  obstacleHitPos = wall.closestPoint(GetCenterInWorld());
  // The closest point supplies the height and the z position, and x is then put on the face that
  // looks at the runner. For a wall from x = 1 to 2 and a runner at 0, this is 1.
  obstacleHitPos.x = wallRunDirection > 0 ? box.min.x : box.max.x;
  ChangeMovementState(State::WallRun);
  // If the change of state was refused, the flag must not affect the next wall run.
  suddenObstacleHit = IsIn(State::WallRun);
}

// Returns the point of a hit. A sweep that begins inside a collider has no hit point, so the closest point is used.
Vector3 MovementController::TouchedPoint(const RayHit& hit) const {
  return hit.distance > 0 ? hit.point : hit.collider->closestPoint(GetCenterInWorld());
}

void MovementController::CheckCollectableHit(const RayHit& hit) {
  // A collectable hit does not set `CollidedOnThisFrame`, so several can be taken in one step. One
  // that sorts behind an obstacle hit is skipped in that step.
  if (!IsPlayerController || !isOnLayer(hit, Gval::layer_Collectable)) return;
  if (!hit.collider->object().activeInHierarchy()) {
    Log::WriteError("Hit inactive collider " + Tools::getFullPath(engine::Ref(&hit.collider->transform())) + " myPos " +
                    vectorText(Position()) + " collectablePos " + vectorText(hit.collider->transform().position()));
  } else if (const engine::Ref<Collectable> collectable = hit.collider->getComponentInParents<Collectable>()) {
    collectable->GiveReward();
  }
}

void MovementController::CheckHoleHitOnStay(const RayHit& hit) {
  if (!isOnLayer(hit, Gval::layer_Trigger) || IsIn(State::FreeFalling)) return;
  // The component is searched on the collider's own object only, not on its parents as for
  // obstacles.
  const engine::Ref<LevelTrigger> trigger = hit.collider->getComponent<LevelTrigger>();
  if (trigger && trigger->GlobalType == GLOBALTYPE::Hole) HoleTriggerEvent(hit);
}
