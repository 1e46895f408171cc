/*
 * Carries the runner through a wall run in three timed phases that share one start time: sideways
 * onto the wall, along it, and back to the lane. Entering the state chooses the target x and the
 * first phase. Each tick then tests the phases in order, so a phase that ends hands over to the
 * next within the same tick. Movement is written as the difference between a wanted position and
 * the current one. Jumps, side jumps and the end of the drop leave through the runner's
 * `OnWallRunStateExit`.
 */
#include "game/runner/states/WallRunState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "game/util/gameplay/Gval.hpp"

using engine::RayHit;
using engine::Vector3;
using RunnerSupport::count;
using RunnerSupport::hundredths;
using RunnerSupport::probe;
using RunnerSupport::record;
using RunnerSupport::recordPosition;
using RunnerSupport::topOf;

void WallRunState::OnStateEnter() {
  wallRunDirection = runner.wallRunDirection;
  animator().resetTriggers();
  animator().setBool(wallRunID, true);
  animator().setFloat(wallRunDirectionID, wallRunDirection);
  runner.WallSideJumpInProgress = false;
  const engine::Ref<StatSystem> stats = runner.MainController->StatSystem;
  runner.statSpeedBoost = stats ? settings().MovementSpeed * stats->WallRunStatBoost() : 0;
  // 0 means "not measured yet", so `LineCastWall` takes the height of the new wall and not that of
  // the last run.
  currentWallColliderHeight = 0;
  wallRunStartPos = runner.Position();

  // After a sudden hit the runner is placed beside the obstacle at once and the first phase is
  // skipped. A hit at x = 3 with the wall on the right gives 3 - 0.7 = 2.3.
  if (runner.suddenObstacleHit) {
    runner.Movement.x = 0;
    warpEndXPos = runner.obstacleHitPos.x - 0.7f * wallRunDirection;
    runner.SetX(warpEndXPos);
    Begin(Phase::OnWall);
  } else {
    const bool right = wallRunDirection > 0;
    constexpr float xPosOffset = -0.6f;  // distance from the wall in metres
    // The offset points away from the wall on either side: a right wall at 3 gives 2.4, a left
    // wall at -3 gives -2.4.
    warpEndXPos = runner.currentWallRayXPos + xPosOffset * wallRunDirection;
    Begin(Phase::ToWall);
    setCamera(right ? FollowerSettingType::WallRunRight : FollowerSettingType::WallRunLeft);
    record(runner,
        right ? &GhostDataRecorder::WallRunTransitionOnWallRight : &GhostDataRecorder::WallRunTransitionOnWallLeft);
  }
  // The runner may come from a lane change or from the opposite wall. Its lane is now the one beside this wall.
  runner.StopLangeChange();
  // The half metre shifts the search away from the wall, so that the lane beside it is found.
  runner.CurrentLane = LevelController::GetClosestLane(warpEndXPos - 0.5f * wallRunDirection);

  acceleration = InitSpeedChangeValues();
  speedUp = acceleration.from < 1;
  count(RUNTIMESTAT::Wallruns, isPlayer());
}

void WallRunState::Begin(Phase next) {
  phase = next;
  phaseStartTime = runner.Now();
}

void WallRunState::Tick() {
  if (phase == Phase::ToWall) WarpToWall();
  if (phase == Phase::OnWall) RunOnWall();
  if (phase == Phase::ToLane) WarpToLane();
  // A phase above may have ended the state. Recording or using stamina after that would act for a
  // state that is already over.
  if (!runner.IsIn(StateID())) return;

  recordPosition(runner);
  if (speedUp)
    speedUp =
        stepSpeedChange(acceleration, 1, settings().climbToRunAccelerationCurve, settings().climbToRunAccelerationTime);
  addTimeTo(&RuntimeStatistics::wallrunTime);
  useStamina();
}

void WallRunState::WarpToWall() {
  const float warpXRawProgress = progressSince(phaseStartTime, settings().WallRunStartingPhaseDuration);
  // The target is interpolated from the fixed start, so errors do not add up. From 0 to 2.4 at
  // half progress, a runner at 1.0 moves by 0.2.
  runner.Movement.x = engine::lerp(wallRunStartPos.x, warpEndXPos, warpXRawProgress) - runner.Position().x;
  if (warpXRawProgress >= 1) Begin(Phase::OnWall);
}

void WallRunState::RunOnWall() {
  constexpr float yPosLimitOnWallCeiling = 1;  // metres below the top of the wall
  if (!LineCastWall()) {
    runner.JumpRequestPending = true;
    return RequestJump();
  }
  const float runOnWallRawProgress = progressSince(phaseStartTime, settings().WallRunDuration);
  if (runOnWallRawProgress >= 0.98f) return DropBackToLane();
  if (runner.suddenObstacleHit) return;  // the runner stays at its height

  const float y = runner.Position().y;
  // The height comes from the curve above the start height. With a curve value of 0.5, a top
  // height of 3, a start at 1 and the runner at 2.3, the rise is 1.5 + 1 - 2.3 = 0.2.
  const float rise = settings().wallClimbEndJumpCurve.evaluate(runOnWallRawProgress) * settings().WallRunTopHeight +
                     wallRunStartPos.y - y;
  // Only upward movement is stopped, near the top of the wall or below an obstacle. The descending
  // part of the arc still works there.
  const bool noRoom =
      rise > 0 && (y >= currentWallColliderHeight - yPosLimitOnWallCeiling ||
                      probe(runner.BodyCenter() + Vector3{0, 1, 1}, Vector3::up * 0.7f, Gval::LayerMask_Ground));
  runner.Movement.y = noRoom ? 0 : rise;
}

bool WallRunState::LineCastWall() {
  // The line begins ahead of the runner and slants forward, so the end of the wall is noticed
  // before the runner reaches it.
  const Vector3 from = runner.BodyCenter() + Vector3{0, -0.2f, 1.5f};
  Vector3 to = from + Vector3{(LevelController::LaneWidth - 1.5f) * wallRunDirection, 0, 1};
  if (runner.suddenObstacleHit) to.y = runner.obstacleHitPos.y;
  const RayHit wall = engine::Physics::lineCast(from, to, Gval::LayerMask_Ground);
  if (wall && currentWallColliderHeight == 0) currentWallColliderHeight = topOf(wall);
  // A face whose normal has practically no x part, such as the front of a block, does not count as
  // a wall.
  return wall && hundredths(wall.normal.x) != 0;
}

void WallRunState::DropBackToLane() {
  // Without this check, a second slide request during the return would restart its time and its
  // fall.
  if (phase == Phase::ToLane) return;
  Begin(Phase::ToLane);
  // From here on this field holds the x at which the return begins, and no longer its target.
  warpEndXPos = runner.Position().x;
  fallSpeed = 0;
  animator().setBool(wallRunJumpID, true);
  record(runner, &GhostDataRecorder::WallRunJump);
}

void WallRunState::WarpToLane() {
  const float warpXRawProgress = progressSince(phaseStartTime, settings().WallRunEndingPhaseDuration);
  if (warpXRawProgress >= 1) return runner.OnWallRunStateExit();
  runner.Movement.x = engine::lerp(warpEndXPos, LevelController::GetLaneXPos(runner.CurrentLane, 1), warpXRawProgress) -
                      runner.Position().x;
  fallSpeed += stepOf(std::abs(settings().WallRunDropSpeed) * runner.SpeedUpModifier() * tunedFramesPerSecond);
  runner.Movement.y = -stepOf(fallSpeed);
  // The runner does not check for ground during a wall run, so this state does.
  if (const RayHit roof = probe(
          runner.BodyCenter(), {0, runner.Movement.y - runner.StandCollider->center().y, 0}, Gval::LayerMask_Ground))
    runner.Movement.y = roof.point.y - runner.Position().y;
}

void WallRunState::RequestLaneChange() {
  const bool toRight = LevelController::GetLaneXPos(runner.RequestedLane, 1) > runner.Position().x;
  // A request towards the wall is ignored. With the wall on the right and the runner at 2.4, a
  // lane at 0 starts the jump.
  if (toRight == (wallRunDirection > 0)) return;
  // Must be set before the exit, because `OnStateExit` reads it to decide whether the jump
  // animation flag stays on.
  runner.WallRunSideJumpRequestPending = true;
  runner.OnWallRunStateExit();
}

void WallRunState::RequestJump() {
  runner.WallRunBasicJumpInProgress = true;
  runner.OnWallRunStateExit();
}

void WallRunState::OnStateExit() {
  setCamera(FollowerSettingType::Default);
  animator().setBool(wallRunID, false);
  if (!runner.WallRunSideJumpRequestPending) animator().setBool(wallRunJumpID, false);
  runner.suddenObstacleHit = false;
  runner.statSpeedBoost = 0;
}
