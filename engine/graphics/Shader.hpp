#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// How a material is drawn: one family of programs with keywords that add to it, and the state around it.
//
// Values that all of them know: _MainTex, _Color, _Emission, _Gloss, _Cutoff, and _ColorEffect, from 0 to 1, which
// lays _Color flat over the picture. Keywords of a material add to it:
//   CUTOUT           leaves out what is more transparent than _Cutoff
//   SOFT_DISC        a round spot that fades towards its edge, for shadows and particles
//   TINT_MASK        the texture's red, green and blue parts take _Color1, _Color2 and _Color3
//   RADIAL_FILL      shows _fillAmount of a turn, clockwise from the top; with SECOND_UV across the second coordinates
//   FLIPBOOK         one of _FlipbookSize's x by y pictures, z of them a second, at _AnimationElapsed
//   ANIMATED_OBJECT  shakes by _ShakeStrength, _ShakeFrequency times a second; _AnimatedLights: strength and frequency
//   PORTAL_THEME     _PortalThemeTex where the texture is opaque
//   GLOW             solid; as far as texture, vertex or _Color are clear it shines by itself, as windows and lamps do
//   DISSOLVE         solid; melts into what is behind it where the fog is thickest, so that it may end there unseen;
//                    also within _NearFade metres of the camera, and everywhere as far as _Opacity is below 1
// Global values bend and fog the world: see Graphics.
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

  // Built in: "Lit", "Unlit", "Cutout", "Transparent", "TransparentLit", "Additive", "Shadow", "Sky", "Sprite",
  // "Particles", "UI", "Copy" (into another texture, as it is); none for others.
  static Asset<Shader> find(std::string_view name);

  FIELDS(blend, lit, fog, bend, doubleSided, writesDepth, testsDepth, renderQueue, detail, keywords)
};

}  // namespace engine
