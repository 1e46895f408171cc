/*
 * Turns the swipes of one runner into changes of state, and prepares, pauses and ends its run. A
 * swipe first has to pass the check for input control. The matching request then changes the state
 * at once, hands the wish to the current state object, or leaves a pending flag for later. Those
 * flags and the `…InProgress` flags are shared with the states. `onCreate` supplies the settings,
 * and `Init` makes sure that the state machine exists before it resets the runner for a run.
 */
#include "game/runner/movement/BasicRunnerController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/input/InputActions.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/states/BasicRunnerStateMachine.hpp"
#include "game/runner/states/LiftingState.hpp"

COMPONENT(BasicRunnerController, MovementController);

using RunnerSupport::configs;
using RunnerSupport::count;
using RunnerSupport::level;
using RunnerSupport::runRecord;
using State = MOVEMENTSTATE;

// --- start, pause and end

BasicRunnerController::BasicRunnerController() = default;
// Defined here because the header only declares `BasicRunnerStateMachine`, and the `unique_ptr`
// needs the complete type to delete it.
BasicRunnerController::~BasicRunnerController() = default;

void BasicRunnerController::onCreate() {
  MovementController::onCreate();
  InitSettings(configs().BasicRunnerSettings);
  GroundCheckDif = Position() - GroundCheck->position();
}

void BasicRunnerController::onEnable() {
  if (LevelController::instance) PreviousLane = LevelController::GetClosestLane(Position().x);
}

void BasicRunnerController::InitSettings(const BasicRunnerSettings& settings) {
  MovementController::InitSettings(settings);
  // Keeps a pointer, not a copy, so `settings` has to be part of the asset that `tuning` holds.
  Settings = &settings;
  tuning = ResLoadBase::_instance->GeneralConfigs;
}

void BasicRunnerController::InitStates() {
  // A later run keeps the existing machine, and the states in it.
  if (movementSM) return;
  movementSM = std::make_unique<BasicRunnerStateMachine>();
  movementSM->Initialize(runRecord().PlayMode() == PLAYMODE::multiplayer ? State::Resuming : State::Running, *this);
}

void BasicRunnerController::Init(float initDistance) {
  // Read before the flags are cleared below. A jump that was only requested counts too.
  const bool wasInAir = JumpInProgress || JumpRequestPending;
  MovementController::Init(initDistance);
  rampCollider = nullptr;
  LaneWidth = configs().LaneWidth;

  const engine::Vector3 at = Position();
  // Up to half a lane from the middle of the track counts as lane 0. With lanes 3 m wide, x = 1.4
  // gives lane 0, while x = 1.6 is left to `GetClosestLane`.
  CurrentLane = std::abs(at.x) > LaneWidth / 2 ? LevelController::GetClosestLane(at.x) : 0;
  transform().setPosition(
      {LevelController::GetLaneXPos(CurrentLane, 1), LevelController::GetGroundYPos(), at.z + initDistance});

  if (wasInAir) ForceStopAllMovement();
  JumpInProgress = DropInProgress = false;
  AdjustCameraToLane(CurrentLane);
  if (IsOnRamp) ExitRamp(false);

  InitStates();
  ChangeMovementState(State::Resuming);
  // Comes after the change of state, so that flags set by leaving the old state are cleared as
  // well.
  ForgetLastRun();
  MainController->EnableShadow(Position());
}

// Resets everything that the last run may have left behind.
void BasicRunnerController::ForgetLastRun() {
  KillFallRoutines();
  fidgetRoutineHandle.kill();
  if (SpeedTriggerHandle.kill()) MyAnimator->transform().setLocalRotation({});
  MyAnimator->setSpeed(1);
  speedUpModifier = SpeedBoostModifier = LaneSpeedUpModifier = nextJumpModifier = 1;
  // Relies on `CurrentLane` being set already. With all three equal, no lane change is left open.
  PreviousLane = RequestedLane = CurrentLane;
  lastSideHit = nullptr;
  hasUsedSwipe = false;
  LaneChangeRequestPending = LaneChangeInProgress = LaneChangeOnRampInProgress = false;
  JumpRequestPending = SlideRequestPending = LandingRequestPending = false;
  DropInProgress = DropFromRoto = WallSideJumpInProgress = exitingZipline = false;
  isHaltAllMovement = goalReached = false;
  lastWallZ = 0;
  CheckOverlaps = true;  // a knock-down that ends the run switches it off
  // `Jump`, `Slide` and `Hold` do nothing until input control is given back.
  ControlState = CONTROLSTATE::NoControl;
}

void BasicRunnerController::DisableController() {
  MovementController::DisableController();
  ForceStopAllMovement();
}

void BasicRunnerController::Pause() {
  SlowDownHandle.pause();
  DropToMistHandle.pause();
}

void BasicRunnerController::Resume() {
  SlowDownHandle.resume();
  DropToMistHandle.resume();
}

void BasicRunnerController::KillFallRoutines() {
  SlowDownHandle.kill();
  DropToMistHandle.kill();
}

void BasicRunnerController::RunContinued() {
  MovementController::RunContinued();
  // A slow-down or fall left from before would otherwise go on in the continued run.
  KillFallRoutines();
  MainController->EnableShadow(Position());
}

void BasicRunnerController::ResumeRun() {
  MovementController::ResumeRun();
  if (MainController->characterType != CharacterType::Player) return;
  nextJumpModifier = 1;
  // Puts the runner into Resuming directly, so the change to Running starts from the same state
  // wherever the run had stopped.
  SetMovementState(State::Resuming);
  ChangeMovementState(State::Running);
  MainController->EnableShadow(Position());
}

void BasicRunnerController::TargetReached() {
  ForceStopAllMovement();
  // Movement control without input control: the runner keeps moving, but swipes are refused.
  ControlState = CONTROLSTATE::MovementControl;
  SlowDownHandle.kill();
  SlowDownHandle = engine::Scheduler::shared().start(SlowDown());
}

// Lowers the speed modifier from its present value to 0.3 within 0.3 s. Starting from 1, it is
// 0.65 after 0.15 s. The value is set before the end is tested, so the last step is applied too.
engine::Routine BasicRunnerController::SlowDown() {
  constexpr float seconds = 0.3f, slowest = 0.3f;
  const double start = engine::Time::time();
  const float from = speedUpModifier;
  for (;;) {
    const float progress = static_cast<float>(engine::Time::time() - start) / seconds;
    SetSpeedUpModifier(engine::lerp(from, slowest, progress));
    if (progress >= 1) co_return;
    co_await engine::nextFrame;
  }
}

void BasicRunnerController::PlayFidget() {
  fidgetRoutineHandle.kill();
  fidgetRoutineHandle = engine::Scheduler::shared().start(FidgetLoop());
}

engine::Routine BasicRunnerController::FidgetLoop() {
  for (;;) {
    co_await engine::seconds(engine::Random::range(2.0f, 5.0f));
    const int type = engine::Random::range(0, 3);
    // The type is set before the trigger, so that the animator already knows it when the trigger
    // fires.
    GetAnimator()->setFloat(FidgetTypeId, static_cast<float>(type));
    GetAnimator()->setTrigger(FidgetId);
    if (IsPlayerController && LevelController::instance && !level().IsTrophyRoadShown())
      level().PlayFidgetSound(true, type);
  }
}

// --- swipes and holds

void BasicRunnerController::Jump(float) {
  if (!HasControl(CONTROLSTATE::InputControl)) return;
  RequestJump();
  count(RUNTIMESTAT::CountJump, IsPlayerJump());
}

void BasicRunnerController::ForceJump(float jumpModifier) {
  ForceStopAllMovement();
  nextJumpModifier = jumpModifier;
  // Goes through `Jump`, so a runner without input control does not jump here either. `Jump`
  // ignores the distance.
  Jump(1000);
}

void BasicRunnerController::Slide(float) {
  // An exact comparison: climb control combined with anything besides input control does not count
  // as climbing here.
  const bool climbing = ControlState == (CONTROLSTATE::ClimbControl | CONTROLSTATE::InputControl);
  if (!HasControl(CONTROLSTATE::InputControl) || IsIn(State::FreeFalling) || climbing) return;

  // In the air a swipe down becomes a quick landing. Under the drone a drop in progress does not
  // count as such, and the swipe goes to the lifting state through `RequestSlide`. A swipe during
  // a slide is neither carried out nor counted.
  if (JumpInProgress || (DropInProgress && !IsIn(State::Lifting)))
    RequestQuickLandRoll();
  else if (!IsIn(State::Sliding))
    RequestSlide();
  else
    return;
  count(RUNTIMESTAT::CountSlide, IsPlayerJump());
}

bool BasicRunnerController::Hold() {
  if (!HasControl(CONTROLSTATE::InputControl) || !InputActions::instance->ProcessHolds) return false;
  if (!JumpInProgress && !DropInProgress) return GlideInProgress = false;
  // Refuses to glide while the jump still rises. An angle of 20 is refused, while at -10 the jump
  // is ended, the runner drops and the glide begins.
  if (!CanStartGlide || (JumpInProgress && JumpAngle > 0)) return false;

  if (JumpInProgress) {
    StopJump();
    ChangeMovementState(State::Dropping);
  }
  GetAnimator()->setTrigger(GlideID);
  MainController->SetCapeTrigger(GlideID);
  MainController->lastSwipeType = SWIPETYPE::Hold;
  return GlideInProgress = true;
}

// --- requests

void BasicRunnerController::RequestJump() {
  if (IsIn(State::WallRun, State::Stumble)) JumpRequestPending = true;
  // These states decide for themselves what a jump means. Dropping is among them only while
  // `CurrentJumpIndex` is 0, before a double jump has been used.
  if (IsIn(State::WallRun, State::Stumble, State::Lifting, State::WallClimb, State::Jumping) ||
      (IsIn(State::Dropping) && CurrentJumpIndex <= 0))
    return CurrentBasicRunnerState().RequestJump();

  JumpRequestPending = true;
  SlideRequestPending = false;  // cleared first, because a roll that ends here would start the slide
  // In the air only the pending flag remains, to be used later.
  if (!DropInProgress && !JumpInProgress) ChangeMovementState(State::Jumping);
  ForgetSwipeToSide();
  if (CanStartGlide) MainController->HandleTapEnd();
}

// The next swipe replaces a lane change that has not begun. The way back to the middle of the lane remains to be done.
void BasicRunnerController::ForgetSwipeToSide() {
  if (RequestedLane != CurrentLane) LaneChangeRequestPending = false;
}

void BasicRunnerController::RequestSlide() {
  ForgetSwipeToSide();
  JumpRequestPending = false;
  // A roll is not cut short: the slide waits in its flag until the roll ends. Wall run and lifting
  // have their own answer to the swipe.
  if (IsIn(State::Rolling))
    SlideRequestPending = true;
  else if (IsIn(State::WallRun, State::Lifting))
    CurrentBasicRunnerState().RequestSlide();
  else
    ChangeMovementState(State::Sliding);
}

void BasicRunnerController::RequestQuickLandRoll() {
  ForgetSwipeToSide();
  JumpRequestPending = false;
  ChangeMovementState(State::QuickLanding);
}

void BasicRunnerController::StopJump() {
  // Only the request is dropped. `JumpInProgress` stays as it is, so `Hold` changes the state
  // itself and `Init` clears the flag.
  JumpRequestPending = false;
  MainController->HandleTapEnd();
}

void BasicRunnerController::StopSlide() {
  // The check is needed because the exit method is called on whichever state is current.
  if (IsIn(State::Sliding)) CurrentBasicRunnerState().OnStateExit();
}

void BasicRunnerController::StopLangeChange() {
  // Only leaves a note: a lane change in progress is not ended here.
  LaneChangeInterruptionPending = true;
  LaneChangeRequestPending = false;
}

void BasicRunnerController::ForceStopAllMovement() {
  StopLangeChange();
  StopJump();
  StopSlide();
}

bool BasicRunnerController::IsPlayerJump() const {
  return IsPlayerController || MainController->characterType == CharacterType::Player;
}

bool BasicRunnerController::IsInAir() const {
  // Being above the ground level counts as air unless the runner stands on an object. At 2 m over
  // the ground, `OnHighGround` decides.
  return JumpInProgress || DropInProgress || (!OnHighGround && Position().y > LevelController::GetGroundYPos());
}

// A runner on the ground gets false, because this asks about a swipe down in the air.
bool BasicRunnerController::CanSlideNow() const { return IsInAir() && !IsIn(State::Sliding, State::QuickLanding); }

bool BasicRunnerController::IsHoveringUnderDrone() const {
  // The cast is valid only because the state is tested first.
  return IsIn(State::Lifting) && static_cast<const LiftingState&>(CurrentBasicRunnerState()).IsHovering();
}
