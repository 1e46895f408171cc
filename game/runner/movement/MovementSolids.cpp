// The end of a movement step: a runner whose centre is in a solid collider is moved out of it. It does not matter
// whether the runner or the obstacle has moved.
#include "game/runner/movement/MovementController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <utility>

using engine::Physics;
using engine::Vector3;
using State = MOVEMENTSTATE;

namespace {

// The least distance in metres from the body's centre to a face beside it or in front of it. An obstacle of 0.5 m with
// this room on both sides is thicker than the longest step, so a runner cannot skip it.
constexpr float elbowRoom = 0.3f;
// The same distance to a face above the centre, for the standing collider and for the low one of a slide.
constexpr float headRoom = 0.6f, headRoomWhenLow = 0.3f;
// A runner whose centre is at most this many metres below the top of an obstacle is lifted onto the obstacle.
constexpr float highestStepUp = 0.25f;

// Returns the space that the body's centre must not enter. The top of a ramp is its surface at `place`.
engine::Bounds spaceOf(const engine::Collider& solid, const Vector3& place, const Vector3& room) {
  engine::Bounds space = solid.bounds();
  if (solid.object().layer() == Gval::layer_Ramp) {
    const engine::RayHit surface = Physics::rayCast(solid, {place.x, space.max.y + 1, place.z}, -Vector3::up);
    space.max.y = surface ? surface.point.y : space.min.y;
  }
  return {space.min - room, {space.max.x + room.x, space.max.y, space.max.z + room.z}};
}

// Returns true if there is no other solid collider at `place`.
bool isFree(const Vector3& place, const engine::Collider& except) {
  engine::Ref<engine::Collider> solids[4];
  const int count = Physics::overlapBox(place, Vector3::one * (0.9f * elbowRoom), Gval::LayerMask_Ground, solids);
  return std::none_of(solids, solids + count, [&](const auto& solid) { return solid != &except; });
}

}  // namespace

void MovementController::LeaveSolids() {
  const Vector3 before = std::exchange(lastCenter, GetCenterInWorld());
  if (!CheckOverlaps || IsIn(State::FreeFalling, State::Zipline) || lastCenter.y < 0) return;
  const Vector3 room{elbowRoom, ActiveCollider == StandCollider ? headRoom : headRoomWhenLow, elbowRoom};
  std::array<engine::Ref<engine::Collider>, 8> solids;
  const int count = Physics::overlapBox(lastCenter, room, Gval::LayerMask_Ground, solids);
  for (int i = 0; i < count; ++i)
    if (const engine::Bounds space = spaceOf(*solids[i], lastCenter, room); space.contains(lastCenter))
      LeaveSolid(*solids[i], space, before);
  lastCenter = GetCenterInWorld();
}

// Moves the runner out of `solid`, but not off the track. Prefers the face through which it came in, then the shortest
// way to a free place.
void MovementController::LeaveSolid(const engine::Collider& solid, const engine::Bounds& space, const Vector3& before) {
  const Vector3 center = GetCenterInWorld();
  const float feet = Position().y;
  const bool isRamp = solid.object().layer() == Gval::layer_Ramp;
  const float outermost = LevelController::GetLaneXPos(LevelController::MaxLane(), 1) + RunnerSupport::tolerance;
  const struct {
    Vector3 way;
    bool cameIn, possible;
  } exits[] = {
      {{0, space.max.y - feet, 0}, before.y >= space.max.y, isRamp || center.y > space.max.y - highestStepUp},
      {{0, space.min.y - center.y, 0}, before.y <= space.min.y, feet + space.min.y - center.y >= 0},
      {{0, 0, space.min.z - center.z}, before.z <= space.min.z, !isRamp},
      {{space.min.x - center.x, 0, 0}, before.x <= space.min.x, space.min.x >= -outermost},
      {{space.max.x - center.x, 0, 0}, before.x >= space.max.x, space.max.x <= outermost},
      {{0, 0, space.max.z - center.z}, before.z >= space.max.z, !isRamp},
  };
  const auto* best = &exits[2];
  float least = LevelController::infinity;
  for (const auto& exit : exits) {
    if (!exit.possible || !isFree(center + exit.way, solid)) continue;
    const float cost = exit.way.length() + (exit.cameIn ? 0 : 10);
    if (cost < least) least = cost, best = &exit;
  }
  transform().setPosition(Position() + best->way);
  RunnerSupport::recordPosition(*this);
  // A runner on a wall keeps its height, so it would not get over another obstacle's edge.
  if (best->way.z < 0 && IsIn(State::WallRun) && lastSideHit != &solid) return ChangeMovementState(State::WallClimb);
  if (Movement.x * best->way.x < 0 && !IsIn(State::WallRun, State::WallClimb, State::Lifting, State::Dead))
    StartSuddenWallRun(solid);
}
