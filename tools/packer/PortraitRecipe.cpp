#include "Recipes.hpp"

#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Png.hpp"

#include <algorithm>
#include <cmath>

// Draws meshes in sunlight on a transparent background, so that an icon looks like the object in the game:
//   {"size": 256, "center": [0, 1, 0], "span": 2, "turn": [0, 160, 0], "models": [{"mesh": {a mesh recipe}}]}

using engine::Color;
using engine::JsonValue;
using engine::Vector3;

namespace {

struct BonePlace {
  Vector3 position, rotation;
  std::int32_t parent = -1;  // index of an earlier bone; -1: none
  FIELDS(position, rotation, parent)
};

struct PortraitRecipe {
  std::int32_t size = 256;       // width and height in pixels
  Vector3 center;                // the point in the middle of the picture
  float span = 1;                // metres from edge to edge
  Vector3 turn;                  // rotation of the camera; without one it looks along z
  std::vector<BonePlace> bones;  // in the order of the meshes' bones
  FIELDS(size, center, span, turn, bones)
};

constexpr int samples = 3;  // in each direction within a pixel

struct Corner {
  Vector3 at;  // x and y in samples, z is the depth
  Vector3 normal;
  Color color;  // the lower its alpha, the more it shines by itself
};

Color lit(const Color& color, const Vector3& normal) {
  const float sun = std::max(0.0f, normal.dot(Vector3(-0.4f, 0.6f, -0.7f)));
  const float light = engine::lerp(1.0f, std::sqrt(0.56f + 0.14f * normal.y + 0.62f * sun), color.a);
  const float shine = 0.12f * std::pow(sun, 30.0f) * color.a;
  return {color.r * light + shine, color.g * light + shine, color.b * light + shine};
}

class Studio {
public:
  explicit Studio(const PortraitRecipe& recipe) : recipe_(recipe), width_(recipe.size * samples) {
    colors_.assign(static_cast<std::size_t>(width_ * width_), Color::clear);
    depths_.assign(colors_.size(), INFINITY);
    view_ = engine::Matrix4::placement(recipe.center, engine::Quaternion::euler(recipe.turn), Vector3::one).inverse();
    for (const BonePlace& bone : recipe.bones)
      bones_.push_back(
          (bone.parent < 0 ? view_ : bones_.at(static_cast<std::size_t>(bone.parent))) *
          engine::Matrix4::placement(bone.position, engine::Quaternion::euler(bone.rotation), Vector3::one));
  }

  void draw(const engine::MeshData& mesh, const std::vector<Color>& tints) {
    for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
      const std::uint32_t first = mesh.triangles[i];
      const auto stripe = static_cast<std::size_t>(std::max(0.0f, mesh.uv[0][first].x * 3));
      fill(corner(mesh, first),
          corner(mesh, mesh.triangles[i + 1]),
          corner(mesh, mesh.triangles[i + 2]),
          stripe < tints.size() ? tints[stripe] : Color::white);
    }
  }

  engine::Picture develop() const {
    engine::Picture picture{recipe_.size, recipe_.size, {}};
    for (int y = 0; y < width_; y += samples)
      for (int x = 0; x < width_; x += samples) {
        Color sum = Color::clear;
        for (int i = 0; i < samples * samples; ++i) {
          const Color& c = colors_[index(x + i % samples, y + i / samples)];
          sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b, sum.a + c.a};
        }
        const float covered = std::max(sum.a, 1.0f);
        picture.pixels.emplace_back(
            Color(sum.r / covered, sum.g / covered, sum.b / covered, sum.a / (samples * samples)));
      }
    return picture;
  }

private:
  std::size_t index(int x, int y) const { return static_cast<std::size_t>(y * width_ + x); }

  Corner corner(const engine::MeshData& mesh, std::uint32_t vertex) const {
    const engine::Matrix4& place =
        mesh.boneWeights.empty() ? view_ : bones_.at(static_cast<std::size_t>(mesh.boneWeights[vertex].bones[0]));
    const Vector3 at = place.point(mesh.vertices[vertex]) / recipe_.span + Vector3(0.5f, 0.5f, 0);
    return {at * static_cast<float>(width_), place.direction(mesh.normals[vertex]), mesh.colors[vertex]};
  }

  void fill(const Corner& a, const Corner& b, const Corner& c, const Color& tint) {
    const float area = (b.at - a.at).cross(c.at - a.at).z;
    if (area >= 0) return;  // seen from behind
    const auto inside = [this](float at) { return std::clamp(static_cast<int>(at), 0, width_ - 1); };
    const auto [left, right] = std::minmax({a.at.x, b.at.x, c.at.x});
    const auto [bottom, top] = std::minmax({a.at.y, b.at.y, c.at.y});
    for (int y = inside(bottom); y <= inside(top); ++y)
      for (int x = inside(left); x <= inside(right); ++x) {
        const Vector3 at(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 0);
        const auto share = [&](const Corner& p, const Corner& q) { return (p.at - at).cross(q.at - at).z / area; };
        const float u = share(b, c), v = share(c, a), w = share(a, b);
        const float depth = u * a.at.z + v * b.at.z + w * c.at.z;
        if (u < 0 || v < 0 || w < 0 || depth >= depths_[index(x, y)]) continue;
        depths_[index(x, y)] = depth;
        const Color color = engine::lerp(engine::lerp(a.color, b.color, v / std::max(u + v, 1e-6f)), c.color, w) * tint;
        colors_[index(x, y)] = lit(color, (a.normal * u + b.normal * v + c.normal * w).normalized());
      }
  }

  const PortraitRecipe& recipe_;
  const int width_;
  engine::Matrix4 view_;
  std::vector<engine::Matrix4> bones_;
  std::vector<Color> colors_;
  std::vector<float> depths_;
};

}  // namespace

// A model has a "mesh" and, if its parts use `tint`, three "colors".
std::vector<std::uint8_t> makePortrait(const JsonValue& json) {
  const auto recipe = readRecipe<PortraitRecipe>(json, {"models"});
  if (recipe.size < 1 || recipe.size > 1024) json.fail("a portrait is 1 to 1024 pixels wide");
  Studio studio(recipe);
  for (const JsonValue& model : json.find("models")->items) {
    const JsonValue *const mesh = model.find("mesh"), *const colors = model.find("colors");
    if (!mesh) model.fail("a model needs a \"mesh\"");
    studio.draw(buildMesh(*mesh), colors ? engine::readJsonAs<std::vector<Color>>(*colors) : std::vector<Color>());
  }
  return engine::encodePng(studio.develop());
}
