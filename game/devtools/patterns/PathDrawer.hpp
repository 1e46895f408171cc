#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

class MovementPattern;

// The lines that an authoring tool draws for a pattern that begins at this object. The game does not draw them.
class PathDrawer : public engine::Behaviour {
public:
  struct Line {
    engine::Vector3 from, to;
    engine::Color color;
  };

  engine::Asset<MovementPattern> pattern;
  float pathLength = 5;
  std::int32_t sampleRate = 10;  // points per metre
  engine::Vector3 forwadDirection = engine::Vector3::forward;
  engine::Vector3 rightDirection = engine::Vector3::right;
  bool drawMiddleLine = true;
  bool drawSampleLines = true;  // from the middle line to each point
  FIELDS(pattern, pathLength, sampleRate, forwadDirection, rightDirection, drawMiddleLine, drawSampleLines)

  // In world coordinates. The path is white, the other lines are green.
  std::vector<Line> lines() const;
};
