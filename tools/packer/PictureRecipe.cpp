#include "Recipes.hpp"

#include "engine/graphics/Png.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>

using engine::Color;
using engine::Vector2;

namespace {

ENUM(Fill,
    std::uint8_t,
    Flat,
    Gradient,  // from the bottom up, or along `angle`
    Checker,
    Rectangle,  // with round corners
    Circle,
    Polygon,  // each of `paths`, closed
    Stroke,   // along each of `paths`
    Noise,
    Shadow)  // a rectangle whose edge fades over `softness`

// Sizes are in pixels. Layers lie on top of each other, the first one at the bottom.
struct PictureLayer {
  Fill fill = Fill::Flat;
  Color color;
  Color to{0, 0, 0, 1};  // Gradient, Checker, Noise: the other colour
  float angle = 0;
  float cell = 8;      // Checker, Noise: the size of a field or grain
  float radius = 0;    // Rectangle, Shadow: of the corners; Polygon, Stroke: how far the shape extends beyond its paths
  float inset = 0;     // Rectangle, Circle, Shadow: distance to the edge of the picture
  float softness = 1;  // Rectangle, Circle, Shadow: how wide the edge is
  float line = 0;      // Rectangle, Circle: if not 0, only a line of this width is drawn
  std::int32_t seed = 1;  // Noise
  Vector2 size;           // Rectangle, Circle, Shadow: instead of the size of the picture
  std::vector<std::vector<Vector2>> paths;
  // A shape is drawn around the middle of the picture, with y upwards. These values then scale it, rotate it
  // counter-clockwise in degrees, and move it.
  float scale = 1;
  float turn = 0;
  Vector2 at;
  // Divides the picture into this many fields across and up. The layer is drawn in each field as if that were the whole
  // picture.
  Vector2 repeat{1, 1};
  bool bond = false;  // every other row is moved by half a field, like bricks
  float chance = 1;   // probability that a field is drawn; `seed` decides which ones
  float vary = 0;     // how much darker a field may be, from 0 to 1
  float glow = 0;     // how much it shines by itself, from 0 to 1, in a material with GLOW
  FIELDS(fill,
      color,
      to,
      angle,
      cell,
      radius,
      inset,
      softness,
      line,
      seed,
      size,
      paths,
      scale,
      turn,
      at,
      repeat,
      bond,
      chance,
      vary,
      glow)
};

struct PictureRecipe {
  std::int32_t width = 64;
  std::int32_t height = 64;
  std::vector<PictureLayer> layers;
  FIELDS(width, height, layers)
};

float grain(int x, int y, std::int32_t seed) {
  auto value = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u +
               static_cast<std::uint32_t>(seed) * 2246822519u;
  value = (value ^ value >> 13) * 1274126177u;
  return static_cast<float>((value ^ value >> 16) & 0xFFFFFF) / 16777215.0f;
}

// Smooth noise that has no seam where the picture repeats.
float noise(Vector2 at, const PictureRecipe& picture, const PictureLayer& layer) {
  const int across = std::max(1, static_cast<int>(static_cast<float>(picture.width) / layer.cell));
  const int up = std::max(1, static_cast<int>(static_cast<float>(picture.height) / layer.cell));
  const float x = at.x / static_cast<float>(picture.width) * static_cast<float>(across);
  const float y = at.y / static_cast<float>(picture.height) * static_cast<float>(up);
  const int column = static_cast<int>(x), row = static_cast<int>(y);
  const auto corner = [&](int i, int j) { return grain((column + i) % across, (row + j) % up, layer.seed); };
  const auto smooth = [](float t) { return t * t * (3 - 2 * t); };
  const float u = smooth(x - static_cast<float>(column)), v = smooth(y - static_cast<float>(row));
  return engine::lerp(engine::lerp(corner(0, 0), corner(1, 0), u), engine::lerp(corner(0, 1), corner(1, 1), u), v);
}

// Returns the pixels to the edge of a rectangle with round corners; below 0 inside.
float distanceToRectangle(Vector2 fromCenter, Vector2 half, float radius) {
  const float x = std::abs(fromCenter.x) - half.x + radius, y = std::abs(fromCenter.y) - half.y + radius;
  return std::hypot(std::max(x, 0.0f), std::max(y, 0.0f)) + std::min(std::max(x, y), 0.0f) - radius;
}

// Returns the distance to the nearest of several paths; below 0 inside a closed one.
float distanceToPaths(Vector2 point, const std::vector<std::vector<Vector2>>& paths, bool closed) {
  float nearest = 1e6f;
  for (const std::vector<Vector2>& path : paths) {
    float toEdge = 1e6f;
    bool inside = false;
    for (std::size_t i = 0; i < path.size(); ++i) {
      const Vector2 a = path[i], b = i + 1 < path.size() ? path[i + 1] : closed ? path.front() : a;
      const Vector2 edge = b - a;
      const float along = (point - a).dot(edge) / std::max(edge.lengthSquared(), 1e-6f);
      toEdge = std::min(toEdge, (point - engine::lerp(a, b, along)).length());
      if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + edge.x * (point.y - a.y) / edge.y) inside = !inside;
    }
    nearest = std::min(nearest, closed && inside ? -toEdge : toEdge);
  }
  return nearest;
}

Vector2 inSpaceOf(const PictureLayer& layer, Vector2 fromCenter) {
  const Vector2 moved = (fromCenter - layer.at) / layer.scale;
  if (layer.turn == 0) return moved;
  const float cosine = std::cos(layer.turn * engine::degreesToRadians),
              sine = std::sin(layer.turn * engine::degreesToRadians);
  return {moved.x * cosine + moved.y * sine, moved.y * cosine - moved.x * sine};
}

Color colorInField(Vector2 at, Vector2 size, const PictureRecipe& picture, const PictureLayer& layer) {
  const Vector2 fromCenter = inSpaceOf(layer, at - size * 0.5f);
  const Vector2 half = (layer.size == Vector2() ? size : layer.size) * 0.5f - Vector2(layer.inset, layer.inset);
  const auto covered = [&](float distance) {
    if (layer.line > 0) distance = std::abs(distance + layer.line / 2) - layer.line / 2;
    return layer.color.withAlpha(
        layer.color.a * engine::clamp01(0.5f - distance * layer.scale / std::max(layer.softness, 0.01f)));
  };
  switch (layer.fill) {
    case Fill::Flat: return layer.color;
    case Fill::Gradient: {
      const float turn = layer.angle * engine::degreesToRadians;
      const Vector2 along(std::sin(turn), std::cos(turn));
      const float length = std::abs(along.x) * size.x + std::abs(along.y) * size.y;
      return engine::lerp(layer.color, layer.to, fromCenter.dot(along) / length + 0.5f);
    }
    case Fill::Checker:
      return (static_cast<int>(at.x / layer.cell) + static_cast<int>(at.y / layer.cell)) % 2 ? layer.to : layer.color;
    case Fill::Rectangle: return covered(distanceToRectangle(fromCenter, half, layer.radius));
    case Fill::Circle: return covered(fromCenter.length() - std::min(half.x, half.y));
    case Fill::Polygon:
    case Fill::Stroke:
      return covered(distanceToPaths(fromCenter, layer.paths, layer.fill == Fill::Polygon) - layer.radius);
    case Fill::Noise: return engine::lerp(layer.color, layer.to, noise(at, picture, layer));
    case Fill::Shadow: {
      // The edge fades inwards, so that the border of the picture does not cut it off.
      const float t = engine::clamp01(-distanceToRectangle(fromCenter, half, layer.radius) / layer.softness);
      return layer.color.withAlpha(layer.color.a * t * t * (3 - 2 * t));
    }
  }
  return {};
}

Color colorAt(Vector2 at, const PictureRecipe& picture, const PictureLayer& layer) {
  const Vector2 size(
      static_cast<float>(picture.width) / layer.repeat.x, static_cast<float>(picture.height) / layer.repeat.y);
  if (layer.repeat == Vector2(1, 1)) return colorInField(at, size, picture, layer);
  const int row = static_cast<int>(at.y / size.y);
  if (layer.bond && row % 2) at.x = std::fmod(at.x + size.x / 2, static_cast<float>(picture.width));
  const int column = static_cast<int>(at.x / size.x);
  if (grain(column, row, layer.seed) > layer.chance) return Color::clear;
  const Color color = colorInField({std::fmod(at.x, size.x), std::fmod(at.y, size.y)}, size, picture, layer);
  return engine::lerp(color, Color(0, 0, 0, color.a), layer.vary * grain(column, row, layer.seed + 1));
}

Color over(const Color& top, const Color& below) {
  const float alpha = top.a + below.a * (1 - top.a);
  if (alpha <= 0) return top.withAlpha(0);
  const auto mix = [&](float a, float b) { return (a * top.a + b * below.a * (1 - top.a)) / alpha; };
  return {mix(top.r, below.r), mix(top.g, below.g), mix(top.b, below.b), alpha};
}

}  // namespace

std::vector<std::uint8_t> makePicture(const engine::JsonValue& json) {
  if (json.find("models")) return makePortrait(json);
  const auto picture = readRecipe<PictureRecipe>(json);
  if (picture.width < 1 || picture.height < 1 || picture.width > 4096 || picture.height > 4096)
    json.fail("a picture is 1 to 4096 pixels wide and high");

  for (const PictureLayer& layer : picture.layers)
    if (layer.cell <= 0 || layer.scale <= 0 || layer.repeat.x <= 0 || layer.repeat.y <= 0)
      json.fail("cell, scale and repeat of a layer are above 0");
  engine::Picture finished{picture.width, picture.height, {}};
  finished.pixels.reserve(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height));
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x) {
      const Vector2 at(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
      Color color = Color::clear;
      float glow = 0;
      for (const PictureLayer& layer : picture.layers) {
        const Color top = colorAt(at, picture, layer);
        color = over(top, color);
        glow = engine::lerp(glow, layer.glow, top.a);
      }
      finished.pixels.emplace_back(color.withAlpha(color.a * (1 - glow)));
    }
  return engine::encodePng(finished);
}
