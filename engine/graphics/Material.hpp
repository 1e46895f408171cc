#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Shader.hpp"
#include "engine/graphics/Texture.hpp"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One named value of a material. Content sets `name`; code that uses ids leaves it empty.
template <class T> struct MaterialValue {
  std::string name;
  T value{};
  mutable std::int32_t id = 0;
  FIELDS(name, value, id)

  std::int32_t property() const { return id ? id : id = Graphics::propertyId(name); }
};

struct MaterialTexture {
  std::string name;
  Asset<Texture> texture;
  Vector2 scale{1, 1};
  Vector2 offset;
  bool clamp = false;  // continues the colours of its edge, whatever the texture's `wrap` is
  mutable std::int32_t id = 0;
  FIELDS(name, texture, scale, offset, clamp, id)

  std::int32_t property() const { return id ? id : id = Graphics::propertyId(name); }
};

// A shader with values. All objects that use the material share it: to change a single object, use Renderer::material
// or a copy.
class Material : public AssetObject {
public:
  static constexpr std::int32_t mainTexture = Graphics::propertyId("_MainTex");
  static constexpr std::int32_t mainColor = Graphics::propertyId("_Color");

  static Asset<Material> create(const Asset<Shader>& shader);
  // Takes the name of a builtin shader: see Shader::find.
  static Asset<Material> create(std::string_view shader);
  Asset<Material> copy() const;
  // Copies the shader and all values of another material.
  void copyFrom(const Material& other);

  // Null counts as "Lit".
  const Asset<Shader>& shader() const { return shader_; }
  void setShader(const Asset<Shader>& shader);
  // The render queue of the shader, unless another one was set. Below 2500 objects are drawn front to back, from there
  // on back to front.
  int renderQueue() const;
  void setRenderQueue(int queue) { renderQueue_ = queue; }

  // Whether the material itself or its shader has a value for this property.
  bool hasProperty(std::int32_t property) const;
  void setFloat(std::int32_t property, float value);
  void setVector(std::int32_t property, const Vector4& value);
  void setColor(std::int32_t property, const Color& value);
  void setTexture(std::int32_t property, const Asset<Texture>& texture);
  void setTextureOffset(std::int32_t property, Vector2 offset);
  // These return 0, white or null if there is no such value.
  float getFloat(std::int32_t property) const;
  Vector4 getVector(std::int32_t property) const;
  Color getColor(std::int32_t property) const;
  Asset<Texture> getTexture(std::int32_t property) const;
  Vector2 textureOffset(std::int32_t property) const;

  void setKeyword(std::string_view keyword, bool enabled);
  void enableKeyword(std::string_view keyword) { setKeyword(keyword, true); }
  bool isKeywordEnabled(std::string_view keyword) const;

  FIELDS(shader_, renderQueue_, keywords_, floats_, vectors_, colors_, textures_)

private:
  friend class MaterialBinder;
  Asset<Shader> shader_;
  std::int32_t renderQueue_ = -1;
  std::vector<std::string> keywords_;
  std::vector<MaterialValue<float>> floats_;
  std::vector<MaterialValue<Vector4>> vectors_;
  std::vector<MaterialValue<Color>> colors_;
  std::vector<MaterialTexture> textures_;
  mutable std::int32_t keywordBits_ = -1;
};

}  // namespace engine
