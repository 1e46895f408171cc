#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// How a piece of the level lets materials shake and lights move.
class ShaderValuesSetter : public engine::Behaviour {
public:
  engine::Vector4 ShakeStrength;
  engine::Vector4 ShakeFrequency;
  engine::Vector4 AnimatedLights;

  FIELDS(ShakeStrength, ShakeFrequency, AnimatedLights)
};
