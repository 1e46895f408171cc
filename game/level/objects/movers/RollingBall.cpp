/*
 * Supplies the line data for rolling balls: the template, the error messages and `parkBall` as the
 * stretch function. That function places the ball at the start of the line, deactivates it and
 * ignores the end point.
 */
#include "game/level/objects/movers/RollingBall.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"

COMPONENT(RollingBall, LineAnchor);
COMPONENT(RollingBallObject, LaneObject);

namespace {

void parkBall(engine::Transform& instance, const engine::Vector3& from, const engine::Vector3&) {
  const auto ball = instance.getComponentInChildren<RollingBallObject>();
  if (!ball) return;
  ball->transform().setPosition(from);
  ball->object().setActive(false);
}

}  // namespace

RollingBall::Kind RollingBall::ways = {"Templates/Misc/RollingBall",
    parkBall,
    "RollingBall start position not set!",
    "Rollingball end piece has 'isStartPiece' set to true"};

void RollingBall::Init() {
  ways.startPieces.clear();
  ways.endPieces.clear();
}
