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

// A block that has been chosen and has its place in the route, built or not. Made with std::make_shared.
class BlockPromise : public std::enable_shared_from_this<BlockPromise> {
public:
  // The side routes of a junction block. A direction that it lacks is logged, changes nothing and gives 0.
  class Junction {
  public:
    struct AltRoute {
      ::ObjectStatus ObjectStatus{};  // Loading: reserved; Active: created
      MovementDirection Direction{};
      float DirectionAngle = 0;  // 90 to the right, -90 to the left
      float StartingXPos = 0;
      float StartingZPos = 0;
      float XDistance = 0;  // its length up to here, negative to the left
      float BlockGenY = 0;
    };

    float JunctionRotatorXOffset = 0;
    float JunctionRotatorZOffset = 0;
    std::vector<AltRoute> AlternativeRoutes;

    // None, without a word, for a direction that it lacks.
    ObjectStatus AlternativeRouteStatus(MovementDirection direction) const;
    float AlternativeRouteEndXPos(MovementDirection direction) const;
    float AlternativeRouteStartZPos(MovementDirection direction) const;
    float AlternativeRouteDirectionYAngle(MovementDirection direction) const;
    float AlternativeRouteBlockGenY(MovementDirection direction) const;
    void SetBlockGenY(MovementDirection direction, float blockGenY);
    void AlternativeRouteExtended(MovementDirection direction, float distance);
    // The level goes on behind this route; gives the z at which the route begins once it has been turned.
    float AlternativeRouteTaken(MovementDirection direction);
  };

  explicit BlockPromise(BlockTemplate* blockTemplate);

  engine::Ref<::Block> Block;  // none until it is instantiated, and when it is gone
  engine::Vector3 Position;    // below the level's root
  float RotationY = 0;
  BlockTemplate* Template;
  std::uint8_t speed;  // the level's speed step when it was chosen
  std::uint8_t criticalOrder = 0;
  float extraDistanceAdded = 0;
  // The junction on whose side route it lies. A junction names itself, until its block goes.
  std::shared_ptr<BlockPromise> MyJunctionRoot;
  std::unique_ptr<Junction> MyJunction;  // of a junction block only

  // Its block is active, or has been.
  bool Activated() const;
  // Its length in metres.
  float Distance() const;
  float EndZ() const { return Position.z + Distance(); }

  // Makes it a junction with a reserved route for each direction.
  void ReserveJunction(const std::vector<MovementDirection>& directions);
  // A reserved route gets its start; the x is taken towards its side.
  void CreateAlternativeRoute(MovementDirection direction, float startingXPos, float startinYPos, float startingZPos);
};
