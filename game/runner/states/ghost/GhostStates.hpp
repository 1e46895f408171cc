#pragma once

#include "game/runner/states/BasicRunnerState.hpp"
#include "game/runner/states/StatePhases.hpp"

class GhostPlaybackController;

// The three states of a replayed run. They probe nothing and decide nothing: they act out the phases that the live
// states have recorded, by changing the ghost's movement and speed.

class GhostRunningState : public BasicRunnerState {
public:
  explicit GhostRunningState(GhostPlaybackController& owner) : BasicRunnerState(MOVEMENTSTATE::Running), ghost(owner) {}

  void EnableStatePhaseFlag(std::uint8_t flag) override;
  void SimulatePlayback(float deltatime) override;

private:
  GhostPlaybackController& ghost;
  RunningPhase phase{};
  float accelerationStart = 1;
  float elapsed = 0;  // seconds of the change of speed
};

// The playback itself draws the arc.
class GhostJumpState : public BasicRunnerState {
public:
  explicit GhostJumpState(GhostPlaybackController&) : BasicRunnerState(MOVEMENTSTATE::Jumping) {}
};

class GhostWallClimbState : public BasicRunnerState {
public:
  explicit GhostWallClimbState(GhostPlaybackController& owner);

  void OnStateEnter() override;
  void EnableStatePhaseFlag(std::uint8_t flag) override;
  void SimulatePlayback(float deltatime) override;

private:
  void PrepareGhostLaneChange(std::int32_t direction);
  void StepLaneChange(float deltatime);
  void FinishGhostLaneChange();

  GhostPlaybackController& ghost;
  float climbEndAnimLength;
  WallClimbPhase phase{};  // the last one that is no lane change
  float phaseElapsed = 0;
  bool LaneChangeInProgress = false;
  float laneChangeDirection = 0, laneChangeStartX = 0, laneChangeProgress = 0;
};
