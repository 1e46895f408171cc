#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Interpolates its local position and scale between two values each, and never goes beyond them.
class TransformLerp : public engine::Behaviour {
public:
  engine::Vector3 StartPosition, EndPosition;
  engine::Curve PositionCurve = engine::Curve::easeInOut(0, 0, 1, 1);
  engine::Vector3 StartScale, EndScale;
  engine::Curve ScaleCurve = engine::Curve::easeInOut(0, 0, 1, 1);

  void DoProgress(float progress);

  FIELDS(StartPosition, EndPosition, PositionCurve, StartScale, EndScale, ScaleCurve)
};
