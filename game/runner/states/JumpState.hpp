#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// A movement through the air along a curve: a jump, a double jump, a jump from a trampoline, or a side jump off a wall.
class JumpState : public LiveRunnerState {
public:
  explicit JumpState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Jumping) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  // The first request starts the double jump. Further ones are ignored.
  void RequestJump() override;

private:
  void StartJump();
  void StartWallRunSideJump();
  void SetDoubleJump();
  void SetArc(float height, float distance, const engine::Curve& curve);
  void InitValues();
  void ShowTakeOff(float modifier) const;
  void Jump();
  void WallRunSideJump();
  bool LinecastUp() const;
  void ReturnFromJumpState();
  void FinishJump() { InProgress = false; }

  float jumpProgress = 0;  // from 0 to 1
  float jumpPreviousHeight = 0;
  float jumpDuration = 0;  // seconds
  bool wallRunSideJump = false;
};
