#pragma once

#include "engine/graphics/Texture.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <optional>

namespace engine {

// The direction has unit length.
struct Ray {
  Vector3 origin;
  Vector3 direction = Vector3::forward;
};

// Looks along its object's forward axis and draws after the late callbacks, the lowest depth first. A disabled camera
// draws nothing but still answers its matrices.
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
  Rect viewport{0, 0, 1, 1};           // part of the target
  Asset<RenderTexture> targetTexture;  // none: the screen

  // Width by height of its part of the target.
  float aspect() const;

  // x right, y up, z away from the camera. What was set stays until it is reset.
  Matrix4 worldToCamera() const;
  void setWorldToCamera(const Matrix4& matrix) { worldToCamera_ = matrix; }
  void resetWorldToCamera() { worldToCamera_.reset(); }
  Matrix4 projection() const;
  void setProjection(const Matrix4& matrix) { projection_ = matrix; }
  void resetProjection() { projection_.reset(); }
  // Decides what is drawn at all: projection times worldToCamera unless it was set.
  Matrix4 cullingMatrix() const;
  void setCullingMatrix(const Matrix4& matrix) { cullingMatrix_ = matrix; }
  void resetCullingMatrix() { cullingMatrix_.reset(); }

  // Pixels from the lower left corner; z is the distance in front of the camera.
  Ray screenPointToRay(Vector2 pixel) const;
  Vector3 worldToScreen(const Vector3& world) const;
  Vector3 screenToWorld(const Vector3& screen) const;
  // The same with 0 to 1 across the viewport.
  Vector3 worldToViewport(const Vector3& world) const;
  Vector3 viewportToWorld(const Vector3& viewport) const;

  // Draws now, into its target, also while disabled.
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
  std::optional<Matrix4> worldToCamera_, projection_, cullingMatrix_;
};

}  // namespace engine
