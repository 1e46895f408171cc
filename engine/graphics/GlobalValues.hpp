#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/ShaderSource.hpp"

#include <cstdint>

namespace engine {

class Texture;

// What Graphics::setGlobal… has stored, for the renderer.
struct GlobalValues {
  // Both return null if nobody has set the property.
  static const Vector4* find(std::int32_t property);
  static const Texture* findTexture(std::int32_t property);
  // The bits of the global keywords, which help to choose a program.
  static std::uint32_t keywords();
  // Fills in the light, bend and fog for a camera. The caller sets `eye` and `viewProjection`.
  static void fill(WorldBlock& block, std::int32_t cullingMask);
  // Called when the application ends.
  static void clear();
};

}  // namespace engine
