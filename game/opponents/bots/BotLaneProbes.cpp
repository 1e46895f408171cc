/*
 * Reads the track around a runner with line casts and turns each hit into a lane with action
 * flags. `LaneAnalytics` gives a single hit its meaning. The ground and air checks combine several
 * such states and pick one lane to take. Position, lane and dodge distance are copied once in the
 * constructor, so an object serves one decision and is outdated as soon as the runner moves. Some
 * checks also act on the driver directly: they pause it, block it at the finish or ask it for a
 * landing.
 */
#include "game/opponents/bots/BotLaneProbes.hpp"

#include "engine/base/Random.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/util/gameplay/Gval.hpp"

using engine::Vector3;
namespace Seen = LaneStateFlags;

namespace {

constexpr float sightDistance = 12;
constexpr float stepHeight = 0.1f;  // metres; anything lower is not an obstacle

constexpr Vector3 ahead(float metres) { return {0, 0, metres}; }
constexpr Vector3 above(float metres) { return {0, metres, 0}; }
// How far below the feet the air checks expect ground. With layers 2 m high this is 3.5 m.
float landingDepth() { return 1.75f * LevelController::LayerHeight; }
bool byChance(float percent) { return AutopilotController::MakeDecision(percent); }

bool isTriggerOf(const engine::RayHit& hit, GLOBALTYPE type) {
  const auto trigger = hit.collider->getComponent<LevelTrigger>();
  return trigger && trigger->GlobalType == type;
}

// Replaces all flags but keeps the lane and the obstacle's measurements. It changes the caller's
// state and returns the same object, so `return makeJump(straight)` also updates `straight`.
LaneState& makeJump(LaneState& state) {
  state.flags = Seen::Jump;
  return state;
}

// Returns one of the sides that fit, at random if both do, or nullopt.
std::optional<LaneState> drawSide(const LaneState& left, bool leftFits, const LaneState& right, bool rightFits) {
  if (leftFits && rightFits) return engine::Random::range(0, 2) == 0 ? left : right;
  if (leftFits || rightFits) return leftFits ? left : right;
  return std::nullopt;
}

}  // namespace

// The dodge distance grows with speed: at 10 m/s and 0.2 s per lane change it is 2.5 * 10 * 0.2 =
// 5 m. `waist` is computed from `feet`, so `feet` must stay declared before it.
BotLaneProbes::BotLaneProbes(AutopilotController& driver_)
    : driver(driver_),
      runner(*driver_.basicRunner),
      currentLane(runner.CurrentLane),
      feet(runner.Position()),
      waist(feet + above(LevelController::LayerHeight / 2)),
      dodgeDistance(2.5f * runner.CurrentMovementSpeed() * runner.Settings->LaneChangeDuration) {}

// `side` is a multiplier here, so 3 or -3 reaches three lanes away.
Vector3 BotLaneProbes::across(std::int32_t side) const { return {side * LevelController::LaneWidth, 0, 0}; }

// The height is 0 and not that of the feet, so a line from the bot to this point slopes down to
// the ground.
Vector3 BotLaneProbes::groundAhead(std::int32_t side, float distance) const {
  return Vector3(feet.x, 0, feet.z + distance) + across(side);
}

// --- random decisions

bool BotLaneProbes::noticesIt() const { return byChance(driver.skill); }
bool BotLaneProbes::jumpsRatherThanDodges() const { return byChance(driver.behavior.H1JumpOverPercent); }
bool BotLaneProbes::slidesRatherThanJumps() const { return byChance(70); }
bool BotLaneProbes::triesWallRun() const { return byChance(driver.behavior.BelowAbyssTryWallrunPercent); }

// --- line casts and their meaning

engine::RayHit BotLaneProbes::CastLaneObject(const Vector3& start, const Vector3& end) {
  // Only the first hit counts. A zipline trigger therefore hides whatever lies behind it, because
  // the cast is not continued past it.
  const engine::RayHit hit = engine::Physics::lineCast(start, end, Gval::LayerMask_Trigger | Gval::LayerMask_Ground);
  return hit && !isTriggerOf(hit, GLOBALTYPE::ZiplineTrigger) ? hit : engine::RayHit{};
}

LaneState BotLaneProbes::look(std::int32_t side, const Vector3& start, const Vector3& end) {
  return LaneAnalytics(currentLane + side, CastLaneObject(start, end));
}

// Starts with `Empty` and replaces or extends that flag only for a lane object or a hole. Any
// other hit leaves the lane `Empty`.
LaneState BotLaneProbes::LaneAnalytics(std::int32_t lane, const engine::RayHit& hit) {
  LaneState state(Seen::Empty, lane);
  if (hit) {
    if (const auto object = hit.collider->getComponentInParents<LaneObject>()) {
      judgeObject(state, *object, hit);
    } else if (isTriggerOf(hit, GLOBALTYPE::Hole)) {
      state.flags = Seen::Hole;
      state.collider = hit.collider;
      state.obstacleFrontZ = hit.collider->bounds().min.z;
      state.obstacleY = state.obstacleTopY = hit.collider->transform().position().y;
    }
  }
  // Only an `Empty` lane gets this flag. An object hit outside the track does not, so code that
  // must rule out such lanes also asks `IsLaneOutOfBounds`.
  if (state.CheckFlag(Seen::Empty) && LevelController::IsLaneOutOfBounds(lane)) state.EnableFlag(Seen::OutOfBounds);
  return state;
}

void BotLaneProbes::judgeObject(LaneState& state, const LaneObject& object, const engine::RayHit& hit) {
  using enum LaneObjectType;
  const engine::Bounds bounds = hit.collider->bounds();
  state.collider = hit.collider;
  state.obstacleFrontZ = bounds.min.z;
  state.obstacleY = hit.collider->transform().position().y;
  state.obstacleTopY = bounds.max.y;
  // An object whose top is less than 0.1 m above the feet stays `Empty`: with feet at 2 m, a top
  // at 2.05 m is no obstacle, but one at 2.2 m is.
  if (bounds.max.y >= feet.y + stepHeight) state.flags = Seen::RunningCanReachObstacle;

  // Some types replace the flags set so far, others add to them. The ramp and normal checks below
  // build on the result, so they must come after this.
  switch (object.ObjectType) {
    case Obstacle_Floor: state.flags = Seen::Floor; break;
    case Obstacle_Opening: judgeWindow(state, object); break;
    case Obstacle_Zipline_Start:
    case Obstacle_Zipline_End:
    case Obstacle_T: judgePad(state, object); break;
    case Obstacle_Trigger: driver.EnableBlocker(AutopilotController::LevelCompleted); break;
    case Obstacle_H1g:
    case Obstacle_H1W2g:
    case Obstacle_H1W3g:
    case Obstacle_H2g:
    case Obstacle_H2W2g:
    case Obstacle_H2W3g:
    case Obstacle_H3g: state.EnableFlag(Seen::Slide); break;
    default: break;
  }

  // A ramp is not an obstacle, so both earlier flags go. It is offered as `Ramp` only while its
  // front is more than one lane width ahead; closer than that, there is no room left to change
  // onto it.
  if (object.RampCollider && hit.collider->object().layer() == Gval::layer_Ramp) {
    state.ClearFlag(Seen::Empty | Seen::RunningCanReachObstacle);
    if (feet.z < bounds.min.z - LevelController::LaneWidth) {
      state.EnableFlag(Seen::Ramp);
      state.obstacleY = object.transform().position().y;
    }
  }

  // The direction of the face decides the rest. Tops and slopes end here. A face that points
  // purely sideways can be run along and replaces all other flags; one that points purely along
  // the track is a front wall.
  if (hit.normal.y != 0) return;
  if (hit.normal.z == 0) {
    state.flags = Seen::TryWallrun;
  } else if (hit.normal.x == 0 && state.CheckFlag(Seen::RunningCanReachObstacle)) {
    state.ClearFlag(Seen::Empty);
    state.EnableFlag(Seen::CanReachFrontWall);
  }
}

// Returns the first solid part of the object that rises above `y`. The bot tries to get on top of it.
static engine::Ref<engine::Collider> firstPartAbove(const engine::SceneObject& object, float y) {
  // An inactive object is skipped together with its children. The search goes depth first, so the
  // order of the children decides which part is returned, not its height.
  if (!object.activeSelf()) return {};
  if (engine::Layers::mask(object.layer()) & Gval::LayerMask_Obstacle)
    for (engine::Component* component : object.components())
      if (component->isA<engine::Collider>() && static_cast<engine::Collider*>(component)->bounds().max.y >= y)
        return static_cast<engine::Collider*>(component);
  for (const engine::Transform* child : object.transform().children())
    if (const auto part = firstPartAbove(child->object(), y)) return part;
  return {};
}

// A window with no part above the feet can be run through. Otherwise the collider and heights
// switch from the collider that was hit to that part, and `LandToTopOfObstacle` makes
// `meetObstacle` stay in the lane. `obstacleFrontZ` still belongs to the original hit.
void BotLaneProbes::judgeWindow(LaneState& state, const LaneObject& object) const {
  state.ClearFlag(Seen::RunningCanReachObstacle);
  state.EnableFlag(Seen::Opening);
  const auto sill = firstPartAbove(object.object(), feet.y + stepHeight);
  if (!sill) return;
  state.collider = sill;
  state.obstacleY = sill->transform().position().y;
  state.obstacleTopY = sill->bounds().max.y;
  state.EnableFlag(Seen::RunningCanReachObstacle | Seen::LandToTopOfObstacle);
}

void BotLaneProbes::judgePad(LaneState& state, const LaneObject& object) const {
  const auto trigger = object.getComponentInChildren<LevelTrigger>();
  if (!trigger) return;
  const engine::Bounds bounds = state.collider->bounds();
  // A bot above the pad moves on while it drops. From 4 m above the centre, at a drop speed of 8
  // and a running speed of 10, it needs 0.5 s and covers 5 m, so the pad must end more than 5 m
  // ahead to count as a trampoline. If the pad is not below the feet, the time is 0.
  const float secondsToDrop =
      state.obstacleY < feet.y + stepHeight ? (feet.y - bounds.center().y) / runner.Settings->DropSpeed : 0;
  if (trigger->GlobalType == GLOBALTYPE::SlowDownTrigger)
    state.flags = Seen::RunningCanReachObstacle;
  else
    state.flags = bounds.max.z > feet.z + secondsToDrop * runner.CurrentMovementSpeed() ? Seen::Trampoline : 0;
}

// --- on the ground

LaneState BotLaneProbes::InGroundControll(LaneState& straight) {
  // The line at waist height takes precedence. The one just above the ground is cast only if the
  // first finds nothing, to catch low objects.
  engine::RayHit hit = CastLaneObject(waist, waist + ahead(sightDistance));
  if (!hit) hit = CastLaneObject(feet + above(stepHeight), feet + above(stepHeight) + ahead(sightDistance));
  if (!hit) {
    const bool isOnRoof = LevelController::GetLayer(feet.y) != LAYER::Bottom && runner.IsIn(MOVEMENTSTATE::Running);
    return isOnRoof && CastLaneObject(feet + ahead(1.3f), groundAhead(0, 1.3f)) ? makeJump(straight) : straight;
  }

  straight = LaneAnalytics(currentLane, hit);
  if (!noticesIt() && (!straight.CheckFlag(Seen::Trampoline) || driver.behavior.UseHelpfulElement)) {
    straight.flags = 0;
    // The pause reaches 0.2 m past the front of what was overlooked. Without it, the next check
    // would draw again, and the bot would notice far more often than its skill says.
    driver.SetPausedUntilWorldZ(straight.obstacleFrontZ + 0.2f);
    return straight;
  }
  if (straight.CheckFlag(Seen::RunningCanReachObstacle)) return meetObstacle(straight, hit.point);
  if (straight.CheckFlag(Seen::Hole)) return meetHole(straight, hit.point);
  return look(0, waist + ahead(1.5f), groundAhead(0, 1.5f)).CheckFlag(Seen::Hole) ? makeJump(straight) : straight;
}

// Tries staying in the lane first, then a side lane, and jumps if neither is possible. The random
// draw happens only if the obstacle can be jumped over at all. Sliding needs the `Slide` flag, and
// even then 30% of the bots' choices are a jump.
LaneState BotLaneProbes::meetObstacle(LaneState& straight, const Vector3& hitPoint) {
  const bool staysInLane =
      (driver.CanJumpOver(straight, feet) && jumpsRatherThanDodges()) || straight.CheckFlag(Seen::LandToTopOfObstacle);
  if (staysInLane) return straight.CheckFlag(Seen::Slide) && slidesRatherThanJumps() ? straight : makeJump(straight);
  if (const auto beside = searchSides(feet + above(stepHeight), hitPoint)) return *beside;
  return makeJump(straight);
}

// Works through the options in order: a plain jump over a short hole, a wall run by chance, a side
// lane, a wall run without a draw, and finally a jump even though the hole is long.
LaneState BotLaneProbes::meetHole(LaneState& straight, const Vector3& hitPoint) {
  constexpr float longestSimpleJump = 4.51f;
  if (straight.collider->bounds().size().z <= longestSimpleJump) return makeJump(straight);
  if (triesWallRun())
    if (const auto wall = wallBeside()) return *wall;

  if (auto beside = searchSides(feet, hitPoint)) {
    if (beside->CheckFlag(Seen::Opening)) beside->EnableFlag(Seen::Jump);
    const Vector3 leaning = feet + Vector3::right * static_cast<float>(beside->lane - currentLane);
    // An `Empty` side lane is accepted only if a line straight ahead, 1 m to that side, also hits
    // nothing. The diagonal casts in `searchSides` cover only the dodge distance. A side with a
    // ramp, window or trampoline skips this test.
    if (!beside->CheckFlag(Seen::Empty) || !CastLaneObject(leaning, leaning + ahead(sightDistance))) return *beside;
  }
  if (driver.behavior.FrontAbyssTryWallrunPercent > 0)
    if (const auto wall = wallBeside()) return *wall;
  return makeJump(straight);
}

// Casts diagonally from the bot to the point where a lane change would end, at waist height and,
// if that is clear, from `lowStart`. Obstacles pass a start slightly above the feet, holes the
// feet themselves.
std::optional<LaneState> BotLaneProbes::searchSides(const Vector3& lowStart, const Vector3& hitPoint) {
  const auto verdictOn = [&](std::int32_t side) {
    const Vector3 dodge = ahead(dodgeDistance) + across(side);
    const engine::RayHit high = CastLaneObject(waist, waist + dodge);
    return LaneAnalytics(currentLane + side, high ? high : CastLaneObject(lowStart, lowStart + dodge));
  };
  const LaneState left = verdictOn(-1), right = verdictOn(1);
  return GetLanePrefer(left, right, dodgeDistance, hitPoint);
}

std::optional<LaneState> BotLaneProbes::GetLanePrefer(
    const LaneState& left, const LaneState& right, float dodge, const Vector3& hitPoint) {
  // The order of the names is the ranking, because `std::max` compares them below. A new tier must
  // be inserted at its rank.
  enum Tier { None, Free, Window, Ramp, Trampoline };
  const auto tierOf = [&](const LaneState& beside, std::int32_t side) {
    if (LevelController::IsLaneOutOfBounds(beside.lane)) return None;
    // A trampoline that fails this test ends as `None` unless it also counts as a ramp, because it
    // carries no `Empty` flag.
    if (driver.behavior.UseHelpfulElement && beside.CheckFlag(Seen::Trampoline) && !HoleBeside(side, dodge))
      return Trampoline;
    if (beside.CheckFlag(Seen::Ramp)) return Ramp;
    if (beside.CheckFlag(Seen::Opening)) return Window;
    if (!beside.CheckFlag(Seen::Empty) || HoleBeside(side, dodge)) return None;
    // The lane may be free where the dodge ends and still have a hole beside the obstacle, so a
    // point 0.5 m behind the hit is checked as well.
    const Vector3 nextToHit = hitPoint + ahead(0.5f) + across(side);
    return look(side, nextToHit + above(1), {nextToHit.x, 0, nextToHit.z}).CheckFlag(Seen::Hole) ? None : Free;
  };
  const Tier leftTier = tierOf(left, -1), rightTier = tierOf(right, 1);
  // `Free` is the minimum, so two sides of tier `None` match nothing and the result is nullopt.
  // With a window on the left and a ramp on the right, only the ramp matches; two free lanes are
  // drawn at random.
  const Tier best = std::max({leftTier, rightTier, Free});
  return drawSide(left, leftTier == best, right, rightTier == best);
}

bool BotLaneProbes::HoleBeside(std::int32_t side, float distance) {
  const Vector3 there = feet + ahead(distance) + across(side);
  return look(side, there + above(1), there - above(2.75f * LevelController::LayerHeight)).CheckFlag(Seen::Hole);
}

// --- walls

bool BotLaneProbes::isWallToRunAlong(std::int32_t side, const LaneState& verdict) const {
  // A face at the side is not enough: the lane must exist, and the way to the wall, 1 m sideways
  // and a little beyond the dodge distance, must be clear.
  return verdict.CheckFlag(Seen::TryWallrun) && !LevelController::IsLaneOutOfBounds(verdict.lane) &&
         !CastLaneObject(waist, waist + Vector3(side, 0, dodgeDistance + 1));
}

// The casts go exactly sideways, one lane width far. `LaneAnalytics` then reports a wall's side
// face as `TryWallrun`.
LaneState BotLaneProbes::FindWallrunLane(std::int32_t lane, const Vector3& start) {
  const LaneState left = LaneAnalytics(lane - 1, CastLaneObject(start, start + across(-1)));
  const LaneState right = LaneAnalytics(lane + 1, CastLaneObject(start, start + across(1)));
  return drawSide(left, isWallToRunAlong(-1, left), right, isWallToRunAlong(1, right))
      .value_or(LaneState(Seen::IsBad, lane));
}

std::optional<LaneState> BotLaneProbes::wallBeside() {
  const LaneState wall = FindWallrunLane(currentLane, feet);
  return wall.CheckFlag(Seen::IsBad) ? std::nullopt : std::optional(wall);
}

// --- in the air

bool BotLaneProbes::InAirControl(LaneState& straight) {
  // The expected landing point: 1.75 layers below the feet and 1.5 m ahead.
  const Vector3 landing = feet - above(landingDepth()) + ahead(1.5f);
  if (const engine::RayHit hit = CastLaneObject(feet + above(0.5f), landing)) {
    straight = LaneAnalytics(currentLane, hit);
    if (straight.CheckFlag(Seen::Hole)) return avoidHoleBelow(straight, landing);
    // Solid ground below needs a decision only if a stumble is pending. Otherwise the result is
    // false, and the caller goes on with the ground check.
    if (runner.StumbleRequestPending) driver.SafeLanding(straight, false);
    return runner.StumbleRequestPending;
  }

  // Nothing was hit, so the height above the ground decides. With 2 m layers, a pending stumble
  // asks for a landing below 3.5 m unless a jump is in progress, and a dropping bot does so from 2
  // m downwards.
  const float height = feet.y - LevelController::GetGroundYPos();
  const bool wouldStumble = height < landingDepth() && runner.StumbleRequestPending && !runner.JumpInProgress;
  if (wouldStumble || (height <= LevelController::LayerHeight && runner.IsIn(MOVEMENTSTATE::Dropping))) {
    driver.SafeLanding(straight, false);
    return true;
  }
  // This may already move `straight` to another lane. The ground check that follows false works on
  // the same state and overwrites it only if it finds something ahead.
  lookFarBelow(straight);
  return false;
}

bool BotLaneProbes::avoidHoleBelow(LaneState& straight, const Vector3& landing) {
  if (!noticesIt()) {
    straight.flags = 0;
    // Returning true also keeps the ground check from reacting to the hole that the bot has just
    // overlooked.
    driver.SetPausedUntilWorldZ(feet.z + 1.5f);
    return true;
  }
  // Stores a choice in `straight` if there is one and tells whether it did, so the options below
  // can be chained in order of preference.
  const auto take = [&](const std::optional<LaneState>& choice) {
    if (choice) straight = *choice;
    return choice.has_value();
  };
  if (triesWallRun() && take(wallBeside())) return true;

  const LaneState left = look(-1, feet, landing + across(-1)), right = look(1, feet, landing + across(1));
  const bool leftFits = !left.CheckFlagAny(Seen::Hole | Seen::OutOfBounds);
  const bool rightFits = !right.CheckFlagAny(Seen::Hole | Seen::OutOfBounds);
  if (leftFits && rightFits) {
    const float depth = landingDepth() + 1.5f;
    // Estimates where the bot comes down if it stays in its lane. With 2 m layers the depth is 3.5
    // + 1.5 = 5 m; at a drop speed of 10 and a running speed of 12 that takes 0.5 s, so it looks 6
    // + 1.5 = 7.5 m ahead. If there is no hole, the bot keeps its lane.
    const float flight = depth / runner.Settings->DropSpeed * runner.CurrentMovementSpeed() + 1.5f;
    if (!look(0, feet, groundAhead(0, flight) - above(depth)).CheckFlag(Seen::Hole)) {
      straight.EnableFlag(Seen::Jump);
      return false;
    }
  }
  if (take(drawSide(left, leftFits, right, rightFits))) return true;

  // Neither side has ground. A bot with something ahead, or on layer `H2` or lower, simply jumps.
  // Higher up it tries a wall first, this time without a draw: the percentage only has to be above
  // 0.
  if (CastLaneObject(feet, feet + ahead(sightDistance)) || LevelController::GetLayer(feet.y) <= LAYER::H2) {
    makeJump(straight);
  } else if (driver.behavior.BelowAbyssTryWallrunPercent <= 0 || !take(wallBeside())) {
    makeJump(straight).obstacleFrontZ = -1;
    if (runner.CurrentJumpIndex == 1) OutOfJump(straight);
  }
  return true;
}

// Handles the case that the bot is high above a hole that is too long for a jump, with no ground on either side.
void BotLaneProbes::lookFarBelow(LaneState& straight) {
  if (!look(0, feet + above(0.5f), groundAhead(0, 1.5f)).CheckFlag(Seen::Hole)) return;
  // One lane without a hole at jump distance is enough to leave everything as it is. Only if all
  // three fail does the bot look for a way out.
  for (const std::int32_t side : {0, -1, 1})
    if (!look(side, feet + across(side), groundAhead(side, runner.Settings->JumpDistance))
             .CheckFlagAny(Seen::Hole | Seen::OutOfBounds))
      return;
  OutOfJump(straight);
}

void BotLaneProbes::OutOfJump(LaneState& straight) {
  driver.checkSafeLaneAgainImmediate = true;
  float nearestWall = engine::Physics::unlimited;
  for (const std::int32_t side : {-1, 1}) {
    // The wall may be up to three lanes away, but the state names only the neighbouring lane, so
    // the bot approaches it one lane at a time. The nearer wall wins, and the left one if both are
    // equally far.
    const engine::RayHit hit = CastLaneObject(feet, feet + across(3 * side));
    const LaneState wall = LaneAnalytics(currentLane + side, hit);
    if (!isWallToRunAlong(side, wall) || hit.distance >= nearestWall) continue;
    nearestWall = hit.distance;
    straight = wall;
  }
  // A different lane means that a wall was found, so ground at the sides no longer matters.
  if (straight.lane != currentLane) return;

  const auto hasGround = [](const LaneState& beside) {
    return !beside.CheckFlag(Seen::Hole) && !LevelController::IsLaneOutOfBounds(beside.lane);
  };
  const LaneState left = look(-1, feet + above(0.5f), groundAhead(-1, 1.5f));
  const LaneState right = look(1, feet + above(0.5f), groundAhead(1, 1.5f));
  // If neither side has ground, the earlier decision in `straight` stands.
  straight = drawSide(left, hasGround(left), right, hasGround(right)).value_or(straight);
}
