/*
 * Turns a camera's settings into matrices and converts points between world, viewport and screen
 * pixels. worldToScreen builds on worldToViewport, which applies worldToCamera and then
 * projection; screenToWorld and viewportToWorld undo these steps in reverse order. Results are
 * computed anew from the current transform, fields and target size, except for a matrix that was
 * set by hand. Drawing is left to RenderWorld.
 */
#include "engine/graphics/Camera.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/RenderWorld.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Screen.hpp"

namespace engine {

COMPONENT(Camera, Behaviour);

void Camera::onEnable() { RenderWorld::add(*this); }
void Camera::onDisable() { RenderWorld::remove(*this); }
void Camera::render() { RenderWorld::draw(*this, GpuDevice::isOpen()); }

Rect Camera::pixelRect() const {
  const auto width = static_cast<float>(targetTexture ? targetTexture->width() : Screen::width());
  const auto height = static_cast<float>(targetTexture ? targetTexture->height() : Screen::height());
  return {viewport.x * width, viewport.y * height, viewport.width * width, viewport.height * height};
}

float Camera::aspect() const {
  const Rect pixels = pixelRect();
  // A target without height gives 1 instead of a division by zero.
  return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix4 Camera::worldToCamera() const {
  // The scale of the object is left out, so it can't stretch the view.
  return Matrix4::placement(transform().position(), transform().rotation(), Vector3::one).inverse();
}

Matrix4 Camera::projection() const {
  if (projection_) return *projection_;
  if (!orthographic) return Matrix4::perspective(fieldOfView, aspect(), nearPlane, farPlane);
  // With a size of 5 and an aspect of 2, the view reaches from -10 to 10 across and from -5 to 5
  // upwards.
  const float height = orthographicSize, width = height * aspect();
  return Matrix4::orthographic(-width, width, -height, height, nearPlane, farPlane);
}

Matrix4 Camera::cullingMatrix() const { return cullingMatrix_ ? *cullingMatrix_ : projection() * worldToCamera(); }

Vector3 Camera::worldToViewport(const Vector3& world) const {
  const Vector3 view = worldToCamera().point(world);
  const Vector4 clip = projection() * Vector4(view, 1);
  // Under perspective, w is 0 for a point level with the eye.
  const float w = clip.w != 0 ? clip.w : 1e-6f;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, view.z};
}

Vector3 Camera::viewportToWorld(const Vector3& point) const {
  // The line of sight through `point`, cut at the distance `point.z`.
  const Matrix4 back = projection().inverse();
  const auto unproject = [&](float depth) {
    const Vector4 v = back * Vector4(point.x * 2 - 1, point.y * 2 - 1, depth, 1);
    return v.xyz() / v.w;
  };
  // Two points fix the line under perspective and orthographic projection alike. A `point.z` equal
  // to `from.z` gives the factor 0 and so `from` itself.
  const Vector3 from = unproject(-1), to = unproject(1);
  const Vector3 view = from + (to - from) * ((point.z - from.z) / (to.z - from.z));
  return worldToCamera().inverse().point(view);
}

Vector3 Camera::worldToScreen(const Vector3& world) const {
  const Rect pixels = pixelRect();
  const Vector3 p = worldToViewport(world);
  return {pixels.x + p.x * pixels.width, pixels.y + p.y * pixels.height, p.z};
}

Vector3 Camera::screenToWorld(const Vector3& screen) const {
  const Rect pixels = pixelRect();
  return viewportToWorld({(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z});
}

Ray Camera::screenPointToRay(Vector2 pixel) const {
  const Vector3 from = screenToWorld({pixel.x, pixel.y, nearPlane});
  return {from, (screenToWorld({pixel.x, pixel.y, nearPlane + 1}) - from).normalized()};
}

}  // namespace engine
