/*
 * Works out the border tiles and the outline of an area from the centres of its cells. For the
 * tiles, each quarter of a cell looks at the neighbours on its side; the open ones decide type,
 * place and angle, and inner corners are turned in a second pass. For the outline, the corners of
 * all cells are merged, those inside are set apart, and a walk along the edges puts the rest in
 * order. Places are compared with a tolerance.
 */
#include "game/devtools/layout/AreaMass.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/text/ValueText.hpp"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

using engine::Vector3;

namespace Quennet::Base::AreaMass {
namespace {

constexpr float nearEnough = 0.1f;
constexpr float roundingError = 1e-3f;

bool isAt(const Vector3& a, const Vector3& b) { return engine::distance(a, b) < nearEnough; }

// Compares x and z only, so points at different heights can match.
bool isAbove(const Vector3& a, const Vector3& b, float tolerance) {
  return std::abs(a.x - b.x) < tolerance && std::abs(a.z - b.z) < tolerance;
}

// Returns one bit for each neighbour on this quarter's side of the cell that is not part of the area.
unsigned openNeighbours(const Vector3& cell, const Vector3& quarter, Points quarters, Points cells) {
  // Slightly below the exact cosine, or rounding could drop neighbours at 45°.
  const float cosine45 = std::sqrt(0.5f) - roundingError;  // an angle of exactly 45° counts, too
  unsigned open = 0, bit = 1;
  for (const Vector3& neighbour : Vector3PointsFromCenterToEightCorners) {
    const auto liesBetween = [&](const Vector3& other) {
      return (other - quarter).normalized().dot(neighbour.normalized()) > cosine45;
    };
    // A neighbour closer in direction to another quarter is not this one's concern. The top left
    // quarter keeps top left, top and left: bits 0, 1 and 7.
    if (!anyIsAt(cells, cell + neighbour) && std::ranges::none_of(quarters, liesBetween)) open |= bit;
    bit <<= 1;
  }
  return open;
}

TileInfo tileOf(const Vector3& cell, const Vector3& quarter, unsigned open, const TileTypes& types) {
  // A side is open together with one of the corners beside it.
  struct Side {
    int neighbour;
    float angle;
  };
  constexpr Side sides[] = {{1, 90}, {3, -180}, {5, -90}, {7, 0}};

  const int count = std::popcount(open);
  // With the usual four quarters, the bits stand for the three other cells around the nearest
  // corner of this cell.
  if (count == 0) return {cell + quarter, types.interior};
  // Three cells meet at that corner and one is missing. Twice the quarter's offset, 0.25 to 0.5,
  // leads to the corner itself.
  if (count == 1) return {cell + quarter * 2, types.innerCorner};
  // Bits 0 and 1, top left and top, match side 1 with corner 0 and give 90. For side 7 the corners
  // are 6 and 0, hence the modulo.
  for (const auto [side, angle] : sides)
    for (const int corner : {side - 1, (side + 1) % 8})
      if (open == (1u << side | 1u << corner)) return {cell + quarter, types.straight, angle};
  // What remains is an outer corner: both sides are open, with or without the cell between them.
  // The quarter alone gives the angle.
  const float angle = quarter.x < 0 ? (quarter.z < 0 ? 0.0f : 90.0f) : (quarter.z < 0 ? -90.0f : 180.0f);
  return {cell + quarter, types.outerCorner, angle};
}

// Keeps the order of the others: index 1 of A B C D gives A C D B.
void moveToEnd(std::vector<Vector3>& points, std::ptrdiff_t index) {
  std::rotate(points.begin() + index, points.begin() + index + 1, points.end());
}

// Moves the points that it has passed to the end of the list. Always tries to turn left first.
void walkRound(std::vector<Vector3>& points, Points cells, decltype(FindMatchingPoint) findPoint) {
  if (points.empty()) return;
  const auto isMoreTopLeft = [](const Vector3& a, const Vector3& b) {
    return std::abs(a.z - b.z) < roundingError ? a.x < b.x : a.z > b.z;
  };
  // The top left point has no area above it or to its left, so it surely lies on the border.
  moveToEnd(points, std::ranges::min_element(points, isMoreTopLeft) - points.begin());

  const int last = static_cast<int>(points.size()) - 1;
  Vector3 heading = Vector3::forward;
  for (int steps = 0; steps <= last; ++steps) {
    // The heading turned left as seen from above: +z becomes -x.
    const Vector3 left{-heading.z, 0, heading.x};
    for (const Vector3& direction : {left, heading, -left, -heading}) {
      // The current point is always the last one. While each step finds a new point, the range
      // shrinks past those already passed but still includes the start, so the walk can close.
      const int next = findPoint(last, points, points.back() + direction, last - steps, cells);
      if (next < 0) continue;
      moveToEnd(points, next);
      heading = direction;
      break;
    }
  }
  // For a single cell A B C D from the top left, the loop leaves B C D A, and this makes it C D A
  // B.
  moveToEnd(points, 0);
}

}  // namespace

bool anyIsAt(Points points, const Vector3& place) {
  return std::ranges::any_of(points, [&](const Vector3& point) { return isAt(point, place); });
}

// --- the pieces of its border

void SetCorrectTyleTypeToPoint(Points quarters, Points cells, std::vector<TileInfo>& tiles, const TileTypes& types) {
  for (const Vector3& cell : cells) {
    for (const Vector3& quarter : quarters) {
      const unsigned open = openNeighbours(cell, quarter, quarters, cells);
      const TileInfo tile = tileOf(cell, quarter, open, types);
      const auto isSame = [&](const TileInfo& other) { return isAt(other.point, tile.point); };
      // Up to three cells report the same inner corner; only the first is kept. Other tiles are
      // added unchecked.
      if (std::popcount(open) != 1 || std::ranges::none_of(tiles, isSame)) tiles.push_back(tile);
    }
  }
  // Runs over the whole list, including tiles that the caller had in it before.
  CalculateAndGetInnerCornerRotationAngle(tiles, cells, types.innerCorner);
}

void CalculateAndGetInnerCornerRotationAngle(std::span<TileInfo> tiles, Points cells, GLOBALTYPE innerCorner) {
  // A cell is 1 m wide, so from a corner these offsets lead to the centres of the four cells
  // around it.
  const auto& [topLeft, topRight, bottomLeft, bottomRight] = Vector3PointsFromCenterPoint;
  for (TileInfo& tile : tiles) {
    if (tile.tileType != innerCorner) continue;
    // The missing cell decides the angle. If it is the bottom left one, the angle stays as it was,
    // 0 for a new tile.
    if (!anyIsAt(cells, tile.point + topRight))
      tile.rotationEulerAngle = -180;
    else if (!anyIsAt(cells, tile.point + bottomRight))
      tile.rotationEulerAngle = -90;
    else if (!anyIsAt(cells, tile.point + topLeft))
      tile.rotationEulerAngle = 90;
  }
}

// --- its outline

void SaveAllCornerPointsToListCounterClockwise(
    Points corners, Points cells, std::vector<Vector3>& outline, std::vector<Vector3>& inside) {
  // Points already in `outline` are counted and sorted again with the new ones.
  std::vector<Vector3> left = std::exchange(outline, {});
  for (const Vector3& cell : cells)
    for (const Vector3& corner : corners) left.push_back(cell + corner);
  while (!left.empty()) {
    // A copy, because erasing changes the list it comes from.
    const Vector3 point = left.back();
    // One copy for each cell that touches the corner; four mean that it is surrounded. A cell
    // listed twice would count twice.
    const std::size_t copies = std::erase_if(left, [&](const Vector3& other) { return isAt(other, point); });
    (copies >= 4 ? inside : outline).push_back(point);
  }
  std::ranges::reverse(outline);
  SortVerticiesCounterClockWise(outline, cells);
}

void SortVerticiesCounterClockWise(std::vector<Vector3>& points, Points cells) {
  walkRound(points, cells, FindMatchingPoint);
}

void SortVerticiesCounterClockWiseOneRotation(std::vector<Vector3>& points, Points cells) {
  walkRound(points, cells, FindMatchingPointOnGrid);
}

int FindMatchingPoint(int current, Points points, const Vector3& candidate, int lastIndex, Points cells) {
  for (int i = 0; i <= lastIndex; ++i) {
    if (!isAbove(points[i], candidate, roundingError)) continue;
    // From (0, 0, 0) to (1, 0, 0) the middle is (0.5, 0, 0), and the cells beside the edge have
    // their centres at z = 0.5 and -0.5. Without this check the walk could cut across the mouth of
    // a notch one cell wide.
    const Vector3 half = (points[i] - points[current]).normalized() / 2;
    const Vector3 middle = points[current] + half, aside{half.z, 0, -half.x};
    if (anyIsAt(cells, middle + aside) || anyIsAt(cells, middle - aside)) return i;
  }
  return -1;
}

// Takes the same parameters as FindMatchingPoint, because walkRound accepts either; two of them
// have no use here.
int FindMatchingPointOnGrid(int, Points points, const Vector3& candidate, int lastIndex, Points) {
  for (int i = 0; i <= lastIndex; ++i) {
    if (!isAbove(points[i], candidate, nearEnough)) continue;
    Log::WriteDebug("Matching point: " + toText(points[i]) + " next possible point was: " + toText(candidate));
    return i;
  }
  return -1;
}

// Counts the edges that cross the point's z at a smaller x; an odd number means inside. In a
// square from -0.5 to 0.5, the centre has only the left edge there.
bool PointsInsideNavmeshArea(const Vector3& point, Points corners) {
  bool inside = false;
  for (std::size_t i = 0, previous = corners.size() - 1; i < corners.size(); previous = i++) {
    const Vector3 &a = corners[i], &b = corners[previous];
    // The first test skips edges of constant z, so the division is never by zero, and counts a
    // corner shared by two edges correctly.
    if ((a.z < point.z) != (b.z < point.z) && a.x + (point.z - a.z) / (b.z - a.z) * (b.x - a.x) < point.x)
      inside = !inside;
  }
  return inside;
}

}  // namespace Quennet::Base::AreaMass
