/*
 * Holds the table of builtin shaders and the values that a material sets on top of its shader. The
 * values sit in one list for each kind and are found by property id; a setter changes the entry or
 * adds one. Floats, vectors and colours are looked up in the material first, then among the
 * defaults from findShaderProperty, and last comes a fixed fallback. Colours and vectors answer
 * for each other, with the colour list read first.
 */
#include "engine/graphics/Material.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/ShaderSource.hpp"

#include <algorithm>

namespace engine {

ASSET(Shader, AssetObject);
ASSET(Material, AssetObject);

Asset<Shader> Shader::find(std::string_view name) {
  using enum Blend;
  struct Known {
    std::string_view name;
    Blend blend;
    bool lit, fog, bend, doubleSided, writesDepth, testsDepth;
    int renderQueue, detail;
    std::string_view keyword;
  };
  // Cutout's queue of 2450 stays below 2500, so it is drawn front to back like Lit, whereas
  // Shadow's 2600 falls in the part sorted back to front.
  static constexpr Known known[] = {
      {"Lit", Opaque, true, true, true, false, true, true, 2000, 200, ""},
      {"Unlit", Opaque, false, true, true, false, true, true, 2000, 100, ""},
      {"Cutout", Opaque, true, true, true, true, true, true, 2450, 200, "CUTOUT"},
      {"Transparent", Transparent, false, true, true, false, false, true, 3000, 100, ""},
      {"TransparentLit", Transparent, true, true, true, false, false, true, 3000, 200, ""},
      {"Additive", Additive, false, true, true, true, false, true, 3000, 100, ""},
      {"Sky", Opaque, false, false, false, true, false, true, 1000, 100, ""},
      {"Shadow", Transparent, false, true, true, false, false, true, 2600, 100, "SOFT_DISC"},
      {"Sprite", Transparent, false, true, true, true, false, true, 3000, 100, ""},
      {"Particles", Transparent, false, true, true, true, false, true, 3000, 100, ""},
      {"Copy", Opaque, false, false, false, true, false, false, 3000, 100, ""},
      {"UI", Transparent, false, false, false, true, false, true, 3000, 100, ""},
  };
  // Built at the first call and kept, so a name leads to the same shader object every time, and a
  // change to that object reaches all materials that use it.
  static const std::vector<Asset<Shader>> shaders = [] {
    std::vector<Asset<Shader>> made;
    for (const Known& k : known) {
      Asset<Shader> shader(new Shader());
      shader->setName(k.name);
      shader->blend = k.blend;
      shader->lit = k.lit;
      shader->fog = k.fog;
      shader->bend = k.bend;
      shader->doubleSided = k.doubleSided;
      shader->writesDepth = k.writesDepth;
      shader->testsDepth = k.testsDepth;
      shader->renderQueue = k.renderQueue;
      shader->detail = k.detail;
      if (!k.keyword.empty()) shader->keywords.emplace_back(k.keyword);
      made.push_back(std::move(shader));
    }
    return made;
  }();
  for (const Asset<Shader>& shader : shaders)
    if (shader->name() == name) return shader;
  return nullptr;
}

namespace {

// The pointer leads into the list itself and is valid only until entries are added or removed.
// Null if there is no such entry.
template <class List> auto* findIn(List& list, std::int32_t property) {
  const auto found = std::ranges::find_if(list, [property](const auto& entry) { return entry.property() == property; });
  return found == list.end() ? nullptr : &*found;
}

template <class List> auto& findOrAdd(List& list, std::int32_t property) {
  if (auto* found = findIn(list, property)) return *found;
  // The new entry is known by its id alone; its name stays empty.
  auto& added = list.emplace_back();
  added.id = property;
  return added;
}

}  // namespace

Asset<Material> Material::create(const Asset<Shader>& shader) {
  Asset<Material> material(new Material());
  material->shader_ = shader;
  if (shader) material->setName(shader->name());
  return material;
}
// An unknown name gives a material with a null shader, not an error.
Asset<Material> Material::create(std::string_view shader) { return create(Shader::find(shader)); }

Asset<Material> Material::copy() const {
  Asset<Material> material(new Material());
  material->copyFrom(*this);
  material->setName(name());
  return material;
}

// Leaves the name alone; copy() sets it separately. The keyword bits belong to the keywords and
// are copied with them.
void Material::copyFrom(const Material& other) {
  shader_ = other.shader_;
  renderQueue_ = other.renderQueue_;
  keywords_ = other.keywords_;
  floats_ = other.floats_;
  vectors_ = other.vectors_;
  colors_ = other.colors_;
  textures_ = other.textures_;
  keywordBits_ = other.keywordBits_;
}

// Values, keywords and a queue set on the material stay and count with the new shader.
void Material::setShader(const Asset<Shader>& shader) { shader_ = shader; }

// A negative queue of its own means that none was set. Without a shader the result is 2000, the
// queue of Lit.
int Material::renderQueue() const { return renderQueue_ >= 0 ? renderQueue_ : shader_ ? shader_->renderQueue : 2000; }

bool Material::hasProperty(std::int32_t property) const {
  return findIn(floats_, property) || findIn(vectors_, property) || findIn(colors_, property) ||
         findIn(textures_, property) || findShaderProperty(property);
}

void Material::setFloat(std::int32_t property, float value) { findOrAdd(floats_, property).value = value; }
void Material::setVector(std::int32_t property, const Vector4& value) {
  // getVector reads colours first, so a vector stored beside a colour of the same id would never
  // be seen.
  if (auto* color = findIn(colors_, property))
    color->value = {value.x, value.y, value.z, value.w};
  else
    findOrAdd(vectors_, property).value = value;
}
void Material::setColor(std::int32_t property, const Color& value) { findOrAdd(colors_, property).value = value; }
void Material::setTexture(std::int32_t property, const Asset<Texture>& texture) {
  findOrAdd(textures_, property).texture = texture;
}
// May add an entry without a texture; getTexture then returns null although hasProperty is true.
void Material::setTextureOffset(std::int32_t property, Vector2 offset) {
  findOrAdd(textures_, property).offset = offset;
}

float Material::getFloat(std::int32_t property) const {
  if (const auto* own = findIn(floats_, property)) return own->value;
  const ShaderProperty* known = findShaderProperty(property);
  return known ? known->missing.x : 0;
}

Vector4 Material::getVector(std::int32_t property) const {
  if (const auto* color = findIn(colors_, property))
    return {color->value.r, color->value.g, color->value.b, color->value.a};
  if (const auto* own = findIn(vectors_, property)) return own->value;
  const ShaderProperty* known = findShaderProperty(property);
  return known ? known->missing : Vector4();
}

Color Material::getColor(std::int32_t property) const {
  const Vector4 value = getVector(property);
  // getVector gives zeros both for a missing value and for a stored transparent black, so this
  // asks whether there is a value at all. Only a missing one becomes white.
  const bool given = findIn(colors_, property) || findIn(vectors_, property) || findShaderProperty(property);
  return given ? Color(value.x, value.y, value.z, value.w) : Color::white;
}

Asset<Texture> Material::getTexture(std::int32_t property) const {
  const auto* own = findIn(textures_, property);
  return own ? own->texture : nullptr;
}

Vector2 Material::textureOffset(std::int32_t property) const {
  const auto* own = findIn(textures_, property);
  return own ? own->offset : Vector2();
}

void Material::setKeyword(std::string_view keyword, bool enabled) {
  // Keeps a keyword from entering the list twice, and the bits from being reset when nothing
  // changes.
  if (isKeywordEnabled(keyword) == enabled) return;
  if (enabled)
    keywords_.emplace_back(keyword);
  else
    std::erase(keywords_, keyword);
  keywordBits_ = -1;
}

bool Material::isKeywordEnabled(std::string_view keyword) const {
  return std::ranges::find(keywords_, keyword) != keywords_.end();
}

}  // namespace engine
