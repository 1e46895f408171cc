#pragma once

#include "game/runner/movement/MovementState.hpp"
#include "game/runner/movement/RunnerAnimatorIds.hpp"

namespace engine {
struct RayHit;
}

// One thing that a runner does, frame by frame. A state never chooses the next one: when it ends, it calls the exit of
// the runner that is named after it.
class BasicRunnerState : protected RunnerAnimatorIds {
public:
  explicit BasicRunnerState(MOVEMENTSTATE id_, bool isGhost_ = false) : isGhost(isGhost_), id(id_) {}
  BasicRunnerState(const BasicRunnerState&) = delete;
  virtual ~BasicRunnerState() = default;

  MOVEMENTSTATE StateID() const { return id; }
  // Its timed action is running.
  bool InProgress = false;
  // It replays a recorded run.
  const bool isGhost;

  // --- for a live runner

  virtual void OnStateEnter() {}
  virtual void OnStateExit() {}
  // Before this frame's movement is swept, and after it is applied.
  virtual void Tick() {}
  virtual void LateTick() {}
  virtual void OnRamp(bool /*enter*/) {}
  virtual void CheckHit(const engine::RayHit&) {}
  virtual void RequestLaneChange() {}
  virtual void RequestSlide() {}
  virtual void RequestJump() {}
  virtual void RequestStateFinish() {}

  // --- for a recorded run

  virtual void PlaybackOnStateEnter() {}
  virtual void PlaybackOnStateExit() {}
  // One step of the playback; the state may change the ghost's movement.
  virtual void SimulatePlayback(float /*deltatime*/) {}
  // The phase that the live state has recorded at this moment.
  virtual void EnableStatePhaseFlag(std::uint8_t /*flag*/) {}

private:
  MOVEMENTSTATE id;
};
