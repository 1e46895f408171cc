#include "game/runner/states/ghost/GhostStates.hpp"

#include "engine/animation/Animator.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/runner/movement/BasicRunnerSettings.hpp"
#include "game/runner/states/WallClimbState.hpp"

#include <algorithm>

// --- running

void GhostRunningState::EnableStatePhaseFlag(std::uint8_t flag) {
  ghost.MyAnimator->setTrigger(RunId);
  const auto recorded = static_cast<RunningPhase>(flag);
  if (recorded != RunningPhase::SpeedUp && recorded != RunningPhase::SpeedDown) return;
  phase = recorded;
  accelerationStart = ghost.SpeedUpModifier;
  elapsed = 0;
}

void GhostRunningState::SimulatePlayback(float deltatime) {
  if (phase == RunningPhase::Default) return;
  const BasicRunnerSettings& settings = *ghost.Settings;
  const bool up = phase == RunningPhase::SpeedUp;
  elapsed += deltatime;
  const float progress = engine::clamp01(phaseProgress(elapsed, settings.climbToRunAccelerationTime));
  const float share =
      (up ? settings.climbToRunAccelerationCurve : settings.rampEnterDecelerationCurve).evaluate(progress);
  ghost.SpeedUpModifier = engine::lerp(accelerationStart, up ? 1 : settings.rampEnterTargetSpeedMultiplier, share);
  ghost.MyAnimator->setFloat(RunSpeedId, ghost.SpeedUpModifier);
  if (share >= 1) phase = RunningPhase::Default;
}

// --- climbing

GhostWallClimbState::GhostWallClimbState(GhostPlaybackController& owner)
    : BasicRunnerState(MOVEMENTSTATE::WallClimb),
      ghost(owner),
      climbEndAnimLength(ruleClipLength(AnimationClipType::Yrrels_Wall_Climb_end)) {}

void GhostWallClimbState::OnStateEnter() {
  phase = WallClimbPhase::Default;
  LaneChangeInProgress = false;
  laneChangeDirection = 0;
  ghost.MyAnimator->setFloat(WallClimbLaneChangeDirectionId, 0);
  ghost.MyAnimator->setBool(EndClimbToEnterId, false);
}

void GhostWallClimbState::EnableStatePhaseFlag(std::uint8_t flag) {
  using enum WallClimbPhase;
  const auto recorded = static_cast<WallClimbPhase>(flag);
  if (recorded == MoveLeft || recorded == MoveRight) return PrepareGhostLaneChange(recorded == MoveRight ? 1 : -1);

  engine::Animator& animator = *ghost.MyAnimator;
  phase = recorded;
  phaseElapsed = 0;
  switch (phase) {
    case ClimbObstacleHit: animator.setBool(ClimbCollideId, true); break;
    case ClimbUp: WallClimbState::showClimbing(animator, laneChangeDirection); break;
    case JumpOver:
    case ExitSideways:
      ghost.SpeedUpModifier = phase == JumpOver ? ghost.Settings->climbEndMovementSpeedPercentage
                                                : ghost.Settings->climbEndSideJumpMovementSpeedPercentage;
      animator.setBool(ClimbingId, false);
      animator.setBool(EndClimbToEnterId, phase == ExitSideways);
      break;
    case Blocked:
      animator.resetTriggers();
      animator.setBool(ClimbStoppedID, true);
      break;
    case SideCollision:
      animator.setTrigger(SideCollisionWallHitId);
      FinishGhostLaneChange();
      ghost.InterruptLaneChange();
      break;
    default: break;
  }
}

void GhostWallClimbState::SimulatePlayback(float deltatime) {
  const BasicRunnerSettings& settings = *ghost.Settings;
  phaseElapsed += deltatime;
  if (LaneChangeInProgress) StepLaneChange(deltatime);

  float up = 0, forward = 0;  // metres a second
  if (phase == WallClimbPhase::ClimbUp) {
    up = settings.wallClimbSpeed * ghost.SpeedUpModifier;
  } else if (phase == WallClimbPhase::JumpOver) {
    const float progress = phaseProgress(phaseElapsed, climbEndAnimLength);
    up = settings.wallClimbEndJumpCurve.evaluate(progress) * settings.wallClimbEndJumpHeight * tunedFramesPerSecond;
    forward = settings.wallClimbEndAccelerationCurve.evaluate(progress) * ghost.CurrentMovementSpeed();
  } else if (phase == WallClimbPhase::ExitSideways) {
    forward = settings.WallClimbSideJumpAccelerationCurve.evaluate(laneChangeProgress) * ghost.CurrentMovementSpeed();
  }
  ghost.movement.y = up * deltatime;
  ghost.movement.z = forward * deltatime;
}

void GhostWallClimbState::PrepareGhostLaneChange(std::int32_t direction) {
  // One that the runner has brought to the wall has its lane already.
  if (phase != WallClimbPhase::SideCollision && !ghost.CheckMovementStateFlag(GhostPlaybackController::LaneChange))
    ghost.currentLane =
        std::clamp(ghost.currentLane + direction, LevelController::MinLane(), LevelController::MaxLane());
  ghost.InterruptLaneChange();
  laneChangeDirection = static_cast<float>(direction);
  laneChangeStartX = ghost.position.x;
  laneChangeProgress = 0;
  LaneChangeInProgress = true;
  ghost.MyAnimator->setBool(WallClimbChangeLaneId, true);
  ghost.MyAnimator->setFloat(WallClimbLaneChangeDirectionId, laneChangeDirection);
}

void GhostWallClimbState::StepLaneChange(float deltatime) {
  laneChangeProgress += phaseProgress(deltatime, ghost.Settings->WallClimbLaneChangeDuration);
  // The lane is the ghost's own, which a recorded position may have corrected meanwhile.
  const float endX = LevelController::GetLaneXPos(ghost.currentLane, 1);
  const float share =
      laneChangeProgress >= 1 ? 1 : ghost.Settings->WallClimbLaneChangeMovementCurve.evaluate(laneChangeProgress);
  ghost.movement.x = engine::lerp(laneChangeStartX, endX, share) - ghost.position.x;
  if (laneChangeProgress >= 1) FinishGhostLaneChange();
}

void GhostWallClimbState::FinishGhostLaneChange() {
  LaneChangeInProgress = false;
  laneChangeDirection = 0;
  for (const std::int32_t flag : {WallClimbChangeLaneId, ClimbStoppedID, ClimbCollideId})
    ghost.MyAnimator->setBool(flag, false);
}
