// The runner's own steps of a frame: update of the state, check for a wall ahead, check for the ground below.
#include "engine/animation/Animator.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/states/BasicRunnerState.hpp"
#include "game/ui/race/UiCanvas_PauseMenu.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/TransformExtensions.hpp"

using engine::RayHit;
using engine::Vector3;
using ResourceNames::EffectTemplates;
using RunnerSupport::configs;
using RunnerSupport::hundredths;
using RunnerSupport::isFrontFace;
using RunnerSupport::isOnLayer;
using RunnerSupport::level;
using RunnerSupport::probe;
using RunnerSupport::record;
using RunnerSupport::tolerance;
using RunnerSupport::topOf;
using State = MOVEMENTSTATE;

namespace {

// Both per-frame entry points below stop on this, so neither the lane change, the state's ticks
// nor the correction of the height goes on while the menu is open or the run is ending.
bool statesStandStill() { return level().RunEnding || UiCanvas_PauseMenu::MenuActive; }

float baseGroundY() { return LevelController::GetLayerYPos(LAYER::Bottom); }

}  // namespace

// --- state update

void BasicRunnerController::ControllerUpdate() {
  // The test for `movementSM` has to come before `CurrentBasicRunnerState`, which dereferences it
  // unchecked.
  if (statesStandStill() || !movementSM) return;
  // Comes before `LaneChangeUpdate`, so that a correction requested here can begin in the same
  // step.
  if (ShouldKeepToLane()) CheckLanePosition();
  LaneChangeUpdate();
  CurrentBasicRunnerState().Tick();
}

// `CheckLanePosition` overwrites `CurrentLane` and, through `GlideToLane`, `RequestedLane`. While
// a change is pending or under way, that would replace the lane the player has asked for.
bool BasicRunnerController::ShouldKeepToLane() const {
  return HasControl(CONTROLSTATE::InputControl) && !LaneChangeInProgress && !LaneChangeRequestPending &&
         !WallSideJumpInProgress && !level().RotatingWithJunction &&
         !IsIn(State::WallRun, State::WallClimb, State::Lifting);
}

void BasicRunnerController::ControllerLateCheck() {
  if (statesStandStill() || !movementSM) return;
  RunnerSupport::recordFooting(*this);
  CurrentBasicRunnerState().LateTick();
  if (!HasControl(CONTROLSTATE::MovementControl) || IsIn(State::FreeFalling, State::Lifting, State::Stumble)) return;

  // Only a runner more than 0.1 below the base ground is put back: with the ground at 0, a height
  // of -0.05 stays and -0.15 becomes 0. A fall that `PostponeFall` is holding back is left alone
  // too.
  if (Position().y > baseGroundY() - 0.1f || dropDownRequested) return;
  SetY(baseGroundY());
  CurrentLayer = LAYER::Bottom;
  if (DropInProgress) DoLanding();
}

// --- the wall ahead

void BasicRunnerController::CheckWallHit() {
  // This return leaves `OnWall` at its value from the last full check.
  if (Position().y < Settings->FallActivationHeight || IsIn(State::Lifting)) return;
  const RayHit wall = LinecastWall();
  OnWall = static_cast<bool>(wall);
  // Runs before the return below, so that `currSlidingObstacle` is also updated when there is no
  // wall ahead.
  CheckSlideUnderObstacle();
  if (!OnWall || IsOnRamp || IsIn(State::WallClimb) || !isFrontFace(wall)) return;

  // Stays null if the collider belongs to no `LaneObject`; such a wall is climbed.
  const engine::Ref<LaneObject> obstacle = wall.collider->getComponentInParents<LaneObject>();
  const bool spared = obstacle && obstacle->isIgnoreOnAirKnockdown && IsIn(State::FreeFalling, State::Jumping);
  // An obstacle that has just knocked the runner down does not do so twice in a row; the next
  // contact becomes a climb. `TargetOf` may still turn that climb into a knockdown during a speed
  // boost.
  if (obstacle && obstacle->isHitKnockdown && obstacle != currKnockdownObstacle && !spared) {
    TriggerKnockdown();
    currKnockdownObstacle = obstacle;
  } else {
    ChangeMovementState(State::WallClimb);
  }
}

// Remembering the obstacle shows the text once per obstacle and not in each step below it. The
// memory is cleared as soon as nothing is overhead.
void BasicRunnerController::CheckSlideUnderObstacle() {
  const engine::Ref<engine::Collider> overhead = IsSlideUnderObstacle().collider;
  if (overhead && overhead != currSlidingObstacle && IsPlayerController)
    level().ShowActionText(State::SlideOverObstacle);
  currSlidingObstacle = overhead;
}

// Returns obstacles only. Any other hit on the ground mask is taken for a ramp, which is entered
// here as a side effect, and the caller gets an empty hit. The line rises by 0.5 in a climb, stays
// level at the slide collider in a slide or roll, and otherwise falls from 0.5 above the body's
// centre to the height of the centre.
RayHit BasicRunnerController::LinecastWall() {
  Vector3 from = BodyCenter();
  Vector3 reach{0, 0, ClimbCheckDistance};
  if (IsIn(State::WallClimb)) {
    reach.y = 0.5f;
  } else if (IsIn(State::Sliding, State::Rolling)) {
    from = Position() + SlideCollider->center();
  } else {
    from.y += 0.5f;
    reach.y = -0.5f;
  }
  const RayHit hit = probe(from, reach, Gval::LayerMask_Ground);
  if (isOnLayer(hit, Gval::layer_Obstacle)) return hit;

  if (hit && !IsOnRamp) {
    if (IsIn(State::WallClimb)) ChangeMovementState(State::Running);
    // `IsStillOnRamp` and `CheckWallHitLaneChangeOnRamp` measure against this height, so it has to
    // belong to the ramp being entered.
    rampHeight = GameUtil::GetBoxColliderHeight(hit.collider);
    EnterRamp(hit);
    CheckRampMovement(hit);
  }
  return {};
}

RayHit BasicRunnerController::LineCastWallCheckOnObstacle() const {
  const RayHit hit = probe(BodyCenter() + Vector3::up * 0.5f, Vector3::forward, Gval::LayerMask_Obstacle);
  return std::abs(hundredths(hit.normal.z)) == 100 ? hit : RayHit{};
}

RayHit BasicRunnerController::IsSlideUnderObstacle() const {
  return IsIn(State::Sliding, State::Rolling) ? LineCastWallCheckOnObstacle() : RayHit{};
}

// The line runs at a height of -0.5, from 0.5 behind the feet to 0.9 ahead. With the feet at z 10
// it covers 9.5 to 10.9; if the hole starts at 10.2, a hit at 10.6 counts and one at 9.8 is still
// the edge behind the runner.
bool BasicRunnerController::WallCheckWhileDropping(float holeStartZ) const {
  const Vector3 feet = GroundCheck->position();
  const RayHit hit = probe({feet.x, -0.5f, feet.z - 0.5f}, {0, 0, 1.4f}, Gval::LayerMask_Ground);
  return hit && hit.point.z > holeStartZ;
}

// --- the ground below

Vector3 BasicRunnerController::BodyCenter() const { return Position() + StandCollider->center(); }

RayHit BasicRunnerController::LinecastGround() const {
  return engine::Physics::lineCast(BodyCenter(), GroundCheck->position(), Gval::LayerMask_Ground);
}

void BasicRunnerController::CheckHighGround() {
  const bool rising = IsIn(State::Jumping) && Movement.y > 0;
  if (rising || IsIn(State::FreeFalling, State::WallClimb, State::WallRun) ||
      !HasControl(CONTROLSTATE::MovementControl))
    return;

  // At the base ground there is nothing lower to look for, so the line cast is skipped and only a
  // drop still in progress has to be ended.
  if (const Vector3 at = Position(); at.y < baseGroundY() + tolerance) {
    if (!DropInProgress) return;
    LandToPos(at.x, baseGroundY(), at.z);
    return DoLanding();
  }

  // Saved before `OnHighGround` is overwritten, because `CheckLostFooting` needs the value of the
  // previous check to delay a fall at an edge.
  const bool wasHigh = OnHighGround;
  const RayHit ground = LinecastGround();
  OnHighGround = static_cast<bool>(ground);
  if (const engine::Ref<engine::SceneObject> shadow = MainController->Shadow)
    TransformExtensions::SetY(shadow->transform(), ground ? ground.point.y : LevelController::GetGroundYPos());

  if (OnHighGround)
    StandOn(ground);
  else if (DropInProgress)
    LandOnTouchedObstacles();
  else if (!JumpInProgress)
    CheckLostFooting(wasHigh);
}

void BasicRunnerController::StandOn(const RayHit& ground) {
  // Reaching high ground gives up the clearing of obstacles that `DoLanding` would otherwise do.
  destroyObstaclesOnLanding = false;
  CanStartGlide = true;
  const bool jumpsOn = JumpInProgress && !jumpIsLanding;  // the runner has only touched an edge while rising
  SetOnGround(!jumpsOn);
  MainController->SetCapeBool(OnGroundId, !jumpsOn);
  LandToPos(Position().x, ground.point.y, Position().z);
  if (IsIn(State::Lifting)) return;
  CurrentLayer = LevelController::GetLayer(ground.point.y);

  const bool inAir = (JumpInProgress || DropInProgress) && !IsIn(State::QuickLanding);
  // A hit point below the obstacle's top means that the line met it somewhere other than on its
  // top face. With a top of 2 and a hit at 1.5, the runner is raised.
  if (isOnLayer(ground, Gval::layer_Obstacle) && topOf(ground) > ground.point.y + tolerance)
    LandAtHeight(topOf(ground) + CharacterHeight());
  if (!inAir) return;

  if (DropFromRoto) {
    ChangeMovementState(State::BounceLand);
  } else if (StumbleRequestPending) {
    ChangeMovementState(State::Stumble);
  } else if (JumpRequestPending) {
    // The way through `Dropping` matters if the runner is still in `Jumping`, as a request for the
    // current state is ignored. `ToJumping` keeps the jump index when it comes from `Dropping`,
    // hence the reset here.
    CurrentJumpIndex = 0;
    ChangeMovementState(State::Dropping);
    ChangeMovementState(State::Jumping);
  } else if (!JumpInProgress) {
    ChangeMovementState(State::Running);
  } else if (jumpIsLanding) {
    ChangeMovementState(State::Dropping);
  }
}

// Lands on an obstacle that the sweep has hit. The line cast for the ground is too short to find it in a fast fall.
void BasicRunnerController::LandOnTouchedObstacles() {
  for (const RayHit& hit : Hits()) {
    if (!IsObstacleInLane(hit)) continue;
    // Compares with the height after this step: at 1.2 with a movement of -0.5 the runner would
    // reach 0.7, so a top of 1 catches it. `LandAtHeight` clears the movement, so a further hit
    // then moves the runner only if its top is higher.
    if (topOf(hit) > Position().y + Movement.y) LandAtHeight(topOf(hit));
    // Has to be set before `DoLanding`, which clears the obstacles ahead only when the runner is
    // not on high ground.
    OnHighGround = true;
    DoLanding();
  }
}

// Handles a runner that is neither jumping nor falling, but has no ground below it.
void BasicRunnerController::CheckLostFooting(bool wasHigh) {
  if (Movement.y > 0) return;
  if (IsOnRamp) {
    // `IsStillOnRamp` dereferences the collider, so the null test comes first. It also has to be
    // called before `IsRampGoingUp`: the other way round, a rising ramp would end the test early
    // and `LaneChangeOnRampInProgress` would never be set here.
    if (rampCollider && (IsStillOnRamp() || IsRampGoingUp())) return;
  } else {
    for (const RayHit& hit : Hits()) {
      if (!IsObstacleInLane(hit)) continue;
      if (topOf(hit) > Position().y + Movement.y) LandAtHeight(topOf(hit));
      // Touching an obstacle in the lane counts as footing even if its top is too low to lift the
      // runner.
      return;
    }
    if (Position().y <= baseGroundY() + 0.1f && !IsIn(State::Running)) {
      LandAtHeight(LevelController::GetGroundYPos());
      ExitRamp(false);
      return ChangeMovementState(State::Running);
    }
  }
  // At an edge, the fall starts one step later.
  if (!PostponeFall() && !wasHigh && !inZipline) ChangeMovementState(State::Dropping);
}

// Returns true if the runner is still on its ramp. Sets `LaneChangeOnRampInProgress` if a lane change leaves a rising
// ramp.
bool BasicRunnerController::IsStillOnRamp() {
  const Vector3 at = Position();
  const Vector3 turn = rampCollider->transform().eulerAngles();
  // The remainder maps a turn of 359.995 degrees to -0.005, which is within the tolerance, while a
  // ramp turned by 180 degrees is rejected.
  if (std::abs(at.y) >= std::abs(rampHeight) || turn.x >= 90 || std::abs(std::remainder(turn.y, 360.0f)) > tolerance)
    return false;
  if (at.z <= rampCollider->bounds().max.z && std::abs(at.x - rampCollider->transform().position().x) <= tolerance)
    return true;
  if (IsRampGoingUp() && LaneChangeInProgress) LaneChangeOnRampInProgress = true;
  return false;
}

bool BasicRunnerController::IsObstacleInLane(const RayHit& hit) const {
  return isOnLayer(hit, Gval::layer_Obstacle) &&
         std::abs(hit.collider->transform().position().x - Position().x) <= tolerance;
}

// --- landing

void BasicRunnerController::LandToPos(float x, float y, float z) {
  transform().setPosition({x, y, z});
  // Without this, the fall would go on from the new height.
  Movement.y = 0;
}

void BasicRunnerController::LandAtHeight(float y) {
  LandToPos(Position().x, y, Position().z);
  record(*this, &GhostDataRecorder::Land_PosY, y);
}

void BasicRunnerController::DoLanding() {
  if (IsIn(State::Lifting) || level().RunEnding) return;
  GetAnimator()->setInt(JumpTypeID, 1);
  CurrentJumpIndex = 0;

  // `DropFromRoto` is tested first and before any change of state, because entering `Running`,
  // `Jumping` or `Rolling` clears it.
  if (DropFromRoto)
    ChangeMovementState(JumpRequestPending ? State::Jumping : State::BounceLand);
  else if (IsIn(State::QuickLanding) && !JumpRequestPending)
    ChangeMovementState(State::Rolling);
  else if (StumbleRequestPending)
    ChangeMovementState(State::Stumble);
  else
    ChangeMovementState(JumpRequestPending ? State::Jumping : State::Running);

  CanStartGlide = true;
  // The exchange uses up the flag even if high ground prevents the clearing, so it cannot take
  // effect at a later landing.
  if (std::exchange(destroyObstaclesOnLanding, false) && !OnHighGround) ClearObstaclesAhead();
  if (IsOnRamp && !IsRampGoingUp()) ExitRamp(false);
}

void BasicRunnerController::ClearObstaclesAhead() {
  level().PlayEffect(EffectTemplates::Effect_Character_Power_Boom, Position(), transform());
  level().DisableLaneObjectsInCurrentBlockAsync(Position().z + configs().ResumeRunCutOffDistance,
      /*flyOff=*/true,
      /*forceDestroy=*/false,
      /*allowMoveToSafeLane=*/false);
  CameraController::instance->ShakeCamera(CameraShakeType::Character_Power_Boom_Shake, 1.25f, 1.5f);
}

// --- ramps

void BasicRunnerController::EnterRamp(const RayHit& hit) {
  StopSlide();
  if (!IsIn(State::Running, State::Sliding, State::Rolling)) {
    SetY(hit.point.y + 0.2f);
    ChangeMovementState(State::Running);
  }
  MovementController::EnterRamp(hit);
  // Comes after the possible switch to `Running`, so that the state that goes on is the one told
  // about the ramp.
  CurrentBasicRunnerState().OnRamp(true);
}

void BasicRunnerController::ExitRamp(bool stayAtTop) {
  // The current state is told before a pending jump can replace it.
  CurrentBasicRunnerState().OnRamp(false);
  MovementController::ExitRamp(stayAtTop);
  if (JumpRequestPending) ChangeMovementState(State::Jumping);
}
