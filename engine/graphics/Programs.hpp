#pragma once

#include "engine/graphics/ShaderSource.hpp"

#include <cstdint>

namespace engine {

class Material;
class Texture;

// The shader programs of materials: one for each set of keywords, compiled when it is first needed.
class Programs {
public:
  // Makes the material's program, values and state current. `extra` adds keywords, and `picture` replaces the main
  // texture. Returns false if the program could not be compiled.
  static bool bind(const Material& material, std::uint32_t extra, const Texture* picture);
  static void setWorld(const WorldBlock& world);
  // The index of a skinned mesh's first bone in the queue's list of bones.
  static void setFirstBone(int bone);
  // While the shadow map is drawn, programs write only the depth.
  static void setCastingShadows(bool casting);
  // Samples per pixel of the next target. With one sample, materials with DISSOLVE fade in a pattern of whole pixels.
  static void setSamples(int samples);
  // Makes the next `bind` set everything again.
  static void forget();
};

constexpr int boneTextureUnit = 15;
constexpr int shadowTextureUnit = 14;

}  // namespace engine
