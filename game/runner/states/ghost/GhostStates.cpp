/*
 * Replays the recorded phases of running and wall climbing on a ghost. A phase arrives through
 * `EnableStatePhaseFlag`, which sets the animation and the starting values, and `SimulatePlayback`
 * then turns it into speed or movement step by step. Running changes only the speed modifier.
 * Climbing writes the y and z movement, and also x while a lane change is in progress. Such a lane
 * change runs beside the climbing phase and has its own progress.
 */
#include "game/runner/states/ghost/GhostStates.hpp"

#include "engine/animation/Animator.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/runner/movement/BasicRunnerSettings.hpp"
#include "game/runner/states/WallClimbState.hpp"

#include <algorithm>

// --- running

void GhostRunningState::EnableStatePhaseFlag(std::uint8_t flag) {
  ghostController.MyAnimator->setTrigger(RunId);
  const auto recorded = static_cast<RunningPhase>(flag);
  // Other phases have triggered the run animation above, but they leave a change of speed that is
  // under way untouched.
  if (recorded != RunningPhase::SpeedUp && recorded != RunningPhase::SpeedDown) return;
  currentPhaseFlags = recorded;
  InitSpeedChangeValues();
}

void GhostRunningState::ClearAllFlags() {
  GhostState::ClearAllFlags();
  InitSpeedChangeValues();
}

// Begins at the present modifier, so a change that interrupts another continues from the value
// reached. A slowdown stopped at 0.8 speeds up again from 0.8.
void GhostRunningState::InitSpeedChangeValues() {
  accelerationStart = ghostController.SpeedUpModifier;
  elapsed = 0;
}

void GhostRunningState::SimulatePlayback(float deltatime) {
  if (currentPhaseFlags == RunningPhase::Default) return;
  const BasicRunnerSettings& settings = *ghostController.Settings;
  const bool up = CheckMovementStateFlag(RunningPhase::SpeedUp);
  elapsed += deltatime;
  const float progress = engine::clamp01(phaseProgress(elapsed, settings.climbToRunAccelerationTime));
  const float share =
      (up ? settings.climbToRunAccelerationCurve : settings.rampEnterDecelerationCurve).evaluate(progress);
  // Speeding up from 0.6, a share of 0.5 gives 0.8.
  ghostController.SpeedUpModifier =
      engine::lerp(accelerationStart, up ? 1 : settings.rampEnterTargetSpeedMultiplier, share);
  ghostController.MyAnimator->setFloat(RunSpeedId, ghostController.SpeedUpModifier);
  // The curve decides when the change is over, not the time. Its last value must therefore reach
  // 1, or the phase stays set.
  if (share >= 1) ClearStatePhaseFlag(up ? RunningPhase::SpeedUp : RunningPhase::SpeedDown);
}

// --- climbing

GhostWallClimbState::GhostWallClimbState(GhostPlaybackController& owner)
    : GhostState(owner, MOVEMENTSTATE::WallClimb),
      climbEndAnimLength(ruleClipLength(AnimationClipType::Yrrels_Wall_Climb_end)) {}

// Drops a lane change that was left unfinished when an earlier climb ended.
void GhostWallClimbState::PlaybackOnStateEnter() {
  ClearAllFlags();
  LaneChangeInProgress = false;
  laneChangeDirection = 0;
  ghostController.MyAnimator->setFloat(WallClimbLaneChangeDirectionId, 0);
  ghostController.MyAnimator->setBool(EnterId, false);
}

void GhostWallClimbState::EnableStatePhaseFlag(std::uint8_t flag) {
  using enum WallClimbPhase;
  const auto recorded = static_cast<WallClimbPhase>(flag);
  // Returns before the phase and its time are touched, so a climb or a jump over the top goes on
  // during the lane change.
  if (recorded == MoveLeft || recorded == MoveRight) return PrepareGhostLaneChange(recorded == MoveRight ? 1 : -1);

  engine::Animator& animator = *ghostController.MyAnimator;
  currentPhaseFlags = recorded;
  phaseElapsed = 0;
  switch (currentPhaseFlags) {
    case ClimbObstacleHit: animator.setBool(ClimbCollideId, true); break;
    case ClimbUp: WallClimbState::showClimbing(animator, laneChangeDirection); break;
    case JumpOver:
    case ExitSideways:
      // Both exits share the animation change but differ in speed, and only the sideways one sets
      // `EnterId`.
      ghostController.SpeedUpModifier = currentPhaseFlags == JumpOver
                                            ? ghostController.Settings->climbEndMovementSpeedPercentage
                                            : ghostController.Settings->climbEndSideJumpMovementSpeedPercentage;
      animator.setBool(ClimbingId, false);
      animator.setBool(EnterId, currentPhaseFlags == ExitSideways);
      break;
    case Blocked:
      animator.resetTriggers();
      animator.setBool(ClimbStoppedID, true);
      break;
    case SideCollision:
      animator.setTrigger(sideCollision);
      FinishGhostLaneChange();
      ghostController.InterruptLaneChange();
      break;
    default: break;
  }
}

void GhostWallClimbState::SimulatePlayback(float deltatime) {
  const BasicRunnerSettings& settings = *ghostController.Settings;
  phaseElapsed += deltatime;
  // Comes before the phases, because the sideways exit below reads the progress that this step
  // advances.
  if (LaneChangeInProgress) StepLaneChange(deltatime);

  float up = 0, forward = 0;  // metres per second
  if (currentPhaseFlags == WallClimbPhase::ClimbUp) {
    up = settings.wallClimbSpeed * ghostController.SpeedUpModifier;
  } else if (currentPhaseFlags == WallClimbPhase::JumpOver) {
    const float progress = phaseProgress(phaseElapsed, climbEndAnimLength);
    // The curve and height give a distance per tuned frame, and the factor turns it into a speed.
    // The multiplication by `deltatime` below makes it independent of the real frame rate.
    up = settings.wallClimbEndJumpCurve.evaluate(progress) * settings.wallClimbEndJumpHeight * tunedFramesPerSecond;
    forward = settings.wallClimbEndAccelerationCurve.evaluate(progress) * ghostController.CurrentMovementSpeed();
  } else if (currentPhaseFlags == WallClimbPhase::ExitSideways) {
    forward = settings.WallClimbSideJumpAccelerationCurve.evaluate(laneChangeProgress) *
              ghostController.CurrentMovementSpeed();
  }
  // Written in every phase, so that a blocked or colliding ghost stands still and does not keep
  // its last movement.
  ghostController.movement.y = up * deltatime;
  ghostController.movement.z = forward * deltatime;
}

// Starts from the ghost's actual x, which may lie between two lanes. The target lane is clamped,
// so a move to the right from the last lane stays there.
void GhostWallClimbState::PrepareGhostLaneChange(std::int32_t direction) {
  // If the runner was already changing lane when it reached the wall, `currentLane` is already set.
  if (currentPhaseFlags != WallClimbPhase::SideCollision &&
      !ghostController.CheckMovementStateFlag(GhostPlaybackController::LaneChange))
    ghostController.currentLane =
        std::clamp(ghostController.currentLane + direction, LevelController::MinLane(), LevelController::MaxLane());
  // Comes after the test above, which needs to know whether the controller's own lane change was
  // still active.
  ghostController.InterruptLaneChange();
  laneChangeDirection = static_cast<float>(direction);
  laneChangeStartX = ghostController.position.x;
  laneChangeProgress = 0;
  LaneChangeInProgress = true;
  ghostController.MyAnimator->setBool(WallClimbChangeLaneId, true);
  ghostController.MyAnimator->setFloat(WallClimbLaneChangeDirectionId, laneChangeDirection);
}

void GhostWallClimbState::StepLaneChange(float deltatime) {
  laneChangeProgress += phaseProgress(deltatime, ghostController.Settings->WallClimbLaneChangeDuration);
  // Uses the ghost's current lane, because a recorded position may have corrected it meanwhile.
  const float endX = LevelController::GetLaneXPos(ghostController.currentLane, 1);
  // The last step uses exactly 1, so the ghost arrives at the lane whatever the curve ends with.
  const float share = laneChangeProgress >= 1
                          ? 1
                          : ghostController.Settings->WallClimbLaneChangeMovementCurve.evaluate(laneChangeProgress);
  // From 0 to 3 with a share of 0.5, a ghost at 1.2 moves by 1.5 - 1.2 = 0.3.
  ghostController.movement.x = engine::lerp(laneChangeStartX, endX, share) - ghostController.position.x;
  if (laneChangeProgress >= 1) FinishGhostLaneChange();
}

// Leaves `laneChangeProgress` as it is, because a sideways exit still reads its forward speed from
// it after the lane change has ended.
void GhostWallClimbState::FinishGhostLaneChange() {
  LaneChangeInProgress = false;
  laneChangeDirection = 0;
  // The stopped and collided poses are cleared too, so neither outlasts the lane change.
  for (const std::int32_t flag : {WallClimbChangeLaneId, ClimbStoppedID, ClimbCollideId})
    ghostController.MyAnimator->setBool(flag, false);
}
