#pragma once

#include "engine/base/Math.hpp"
#include "engine/time/Tween.hpp"
#include "game/level/objects/MovementDirection.hpp"

// How an obstacle moves by itself, as its placement in a block says.
struct ObstacleMotion {
  float StoppingDistance = 0;  // metres; if negative, an object that comes nearer moves past its rest point
  ::MovementLoop MovementLoop{};
  float MovementLoopDistance = 0;  // metres
  float MovementLoopSpeed = 0;     // one-way movements per second
  RotationDirection rotationDirection{};
  engine::Vector3 rotationVector;
  float rotationSpeed = 0;  // degrees per second
  float maxAngle = 0;       // of a swing, as a factor of `rotationVector`; 0: that of the template
  engine::Ease rotationEaseType = engine::Ease::Linear;
  float rotatingDuration = 0;
  FIELDS(StoppingDistance,
      MovementLoop,
      MovementLoopDistance,
      MovementLoopSpeed,
      rotationDirection,
      rotationVector,
      rotationSpeed,
      maxAngle,
      rotationEaseType,
      rotatingDuration)
};
