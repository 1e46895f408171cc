#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// Knocked down: it lies still for a while, then it runs on.
class DeadState : public LiveRunnerState {
public:
  explicit DeadState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Dead) {}

  void OnStateEnter() override;
  void Tick() override;
  void LateTick() override;
  void OnStateExit() override;

private:
  void ComeDown();

  static constexpr float deathTime = 2.5f;  // seconds, getting up included
  float deathTimeElapsed = 0;
  engine::Vector3 deadPos;
};
