#pragma once

#include "engine/base/Math.hpp"
#include "game/util/gameplay/GameUtil.hpp"

#include <span>
#include <vector>

namespace engine {
struct MeshData;
}

// Sizes of objects in the world and in a camera's view. Angles are in degrees.
namespace Tools {

using GameUtil::ResizeSpriteToCameraView;

constexpr double RadianToDegree(double angle) { return angle * (180 / static_cast<double>(engine::pi)); }
constexpr double DegreeToRadian(double angle) { return static_cast<double>(engine::pi) * angle / 180; }

// The width and height of what a camera sees at `distance`.
engine::Vector2 CameraViewportSize(float fieldOfView, float aspect, float distance);

// The ground that a camera sees if it looks down by `tilt`: a trapezoid, or a rectangle for an orthographic camera.
struct GroundView {
  engine::Vector3 center;
  float height = 0;
  float widthFar = 0;
  float widthNear = 0;
};
GroundView CameraViewportSizeAtGroundLevel(
    const engine::Vector3& cameraPosition, float groundY, float fieldOfView, float aspect, float tilt);
GroundView CameraViewportSizeAtGroundLevelOrtho(
    const engine::Vector3& cameraPosition, float groundY, float orthographicSize, float aspect, float tilt);

// The share of the view that a sprite covers, in width and in height.
constexpr engine::Vector2 GetSpriteViewportSize(
    engine::Vector2 size, const engine::Vector3& worldScale, engine::Vector2 viewportSize) {
  return {size.x * worldScale.x / viewportSize.x, size.y * worldScale.y / viewportSize.y};
}

// The smallest and the largest x or z of a mesh in the world. Without vertices: infinity and minus infinity.
engine::Vector2 GetWorldBoundsX(const engine::MeshData& mesh, const engine::Transform& transform);
engine::Vector2 GetWorldBoundsZ(const engine::MeshData& mesh, const engine::Transform& transform);
float GetWorldSpaceSizeX(const engine::MeshData& mesh, const engine::Transform& transform);
float GetWorldSpaceSizeZ(const engine::MeshData& mesh, const engine::Transform& transform);

// The smallest or the largest x, y and z of the points, each taken separately. Zero if there are no points.
engine::Vector3 GetMinOrMaxBoundsForVector3Axels(bool minBounds, std::span<const engine::Vector3> points);

// The centre of the points on the ground: y is 0.
engine::Vector3 findCentroid(std::span<const engine::Vector3> points);
// Sorts the points by their angle around the centroid, which starts at the z axis.
void SortVerticiesCounterClockWise(std::vector<engine::Vector3>& points);

}  // namespace Tools
