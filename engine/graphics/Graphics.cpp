/*
 * Stores the global shader values and draws textures and meshes at once, into the active target.
 * The setters write to one `Globals` object, from which `GlobalValues` serves the renderer and
 * fills a WorldBlock. Functions that draw at once first call `beginTarget`, then fill one shared
 * queue and pass it to `Painter`. While no device is open, values can still be set and read, but
 * nothing is drawn. No lock guards this state, so calls must not overlap.
 */
#include "engine/graphics/Graphics.hpp"

#include "engine/graphics/Camera.hpp"
#include "engine/graphics/DrawQueue.hpp"
#include "engine/graphics/GlobalValues.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Light.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Painter.hpp"
#include "engine/graphics/RenderWorld.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Screen.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// A list so short that searching it from the start is fastest.
template <class T> struct Values {
  struct Entry {
    std::int32_t property;
    T value;
  };
  std::vector<Entry> entries;

  // The pointer is valid only until `set` adds an entry, because the vector may then move its
  // contents.
  T* find(std::int32_t property) {
    for (Entry& entry : entries)
      if (entry.property == property) return &entry.value;
    return nullptr;
  }
  // Replaces an old value in place, so a property has at most one entry.
  void set(std::int32_t property, const T& value) {
    if (T* old = find(property))
      *old = value;
    else
      entries.push_back({property, value});
  }
};

struct Globals {
  // Floats and colours are kept here, too.
  Values<Vector4> vectors;
  Values<Matrix4> matrices;
  Values<Asset<Texture>> textures;
  std::vector<std::string> keywords;
  // Always changed together with `keywords`.
  std::uint32_t keywordBits = 0;
  Color ambientColor{0.5f, 0.5f, 0.5f};
  float ambientIntensity = 1;
  // Null stands for the screen.
  Asset<RenderTexture> target;
  int detailLimit = 0;
};
Globals& globals() {
  // Made on first use, so initialisers of static objects elsewhere can already set values.
  static Globals globals;
  return globals;
}

// The intensity is applied after squaring: a channel of 0.5 with intensity 2 gives 0.25 * 2 = 0.5.
Vector4 squared(const Color& color, float intensity) {
  return {color.r * color.r * intensity, color.g * color.g * intensity, color.b * color.b * intensity, 1};
}

// Binds the target of the functions that draw at once. If that is the screen, the frame is drawn into it first.
bool beginTarget() {
  if (!GpuDevice::isOpen()) return false;
  RenderTexture* target = globals().target.get();
  if (!target) RenderWorld::showFrame();
  const int width = target ? target->width() : GpuDevice::screenWidth();
  const int height = target ? target->height() : GpuDevice::screenHeight();
  return Painter::begin(target, {0, 0, static_cast<float>(width), static_cast<float>(height)});
}

// All callers share one queue, so each has to draw its contents before the next call empties it.
DrawQueue& immediateQueue() {
  static DrawQueue queue;
  queue.clear();
  return queue;
}

}  // namespace

// The number goes to `x`, where `globalFloat` reads it. A float and a vector set for the same
// property replace each other.
void Graphics::setGlobalFloat(std::int32_t property, float value) { globals().vectors.set(property, {value, 0, 0, 0}); }
void Graphics::setGlobalVector(std::int32_t property, const Vector4& value) { globals().vectors.set(property, value); }
void Graphics::setGlobalColor(std::int32_t property, const Color& value) {
  globals().vectors.set(property, {value.r, value.g, value.b, value.a});
}
void Graphics::setGlobalMatrix(std::int32_t property, const Matrix4& value) { globals().matrices.set(property, value); }
void Graphics::setGlobalTexture(std::int32_t property, const Asset<Texture>& texture) {
  globals().textures.set(property, texture);
}
float Graphics::globalFloat(std::int32_t property) { return globalVector(property).x; }
Vector4 Graphics::globalVector(std::int32_t property) {
  const Vector4* value = globals().vectors.find(property);
  return value ? *value : Vector4();
}

void Graphics::setGlobalKeyword(std::string_view keyword, bool enabled) {
  // The bit is flipped below, so this may go on only for a real change; enabling a keyword twice
  // would otherwise clear its bit.
  if (isGlobalKeywordEnabled(keyword) == enabled) return;
  std::vector<std::string>& keywords = globals().keywords;
  if (enabled)
    keywords.emplace_back(keyword);
  else
    std::erase(keywords, keyword);
  globals().keywordBits ^= keywordBit(keyword);
}
bool Graphics::isGlobalKeywordEnabled(std::string_view keyword) {
  return std::ranges::find(globals().keywords, keyword) != globals().keywords.end();
}

Color Graphics::ambientColor() { return globals().ambientColor; }
void Graphics::setAmbientColor(const Color& color) { globals().ambientColor = color; }
float Graphics::ambientIntensity() { return globals().ambientIntensity; }
void Graphics::setAmbientIntensity(float intensity) { globals().ambientIntensity = intensity; }

void Graphics::drawMesh(const Asset<Mesh>& mesh,
    const Matrix4& placement,
    const Asset<Material>& material,
    int layer,
    Ref<Camera> camera,
    int subMesh) {
  // Only passes the mesh on; the active target plays no part here, unlike in `drawMeshNow`.
  RenderWorld::drawNextFrame(mesh, subMesh, placement, material, layer, camera);
}

Asset<RenderTexture> Graphics::activeTarget() { return globals().target; }
void Graphics::setActiveTarget(const Asset<RenderTexture>& target) { globals().target = target; }

void Graphics::clear(bool color, bool depth, const Color& background) {
  if (beginTarget()) Painter::clear(color, depth, background);
}

void Graphics::drawTexture(const Rect& pixels, const Asset<Texture>& texture, const Asset<Material>& material) {
  static const Asset<Material> plain = Material::create("Copy");
  // The texture is checked first because `beginTarget` may already draw the frame.
  if (!texture || !beginTarget()) return;
  const RenderTexture* target = globals().target.get();
  const auto width = static_cast<float>(target ? target->width() : GpuDevice::screenWidth());
  const auto height = static_cast<float>(target ? target->height() : GpuDevice::screenHeight());
  DrawQueue& queue = immediateQueue();
  const auto corners = queue.addQuads(1, material ? *material : *plain, texture.get(), {});
  // `pixels` counts from the top, but the projection from the bottom. With a height of 600, y =
  // 100 and a rectangle 50 high give top = 500 and bottom = 450.
  const float top = height - pixels.y, bottom = top - pixels.height;
  // The corners run clockwise from the lower left, which makes this a front face.
  corners[0] = {{pixels.x, bottom, 0}, {0, 0}, {}};
  corners[1] = {{pixels.x, top, 0}, {0, 1}, {}};
  corners[2] = {{pixels.right(), top, 0}, {1, 1}, {}};
  corners[3] = {{pixels.right(), bottom, 0}, {1, 0}, {}};
  WorldBlock block;
  // One unit is one pixel, with the origin at the lower left. Light, bend and fog keep the block's
  // initial values, since `fill` is not called.
  block.viewProjection = Matrix4::orthographic(0, width, 0, height, -1, 1);
  Painter::draw(queue, block);
}

// Returns false if the material has no shader, the target cannot be used or `Painter::draw`
// returns false. Without an open device, a material with a shader is enough for true. Only
// sub-mesh 0 is drawn.
bool Graphics::drawMeshNow(
    const Mesh& mesh, const Matrix4& placement, const Matrix4& projection, const Material& material) {
  if (!material.shader()) return false;
  if (!GpuDevice::isOpen()) return true;
  if (!beginTarget()) return false;
  DrawQueue& queue = immediateQueue();
  queue.addMesh(mesh, 0, placement, material, {});
  WorldBlock block;
  // The mask -1 has all bits set, so no layer is left out in the search for a light.
  GlobalValues::fill(block, -1);
  block.viewProjection = projection;
  return Painter::draw(queue, block);
}

// On the device, only the texture there changes, and the pixels that `to` keeps in memory stay as
// they were. Without a device, the copy is made in memory, if `from` still has its pixels.
void Graphics::copyTexture(const Texture& from, Texture& to, int x, int y) {
  if (GpuDevice::isOpen())
    GpuTextures::copy(from, to, x, y);
  else if (!from.pixels().empty())
    to.setPixels(x, y, from.width(), from.height(), from.pixels().data());
}

Color Graphics::readPixel(int x, int y) {
  if (!GpuDevice::isOpen()) return Color::clear;
  const RenderTexture* target = globals().target.get();
  if (!target) RenderWorld::showFrame();
  // Fetches the whole picture for a single pixel, so calling this in a loop is slow.
  const std::vector<Color32> pixels = target ? target->readPixels() : GpuDevice::readScreen();
  const int width = target ? target->width() : GpuDevice::screenWidth();
  // At a width of 100, x = 5 and y = 2 give 205. Negative positions wrap around to huge numbers
  // here, so the index is used only after the checks below.
  const std::size_t at = static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x);
  return x >= 0 && x < width && y >= 0 && at < pixels.size() ? Color(pixels[at]) : Color::clear;
}

void Graphics::setInvertCulling(bool inverted) { Painter::invertCulling = inverted; }
bool Graphics::invertCulling() { return Painter::invertCulling; }
void Graphics::setShaderDetailLimit(int level) { globals().detailLimit = level; }
int Graphics::shaderDetailLimit() { return globals().detailLimit; }
Graphics::Device Graphics::device() { return GpuDevice::isOpen() ? GpuDevice::describe() : Device(); }
Graphics::Statistics Graphics::statistics() { return Painter::statistics; }

const Vector4* GlobalValues::find(std::int32_t property) { return globals().vectors.find(property); }
const Texture* GlobalValues::findTexture(std::int32_t property) {
  const Asset<Texture>* texture = globals().textures.find(property);
  return texture ? texture->get() : nullptr;
}
// Also resets the ambient light to its initial grey and lets go of the textures and the target.
void GlobalValues::clear() { globals() = {}; }
std::uint32_t GlobalValues::keywords() { return globals().keywordBits; }

void GlobalValues::fill(WorldBlock& block, std::int32_t cullingMask) {
  // Being constexpr, it lets the table of ids below be worked out during compilation.
  constexpr auto id = [](std::string_view name) { return Graphics::propertyId(name); };
  const auto value = [](std::int32_t property) { return Graphics::globalFloat(property); };
  // One row for each curve and hill: its start, length and strength.
  static constexpr std::int32_t windows[4][3] = {
      {id("_Curve1Start"), id("_Curve1Length"), id("_Curve1Strength")},
      {id("_Curve2Start"), id("_Curve2Length"), id("_Curve2Strength")},
      {id("_VCurve1Start"), id("_VCurve1Length"), id("_VCurve1Strength")},
      {id("_VCurve2Start"), id("_VCurve2Length"), id("_VCurve2Strength")},
  };
  // If no light matches the mask, `toLight` and `lightColor` keep what the caller's block
  // contains.
  if (const Light* light = RenderWorld::light(cullingMask)) {
    // The light shines along its forward direction, so the way towards it is the opposite.
    block.toLight = {-light->transform().forward(), 0};
    block.lightColor = squared(light->color, light->intensity);
  }
  block.ambient = squared(globals().ambientColor, globals().ambientIntensity);
  block.bendOrigin = Graphics::globalVector(id("_ViewPoint"));
  block.bend = {value(id("_ConstantHCurveStrength")), value(id("_ConstantVCurveStrength")), 0, 0};
  for (int i = 0; i < 4; ++i) block.windows[i] = {value(windows[i][0]), value(windows[i][1]), value(windows[i][2]), 0};
  block.fogColor = Graphics::globalVector(id("_FogColor"));
  block.fog = {value(id("_FogOffset")), value(id("_FogDensity")), 0, 0};
  block.fogParams = Graphics::globalVector(id("_FogParams"));
  // Looked up with `find` because a clock that was set to 0 has to differ from one that nobody has
  // set.
  const Vector4* clock = find(id("_CustomTime"));
  // Staying below 100 keeps the steps of a float fine: 3725.5 seconds become 25.5. The value jumps
  // back to 0 every 100 seconds.
  block.time = {clock ? clock->x : static_cast<float>(std::fmod(Time::time(), 100.0)), 0, 0, 0};
}

}  // namespace engine
