/*
 * Moves the runner along a height curve whose progress runs from 0 to 1 over a duration calculated
 * at take-off. Each start sets height, distance and curve on the runner, then resets the progress,
 * and only after that sets the jump animation, because the reset clears the animator's triggers.
 * Each tick adds the change in height to the shared `Movement` and uses stamina. At full progress
 * the state hands over to the runner. A double jump restarts the same process in mid-air.
 */
#include "game/runner/states/JumpState.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/states/StatePhases.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <utility>

using engine::Vector3;
using ResourceNames::EffectTemplates;
using RunnerSupport::level;
using RunnerSupport::probe;
using RunnerSupport::record;
using RunnerSupport::showAudience;

namespace {
constexpr float plainJumpModifier = 1.001f;  // largest modifier of a normal jump
}

void JumpState::OnStateEnter() {
  runner.JumpInProgress = true;
  // The request is used up here, so the next jump is a normal one unless it is set again.
  wallRunSideJump = std::exchange(runner.WallRunSideJumpRequestPending, false);
  if (wallRunSideJump)
    StartWallRunSideJump();
  else
    StartJump();
}

void JumpState::RequestJump() {
  // The index is raised before `StartJump` runs, which therefore sees 1 and picks the double jump.
  if (runner.CurrentJumpIndex++ == 0) StartJump();
}

void JumpState::StartJump() {
  const float modifier = std::exchange(runner.nextJumpModifier, 1);
  if (runner.CurrentJumpIndex == 1)
    SetDoubleJump();
  else
    SetArc(settings().JumpHeight, settings().JumpDistance, settings().JumpCurve);
  // The length grows with the speed of the run, so that a jump always takes the same time.
  const float stretch = 1 + runner.SpeedIncreased() / settings().MovementSpeed;
  // Scales the arc just stored. With a modifier of 2 and a stretch of 1.5, a height of 2 becomes 4
  // and a distance of 6 becomes 18. The stretch leaves the height alone.
  SetArc(runner.jumpHeight * modifier,
      runner.jumpDistance * modifier * stretch,
      modifier > plainJumpModifier ? settings().PogostickJumpCurve : *runner.jumpCurve);
  InitValues();
  // Must follow `InitValues`, which sets the start to the current position.
  runner.jumpStartPos.z += runner.Movement.z;
  ShowTakeOff(modifier);

  const Vector3 at = runner.Position();
  constexpr auto phase = engine::toInt(JumpPhase::ModifiedJump);
  if (modifier > plainJumpModifier)
    record(runner, &GhostDataRecorder::JumpStateEvent_Pos_Modifier, phase, at.x, at.y, at.z, modifier);
  else
    record(runner, &GhostDataRecorder::JumpStateEvent_Pos, phase, at.x, at.y, at.z);
}

void JumpState::SetDoubleJump() {
  SetArc(settings().DoubleJumpHeight, settings().DoubleJumpDistance, settings().DoubleJumpCurve);
  level().PlayEffect(EffectTemplates::Effect_Double_Jump, runner.Position() + Vector3::forward * 2.5f);
  level().PlayDoubleJumpAndTrampolineSound(isPlayer());
  showAudience(LikesAsset::ActionType::DoubleJump, isPlayer());
}

void JumpState::StartWallRunSideJump() {
  runner.WallSideJumpInProgress = true;
  const float wallJumpDirection = -runner.wallRunDirection;
  runner.WallSideJumpXMovement = wallJumpDirection * settings().WallRunSideJumpSpeed;
  SetArc(static_cast<float>(settings().WallRunSideJumpHeight),
      static_cast<float>(settings().WallRunSideJumpDistance),
      settings().WallRunSideJumpCurve);
  InitValues();
  const Vector3 at = runner.Position();
  record(runner, &GhostDataRecorder::JumpStateEvent_Pos, engine::toInt(JumpPhase::WallRunJump), at.x, at.y, at.z);
  animator().setBool(wallRunJumpID, true);
}

// Keeps only the address of the curve, so the curve must outlive the jump.
void JumpState::SetArc(float height, float distance, const engine::Curve& curve) {
  runner.jumpHeight = height;
  runner.jumpDistance = distance;
  runner.jumpCurve = &curve;
}

void JumpState::InitValues() {
  runner.jumpStartPos = runner.Position();
  runner.jumpIsLanding = false;
  // Calculated from the base speed, so a slow runner jumps less far and a boosted one further, in the same time.
  jumpDuration = runner.jumpDistance / runner.BaseMovementSpeed();
  // A double jump also begins at 0, so its height counts from the point where it starts in the
  // air.
  jumpProgress = jumpPreviousHeight = 0;
  InProgress = true;
  animator().resetTriggers();
  animator().setBool(OnGroundId, false);
}

void JumpState::ShowTakeOff(float modifier) const {
  if (modifier > 2.5f && runner.MainController->AllowCameraControl()) {
    level().PlayEffect(EffectTemplates::Effect_SpeedLines_in_Space, runner.Position(), runner.transform(), {}, 1);
    level().PlayDoubleJumpAndTrampolineSound(isPlayer());
  }
  level().PlayCharacterSound(AudioEffectClips::Character_Jump, isPlayer());

  constexpr float styles[] = {2, 2, 3, 3, 1, 1, 1, 1, 1, 1};
  animator().setFloat(JumpTypeIndexID, styles[engine::Random::range(0, 10)]);
  if (runner.WallRunBasicJumpInProgress && runner.CurrentJumpIndex == 0)
    animator().setBool(wallRunJumpID, true);
  else
    animator().setTrigger(JumpId);
  runner.MainController->SetCapeTrigger(JumpId);
}

void JumpState::Tick() {
  if (wallRunSideJump)
    WallRunSideJump();
  else
    Jump();
  useStamina();
  if (jumpProgress >= 1) ReturnFromJumpState();
}

void JumpState::ReturnFromJumpState() {
  FinishJump();
  runner.OnJumpStateExit();
}

void JumpState::WallRunSideJump() {
  // Set before `Jump`, which uses the forward step for the angle.
  runner.Movement.z = stepOf(settings().WallRunSideForwardSpeed);
  Jump();
}

void JumpState::Jump() {
  if (runner.WallSideJumpInProgress) runner.DriftSideways();
  Vector3& step = runner.Movement;
  jumpProgress += phaseProgress(runner.StepTime(), jumpDuration);
  const float jumpCurrentHeight = runner.jumpHeight * runner.jumpCurve->evaluate(jumpProgress);
  // Only the difference to the previous height is added. At a jump height of 4, a curve going from
  // 0.5 to 0.6 gives 0.4 m.
  step.y += jumpCurrentHeight - std::exchange(jumpPreviousHeight, jumpCurrentHeight);
  runner.JumpAngle = step.z < 0.001f ? 90 : std::atan2(step.y, step.z) * engine::radiansToDegrees;

  // The previous height has already moved on, so the rise lost under a ceiling is not made up
  // later.
  if (step.y > 0 && LinecastUp()) step.y = 0;
  if (step.y <= 0) runner.jumpIsLanding = true;
}

// Checks the stretch from 0.8 to 1.7 m above the body centre, 1 m ahead of it.
bool JumpState::LinecastUp() const {
  return static_cast<bool>(
      probe(runner.BodyCenter() + Vector3{0, 0.8f, 1}, Vector3::up * 0.9f, Gval::LayerMask_Ground));
}

// `WallSideJumpInProgress` is not cleared here, and while it is set `DroppingState` goes on with
// the sideways drift.
void JumpState::OnStateExit() {
  animator().setBool(wallRunJumpID, false);
  runner.WallRunBasicJumpInProgress = runner.JumpInProgress = false;
  FinishJump();
}
