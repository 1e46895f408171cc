#pragma once

#include "engine/base/Math.hpp"
#include "game/util/gameplay/GameUtil.hpp"

#include <span>
#include <vector>

namespace engine {
struct MeshData;
}

// How large things are, in the world and in a camera's view. Angles in degrees.
namespace Tools {

using GameUtil::ResizeSpriteToCameraView;

constexpr double RadianToDegree(double angle) { return angle * (180 / static_cast<double>(engine::pi)); }
constexpr double DegreeToRadian(double angle) { return static_cast<double>(engine::pi) * angle / 180; }

// What a camera sees at this distance.
engine::Vector2 CameraViewportSize(float fieldOfView, float aspect, float distance);

// What a camera that looks down by `tilt` sees of the ground: a trapezoid, or a rectangle for an orthographic one.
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

// The part of the view that a sprite takes.
constexpr engine::Vector2 GetSpriteViewportSize(
    engine::Vector2 size, const engine::Vector3& worldScale, engine::Vector2 viewportSize) {
  return {size.x * worldScale.x / viewportSize.x, size.y * worldScale.y / viewportSize.y};
}

// From the least to the greatest x or z of a mesh that stands there; infinity and minus infinity without vertices.
engine::Vector2 GetWorldBoundsX(const engine::MeshData& mesh, const engine::Transform& transform);
engine::Vector2 GetWorldBoundsZ(const engine::MeshData& mesh, const engine::Transform& transform);
float GetWorldSpaceSizeX(const engine::MeshData& mesh, const engine::Transform& transform);
float GetWorldSpaceSizeZ(const engine::MeshData& mesh, const engine::Transform& transform);

// The least or the greatest x, y and z of the points, each on its own; zero without points.
engine::Vector3 GetMinOrMaxBoundsForVector3Axels(bool minBounds, std::span<const engine::Vector3> points);

// On the ground, y 0.
engine::Vector3 findCentroid(std::span<const engine::Vector3> points);
// Around their centroid, from the z axis on.
void SortVerticiesCounterClockWise(std::vector<engine::Vector3>& points);

}  // namespace Tools
