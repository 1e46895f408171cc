#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// A run along the wall beside the lane: onto the wall, along it in an arc, and back to the lane, unless the runner
// jumps off before.
class WallRunState : public LiveRunnerState {
public:
  explicit WallRunState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::WallRun) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  // A request for a lane away from the wall starts a side jump.
  void RequestLaneChange() override;
  void RequestJump() override;
  void RequestSlide() override { DropBackToLane(); }
  void RequestStateFinish() override { DropBackToLane(); }

private:
  enum class Phase { ToWall, OnWall, ToLane };

  void Begin(Phase next);
  void WarpToWall();
  void RunOnWall();
  bool LineCastWall();  // true: the wall is still beside the runner
  void DropBackToLane();
  void WarpToLane();

  Phase phase{};
  double phaseStartTime = 0;
  float wallRunDirection = 0;  // +1: the wall is on the right
  engine::Vector3 wallRunStartPos;
  float warpEndXPos = 0;
  float currentWallColliderHeight = 0;  // 0 until the wall was detected
  float fallSpeed = 0;                  // downward speed while the runner returns to its lane
  SpeedChange acceleration;
  bool speedUp = false;
};
