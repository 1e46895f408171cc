/*
 * Calculates what a camera sees at a distance or on the ground, and measures meshes and sets of
 * points. The functions for the ground expect a camera that looks along z, because they move the
 * centre only along that axis. The sort takes its angles around the result of findCentroid, so
 * heights do not affect the order.
 */
#include "game/util/scene/ViewTools.hpp"

#include "engine/graphics/Mesh.hpp"
#include "engine/scene/Transform.hpp"
#include "game/util/maths/Math3D.hpp"

#include <algorithm>
#include <cmath>
#include <limits>

using engine::Vector2;
using engine::Vector3;

namespace Tools {

static float tangent(float degrees) { return std::tan(degrees * engine::degreesToRadians); }

Vector2 CameraViewportSize(float fieldOfView, float aspect, float distance) {
  // Half the angle spans half the height: 90 degrees at a distance of 10 gives tan(45) * 10 * 2 =
  // 20.
  const float height = tangent(fieldOfView / 2) * distance * 2;
  return {height * aspect, height};
}

GroundView CameraViewportSizeAtGroundLevel(
    const Vector3& cameraPosition, float groundY, float fieldOfView, float aspect, float tilt) {
  const float above = cameraPosition.y - groundY;
  // 90 - `tilt` is the angle between straight down and the middle of the view. From 10 above the
  // ground, a tilt of 45 and a field of view of 30 give about 5.8 and 17.3. The tilt must be more
  // than half the field of view, or the upper edge of the view does not reach the ground.
  const float near = above * tangent(90 - tilt - fieldOfView / 2);
  const float far = above * tangent(90 - tilt + fieldOfView / 2);
  const auto widthAt = [&](float ahead) {
    // hypot is the length of the slanted ray to that edge. Its depth along the view axis is this
    // length times the cosine of the half angle, which turns the usual tangent into a sine.
    return std::sin(fieldOfView / 2 * engine::degreesToRadians) * std::hypot(above, ahead) * aspect * 2;
  };
  return {{cameraPosition.x, groundY, cameraPosition.z + (near + far) / 2}, far - near, widthAt(far), widthAt(near)};
}

GroundView CameraViewportSizeAtGroundLevelOrtho(
    const Vector3& cameraPosition, float groundY, float orthographicSize, float aspect, float tilt) {
  const float ahead = (cameraPosition.y - groundY) * tangent(90 - tilt);
  const float height = 2 * orthographicSize * std::cos((90 - tilt) * engine::degreesToRadians);
  const float width = 2 * orthographicSize * aspect;
  return {{cameraPosition.x, groundY, cameraPosition.z + ahead}, height, width, width};
}

static Vector2 worldBounds(const engine::MeshData& mesh, const engine::Transform& transform, float Vector3::*axis) {
  constexpr float infinity = std::numeric_limits<float>::infinity();
  Vector2 bounds(infinity, -infinity);
  for (const Vector3& vertex : mesh.vertices) {
    const float value = transform.transformPoint(vertex).*axis;
    bounds = {std::min(bounds.x, value), std::max(bounds.y, value)};
  }
  return bounds;
}

Vector2 GetWorldBoundsX(const engine::MeshData& mesh, const engine::Transform& transform) {
  return worldBounds(mesh, transform, &Vector3::x);
}
Vector2 GetWorldBoundsZ(const engine::MeshData& mesh, const engine::Transform& transform) {
  return worldBounds(mesh, transform, &Vector3::z);
}
float GetWorldSpaceSizeX(const engine::MeshData& mesh, const engine::Transform& transform) {
  const Vector2 bounds = GetWorldBoundsX(mesh, transform);
  // Minus infinity for a mesh without vertices.
  return bounds.y - bounds.x;
}
float GetWorldSpaceSizeZ(const engine::MeshData& mesh, const engine::Transform& transform) {
  const Vector2 bounds = GetWorldBoundsZ(mesh, transform);
  return bounds.y - bounds.x;
}

Vector3 GetMinOrMaxBoundsForVector3Axels(bool minBounds, std::span<const Vector3> points) {
  Math3D::BoundsCalculator box;
  for (const Vector3& point : points) box.AddPoint(point);
  box.Finish();
  return minBounds ? box.GetBounds().min : box.GetBounds().max;
}

Vector3 findCentroid(std::span<const Vector3> points) {
  Vector3 sum;
  for (const Vector3& point : points) sum += {point.x, 0, point.z};
  return points.empty() ? sum : sum / static_cast<float>(points.size());
}

void SortVerticiesCounterClockWise(std::vector<Vector3>& points) {
  const Vector3 center = findCentroid(points);
  const auto angle = [&](const Vector3& point) {
    const float turn = std::atan2(point.x - center.x, point.z - center.z);
    // The angle is 0 towards z and grows towards x. The direction -x comes out as -90 degrees and
    // becomes 270, so it sorts after x at 90.
    return turn < 0 ? turn + 2 * engine::pi : turn;
  };
  std::ranges::stable_sort(points, {}, angle);
}

}  // namespace Tools
