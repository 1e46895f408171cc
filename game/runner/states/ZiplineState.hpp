#pragma once

#include "engine/time/RoutineHandle.hpp"
#include "game/runner/states/LiveRunnerState.hpp"

// Hanging from the runner's `activeZipline` to its end, faster and faster. The handle is thrown away afterwards.
class ZiplineState : public LiveRunnerState {
public:
  explicit ZiplineState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Zipline) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  void RequestSlide() override;

private:
  engine::Vector3 currentOffset;  // from the rope
  float timeElapsed = 0;
  engine::RoutineHandle exitRoutine, hangerThrowRoutine;
};
