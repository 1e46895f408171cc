/*
 * Turns an outline into triangles by walking round a shrinking ring of corner indexes.
 */
#include "engine/base/Outline.hpp"

#include <algorithm>
#include <numeric>

namespace engine {

// Ear clipping: cuts off one corner after the other whose triangle contains no other point.
std::vector<std::uint32_t> trianglesOfOutline(std::span<const Vector2> outline) {
  // A point on the line counts as left, so a point on a triangle's edge blocks the cut.
  const auto isLeft = [&](std::uint32_t from, std::uint32_t to, std::uint32_t point) {
    const Vector2 edge = outline[to] - outline[from], way = outline[point] - outline[from];
    return edge.x * way.y >= edge.y * way.x;
  };
  std::vector<std::uint32_t> triangles, left(outline.size());
  std::iota(left.begin(), left.end(), 0);
  for (std::size_t tries = 0; left.size() > 2; std::rotate(left.begin(), left.begin() + 1, left.end())) {
    // A full round without a cut means that no corner can be removed, so the triangles found so
    // far are dropped.
    if (++tries > left.size()) return {};
    const std::uint32_t a = left[0], b = left[1], c = left[2];
    const auto isInside = [&](std::uint32_t p) { return isLeft(a, b, p) && isLeft(b, c, p) && isLeft(c, a, p); };
    if (!isLeft(a, b, c) || std::any_of(left.begin() + 3, left.end(), isInside)) continue;
    triangles.insert(triangles.end(), {a, b, c});
    // Only the tip `b` goes; n corners give n - 2 triangles.
    left.erase(left.begin() + 1);
    tries = 0;
  }
  return triangles;
}

}  // namespace engine
