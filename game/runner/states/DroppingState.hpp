#pragma once

#include "engine/scene/Ref.hpp"
#include "game/runner/states/LiveRunnerState.hpp"

class EffectPlayer;

// Down to whatever is below: after a jump, off an edge, in a glide, or from the drone. The runner finds the landing.
class DroppingState : public LiveRunnerState {
public:
  explicit DroppingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Dropping) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  // The double jump, if it has not been used.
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
