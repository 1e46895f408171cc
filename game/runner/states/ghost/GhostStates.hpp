#pragma once

#include "game/runner/states/BasicRunnerState.hpp"
#include "game/runner/states/StatePhases.hpp"
#include "game/util/Tools.hpp"

class GhostPlaybackController;

// The three states of a replayed run. They make no physics queries and no decisions. They repeat the phases that the
// original states have recorded, by changing the ghost's movement and speed.

template <class Phase> class GhostState : public BasicRunnerState {
public:
  using InternalStatePhase = Phase;

  void OnStateEnter() override { PlaybackOnStateEnter(); }
  void OnStateExit() override { PlaybackOnStateExit(); }

  void EnableStatePhaseFlag(std::uint8_t flag) override { currentPhaseFlags = static_cast<Phase>(flag); }
  // Returns true if every bit of `flag` is set.
  bool CheckMovementStateFlag(Phase flag) const { return Tools::flagCheck(currentPhaseFlags, flag); }
  void ClearStatePhaseFlag(Phase flag) { currentPhaseFlags = Tools::flagClear(currentPhaseFlags, flag); }
  virtual void ClearAllFlags() { currentPhaseFlags = Phase::Default; }

protected:
  GhostState(GhostPlaybackController& owner, MOVEMENTSTATE slot) : BasicRunnerState(slot), ghostController(owner) {}

  GhostPlaybackController& ghostController;
  Phase currentPhaseFlags{};
};

class GhostRunningState : public GhostState<RunningPhase> {
public:
  explicit GhostRunningState(GhostPlaybackController& owner) : GhostState(owner, MOVEMENTSTATE::Running) {}

  void EnableStatePhaseFlag(std::uint8_t flag) override;
  void SimulatePlayback(float deltatime) override;
  void ClearAllFlags() override;

private:
  void InitSpeedChangeValues();

  float accelerationStart = 1;
  float elapsed = 0;  // seconds since the change of speed began
};

// The `GhostPlaybackController` itself calculates the jump.
class GhostJumpState : public GhostState<JumpPhase> {
public:
  explicit GhostJumpState(GhostPlaybackController& owner) : GhostState(owner, MOVEMENTSTATE::Jumping) {}
};

// The current phase is the last recorded one that is not a lane change.
class GhostWallClimbState : public GhostState<WallClimbPhase> {
public:
  explicit GhostWallClimbState(GhostPlaybackController& owner);

  void PlaybackOnStateEnter() override;
  void EnableStatePhaseFlag(std::uint8_t flag) override;
  void SimulatePlayback(float deltatime) override;

private:
  void PrepareGhostLaneChange(std::int32_t direction);
  void StepLaneChange(float deltatime);
  void FinishGhostLaneChange();

  float climbEndAnimLength;
  float phaseElapsed = 0;
  bool LaneChangeInProgress = false;
  float laneChangeDirection = 0, laneChangeStartX = 0, laneChangeProgress = 0;
};
