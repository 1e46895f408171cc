#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// How a material is drawn: a shader program that keywords extend, and the state of the graphics device.
// These values exist for all shaders: _MainTex, _Color, _Emission, _Gloss, _Cutoff, and _ColorEffect, which from 0 to 1
// replaces the picture's own colours by _Color. A material's keywords add to the program:
//   CUTOUT           leaves out pixels whose alpha is below _Cutoff
//   SOFT_DISC        a round spot that fades towards its edge, for shadows and particles
//   TINT_MASK        the texture's red, green and blue parts get the colours _Color1, _Color2 and _Color3
//   RADIAL_FILL      shows the share _fillAmount of a full turn, clockwise from the top of the texture coordinates;
//                    with SECOND_UV it uses the second texture coordinates
//   FLIPBOOK         plays the x by y pictures on the texture, z of them a second, where x, y and z are _FlipbookSize
//                    and _AnimationElapsed is the time in seconds
//   ANIMATED_OBJECT  shakes by _ShakeStrength metres, _ShakeFrequency times a second; its light flickers with the
//                    strength x and the frequency y of _AnimatedLights
//   PORTAL_THEME     shows _PortalThemeTex where the texture is opaque
//   GLOW             solid; where the alpha of texture, vertex or _Color is low it shines by itself, as lamps do
//   DISSOLVE         solid; fades out where the fog is thickest, so that objects can end there unseen, and also
//                    within _NearFade metres of the camera and as far as _Opacity is below 1
// Global values bend the world and fill it with fog: see Graphics.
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

  // Returns a builtin shader: "Lit", "Unlit", "Cutout", "Transparent", "TransparentLit", "Additive", "Shadow", "Sky",
  // "Sprite", "Particles", "UI" or "Copy", which copies a texture as it is. Returns null for any other name.
  static Asset<Shader> find(std::string_view name);

  FIELDS(blend, lit, fog, bend, doubleSided, writesDepth, testsDepth, renderQueue, detail, keywords)
};

}  // namespace engine
