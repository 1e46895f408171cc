#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "game/level/blocks/ObjectStatus.hpp"
#include "game/level/objects/MovementDirection.hpp"

#include <cstdint>
#include <memory>
#include <vector>

class Block;
struct BlockTemplate;

// A block that has been chosen and has its place in the route, whether it is built or not. Create it with
// std::make_shared.
class BlockPromise : public std::enable_shared_from_this<BlockPromise> {
public:
  // The side routes of a junction block. If the junction has no branch in `direction`, the functions log an error,
  // change nothing and return 0.
  class Junction {
  public:
    struct AltRoute {
      ::ObjectStatus ObjectStatus{};  // `Loading`: reserved; `Active`: created
      MovementDirection Direction{};
      float DirectionAngle = 0;  // degrees: 90 to the right, -90 to the left
      float StartingXPos = 0;
      float StartingZPos = 0;
      float XDistance = 0;  // length so far in metres, negative to the left
      float BlockGenY = 0;
    };

    float JunctionRotatorXOffset = 0;
    float JunctionRotatorZOffset = 0;
    std::vector<AltRoute> AlternativeRoutes;

    // Returns `ObjectStatus::None`, and logs nothing, if the junction has no branch in `direction`.
    ObjectStatus AlternativeRouteStatus(MovementDirection direction) const;
    float AlternativeRouteEndXPos(MovementDirection direction) const;
    float AlternativeRouteStartZPos(MovementDirection direction) const;
    float AlternativeRouteDirectionYAngle(MovementDirection direction) const;
    float AlternativeRouteBlockGenY(MovementDirection direction) const;
    void SetBlockGenY(MovementDirection direction, float blockGenY);
    void AlternativeRouteExtended(MovementDirection direction, float distance);
    // Lets the level continue the track behind this route. Returns the z at which the route begins once the track has
    // turned.
    float AlternativeRouteTaken(MovementDirection direction);
  };

  explicit BlockPromise(BlockTemplate* blockTemplate);

  engine::Ref<::Block> Block;  // null until it is instantiated and after it is destroyed
  engine::Vector3 Position;    // relative to the root of the level
  float RotationY = 0;
  BlockTemplate* Template;
  std::uint8_t speed;  // the level's speed step when the block was chosen
  std::uint8_t criticalOrder = 0;
  float extraDistanceAdded = 0;
  // The junction on whose side route the block lies. A junction refers to itself until its block is destroyed.
  std::shared_ptr<BlockPromise> MyJunctionRoot;
  std::unique_ptr<Junction> MyJunction;  // null unless this is a junction block

  // Returns true while the block exists and is active, or has been active.
  bool Activated() const;
  // Returns the length in metres.
  float Distance() const;
  float EndZ() const { return Position.z + Distance(); }

  // Makes this block a junction with a reserved route for each direction.
  void ReserveJunction(const std::vector<MovementDirection>& directions);
  // Gives a reserved route its start. `startingXPos` is measured towards the side of the route.
  void CreateAlternativeRoute(MovementDirection direction, float startingXPos, float startinYPos, float startingZPos);
};
