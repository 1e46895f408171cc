/*
 * Keeps the points behind setPoints, which also reports the changed shape, while widths, colour
 * and flags are plain fields that are read afresh at each draw.
 */
#pragma once

#include "engine/graphics/Gradient.hpp"
#include "engine/graphics/Renderer.hpp"

#include <vector>

namespace engine {

// A ribbon along `points` that turns towards the camera.
class LineRenderer : public Renderer {
public:
  const std::vector<Vector3>& points() const { return points_; }
  void setPoints(std::vector<Vector3> points);

  float startWidth = 0.1f;
  float endWidth = 0.1f;
  Gradient color;
  bool loop = false;
  // If false, the points are relative to the object's transform.
  bool useWorldSpace = true;

  FIELDS(points_, startWidth, endWidth, color, loop, useWorldSpace)

protected:
  Bounds shapeBounds() const override;
  void draw(DrawQueue& queue) override;
  Bounds worldBounds() const override;

private:
  std::vector<Vector3> points_;
};

}  // namespace engine
