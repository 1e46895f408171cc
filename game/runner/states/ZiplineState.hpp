#pragma once

#include "engine/time/RoutineHandle.hpp"
#include "game/runner/states/LiveRunnerState.hpp"

// The ride along the runner's `activeZipline` to its end, with growing speed. Afterwards the handle is thrown away.
class ZiplineState : public LiveRunnerState {
public:
  explicit ZiplineState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Zipline) {}

  void OnStateEnter() override;
  void Tick() override;
  void OnStateExit() override;
  void RequestSlide() override;

private:
  engine::Vector3 currentOffset;  // position of the runner relative to the rope
  float timeElapsed = 0;
  engine::RoutineHandle exitRoutine, hangerThrowRoutine;
};
