// Triggers, hits and falls of a runner.
#include "engine/animation/Animator.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/level/objects/Zipline.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/race/CurrentRound.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/drone/RotoNPC.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/runner/skills/GadgetSystem.hpp"
#include "game/runner/states/BasicRunnerState.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/race/NameTag.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

using engine::RayHit;
using engine::Vector3;
using ResourceNames::EffectTemplates;
using RunnerSupport::configs;
using RunnerSupport::count;
using RunnerSupport::isOnLayer;
using RunnerSupport::level;
using RunnerSupport::record;
using RunnerSupport::showAudience;
using State = MOVEMENTSTATE;

// --- triggers

void BasicRunnerController::OnEnter(const RayHit& hit) {
  // A runner in free fall ignores triggers, so a hole cannot start a second fall and a pad cannot
  // act on the runner.
  if (isOnLayer(hit, Gval::layer_Trigger) && !IsIn(State::FreeFalling))
    if (const engine::Ref<LevelTrigger> trigger = hit.collider->getComponent<LevelTrigger>())
      HandleTrigger(hit, *trigger);
  // Handling the trigger may have cost the collider its life, so it is tested again before the hit
  // is passed on.
  if (!hit.collider) return;
  // The base class sees the hit only while this component is enabled, but the climbing state gets
  // it either way.
  if (enabled()) MovementController::OnEnter(hit);
  ClimbStateHit(hit);
}

void BasicRunnerController::HandleTrigger(const RayHit& hit, const LevelTrigger& trigger) {
  using enum GLOBALTYPE;
  const GLOBALTYPE type = trigger.GlobalType;
  const bool isPlayer = MainController->characterType == CharacterType::Player;
  // The reference stays empty for opponents, so the tests of `tutorial` below also keep them from
  // advancing the player's tutorial.
  const engine::Ref<TutorialSystem> tutorial = isPlayer ? TutorialSystem::instance : nullptr;
  // Measured to the far edge of the trigger along z. With the runner at 112 and the edge at 120
  // this gives 8, which the game mode calls receive.
  const float distanceToItsEnd = hit.collider->bounds().max.z - Position().z;

  switch (type) {
    case Hole: HoleTriggerEvent(hit); break;
    case SpeedUpTrigger:
    case SlowDownTrigger:
      // A pad on a wall counts only for a runner who is climbing or running on a wall. Other pads
      // work in either case.
      if (!trigger.onWallLevelTrigger || IsIn(State::WallClimb, State::WallRun)) OnSpeedTrigger(type);
      break;
    case JumpTrigger:
      if (!IsIn(State::Lifting)) HandleTrampoline(2, 10);
      break;
    // The stronger trampoline also ignores runners on a wall, which the weaker one does not.
    case JumpTrigger2:
      if (!IsIn(State::Lifting, State::WallRun)) HandleTrampoline(4, 18);
      break;
    case ZiplineTrigger: HandleZipline(trigger); break;
    case Multiplayer_FinishLine: HandleFinishLine(); break;
    case RunLayerChanger: HandleLayerChange(trigger); break;
    case StartingBlockTrigger:
      if (isPlayer) HandleTrigger_StartingBlockTrigger(trigger);
      break;
    case GameModeChanger:
      // The runner's current movement ends before the mode changes, so that it does not carry over
      // into the new mode.
      ForceStopAllMovement();
      MainController->GameModeActivator = trigger;
      level().ChangeGameMode(trigger.TargetGameMode, distanceToItsEnd, true);
      break;
    case GameModeEnd:
      if (!isPlayer) break;
      MainController->GameModeActivator = trigger;
      level().EndGameMode(distanceToItsEnd);
      break;
    case WaitForSwipeUpTrigger:
    case WaitForSwipeDownTrigger:
    case WaitForSwipeLeftTrigger:
    case WaitForSwipeRightTrigger:
      if (tutorial) tutorial->StartWaitingForInput(type, true);
      break;
    case TutorialStartTriggerStage0:
    case TutorialDoneTriggerStage0:
      if (tutorial) tutorial->TriggerTutorialDone(type);
      break;
    // These types need no reaction from the runner. They are listed so that they do not end up in
    // the error below.
    case MainCharacter:
    case GameModeLoader:
    case EndTrigger: break;
    default:
      Log::WriteError("Unhandled trigger hit " + engine::nameOf(type) + " path " +
                      Tools::getFullPath(engine::Ref(&trigger.transform())));
  }
}

void BasicRunnerController::HandleTrigger_StartingBlockTrigger(const LevelTrigger& trigger) {
  // Comes before the search for the block, so the speed-up is also applied when the block has no
  // template and the fog stays as it is.
  CheckStartingBlockSpeedup();
  const engine::Ref<Block> block = trigger.getComponentInParents<Block>();
  if (!block || !block->MyBlockTemplate) return;
  const BlockTemplate& plan = *block->MyBlockTemplate;
  level().ChangeFogSiteTemplate(ResLoad::instance->SiteTemplates.at(engine::toInt(plan.TargetSite)), plan.Site);
}

void BasicRunnerController::HandleTrampoline(float modifier, float stamina) {
  level().PlayCharacterSound(AudioEffectClips::SFX_Super_Trampoline, IsPlayerController, true);
  ForceJump(modifier);
  // Reset after `ForceJump`, so that the index is 0 whatever the jump has done with it.
  CurrentJumpIndex = 0;
  level().AddStamina(stamina, IsPlayerController);
  count(RUNTIMESTAT::Trampolines, IsPlayerController);
  if (IsPlayerController) level().ShowActionText(State::Jumppad);
}

// Only the player's runner changes the ground height, because all runners share it.
void BasicRunnerController::HandleLayerChange(const LevelTrigger& trigger) {
  // Leaving the ramp applies to opponents too, and therefore comes before the check for the
  // player.
  if (IsOnRamp) ExitRamp(false);
  const engine::Ref<LaneObject> changer = trigger.getComponentInParents<LaneObject>();
  if (!changer || !IsPlayerController) return;
  // The new height is relative to the block, so touching the trigger again does not change it further.
  const engine::Ref<Block> block = changer->getComponentInParents<Block>();
  // `ReactToPlayerDist` serves as the number of layers here. A block at y 4 with a layer height of
  // 3 and a value of 2 gives a ground height of 10. Without a block, the height counts from 0.
  const float ground =
      (block ? block->transform().position().y : 0) + configs().LayerHeight * changer->ReactToPlayerDist;
  if (engine::approximately(ground, level().CurrentGroundY)) return;

  level().ExitingBlockBecauseOfTransition(block);
  // `ChangeGroundYPos` takes a difference, not a height. The path builder reads `CurrentGroundY`
  // afterwards, so it must follow this call to get the new value.
  level().ChangeGroundYPos(ground - level().CurrentGroundY, level().CurrentSiteTemplate->cameraMaxHeight);
  if (PathSliceBuilder::Instance) PathSliceBuilder::Instance->ResetToNewYHeight(level().CurrentGroundY);
  MainController->EnableShadow(Position());
}

void BasicRunnerController::HandleZipline(const LevelTrigger& trigger) {
  // While the runner is leaving a zipline, its trigger must not catch the runner again.
  if (exitingZipline || IsIn(State::Lifting)) return;
  // Stored before the change of state, so that the zipline is known when the new state begins. If
  // no parent is a zipline, the field is left empty and the state stays as it was.
  activeZipline = trigger.getComponentInParents<Zipline>();
  if (!activeZipline) return;
  // The quick entry is for runners who come from another state than those listed, for example out
  // of a jump.
  if (!IsIn(State::Running, State::Sliding, State::Rolling, State::Zipline)) ziplineQuickEnter = true;
  ChangeMovementState(State::Zipline);
}

// --- the finish line

static void showOutcome(engine::Animator& animator, bool qualified) {
  animator.setBool(RunnerAnimatorIds::FinishId, true);
  animator.setInt(RunnerAnimatorIds::GoalType, qualified ? 0 : 1);  // cheering or defeated
}

// The player's finish ends the run for the level through `GameOver`. An opponent's finish only
// records a rank, ends its ghost recording and plays its finish sequence.
void BasicRunnerController::HandleFinishLine() {
  // Each runner is ranked once, however often it touches a finish trigger.
  if (goalReached) return;
  const bool isPlayer = MainController->characterType == CharacterType::Player;
  if (isPlayer) {
    level().raceRanking->GoalReached(PlayerProgressModule::instance()->customization->value.DisplayName(), true);
    GameOver();
  } else {
    const engine::Ref<NameTag> tag = getComponentInChildren<NameTag>(true);
    level().raceRanking->GoalReached(tag ? tag->_GetName() : name(), false);
    if (ghostDataRecorder) ghostDataRecorder->endAt(level().runDurationMicros, Position());
    // Relies on `GoalReached` having listed this runner already. If three may qualify, the third
    // to arrive sees a count of 3 and passes, while the fourth sees 4 and does not.
    const bool qualified = std::ssize(level().raceRanking->GetGoalReachedPlayers()) <= CurrentRound::QualifyingCount();
    showOutcome(*GetAnimator(), qualified);
    level().startRoutine(level().PlayCharacterFinishSequence(this));
  }
  goalReached = true;
}

void BasicRunnerController::GameOver() {
  level().RunEnded(Analytics::GAME_RESULT::multiplayer_win);
  // Asked only after the level has ended the run. The answer decides on both the sound and the
  // pose.
  const bool qualified = RaceModule::Instance()->IsQualify();
  if (qualified)
    AudioSystem::instance->playBackgroundMusic(BackgroundMusic::Win_Loop);
  else
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Multiplayer_Fail, true);
  showOutcome(*GetAnimator(), qualified);
  level().multiplayerController->CheckQualification();
  if (ghostDataRecorder) level().MainCharacterController_->SaveGhostData();
  if (MainController->gadgetSystem) MainController->gadgetSystem->DeactivateVFX();
  PlayFidget();
}

// --- speed pads

void BasicRunnerController::OnSpeedTrigger(GLOBALTYPE type) {
  if (IsIn(State::Dead)) return;
  const bool up = type == GLOBALTYPE::SpeedUpTrigger;
  if (!up && type != GLOBALTYPE::SlowDownTrigger) {
    Log::WriteError("OnSpeedTrigger, Unhandled trigger type: " + engine::nameOf(type));
    return;
  }
  // The position goes into the ghost's data before the effect starts, in the list that fits the
  // kind of pad.
  record(*this, up ? &GhostDataRecorder::SpeedUp_PosZ : &GhostDataRecorder::SpeedDown_PosZ, Position().z);
  const Multiplayer& rules = *ResLoad::instance->multiplayer;
  // A new pad replaces the effect of the previous one instead of adding to it. Two routines at
  // once would overwrite each other's speed, lean and animation speed.
  SpeedTriggerHandle.kill();
  SpeedTriggerHandle = engine::Scheduler::shared().start(
      HandleSpeedTrigger(up ? rules.SpeedUpMultiplierAdd : rules.SpeedDownMultiplierAdd));
}

// Applies a speed pad: the change of speed fades out, while the model leans forward or back and straightens up again.
engine::Routine BasicRunnerController::HandleSpeedTrigger(float change) {
  const float duration = ResLoad::instance->multiplayer->SpeedChangerDuration;
  const bool up = change >= 0;
  const float targetXRotation = up ? -15 : 35, targetSpeed = up ? 2 : 0.5f;  // values for the model and its animation
  engine::Ref<EffectPlayer> speedLines;
  if (up && MainController->AllowCameraControl())
    speedLines = level().PlayEffect(
        EffectTemplates::Effect_SpeedLines_in_Space, Position(), transform(), {}, duration, false, true);
  level().PlayCharacterSound(
      up ? AudioEffectClips::SFX_SpeedPadUp : AudioEffectClips::SFX_SpeedPadDown, IsPlayerController, true);

  for (float elapsed = 0; elapsed < duration;) {
    const float before = elapsed / duration;
    // Clamped to the duration, so that the last step ends at a progress of exactly 1, where the
    // model stands upright again.
    elapsed = std::min(elapsed + MainBase::deltaTime, duration);
    const float progress = elapsed / duration;
    // Uses the mean of the progress before and after the frame, which keeps the distance gained
    // nearly independent of the frame rate. With a change of 0.5 and a frame from progress 0 to
    // 0.5, the mean is 0.25 and the modifier 1.375.
    LaneSpeedUpModifier = 1 + change * (1 - (before + progress) / 2);

    // Rises from 0 to 1 at half time and falls back to 0. At a progress of 0.25 it is 0.5, which
    // for a speed-up gives an animation speed of 1.5.
    const float lean = 1 - std::abs(2 * progress - 1);
    GetAnimator()->transform().setLocalEulerAngles(
        {engine::lerp(Settings->CharacterForwardRotation, targetXRotation, lean), 0, 0});
    GetAnimator()->setSpeed(engine::lerp(1, targetSpeed, lean));
    co_await engine::nextFrame;
  }
  // The effect is stopped only while it still follows this runner. With another target it is no
  // longer this routine's to end.
  if (speedLines && speedLines->FollowTarget == MyTransform) speedLines->Stop();
  // The last step used a mean just short of 1, so a small rest of the change is still in the
  // modifier.
  LaneSpeedUpModifier = 1;
}

// --- holes

void BasicRunnerController::HoleTriggerEvent(const RayHit& hit) {
  if (IgnoreHoles || IsIn(State::Lifting, State::WallRun, State::WallClimb, State::Dead)) return;
  // Kept even if the fall is postponed, because the later fall steers by these bounds and the
  // rescue spot is derived from them.
  currentHole = hit.collider->bounds();
  if (!PostponeFall()) DropDownIntoAbyss();
}

void BasicRunnerController::DropDownIntoAbyss() {
  dropDownRequested = false;
  // Copied before the change of state, which may alter the field. The routine below needs the
  // value from before the fall.
  const bool wasLifted = DropFromRoto;
  ChangeMovementState(State::FreeFalling);
  if (!IsIn(State::FreeFalling)) return;  // a pending jump has prevented the fall
  ControlState = CONTROLSTATE::NoControl;
  // Ends the routines of an earlier fall before their handles are overwritten, so that two falls
  // never move the runner together.
  KillFallRoutines();
  SlowDownHandle = engine::Scheduler::shared().start(SlowDown());
  DropToMistHandle = engine::Scheduler::shared().start(DroppingIntoMist(wasLifted));
}

engine::Routine BasicRunnerController::DroppingIntoMist(bool wasLifted) {
  MainController->DisableShadow();
  Vector3 currentPosition = Position();
  const float dropSpeed = Settings->DropSpeed * SpeedUpModifier();
  // The speed of an ordinary lane change: a lane width of 3 and a duration of 0.25 seconds give 12
  // units per second.
  const float sidewaysSpeed = LevelController::LaneWidth / Settings->LaneChangeDuration;
  float forwardSpeed = wasLifted ? Settings->LiftDroppingForwardSpeed
                                 : CurrentMovementSpeed() * Settings->FreeFallingForwardSpeedMultiplier;

  const double end = engine::Time::time() + Settings->RotoActivationDuration;
  // The test stands at the end, so the runner falls for at least one frame even if the duration is
  // 0.
  do {
    // Nothing in the loop sets the forward speed again, so from this moment on the runner drops
    // straight down.
    if (currentPosition.y < Settings->FallActivationHeight || WallCheckWhileDropping(currentHole.min.z))
      forwardSpeed = 0;
    currentPosition += Vector3{0, -dropSpeed, forwardSpeed} * MainBase::deltaTime;
    // A lane change may have ended beside the hole.
    currentPosition.x =
        engine::moveTowards(currentPosition.x, currentHole.center().x, sidewaysSpeed * MainBase::deltaTime);
    transform().setPosition(currentPosition);
    co_await engine::nextFrame;
    // Other code may have changed the state during the frame. The routine then leaves the runner
    // alone and calls no rescue.
    if (!IsIn(State::FreeFalling)) co_return;
  } while (engine::Time::time() < end);

  SetRotoActive({currentPosition.x, currentPosition.y, RescueSpotZ(currentPosition.z)});
  showAudience(LikesAsset::ActionType::FallInGap, IsPlayerController);
}

// Returns a z that keeps a distance from both ends of the hole.
float BasicRunnerController::RescueSpotZ(float z) const {
  // In a hole from z 100 to 110, a runner at 101 is moved to 104. If the hole ended at 103, the
  // step would overshoot it, so z stays at 101.
  if (z <= currentHole.center().z && z - 3 < currentHole.min.z && z + 3 < currentHole.max.z) z += 3;
  // Keeps 1 unit before the far end: in a hole that ends at 110, a z of 109.5 becomes 109.
  return std::min(z, currentHole.max.z - 1);
}

// Wakes the rescuer, places it and only then switches the runner to `Lifting`. Without a rescuer
// the runner remains in free fall.
void BasicRunnerController::SetRotoActive(const Vector3& initialPosition) {
  if (!RotoNPC) {
    Log::WriteError("Roto was not instantiated.");
    return;
  }
  RotoNPC->object().setActive(true);
  RotoNPC->ResetRoto(initialPosition, transform());
  ChangeMovementState(State::Lifting);
}

// --- hits

void BasicRunnerController::LiftingStateHit(const RayHit& hit) {
  // The state is asked only while it is the lifting one, because `CheckHit` goes to whichever
  // state is current.
  if (IsIn(State::Lifting)) CurrentBasicRunnerState().CheckHit(hit);
}

void BasicRunnerController::ClimbStateHit(const RayHit& hit) {
  if (IsIn(State::WallClimb)) CurrentBasicRunnerState().CheckHit(hit);
}

void BasicRunnerController::HeadOnCollision(engine::Ref<LaneObject>) {
  if (IsIn(State::Dead)) return;
  // A runner who hits something in the air may not start to glide afterwards.
  if (IsIn(State::Jumping, State::Dropping)) CanStartGlide = false;
  ForceStopAllMovement();
}

// Sends the runner back to the lane it came from.
void BasicRunnerController::SideCollision(engine::Ref<LaneObject> obstacle) {
  if (IsIn(State::Dead)) return;
  if (JumpInProgress || DropInProgress) CanStartGlide = false;
  // In the air, neither the movement nor the state is reset, so a jump goes on while the runner
  // returns to its lane.
  if (!IsInAir()) {
    ForceStopAllMovement();
    ChangeMovementState(State::Running);
  }
  // Starts after the stop above, which is meant for the old movement and not for the way back.
  ChangeLane(PreviousLane);
  MainController->SideCollision();
  // An obstacle at x -3 lies to the left of a runner at x -1. Equal positions count as a hit on
  // the right.
  GetAnimator()->setTrigger(
      obstacle->transform().position().x < Position().x ? SideCollisionLeftId : SideCollisionRightId);
  MainController->SetCapeTrigger("Pose");
}
