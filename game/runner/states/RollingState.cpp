/*
 * Plays the roll with the low collider until the clip's length has passed or the state is left.
 */
#include "game/runner/states/RollingState.hpp"

#include "engine/animation/Animator.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"

#include <utility>

using RunnerSupport::count;
using RunnerSupport::showAudience;

void RollingState::OnStateEnter() {
  count(RUNTIMESTAT::LandingRolls, isPlayer());
  if (std::exchange(runner.StumbleRequestPending, false)) showAudience(LikesAsset::ActionType::LandingRoll, isPlayer());
  animator().resetTriggers();
  animator().setBool(OnGroundId, true);
  triggerWithCape(RollId);

  InProgress = true;
  rollStartTime = runner.Now();
  runner.SetActiveCollider(runner.SlideCollider);
}

void RollingState::Tick() {
  if (!InProgress || progressSince(rollStartTime, RollAnimLength) >= 1) RollFinished();
}

void RollingState::OnStateExit() {
  if (InProgress) RollFinished();
}

// `InProgress` is cleared before the runner is told, so an `OnStateExit` that follows from that
// call does not finish the roll a second time.
void RollingState::RollFinished() {
  runner.SetActiveCollider(runner.StandCollider);
  InProgress = false;
  runner.OnRollingStateExit();
}
