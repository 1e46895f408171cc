// Lane changes, and the way from a lane onto a wall.
#include "engine/animation/Animator.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/runner/states/BasicRunnerState.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <utility>

using engine::RayHit;
using engine::Vector3;
using RunnerSupport::count;
using RunnerSupport::isOnLayer;
using RunnerSupport::isSideFace;
using RunnerSupport::level;
using RunnerSupport::probe;
using RunnerSupport::record;
using RunnerSupport::recordPosition;
using RunnerSupport::tolerance;
using State = MOVEMENTSTATE;

namespace {

bool isInMiddleOf(std::int32_t lane, float x) {
  return std::abs(x - LevelController::GetLaneXPos(lane, 1)) <= tolerance;
}

}  // namespace

// --- swipes

void BasicRunnerController::MoveRight(float) { MoveSideways(1); }

void BasicRunnerController::MoveLeft(float) { MoveSideways(-1); }

void BasicRunnerController::MoveSideways(std::int32_t direction) {
  if (!HasControl(CONTROLSTATE::InputControl) || IsIn(State::FreeFalling)) return;
  count(direction > 0 ? RUNTIMESTAT::CountSwipeRight : RUNTIMESTAT::CountSwipeLeft, IsPlayerJump());
  hasUsedSwipe = false;

  const auto side = static_cast<float>(direction);
  RayHit wall;
  if (!IsOnRamp && !IsIn(State::WallRun, State::WallClimb))
    wall = CheckWallLaneChangeHit(side);
  else if (IsIn(State::WallClimb) && !LinecastWall())
    wall = FurtherCheckWallLaneChangeHit(side, 2);
  if (wall && !IsObstacleBefore(wall)) return StartWallRun(wall, side);
  if (wall && !IsIn(State::WallClimb)) return;  // the runner is about to climb the obstacle

  const bool atEdge = CurrentLane * direction >= LevelController::MaxLane();
  if (atEdge || (IsOnRamp && CheckWallHitLaneChangeOnRamp(side))) return;
  ChangeLane(CurrentLane + direction);
}

// Returns true if an obstacle directly ahead would stop a run along `wall`. At the end of a climb, the feet have to get
// over the edge first.
bool BasicRunnerController::IsObstacleBefore(const RayHit& wall) const {
  const Vector3 from = IsIn(State::WallClimb) ? Position() + Vector3::up * tolerance : BodyCenter();
  const RayHit ahead = probe(from, Vector3::forward * ClimbCheckDistance, Gval::LayerMask_Obstacle);
  return ahead && ahead.collider != wall.collider;
}

void BasicRunnerController::StartWallRun(const RayHit& wall, float direction) {
  currentWallRayXPos = wall.point.x;
  wallRunDirection = direction;
  LaneChangeRequestPending = false;
  lastSideHit = wall.collider;
  hasUsedSwipe = true;
  ChangeMovementState(State::WallRun);
}

void BasicRunnerController::ChangeLane(std::int32_t requestedLane) {
  if (LevelController::IsLaneOutOfBounds(requestedLane)) {
    Log::WriteError("ChangeLane out of bounds " + std::to_string(requestedLane));
    return;
  }
  if (WallSideJumpInProgress) {  // any swipe ends the side jump in the lane at which it was aimed
    WallSideJumpInProgress = false;
    CurrentLane =
        LevelController::GetClosestLane(Position().x + LevelController::LaneWidth * (wallRunDirection > 0 ? 1 : -1));
    return RequestLaneChange();
  }
  if (requestedLane == CurrentLane) return;

  RequestedLane = requestedLane;
  if (requestedLane == PreviousLane) LaneChangeInterruptionPending = true;
  if (IsIn(State::WallClimb, State::WallRun, State::Lifting))
    CurrentBasicRunnerState().RequestLaneChange();
  else
    RequestLaneChange();
  level().StopAllSkills(IsPlayerController);
}

void BasicRunnerController::RequestLaneChange() {
  if (IsIn(State::Zipline)) return;
  LaneChangeRequestPending = true;
  laneChangeRequestTime = Now();
}

// --- lane change

void BasicRunnerController::LaneChangeUpdate() {
  // A fall waits for the current lane change, and starts before any other change except the return from this one.
  // `PostponeFall` sets the flag again in every step in which the fall is still due.
  const bool fallComesFirst = std::exchange(dropDownRequested, false);
  fallDelay = fallComesFirst ? fallDelay + StepTime() : 0;
  const bool turnsBack = LaneChangeInProgress && RequestedLane == PreviousLane;
  if (fallComesFirst && !turnsBack)
    laneChangeRequestTime = Now();
  else if (LaneChangeRequestPending)
    PerformLaneChange();
  if (LaneChangeInProgress) LaneChangeProgressCheck();
  if (WallSideJumpInProgress) CheckWallSideJumpWallHit();
}

bool BasicRunnerController::PostponeFall() {
  dropDownRequested = LaneChangeInProgress && fallDelay < Settings->LaneChangeDuration;
  return dropDownRequested;
}

void BasicRunnerController::PerformLaneChange() {
  if (Main::instance->menuIsLoading) return;
  // A change that began between two lanes, after an earlier swipe, has no lane to return to.
  returnToLane = LaneChangeInProgress && isInMiddleOf(RequestedLane, laneChangeStartX);
  const bool isSwiped = std::exchange(CurrentLane, RequestedLane) != RequestedLane;
  LaneChangeInterruptionPending = LaneChangeRequestPending = false;
  LaneChangeInProgress = true;
  laneChangeStartTime = laneChangeRequestTime;
  if (isSwiped && IsIn(State::Sliding)) {
    StopSlide();
    SetDefaultMovementState();
  }
  level().PlayCharacterSound(AudioEffectClips::Character_Lane_Change, IsPlayerController);

  if (returnToLane)
    BeginReturn();
  else
    BeginNewLaneChange();
  if (laneChangeDuration <= 0.001f) laneChangeDuration = 0.1f;

  if (DropInProgress || JumpInProgress || WallSideJumpInProgress) return;
  const std::int32_t lean = laneChangeEndX > laneChangeStartX ? ChangeLaneRightId : ChangeLaneLeftId;
  GetAnimator()->setTrigger(lean);
  MainController->SetCapeTrigger(lean);
}

void BasicRunnerController::BeginReturn() {
  const float span = std::abs(laneChangeEndX - laneChangeStartX);
  const float covered = span < tolerance ? 0 : std::abs(Position().x - laneChangeStartX) / span;
  laneChangeFurthestShare = covered;
  laneChangeStartProgress = covered > 0.1f ? covered - 0.1f : covered;
  laneChangeEndProgress = 0;
  laneChangeDuration = Settings->LaneChangeDuration * laneChangeStartProgress;
  RecordLaneChange();
}

void BasicRunnerController::BeginNewLaneChange() {
  const float x = Position().x;
  laneChangeStartX = x;
  laneChangeEndX = LevelController::GetLaneXPos(CurrentLane, 1);
  laneChangeStartProgress = 0;
  laneChangeEndProgress = laneChangeFurthestShare = 1;
  laneChangeDuration = Settings->LaneChangeDuration;
  const bool toRight = laneChangeEndX > x;
  laneChangeDirection = toRight ? 1 : -1;

  if (IsIn(State::FreeFalling) || WallSideJumpInProgress) return;
  if (!WallRunBasicJumpInProgress) SmartFollower::LaneSwap(toRight ? 1 : -1, IsPlayerController);
  RecordLaneChange();
}

void BasicRunnerController::RecordLaneChange() const {
  // Without the position, a replay that is still changing lane would continue from the lane to which it is moving.
  recordPosition(*this);
  const float x = Position().x;
  const float endX = returnToLane ? laneChangeStartX : laneChangeEndX;
  const std::int32_t side = endX > x ? 1 : -1;
  // Each event moves a replay to the next middle of a lane on this side.
  for (std::int32_t lane = LevelController::GetClosestLane(endX);
       (LevelController::GetLaneXPos(lane, 1) - x) * static_cast<float>(side) > 0;
       lane -= side)
    record(*this, side > 0 ? &GhostDataRecorder::MoveRight_PosX : &GhostDataRecorder::MoveLeft_PosX, x);
}

void BasicRunnerController::LaneChangeProgressCheck() {
  if (Main::instance->menuIsLoading || LaneChangeInterruptionPending) return LaneChangeFinished();
  if (ghostDataRecorder && !ghostDataRecorder->isChangingLane) RecordLaneChange();  // an obstacle has moved the runner

  const float laneChangeRawProgress = static_cast<float>(Now() - laneChangeStartTime) / laneChangeDuration;
  const float laneChangeCurrentProgress =
      engine::lerp(laneChangeStartProgress, laneChangeEndProgress, laneChangeRawProgress);
  const float share =
      std::min(Settings->LaneChangeMovementCurve.evaluate(laneChangeCurrentProgress), laneChangeFurthestShare);
  Movement.x = engine::lerp(laneChangeStartX, laneChangeEndX, share) - Position().x;

  if (LaneChangeOnRampInProgress && LinecastUp()) {
    Movement.y -= std::abs(Settings->DropSpeed) * SpeedUpModifier() * StepTime();
    ExitRamp(false);
    ChangeMovementState(State::Dropping);
  }
  if (laneChangeRawProgress >= 1) {
    Movement.x = (returnToLane ? laneChangeStartX : laneChangeEndX) - Position().x;
    LaneChangeFinished();
  }
}

void BasicRunnerController::LaneChangeFinished() {
  LaneChangeOnRampInProgress = WallSideJumpInProgress = LaneChangeInProgress = false;
  // These states set their own camera, which must stay when they interrupt a lane change.
  if (!IsIn(State::FreeFalling, State::WallClimb, State::WallRun, State::Zipline, State::Sliding))
    SmartFollower::SetSetting(FollowerSettingType::Default, IsPlayerController);

  if (JumpRequestPending && CurrentJumpIndex <= 0)
    ChangeMovementState(State::Jumping);
  else if (CurrentJumpIndex == 1 && (DropInProgress || JumpInProgress))
    JumpRequestPending = false;
  if (LaneChangeInterruptionPending)
    recordPosition(*this);  // a replay cannot know where the lane change has ended
  else
    PreviousLane = CurrentLane;
}

// --- the middle of the lane

void BasicRunnerController::CheckLanePosition() {
  CurrentLane = LevelController::GetClosestLane(Position().x);
  WarpToCurrentLane();
}

void BasicRunnerController::WarpToClosestLane() { GlideToLane(LevelController::GetClosestLane(Position().x)); }

void BasicRunnerController::WarpToCurrentLane() { GlideToLane(CurrentLane); }

void BasicRunnerController::GlideToLane(std::int32_t lane) {
  constexpr float leastGlide = 0.1f;  // metres; a jump has to wait for a lane change, but not for less than this
  if (LaneChangeInProgress) return;
  RequestedLane = lane;
  if (isInMiddleOf(lane, Position().x)) return;
  const float middle = LevelController::GetLaneXPos(lane, 1);
  if (std::abs(Position().x - middle) >= leastGlide) return RequestLaneChange();
  SetX(middle);
  recordPosition(*this);
}

// --- walls beside the runner

namespace {

RayHit probeSideways(const Vector3& bodyCenter, float sideways, float forward, std::int32_t mask) {
  return probe(bodyCenter + Vector3{0, 0.5f, 1}, {sideways, 0, forward}, mask);
}

}  // namespace

RayHit BasicRunnerController::CheckWallLaneChangeHit(float direction) const {
  const RayHit hit =
      probeSideways(BodyCenter(), (LevelController::LaneWidth - 1) * direction, 1.5f, Gval::LayerMask_Obstacle);
  return hit && isSideFace(hit) ? hit : RayHit{};
}

RayHit BasicRunnerController::FurtherCheckWallLaneChangeHit(float direction, float far) const {
  const RayHit hit =
      probeSideways(BodyCenter(), (LevelController::LaneWidth - 1) * direction, far, Gval::LayerMask_Ground);
  return hit && (isSideFace(hit) || isOnLayer(hit, Gval::layer_Ramp)) ? hit : RayHit{};
}

RayHit BasicRunnerController::CheckWallJumpLaneChangeHit(float direction) const {
  const RayHit hit =
      probeSideways(BodyCenter(), (LevelController::LaneWidth - 2) * direction, 0.5f, Gval::LayerMask_Obstacle);
  return hit && isSideFace(hit) ? hit : RayHit{};
}

bool BasicRunnerController::CheckWallHitLaneChangeOnRamp(float direction) const {
  const RayHit hit = probe(BodyCenter() + Vector3::right * direction,
      {LevelController::LaneWidth / 2 * direction, 1.9f, 2},
      Gval::LayerMask_Obstacle);
  return hit && hit.point.y <= rampHeight;
}

void BasicRunnerController::DriftSideways() {
  const float x = Position().x;
  const float edge = std::max(LevelController::GetLaneXPos(LevelController::MaxLane(), 1), std::abs(x));
  Movement.x = engine::clamp(x + WallSideJumpXMovement * StepTime(), -edge, edge) - x;
  recordPosition(*this);
}

// Starts a wall run if the side jump reaches the opposite wall.
void BasicRunnerController::CheckWallSideJumpWallHit() {
  const float away = wallRunDirection > 0 ? -1 : 1;
  if (const RayHit wall = CheckWallJumpLaneChangeHit(away)) StartWallRun(wall, away);
}
