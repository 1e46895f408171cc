/*
 * Carries the runner up a wall as a state machine. `Tick` drives it: the impact leads to climbing,
 * a roof to `Blocked`, and the loss of the wall to the jump over the top. A lane change runs
 * beside these phases with its own flags and clock, and can itself lead past the side of the wall.
 * `Begin` restarts the clock from which the progress of a phase is taken. `FinishClimb` and
 * `FinishClimbSideways` clear `InProgress` and then tell the runner that the climb is over.
 */
#include "game/runner/states/WallClimbState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <utility>

using engine::RayHit;
using engine::Vector3;
using RunnerSupport::count;
using RunnerSupport::hundredths;
using RunnerSupport::isOnLayer;
using RunnerSupport::level;
using RunnerSupport::probe;
using RunnerSupport::record;
using RunnerSupport::recordPosition;
using RunnerSupport::tolerance;
using RunnerSupport::topOf;

namespace {
constexpr CONTROLSTATE climbingControl = CONTROLSTATE::ClimbControl | CONTROLSTATE::InputControl;
constexpr float inputEnabledTreshold = 0.4f;  // part of the jump over the top after which swipes have an effect
}  // namespace

void WallClimbState::OnStateEnter() {
  SnapZPositionOnTheObstacle();
  const bool skipCollision = !animator().getBool(OnGroundId);  // the runner jumped or fell against the wall
  // Removes what an earlier climb has left behind. It has to come before the next line, which sets
  // two of the same flags again from the runner.
  ForgetLaneChange();
  LaneChangeRequestPending = continueLaneChangeOnEnter = runner.LaneChangeInProgress;
  jumpRequested = LaneChangeRequestPendingOnExit = false;
  InProgress = true;
  Begin(Phase::Crashed);

  animator().resetTriggers();
  animator().setBool(EnterId, false);
  animator().setFloat(WallClimbLaneChangeDirectionId, 0);
  if (IsOutOfStamina()) animator().setTrigger(OutOfStaminaWallID);
  if (!continueLaneChangeOnEnter) {
    if (!IsOutOfStamina()) animator().setBool(ClimbCollideId, true);
    RecordWithZ(WallClimbPhase::ClimbObstacleHit);
  } else if (!skipCollision) {
    animator().setTrigger(sideCollision);
    RecordWithZ(WallClimbPhase::SideCollision);
  }

  // From now on, only this state moves the runner sideways.
  runner.ForceStopAllMovement();
  // A runner that was not changing lane may still stand beside the middle of its lane. At x 2.7
  // with the closest lane at 3, it gets a request to move the remaining 0.3, if that exceeds the
  // tolerance.
  if (!continueLaneChangeOnEnter) {
    runner.RequestedLane = LevelController::GetClosestLane(runner.Position().x);
    LaneChangeRequestPending =
        std::abs(runner.Position().x - LevelController::GetLaneXPos(runner.RequestedLane, 1)) > tolerance;
  }
  runner.ControlState = CONTROLSTATE::ClimbControl;
  runner.Movement = {};
  runner.isFinishingClimb = runner.dropDownRequested = false;
  runner.OnWall = true;
  setCamera(FollowerSettingType::WallClimb);

  // After a jump or fall against the wall the climb starts at once. From the ground, the runner
  // first stays in `Crashed` for the length of the impact animation.
  if (skipCollision)
    ActivateClimbingMovement();
  else
    count(RUNTIMESTAT::Collisions, isPlayer());
}

void WallClimbState::Tick() {
  // `ClimbUp` multiplies its speed by the modifier, so a runner that arrives at 0.5 is raised to
  // 0.71 to keep it from crawling. An exhausted runner keeps its low value.
  if (runner.speedUpModifier < 0.7f && !IsOutOfStamina()) runner.SetSpeedUpModifier(0.71f);
  // `LaneChangeProgressCheck` also uses this value, so a tick without `ClimbUp` must not find the
  // step of the previous tick.
  climbStep = 0;

  const bool leaving = phase == Phase::OverTheTop || phase == Phase::OutSideways;
  // During a lane change the loss of the wall does not start the jump over the top;
  // `LaneChangeProgressCheck` then decides whether the runner leaves sideways.
  if (!runner.OnWall && !leaving && !LaneChangeInProgress) StartEndingPhase();
  if (phase == Phase::Crashed && progressSince(phaseStartTime, wallHitAnimLength) >= 1) ActivateClimbingMovement();
  if (phase == Phase::Climbing && !laneChangeInterrupted) ClimbUp();
  if (phase == Phase::OverTheTop) JumpOverTheTop();
  // `InProgress` is tested again here and below because `JumpOverTheTop` may have finished the
  // climb in this same tick.
  if (InProgress && LaneChangeRequestPending) PerformLaneChange();
  if (InProgress && LaneChangeInProgress) LaneChangeProgressCheck();
  if (!InProgress && runner.IsIn(StateID())) runner.OnWallClimbStateExit();  // the exit was delayed by a pending jump

  useStamina();
  addTimeTo(&RuntimeStatistics::climbTime);
}

void WallClimbState::OnStateExit() {
  setCamera(FollowerSettingType::Default);
  for (const std::int32_t flag : {ClimbCollideId, ClimbingId, ClimbStoppedID, WallClimbChangeLaneId})
    animator().setBool(flag, false);
  InProgress = runner.IgnoreHoles = runner.ClimbingBlocked = false;
  runner.isFinishingClimb = true;
  runner.ControlState = CONTROLSTATE::FullControl;
}

void WallClimbState::FinishClimb() {
  // Passes on to the runner a lane change that was requested too late to be made on the wall.
  if (std::exchange(LaneChangeRequestPendingOnExit, false)) runner.LaneChangeRequestPending = true;
  InProgress = false;
  runner.OnWallClimbStateExit();
}

// Does not pass on a lane change, because the runner has just made one.
void WallClimbState::FinishClimbSideways() {
  InProgress = false;
  runner.OnWallClimbStateExit();
}

float WallClimbState::WallClimbStatBoost() const {
  const engine::Ref<StatSystem> stats = runner.MainController->StatSystem;
  return stats ? stats->WallClimbStatBoost() : 0;
}

void WallClimbState::Begin(Phase next) {
  phase = next;
  phaseStartTime = runner.Now();
}

void WallClimbState::Record(WallClimbPhase recorded) const {
  record(runner, &GhostDataRecorder::ClimbStateEvent, engine::toInt(recorded));
}

void WallClimbState::RecordWithZ(WallClimbPhase recorded) const {
  record(runner, &GhostDataRecorder::ClimbStateEvent_PosZ, engine::toInt(recorded), runner.Position().z);
}

// --- climbing up

void WallClimbState::SnapZPositionOnTheObstacle() {
  // The ray starts half a unit behind the centre, so that a wall very close to the runner is still
  // in front of it. The reach grows by the same 0.5, which leaves its far end at
  // `ClimbCheckDistance`.
  const Vector3 from = runner.BodyCenter() - Vector3::forward * 0.5f;
  const Vector3 reach = Vector3::forward * (runner.ClimbCheckDistance + 0.5f);
  RayHit face = probe(from, reach, Gval::LayerMask_Obstacle);
  // A second try higher up finds a wall that has a gap at the height of the centre.
  if (!face) face = probe(from + Vector3::up * 0.55f, reach, Gval::LayerMask_Obstacle);
  if (face) moveBy(Vector3::forward * (face.point.z - runner.StandCollider->center().y - runner.Position().z));
  runner.Movement.z = 0;
}

void WallClimbState::ActivateClimbingMovement() {
  // The phase stays `Crashed` in this case, so `Tick` tries again on each step after the impact
  // animation and the climb starts once there is stamina.
  if (IsOutOfStamina()) return;
  Begin(Phase::Climbing);
  showClimbing(animator(), laneChangeDirection);
  runner.ControlState = climbingControl;
  runner.isFinishingClimb = false;
  RecordWithZ(WallClimbPhase::ClimbUp);
}

void WallClimbState::showClimbing(engine::Animator& animator, float laneChangeDirection) {
  animator.setBool(ClimbCollideId, false);
  animator.setBool(ClimbStoppedID, false);
  animator.setBool(ClimbingId, true);
  animator.setFloat(WallClimbLaneChangeDirectionId, laneChangeDirection);
  animator.resetTriggers();
  animator.setTrigger(ClimbTriggerId);
}

void WallClimbState::ClimbUp() {
  const float skill = 1 + WallClimbStatBoost();  // the boost is applied twice
  // A boost of 0.1 makes the climb 1.1 * 1.1 = 1.21 times as fast.
  climbStep = stepOf(settings().wallClimbSpeed * skill * skill * runner.SpeedUpModifier());
  // The roof is probed before the step, so that the runner does not climb into it, and again
  // afterwards, to notice in the same tick a roof that the step has brought within reach.
  const bool roofAbove = LinecastUp();
  if (!roofAbove) moveBy(Vector3::up * climbStep);
  if (roofAbove || LinecastUp()) RoofHitOccured();
}

// Returns true if there is a roof above. Keeps the runner's head below it.
bool WallClimbState::LinecastUp() {
  const RayHit roof = probe(runner.BodyCenter() + Vector3::up * 0.5f, Vector3::up * 1.2f, Gval::LayerMask_Ground);
  // With a roof at 10 the runner is held at 7.8 or lower. The minimum means that a runner at 7 is
  // not pulled up to it.
  if (roof) runner.SetY(std::min(runner.Position().y, roof.point.y - 2.2f));
  return static_cast<bool>(roof);
}

void WallClimbState::RoofHitOccured() {
  // In this phase `Tick` no longer calls `ClimbUp`, and a lane change is the way to go on.
  // `ClimbingBlocked` makes `LinecastSidewayWallCheck` use the probes for a runner under a roof.
  Begin(Phase::Blocked);
  animator().resetTriggers();
  animator().setBool(ClimbStoppedID, true);
  runner.ControlState = climbingControl;
  runner.ClimbingBlocked = true;
  runner.CurrentLane = LevelController::GetClosestLane(runner.Position().x);
  SnapZPositionOnTheObstacle();
  Record(WallClimbPhase::Blocked);
}

// --- jumping over the top

void WallClimbState::StartEndingPhase() {
  Begin(Phase::OverTheTop);
  climbEndPhaseProgress = 0;
  // A lane change that has not begun is kept for the end of the jump. The `|=` preserves a request
  // that was already waiting there.
  LaneChangeRequestPendingOnExit |= std::exchange(LaneChangeRequestPending, false);
  animator().setBool(ClimbingId, false);
  animator().setBool(EnterId, false);
  runner.isFinishingClimb = true;
  runner.ControlState = climbingControl;
  runner.SetSpeedUpModifier(settings().climbEndMovementSpeedPercentage);
  setCamera(FollowerSettingType::None);
  Record(WallClimbPhase::JumpOver);
}

void WallClimbState::JumpOverTheTop() {
  // A jump requested at progress 0.2 is only remembered. Once the progress exceeds 0.4, this call
  // comes back to `RequestJump`, which then clears the flag and ends the climb with a jump
  // pending.
  if (jumpRequested && climbEndPhaseProgress > inputEnabledTreshold) return RequestJump();
  // The top edge of this wall is hit again when the runner gets closer. Only a higher wall stops the jump.
  if (const RayHit wall = runner.LinecastWall(); wall && topOf(wall) > runner.BodyCenter().y + 0.6f) {
    Begin(Phase::Crashed);  // the runner waits in this phase if it has no stamina
    return ActivateClimbingMovement();
  }
  if (!InProgress) return;  // `LinecastWall` has found a ramp and changed the state
  climbEndPhaseProgress = progressSince(phaseStartTime, climbEndAnimLength);
  moveBy({0,
      EndJumpStep(climbEndPhaseProgress, runner.Position().x),
      stepOf(
          settings().wallClimbEndAccelerationCurve.evaluate(climbEndPhaseProgress) * runner.CurrentMovementSpeed())});
  if (climbEndPhaseProgress >= 1) FinishClimb();
}

// Returns true if there is a roof above the runner at this x.
bool WallClimbState::LinecastUpDuringJump(float x) const {
  // The probe stands one unit ahead, where the forward movement of the jump takes the runner.
  // `EndJumpStep` returns 0 for a roof there, so the runner moves on without rising.
  const Vector3 center = runner.BodyCenter();
  return static_cast<bool>(probe({x, center.y, center.z + 1}, Vector3::up * 1.8f, Gval::LayerMask_Ground));
}

float WallClimbState::EndJumpStep(float progress, float x) const {
  if (LinecastUpDuringJump(x)) return 0;
  return stepOf(
      settings().wallClimbEndJumpCurve.evaluate(progress) * settings().wallClimbEndJumpHeight * tunedFramesPerSecond);
}

void WallClimbState::RequestJump() {
  // Past the side of the wall the jump is noted for the runner and the exit goes on to its normal
  // end.
  if (phase == Phase::OutSideways) runner.JumpRequestPending = true;
  if (phase != Phase::OverTheTop) return;
  jumpRequested = climbEndPhaseProgress < inputEnabledTreshold;
  if (jumpRequested) return;
  runner.JumpRequestPending = true;
  FinishClimb();
}

// --- lane change on the wall

void WallClimbState::RequestLaneChange() {
  (phase == Phase::OverTheTop ? LaneChangeRequestPendingOnExit : LaneChangeRequestPending) = true;
}

void WallClimbState::PerformLaneChange() {
  // The request stays pending while another lane change runs, and is taken up after that one has
  // finished.
  if (LaneChangeInProgress) return;
  LaneChangeRequestPending = false;
  if (phase == Phase::OutSideways) return;

  laneChangeStartX = runner.Position().x;
  laneChangeEndX = LevelController::GetLaneXPos(runner.RequestedLane, 1);
  laneChangeDirection = laneChangeEndX > laneChangeStartX ? 1 : -1;
  // False when the runner merely returns to the middle of its own lane. The check for a blocked
  // way is skipped then, as it is on the way back from an obstacle.
  const bool toOtherLane = runner.RequestedLane != LevelController::GetClosestLane(laneChangeStartX);
  if (toOtherLane && !laneChangeInterrupted && LinecastSidewayWallCheck()) {
    runner.CurrentLane = LevelController::GetClosestLane(laneChangeStartX);
    return;
  }

  runner.PreviousLane = toOtherLane ? LevelController::GetClosestLane(laneChangeStartX) : runner.RequestedLane;
  runner.CurrentLane = runner.RequestedLane;
  Record(laneChangeDirection > 0 ? WallClimbPhase::MoveRight : WallClimbPhase::MoveLeft);
  // A change begun before the impact continues with a head start: from 1 to 3 it now starts at
  // 1.5.
  if (continueLaneChangeOnEnter) laneChangeStartX = engine::moveTowards(laneChangeStartX, laneChangeEndX, 0.5f);

  animator().setBool(WallClimbChangeLaneId, true);
  animator().setFloat(WallClimbLaneChangeDirectionId, laneChangeDirection);
  // The way back after an obstacle takes a quarter of the time, for example 0.1 s instead of 0.4
  // s.
  laneChangeDuration = settings().WallClimbLaneChangeDuration * (laneChangeInterrupted ? 0.25f : 1);
  laneChangeStartTime = runner.Now();
  laneChangeRawProgress = 0;
  LaneChangeInProgress = true;
}

bool WallClimbState::LinecastSidewayWallCheck() {
  const float side = laneChangeDirection;
  // A runner under a roof does not rise during the change, so one probe goes level to the side and
  // the other looks for a ramp in the next lane. The probes further down slant upwards, because a
  // climbing runner gains height on the way.
  if (runner.ClimbingBlocked) {
    SnapZPositionOnTheObstacle();
    return probe(runner.BodyCenter() + Vector3::up * 0.6f, Vector3::right * (2 * side), Gval::LayerMask_Ground) ||
           probe(runner.Position() + Vector3{LevelController::LaneWidth * side, -0.1f, 0},
               Vector3::up * 2.4f,
               Gval::LayerMask_Ramp);
  }
  return probe(runner.BodyCenter() + Vector3{side, 0.3f, 0}, {1.5f * side, 1, 0}, Gval::LayerMask_Ground) ||
         probe(runner.BodyCenter(), {3 * side, 1.3f, 0}, Gval::LayerMask_Ground);
}

void WallClimbState::LaneChangeProgressCheck() {
  // The wall is tested before the step, so the tick in which it ends already uses the sideways
  // jump below.
  if (phase != Phase::OutSideways && !LinecastSidewayExit()) StartSidewaysExit();

  laneChangeRawProgress = progressSince(laneChangeStartTime, laneChangeDuration);
  // The step is the distance to the wanted x and not a share of the way, so deviations do not add
  // up: halfway from 0 to 3, a runner at 1.2 moves by 0.3.
  const float share = settings().WallClimbLaneChangeMovementCurve.evaluate(engine::clamp01(laneChangeRawProgress));
  // This adds the climbing step a second time, so the runner climbs at twice the speed during a lane change.
  Vector3 step{engine::lerp(laneChangeStartX, laneChangeEndX, share) - runner.Position().x, climbStep, 0};
  if (phase == Phase::OutSideways) {
    step.y = useJumpOnWindowEnter ? EndJumpStep(laneChangeRawProgress, laneChangeEndX) : 0;
    step.z = stepOf(
        settings().WallClimbSideJumpAccelerationCurve.evaluate(laneChangeRawProgress) * runner.CurrentMovementSpeed());
  }
  // `LinecastUp` may also lower the runner, so a roof both corrects its height and cancels the
  // upward part of this step.
  if (LinecastUp()) step.y = 0;
  moveBy(step);
  if (laneChangeRawProgress >= 1) LaneChangeFinished();
}

// Returns true if the wall continues at the runner's position or in the lane to which it moves. A bar with free space
// below it counts as wall.
bool WallClimbState::LinecastSidewayExit() const {
  // For a runner at 1 that moves right to 3, the probes stand at x 1.1 and 3, each at two heights.
  // One hit is enough to stay on the wall.
  const Vector3 center = runner.BodyCenter();
  for (const float x : {center.x + 0.1f * laneChangeDirection, laneChangeEndX})
    for (const float y : {center.y, center.y + 0.55f})
      if (probe({x, y, center.z}, Vector3::forward * runner.ClimbCheckDistance, Gval::LayerMask_Ground)) return true;
  return false;
}

void WallClimbState::StartSidewaysExit() {
  Begin(Phase::OutSideways);
  // The runner rises on its way out only if it has already lost the wall; otherwise it leaves at
  // its present height.
  useJumpOnWindowEnter = !runner.OnWall;
  runner.SetSpeedUpModifier(settings().climbEndSideJumpMovementSpeedPercentage);
  animator().setBool(EnterId, true);
  animator().setBool(ClimbingId, false);
  if (!continueLaneChangeOnEnter) Record(WallClimbPhase::ExitSideways);
}

void WallClimbState::LaneChangeFinished() {
  LaneChangeInProgress = laneChangeInterrupted = continueLaneChangeOnEnter = false;
  // Has to be cleared before `ActivateClimbingMovement` below, which passes the direction to the
  // animation.
  laneChangeDirection = 0;
  animator().setBool(WallClimbChangeLaneId, false);
  runner.SetX(laneChangeEndX);
  runner.PreviousLane = runner.CurrentLane = LevelController::GetClosestLane(laneChangeEndX);
  recordPosition(runner);  // a replay treats each of these changes as one by a whole lane

  if (phase == Phase::OutSideways) {
    FinishClimbSideways();
  } else if (LinecastUp()) {
    RoofHitOccured();
  } else if (phase == Phase::Blocked || phase == Phase::Crashed) {
    runner.ClimbingBlocked = false;
    // The new lane may be free above, so the climb is tried again. `Crashed` is set first because
    // a runner without stamina has to wait in that phase.
    Begin(Phase::Crashed);
    ActivateClimbingMovement();
  }
}

void WallClimbState::ForgetLaneChange() {
  LaneChangeRequestPending = LaneChangeInProgress = continueLaneChangeOnEnter = laneChangeInterrupted = false;
  laneChangeDirection = 0;
}

// Handles an obstacle that blocks a lane change.
void WallClimbState::CheckHit(const RayHit& hit) {
  if (!isOnLayer(hit, Gval::layer_Obstacle)) return;
  const bool leaving = phase == Phase::OverTheTop || phase == Phase::OutSideways;
  const engine::Bounds obstacle = hit.collider->bounds();
  const Vector3 at = runner.Position();

  // The runner must be well inside the obstacle's range. For one that begins at z 20 and is 3
  // high, z 21.2 and y 2 count as a hit, but y 2.7 is too close to the top.
  if (!leaving && LaneChangeInProgress && !laneChangeInterrupted && at.z > obstacle.min.z + 1 &&
      at.y < obstacle.max.y - 0.5f) {
    LaneChangeObstacleCollision();
    // The pending request sends the runner back to `PreviousLane` through `PerformLaneChange`.
    // Until it arrives, `Tick` does not call `ClimbUp`.
    laneChangeInterrupted = LaneChangeRequestPending = true;
    runner.RequestedLane = runner.PreviousLane;
    runner.SetY(at.y - 0.1f);
  }
  // Concerns a change begun before the impact. A normal with an x of 0.25 belongs to a face turned
  // sideways, so the change is dropped and the runner is put straight back into its previous lane.
  if (continueLaneChangeOnEnter && std::abs(hundredths(hit.normal.x)) > 10) {
    ForgetLaneChange();
    runner.CurrentLane = runner.PreviousLane;
    runner.SetX(LevelController::GetLaneXPos(runner.CurrentLane, 1));
    runner.LaneChangeInterruptionPending = true;
  }
}
