#pragma once

#include "engine/base/Math.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <span>
#include <vector>

// The geometry of an area that consists of grid cells. A cell is one metre wide and given by its centre. "Top" is +z.
namespace Quennet::Base::AreaMass {

using Points = std::span<const engine::Vector3>;

// Offsets from the centre of a cell: to its corners, and to its neighbours, clockwise from the top left.
inline constexpr engine::Vector3 Vector3PointsFromCenterPoint[] = {
    {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}};
inline constexpr engine::Vector3 Vector3PointsFromCenterToEightCorners[] = {
    {-1, 0, 1}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {1, 0, -1}, {0, 0, -1}, {-1, 0, -1}, {-1, 0, 0}};

// Returns true if one of the points is less than 0.1 m from `place`.
bool anyIsAt(Points points, const engine::Vector3& place);

// --- the tiles of its border

struct TileInfo {
  engine::Vector3 point;
  GLOBALTYPE tileType{};
  float rotationEulerAngle = 0;  // about the up axis
};

struct TileTypes {
  GLOBALTYPE straight = GLOBALTYPE::SpawningAreaMassStraight;
  GLOBALTYPE innerCorner = GLOBALTYPE::SpawningAreaMassInnerCorner;
  GLOBALTYPE outerCorner = GLOBALTYPE::SpawningAreaMassOuterCorner;
  GLOBALTYPE interior = GLOBALTYPE::SpawningAreaMassEmpty;
};

// Appends a tile for each quarter of each cell. An inner corner lies on the corner of its cell, and comes only once.
void SetCorrectTyleTypeToPoint(
    Points quarters, Points cells, std::vector<TileInfo>& tiles, const TileTypes& types = {});
void CalculateAndGetInnerCornerRotationAngle(std::span<TileInfo> tiles, Points cells, GLOBALTYPE innerCorner);

// --- its outline

// Appends the corners of all cells. Corners of four cells go to `inside`, the others to `outline`, which is then
// sorted.
void SaveAllCornerPointsToListCounterClockwise(
    Points corners, Points cells, std::vector<engine::Vector3>& outline, std::vector<engine::Vector3>& inside);
// Sorts the points in the order of a walk along the edges of the cells, with the area on the right.
void SortVerticiesCounterClockWise(std::vector<engine::Vector3>& points, Points cells);
// Does the same, but steps to any point that is one metre away, and logs its steps.
void SortVerticiesCounterClockWiseOneRotation(std::vector<engine::Vector3>& points, Points cells);
// Returns the index of the first point, up to `lastIndex`, that is at `candidate` and shares the edge of a cell with
// the point `current`; -1 if there is none. The second function does not check the edge.
int FindMatchingPoint(int current, Points points, const engine::Vector3& candidate, int lastIndex, Points cells);
int FindMatchingPointOnGrid(int current, Points points, const engine::Vector3& candidate, int lastIndex, Points cells);

// Ignores the height.
bool PointsInsideNavmeshArea(const engine::Vector3& point, Points corners);

}  // namespace Quennet::Base::AreaMass
