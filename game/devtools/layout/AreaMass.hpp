#pragma once

#include "engine/base/Math.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <span>
#include <vector>

// The geometry of an area of grid cells, each a metre wide and named by its middle; "top" is +z.
namespace Quennet::Base::AreaMass {

using Points = std::span<const engine::Vector3>;

// From the middle of a cell: its corners, and its neighbours clockwise from the top left.
inline constexpr engine::Vector3 Vector3PointsFromCenterPoint[] = {
    {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}};
inline constexpr engine::Vector3 Vector3PointsFromCenterToEightCorners[] = {
    {-1, 0, 1}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {1, 0, -1}, {0, 0, -1}, {-1, 0, -1}, {-1, 0, 0}};

// Within a tenth of a metre.
bool anyIsAt(Points points, const engine::Vector3& place);

// --- the pieces of its border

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

// Appends a tile for each quarter of each cell. An inner corner lies on the corner of its cell, once.
void SetCorrectTyleTypeToPoint(
    Points quarters, Points cells, std::vector<TileInfo>& tiles, const TileTypes& types = {});
void CalculateAndGetInnerCornerRotationAngle(std::span<TileInfo> tiles, Points cells, GLOBALTYPE innerCorner);

// --- its outline

// Appends the corners of all cells: to `inside` those that four share, the others to `outline`, which is then sorted.
void SaveAllCornerPointsToListCounterClockwise(
    Points corners, Points cells, std::vector<engine::Vector3>& outline, std::vector<engine::Vector3>& inside);
// Into the order of a walk round the area, which is on its right, along the edges of cells.
void SortVerticiesCounterClockWise(std::vector<engine::Vector3>& points, Points cells);
// The same, but it steps to any point that is a metre away, and logs its steps.
void SortVerticiesCounterClockWiseOneRotation(std::vector<engine::Vector3>& points, Points cells);
// The first of the points up to `lastIndex` that is the candidate and shares an edge of a cell with the current; or -1.
int FindMatchingPoint(int current, Points points, const engine::Vector3& candidate, int lastIndex, Points cells);
int FindMatchingPointOnGrid(int current, Points points, const engine::Vector3& candidate, int lastIndex, Points cells);

// Seen from above.
bool PointsInsideNavmeshArea(const engine::Vector3& point, Points corners);

}  // namespace Quennet::Base::AreaMass
