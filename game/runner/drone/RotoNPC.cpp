/*
 * Moves the drone and keeps track of what blocks it. Each frame it either looks ahead with one ray
 * or, once `fadeAway` is set, flies off. Two routines on the shared scheduler work beside this:
 * one searches for a hole after `ResetRoto`, the other sweeps the surroundings after
 * `StartAvoidance`. The sweep and the look ahead share `forwardHit` and the direction flags, and
 * the sweep also supplies the offset used in flying off. `Init` has to come first, because it
 * fetches the animator that the other steps use.
 */
#include "game/runner/drone/RotoNPC.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Hash.hpp"
#include "engine/base/Registration.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/time/Scheduler.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <cmath>

COMPONENT(RotoNPC, engine::Behaviour);

using engine::Physics;
using engine::RayHit;
using engine::Vector3;

namespace {

constexpr std::int32_t rotoLiftingID = engine::hash("Lifting");
constexpr std::int32_t turnID = engine::hash("Turn");
constexpr std::int32_t initID = engine::hash("Initialize");
constexpr std::int32_t rotoDropID = engine::hash("Drop");
constexpr std::int32_t laneChangeID = engine::hash("ChangeLane");
constexpr std::int32_t laneChangeDirectionID = engine::hash("LaneChangeDirection");
constexpr std::int32_t carryLoopID = engine::hash("Base Layer.Roto_Lift_Phase_3_Carry_loop");

constexpr float searchRowLength = 1.5f;  // metres
// With rows 1.5 m apart, the first phase covers rows 0 to 17, up to 25.5 m ahead, and the second
// rows 1 to 70, up to 105 m ahead.
constexpr int rowsNearby = 18, rowsAcrossAllLanes = 70;

// Returns how many of its checks a routine makes in this frame: one, and several in a long frame. Otherwise a runner
// would hang in the hole, or keep rising above a free way, for longer where there are fewer frames.
int checksInFrame() {
  constexpr float leastChecksPerSecond = 60;
  // A frame of 0.05 s gives 3 checks. A frame of 0.004 s rounds to 0, which the lower limit raises
  // to 1.
  return std::max(1, static_cast<int>(std::lround(MainBase::deltaTime * leastChecksPerSecond)));
}

}  // namespace

void RotoNPC::Init() { rotoAnimator = getComponent<engine::Animator>(); }

void RotoNPC::onFrame() {
  if (fadeAway)
    FlyOff();
  else
    ProbeAhead();
}

// --- searching for a place

void RotoNPC::ResetRoto(const Vector3& dropPosition, engine::Ref<engine::Transform> runner) {
  playerTransform = runner;
  rotoAnimator->resetTrigger(turnID);
  transform().setEulerAngles({0, 180, 0});
  rotoCurrentPos = dropPosition;
  fadeAway = safeSpotFound = false;
  // An older search has to end first, or it could still move the drone and the runner to its own
  // result.
  SafeSpotFinderHandle.kill();
  SafeSpotFinderHandle = engine::Scheduler::shared().start(FindSafeSpot({dropPosition.x, 0, dropPosition.z}));
}

bool RotoNPC::CheckHoleSpawn(const Vector3& pos) {
  // Looks down from a height of 40 m, half a metre ahead of the spot. The first thing hit must be
  // the trigger of a hole, so an obstacle above the hole rules the spot out.
  const RayHit first = Physics::lineCast({pos.x, 40, pos.z + 0.5f},
      {pos.x, pos.y - 41, pos.z + 0.5f},
      Gval::LayerMask_AllObstacles | Gval::LayerMask_Trigger);
  if (!RunnerSupport::isOnLayer(first, Gval::layer_Trigger)) return false;
  const engine::Ref<LevelTrigger> trigger = first.collider->getComponent<LevelTrigger>();
  // The second line falls from 2 m to 1.5 m behind the spot and must miss the ground. This rejects
  // a spot just past the near edge, where the drone would rise too close to it.
  return trigger && trigger->GlobalType == GLOBALTYPE::Hole &&
         !Physics::lineCast({pos.x, 40, pos.z - 2}, {pos.x, pos.y - 41, pos.z - 1.5f}, Gval::LayerMask_Ground);
}

// Checks the place of the fall, then the three lanes around it, then the whole width of the track, each time moving
// forward.
engine::Routine RotoNPC::FindSafeSpot(Vector3 liftingSpot) {
  if (CheckHoleSpawn(liftingSpot)) co_return SafeLiftingPositionFound(liftingSpot);

  const float width = LevelController::LaneWidth;
  const std::int32_t lane = LevelController::GetClosestLane(liftingSpot.x);
  const std::int32_t outermost = LevelController::MaxLane();
  float middleX = liftingSpot.x;
  // From an outermost lane the search is centred one lane further in, so that its three lanes stay
  // on the track. With lanes 2 m wide and a fall at x = 2 in the outermost lane, the centre is 0
  // and the lanes tested are 0, -2 and 2.
  if (outermost > 0 && std::abs(lane) == outermost) middleX += lane > 0 ? -width : width;

  // The offsets are 0, -1, +1, -2, +2 and so on, in lanes.
  const auto offsetOf = [width](int turn) { return width * static_cast<float>(turn % 2 ? -(turn + 1) / 2 : turn / 2); };
  const struct {
    float x;
    int firstRow, rows, lanes;
  } phases[] = {{middleX, 0, rowsNearby, 3}, {0, 1, rowsAcrossAllLanes, 2 * outermost}};
  int checksLeft = 0;
  for (const auto& phase : phases) {
    for (int test = 0; test < phase.rows * phase.lanes; ++test) {
      // All lanes of a row are tested before the next row. With three lanes, test 7 is row 2, turn
      // 1: 3 m ahead and one lane to the left.
      const auto row = static_cast<float>(phase.firstRow + test / phase.lanes);
      const Vector3 spot{phase.x + offsetOf(test % phase.lanes), 0, liftingSpot.z + row * searchRowLength};
      if (CheckHoleSpawn(spot)) co_return SafeLiftingPositionFound(spot);
      // The counter starts at 0, so the routine waits after the first test of the loop. From then
      // on each frame makes as many tests as `checksInFrame` allowed.
      if (--checksLeft > 0) continue;
      co_await engine::nextFrame;
      checksLeft = checksInFrame();
    }
  }
  // Without any hole the place of the fall is used, so a search that runs to its end still sets
  // `safeSpotFound`.
  SafeLiftingPositionFound(liftingSpot);
}

void RotoNPC::SafeLiftingPositionFound(const Vector3& pos) {
  // Snaps to the middle of the closest lane. The flag is set last, when the drone and the runner
  // are both in place.
  rotoCurrentPos = {LevelController::GetLaneXPos(LevelController::GetClosestLane(pos.x), 1), -20, pos.z};
  transform().setPosition(rotoCurrentPos);
  if (playerTransform) playerTransform->setPosition(rotoCurrentPos);
  safeSpotFound = true;
}

// --- carrying the runner

engine::Ref<engine::Transform> RotoNPC::RotoActivation() {
  ObstacleAvoidanceHandle.kill();
  ObstacleOnDirection = 0;
  forwardHit = fadeAway = false;
  rotoAnimator->setBool(rotoLiftingID, true);
  // The reset must come before the new trigger, or it would clear that one as well.
  rotoAnimator->resetTriggers();
  rotoAnimator->setTrigger(initID);
  return transform();
}

void RotoNPC::SetBlocked(BlockedDirection direction, bool blocked) {
  // Other directions keep their flags: Up and Front together are 6, and clearing Front leaves 6 &
  // ~4 = 2.
  ObstacleOnDirection =
      blocked ? ObstacleOnDirection | engine::toInt(direction) : ObstacleOnDirection & ~engine::toInt(direction);
}

void RotoNPC::ProbeAhead() {
  const RayHit hit =
      Physics::rayCast(transform().position() - Vector3::up * 2.5f, Vector3::forward, 7, Gval::LayerMask_AllObstacles);
  directforwardHit = static_cast<bool>(hit);
  if (hit) {
    forwardHit = true;
    frontHitDistance = hit.distance;
  }
  // A miss clears Front only if `forwardHit` is false. While it is true, the slanted rays of the
  // sweep may still see the obstacle, so the flag stays until a whole sweep finds the way free.
  if (hit || !forwardHit) SetBlocked(BlockedDirection::Front, forwardHit);
}

void RotoNPC::StartAvoidance() {
  ObstacleAvoidanceHandle.kill();
  ObstacleAvoidanceHandle = engine::Scheduler::shared().start(AvoidObstacles());
}

// Casts rays in a half circle, from straight up through forward to straight down.
engine::Routine RotoNPC::AvoidObstacles() {
  constexpr int rays = 9;
  constexpr float rayLength = 6, targetVelocity = 10;
  int checksLeft = 0;
  for (;;) {
    bool ahead = false, downHit = false;
    avoidanceDeltaPos = {};
    // Ray 0 follows without a wait in between, so no other code sees Up cleared while the way up
    // is still blocked.
    SetBlocked(BlockedDirection::Up, false);
    for (int ray = 0; ray < rays; ++ray) {
      // The rays are 22.5 degrees apart: ray 0 gives -90 (up), ray 4 gives 0 (forward) and ray 8
      // gives 90 (down).
      const float degrees = 180.0f * static_cast<float>(ray) / (rays - 1) - 90;
      const Vector3 direction = engine::Quaternion::aroundAxis(Vector3::right, degrees) * Vector3::forward;
      const bool hit = static_cast<bool>(
          Physics::rayCast(transform().position() - Vector3::up, direction, rayLength, Gval::LayerMask_AllObstacles));
      // A free ray pulls in its direction and a blocked one pushes back equally. If all nine are
      // free, up and down cancel out and a pull forward remains. Until the last ray the sum is
      // partial.
      avoidanceDeltaPos += direction * ((hit ? -targetVelocity : targetVelocity) * MainBase::deltaTime / rays);

      if (hit && ray == 0) SetBlocked(BlockedDirection::Up, true);
      if (hit && ray >= 1 && ray <= 5) SetBlocked(BlockedDirection::Front, ahead = true);
      // Ray 5, slightly below the horizontal, counts for both Front and Down.
      if (hit && ray >= 5) SetBlocked(BlockedDirection::Down, downHit = true);
      if (ray == rays - 1) {
        // Hits set their flags at once, but a direction counts as free only after the whole sweep.
        // Down is cleared here, Front by the next `ProbeAhead` that also finds nothing.
        forwardHit = ahead;
        SetBlocked(BlockedDirection::Down, downHit);
      }
      if (--checksLeft > 0) continue;
      co_await engine::nextFrame;
      checksLeft = checksInFrame();
    }
  }
}

float RotoNPC::GetForwardHitObstacleHeight() {
  constexpr float clearance = 7;
  const float liftHeight = RunnerSupport::configs().BasicRunnerSettings.LiftHeight;
  const RayHit hit = RunnerSupport::probe(
      transform().position() + Vector3::up * (liftHeight - clearance), {0, 1, 5}, Gval::LayerMask_AllObstacles);
  if (!hit) return 0;
  SetBlocked(BlockedDirection::Front, true);
  // An obstacle whose top is at 5 m gives 12 m. A miss returns 0 and leaves the Front flag as it
  // was.
  return RunnerSupport::topOf(hit) + clearance;
}

void RotoNPC::Turn() {
  rotoAnimator->setBool(rotoLiftingID, true);
  rotoAnimator->setTrigger(turnID);
}

// The turn counts as finished once the carry loop plays, so the hashed name must match the layer
// and state in the animator.
bool RotoNPC::RotoTurnAnimFinished() const { return rotoAnimator->currentState().isName(carryLoopID); }

void RotoNPC::PlayLaneChangeAnimation(float direction) {
  rotoAnimator->setFloat(laneChangeDirectionID, direction);
  rotoAnimator->setTrigger(laneChangeID);
}

// --- flying away

void RotoNPC::DropAndFadeAway() {
  // Sets the flag and tests its old value in one step, so a repeated call does not trigger the
  // drop animation again.
  if (std::exchange(fadeAway, true)) return;
  SafeSpotFinderHandle.kill();
  rotoAnimator->setFloat(laneChangeDirectionID, 0);
  rotoAnimator->setTrigger(rotoDropID);
}

void RotoNPC::FlyOff() {
  rotoCurrentPos =
      transform().position() + Vector3{avoidanceDeltaPos.x, fadeAwaySpeed.y, avoidanceDeltaPos.z} * MainBase::deltaTime;
  transform().setPosition(rotoCurrentPos);
  const engine::Ref<SmartFollower> camera = SmartFollower::instance;
  // With the default of 8 m and the camera at z = 100, the drone is switched off below z = 92.
  // Without a camera it goes at once.
  if (!camera || rotoCurrentPos.z < camera->transform().position().z - deactivationDistZBehind) DeactivateRoto();
}

void RotoNPC::DeactivateRoto() {
  fadeAway = false;
  // The sweep loops without end on the shared scheduler, so it has to be stopped here.
  ObstacleAvoidanceHandle.kill();
  object().setActive(false);
}
