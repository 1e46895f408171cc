#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {

// The sun: shines along its object's forward axis. A camera draws everything in the light of one: the one enabled
// last whose mask shares a layer with its own.
class Light : public Behaviour {
public:
  Color color;
  float intensity = 1;
  std::int32_t cullingMask = -1;
  float shadowStrength = 0;   // 0: none, 1: its light is gone in them
  float shadowDistance = 40;  // metres before the camera within which things throw shadows

  void onEnable() override;
  void onDisable() override;

  FIELDS(color, intensity, cullingMask, shadowStrength, shadowDistance)
};

// A scene's light from everywhere: becomes the current one (see Graphics::ambientColor) when it is enabled.
class AmbientLight : public Behaviour {
public:
  Color color{0.5f, 0.5f, 0.5f};
  float intensity = 1;

  void onEnable() override;

  FIELDS(color, intensity)
};

}  // namespace engine
