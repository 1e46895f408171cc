#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// The shader values with which materials of a level object shake and its lights move.
class ShaderValuesSetter : public engine::Behaviour {
public:
  engine::Vector4 ShakeStrength;
  engine::Vector4 ShakeFrequency;
  engine::Vector4 AnimatedLights;

  FIELDS(ShakeStrength, ShakeFrequency, AnimatedLights)
};
