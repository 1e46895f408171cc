#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/ShaderSource.hpp"

#include <cstdint>

namespace engine {

class Texture;

// What Graphics::setGlobal… has stored, as the renderer reads it.
struct GlobalValues {
  // None when nobody has set it.
  static const Vector4* find(std::int32_t property);
  static const Texture* findTexture(std::int32_t property);
  // Those that change programs.
  static std::uint32_t keywords();
  // Light, bend and fog for a camera; the eye and the matrix are the caller's.
  static void fill(WorldBlock& block, std::int32_t cullingMask);
  // With the application.
  static void clear();
};

}  // namespace engine
