// MovementController: the start, the continuation and the end of a run.

#include "engine/animation/Animator.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/character/RunEndScreens.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/services/analytics/Analytics.hpp"

namespace {

engine::Routine resumeAfterPause(engine::Ref<MovementController> controller) {
  // The wait is in real time, so slowing or pausing the game's clock does not prolong it.
  co_await engine::realSeconds(1);
  controller->ResumeRun();
}

}  // namespace

// `Finish` is a bool and stays set until it is cleared, so it is reset here before the runner runs
// again.
void MovementController::SetRunningState() {
  GetAnimator()->setBool(FinishId, false);
  ChangeMovementState(MOVEMENTSTATE::Running);
}

void MovementController::SetResumingState(std::int32_t animationId) {
  ChangeMovementState(MOVEMENTSTATE::Resuming);
  GetAnimator()->setTrigger(animationId);
}

void MovementController::SetDroppingState() { ChangeMovementState(MOVEMENTSTATE::Dropping); }

// Restores only the state and the control. `ResumeRun` also resets the speed, the overlap checks
// and the energy.
void MovementController::Continue() {
  ChangeMovementState(MOVEMENTSTATE::Running);
  ControlState = CONTROLSTATE::FullControl;
}

// Uses up one stored speed-up per call. With a counter of 2, two starting blocks speed the main
// character up and the third does nothing.
void MovementController::CheckStartingBlockSpeedup() {
  LevelController& level = *LevelController::instance;
  if (level.nextStartBlockIncreasesSpeedPlayer < 1) return;
  --level.nextStartBlockIncreasesSpeedPlayer;
  level.MainCharacterController_->IncreaseSpeed(true);
}

// Falling into a hole already counts as dead, so a rolling shock wave stops destroying obstacles
// then too.
bool MovementController::IsDead() const { return IsIn(MOVEMENTSTATE::Dead, MOVEMENTSTATE::FreeFalling); }

void MovementController::PlayDeathAnim(CollisionAnimType type) {
  const bool isPlayer = MainController->characterType == CharacterType::Player;
  // Control and movement end before the level takes over the character's transform in
  // `FlyCharacter`.
  ControlState = CONTROLSTATE::NoControl;
  Movement = {};
  LevelController::instance->FlyCharacter(transform(), isPlayer, type, isPlayer);
  engine::Animator& animator = *GetAnimator();
  animator.resetTriggers();
  // The type is written before the trigger, so that it is in place when the animator reacts to
  // `Death`.
  animator.setInt(DeathAnimTypeId, engine::toInt(type));
  animator.setTrigger(DeathId);
  MainController->SetCapeTrigger("Pose");
}

// The kind of collision plays no part: the hit is deadly exactly when no power energy is left.
bool MovementController::CheckCollisionEnergyDeath(CollisionAnimType) {
  return !LevelController::instance->energyController->HasEnergyLeft(EnergyType::Power);
}

// The animation starts at once, but control comes back only when `ResumeRun` is called a second
// later.
void MovementController::RunContinued() {
  GetAnimator()->setTrigger(ContinueId);
  // The level runs the routine, as in `RunEnded`, because the player may leave the level within that second.
  LevelController::instance->startRoutine(resumeAfterPause(this));
}

void MovementController::ResumeRun() {
  if (MainController->characterType != CharacterType::Player)
    return Log::WriteError("Non-player controller tried to ResumeRun");
  LevelController& level = *LevelController::instance;
  SetSpeedUpModifier(1);
  ControlState = CONTROLSTATE::FullControl;
  CheckOverlaps = true;
  MainController->RunResumed();
  // Outside multiplayer, the way ahead is cleared so that the runner does not hit something at
  // once. At z 200 with a cut-off distance of 30, the limit is z 230.
  if (level.playMode() != PLAYMODE::multiplayer)
    level.DisableLaneObjectsInCurrentBlockAsync(
        Position().z + ResLoadBase::_instance->GeneralConfigs->ResumeRunCutOffDistance,
        /*flyOff=*/true,
        /*forceDestroy=*/false,
        /*allowMoveToSafeLane=*/true);
  // Energy starts to count again last, once the runner has control and the way has been cleared.
  level.energyController->paused = false;
}

// Raises `RunEnding` at once, but leaves the result and the screens to `EndRun`, which follows
// after the length of the end clip.
void MovementController::RunEnded() {
  GetAnimator()->setTrigger(EndId);
  LevelController::instance->RunEnding = true;
  // The level makes the delayed call. The hero outlives the level, and the call must not end the next run.
  LevelController::instance->callDelayed(
      GetAnimator()->clipLength("Super_Brinmo_Death_Phase_3_End"), [self = engine::Ref(this)] { self->EndRun(); });
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Tongue_Raspberry, true);
}

// Reports the result to the level before the first end screen is requested. Runners other than the
// player only cause an error entry.
void MovementController::EndRun() {
  if (MainController->characterType != CharacterType::Player)
    return Log::WriteError("Non-player controller tried to EndRun");
  LevelController::instance->RunEnded(Analytics::GAME_RESULT::death);
  RunEndScreens::ShowNext();
}
