#pragma once

#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LineAnchor.hpp"

// An end of the way of a ball, which waits inactive at the start.
class RollingBall : public LineAnchor {
public:
  // Forgets the pieces of the level before.
  static void Init();

private:
  Kind& kind() const override { return ways; }
  static Kind ways;
};

// The ball.
class RollingBallObject : public LaneObject {
public:
  engine::Vector3 startingPosOffset;
  float durationToEndPoint = 0;
  engine::Ease tweenType = engine::Ease::Linear;

  FIELDS(startingPosOffset, durationToEndPoint, tweenType)
};
