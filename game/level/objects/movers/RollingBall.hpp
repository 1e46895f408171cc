#pragma once

#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LineAnchor.hpp"

// One end of the path of a ball. The ball waits inactive at the start.
class RollingBall : public LineAnchor {
public:
  // Removes the pieces of the previous level from the lists.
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
