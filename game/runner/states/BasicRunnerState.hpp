#pragma once

#include "game/runner/movement/MovementState.hpp"
#include "game/runner/movement/RunnerAnimatorIds.hpp"

namespace engine {
struct RayHit;
}

// Base class for one state of a runner. A state does not choose the next one: when it ends, it calls the runner's exit
// function of the same name, for example `OnJumpStateExit`.
class BasicRunnerState : protected RunnerAnimatorIds {
public:
  explicit BasicRunnerState(MOVEMENTSTATE id_) : id(id_) {}
  BasicRunnerState(const BasicRunnerState&) = delete;
  virtual ~BasicRunnerState() = default;

  MOVEMENTSTATE StateID() const { return id; }
  // True while the timed action of the state is running.
  bool InProgress = false;

  // --- for the player's runner and bots

  virtual void OnStateEnter() {}
  virtual void OnStateExit() {}
  // Called before the movement of a step is swept, and after it is applied.
  virtual void Tick() {}
  virtual void LateTick() {}
  virtual void OnRamp(bool /*enter*/) {}
  virtual void CheckHit(const engine::RayHit&) {}
  virtual void RequestLaneChange() {}
  virtual void RequestSlide() {}
  virtual void RequestJump() {}
  virtual void RequestStateFinish() {}

  // --- for replayed runs

  virtual void PlaybackOnStateEnter() {}
  virtual void PlaybackOnStateExit() {}
  // Runs one step of the playback. The state may change the ghost's movement.
  virtual void SimulatePlayback(float /*deltatime*/) {}
  // Sets the phase that was recorded at this moment.
  virtual void EnableStatePhaseFlag(std::uint8_t /*flag*/) {}

private:
  MOVEMENTSTATE id;
};
