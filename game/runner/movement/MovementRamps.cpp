// Entering, following and leaving a ramp.
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

using engine::RayHit;
using engine::Vector3;
using RunnerSupport::configs;
using RunnerSupport::isOnLayer;
using RunnerSupport::isSideFace;
using RunnerSupport::level;
using RunnerSupport::record;
using State = MOVEMENTSTATE;

namespace {

// Casts down against this one collider, from 10 m above `place` to 10 m below it. The result is
// empty if `place` is not over the ramp, so callers must test it before they use the point.
RayHit rampSurfaceNear(const engine::Collider& ramp, const Vector3& place) {
  return engine::Physics::rayCast(ramp, place + Vector3::up * 10, -Vector3::up, 20);
}

}  // namespace

// Receives ramp hits before they are stored as contacts, so a ramp is followed from the first step
// that touches it. A runner that is being lifted does not enter a ramp here.
void MovementController::CheckRamp(const RayHit& hit) {
  if (!IsIn(State::Lifting)) CheckRampHit(hit);
}

void MovementController::CheckRampHit(const RayHit& hit) {
  if (!isOnLayer(hit, Gval::layer_Ramp)) return;
  // Must look through the other hits now, because the flag set next makes the dispatch skip them.
  if (IsOnRamp) CheckObstacleBesideRamp(hit);
  CollidedOnThisFrame = true;

  // `CheckRampSideHit` handles the sides of a ramp, which act as a step or a wall.
  if (!IsOnRamp && !IsIn(State::Dead, State::FreeFalling) && !isSideFace(hit)) {
    const float bottom = GetColliderBottomPos().y;
    // More than 0.1 m above the feet, the runner has met the slope with its body and enters at
    // once. A lower contact must also pass the height test below.
    const bool metHigh = hit.point.y > bottom + 0.1f;
    if (!metHigh && hit.point.y == 0) return;  // the sweep began inside the ramp
    rampHeight = GameUtil::GetBoxColliderHeight(hit.collider);
    if (!metHigh && bottom < rampHeight) rampEnterPosZ = Position().z;
    // A quick landing may enter from up to 0.5 m above the top. For a height of 2 and feet at 2.3,
    // a running runner passes over the ramp, while a quick landing enters it.
    if (metHigh || bottom < rampHeight + (IsIn(State::QuickLanding) ? 0.5f : 0)) EnterRamp(hit);
  }
  // `EnterRamp` may have just set the flag, so a new ramp gets its direction within the same call.
  if (IsOnRamp) CheckRampMovement(hit);
}

// Searches for an obstacle that a lane change on a ramp hits. The normal handling ignores it, because the ramp is hit
// first.
void MovementController::CheckObstacleBesideRamp(const RayHit& rampHit) {
  const Vector3 center = GetCenterInWorld();
  for (const RayHit& hit : Hits()) {
    if (hit.collider == rampHit.collider || hit.collider == rampCollider || !isOnLayer(hit, Gval::layer_Obstacle))
      continue;
    const engine::Ref<engine::Transform> parent = hit.collider->transform().parent();
    const Vector3 point = TouchedPoint(hit);
    // Skips parts of a ramp, contacts below the body's centre, and contacts almost straight ahead,
    // which are not beside the runner.
    if ((parent && parent->object().layer() == Gval::layer_Ramp) || point.y < center.y - RunnerSupport::tolerance ||
        std::abs(point.x - center.x) < LevelController::LaneWidth / 10)
      continue;
    // Hits are sorted by distance, so the nearest obstacle with a `LaneObject` decides and ends
    // the search, even if it causes no side collision.
    if (const engine::Ref<LaneObject> obstacle = hit.collider->getComponentInParents<LaneObject>()) {
      if (LaneChangeInProgress && isSideFace(hit)) SideCollision(obstacle);
      return;
    }
  }
}

void MovementController::CheckRampSideHit(const RayHit& hit) {
  const Vector3 at = Position();
  // The product is positive only if the runner moves towards the contact. A contact 0.4 m to the
  // right with a movement of -0.1 gives -0.04 and is ignored.
  if (std::abs(Movement.x) <= 0.001f || (TouchedPoint(hit).x - at.x) * Movement.x <= 0) return;
  const engine::Ref<LaneObject> ramp = hit.collider->getComponentInParents<LaneObject>();
  if (!ramp) {
    Log::WriteError("LaneObject not found " + Tools::getFullPath(engine::Ref(&hit.collider->transform())));
    return;
  }
  // The surface is measured at the ramp's own x, because the runner is still beside the ramp and a
  // ray at its own x could miss. Height and z are those after the planned movement.
  const Vector3 next{hit.collider->transform().position().x, at.y + Movement.y, at.z + Movement.z};
  const RayHit surface = rampSurfaceNear(*hit.collider, next);
  const float step = surface ? surface.point.y - next.y : 0;
  // The step is measured from the planned height but added to the present one, as `Movement.y` is
  // still to come. From 1.0 with a movement of 0.1 and a surface at 1.3, the step is 0.2: the
  // runner is set to 1.2 and the movement brings it to 1.3. A surface below gives no change, and a
  // step too high acts as a wall.
  if (step < configs().RampSideHitMaxStep)
    SetY(at.y + std::max(step, 0.0f));
  else if (LaneChangeInProgress && !IsIn(State::WallRun, State::WallClimb))
    StartSuddenWallRun(*hit.collider);
}

void MovementController::EnterRamp(const RayHit& hit) {
  IsOnRamp = true;
  if (IsIn(State::WallRun)) ChangeMovementState(State::Running);
  // Taken before the lane change raises the runner, so the surface is compared with the height at
  // which the runner arrived. If the ray misses, the raised height stays.
  const float before = Position().y;
  if (LaneChangeInProgress) SetY(hit.point.y + 0.1f);
  if (const RayHit surface = rampSurfaceNear(*hit.collider, Position()); surface && surface.point.y > before)
    SetY(surface.point.y);
}

void MovementController::CheckRampMovement(const RayHit& hit) {
  // The direction is calculated and recorded once for a ramp, until another ramp is hit or
  // `ExitRamp` clears the collider.
  if (hit.collider == rampCollider) return;
  rampCollider = hit.collider;
  const Vector3 facing = rampCollider->transform().forward();
  // The components are swapped so that y is the rise and z the advance for one metre of forward
  // movement. A forward vector of (0, -0.866, 0.5) becomes (0, 0.5, 0.866).
  rampDirection = {facing.x, facing.z, -facing.y};
  RunnerSupport::recordRamp(*this);
}

// Runs after `FixMovement`, which may set the vertical movement to 0, so the slope's movement must
// be calculated here. The order inside matters too: `IsWithinRamp` proves that there is a collider
// before its bounds are used.
void MovementController::CheckRampMovementAndExit() {
  if (!IsOnRamp || engine::Time::timeScale() == 0 || level().RunGoalReached) return;
  if (!IsWithinRamp()) return ExitRamp(false);
  CalculateRampMovement();
  if (!IsRampGoingUp() && Position().z > rampCollider->bounds().max.z) ExitRamp(false);
}

bool MovementController::IsWithinRamp() const {
  if (!rampCollider) return false;
  const engine::Bounds ramp = rampCollider->bounds();
  const Vector3 at = Position();
  // Going up, the runner has left the ramp just below the top. Going down, it starts at the top,
  // so the limit lies just above it. The end of a descent in z is checked by the caller.
  const float highest = rampHeight + (IsRampGoingUp() ? -RunnerSupport::tolerance : RunnerSupport::tolerance);
  return at.y <= highest && at.x >= ramp.min.x - 1 && at.x <= ramp.max.x + 1;
}

void MovementController::CalculateRampMovement() {
  // Must come before z is shortened. A movement of 0.4 with a direction of (0, 0.5, 0.866) gives
  // 0.2 up and about 0.35 forward.
  Movement.y = rampDirection.y * Movement.z;
  Movement.z *= rampDirection.z;
  if (!rampCollider) return;
  // Keeps the runner on the surface, whatever its height was when it reached the ramp.
  const Vector3 at = Position();
  const RayHit surface =
      rampSurfaceNear(*rampCollider, {rampCollider->transform().position().x, at.y, at.z + Movement.z});
  // A normal with y above 0.5 belongs to a face less than 60 degrees steep. On a steeper face,
  // such as the ramp's end, the calculated slope is kept.
  if (surface && surface.normal.y > 0.5f) Movement.y = surface.point.y - at.y;
  // Otherwise the runner would fall onto the roof behind the ramp.
  Movement.y = std::min(Movement.y, rampHeight - at.y);
}

void MovementController::ExitRamp(bool stayAtTop) {
  IsOnRamp = LaneChangeOnRampInProgress = false;
  rampCollider = nullptr;
  // Needs the old `rampHeight`, so the height is cleared only afterwards. With a height of 2, a
  // runner at 1.0 drops, while one at 1.5 is close enough to the top to keep its state.
  if (rampHeight > Position().y + 0.8f) ChangeMovementState(State::Dropping);
  rampHeight = 0;
  record(*this,
      &GhostDataRecorder::BeginRamp_RampData,
      Quennet::GhostData::RampData{Position(), stayAtTop ? 0.0f : -1.0f});
}
