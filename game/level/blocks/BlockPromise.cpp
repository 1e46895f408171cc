/*
 * Keeps the state of a chosen block and, for a junction, the record of its side routes. A route
 * passes through a fixed order: `ReserveJunction` adds it as `Loading`, `CreateAlternativeRoute`
 * gives it a start and makes it `Active`, and only then can `AlternativeRouteExtended` lengthen it
 * and `AlternativeRouteTaken` hand its end to the `LevelController`. These later steps find the
 * route by its direction, and one that comes in the wrong status logs an error and changes
 * nothing.
 */
#include "game/level/blocks/BlockPromise.hpp"

#include "game/framework/core/Log.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <cmath>

namespace {

using AltRoute = BlockPromise::Junction::AltRoute;

// Returns null if there is no route in `direction`, and logs that with `complaint` unless it is empty.
template <class Routes>
auto* routeTo(Routes& routes,
    MovementDirection direction,
    std::string_view complaint = "No alternative route was found with direction: ") {
  // The result points into the vector itself, so it must not be kept across a change to
  // `AlternativeRoutes`. If a direction was reserved twice, the first entry is used.
  const auto found = std::ranges::find(routes, direction, &AltRoute::Direction);
  if (found == routes.end() && !complaint.empty()) Log::WriteError(std::string(complaint) + engine::nameOf(direction));
  return found == routes.end() ? nullptr : &*found;
}

// A null route gives false without a message, since `routeTo` has already had the chance to log
// it.
bool routeIs(const AltRoute* route, ObjectStatus status, std::string_view complaint) {
  if (route && route->ObjectStatus != status)
    Log::WriteError(std::string(complaint) + engine::nameOf(route->ObjectStatus));
  return route && route->ObjectStatus == status;
}

}  // namespace

BlockPromise::BlockPromise(BlockTemplate* blockTemplate)
    : Template(blockTemplate),
      speed(LevelController::instance ? LevelController::instance->BlockGenSpeedIncrease : 0) {}

// Relies on the order of `ObjectStatus`: each value after `Loaded` counts as activated.
bool BlockPromise::Activated() const { return Block && Block->MyStatus > ObjectStatus::Loaded; }

float BlockPromise::Distance() const {
  return extraDistanceAdded + static_cast<float>(Template->BlockLength) * Gval::LanePieceLength;
}

void BlockPromise::ReserveJunction(const std::vector<MovementDirection>& directions) {
  // Needs a `shared_ptr` that already owns this object. The reference to itself keeps the promise
  // alive until `MyJunctionRoot` is reset.
  MyJunctionRoot = shared_from_this();
  MyJunction = std::make_unique<Junction>();
  for (const MovementDirection direction : directions)
    MyJunction->AlternativeRoutes.push_back({.ObjectStatus = ObjectStatus::Loading, .Direction = direction});
}

void BlockPromise::CreateAlternativeRoute(
    MovementDirection direction, float startingXPos, float /*startinYPos*/, float startingZPos) {
  // `MyJunction` must exist by now, so `ReserveJunction` has to come first. A second call for the
  // same direction is refused, because the route is then `Active`.
  AltRoute* const route = routeTo(MyJunction->AlternativeRoutes, direction, "No route for direction: ");
  if (!routeIs(route, ObjectStatus::Loading, "Tried to create alternative route when object status was: ")) return;
  // Gives x values and angle the sign of the side: a left route with `startingXPos` 6 gets -6 and
  // -90 degrees.
  const float side = direction == MovementDirection::Right ? 1 : direction == MovementDirection::Left ? -1 : 0;
  route->DirectionAngle = 90 * side;
  route->StartingXPos = startingXPos * side;
  route->StartingZPos = startingZPos;
  route->ObjectStatus = ObjectStatus::Active;
}

ObjectStatus BlockPromise::Junction::AlternativeRouteStatus(MovementDirection direction) const {
  const AltRoute* const route = routeTo(AlternativeRoutes, direction, "");
  return route ? route->ObjectStatus : ObjectStatus::None;
}

float BlockPromise::Junction::AlternativeRouteEndXPos(MovementDirection direction) const {
  const AltRoute* const route = routeTo(AlternativeRoutes, direction);
  return route ? route->StartingXPos + route->XDistance : 0;
}

float BlockPromise::Junction::AlternativeRouteStartZPos(MovementDirection direction) const {
  const AltRoute* const route = routeTo(AlternativeRoutes, direction);
  return route ? route->StartingZPos : 0;
}

float BlockPromise::Junction::AlternativeRouteDirectionYAngle(MovementDirection direction) const {
  const AltRoute* const route = routeTo(AlternativeRoutes, direction);
  return route ? route->DirectionAngle : 0;
}

float BlockPromise::Junction::AlternativeRouteBlockGenY(MovementDirection direction) const {
  const AltRoute* const route = routeTo(AlternativeRoutes, direction);
  return route ? route->BlockGenY : 0;
}

void BlockPromise::Junction::SetBlockGenY(MovementDirection direction, float blockGenY) {
  if (AltRoute* const route = routeTo(AlternativeRoutes, direction)) route->BlockGenY = blockGenY;
}

void BlockPromise::Junction::AlternativeRouteExtended(MovementDirection direction, float distance) {
  AltRoute* const route = routeTo(AlternativeRoutes, direction);
  // The sign of the angle stands for the side, so two extensions by 15 on the left give an
  // `XDistance` of -30.
  if (routeIs(route, ObjectStatus::Active, "Tried to extend route with status: "))
    route->XDistance += route->DirectionAngle > 0 ? distance : -distance;
}

float BlockPromise::Junction::AlternativeRouteTaken(MovementDirection direction) {
  const AltRoute* const route = routeTo(AlternativeRoutes, direction, "Invalid route found with direction: ");
  if (!routeIs(route, ObjectStatus::Active, "Tried to take route with status: ")) return 0;
  LevelController& level = *LevelController::instance;
  // Sideways length becomes z once the track has turned. A right route with start x 6, start z
  // 100, `XDistance` 30 and no rotator offset ends at 100 + |30 - 6| = 124 and begins at 100 - 6 =
  // 94, which is 30 apart. The offset is added before the absolute value is taken, so its sign
  // matters.
  level.zPosForNextBlock = level.zPosFarActivated =
      route->StartingZPos + std::abs(route->XDistance - route->StartingXPos + 2 * JunctionRotatorXOffset);
  return route->StartingZPos - std::abs(route->StartingXPos);
}
