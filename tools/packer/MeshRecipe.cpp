#include "Recipes.hpp"

#include "engine/content/AssetLoaders.hpp"
#include "engine/graphics/Mesh.hpp"

#include <algorithm>
#include <cmath>

using engine::Color32;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

// All shapes are one unit large and stand around their origin before size, turn and place.
ENUM(Shape,
    std::uint8_t,
    Box,
    Plane,     // lies flat, seen from above
    Quad,      // stands upright, seen from -z
    Cylinder,  // along y
    Cone,
    Sphere,
    Capsule,  // along y; its size includes the round ends
    Ramp,     // rises towards +z
    Chevron)  // flat like a quad, and points up

struct MeshPart {
  Shape shape = Shape::Box;
  Vector3 size{1, 1, 1};
  Vector3 position;
  Vector3 rotation;
  engine::Color color;
  Vector2 tiling{1, 1};
  std::int32_t segments = 16;
  float top = 1;           // Cylinder: its upper radius as a part of the lower one
  std::int32_t slot = 0;   // which of the renderer's materials
  float round = 0;         // Box: the radius of its edges
  std::int32_t tint = 0;   // 1 to 3: all of it shows that third of the texture, such as one colour of a TINT_MASK
  std::string bone;        // the one that it follows, and from which its place counts
  std::string twin;        // a mirror image in x follows this bone
  bool fine = false;       // left out below full detail
  std::int32_t count = 1;  // so many in a row,
  Vector3 step;            // each so much further
  bool mirror = false;     // and their mirror images in x
  FIELDS(shape,
      size,
      position,
      rotation,
      color,
      tiling,
      segments,
      top,
      slot,
      round,
      tint,
      bone,
      twin,
      fine,
      count,
      step,
      mirror)
};

struct MeshRecipe {
  std::vector<MeshPart> parts;
  Vector3 pivot;                   // this point becomes the origin
  std::vector<std::string> bones;  // in the order of the skinned renderer's
  float detail = 1;                // times the segments of all parts
  FIELDS(parts, pivot, bones, detail)
};

class MeshBuilder {
public:
  explicit MeshBuilder(const MeshPart& part) : part_(part), turn_(engine::Quaternion::euler(part.rotation)) {}

  void build() {
    switch (part_.shape) {
      case Shape::Box: return part_.round > 0 ? roundBox() : box();
      case Shape::Plane: return face({0, 0, 0}, {1, 0, 0}, {0, 0, 1});
      case Shape::Quad: return face({0, 0, 0}, {1, 0, 0}, {0, 1, 0});
      case Shape::Cylinder: return lathe({{0.5f, -0.5f}, {0.5f * part_.top, 0.5f}}, true);
      case Shape::Cone: return lathe({{0.5f, -0.5f}, {0, 0.5f}}, true);
      case Shape::Sphere: return lathe(arc(0), false);
      case Shape::Capsule: return capsule();
      case Shape::Ramp: return ramp();
      case Shape::Chevron: return chevron();
    }
  }

  MeshData mesh;

private:
  using Profile = std::vector<Vector2>;  // radius and height, from the bottom up

  std::uint32_t add(const Vector3& point, const Vector3& normal, Vector2 uv) {
    const Vector3 inverse{1 / nonZero(part_.size.x), 1 / nonZero(part_.size.y), 1 / nonZero(part_.size.z)};
    mesh.vertices.push_back(turn_ * (point * part_.size) + part_.position);
    mesh.normals.push_back((turn_ * (normal * inverse)).normalized());
    mesh.uv[0].push_back(
        part_.tint > 0 ? Vector2((static_cast<float>(part_.tint) - 0.5f) / 3, 0.5f) : uv * part_.tiling);
    mesh.colors.push_back(part_.color);
    return static_cast<std::uint32_t>(mesh.vertices.size() - 1);
  }
  static float nonZero(float size) { return size == 0 ? 1.0f : size; }
  void triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    mesh.triangles.insert(mesh.triangles.end(), {a, b, c});
  }

  // `right` and `up` as they are seen from the front.
  void face(const Vector3& center, const Vector3& right, const Vector3& up) {
    const Vector3 normal = up.cross(right).normalized();
    const Vector3 corner = center - (right + up) * 0.5f;
    const auto first = add(corner, normal, {0, 0});
    add(corner + up, normal, {0, 1});
    add(corner + up + right, normal, {1, 1});
    add(corner + right, normal, {1, 0});
    triangle(first, first + 1, first + 2);
    triangle(first, first + 2, first + 3);
  }

  void box() {
    face({0, 0, -0.5f}, {1, 0, 0}, {0, 1, 0});
    face({0, 0, 0.5f}, {-1, 0, 0}, {0, 1, 0});
    face({-0.5f, 0, 0}, {0, 0, -1}, {0, 1, 0});
    face({0.5f, 0, 0}, {0, 0, 1}, {0, 1, 0});
    face({0, 0.5f, 0}, {1, 0, 0}, {0, 0, 1});
    face({0, -0.5f, 0}, {1, 0, 0}, {0, 0, -1});
  }

  // Each side is a grid whose outer rows curve half way around the edges.
  void roundBox() {
    const Vector3 half = part_.size * 0.5f;
    const float radius = std::min({part_.round, half.x, half.y, half.z});
    const Vector3 core = half - Vector3::one * radius;
    const int steps = std::clamp(part_.segments / 8, 1, 8), lines = 2 * steps + 2;
    const auto side = [&](int line) { return line > steps ? 1.0f : -1.0f; };
    const auto slope = [&](int line) {
      const int outward = line > steps ? line - steps - 1 : line - steps;
      return std::tan(static_cast<float>(outward) / static_cast<float>(steps) * engine::pi / 4);
    };
    for (const Vector3& out : {Vector3(1, 0, 0), {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
      const Vector3 up = out.y == 0 ? Vector3::up : Vector3::forward, right = out.cross(up);
      for (int row = 0; row < lines; ++row)
        for (int column = 0; column < lines; ++column) {
          const Vector3 normal = (out + right * slope(column) + up * slope(row)).normalized();
          const Vector3 point = (out + right * side(column) + up * side(row)) * core + normal * radius;
          const Vector3 unit(point.x / part_.size.x, point.y / part_.size.y, point.z / part_.size.z);
          const auto corner = add(unit, normal * part_.size, {unit.dot(right) + 0.5f, unit.dot(up) + 0.5f});
          if (row == 0 || column == 0) continue;
          const std::uint32_t below = corner - static_cast<std::uint32_t>(lines);
          triangle(below - 1, corner - 1, corner);
          triangle(below - 1, corner, below);
        }
    }
  }

  void ramp() {
    face({0, 0, 0}, {1, 0, 0}, {0, 1, 1});
    face({0, 0, 0.5f}, {-1, 0, 0}, {0, 1, 0});
    face({0, -0.5f, 0}, {1, 0, 0}, {0, 0, -1});
    for (const float side : {-0.5f, 0.5f}) {
      const Vector3 normal{side * 2, 0, 0};
      const auto low = add({side, -0.5f, -0.5f}, normal, {0, 0});
      const auto back = add({side, -0.5f, 0.5f}, normal, {1, 0});
      const auto top = add({side, 0.5f, 0.5f}, normal, {1, 1});
      side < 0 ? triangle(low, back, top) : triangle(low, top, back);
    }
  }

  void chevron() {
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (const Vector2 corner : {Vector2(-0.5f, -0.5f), {-0.5f, 0}, {0, 0}, {0, 0.5f}, {0.5f, -0.5f}, {0.5f, 0}})
      add(corner, {0, 0, -1}, corner + Vector2(0.5f, 0.5f));
    for (const std::uint32_t left : {first, first + 2}) {
      triangle(left, left + 1, left + 3);
      triangle(left, left + 3, left + 2);
    }
  }

  // A profile turned about y.
  void lathe(const Profile& profile, bool flat) {
    const int around = std::clamp(part_.segments, 3, 256);
    for (std::size_t row = 0; row < profile.size(); ++row) {
      const Vector2 along = flat ? profile.back() - profile.front()
                                 : profile[std::min(row + 1, profile.size() - 1)] - profile[row == 0 ? 0 : row - 1];
      for (int i = 0; i <= around; ++i) {
        const float turn = static_cast<float>(i) / static_cast<float>(around);
        const float x = std::sin(turn * 2 * engine::pi), z = -std::cos(turn * 2 * engine::pi);
        add({x * profile[row].x, profile[row].y, z * profile[row].x},
            {x * along.y, -along.x, z * along.y},
            {turn, profile[row].y + 0.5f});
      }
    }
    const auto width = static_cast<std::uint32_t>(around + 1);
    for (std::uint32_t row = 0; row + 1 < profile.size(); ++row)
      for (std::uint32_t i = 0; i + 1 < width; ++i) {
        const std::uint32_t a = row * width + i, b = a + width;
        if (profile[row + 1].x > 0) triangle(a, b, b + 1);
        if (profile[row].x > 0) triangle(a, b + 1, a + 1);
      }
    if (flat) {
      cap(profile.front(), -1, around);
      cap(profile.back(), 1, around);
    }
  }

  void cap(Vector2 edge, float side, int around) {
    if (edge.x == 0) return;
    const Vector3 normal{0, side, 0};
    const auto center = add({0, edge.y, 0}, normal, {0.5f, 0.5f});
    for (int i = 0; i <= around; ++i) {
      const float turn = static_cast<float>(i) / static_cast<float>(around) * 2 * engine::pi;
      const float x = std::sin(turn), z = -std::cos(turn);
      const auto rim = add({x * edge.x, edge.y, z * edge.x}, normal, {x * 0.5f + 0.5f, z * 0.5f + 0.5f});
      if (i == 0) continue;
      side > 0 ? triangle(center, rim, rim - 1) : triangle(center, rim - 1, rim);
    }
  }

  // Half a circle; its halves stand `gap` apart.
  Profile arc(float gap) const {
    const int steps = std::clamp(part_.segments / 2, 2, 128) & ~1;
    const float radius = 0.5f;
    Profile profile;
    for (int i = 0; i <= steps; ++i) {
      const float angle = (static_cast<float>(i) / static_cast<float>(steps) - 0.5f) * engine::pi;
      const float x = i == 0 || i == steps ? 0 : std::cos(angle) * radius;
      const float y = std::sin(angle) * radius;
      if (2 * i == steps && gap > 0) profile.push_back({x, y - gap / 2});
      profile.push_back({x, y + (2 * i < steps ? -gap / 2 : gap / 2)});
    }
    return profile;
  }

  // The round ends keep their shape however long it is.
  void capsule() {
    const float width = nonZero(part_.size.x);
    const float height = std::max(part_.size.y / width, 1.0f);
    Profile profile = arc(height - 1);
    for (Vector2& point : profile) point.y *= width / nonZero(part_.size.y);
    lathe(profile, false);
  }

  const MeshPart& part_;
  const engine::Quaternion turn_;
};

template <class T> void append(std::vector<T>& to, const std::vector<T>& more) {
  to.insert(to.end(), more.begin(), more.end());
}

// The parts that are built: at the recipe's detail, and with their twins.
std::vector<MeshPart> finalParts(const MeshRecipe& recipe) {
  std::vector<MeshPart> parts;
  for (MeshPart part : recipe.parts) {
    if (part.fine && recipe.detail < 1) continue;
    if (recipe.detail != 1)
      part.segments =
          std::max(std::min(part.segments, 8), static_cast<int>(static_cast<float>(part.segments) * recipe.detail));
    for (int i = 0; i < part.count; ++i, part.position += part.step) {
      parts.push_back(part);
      if (part.twin.empty() && !part.mirror) continue;
      MeshPart& image = parts.emplace_back(part);
      if (!part.twin.empty()) image.bone = part.twin;
      image.position.x = -part.position.x;
      image.rotation = part.rotation * Vector3(1, -1, -1);
    }
  }
  return parts;
}

engine::BoneWeight weightOf(const MeshPart& part, const MeshRecipe& recipe, const engine::JsonValue& json) {
  const auto bone = std::ranges::find(recipe.bones, part.bone);
  if (bone == recipe.bones.end()) json.fail("\"" + part.bone + "\" is none of the bones");
  return {{static_cast<std::int32_t>(bone - recipe.bones.begin())}, {1}};
}

}  // namespace

MeshData buildMesh(const engine::JsonValue& json) {
  MeshRecipe recipe;
  if (json.find("parts"))
    engine::readJson(json, &recipe, engine::recordInfo<MeshRecipe>(), {nullptr, true});
  else
    engine::readJson(json, &recipe.parts.emplace_back(), engine::recordInfo<MeshPart>(), {nullptr, true});
  recipe.parts = finalParts(recipe);
  std::stable_sort(recipe.parts.begin(), recipe.parts.end(), [](auto& a, auto& b) { return a.slot < b.slot; });

  MeshData mesh;
  for (const MeshPart& part : recipe.parts) {
    MeshBuilder builder(part);
    builder.build();
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (Vector3& vertex : builder.mesh.vertices) vertex = vertex - recipe.pivot;
    for (std::uint32_t& index : builder.mesh.triangles) index += first;
    while (static_cast<int>(mesh.subMeshes.size()) <= part.slot)
      mesh.subMeshes.push_back({static_cast<std::uint32_t>(mesh.triangles.size()), 0});
    mesh.subMeshes.back().indexCount += static_cast<std::uint32_t>(builder.mesh.triangles.size());
    append(mesh.vertices, builder.mesh.vertices);
    if (!recipe.bones.empty()) mesh.boneWeights.resize(mesh.vertices.size(), weightOf(part, recipe, json));
    append(mesh.normals, builder.mesh.normals);
    append(mesh.colors, builder.mesh.colors);
    append(mesh.uv[0], builder.mesh.uv[0]);
    append(mesh.triangles, builder.mesh.triangles);
  }
  mesh.recalculateBounds();
  mesh.bindPoses.resize(recipe.bones.size());
  return mesh;
}

std::vector<std::uint8_t> makeMesh(const engine::JsonValue& json) {
  return engine::writeAsset(*engine::Asset<engine::Mesh>(new engine::Mesh(buildMesh(json))));
}
