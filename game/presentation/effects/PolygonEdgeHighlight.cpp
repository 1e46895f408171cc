/*
 * Builds a flat strip mesh that outlines a polygon. `generate` gets the points from `corners`,
 * converts the line's width and offset from world units to local ones and hands them to
 * `outlineStrip`, which makes one quad per edge. The object needs a parent and a MeshRenderer of
 * its own. Without `generateAtStart` the renderer stays off until `generate` is called.
 */
#include "game/presentation/effects/PolygonEdgeHighlight.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/scene/Transform.hpp"

#include <algorithm>
#include <cmath>

COMPONENT(Polygon2D, engine::Component);
COMPONENT(PolygonEdgeHighlight, engine::Behaviour);
OPERATION(PolygonEdgeHighlight, generate);

using engine::Vector2;

// Returns a strip along the first `edges` edges, from the distance `right` on their right side to `left` on their left.
static engine::MeshData outlineStrip(const std::vector<Vector2>& points, std::size_t edges, float right, float left) {
  // Wraps round, so the last point is joined to the first. An empty list never gets here, because
  // it has no edges.
  const auto point = [&](std::size_t i) { return points[i % points.size()]; };
  const auto heading = [&](std::size_t edge) {
    const Vector2 way = point(edge + 1) - point(edge);
    return std::atan2(way.y, way.x);
  };
  engine::MeshData mesh;
  for (std::size_t edge = 0; edge < edges; ++edge) {
    const float angle = heading(edge);
    const Vector2 along{std::cos(angle), std::sin(angle)}, across{-along.y, along.x};
    // The corner is shifted along the edge by the tangent of half the turn, so that neighbouring
    // quads meet in the same points. For a left turn of 90 degrees before an edge along x, the
    // mitre is (1, 1). An angle difference that is off by a full turn does no harm, because the
    // tangent repeats every half turn. Adding `points.size() - 1` selects the previous edge
    // without going below zero.
    const Vector2 startMitre = across + along * std::tan((angle - heading(edge + points.size() - 1)) / 2);
    const Vector2 endMitre = across - along * std::tan((heading(edge + 1) - angle) / 2);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (const Vector2 corner : {point(edge) - startMitre * right,
             point(edge) + startMitre * left,
             point(edge + 1) - endMitre * right,
             point(edge + 1) + endMitre * left})
      mesh.vertices.emplace_back(corner.x, corner.y, 0);
    // In the order of the corners above: right and left at the start, then right and left at the
    // end. The first coordinate runs across the strip, the second along it.
    mesh.uv[0].insert(mesh.uv[0].end(), {{1, 0}, {0, 0}, {1, 1}, {0, 1}});
    for (const std::uint32_t corner : {0, 1, 3, 0, 3, 2}) mesh.triangles.push_back(first + corner);
  }
  mesh.normals.assign(mesh.vertices.size(), {0, 0, -1});
  return mesh;
}

void PolygonEdgeHighlight::onCreate() {
  if (generateAtStart)
    generate();
  else
    setRendererActive(false);
}

std::vector<Vector2> PolygonEdgeHighlight::corners() const {
  const auto polygon = transform().parent()->getComponent<Polygon2D>();
  const auto renderer = transform().parent()->getComponent<engine::MeshRenderer>();
  const bool hasMesh = renderer && renderer->mesh();
  if (polygon && !(preferMesh && hasMesh)) return polygon->points;
  std::vector<Vector2> points;
  // Takes the vertices in their stored order, so that must be the order along the outline.
  if (hasMesh)
    for (const engine::Vector3& vertex : renderer->mesh()->vertices) points.emplace_back(vertex.x, vertex.y);
  return points;
}

void PolygonEdgeHighlight::generate() {
  const std::vector<Vector2> points = corners();
  const std::size_t edges = maxLines < 0 ? points.size() : std::min<std::size_t>(maxLines, points.size());
  // The mean of both scales, which must not be zero. With the default width and offset the strip
  // reaches 0.25 to the right and 0 to the left; at a scale of 2, this becomes 0.125 in local
  // units.
  const float scale = (transform().worldScale().x + transform().worldScale().y) / 2;
  const engine::Asset<engine::Mesh> mesh = new engine::Mesh(
      outlineStrip(points, edges, (lineWidth / 2 - lineOffset) / scale, (lineWidth / 2 + lineOffset) / scale));
  mesh->setName("Generated mesh");
  getComponent<engine::MeshRenderer>()->setMesh(mesh);
  if (!generateAtStart) setRendererActive(true);
}

void PolygonEdgeHighlight::setRendererActive(bool active) { getComponent<engine::MeshRenderer>()->setEnabled(active); }
