#pragma once

#include "game/runner/states/LiveRunnerState.hpp"
#include "game/runner/states/StatePhases.hpp"

// At a wall: the crash into it, the way up and along its face, and the jump over its top or out at its side. It moves
// the runner itself, past the sweep.
class WallClimbState : public LiveRunnerState {
public:
  explicit WallClimbState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::WallClimb) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  void RequestLaneChange() override;
  // Only on the way over the top or out at the side.
  void RequestJump() override;
  void CheckHit(const engine::RayHit& hit) override;

  // The animation of the way up, for ghosts too.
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
  bool LinecastSidewayExit() const;  // true: the wall goes on
  void StartSidewaysExit();
  void LaneChangeFinished();
  void FinishClimbSideways();
  void ForgetLaneChange();
  void LaneChangeObstacleCollision() { LaneChangeInProgress = false; }

  float wallHitAnimLength = ruleClipLength(AnimationClipType::Yrrels_Wall_Climb_Collide);
  float climbEndAnimLength = ruleClipLength(AnimationClipType::Yrrels_Wall_Climb_end);
  Phase phase{};
  double phaseStartTime = 0;
  float climbStep = 0;  // metres, of this step
  float climbEndPhaseProgress = 0;
  bool jumpRequested = false;  // too early on the way over the top
  bool LaneChangeRequestPendingOnExit = false;
  bool useJumpOnWindowEnter = false;

  // Along the face.
  bool LaneChangeRequestPending = false, LaneChangeInProgress = false;
  bool continueLaneChangeOnEnter = false;  // the runner was changing lanes when it met the wall
  bool laneChangeInterrupted = false;      // on its way back from an obstacle
  float laneChangeDirection = 0, laneChangeStartX = 0, laneChangeEndX = 0;
  float laneChangeDuration = 0, laneChangeRawProgress = 0;
  double laneChangeStartTime = 0;
};
