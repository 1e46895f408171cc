// The transitions between the states of a runner.
#include "engine/animation/Animator.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/states/BasicRunnerStateMachine.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <utility>

using ResourceNames::EffectTemplates;
using RunnerSupport::count;
using RunnerSupport::level;
using RunnerSupport::record;
using RunnerSupport::showAudience;
using State = MOVEMENTSTATE;

// Reports `Resuming` as long as there is no state machine, so callers can ask at any time.
State BasicRunnerController::MovementState() const {
  return movementSM ? movementSM->GetCurrentState() : State::Resuming;
}

// Requires an existing state machine with a current state; neither is checked.
BasicRunnerState& BasicRunnerController::CurrentBasicRunnerState() const { return *movementSM->CurrentState(); }

void BasicRunnerController::SetMovementState(State state) {
  // Comes first because `movementSM` is dereferenced right after it.
  InitStates();
  movementSM->SetCurrentState(state);
}

// --- changing the state

void BasicRunnerController::ChangeMovementState(State next) {
  // Kept for the error message, since the current state has changed by then.
  const State from = MovementState();
  // Without a state machine `from` is only the placeholder `Resuming`, so a first request for
  // `Resuming` must not be dismissed as a repetition.
  if ((movementSM && next == from) || !enabled()) return;
  // A dead runner ignores every request except those that bring it back into the run.
  if (from == State::Dead && next != State::Resuming && next != State::Running) return;

  // From here on `target` counts, which may differ from the request: a pending jump or a speed
  // boost can replace it.
  const State target = TargetOf(next);
  // clang-format off
  switch (target) {
    case State::Running:      ToRunning();      break;
    case State::Jumping:      ToJumping();      break;
    case State::Dropping:     ToDropping();     break;
    case State::Sliding:      ToSliding();      break;
    case State::QuickLanding: ToQuickLanding(); break;
    case State::Rolling:      ToRolling();      break;
    case State::FreeFalling:  ToFreeFalling();  break;
    case State::WallRun:      ToWallRun();      break;
    case State::WallClimb:    ToWallClimb();    break;
    case State::Resuming:     ToResuming();     break;
    case State::Lifting:      ToLifting();      break;
    case State::Zipline:      ToZipline();      break;
    case State::Stumble:      ToStumble();      break;
    case State::BounceLand:   ToBounceLand();   break;
    case State::Dead:         if (next == State::WallClimb) KnockDownBoosted(); break;  // cannot be requested directly
    default: break;
  }
  // clang-format on

  if (!IsIn(target) && !JumpRequestPending)
    Log::WriteError("Tried to change movement state " + engine::nameOf(from) + " to " + engine::nameOf(target) +
                    " but failed. " + Tools::getFullPath(MyTransform));
  // Reports the target, not the request, and only for the player's own runner.
  if (IsPlayerController && LevelController::instance) level().PlayerMovementStateChanged(target);
}

State BasicRunnerController::TargetOf(State request) const {
  // A pending jump has priority over every other request. But a jump that still has to wait does not prevent the
  // contact with a wall or a hole.
  const bool unavoidable = request == State::WallClimb || request == State::WallRun || request == State::FreeFalling;
  // With a jump pending on the ground, a request for `Running` becomes `Jumping` even if the jump
  // still has to wait; `ToJumping` then just keeps it pending. A request for `WallClimb` gives way
  // only if the jump can start now. During a drop or jump nothing is replaced, so that landings
  // can go through.
  if (JumpRequestPending && !DropInProgress && !JumpInProgress && (CanJumpNow() || !unavoidable)) return State::Jumping;

  const bool boosted = SpeedBoostModifier > 1.05f;
  // At a boost of 1.2 a runner on the ground is knocked down by the wall, while one that is
  // jumping or free falling climbs it.
  if (request == State::WallClimb && boosted && !IsIn(State::Jumping, State::FreeFalling)) return State::Dead;
  return request;
}

// --- the next state after one has ended; a pending jump always has priority

void BasicRunnerController::OnSlidingStateExit() {
  ChangeMovementState(JumpRequestPending ? State::Jumping : State::Running);
}

// In front of a wall, with neither a jump nor a slide pending, no change is requested here, so the
// roll is not followed by running into the wall.
void BasicRunnerController::OnRollingStateExit() {
  if (JumpRequestPending)
    ChangeMovementState(State::Jumping);
  else if (SlideRequestPending)
    ChangeMovementState(State::Sliding);
  else if (!OnWall)
    ChangeMovementState(State::Running);
}

void BasicRunnerController::OnQuickLandingStateExit() {
  // `ToQuickLanding` has dropped earlier jump requests, so one that is pending here was made
  // during the quick landing.
  ChangeMovementState(JumpRequestPending ? State::Jumping : State::Rolling);
}

void BasicRunnerController::OnStumbleStateExit() {
  ChangeMovementState(JumpRequestPending ? State::Jumping : State::Running);
}

void BasicRunnerController::OnJumpStateExit() {
  // Needs a fresh line cast, because `CheckHighGround` does not update the flag while the runner
  // rises.
  OnHighGround = static_cast<bool>(LinecastGround());
  // Jumps again straight from the ground, without asking for a landing in between.
  if (OnHighGround && JumpRequestPending) return ChangeMovementState(State::Jumping);
  LandingRequestPending = true;
  ChangeMovementState(OnHighGround ? State::Running : State::Dropping);
}

void BasicRunnerController::OnWallRunStateExit() {
  // Leaves before `WarpToCurrentLane`, whose lane change would compete with the sideways movement
  // of the jump.
  if (WallRunSideJumpRequestPending) return ChangeMovementState(State::Jumping);
  WarpToCurrentLane();
  OnHighGround = static_cast<bool>(LinecastGround());
  ChangeMovementState(ChoiceAfterWall());
}

void BasicRunnerController::OnWallClimbStateExit() {
  // `ChoiceAfterWall` reads this flag, so it has to be renewed before the choice is made.
  OnHighGround = static_cast<bool>(LinecastGround());
  SettleInLane();
  ChangeMovementState(ChoiceAfterWall());
}

void BasicRunnerController::OnZiplineStateExit() {
  ChangeMovementState(JumpRequestPending ? State::Jumping : State::Dropping);
}

void BasicRunnerController::OnLiftingStateExit() {
  // Unless the runner is to drop, it stays in `Lifting` until something else requests a change.
  if (DropFromRoto) ChangeMovementState(State::Dropping);
}

void BasicRunnerController::OnBounceLandStateExit() {
  SettleInLane();
  ChangeMovementState(JumpRequestPending ? State::Jumping : SlideRequestPending ? State::Sliding : State::Running);
  MainController->EnableShadow(Position());
}

State BasicRunnerController::ChoiceAfterWall() const {
  if (JumpRequestPending) return State::Jumping;
  // Without ground below, a height of up to 0.5 above the bottom layer still leads to `Running`:
  // with the layer at 0, 0.4 means running and 0.6 a drop.
  const bool aloft = !OnHighGround && Position().y > LevelController::GetLayerYPos(LAYER::Bottom) + 0.5f;
  return aloft ? State::Dropping : State::Running;
}

void BasicRunnerController::SettleInLane() {
  // Requesting a pending change again restarts its clock. `PerformLaneChange` takes the time of
  // the request as the start, so a request made long before would put the runner at the end of the
  // change at once. A pending change also must not be replaced by the closest lane.
  if (LaneChangeRequestPending)
    RequestLaneChange();
  else
    WarpToClosestLane();
}

// --- entering each state

void BasicRunnerController::SetOnGround(bool onGround) { GetAnimator()->setBool(OnGroundId, onGround); }

void BasicRunnerController::ToRunning() {
  // Moving to the closest lane would overwrite `RequestedLane`, so it is left out while a change
  // is pending.
  if (!LaneChangeRequestPending) WarpToClosestLane();
  nextJumpModifier = 1;
  CurrentJumpIndex = 0;
  SetMovementState(State::Running);
  DropInProgress = DropFromRoto = false;
  SetOnGround(true);
}

void BasicRunnerController::ToJumping() {
  // The state stays as it is and only the wish is noted. `ChangeMovementState` therefore does not
  // report an error while a jump is pending.
  if (!CanJumpNow()) {
    JumpRequestPending = true;
    return;
  }
  // A jump out of a drop keeps its index and so continues the series, while any other jump starts
  // a new one. The test has to come before the state is set.
  if (!IsIn(State::Dropping)) CurrentJumpIndex = 0;
  DropInProgress = DropFromRoto = false;
  SetMovementState(State::Jumping);
  JumpRequestPending = GlideInProgress = false;
  SetOnGround(false);
  MainController->SetCapeBool(OnGroundId, false);
}

void BasicRunnerController::ToDropping() {
  SetMovementState(State::Dropping);
  record(*this, &GhostDataRecorder::Drop_PosY, Position().y);
  // `CheckHighGround` and `DoLanding` are tied to this flag: without it, reaching the base ground
  // would not end the drop.
  DropInProgress = true;
  SetOnGround(false);
}

void BasicRunnerController::ToSliding() {
  SetMovementState(State::Sliding);
  record(*this, &GhostDataRecorder::Slide_PosY, Position().y);
  DropInProgress = SlideRequestPending = false;
  SetOnGround(true);
}

void BasicRunnerController::ToQuickLanding() {
  SetMovementState(State::QuickLanding);
  record(*this, &GhostDataRecorder::Quickland);
  // Counts as a drop, so that touching the ground leads to `DoLanding`, which goes on to
  // `Rolling`.
  DropInProgress = true;
  StumbleRequestPending = JumpRequestPending = false;
  SetOnGround(false);
}

void BasicRunnerController::ToRolling() {
  CurrentJumpIndex = 0;
  DropInProgress = DropFromRoto = false;
  SetMovementState(State::Rolling);
  record(*this, &GhostDataRecorder::Roll_PosY, Position().y);
  SetOnGround(true);
}

void BasicRunnerController::ToFreeFalling() {
  // A runner that comes from `Lifting` gets no trigger for the start of a fall.
  if (!IsIn(State::Lifting)) {
    GetAnimator()->setTrigger(DropId);
    MainController->SetCapeTrigger(DropId);
  }
  record(*this, &GhostDataRecorder::Drop_PosY, Position().y);
  SetMovementState(State::FreeFalling);
  // Reset only now, because the previous state may have switched to running when it ended.
  WallSideJumpInProgress = false;
  // The interruption makes `LaneChangeProgressCheck` end a running lane change at its next call,
  // wherever the runner is, and leaves `PreviousLane` unchanged.
  LaneChangeInterruptionPending = DropInProgress = true;
  SetOnGround(false);
  MainController->SetCapeBool(OnGroundId, false);
}

void BasicRunnerController::ToWallRun() {
  SetMovementState(State::WallRun);
  DropInProgress = JumpInProgress = StumbleRequestPending = false;
  SetOnGround(false);
}

void BasicRunnerController::ToWallClimb() {
  // A moving wall can catch a runner who has just got past its edge. One wall pays likes only once.
  const float z = Position().z;
  // The exchange stores the new place at every climb, even if the wall is not new. If a lane piece
  // were 4 long, contacts at z 50 and 51.5 would count as one wall, and 50 and 53 as two.
  const bool isNewWall = std::abs(z - std::exchange(lastWallZ, z)) > Gval::LanePieceLength / 2;
  // Only a runner on its feet or sliding along the ground bumps into the wall; the feedback for a
  // collision is left out after a jump or fall.
  if (IsIn(State::Running, State::Sliding, State::Rolling)) {
    SmartFollower::SetSignal(SmartFollower::SignalType::ShakeMinor, IsPlayerController);
    level().PlayCollisionSound(IsPlayerController);
    level().PlayEffect(EffectTemplates::Character_Hit, Position());
    if (isNewWall) showAudience(LikesAsset::ActionType::Collision, IsPlayerController);
  }
  // Has to be read before `SetOnGround(false)` at the end, which would make every climb look like
  // a jump against the wall.
  const bool jumpedAgainstIt = !GetAnimator()->getBool(OnGroundId);
  if (isNewWall && jumpedAgainstIt) showAudience(LikesAsset::ActionType::JumpClimb, IsPlayerController);
  KillFallRoutines();
  WallSideJumpInProgress = false;
  SetMovementState(State::WallClimb);
  DropInProgress = JumpInProgress = StumbleRequestPending = DropFromRoto = false;
  CurrentJumpIndex = 0;
  SetOnGround(false);
}

void BasicRunnerController::ToResuming() {
  SetMovementState(State::Resuming);
  SetOnGround(true);
}

void BasicRunnerController::ToLifting() {
  StumbleRequestPending = WallSideJumpInProgress = false;
  ForceStopAllMovement();  // not `CancelJump`, which would move the runner from the waiting drone up to the ground
  const Character hero = level().MainCharacterController_->currentCharacter;
  // A default value means that there is no sound for this character, and nothing is played.
  if (const auto cry = ResLoad::instance->characterInfoAsset->GetCharacterFallAudio(hero); cry != decltype(cry){})
    level().PlayCharacterSound(cry, IsPlayerController);
  DropInProgress = false;
  SetMovementState(State::Lifting);
  SetOnGround(false);
  KillFallRoutines();
}

void BasicRunnerController::ToZipline() {
  StumbleRequestPending = false;
  SetMovementState(State::Zipline);
  DropInProgress = false;
  SetOnGround(false);
}

void BasicRunnerController::ToStumble() {
  // The jump is dropped on entry, so `OnStumbleStateExit` jumps only if a new request came during
  // the stumble.
  DropInProgress = JumpRequestPending = false;
  SetOnGround(true);
  SetMovementState(State::Stumble);
  level().PlayEffect(EffectTemplates::Effect_Landing_Cloud, Position());
}

void BasicRunnerController::ToBounceLand() {
  DropInProgress = false;
  SetOnGround(true);
  SetMovementState(State::BounceLand);
}

// --- knockdowns

void BasicRunnerController::KnockDownBoosted() {
  ThrowBack();
  FallDead();
  level().PlayCollisionKonckdownSound(IsPlayerController);
  StumbleRequestPending = false;
  CurrentJumpIndex = 0;
}

void BasicRunnerController::TriggerKnockdown() {
  ThrowBack();
  Movement.y = 0;  // DeadState lowers a runner that was hit in the air
  FallDead();
  // This way to `Dead` bypasses `ChangeMovementState`, so the level has to be told here. For
  // `KnockDownBoosted`, `ChangeMovementState` does it.
  if (IsPlayerController) level().PlayerMovementStateChanged(State::Dead);
}

void BasicRunnerController::ThrowBack() {
  level().StopAllSkills(IsPlayerController);  // first, because the end of a boost resets the camera signal
  // Ends the boost for `TargetOf` as well; otherwise the next contact with a wall on the ground
  // would be another knockdown.
  SpeedBoostModifier = 1;
  WallSideJumpInProgress = false;
  level().FlyCharacter(transform(), IsPlayerController, CollisionAnimType::Col_Boost_Basic, false);
  SmartFollower::SetSignal(SmartFollower::SignalType::ShakeStrong, IsPlayerController);
  level().PlayEffect(EffectTemplates::Effect_Character_Collide_Puff, Position() + engine::Vector3::up);
  level().PlayCollisionSound(IsPlayerController);
  showAudience(LikesAsset::ActionType::SpeedUpCollision, IsPlayerController);
}

void BasicRunnerController::FallDead() {
  KillFallRoutines();  // the runner may be falling into a hole, and the drone must not fetch it now
  SetMovementState(State::Dead);
  // Has to come before the next line, or the trigger for the collision would be reset too.
  GetAnimator()->resetTriggers();
  GetAnimator()->setTrigger(BoostCollisionId);
  // Neither a landing nor the end of a jump may follow, as both could request another state.
  DropInProgress = JumpInProgress = false;
  SetOnGround(true);
  count(RUNTIMESTAT::Collisions, IsPlayerController);
}
