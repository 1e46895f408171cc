#include "Recipes.hpp"

#include "engine/base/Outline.hpp"
#include "engine/base/Random.hpp"
#include "engine/content/AssetLoaders.hpp"
#include "engine/graphics/Mesh.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

using engine::Color32;
using engine::JsonValue;
using engine::Matrix4;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

// Every shape has the size 1 and its centre at the origin, before `size`, `rotation` and `position` are applied.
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
    Chevron,  // flat like a quad, and points up
    Prism,    // its outline, counter-clockwise as seen from -z, one unit deep; flat at size z 0
    Lathe)    // its outline of radius and height, from the bottom up, turned about y

// A part with "parts" is a group. It is scaled, rotated, moved, repeated and mirrored as a whole, and its color, glow
// and slot count for the parts that have none of their own. A list among parts counts as its elements.
struct MeshPart {
  Shape shape = Shape::Box;
  Vector3 size{1, 1, 1};
  Vector3 position;
  Vector3 on;  // instead of `position`: the place of the middle of its base
  Vector3 rotation;
  engine::Color color;
  engine::Color to = engine::Color::clear;  // the colour at its top, if that is different
  float glow = 0;                           // how much it shines by itself, from 0 to 1, in a material with GLOW
  Vector2 tiling{1, 1};
  Vector2 tile;  // Box, Plane, Quad: about the metres that one picture covers; a box has none on top and bottom
  std::vector<Vector2> outline;
  bool open = false;     // Cylinder, Cone: without lids
  bool faceted = false;  // round shapes show their segments
  std::int32_t segments = 16;
  float top = 1;          // Cylinder: its upper radius as a share of the lower one
  std::int32_t slot = 0;  // index of the renderer's material
  float round = 0;        // Box: the radius of its edges
  std::int32_t tint =
      0;              // 1 to 3: the whole part has the colour of that third of the texture, such as one of a TINT_MASK
  std::string bone;   // the bone that moves it, and from which its position is measured
  std::string twin;   // adds a mirror image in x that this bone moves
  bool fine = false;  // left out if the recipe's `detail` is below 1
  std::int32_t count = 1;             // number of copies in a row
  Vector3 step;                       // from one copy to the next
  Vector3 spin;                       // degrees that each copy is rotated further
  Vector3 grow;                       // by how much each copy is larger
  bool mirror = false;                // also adds the mirror images in x
  float sag = 0;                      // a row along x hangs down by this much in its middle
  std::vector<engine::Color> colors;  // the copies have these colours in turn
  // Random differences that are the same in every build, up or down: `scatter` in metres of the position, `vary` as
  // shares of the size.
  Vector3 scatter, vary;
  FIELDS(shape,
      size,
      position,
      on,
      rotation,
      color,
      to,
      glow,
      tiling,
      tile,
      outline,
      open,
      faceted,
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
      spin,
      grow,
      mirror,
      sag,
      colors,
      scatter,
      vary)
};

// The members beside "parts". A recipe without "parts" is a single part.
struct MeshRecipe {
  Vector3 pivot;                   // this point becomes the origin
  std::vector<std::string> bones;  // in the same order as those of the skinned renderer
  float detail = 1;                // factor for the segments of all parts
  FIELDS(pivot, bones, detail)
};

class MeshBuilder {
public:
  explicit MeshBuilder(const MeshPart& part) : part_(part), turn_(engine::Quaternion::euler(part.rotation)) {}

  void build() {
    makeShape();
    if (part_.faceted) showFacets();
    paint();
  }

  MeshData mesh;

private:
  void makeShape() {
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
      case Shape::Prism: return prism();
      case Shape::Lathe: return lathe(part_.outline, false);
    }
  }

  void showFacets() {
    const MeshData smooth = std::exchange(mesh, {});
    for (std::size_t i = 0; i < smooth.triangles.size(); ++i) {
      const std::uint32_t* const corners = &smooth.triangles[i / 3 * 3];
      const Vector3 a = smooth.vertices[corners[0]], b = smooth.vertices[corners[1]], c = smooth.vertices[corners[2]];
      mesh.vertices.push_back(smooth.vertices[smooth.triangles[i]]);
      mesh.normals.push_back((b - a).cross(c - a).normalized());
      mesh.uv[0].push_back(smooth.uv[0][smooth.triangles[i]]);
      mesh.triangles.push_back(static_cast<std::uint32_t>(i));
    }
  }

  void paint() {
    const auto height = [upwards = turn_ * Vector3::up](const Vector3& vertex) { return vertex.dot(upwards); };
    const auto [first, last] = std::ranges::minmax_element(mesh.vertices, {}, height);
    const float lowest = height(*first), range = nonZero(height(*last) - lowest);
    for (const Vector3& vertex : mesh.vertices) {
      const float up = (height(vertex) - lowest) / range;
      const engine::Color color = part_.to.a > 0 ? engine::lerp(part_.color, part_.to, up) : part_.color;
      mesh.colors.push_back(color.withAlpha(color.a * (1 - part_.glow)));
    }
  }

  using Profile = std::vector<Vector2>;  // radius and height, from the bottom up

  std::uint32_t add(const Vector3& point, const Vector3& normal, Vector2 uv) {
    const Vector3 inverse{1 / nonZero(part_.size.x), 1 / nonZero(part_.size.y), 1 / nonZero(part_.size.z)};
    mesh.vertices.push_back(turn_ * (point * part_.size) + part_.position);
    mesh.normals.push_back((turn_ * (normal * inverse)).normalized());
    mesh.uv[0].push_back(
        part_.tint > 0 ? Vector2((static_cast<float>(part_.tint) - 0.5f) / 3, 0.5f) : uv * part_.tiling);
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
    const Vector2 pictures = picturesOn(right, up);
    const auto first = add(corner, normal, {0, 0});
    add(corner + up, normal, {0, pictures.y});
    add(corner + up + right, normal, pictures);
    add(corner + right, normal, {pictures.x, 0});
    triangle(first, first + 1, first + 2);
    triangle(first, first + 2, first + 3);
  }

  Vector2 picturesOn(const Vector3& right, const Vector3& up) const {
    if (part_.tile == Vector2()) return {1, 1};
    if (part_.shape == Shape::Box && up.y == 0) return {};
    const auto whole = [this](const Vector3& edge, float tile) {
      return std::max(1.0f, std::round((edge * part_.size).length() / tile));
    };
    return {whole(right, part_.tile.x), whole(up, part_.tile.y)};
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

  void prism() {
    const Profile& outline = part_.outline;
    const std::vector<std::uint32_t> filling = engine::trianglesOfOutline(outline);
    if (filling.empty()) throw std::runtime_error("an outline runs against the clock and never crosses itself");
    prismEnd(-1, filling);
    if (part_.size.z == 0) return;
    prismEnd(1, filling);
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const Vector2 from = outline[i], to = outline[(i + 1) % outline.size()];
      face({(from.x + to.x) / 2, (from.y + to.y) / 2, 0}, {0, 0, 1}, {to.x - from.x, to.y - from.y, 0});
    }
  }

  void prismEnd(float side, const std::vector<std::uint32_t>& filling) {
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (const Vector2 point : part_.outline) add({point.x, point.y, side / 2}, {0, 0, side}, {});
    for (std::size_t i = 0; i < filling.size(); i += 3) {
      const std::uint32_t a = first + filling[i], b = first + filling[i + 1], c = first + filling[i + 2];
      side < 0 ? triangle(a, c, b) : triangle(a, b, c);
    }
  }

  // A profile rotated about y.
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
    if (flat && !part_.open) {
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

  // A half circle as a profile. `gap` is the distance between its lower and its upper half.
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

  // The ends stay round, however long the capsule is.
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

// Resolves groups, rows and twins into single shapes, with the detail of the recipe.
class ShapeList {
public:
  struct Entry {
    MeshPart part;
    Matrix4 frame;  // placement of the groups around the part
  };

  ShapeList(const JsonValue& parts, float detail) : detail_(detail) { take(parts, {}, {}); }

  std::vector<Entry> entries;

private:
  void take(const JsonValue& json, const MeshPart& group, const Matrix4& frame) {
    if (json.kind == JsonValue::Kind::List) {
      for (const JsonValue& item : json.items) take(item, group, frame);
      return;
    }
    const MeshPart row = read(json, group);
    if (row.fine && detail_ < 1) return;
    const std::size_t firstColor = row.colors.empty() ? 0 : random_.next();
    for (int i = 0; i < row.count; ++i) {
      MeshPart part = oneOf(row, i);
      if (!row.colors.empty()) part.color = row.colors[(firstColor + static_cast<std::size_t>(i)) % row.colors.size()];
      if (json.find("on"))
        part.position += part.on + engine::Quaternion::euler(part.rotation) * Vector3(0, part.size.y / 2, 0);
      if (const JsonValue* const parts = json.find("parts"))
        takeGroup(*parts, part, frame);
      else
        takeShape(part, frame);
    }
  }

  MeshPart read(const JsonValue& json, const MeshPart& group) const {
    MeshPart part;
    part.color = group.color;
    part.glow = group.glow;
    part.slot = group.slot;
    part = readRecipe(json, {"parts"}, part);
    if ((part.shape == Shape::Prism || part.shape == Shape::Lathe) && part.outline.size() < 3)
      json.fail("an outline has at least three points");
    if (part.slot < 0) json.fail("slots count from 0");
    if (detail_ != 1)
      part.segments =
          std::max(std::min(part.segments, 8), static_cast<int>(static_cast<float>(part.segments) * detail_));
    return part;
  }

  MeshPart oneOf(MeshPart part, int index) {
    const auto steps = static_cast<float>(index), count = static_cast<float>(part.count);
    part.position += part.step * steps + part.scatter * chance();
    part.rotation += part.spin * steps;
    part.size = (part.size + part.grow * steps) * (Vector3::one + part.vary * chance());
    if (part.sag != 0) {
      const float fromMiddle = (2 * steps + 1) / count - 1;
      part.position.y -= part.sag * (1 - fromMiddle * fromMiddle);
      part.rotation.z += std::atan(4 * part.sag * fromMiddle / (count * part.step.x)) / engine::degreesToRadians;
    }
    return part;
  }

  Vector3 chance() {
    const auto draw = [this] { return static_cast<float>(random_.next() % 2001) / 1000 - 1; };
    return {draw(), draw(), draw()};
  }

  void takeGroup(const JsonValue& parts, const MeshPart& group, const Matrix4& frame) {
    const Matrix4 place = Matrix4::placement(group.position, engine::Quaternion::euler(group.rotation), group.size);
    take(parts, group, frame * place);
    if (group.mirror) take(parts, group, frame * Matrix4::placement({}, {}, {-1, 1, 1}) * place);
  }

  void takeShape(MeshPart part, const Matrix4& frame) {
    entries.push_back({part, frame});
    if (part.twin.empty() && !part.mirror) return;
    if (!part.twin.empty()) part.bone = part.twin;
    part.position.x = -part.position.x;
    part.rotation = part.rotation * Vector3(1, -1, -1);
    entries.push_back({part, frame});
  }

  const float detail_;
  engine::MersenneTwister random_{1};
};

void moveInto(const Matrix4& frame, MeshData& mesh) {
  const Vector3 x = frame.direction({1, 0, 0}), y = frame.direction({0, 1, 0}), z = frame.direction({0, 0, 1});
  const float hand = frame.determinant() < 0 ? -1.0f : 1.0f;
  for (Vector3& vertex : mesh.vertices) vertex = frame.point(vertex);
  for (Vector3& n : mesh.normals) n = ((y.cross(z) * n.x + z.cross(x) * n.y + x.cross(y) * n.z) * hand).normalized();
  if (hand < 0) std::ranges::reverse(mesh.triangles);
}

engine::BoneWeight weightOf(const MeshPart& part, const MeshRecipe& recipe, const engine::JsonValue& json) {
  const auto bone = std::ranges::find(recipe.bones, part.bone);
  if (bone == recipe.bones.end()) json.fail("\"" + part.bone + "\" is none of the bones");
  return {{static_cast<std::int32_t>(bone - recipe.bones.begin())}, {1}};
}

}  // namespace

MeshData buildMesh(const engine::JsonValue& json) {
  const JsonValue* const parts = json.find("parts");
  const MeshRecipe recipe = parts ? readRecipe<MeshRecipe>(json, {"parts"}) : MeshRecipe();
  ShapeList shapes(parts ? *parts : json, recipe.detail);
  std::ranges::stable_sort(shapes.entries, {}, [](const ShapeList::Entry& entry) { return entry.part.slot; });

  MeshData mesh;
  for (const auto& [part, frame] : shapes.entries) {
    MeshBuilder builder(part);
    builder.build();
    moveInto(frame, builder.mesh);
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
