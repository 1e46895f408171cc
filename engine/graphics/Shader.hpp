#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// How a material is drawn: one family of programs with keywords that add to it, and the state around it.
//
// Values that all of them know: _MainTex, _Color, _Cutoff, _Emission, _Gloss, _Color1 to _Color3 (with TINT_MASK: the
// texture's red, green and blue parts take these colours). Global ones bend and fog the world: see ShaderSource.cpp.
class Shader : public AssetObject {
public:
  ENUM_IN_CLASS(Blend, std::uint8_t, Opaque, Transparent, Additive, Multiply)

  Blend blend = Blend::Opaque;
  bool lit = true;
  bool fog = true;
  bool bend = true;  // follows the bend of the world
  bool doubleSided = false;
  bool writesDepth = true;
  bool testsDepth = true;
  std::int32_t renderQueue = 2000;
  std::int32_t detail = 0;            // see Graphics::setShaderDetailLimit
  std::vector<std::string> keywords;  // always on

  // Built in: "Lit", "Unlit", "Cutout", "Transparent", "Additive", "Sky", "Sprite", "Particles", "UI"; none for others.
  static Asset<Shader> find(std::string_view name);

  FIELDS(blend, lit, fog, bend, doubleSided, writesDepth, testsDepth, renderQueue, detail, keywords)
};

}  // namespace engine
