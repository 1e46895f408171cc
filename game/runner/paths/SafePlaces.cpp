// MainCharacterController: finds a safe place from which to continue, and moves the character there.

#include "game/framework/core/Log.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/maths/VectorExtensions.hpp"

#include <algorithm>
#include <cmath>
#include <optional>

using engine::Physics;
using engine::RayHit;
using engine::Ref;
using engine::Vector3;
using Vector3Extensions::ToStringFull;

namespace {

using Brain = MainCharacterController;

constexpr float safeRunUp = 20;  // metres that must be free ahead
constexpr std::int32_t usualSafetyCounter = 20;
constexpr float nowhere = -LevelController::infinity;

struct Cell {
  std::int32_t row = 0, col = 0;
};

// The position is raised by 0.66 before the lookup, so a row whose ray runs less than that above
// the feet is passed over in favour of the next one.
Cell cellAt(const Vector3& feet) {
  Cell cell;
  PathSliceBuilder::Instance->GetRowColFromWorldPos(feet + Vector3::up * 0.66f, cell.row, cell.col);
  return cell;
}

// Returns null outside the grid, so callers may ask for neighbours without checking the range. The
// pointer leads into the ring buffer, where a later scan can overwrite the slice, so it must not
// be kept.
const Slice* sliceAt(std::int32_t row, std::int32_t col, float z) {
  if (row < 0 || row >= PathSliceBuilder::CountRows || col < 0 || col >= PathSliceBuilder::CountCols) return nullptr;
  const LaneSlices& cell = PathSliceBuilder::Instance->MyLaneSlices[row][col];
  // A cell that waits for its reset still holds slices of the previous height, so it counts as
  // empty.
  const std::int32_t index = cell.NeedReset ? -1 : cell.FindSlice(z);
  return index < 0 ? nullptr : &cell.Slices[index];
}

// `FindSlice` checks only where slices start. It can return the open slice for a z beyond its end,
// or the oldest slice of a long ring for a z before its start, so the range needs this test.
bool contains(const Slice& slice, float z) { return slice.StartPosZ <= z && z <= slice.EndPosZ(); }

float lookAheadZ(float z, const engine::SphereCollider& body) { return z + body.center().z + body.radius() + 0.4f; }

template <std::size_t capacity> struct BoxHits {
  BoxHits(const Vector3& center, const Vector3& halfExtents, const Vector3& way, std::int32_t layers)
      : count(Physics::boxSweep(center, halfExtents, way, way.length(), layers, hits)) {}
  const RayHit* begin() const { return hits.data(); }
  const RayHit* end() const { return hits.data() + count; }

  // Must be declared before `count`. Members are initialised in the order of declaration, and the
  // initialiser of `count` lets the sweep write into this array.
  std::array<RayHit, capacity> hits;
  int count;
};

// --- places beside or above the character

// A cell near the character, with the free metres in it.
struct Candidate {
  Cell cell;
  // Metres added to the height of the cell when the character is moved there.
  float lift = 0;
  // Negative if the cell cannot be used. The default of 0 also keeps a candidate from being
  // chosen, since `freest` asks for more than 0.
  float free = 0;
};

// If both candidates are safe, keeps only the better one; if they are equal, the right one.
void dropTheWorse(Candidate& left, Candidate& right) {
  // For 25 and 30 free metres, the left one is set to 0 and `firstSafe` passes over it. If only
  // one side is safe, or neither, both values stay as measured.
  if (left.free >= safeRunUp && right.free >= safeRunUp) (left.free <= right.free ? left : right).free = 0;
}

std::optional<Candidate> firstSafe(std::initializer_list<Candidate> candidates) {
  // The order of the list is the order of preference: a later candidate with more room does not
  // win over an earlier one that is safe.
  for (const Candidate& candidate : candidates)
    if (candidate.free >= safeRunUp) return candidate;
  return std::nullopt;
}

std::optional<Candidate> freest(std::initializer_list<Candidate> candidates) {
  // The list must not be empty. Among equal values the first one wins, so the order of the list
  // decides ties.
  const Candidate best = *std::ranges::max_element(candidates, {}, &Candidate::free);
  return best.free > 0 ? std::optional(best) : std::nullopt;
}

// Writes the measured values to `measured`, for the error report.
std::optional<Candidate> chooseNearbyCell(
    Cell from, float z, bool allowMoveForward, bool allowDoubleLaneChange, std::string& measured) {
  // The offsets may lead out of the grid; such a cell is measured as -1 and so drops out by
  // itself.
  const auto measure = [&](std::int32_t up, std::int32_t right, bool withGround, float onTrigger, float lift) {
    const Cell cell{from.row + up, from.col + right};
    return Candidate{cell, lift, Brain::LaneSafeDistanceLeft(cell.row, cell.col, z, withGround, onTrigger)};
  };
  const Candidate own = measure(0, 0, true, 0, 1), up = measure(1, 0, true, 0, 1);
  // The sides pass 1 as the minimum before a trigger. A free slice that ends at a trigger in 0.3
  // metres then counts as 1 metre, which is still not safe but may win in `freest`.
  Candidate left = measure(0, -1, true, 1, 0), right = measure(0, 1, true, 1, 0);
  dropTheWorse(left, right);
  if (const auto safe = firstSafe({own, left, right, up})) return safe;

  // Two lanes to the side exist only from an outer lane. From the middle lane both cells lie
  // outside the grid.
  const Candidate left2 = allowDoubleLaneChange ? measure(0, -2, true, 0, 0) : Candidate{};
  const Candidate right2 = allowDoubleLaneChange ? measure(0, 2, true, 0, 0) : Candidate{};
  const std::optional<Candidate> near = freest({left, right, left2, right2, up, own});
  // Without `allowMoveForward`, any free room nearby is enough. Otherwise the higher cells get a
  // chance to offer a full run-up first.
  if (near && !allowMoveForward) return near;

  // These cells are measured without the ground row, so a hole or an obstacle there does not
  // shorten them.
  Candidate upLeft = measure(1, -1, false, 0, 1), upRight = measure(1, 1, false, 0, 1);
  const Candidate upUp = measure(2, 0, false, 0, 1), upUpUp = measure(3, 0, false, 0, 1);
  dropTheWorse(upLeft, upRight);
  if (const auto safe = firstSafe({upLeft, upRight, upUp, upUpUp})) return safe;

  const std::pair<const char*, Candidate> named[] = {{"left", left},
      {"right", right},
      {"up", up},
      {"upLeft", upLeft},
      {"upRight", upRight},
      {"upUp", upUp},
      {"upUpUp", upUpUp}};
  for (const auto& [name, candidate] : named)
    measured += std::string(" ") + name + "Ok " + std::to_string(candidate.free);
  // Nothing is safe, so the cell with the most room is taken, and the result is empty if no cell
  // has any.
  return freest({near.value_or(Candidate{}), upLeft, upRight, upUp, upUpUp});
}

// --- places ahead

Candidate bestInRow(std::int32_t row, float z, bool withGround) {
  std::array<float, PathSliceBuilder::CountCols> free;
  for (std::int32_t col = 0; col < PathSliceBuilder::CountCols; ++col)
    free[col] = Brain::LaneSafeDistanceLeft(row, col, z, withGround, 0);
  Candidate best;
  // `GetBestIndex` also fills in `best.free`. If the lanes are equal, the left one is returned,
  // even if all of them are blocked, so callers have to look at `free` as well.
  best.cell = {row, Brain::GetBestIndex(free, best.free)};
  return best;
}

// Returns a safe cell on the ground or on top of a long obstacle.
std::optional<Cell> safeCellAt(float z) {
  constexpr float longObstacle = 10;
  for (std::int32_t row = 1; row <= 3; ++row) {
    const Candidate best = bestInRow(row, z, row == 1);
    if (best.free < safeRunUp) continue;
    // `GetSliceDistanceLeft` writes both values before `below` is read; the order of the two
    // conditions below must therefore stay.
    Slice::FieldType below;
    Slice::Change change;
    // A higher row needs something to stand on. If the row below is blocked for another 12 metres,
    // the cell is accepted; with only 6 metres left, the search goes on one row higher.
    if (row == 1 || (Brain::GetSliceDistanceLeft(row - 1, best.cell.col, z, below, change) >= longObstacle &&
                        below == Slice::FieldType::Bad))
      return best.cell;
  }
  return std::nullopt;
}

// If the character has gone beyond the track, returns the last z that is still on it.
std::optional<float> wayBackOntoTrack(float z) {
  LevelController& level = *LevelController::instance;
  if (z <= level.forcedTransitionBlockNearZ)
    return z > level.zPosForNextBlock ? std::optional(level.zPosForNextBlock) : std::nullopt;
  // Using the transition block also clears it, so this happens once for each block. With its near
  // end at 300 and the character at 310, the result is 280 and both ends return to infinity.
  level.forcedTransitionBlockFarZ = LevelController::infinity;
  return std::exchange(level.forcedTransitionBlockNearZ, LevelController::infinity) - 20;
}

// Raises `target` to the top of the object there. Returns false above a hole.
bool findFooting(Vector3& target, float characterHeight) {
  const float lane = LevelController::LaneWidth;
  const Vector3 center(
      LevelController::GetLaneXPos(LevelController::GetClosestLane(target.x), 1), target.y, target.z + 3);
  // The box reaches from `target.z` to 6 metres beyond it and is swept 3 metres down.
  const BoxHits<4> hits(
      center, {0.4f * lane, 6 * lane, 3}, {0, -3, 0}, Gval::LayerMask_Ground | Gval::LayerMask_Trigger);
  for (const RayHit& hit : hits) {
    const Ref<LevelTrigger> trigger = hit.collider->getComponent<LevelTrigger>();
    if (trigger && trigger->GlobalType == GLOBALTYPE::Hole) {
      Log::WriteError("Tried to warp on top of a hole. This is bad. Need to warp again. center " +
                      ToStringFull(center) + " attemptedPos " + ToStringFull(target));
      // The caller keeps the changed z, so that the next attempt starts 2 metres further on.
      target.z += 2;
      return false;
    }
    const Ref<LaneObject> object = GameUtil::GetLaneObjectFromCollider(hit.collider);
    const bool isFixed = object && (object->ObjectType == LaneObjectType::Obstacle_Trigger ||
                                       object->destroyType == LaneObjectDestroyType::Indestructible);
    // Triggers, trigger obstacles and indestructible objects are no footing, so the next hit is
    // tried. If no hit remains, `target` is unchanged and the result is still true.
    if (trigger || isFixed || hit.collider->object().layer() == Gval::layer_Trigger) continue;
    target.y = GameUtil::GetBoxColliderHeight(hit.collider) + characterHeight + 0.5f;
    target.z += 0.5f;
    break;
  }
  return true;
}

// --- choice of a lane

// Returns the hits of this frame's movement in the character's own lane and beside it.
BoxHits<2> hitsAcrossLanes(const MovementController& controller, const Vector3& center, float halfDepth) {
  const float radius = controller.StandCollider->radius();
  return {center,
      {2 * radius + LevelController::LaneWidth, 4 * radius, halfDepth},
      controller.Movement,
      Gval::LayerMask_Obstacle | Gval::LayerMask_Trigger};
}

// The hit is tested first, because without one there is no collider to ask for its layer.
bool isRamp(const RayHit& hit) { return hit && hit.collider->object().layer() == Gval::layer_Ramp; }

}  // namespace

// The result is the smaller of the room in the cell and, for rows 1 and 2 on request, the room in
// row 0. With 30 metres in the cell and 12 on the ground it is 12, and with a blocked ground it is
// 0. A cell that is blocked or has no slice gives -1, while a ground cell without a slice sets no
// limit.
float Brain::LaneSafeDistanceLeft(
    std::int32_t row, std::int32_t col, float posZ, bool allowSearchBelow, float minDistanceOnTrigger) {
  const auto freeLength = [&](const Slice& slice, float unsafe) {
    if (slice.MyFieldType != Slice::FieldType::Good || !contains(slice, posZ)) return unsafe;
    const float length = slice.EndPosZ() - posZ;
    // The slice ends at a trigger and not at an obstacle, so the caller may ask for a minimum
    // length here.
    return slice.ForceChange == Slice::Change::Trigger ? std::max(length, minDistanceOnTrigger) : length;
  };
  const Slice* const own = sliceAt(row, col, posZ);
  if (!own) return -1;
  const Slice* const ground = allowSearchBelow && (row == 1 || row == 2) ? sliceAt(0, col, posZ) : nullptr;
  return std::min(freeLength(*own, -1), ground ? freeLength(*ground, 0) : LevelController::infinity);
}

// A slice that does not reach `posZ` still reports its type, together with the distance `nowhere`.
// The type therefore means something only along with the distance.
float Brain::GetSliceDistanceLeft(
    std::int32_t row, std::int32_t col, float posZ, Slice::FieldType& fieldType, Slice::Change& forceChange) {
  const Slice* const slice = sliceAt(row, col, posZ);
  fieldType = slice ? slice->MyFieldType : Slice::FieldType::Bad;
  forceChange = slice ? slice->ForceChange : Slice::Change::None;
  return slice && contains(*slice, posZ) ? slice->EndPosZ() - posZ : nowhere;
}

std::int32_t Brain::GetBestIndex(std::span<const float> values, float& best) {
  // Equal values give the first index. An empty span gives index 0 and `nowhere`.
  const auto found = std::ranges::max_element(values);
  best = values.empty() ? nowhere : *found;
  return static_cast<std::int32_t>(found - values.begin());
}

// Looks around the character first and then up to 19 metres back, in steps of one metre.
// `allowMoveForward` does not choose a place further ahead; it makes the search include higher
// cells even if a nearby one has some room.
void Brain::MoveToSafeLane(bool allowMoveForward, bool allowDoubleLaneChange) {
  constexpr int stepsBack = 20;
  Vector3 place = transform().position();
  const Cell from = cellAt(place);
  std::string measured;
  std::optional<Candidate> chosen = chooseNearbyCell(
      from, lookAheadZ(place.z, *BasicRunner->StandCollider), allowMoveForward, allowDoubleLaneChange, measured);

  // Captures `place` by reference, so that each call measures at the z of the current step.
  const auto beside = [&](std::int32_t right) {
    return Candidate{{from.row, from.col + right}, 0, LaneSafeDistanceLeft(1, from.col + right, place.z, true, 1)};
  };
  for (int step = 0; !chosen && step < stepsBack; ++step) {
    if (step > 0) place.z -= 1;
    chosen = freest({beside(-1), beside(-2), beside(1), beside(2)});
  }
  // The character stays where it is; only the measured values are reported.
  if (!chosen) {
    const std::string row = std::to_string(from.row), col = std::to_string(from.col);
    return Log::WriteError("No safe lane found from rowOrig " + row + " colOrig " + col + " row " + row + " col " +
                           col + measured + " pos " + ToStringFull(place));
  }
  const auto [row, col] = chosen->cell;
  WarpToPos(PathSliceBuilder::WorldPositionFromRowCol(row, col, place.z) + Vector3::up * chosen->lift,
      row,
      col,
      usualSafetyCounter);
}

void Brain::MoveToSafeContinueSpot(std::int32_t safetyCounter) {
  constexpr int tries = 40;
  Vector3 from = transform().position();
  if (const std::optional<float> back = wayBackOntoTrack(from.z)) {
    Log::WriteError("Warping player backwards from " + std::to_string(from.z) + " to " + std::to_string(*back));
    from.z = *back;
    // Leaves no further attempts: if the warp ends above a hole, `WarpToPos` does not search
    // again.
    safetyCounter = -1;
  }

  const engine::SphereCollider& body = *BasicRunner->StandCollider;
  float z = from.z + body.center().z + 1.2f * body.radius();
  std::optional<Cell> safe;
  // Tries 40 places, 2 metres apart, the last of them 78 metres after the first. If all fail, z
  // has moved on by 80 metres and the fallback below uses that place.
  for (int attempt = 0; attempt < tries && !(safe = safeCellAt(z)); ++attempt) z += 2;
  if (!safe) {
    const PathSliceBuilder& grid = *PathSliceBuilder::Instance;
    const auto [row, col] = cellAt(from);
    const Vector3 target = PathSliceBuilder::WorldPositionFromRowCol(row, col, z) + Vector3::up * 3;
    Log::WriteError("No safe continue spot found. Warping from " + ToStringFull(from) + " to " + ToStringFull(target) +
                    " limitNear " + std::to_string(grid.LimitNearZ) + " limitFar " + std::to_string(grid.LimitFarZ()) +
                    " followOverride " + std::to_string(grid.FollowTargetZOverride));
    return WarpToPos(target, row, col, safetyCounter - 1);
  }

  // Stops before the first trigger on the way, so that none is skipped.
  const Vector3 target = PathSliceBuilder::WorldPositionFromRowCol(safe->row, safe->col, z);
  const RayHit trigger =
      Physics::rayCast({from.x, target.y, from.z}, Vector3::forward, z - from.z + 1, Gval::LayerMask_Trigger);
  if (!trigger) return WarpToPos(target, safe->row, safe->col, safetyCounter - 1);
  // For a trigger at z 100, the lane is chosen by the room at 95 and the character lands at 96, in
  // row 1.
  const std::int32_t col = bestInRow(1, trigger.point.z - 5, false).cell.col;
  // Stopping at a trigger uses up more of the counter than a normal warp, so that fewer rounds can
  // follow. Starting with 20 in `WarpToPos`, normal rounds continue with 18, 16 and so on, but
  // rounds that end at a trigger with 14, 8 and 2.
  WarpToPos(PathSliceBuilder::WorldPositionFromRowCol(1, col, trigger.point.z - 4), 1, col, safetyCounter - 5);
}

void Brain::WarpToPos(Vector3 pos, std::int32_t /*row*/, std::int32_t col, std::int32_t safetyCounter) {
  constexpr std::int32_t noLane = -128;
  LevelController& level = *LevelController::instance;
  if (level.CurrentGameMode != GameMode{} || col - 1 == noLane) return;
  // Has to run before `advance` is computed, because it may change `pos`.
  const bool hasFooting = findFooting(pos, ActiveController->CharacterHeight());

  // Must be read before `setPosition`, or the advance would be 0.
  const float advance = pos.z - transform().position().z;
  ActiveController->ForceStopAllMovement();
  BasicRunner->ChangeLane(col - 1);
  // The character is moved even above a hole, because `MoveToSafeContinueSpot` starts its search
  // from the current position.
  transform().setPosition(pos);
  level.PlayerMovedForward(static_cast<std::int32_t>(std::ceil(advance)), characterType);
  if (hasFooting) return;
  // `WarpToPos` and `MoveToSafeContinueSpot` call each other, and the shrinking counter is what
  // ends this.
  if (safetyCounter > 1) return MoveToSafeContinueSpot(safetyCounter - 1);
  Log::WriteError("Safety counter tripped. pos " + ToStringFull(pos));
  transform().setPosition(pos + Vector3::up * 10);
}

RayHit Brain::RaycastObjectInLane(std::int32_t lane, const Vector3& pos, float distance) const {
  const engine::SphereCollider& body = *BasicRunner->StandCollider;
  // The line runs at the height of the top of the body, starting from the z of its centre.
  const Vector3 start(
      LevelController::GetLaneXPos(lane, 1), pos.y + body.center().y + body.radius(), pos.z + body.center().z);
  return Physics::lineCast(start, start + Vector3::forward * distance, Gval::LayerMask_Ground);
}

// Rates the three lanes by free metres, closes those that cannot be used and adds a bonus for
// ramps. A clear winner is returned; otherwise the character keeps its lane and has to jump or
// slide.
Brain::SafeLane Brain::GetSafestLane(TransformRef t, std::int32_t currentLane, float minDistance) const {
  constexpr float tooShort = 2;
  constexpr float rampBonus = 100;
  const Vector3 place = t->position();
  const engine::SphereCollider& body = *BasicRunner->StandCollider;
  const Cell cell = cellAt(place);
  const auto freeIn = [&](std::int32_t row, std::int32_t col) {
    return LaneSafeDistanceLeft(row, col, lookAheadZ(place.z, body), true, 0);
  };
  // One value for each lane, starting at the left. From an outer lane, the one on the opposite side cannot be reached.
  std::array<float, 3> free;
  const std::int32_t own = std::clamp(currentLane + 1, 0, 2);
  for (std::int32_t col = 0; col < 3; ++col) free[col] = freeIn(cell.row, col);
  for (const RayHit& hit : hitsAcrossLanes(*ActiveController, ActiveController->GetCenterInWorld(), 2 * body.radius()))
    free[own != 1 ? own : hit.collider->transform().position().x < place.x ? 0 : 2] = -1;

  const RayHit ahead = RaycastObjectInLane(currentLane, place, 2 * minDistance);
  for (std::int32_t col = 0; col < 3; ++col) {
    // If there is a ramp in the character's own lane, ramps in the other lanes earn no bonus.
    const bool hasRamp = isRamp(ahead) ? col == own : isRamp(RaycastObjectInLane(col - 1, place, 2 * minDistance));
    // A ramp is recorded as a blocked slice, so its lane may stand at -1. The bonus lifts it to
    // 99, ahead of a lane with 60 free metres.
    if (hasRamp) free[col] += rampBonus;
    // Has to follow the bonus, or a ramp two lanes away would seem reachable.
    if (std::abs(col - own) > 1) free[col] = -1;
  }

  float best = 0;
  const std::int32_t bestCol = GetBestIndex(free, best);
  // The best lane must be unique. From the middle, 30, 12 and 30 give no winner and the lane is
  // kept, while 30, 12 and 25 lead to the left.
  if (best > tooShort && std::ranges::count(free, best) == 1) return {.lane = bestCol - 1};
  const Ref<LaneObject> obstacle = ahead ? GameUtil::GetLaneObjectFromCollider(ahead.collider) : nullptr;
  const bool closedAbove = freeIn(cell.row + 1, cell.col) <= tooShort;
  const bool jump = obstacle ? obstacle->HoleSize == HOLESIZE::NoHole &&
                                   (obstacle->ObjectType == LaneObjectType::Obstacle_H1 || closedAbove)
                             : closedAbove;
  return {.lane = currentLane, .needToJump = jump, .needToSlide = !jump};
}

Brain::SafeLane Brain::GetSafeLaneBoxCast(float checkDistance) const {
  const Vector3 center = ActiveController->GetCenterInWorld();
  const float front = lookAheadZ(transform().position().z, *BasicRunner->StandCollider);
  std::array<SafeLane, 3> lanes{{{.lane = -1}, {.lane = 0}, {.lane = 1}}};
  // The box reaches from `front` to `checkDistance` beyond it: for 50 and 10, its centre is at 55
  // and it covers 50 to 60.
  for (const RayHit& hit :
      hitsAcrossLanes(*ActiveController, {center.x, center.y, front + checkDistance / 2}, checkDistance / 2)) {
    const Ref<LaneObject> object = GameUtil::GetLaneObjectFromCollider(hit.collider);
    if (!object) continue;
    const Vector3 place = object->transform().position();
    // Lanes are told apart by the sign of x, so an object belongs to the middle only if its x is
    // exactly 0.
    SafeLane& lane = lanes[place.x < 0 ? 0 : place.x > 0 ? 2 : 1];
    const bool isLow = object->ObjectType == LaneObjectType::Obstacle_H1 || object->RampCollider;
    const bool hasGap = object->HoleSize != HOLESIZE::NoHole;
    const bool isLevel = std::abs(place.y - transform().position().y) <= 0.1f;
    // The flags add up over the objects of a lane, so one lane may ask for both a jump and a
    // slide.
    lane.isBad |= !isLow && !hasGap;
    lane.needToJump |= isLow && isLevel;
    lane.needToSlide |= hasGap || !isLevel;
  }
  // The middle is preferred, then the right. The left lane is the last resort and is returned even
  // if it is bad too, so callers have to check `isBad`.
  return !lanes[1].isBad ? lanes[1] : lanes[2].isBad ? lanes[0] : lanes[2];
}

std::vector<Ref<LaneObject>> Brain::GetCollectablesInFront(float range) const {
  const float lane = LevelController::LaneWidth;
  const Vector3 center = ActiveController->GetCenterInWorld();
  std::vector<Ref<LaneObject>> found;
  // The box is centred on x 0 and not on the character, so it covers the same lanes wherever the
  // character runs.
  for (const RayHit& hit : BoxHits<30>({0, center.y, center.z + range / 2},
           {4 * lane, 8 * lane, range},
           Vector3::forward * range,
           Gval::LayerMask_Collectable)) {
    const Ref<LaneObject> object = GameUtil::GetLaneObjectFromCollider(hit.collider);
    // Several hits may belong to the same object, which is listed once, in the order of the first
    // hit.
    if (object && std::ranges::find(found, object) == found.end()) found.push_back(object);
  }
  return found;
}
