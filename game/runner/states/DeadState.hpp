#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// The runner was knocked down. It lies still for a while, then continues to run.
class DeadState : public LiveRunnerState {
public:
  explicit DeadState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Dead) {}

  void OnStateEnter() override;
  void Tick() override;
  void LateTick() override;
  void OnStateExit() override;

private:
  void ComeDown();

  static constexpr float deathTime = 2.5f;  // seconds, including the time to get up
  float deathTimeElapsed = 0;
  engine::Vector3 deadPos;
};
