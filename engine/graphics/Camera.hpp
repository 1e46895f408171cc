#pragma once

#include "engine/graphics/Texture.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <optional>

namespace engine {

// `direction` has length 1.
struct Ray {
  Vector3 origin;
  Vector3 direction = Vector3::forward;
};

// Looks along the forward axis of its object. Cameras draw after `onLateFrame`, those with a lower `depth` first. A
// disabled camera draws nothing, but its matrices can still be used.
class Camera : public Behaviour {
public:
  ENUM_IN_CLASS(Clear, std::uint8_t, Color, Depth, Nothing)

  float fieldOfView = 60;  // vertical, degrees
  bool orthographic = false;
  float orthographicSize = 5;  // half the height
  float nearPlane = 0.3f;
  float farPlane = 1000;
  std::int32_t cullingMask = -1;
  float depth = 0;
  Clear clearFlags = Clear::Color;
  engine::Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
  Rect viewport{0, 0, 1, 1};           // part of the target, from 0 to 1
  Asset<RenderTexture> targetTexture;  // null: the screen

  // Width divided by height of its part of the target.
  float aspect() const;

  // Here x is right, y up and z the distance in front of the camera.
  Matrix4 worldToCamera() const;
  // A matrix that was set stays until it is reset.
  Matrix4 projection() const;
  void setProjection(const Matrix4& matrix) { projection_ = matrix; }
  void resetProjection() { projection_.reset(); }
  // Decides which objects are drawn. It is `projection()` times `worldToCamera()` unless another matrix was set.
  Matrix4 cullingMatrix() const;
  void setCullingMatrix(const Matrix4& matrix) { cullingMatrix_ = matrix; }

  // Screen positions are in pixels from the lower left corner; z is the distance in front of the camera.
  Ray screenPointToRay(Vector2 pixel) const;
  Vector3 worldToScreen(const Vector3& world) const;
  Vector3 screenToWorld(const Vector3& screen) const;
  // The same with positions from 0 to 1 across the viewport.
  Vector3 worldToViewport(const Vector3& world) const;
  Vector3 viewportToWorld(const Vector3& viewport) const;

  // Draws at once into the camera's target, even if the camera is disabled.
  void render();

  void onEnable() override;
  void onDisable() override;

  FIELDS(fieldOfView,
      orthographic,
      orthographicSize,
      nearPlane,
      farPlane,
      cullingMask,
      depth,
      clearFlags,
      backgroundColor,
      viewport,
      targetTexture)

private:
  friend class RenderWorld;
  Rect pixelRect() const;
  std::optional<Matrix4> projection_, cullingMatrix_;
};

}  // namespace engine
