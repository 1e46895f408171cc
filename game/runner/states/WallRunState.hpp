#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// Onto the wall beside its lane, along it on an arc, and back to the lane, unless it jumps off before.
class WallRunState : public LiveRunnerState {
public:
  explicit WallRunState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::WallRun) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  // Away from the wall it is the side jump.
  void RequestLaneChange() override;
  void RequestJump() override;
  void RequestSlide() override { DropBackToLane(); }
  void RequestStateFinish() override { DropBackToLane(); }

private:
  enum class Phase { ToWall, OnWall, ToLane };

  void Begin(Phase next);
  void WarpToWall();
  void RunOnWall();
  bool LineCastWall();  // true: it is still beside the runner
  void DropBackToLane();
  void WarpToLane();

  Phase phase{};
  double phaseStartTime = 0;
  float wallRunDirection = 0;  // +1: the wall is to its right
  engine::Vector3 wallRunStartPos;
  float warpEndXPos = 0;
  float currentWallColliderHeight = 0;  // 0 until the wall was felt
  float fallSpeed = 0;                  // on the way back
  SpeedChange acceleration;
  bool speedUp = false;
};
