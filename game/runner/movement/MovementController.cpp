/*
 * Sets a lane runner up and moves it by force, either down to the ground or into another lane. The
 * order of setup matters: onCreate finds the main character controller, InitSettings supplies the
 * settings, and only then can Init use both to fetch the animator and tilt the body. The forced
 * moves share one pattern: they stop the current movement, then place the body at once or let it
 * glide to the target. States and the stopping itself are left to the derived classes.
 */
#include "game/runner/movement/MovementController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/CharacterModelAsset.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/drone/RotoNPC.hpp"
#include "game/runner/movement/BasicRunnerSettings.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"

COMPONENT(MovementController, MovingObject);

using engine::RayHit;
using engine::Vector3;
using RunnerSupport::probe;
using RunnerSupport::runRecord;

namespace {
constexpr float shortestTransition = 0.01f;  // seconds; a shorter transition is done immediately
}

void MovementController::onCreate() {
  MovingObject::onCreate();
  SetActiveCollider(StandCollider);
  CollisionMask =
      Gval::LayerMask_AllObstacles | Gval::LayerMask_Collectable | Gval::LayerMask_Ramp | Gval::LayerMask_Trigger;
  SurroundMask = Gval::LayerMask_Collectable | Gval::LayerMask_Ground;
  MainController = getComponentInChildren<MainCharacterController>();
}

void MovementController::onStart() { AdjustCameraToCurrentLane(); }

void MovementController::InitSettings(const MovementSettings& settings) {
  MovingObject::InitSettings(settings);
  // Keeps the address, not a copy, so the settings must outlive this controller, and later changes
  // to them take effect here.
  TransitionSettings = &settings;
}

void MovementController::Init(float) {
  const auto& model = ResLoad::instance->GetCharacterInfo(MainController->currentCharacter).characterModelAsset;
  if (model && model->customHitAnim) MainController->OverrideAnim("Super_Brinmo_Hit", model->customHitAnim);

  MyAnimator = GetAnimator();
  SetForwardRotation();
  MyAnimator->setBool(OnGroundId, true);
  ResetState();

  // Only a character with an autopilot creates its own drone, and only if none is set, so a
  // repeated Init reuses the first one. Without either, RotoNPC stays null.
  if (!rotoTransform && getComponent<AutopilotController>()) rotoTransform = LevelController::InstantiateRotoNPC();
  RotoNPC = rotoTransform ? rotoTransform->getComponent<::RotoNPC>() : nullptr;
  if (RotoNPC) RotoNPC->Init();
}

void MovementController::EnableController(float initDistance) {
  setEnabled(true);
  Init(initDistance);
}

void MovementController::DisableController() { setEnabled(false); }

engine::Ref<engine::Animator> MovementController::GetAnimator() const { return MainController->MyAnimator; }

void MovementController::SetForwardRotation() {
  // Sets all three angles, so any turn about y or z is lost too.
  transform().setEulerAngles({TransitionSettings->CharacterForwardRotation, 0, 0});
}

void MovementController::SetDefaultMovementState() { ChangeMovementState(MOVEMENTSTATE::Running); }

void MovementController::SetHighJumpStatus(bool enabled) {
  if (const engine::Ref<engine::Animator> animator = GetAnimator()) {
    animator->resetTriggers();
    animator->setBool(HasHighJumpId, enabled);
  }
  // Outside the test above: the cape gets the flag even if there is no animator.
  MainController->SetCapeBool(HasHighJumpId, enabled);
}

void MovementController::AdjustCameraToLane(std::int32_t lane) {
  if (CameraController::instance) CameraController::instance->MoveCameraToLane(lane, MainController);
}

void MovementController::CancelJump(float transitionDuration, bool setDefaultMovementState, bool died) {
  // The animator's ground flag decides whether the character is in the air. It is set again below,
  // so a second call returns here.
  if (GetAnimator()->getBool(OnGroundId)) return;
  ForceStopAllMovement();
  GetAnimator()->setBool(OnGroundId, true);
  MainController->SetCapeBool(OnGroundId, true);

  Vector3 ground = Position();
  ground.y = LevelController::GetGroundYPos();
  // Looks downwards from 0.3 metres behind the centre. The higher of track and hit wins: with the
  // track at 0, an object at 1.5 gives 1.5, a hit at -3 gives 0, and no hit leaves the track
  // level.
  if (const RayHit below = probe(GetCenterInWorld() - Vector3::forward * 0.3f, {0, -20, 0}, Gval::LayerMask_Ground))
    ground.y = std::max(ground.y, below.point.y);

  if (transitionDuration <= shortestTransition) {
    SetY(ground.y);
    if (setDefaultMovementState) SetDefaultMovementState();
    return;
  }
  // A character that died in multiplayer is not moved, but the change of state below still applies
  // to it if requested.
  if (!died || runRecord().PlayMode() != PLAYMODE::multiplayer)
    GameUtil::TransitionToPosition(transform(), ground, transitionDuration);
  // Waits as long as the transition takes, so that running does not begin before the body is down.
  if (setDefaultMovementState) callDelayed(transitionDuration, [this] { SetDefaultMovementState(); });
}

void MovementController::WarpToLane(std::int32_t targetLane, float transitionDuration) {
  Vector3 target = Position();
  target.x = LevelController::GetLaneXPos(targetLane, 1);
  // Both conditions are needed: during a lane change CurrentLane may already be the target while x
  // is still on the way, and then the warp must go ahead.
  if (targetLane == CurrentLane && engine::approximately(Position().x, target.x)) return;
  if (LevelController::IsLaneOutOfBounds(targetLane)) {
    Log::WriteError("WarpToLane out of bounds " + std::to_string(targetLane));
    return;
  }
  // Comes after the checks, so a refused warp leaves states and movement untouched.
  InitStates();
  ForceStopAllMovement();
  // Making all three equal leaves no lane change to finish or to go back from.
  PreviousLane = CurrentLane = RequestedLane = targetLane;
  if (transitionDuration <= shortestTransition)
    SetX(target.x);
  else
    GameUtil::TransitionToPosition(transform(), target, transitionDuration);
}

bool MovementController::LinecastUp() const {
  // The direction serves as an offset of one metre towards the new lane: from x = 2 while moving
  // left, the check starts at x = 1, given a collider centred on x. With direction 0 it stays in
  // line with the body.
  const Vector3 from = Position() + StandCollider->center() + Vector3{laneChangeDirection, 1, 0.7f};
  return static_cast<bool>(probe(from, Vector3::up, Gval::LayerMask_Ground));
}

std::string MovementController::GetStateDebug(std::string text) const {
  // The text arrives by value and is extended, so a caller can pass its own beginning.
  text += IsOnRamp ? "IsOnRamp: True" : "IsOnRamp: False";
  if (IsOnRamp)
    text += " rampHeight: " + std::to_string(rampHeight) + " rampEnterPosZ: " + std::to_string(rampEnterPosZ) +
            " rampDirection " + RunnerSupport::vectorText(rampDirection);
  return text;
}
