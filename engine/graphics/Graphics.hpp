#pragma once

#include "engine/base/Hash.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

class Camera;
class Material;
class Mesh;
class RenderTexture;
class Texture;

// Values that count for every material, and drawing without scene objects. Without a display everything works, but
// nothing is drawn.
class Graphics {
public:
  // The same number for the same name in every run; usable before main.
  static constexpr std::int32_t propertyId(std::string_view name) { return hash(name); }

  // Global values count for every material that does not have the property itself. They stay until they are set again.
  // These bend the world and fill it with fog. Lengths are in metres along z:
  //   _ViewPoint                                          the point around which the world is straight
  //   _ConstantHCurveStrength, _ConstantVCurveStrength    bend sideways and up: factors of the squared distance
  //   _Curve1Start, _Curve1Length, _Curve1Strength, …2…   a curve to one side and back again, with such a factor
  //   _VCurve1Start, _VCurve1Length, _VCurve1Strength, …  a hill; its height in metres is half the strength
  //   _FogColor, _FogOffset, _FogDensity                  fog from the offset on; 63 % thick 1 / density further
  //   _FogTex, _FogParams with IMAGE_BASED_FOG_ON         fog from a picture, x metres far and z high, above y
  //   EDITOR_EDIT_MODE                                    a keyword that keeps the world flat
  //   _CustomTime                                         seconds that animate materials, instead of the scaled time
  static void setGlobalFloat(std::int32_t property, float value);
  static void setGlobalVector(std::int32_t property, const Vector4& value);
  static void setGlobalColor(std::int32_t property, const Color& value);
  static void setGlobalMatrix(std::int32_t property, const Matrix4& value);
  static void setGlobalTexture(std::int32_t property, const Asset<Texture>& texture);
  static float globalFloat(std::int32_t property);
  static Vector4 globalVector(std::int32_t property);
  static void setGlobalKeyword(std::string_view keyword, bool enabled);
  static bool isGlobalKeywordEnabled(std::string_view keyword);

  // The ambient light. An AmbientLight of a scene sets both values when it is enabled.
  static Color ambientColor();
  static void setAmbientColor(const Color& color);
  static float ambientIntensity();
  static void setAmbientIntensity(float intensity);

  // Draws a mesh in this frame, as if an object with a MeshRenderer stood there. If `camera` is null, all cameras that
  // see the layer draw it.
  static void drawMesh(const Asset<Mesh>& mesh,
      const Matrix4& placement,
      const Asset<Material>& material,
      int layer = 0,
      Ref<Camera> camera = {},
      int subMesh = 0);

  // The target of the functions below; null: the screen. Cameras have targets of their own.
  static Asset<RenderTexture> activeTarget();
  static void setActiveTarget(const Asset<RenderTexture>& target);
  static void clear(bool color, bool depth, const Color& background = Color::clear);
  // Draws into a rectangle in pixels whose origin is the top left corner. Without a material the texture is copied as
  // it is.
  static void drawTexture(const Rect& pixels, const Asset<Texture>& texture, const Asset<Material>& material = {});
  // Draws one mesh at once. Returns false if the material cannot be used.
  static bool drawMeshNow(
      const Mesh& mesh, const Matrix4& placement, const Matrix4& projection, const Material& material);
  // Copies the largest mip level of `from` to the place (x, y) in `to`, measured from the lower left corner.
  static void copyTexture(const Texture& from, Texture& to, int x, int y);
  // Reads from the active target. The origin is the lower left corner.
  static Color readPixel(int x, int y);

  // For cameras that mirror the picture, and so turn the corners of triangles the other way round.
  static void setInvertCulling(bool inverted);
  static bool invertCulling();
  // Shaders whose `detail` is above this level are drawn without ANIMATED_OBJECT. 0: no limit.
  static void setShaderDetailLimit(int level);
  static int shaderDetailLimit();

  struct Device {
    std::string version = "none";  // of the driver
    bool hasTextureArrays = false;
    bool hasInstancing = false;
  };
  // What the driver reports; without a display the default values.
  static Device device();

  struct Statistics {
    int drawCalls = 0;
    int triangles = 0;
  };
  // Of the last frame.
  static Statistics statistics();
};

}  // namespace engine
