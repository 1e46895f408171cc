/*
 * Brings the runner's speed modifier to a target while it runs. `OnStateEnter`, `OnRamp` and
 * `StepSpeed` call `SpeedUpCheck`, which compares the start value with the target and picks a
 * phase. `Tick` lets `StepSpeed` advance that phase until `ChangeSpeed` sets it back to `Default`.
 * Beside this, a landing that was pending on entry shows its animation briefly before the running
 * or exhausted one replaces it.
 */
#include "game/runner/states/RunningState.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/skills/StatSystem.hpp"

#include <algorithm>

using RunnerSupport::level;
using RunnerSupport::record;

void RunningState::OnStateEnter() {
  runner.MainController->EnableShadow(runner.Position());
  const engine::Ref<StatSystem> stats = runner.MainController->StatSystem;
  runner.statSpeedBoost = stats ? settings().MovementSpeed * stats->RunStatBoost() : 0;
  runner.dropDownRequested = false;
  // With the ground at -3 the limit is -3, with the ground at 2 it is 0, so a runner at 1 is not
  // lifted in the second case.
  const float lowest = std::min(LevelController::GetGroundYPos(), 0.0f);
  if (runner.Position().y < lowest) runner.SetY(lowest);

  needToResetLand = runner.LandingRequestPending;
  enteredInFrame = engine::Time::frameCount();
  for (const std::int32_t cutShort : {SlideId, RollId, LandQuicklyId}) animator().resetTrigger(cutShort);
  animator().setTrigger(needToResetLand ? LandId : onItsFeet());
  if (needToResetLand)
    record(runner, &GhostDataRecorder::Land_PosY, runner.Position().y);
  else
    Record(RunningPhase::Default);
  runner.MainController->SetCapeTrigger(RunId);
  setCamera(FollowerSettingType::Default);

  animator().setFloat(RunSpeedId, runner.SpeedUpModifier());
  SpeedUpCheck(1, settings().climbToRunAccelerationTime);
}

void RunningState::Tick() {
  StepSpeed();
  // A state entered in frame 100 keeps the landing trigger until a tick in frame 102 or later. If
  // the state ends sooner, `OnStateExit` does the reset, so `LandingRequestPending` does not stay
  // set.
  if (needToResetLand && engine::Time::frameCount() - enteredInFrame >= 2) ResetLandingAnimation();
  useStamina();
  addTimeTo(&RuntimeStatistics::runTime);
}

void RunningState::OnStateExit() {
  if (needToResetLand) ResetLandingAnimation();
  animator().resetTrigger(RunId);
  level().StopAllSkills(isPlayer());
  runner.statSpeedBoost = 0;
}

void RunningState::OnRamp(bool enter) {
  if (enter)
    SpeedUpCheck(settings().rampEnterTargetSpeedMultiplier, settings().climbToRunAccelerationTime);
  else
    SpeedUpCheck(1, settings().rampEnterDecelerationTime);
}

void RunningState::SpeedUpCheck(float target, float duration) {
  speedUpTargetValue = target;
  currentSpeedChangeDuration = duration;
  speedChange = InitSpeedChangeValues();
  // With a target of 1, a start of 0.6 gives `SpeedUp`, 1.2 gives `SpeedDown` and exactly 1 gives
  // `Default`, which is not recorded here.
  phase = speedChange.from < target   ? RunningPhase::SpeedUp
          : speedChange.from > target ? RunningPhase::SpeedDown
                                      : RunningPhase::Default;
  if (phase != RunningPhase::Default) Record(phase);
}

void RunningState::StepSpeed() {
  if (phase == RunningPhase::SpeedUp) return AccelerateToMovementSpeed();
  if (phase == RunningPhase::SpeedDown) return DecelerateToRampSpeed();
  // A runner that has recovered its stamina during this state has a reduced speed. This returns it to normal.
  if (runner.speedUpModifier < speedUpTargetValue && !runner.IsOnRamp && runner.HasControl(CONTROLSTATE::FullControl) &&
      speedChange.from == speedUpTargetValue)
    SpeedUpCheck(speedUpTargetValue, settings().climbToRunAccelerationTime);
}

void RunningState::AccelerateToMovementSpeed() {
  ChangeSpeed(speedUpTargetValue, settings().climbToRunAccelerationCurve);
}

void RunningState::DecelerateToRampSpeed() {
  ChangeSpeed(settings().rampEnterTargetSpeedMultiplier, settings().rampEnterDecelerationCurve);
}

void RunningState::ChangeSpeed(float target, const engine::Curve& curve) {
  // A false result ends the change. The start values are then taken anew, because `StepSpeed`
  // compares `speedChange.from` with the target to notice a later loss of speed.
  if (!stepSpeedChange(speedChange, target, curve, currentSpeedChangeDuration)) {
    phase = RunningPhase::Default;
    speedChange = InitSpeedChangeValues();
  }
  animator().setFloat(RunSpeedId, runner.SpeedUpModifier());
}

void RunningState::ResetLandingAnimation() {
  animator().resetTrigger(LandId);
  animator().setTrigger(onItsFeet());
  runner.LandingRequestPending = needToResetLand = false;
  Record(RunningPhase::Default);
}

std::int32_t RunningState::onItsFeet() const { return IsOutOfStamina() ? OutOfStaminaID : RunId; }

void RunningState::Record(RunningPhase recorded) const {
  record(runner, &GhostDataRecorder::RunningStateEvent, engine::toInt(recorded));
}
