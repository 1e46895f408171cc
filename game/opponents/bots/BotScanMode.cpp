/*
 * Decides on each tick what a runner or a chase object does next: swept shapes find the holes,
 * ramps and trampolines ahead, `GetSafeLane` turns them into one `LaneState`, and the driver or
 * the chase object carries that out. Both kinds of body share `driver.laneStates` and
 * `driver.safeLane`; for a runner, a `safeLane` that still has flags is performed before the track
 * is looked at again. With `useSequences`, a coroutine plays `currentSequence` over many frames
 * instead, and a sequence that the runner survives is offered to a sorted list, to be replayed in
 * matching surroundings.
 */
#include "game/opponents/bots/BotScanMode.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/bots/MissionObject.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/maths/VectorExtensions.hpp"

#include <algorithm>
#include <span>

using engine::Random;
using engine::Vector3;
namespace Seen = LaneStateFlags;

namespace {

// The integer form of `Random::range` leaves out its upper bound, so this draws 0 or 1.
bool coinFlip() { return Random::range(0, 2) == 0; }
float drawLiftExitTime() { return Random::range(4.0f, 10.5f); }

// Holes are known by their `LevelTrigger`, not by a `LaneObject`, so callers have to test for them
// apart from the lookup of lane objects.
bool isHoleTrigger(const engine::Collider& collider) {
  const auto trigger = collider.getComponent<LevelTrigger>();
  return trigger && trigger->GlobalType == GLOBALTYPE::Hole;
}

}  // namespace

BotScanMode::BotScanMode(AutopilotController& driver_) : driver(driver_) {
  // Below the highest level both timers keep the 0 from the header, so the first drone exit and
  // the first drift to another lane come without a random wait.
  if (driver.skillLevel != AutopilotSkillLevel::Max) return;
  driver.alwaysPreferTrampoline = Random::range(0, 10) < 3;
  driver.alwaysPreferRamp = Random::range(0, 10) < 3;
  liftExitTime = drawLiftExitTime();
  nextLaneChangePossible = Random::range(2.5f, 7.5f);
}

// A runner takes precedence: the chase object is steered only if the driver has no runner, and
// with neither nothing happens.
void BotScanMode::Tick() {
  if (driver.basicRunner)
    tickRunner();
  else if (driver.missionObject)
    tickChaseObject();
}

// --- steering a chase object

void BotScanMode::tickChaseObject() {
  // `CollisionDeath` sets this state, so the check also keeps a death from being reported again on
  // later ticks.
  if (driver.missionObject->movementState == MOVEMENTSTATE::Dead) return;
  CheckHits();
  if (!driver.onlyFollowTriggers && driver.IsCheckFrame()) CheckBestLaneMissionObject();
}

// Sweeps the body along its own movement and returns the number of entries filled in `hits`. The
// forward part is at least `raycastMinDist`, so a body that stands still still has a sweep with a
// direction and a length. While sliding the body is a capsule, otherwise a sphere with the radius
// of the standing collider.
static int sweepBody(const MissionObject& chased, std::span<engine::RayHit> hits) {
  const std::int32_t mask = Gval::LayerMask_Trigger | Gval::LayerMask_Ground | Gval::LayerMask_Collectable;
  const Vector3 step(chased.Movement.x, chased.Movement.y, std::max(chased.Movement.z, BotScanMode::raycastMinDist));
  if (chased.ActiveCollider != chased.SlideCollider)
    return engine::Physics::sphereSweep(
        chased.transform().position(), chased.StandCollider->radius(), step, step.length(), mask, hits);
  const engine::CapsuleCollider& capsule = *chased.SlideCollider;
  const Vector3 center = capsule.transform().transformPoint(capsule.center());
  // Half the height less the radius leads from the centre to the centre of a round end: a height
  // of 2 and a radius of 0.5 give 0.5 each way.
  const Vector3 toEnd = capsule.transform().forward() * (capsule.height() / 2 - capsule.radius());
  return engine::Physics::capsuleSweep(
      center - toEnd, center + toEnd, capsule.radius(), step, step.length(), mask, hits);
}

void BotScanMode::CheckHits() {
  if (!driver.missionObject->ActiveCollider) return;
  std::array<engine::RayHit, 20> buffer;
  // The span is cut to the number of hits, because the rest of the buffer is not filled.
  const std::span hits(buffer.data(), sweepBody(*driver.missionObject, buffer));
  const auto isOn = [](std::int32_t layer) {
    return [layer](const engine::RayHit& hit) { return hit.collider->object().layer() == layer; };
  };
  // If the sweep hits an obstacle, the triggers are ignored.
  if (std::ranges::any_of(hits, isOn(Gval::layer_Obstacle))) return;
  for (const engine::RayHit& hit : hits) {
    if (!isOn(Gval::layer_Trigger)(hit)) continue;
    const auto object = hit.collider->getComponentInParents<LaneObject>(10);
    // Returning at the first sunken object keeps one sweep from reporting the fall twice.
    if (object && object->IsSunken()) return CollisionDeath();
  }
}

void BotScanMode::CollisionDeath() {
  MissionObject& chased = *driver.missionObject;
  chased.movementState = MOVEMENTSTATE::Dead;
  chased.Movement = {};
  chased.animator->resetTriggers();
  chased.animator->setTrigger(RunnerAnimatorIds::DeathId);
  if (const auto& race = LevelController::instance->multiplayerController) race->OnMultiplayerOpponentFallen(true);
}

// Looks for another action only while the body is free to act and the lane ahead is not safe.
// `choice` refers to `driver.safeLane`, so the decision stays there after it has been carried out.
void BotScanMode::CheckBestLaneMissionObject() {
  constexpr float range = 24;
  MissionObject& chased = *driver.missionObject;
  const bool isBusy =
      chased.LaneChangeInProgress || chased.JumpInProgress || chased.SlideInProgress || chased.OnHighGround;
  if (!chased.enabled() || isBusy || IsCurrentLaneSafe(range)) return;
  const LaneState& choice = driver.safeLane = GetSafeLane(chased.currentLane, range, driver.skillLevel);
  if (choice.CheckFlag(Seen::IsBad)) return;
  if (choice.CheckFlag(Seen::Slide))
    chased.Slide();
  else if (choice.CheckFlag(Seen::Jump))
    chased.Jump();
  else
    chased.ChangeLane(choice.lane);
}

// --- steering a runner

void BotScanMode::tickRunner() {
  // The personality, the boost and the drone timer are handled before the check for a disabled or
  // dead runner, so they go on in those states too.
  BasicRunnerController& runner = *driver.basicRunner;
  CheckPersonalityBehaviour();
  easeStartBoost();
  leaveDroneInTime();
  if (runner.ClimbingBlocked && driver.isClimbingStraight()) driver.SafeLandingClimbingBlocked();
  if (!runner.enabled() || runner.IsIn(MOVEMENTSTATE::Dead)) return;

  ++driver.framesSinceAction;
  // Comes before the waits, so that time spent waiting or blocked also counts as time without
  // progress.
  reportIfStuck();
  if (!driver.passWaits() || driver.autopilotBlockers != AutopilotController::None) return;
  jumpOffDroneAtLast();
  // Flags other than 0 mean that a decision is still pending. It is performed first, and a new
  // look, which would overwrite it, happens only on ticks without one.
  if (driver.safeLane.flags != 0)
    driver.PerformBasicRunnerAction();
  else if (!driver.onlyFollowTriggers && driver.IsCheckFrame())
    lookAndAct();
  driftHome();
}

void BotScanMode::CheckPersonalityBehaviour() {
  using Asset = BotPersonalityAsset;
  if (driver.personality.weight == 0) return;
  engine::Transform& own = driver.transform();
  const float playerZ = Gval::playerTransform->position().z;
  // The curve is read with the lead from before the rules below, so a jump to the player changes
  // the speed only on the next tick.
  driver.basicRunner->SetSpeedUpModifier(driver.personality.speedCurve.evaluate(own.position().z - playerZ));

  float threshold = 0;
  // Rules apply in list order, and each one that applies raises the threshold for the rest. For a
  // bot 60 m behind, rules at 20 and then 50 can both apply, but in the order 50, 20 the second is
  // skipped. The position is read again for each rule: if the rule at 20 moves the bot to 10 m
  // behind, the one at 50 no longer applies. A rule with a distance of 0 never applies, as the
  // threshold starts there.
  for (const Asset::Behaviour& rule : driver.personality.behaviour) {
    const Vector3 position = own.position();
    const float apart =
        rule.condition == Asset::ConditionType::AheadPlayer ? position.z - playerZ : playerZ - position.z;
    if (rule.conditionArg <= threshold || apart <= rule.conditionArg) continue;
    threshold = rule.conditionArg;
    if (rule.action == Asset::ActionType::MoveToPlayerZ)
      own.setPosition({position.x, position.y, playerZ + rule.actionArg});
    else if (rule.action == Asset::ActionType::SetBotSkillLevel)
      driver.skillLevel = static_cast<AutopilotSkillLevel>(engine::toInt32(engine::clamp(rule.actionArg, 0, 3)));
  }
}

void BotScanMode::easeStartBoost() {
  const GeneralConfigsAsset::BoosterInfo& booster = ResLoad::instance->GeneralConfigs->boosterInfo;
  float& boost = driver.basicRunner->SpeedBoostModifier;
  // The share grows with the frame time, so the modifier nears its target at a similar pace at
  // different frame rates. With a multiplier of 0.5 the target is 1.5, and a share of 0.1 takes it
  // from 1 to 1.05.
  const float share = booster.speedBoostSmoothing * MainBase::deltaTime;
  if (driver.boostUsed < driver.startBoost) {
    driver.boostUsed += engine::Time::frameTime();
    // `speedBoostMultiplier` is the part that a boost adds to the normal speed.
    boost = engine::lerp(boost, 1 + booster.speedBoostMultiplier, share);
  } else if (boost > 1.05f) {
    boost = engine::lerp(boost, 1, share);
  }
}

void BotScanMode::leaveDroneInTime() {
  if (!driver.basicRunner->IsIn(MOVEMENTSTATE::Lifting)) return;
  // The timer runs only while the runner is lifted and is reset only by the exit below, so time
  // from a ride that ended in another way counts towards the next one.
  liftTimer += engine::Time::frameTime();
  if (liftTimer <= liftExitTime) return;
  driver.basicRunner->RequestSlide();
  liftTimer = 0;
  liftExitTime = drawLiftExitTime();
}

// Samples the main player once a second. `lastPosition` moves only when there is progress, so slow
// movement adds up: at 0.5 m per second the fifth sample is more than 2 m away and clears the
// counter. Falling does not count as progress, but climbing does.
void BotScanMode::reportIfStuck() {
  stuckCheckTimer += MainBase::deltaTime;
  if (stuckCheckTimer < 1 || !driver.isMainPlayer || LevelController::instance->RunGoalReached) return;
  stuckCheckTimer -= 1;
  const Vector3 position = driver.basicRunner->Position();
  if (position.y - lastPosition.y > 2 || std::abs(position.z - lastPosition.z) > 2) {
    lastPosition = position;
    stuckCheckCounter = 0;
  } else if (++stuckCheckCounter == 10) {
    // The counter starts again after a report, so a runner that stays stuck is reported every ten
    // samples and not every second.
    std::string builder;
    Log::WriteError("Player stuck at pos " + Vector3Extensions::ToStringFull(position, builder) + " Block " +
                    LevelController::GetCurrentBlockString());
    stuckCheckCounter = 0;
  }
}

void BotScanMode::jumpOffDroneAtLast() {
  // Counts ticks, not seconds, and only those that get past the waits and blockers in
  // `tickRunner`. A tick here without lifting sets the count back to 0.
  framesLifting = driver.isMainPlayer && driver.basicRunner->IsIn(MOVEMENTSTATE::Lifting) ? framesLifting + 1 : 0;
  if (framesLifting < 300) return;
  framesLifting = 0;
  driver.checkSafeLaneAgainImmediate = true;
  driver.ActionTaken(true, Seen::Jump);
  driver.basicRunner->Jump(AutopilotController::swipeDistance);
}

void BotScanMode::lookAndAct() {
  if (CheckBestLaneBasicRunner()) return;
  const BasicRunnerController& runner = *driver.basicRunner;
  // The random number is drawn last, so it costs nothing for bots at the highest level or outside
  // the running state. The chance of 1 in 100 holds for each look, not for each second.
  const bool hasWhim =
      driver.skillLevel != AutopilotSkillLevel::Max && runner.IsIn(MOVEMENTSTATE::Running) && Random::value() <= 0.01f;
  if (!hasWhim) return TrackBasicRunnerOnObstacle();
  // Decides afresh, since the look above gave no action. The result is stored only after the check
  // for a lane outside the track, so a refused choice leaves `safeLane` as it was.
  const LaneState choice = GetSafeLane(runner.CurrentLane, minLaneDistance, driver.skillLevel);
  if (choice.CheckFlag(Seen::OutOfBounds)) return;
  driver.safeLane = choice;
  driver.PerformBasicRunnerAction();
}

// Returns true only if an action was started from the lanes. The sequence branches return false,
// so `lookAndAct` goes on to its other checks while gestures are being played.
bool BotScanMode::CheckBestLaneBasicRunner() {
  const BasicRunnerController& runner = *driver.basicRunner;
  const bool isPlayer = runner.MainController->characterType == CharacterType::Player;
  if (driver.isChangingLane() || (isPlayer && !runner.HasControl(CONTROLSTATE::MovementControl))) return false;
  if (driver.useSequences) {
    // The coroutine walks through `currentSequence` over several frames, so the sequence must not
    // be replaced while it runs.
    if (isRunningSequence()) return false;
    // The distance needed grows with speed: a `Movement.z` of 10 asks for 10 * 4 + 12 = 52.
    currentSequence = GetNextSequence((runner.Movement.z * 4 + minLaneDistance) * (driver.randomizeActions ? 3 : 1));
    sequenceExecution = engine::Scheduler::shared().start(ExecuteCurrentActionSequence());
    return false;
  }
  driver.safeLane = GetSafeLane(runner.CurrentLane, minLaneDistance, driver.skillLevel);
  if (driver.safeLane.CheckFlag(Seen::IsBad)) return false;
  driver.PerformBasicRunnerAction();
  return true;
}

// Jumps at the end of a roof.
void BotScanMode::TrackBasicRunnerOnObstacle() {
  BasicRunnerController& runner = *driver.basicRunner;
  if (!runner.OnHighGround || runner.IsOnRamp || !runner.IsIn(MOVEMENTSTATE::Running)) return;
  // Probes 1.5 m ahead of the runner's centre and 5 m down. No ground there means that the roof
  // ends, and the jump comes before the edge is reached. Ramps are left out above.
  const Vector3 start = runner.GetCenterInWorld() + Vector3::forward * 1.5f;
  if (!engine::Physics::lineCast(start, start - Vector3::up * 5, Gval::LayerMask_Ground))
    runner.Jump(AutopilotController::swipeDistance);
}

// Moves the runner one lane at a time towards the lane that belongs to its character index, after
// a random wait.
void BotScanMode::driftHome() {
  timeSinceLaneChange += MainBase::deltaTime;
  if (timeSinceLaneChange <= nextLaneChangePossible || driver.basicRunner->goalReached) return;
  timeSinceLaneChange = 0;
  nextLaneChangePossible = Random::range(2.0f, 4.5f);

  const std::int32_t lane = driver.basicRunner->CurrentLane;
  const std::int32_t step =
      std::clamp(LevelController::GetUniqueLayer(driver.basicRunner->characterIndex) - lane, -1, 1);
  std::int32_t target = lane + step;
  const bool isBad = std::ranges::count(driver.badLanes, target) > 0 || LevelController::IsLaneOutOfBounds(target);
  // Falls back to the other side, which is checked for bounds but not against `badLanes`. From
  // lane 0 with home lane 1, a bad lane 1 gives lane -1. If the other side is out of bounds, the
  // first target stands.
  if (isBad && !LevelController::IsLaneOutOfBounds(lane - step)) target = lane - step;

  // Flags of 0 leave nothing pending, as the swipe is made right here.
  driver.safeLane = {0, target};
  // Starts the count at -10 to -1, so it needs up to ten more ticks to get back to 0.
  driver.framesSinceAction = Random::range(-10, 0);
  driver.swipeTo(target > lane ? 1 : -1);
  // The first drift also records the lane being left, so that later drifts avoid both ends of the
  // move.
  if (driver.badLanes.empty()) driver.badLanes.push_back(lane);
  driver.badLanes.push_back(target);
}

// --- lanes

bool BotScanMode::IsCurrentLaneSafe(float minSafeDistance) const {
  const float half = minSafeDistance / 2;
  const Vector3 position = driver.transform().position();
  const Vector3 center(
      LevelController::GetLaneXPos(LevelController::GetClosestLane(position.x), 1), position.y, position.z + half);
  // The box is 0.6 of a lane wide, which keeps it clear of the neighbouring lanes. Its length
  // already covers the whole distance before it moves: for 24 it spans 0 to 24 m ahead, and the
  // sweep carries its front to 36 m.
  const Vector3 halfExtents(LevelController::LaneWidth * 0.3f, LevelController::LayerHeight * 2, half);
  std::array<engine::RayHit, 4> hits;
  const int count = engine::Physics::boxSweep(
      center, halfExtents, Vector3::forward, half, Gval::LayerMask_Ground | Gval::LayerMask_Trigger, hits);
  for (int i = 0; i < count; ++i) {
    if (isHoleTrigger(*hits[i].collider)) return false;
    const auto object = hits[i].collider->getComponentInParents<LaneObject>();
    if (!object) continue;
    // A ramp makes the lane safe only as the first hit in the list; later on it is passed over.
    // For a chase object any other lane object is unsafe, while a runner ignores those whose top
    // lies below its centre.
    if (object->RampCollider) {
      if (i == 0) return true;
    } else if (!driver.basicRunner || object->GetTopPosition().y >= driver.basicRunner->GetCenterInWorld().y) {
      return false;
    }
  }
  return true;
}

// One third each for a jump, a slide and a lane change: 0.2 jumps, 0.5 slides and 0.9 draws a step
// of -1, 0 or 1. A step off the track becomes a state without flags on the start lane, which asks
// for nothing.
static LaneState randomAction(std::int32_t startLane) {
  const float choice = Random::value();
  if (choice <= 0.6667f) return {choice <= 0.3334f ? Seen::Jump : Seen::Slide, startLane};
  const std::int32_t lane = startLane + Random::range(-1, 2);
  return LevelController::IsLaneOutOfBounds(lane) ? LaneState(0, startLane) : LaneState(Seen::Empty, lane);
}

void BotScanMode::GetBoxcastCenterAndHalfExtents(
    std::int32_t startLane, const Vector3& pos, Vector3& halfExtents, Vector3& center) {
  center = {LevelController::GetLaneXPos(startLane, 1), pos.y, pos.z};
  // Half a width of 1.4 lanes covers the start lane and 0.9 of each neighbour, so the box stops
  // short of the lanes beyond.
  halfExtents = {LevelController::LaneWidth * 1.4f, LevelController::LayerHeight * 3, 0.5f};
}

// Returns a copy, because `driver.laneStates` is reset at the next look. The steps rank the
// choices: a random action, an empty track, a ramp or trampoline, and last the scores.
LaneState BotScanMode::GetSafeLane(std::int32_t startLane, float range, AutopilotSkillLevel skill) {
  if (skill != AutopilotSkillLevel::Max && Random::value() <= driver.GetRandomActionChance())
    return randomAction(startLane);

  Vector3 halfExtents, center;
  GetBoxcastCenterAndHalfExtents(startLane, driver.transform().position(), halfExtents, center);
  std::array<engine::RayHit, 15> hits;
  // The box reaches 0.5 m ahead before it moves, so that much is taken off the distance: a range
  // of 12 sweeps 11.5 m and ends with its front at 12 m.
  const int count = engine::Physics::boxSweep(center,
      halfExtents,
      Vector3::forward,
      range - halfExtents.z,
      Gval::LayerMask_Ground | Gval::LayerMask_Trigger,
      hits);
  if (count == 0) return {Seen::Empty, startLane};

  driver.laneStates.Reset(startLane);
  // `noteHit` reads the runner's settings and speed, so hits are noted only for an enabled runner.
  // A chase object is judged by the lanes as `Reset` leaves them.
  if (driver.basicRunner && driver.basicRunner->enabled())
    for (int i = 0; i < count; ++i) noteHit(hits[i], startLane);
  const LaneState* const helpful = helpfulLane();
  return helpful ? *helpful : bestScoredLane();
}

// Enters one hit in the state of the lane nearest to it. Getting a state through `laneAt` clears
// `Empty`, which costs the lane the 20 points for a free one, even if the object is then rejected.
void BotScanMode::noteHit(const engine::RayHit& hit, std::int32_t startLane) {
  const Vector3 position = driver.transform().position();
  const engine::Bounds bounds = hit.collider->bounds();
  const auto object = hit.collider->getComponentInParents<LaneObject>();
  const auto laneAt = [&](float x) -> LaneState& {
    LaneState& state = driver.laneStates.GetLane(LevelController::GetClosestLane(x));
    state.ClearFlag(Seen::Empty);
    return state;
  };
  const auto note = [&](LaneState& state, std::int32_t what, float y) {
    state.EnableFlag(what);
    state.obstacleFrontZ = bounds.min.z;
    state.obstacleY = y;
    state.collider = hit.collider;
  };

  if (!object) {
    if (!isHoleTrigger(*hit.collider)) return;
    const Vector3 hole = hit.collider->transform().position();
    LaneState& state = laneAt(hole.x);
    // The flag is set in any case; the positions change only if `TrySetObstacleZ` accepts this
    // hole.
    state.EnableFlag(Seen::Hole);
    if (state.TrySetObstacleZ(bounds.min.z)) note(state, Seen::Hole, state.obstacleTopY = hole.y);
    return;
  }
  // Skips objects whose far end is more than 0.2 m behind the runner.
  if (bounds.max.z + 0.2f < position.z || object->ObjectType == LaneObjectType::Obstacle_Trigger) return;

  const float objectY = object->transform().position().y;
  if (object->ObjectType == LaneObjectType::Obstacle_T) {
    LaneState& state = laneAt(bounds.center().x);
    const BasicRunnerSettings& settings = *driver.basicRunner->Settings;
    // A trampoline counts only if its far end is still ahead once the runner has come down to it.
    // From 6 m above, a drop speed of 12 takes 0.5 s; a lane change of 0.2 s makes it 0.7 s, so at
    // 10 m per second the far end must be more than 7 m ahead. For one higher than the runner no
    // time is added.
    float secondsToGetThere = 0;
    if (objectY < position.y + 0.1f)
      secondsToGetThere = (position.y - bounds.center().y) / settings.DropSpeed +
                          (state.lane != startLane ? settings.LaneChangeDuration : 0);
    const bool isInReach = bounds.max.z > position.z + secondsToGetThere * driver.basicRunner->CurrentMovementSpeed();
    if (isInReach && (state.TrySetObstacleZ(bounds.min.z) || state.CheckFlag(Seen::OnHighGround)))
      note(state, Seen::Trampoline, objectY);
  } else if (object->RampCollider && hit.collider->object().layer() == Gval::layer_Ramp) {
    LaneState& state = laneAt(object->RampCollider->position().x);
    // A ramp that begins within 3 m is left out.
    if (bounds.min.z - 3 > position.z) note(state, Seen::Ramp, objectY);
  }
}

// Picks a lane for its ramp or trampoline, or returns null. One trampoline in any lane rules out
// all ramps for this look. The lane straight ahead is asked first, then a single side; if that
// side declines, the other is not asked. Each question may store a decision in the skip distance,
// so the order matters.
const LaneState* BotScanMode::helpfulLane() {
  const LaneStates& lanes = driver.laneStates;
  const std::int32_t help = lanes.AnyLaneHasFlag(Seen::Trampoline) ? Seen::Trampoline : Seen::Ramp;
  const auto takes = [&](const LaneState& state) {
    return state.CheckFlag(help) &&
           (help == Seen::Ramp ? PreferRamp(state.obstacleFrontZ) : PreferTrampoline(state.obstacleFrontZ));
  };
  if (takes(lanes.straight)) return &lanes.straight;
  const bool asksLeft = lanes.left.CheckFlag(help) && (!lanes.right.CheckFlag(help) || coinFlip());
  const LaneState& beside = asksLeft ? lanes.left : lanes.right;
  return takes(beside) ? &beside : nullptr;
}

LaneState BotScanMode::bestScoredLane() {
  const LaneStates& lanes = driver.laneStates;
  const Vector3 position = driver.transform().position();
  const std::int32_t left = CalculatePointsForLane(lanes.left, position);
  const std::int32_t straight = CalculatePointsForLane(lanes.straight, position);
  const std::int32_t right = CalculatePointsForLane(lanes.right, position);
  // Lanes out of bounds and lanes without flags score this low, so if all three do, there is
  // nothing to choose.
  if (std::max({left, straight, right}) <= -100) return lanes.invalid;

  const std::int32_t bestSide = std::max(left, right);
  bool turns = false;
  // A change is considered only if a side is clearly good or straight ahead is bad. With a hole
  // ahead (-10) and a free left lane (20), the runner turns. With 30, 20 and 20 no score is
  // negative, so it turns only one time in ten.
  if (bestSide >= 30 || straight < 0)
    turns = std::min({left, straight, right}) < 0 ? bestSide > straight : Random::range(0, 10) == 9;
  LaneState choice = !turns ? lanes.straight : (left == right ? coinFlip() : left > right) ? lanes.left : lanes.right;

  if (choice.CheckFlag(Seen::Jump | Seen::Slide)) {
    const bool canJump =
        !driver.basicRunner || AutopilotController::IsMovementStateOkForJump(driver.basicRunner->MovementState());
    // Leaves at most one of the two gestures. Where a jump is not possible, `Jump` is the one that
    // goes.
    choice.ClearFlag(canJump && coinFlip() ? Seen::Slide : Seen::Jump);
  }
  // Clearing the only gesture of a lane can leave no flags, which would read as nothing pending;
  // callers test for `IsBad`.
  if (choice.flags == 0) choice.flags = Seen::IsBad;
  return choice;
}

std::int32_t BotScanMode::CalculatePointsForLane(const LaneState& laneState, const Vector3& currentPos) {
  static constexpr std::pair<std::int32_t, std::int32_t> worth[] = {
      {Seen::IsBad, -100},
      {Seen::Jump, 10},
      {Seen::Slide, 10},
      {Seen::QuicklandCantReachObstacle, -1},
      {Seen::OnHighGround, 30},
      {Seen::QuicklandToTopOfObstacle, 40},
  };
  if (laneState.flags == 0) return -100;
  std::int32_t points = 0;
  for (const auto& [flag, value] : worth)
    if (laneState.CheckFlag(flag)) points += value;
  // Replaces the sum instead of adding to it, so no mix of good flags can make such a lane win.
  if (laneState.CheckFlag(Seen::OutOfBounds)) points = -10000;
  // A hole that begins behind the body is already beside or under it and costs 50; one still ahead
  // costs 10.
  if (laneState.CheckFlag(Seen::Hole)) points -= laneState.obstacleFrontZ < currentPos.z ? 50 : 10;
  if (laneState.CheckFlag(Seen::Empty)) points += 20;
  return points;
}

// Decides at random whether to use the ramp or trampoline at `z`. `skipZ` stores the decision: it is set to just before
// an object that is used, and behind one that is not.
static bool prefersHelpAt(float z, float& skipZ, bool always) {
  // The same object is seen on many looks, so the answer has to last. Taking one at 100 stores 99,
  // and the next look passes by 100 < 101; declining stores 105, and 100 < 105 fails. The refusal
  // also covers other objects before 105, even with `always`.
  if (z < skipZ) return false;
  if (z < skipZ + 2 || always) return true;
  const bool takes = coinFlip();
  skipZ = takes ? z - 1 : z + 5;
  return takes;
}

bool BotScanMode::PreferTrampoline(float obstacleZ) {
  return prefersHelpAt(obstacleZ, driver.skipTrampolineZ, driver.alwaysPreferTrampoline);
}

bool BotScanMode::PreferRamp(float obstacleZ) { return prefersHelpAt(obstacleZ, skipRampZ, driver.alwaysPreferRamp); }

// --- lists of gestures

static void appendRandomActions(std::vector<BotScanMode::AutopilotAction>& actions, int count) {
  using Action = BotScanMode::AutopilotAction;
  while (count-- > 0) actions.push_back(static_cast<Action>(Random::range(0, engine::toInt(Action::Count))));
}

// Measures from just in front of the collider. The order of the results is the one that
// `GetNextSequence` unpacks: left, right, straight, up, down. A missing neighbour gives -1, which
// loses against every real distance.
static std::array<float, 5> freeDistancesAround(const BasicRunnerController& runner) {
  std::int32_t row = 0, col = 0;
  PathSliceBuilder::Instance->GetRowColFromWorldPos(runner.Position() + Vector3::up * 0.66f, row, col);
  const float z = runner.Position().z + runner.StandCollider->center().z + runner.StandCollider->radius() + 0.4f;
  const auto in = [&](std::int32_t up, std::int32_t right) {
    return MainCharacterController::LaneSafeDistanceLeft(row + up, col + right, z, false, 0);
  };
  // The grid of free paths has three lanes, so there is nothing beyond the outer ones.
  return {runner.CurrentLane <= -1 ? -1 : in(0, -1),
      runner.CurrentLane >= 1 ? -1 : in(0, 1),
      in(0, 0),
      in(1, 0),
      in(-1, 0)};
}

BotScanMode::ActionSequence BotScanMode::GetNextSequence(float minDistance) const {
  using enum AutopilotAction;
  ActionSequence next;
  std::vector<AutopilotAction>& actions = next.autopilotActions;
  if (driver.randomizeActions) {
    // Random play needs no surroundings, so the list is long enough to run for a great many
    // frames, and its score and distances stay at their defaults.
    appendRandomActions(actions, Random::range(10'000, 100'000));
    return next;
  }

  const BasicRunnerController& runner = *driver.basicRunner;
  next.score = totalScore;
  next.distances = freeDistancesAround(runner);
  next.currentLane = runner.CurrentLane;
  next.currentState = runner.MovementState();
  for (const ActionSequence& known : actionSequences) {
    // Testing for equality first lets two equal infinities match, as their difference is not a
    // number.
    const auto isSame = [](float a, float b) { return a == b || std::abs(a - b) <= 0.01f; };
    // The list is sorted from the best down, so the first match is also the best one.
    if (known.score > totalScore && known.currentState == next.currentState &&
        std::ranges::equal(known.distances, next.distances, isSame))
      return known;
  }

  const auto [left, right, straight, up, down] = next.distances;
  if (left > std::max({minDistance, straight, right}))
    actions.push_back(InputLeft);
  else if (right > std::max({minDistance, straight, left}))
    actions.push_back(InputRight);
  else if (straight > std::max({minDistance, left, right}))
    actions.push_back(next.currentLane == -1 ? InputRight : InputLeft);
  if (std::max({left, straight, right}) < 0.1f) actions.clear();
  actions.push_back(up <= minDistance ? InputUp : InputDown);
  appendRandomActions(actions, Random::range(0, 2));
  return next;
}

// Takes its arguments by value, since a coroutine outlives the call that started it. Swipes finish
// at once, while a hold is repeated on each frame for 0.2 s and must end with `Release`.
static engine::Routine playGesture(engine::Ref<MovementController> runner, BotScanMode::AutopilotAction action) {
  using enum BotScanMode::AutopilotAction;
  constexpr float swipe = AutopilotController::swipeDistance;
  if (action == InputLeft) runner->MoveLeft(swipe);
  if (action == InputRight) runner->MoveRight(swipe);
  if (action == InputUp) runner->Jump(swipe);
  if (action == InputDown) runner->Slide(swipe);
  if (action == Wait100ms) co_await engine::seconds(0.1f);
  if (action != Hold200ms) co_return;
  for (float held = 0; held < 0.2f; held += engine::Time::frameTime()) {
    runner->Hold();
    co_await engine::nextFrame;
  }
  runner->Release();
}

engine::Routine BotScanMode::ExecuteCurrentActionSequence() {
  const engine::Ref<MovementController> runner = driver.basicRunner;
  for (const AutopilotAction action : currentSequence.autopilotActions) {
    // Checked before each gesture, because the runner can lose control or die during the pause
    // after the last one.
    while (!runner->enabled() || !runner->HasControl(CONTROLSTATE::FullControl) || runner->IsDead())
      co_await engine::nextFrame;
    co_await playGesture(runner, action);
    for (int frames = Random::range(0, 5); frames > 0; --frames) co_await engine::nextFrame;
    // A sequence that ends in death is removed and the total starts again at 0. Random play is
    // neither judged nor stored.
    if (!driver.randomizeActions && (runner->IsDead() || currentSequence.score < minScore)) {
      std::erase(actionSequences, currentSequence);
      totalScore = 0;
      co_return;
    }
  }
  if (!driver.randomizeActions) AddNewActionSequence(currentSequence);
}

// Keeps the list sorted and within its limit. `sequence` must not refer to an element of the list,
// as erasing and `pop_back` would change or destroy it.
void BotScanMode::AddNewActionSequence(const ActionSequence& sequence) {
  if (sequence.score < minScore) std::erase(actionSequences, sequence);
  if (sequence.score < minScore || sequence.isBad || std::ranges::count(actionSequences, sequence) > 0) return;
  if (actionSequences.size() >= maxActionSequences) {
    // When the list is full, a newcomer has to beat the worst entry; a tie is refused.
    if (actionSequences.back().score >= sequence.score) return;
    actionSequences.pop_back();
  }
  // Goes behind entries of the same score: a 5 added to 9, 5, 5, 2 lands just before the 2.
  actionSequences.insert(
      std::ranges::upper_bound(actionSequences, sequence.score, std::greater{}, &ActionSequence::score), sequence);
}

void BotScanMode::DestroyCurrentSequence() {
  StopExecuting();
  // Comes before the changes below, because the comparison includes `isBad` and `score`, and the
  // stored copy would no longer match.
  std::erase(actionSequences, currentSequence);
  currentSequence.isBad = true;
  currentSequence.score = totalScore = 0;
}
