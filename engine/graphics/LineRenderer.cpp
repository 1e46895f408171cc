/*
 * Draws a list of points as a ribbon of quads turned towards the queue's eye. The points are
 * placed in the world first; then draw works out two edges for each point and hands the end of one
 * quad on as the start of the next, so neighbouring pieces meet without a gap.
 */
#include "engine/graphics/LineRenderer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/DrawQueue.hpp"

#include <algorithm>

namespace engine {

COMPONENT(LineRenderer, Renderer);

void LineRenderer::setPoints(std::vector<Vector3> points) {
  points_ = std::move(points);
  shapeChanged();
}

Bounds LineRenderer::shapeBounds() const {
  if (points_.empty()) return {};
  Bounds box(points_.front(), points_.front());
  for (const Vector3& point : points_) box.include(point);
  // The ribbon can turn any way round the line, so the box grows by half the greater width along
  // every axis.
  const float half = std::max(startWidth, endWidth) * 0.5f;
  return {box.min - Vector3(half, half, half), box.max + Vector3(half, half, half)};
}

Bounds LineRenderer::worldBounds() const { return useWorldSpace ? shapeBounds() : Renderer::worldBounds(); }

void LineRenderer::draw(DrawQueue& queue) {
  // Four points make three pieces, or four with `loop`, where index 4 wraps to point 0 through the
  // remainder in `point`.
  const std::size_t count = points_.size(), pieces = count < 2 ? 0 : count - (loop ? 0 : 1);
  if (pieces == 0) return;
  const Matrix4 placement = useWorldSpace ? Matrix4() : transform().localToWorld();
  const auto point = [&](std::size_t i) { return placement.point(points_[i % count]); };
  // The two edges of the ribbon at a point, perpendicular to the mean direction of the line there.
  struct Edge {
    Vector3 left, right;
    Color32 color;
    float along;
  };
  const auto edgeAt = [&](std::size_t i) {
    const Vector3 here = point(i);
    const Vector3 before = i > 0 ? point(i - 1) : loop ? point(count - 1) : here;
    const Vector3 after = i + 1 < count || loop ? point(i + 1) : here;
    const float t = static_cast<float>(i) / static_cast<float>(pieces);
    // The width is applied after the placement, so the object's scale does not change it.
    const Vector3 side = (after - before).cross(queue.eye - here).normalized() * (lerp(startWidth, endWidth, t) * 0.5f);
    return Edge{here + side, here - side, color.evaluate(t), t};
  };
  const auto corners =
      queue.addQuads(static_cast<int>(pieces), materialFor(0, "Sprite"), nullptr, bounds().center(), sortingOrder);
  Edge from = edgeAt(0);
  for (std::size_t i = 0; i < pieces; ++i) {
    const Edge to = edgeAt(i + 1);
    corners[i * 4] = {from.left, {from.along, 0}, from.color};
    corners[i * 4 + 1] = {from.right, {from.along, 1}, from.color};
    corners[i * 4 + 2] = {to.right, {to.along, 1}, to.color};
    corners[i * 4 + 3] = {to.left, {to.along, 0}, to.color};
    from = to;
  }
}

}  // namespace engine
