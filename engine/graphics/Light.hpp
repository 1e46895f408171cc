#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {

// The sun, which shines along the forward axis of its object. A camera draws everything in the light of one sun: the
// one enabled last whose mask shares a layer with the camera's.
class Light : public Behaviour {
public:
  Color color;
  float intensity = 1;
  std::int32_t cullingMask = -1;
  float shadowStrength = 0;   // 0: no shadows, 1: no sunlight in them
  float shadowDistance = 40;  // metres in front of the camera within which objects cast shadows

  void onEnable() override;
  void onDisable() override;

  FIELDS(color, intensity, cullingMask, shadowStrength, shadowDistance)
};

// The ambient light of a scene. When it is enabled, it replaces the present one (see Graphics::ambientColor).
class AmbientLight : public Behaviour {
public:
  Color color{0.5f, 0.5f, 0.5f};
  float intensity = 1;

  void onEnable() override;

  FIELDS(color, intensity)
};

}  // namespace engine
