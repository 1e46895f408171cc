#pragma once

#include "game/runner/states/LiveRunnerState.hpp"
#include "game/runner/states/StatePhases.hpp"

// The climb of a wall: the impact, the way up and sideways along the wall, and the jump over its top or past its side.
// This state moves the runner directly, without the sweep.
class WallClimbState : public LiveRunnerState {
public:
  explicit WallClimbState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::WallClimb) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  void RequestLaneChange() override;
  // Only has an effect during the jump over the top or past the side.
  void RequestJump() override;
  void CheckHit(const engine::RayHit& hit) override;

  // Starts the climbing animation. Also used for replayed runs.
  static void showClimbing(engine::Animator& animator, float laneChangeDirection);

private:
  enum class Phase { Crashed, Climbing, Blocked, OverTheTop, OutSideways };

  float WallClimbStatBoost() const;
  void Begin(Phase next);
  void Record(WallClimbPhase recorded) const;
  void RecordWithZ(WallClimbPhase recorded) const;
  void SnapZPositionOnTheObstacle();
  void ActivateClimbingMovement();
  void ClimbUp();
  bool LinecastUp();
  void RoofHitOccured();
  void StartEndingPhase();
  void JumpOverTheTop();
  bool LinecastUpDuringJump(float x) const;
  float EndJumpStep(float progress, float x) const;
  void FinishClimb();
  void PerformLaneChange();
  bool LinecastSidewayWallCheck();  // true: the way is blocked
  void LaneChangeProgressCheck();
  bool LinecastSidewayExit() const;  // true: the wall continues
  void StartSidewaysExit();
  void LaneChangeFinished();
  void FinishClimbSideways();
  void ForgetLaneChange();
  void LaneChangeObstacleCollision() { LaneChangeInProgress = false; }

  float wallHitAnimLength = ruleClipLength(AnimationClipType::Yrrels_Wall_Climb_Collide);
  float climbEndAnimLength = ruleClipLength(AnimationClipType::Yrrels_Wall_Climb_end);
  Phase phase{};
  double phaseStartTime = 0;
  float climbStep = 0;  // metres climbed in this step
  float climbEndPhaseProgress = 0;
  bool jumpRequested = false;  // requested too early during the jump over the top
  bool LaneChangeRequestPendingOnExit = false;
  bool useJumpOnWindowEnter = false;

  // A lane change along the wall.
  bool LaneChangeRequestPending = false, LaneChangeInProgress = false;
  bool continueLaneChangeOnEnter = false;  // the runner was changing lane when it reached the wall
  bool laneChangeInterrupted = false;      // the runner returns to its lane after it has hit an obstacle
  float laneChangeDirection = 0, laneChangeStartX = 0, laneChangeEndX = 0;
  float laneChangeDuration = 0, laneChangeRawProgress = 0;
  double laneChangeStartTime = 0;
};
