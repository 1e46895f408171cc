/*
 * Drives a bot frame by frame: it keeps the bot near the player, counts down to the next boost and
 * chooses or carries out lane changes. `Tick` is the entry point. A decision is stored in the
 * controller's `safeLane`; while its flags are not 0, later ticks perform it instead of making a
 * new one. A fresh `BotLaneProbes` makes each lane decision, because it keeps the position it was
 * created at. The distance rules work apart from this, through the speed modifier or by moving the
 * bot.
 */
#include "game/opponents/bots/BotMovement.hpp"

#include "engine/time/Time.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/bots/BotLaneProbes.hpp"
#include "game/runner/drone/RotoNPC.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/util/gameplay/Gval.hpp"

using engine::Vector3;

// The rules are copied for the level that the controller has now, so its level and runner must be
// set before this object is created.
BotMovement::BotMovement(AutopilotController& controller_)
    : configGroup(ResLoad::instance->BotConfigs->GetGroupConfig(controller_.level)),
      controller(controller_),
      basicRunner(*controller_.basicRunner) {}

void BotMovement::Tick() {
  using enum MOVEMENTSTATE;
  // Comes before the early returns, so the distance rules also apply while the bot is climbing,
  // changing lane or dead.
  CheckSkill();
  if (controller.isClimbingStraight()) {
    if (basicRunner.ClimbingBlocked)
      controller.SafeLandingClimbingBlocked();
    else if (controller.skill >= engine::toInt(BotBehaviorAsset::BotLevel::Mid) && controller.IsCheckFrame())
      TryClimbChangingWindowLane();
  }
  if (!basicRunner.enabled() || basicRunner.IsIn(Dead, WallClimb, Zipline, FreeFalling) || controller.isChangingLane())
    return;

  // Comes before the waits, so a paused bot still gets closer to its next boost.
  countTowardsBoost();
  if (controller.isBlocked(AutopilotController::LevelCompleted) || !controller.passWaits()) return;
  if (controller.safeLane.flags != 0)
    performPendingAction();
  else if (controller.IsCheckFrame())
    basicRunner.IsIn(Lifting) ? rideDrone() : chooseLane();
}

// Adds up frame times until `nextBoost` is reached, then starts the boost routine. The check for a
// running routine prevents a second start in the following frames.
void BotMovement::countTowardsBoost() {
  if (controller.boostUsed < controller.nextBoost)
    controller.boostUsed += engine::Time::frameTime();
  else if (!controller.boostRoutine.isRunning())
    controller.boostRoutine = controller.startRoutine(controller.Boosting());
}

// --- lanes

void BotMovement::performPendingAction() {
  constexpr float secondsBarred = 0.5f;
  controller.PerformBasicRunnerAction();
  // The time counts only in frames that perform an action. After half a second the barred lane is
  // released.
  elapse += engine::Time::frameTime();
  if (elapse >= secondsBarred) preventBackLane = LaneState::noLane;
}

// Keeps the bot from swinging back and forth. After a change from lane 1 to lane 2, lane 1 is
// barred, and choosing it next is refused until the time is up. Staying in the current lane is
// always allowed. A refusal leaves the old choice and the bar as they are.
void BotMovement::chooseLane() {
  const LaneState candidate = FindSafeLane();
  const std::int32_t chosenBefore = controller.safeLane.lane;
  if (candidate.lane == preventBackLane && candidate.lane != chosenBefore &&
      candidate.lane != basicRunner.CurrentLane) {
    controller.checkSafeLaneAgainImmediate = true;
    return;
  }
  preventBackLane = chosenBefore;
  elapse = 0;
  controller.safeLane = candidate;
}

LaneState BotMovement::FindSafeLane() {
  controller.laneStates.Reset(basicRunner.CurrentLane);
  LaneState& straight = controller.laneStates.straight;
  BotLaneProbes probes(controller);
  // If the air check has nothing to decide, the ground check continues with the same state,
  // including any changes already made to it.
  if (basicRunner.IsInAir() && !basicRunner.SlideRequestPending && probes.InAirControl(straight)) return straight;
  return probes.InGroundControll(straight);
}

void BotMovement::TryClimbChangingWindowLane() {
  // The bot keeps climbing during the change, so the window must be at the height it will reach:
  // 0.2 s at 10 m/s means 2 m higher.
  const float riseWhileChanging = basicRunner.Settings->LaneChangeDuration * basicRunner.CurrentMovementSpeed();
  for (const std::int32_t side : {-1, 1}) {
    const Vector3 beside = basicRunner.Position() + Vector3(side * LevelController::LaneWidth, riseWhileChanging, 0);
    const engine::RayHit hit = engine::Physics::lineCast(beside, beside + Vector3::forward);
    if (!hit) continue;
    const auto object = hit.collider->getComponentInParents<LaneObject>();
    if (object && object->ObjectType == LaneObjectType::Obstacle_Opening) {
      controller.safeLane = {LaneStateFlags::Empty, basicRunner.CurrentLane + side};
      // Performed at once, because `Tick` returns before pending actions while the runner is in
      // `WallClimb`.
      controller.PerformBasicRunnerAction();
    }
    return;
  }
}

// --- carried by the drone

void BotMovement::rideDrone() {
  if (basicRunner.IsHoveringUnderDrone()) {
    SafeRotoDropping();
  } else if (basicRunner.Position().y >= LevelController::GetGroundYPos() + LevelController::LayerHeight) {
    // Once the bot is a layer above the ground but not yet hovering, requests and lane changes
    // from before the lift are cancelled, so that they do not take effect under the drone.
    basicRunner.SlideRequestPending = basicRunner.StumbleRequestPending = basicRunner.LandingRequestPending = false;
    basicRunner.LaneChangeRequestPending = basicRunner.LaneChangeInProgress = false;
  }
}

bool BotMovement::SafeRotoDropping() {
  using namespace LaneStateFlags;
  if (!basicRunner.RotoNPC->safeSpotFound) return false;
  const BasicRunnerSettings& settings = *basicRunner.Settings;
  const Vector3 position = basicRunner.Position();
  // Estimates the landing point with half the forward speed: from 12 m at a drop speed of 8 the
  // fall takes 1.5 s, which at a forward speed of 10 gives 1.5 * 10 * 0.5 = 7.5 m.
  const float endZ = position.z + position.y / settings.DropSpeed * settings.LiftDroppingForwardSpeed * 0.5f;
  BotLaneProbes probes(controller);
  if (!probes.look(0, position, {position.x, 0, endZ}).CheckFlag(Hole)) {
    basicRunner.RequestSlide();
    // No new lane decision is made until the bot has passed the estimated landing point.
    controller.SetPausedUntilWorldZ(endZ);
    return true;
  }

  const std::int32_t firstSide = AutopilotController::MakeDecision(50) ? 1 : -1;
  for (const std::int32_t side : {firstSide, -firstSide}) {
    const float x = position.x + side * LevelController::LaneWidth;
    const engine::RayHit hit = BotLaneProbes::CastLaneObject({x, position.y, position.z + 1}, {x, 0, endZ});
    const LaneState beside = probes.LaneAnalytics(basicRunner.CurrentLane + side, hit);
    if (hit && beside.CheckFlagAny(Hole | OutOfBounds)) continue;
    controller.safeLane = beside;
    controller.PerformBasicRunnerAction();
    // This only changes lane, hence the result false. After the pause, a later check tests the
    // drop again from the new lane.
    controller.SetPausedUntilWorldZ(position.z + settings.LaneChangeDuration * settings.LiftForwardSpeed);
    break;
  }
  return false;
}

// --- staying near the player

void BotMovement::CheckSkill() {
  // Positive if the bot is ahead of the player. While a boost rule is running, no other rule is
  // considered.
  const float lead = basicRunner.Position().z - Gval::playerTransform->position().z;
  if (performing)
    continueRule(lead);
  else if (!applyFirstRule(configGroup.InFrontConfigs, true, lead))
    applyFirstRule(configGroup.BehindConfigs, false, lead);
}

void BotMovement::continueRule(float lead) {
  if (skillPerformed == BotSkill::BoostInSeconds) {
    boostSec += MainBase::deltaTime;
    performing = boostSec < skillTarget;
  } else {
    // Measures on the side where the boost began. A bot 30 m behind with a target of 5 boosts
    // until the gap falls below 5 m, or until it has overtaken the player.
    performing = (inFrontCheck ? lead : -lead) >= skillTarget;
  }
  if (!performing) basicRunner.SpeedBoostModifier = 1;
}

bool BotMovement::applyFirstRule(const std::vector<BotConfigAsset::Config>& rules, bool inFront, float lead) {
  const float direction = inFront ? 1 : -1;
  for (const BotConfigAsset::Config& rule : rules) {
    // `direction` turns the lead into a positive distance for both lists: 30 m behind gives -30 *
    // -1 = 30. As the first match wins, a rule for 20 m listed before one for 40 m hides the
    // latter.
    if (lead * direction <= rule.DistanceCheck) continue;
    if (rule.Skill == BotSkill::Teleport) {
      // A teleport does not set `performing`, so the rules are tested again on the next tick. If
      // `X` is greater than `DistanceCheck`, the same rule applies again.
      placeAtPlayer(rule.X * direction);
    } else if (rule.Skill == BotSkill::BoostUntilDistance || rule.Skill == BotSkill::BoostInSeconds) {
      basicRunner.SpeedBoostModifier = rule.X;
      skillTarget = rule.Y;
      boostSec = 0;
      performing = true;
    } else {
      continue;
    }
    skillPerformed = rule.Skill;
    inFrontCheck = inFront;
    return true;
  }
  return false;
}

// Applies only to bots of level `Expert` and above. Weaker bots may fall behind by any distance
// here.
void BotMovement::CheckPlayerLeaveBehide() {
  if (controller.isMainPlayer || controller.skill < engine::toInt(BotBehaviorAsset::BotLevel::Expert)) return;
  if (basicRunner.Position().z < Gval::playerTransform->position().z - MaxDistanceBehidePlayer)
    placeAtPlayer(MoveToPlayerPozitionZ);
}

// Changes only the position along the track; lane position and height stay, whatever is at the new
// place.
void BotMovement::placeAtPlayer(float lead) {
  const Vector3 position = basicRunner.Position();
  basicRunner.transform().setPosition({position.x, position.y, Gval::playerTransform->position().z + lead});
}
