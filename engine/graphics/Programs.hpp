#pragma once

#include "engine/graphics/ShaderSource.hpp"

#include <cstdint>

namespace engine {

class Material;
class Texture;

// Programs for materials: compiled when first needed, one for each set of keywords.
class Programs {
public:
  // Makes the material's program, values and state current; `extra` adds keywords, `picture` takes the place of its
  // main texture. False when there is no such program.
  static bool bind(const Material& material, std::uint32_t extra, const Texture* picture);
  static void setWorld(const WorldBlock& world);
  // Where a skinned mesh's bones begin in the current list.
  static void setFirstBone(int bone);
  // While the shadow map is being made, programs give nothing but depth.
  static void setCastingShadows(bool casting);
  // Samples a pixel of the target that is drawn into next; with one, what dissolves does so in whole pixels.
  static void setSamples(int samples);
  // The next bind starts afresh.
  static void forget();
};

constexpr int boneTextureUnit = 15;
constexpr int shadowTextureUnit = 14;

}  // namespace engine
