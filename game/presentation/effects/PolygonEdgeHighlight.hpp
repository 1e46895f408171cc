#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

// The corners of a flat shape, in its object's x and y.
class Polygon2D : public engine::Component {
public:
  std::vector<engine::Vector2> points;
  FIELDS(points)
};

// Gives its object's MeshRenderer a strip along the edges of the parent's Polygon2D or mesh, with mitred corners.
class PolygonEdgeHighlight : public engine::Behaviour {
public:
  float lineWidth = 0.25f;     // in the world, whatever the scale
  float lineOffset = -0.125f;  // of its middle, to the left of the edges
  bool preferMesh = false;     // when the parent has both
  bool generateAtStart = true;
  std::int32_t maxLines = -1;  // every edge

  void generate();
  void setRendererActive(bool active);
  std::int32_t getNumPoints() const { return static_cast<std::int32_t>(corners().size()); }

  void onCreate() override;

  FIELDS(lineWidth, lineOffset, preferMesh, generateAtStart, maxLines)

private:
  std::vector<engine::Vector2> corners() const;
};
