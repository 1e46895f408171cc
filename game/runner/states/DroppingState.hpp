#pragma once

#include "engine/scene/Ref.hpp"
#include "game/runner/states/LiveRunnerState.hpp"

class EffectPlayer;

// A fall to the ground or to an obstacle: after a jump, over an edge, during a glide, or after the release by the
// drone. The `BasicRunnerController` detects the landing.
class DroppingState : public LiveRunnerState {
public:
  explicit DroppingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Dropping) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  // Starts a double jump if it has not been used yet.
  void RequestJump() override;

private:
  void InitSpeedValues();
  void AccelerateToMovementSpeed();
  void ShowDepth();

  SpeedChange acceleration;
  float currentDrippingAmount = 0;  // metres fallen
  bool playSpeedLines = false;
  engine::Ref<EffectPlayer> effectPlayer;
};
