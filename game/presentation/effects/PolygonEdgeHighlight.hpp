#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

// The corners of a flat shape, in x and y coordinates of its object.
class Polygon2D : public engine::Component {
public:
  std::vector<engine::Vector2> points;
  FIELDS(points)
};

// Generates the mesh for the MeshRenderer on its object: a strip along the edges of the parent's Polygon2D or mesh,
// with mitred corners.
class PolygonEdgeHighlight : public engine::Behaviour {
public:
  float lineWidth = 0.25f;     // in world units, whatever the scale
  float lineOffset = -0.125f;  // distance of the strip's middle from the edges, to the left
  bool preferMesh = false;     // use the mesh if the parent has both
  bool generateAtStart = true;
  std::int32_t maxLines = -1;  // -1: every edge

  void generate();
  void setRendererActive(bool active);
  std::int32_t getNumPoints() const { return static_cast<std::int32_t>(corners().size()); }

  void onCreate() override;

  FIELDS(lineWidth, lineOffset, preferMesh, generateAtStart, maxLines)

private:
  std::vector<engine::Vector2> corners() const;
};
