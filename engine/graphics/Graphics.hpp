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

// What reaches every material, and drawing without scene objects. Without a display all of it works and nothing is
// drawn.
class Graphics {
public:
  // The same number for the same name in every run; usable before main.
  static constexpr std::int32_t propertyId(std::string_view name) { return hash(name); }

  // Global values: a material that has the property itself keeps its own. They stay until they are set again.
  // These bend and fog the world, all lengths in metres along z:
  //   _ViewPoint                                          the place around which the world lies straight
  //   _ConstantHCurveStrength, _ConstantVCurveStrength    sideways and up, times the squared distance from there
  //   _Curve1Start, _Curve1Length, _Curve1Strength, …2…   turns one way and back again, as strongly as the constant one
  //   _VCurve1Start, _VCurve1Length, _VCurve1Strength, …  one hill each, half as many metres high as it is strong
  //   _FogColor, _FogOffset, _FogDensity                  begins at the offset; thick where density times way is 1
  //   _FogTex, _FogParams with IMAGE_BASED_FOG_ON         a picture: x metres away across, z metres up from y
  //   EDITOR_EDIT_MODE                                    the world stays flat
  //   _CustomTime                                         the clock of moving materials in place of the scaled time
  static void setGlobalFloat(std::int32_t property, float value);
  static void setGlobalVector(std::int32_t property, const Vector4& value);
  static void setGlobalColor(std::int32_t property, const Color& value);
  static void setGlobalMatrix(std::int32_t property, const Matrix4& value);
  static void setGlobalTexture(std::int32_t property, const Asset<Texture>& texture);
  static float globalFloat(std::int32_t property);
  static Vector4 globalVector(std::int32_t property);
  static Matrix4 globalMatrix(std::int32_t property);
  static void setGlobalKeyword(std::string_view keyword, bool enabled);
  static bool isGlobalKeywordEnabled(std::string_view keyword);

  // The light that comes from everywhere. An AmbientLight of a scene sets both when it becomes active.
  static Color ambientColor();
  static void setAmbientColor(const Color& color);
  static float ambientIntensity();
  static void setAmbientIntensity(float intensity);

  // In this frame, as if an object with a MeshRenderer stood there; none for the camera: all that see the layer.
  static void drawMesh(const Asset<Mesh>& mesh,
      const Matrix4& placement,
      const Asset<Material>& material,
      int layer = 0,
      Ref<Camera> camera = {},
      int subMesh = 0);

  // The target of the calls below; none: the screen. Cameras have targets of their own.
  static Asset<RenderTexture> activeTarget();
  static void setActiveTarget(const Asset<RenderTexture>& target);
  static void clear(bool color, bool depth, const Color& background = Color::clear);
  // Into a rectangle in pixels whose origin is the top left corner; without a material the texture as it is.
  static void drawTexture(const Rect& pixels, const Asset<Texture>& texture, const Asset<Material>& material = {});
  // One mesh at once; false when the material cannot be drawn with.
  static bool drawMeshNow(
      const Mesh& mesh, const Matrix4& placement, const Matrix4& projection, const Material& material);
  // The largest picture of one texture to x, y (from the lower left corner) of another.
  static void copyTexture(const Texture& from, Texture& to, int x, int y);
  // From the active target, origin at the lower left corner.
  static Color readPixel(int x, int y);

  // Mirrored cameras turn triangles over.
  static void setInvertCulling(bool inverted);
  static bool invertCulling();
  // Shaders above this level of detail are drawn without ANIMATED_OBJECT; 0: no limit.
  static void setShaderDetailLimit(int level);
  static int shaderDetailLimit();

  struct Device {
    std::string version = "none";  // of the driver
    bool hasTextureArrays = false;
    bool hasInstancing = false;
  };
  // As the driver tells it; the defaults without a display.
  static Device device();

  struct Statistics {
    int drawCalls = 0;
    int triangles = 0;
  };
  // Of the last frame.
  static Statistics statistics();
};

}  // namespace engine
