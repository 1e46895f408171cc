/*
 * Flips the projection before culling and inverts triangle culling only while the camera renders,
 * because mirroring reverses the winding.
 */
#include "game/presentation/world/FlipCameraProjection.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"

COMPONENT(FlipCameraProjection, engine::Behaviour);

void FlipCameraProjection::onBeforeCull(engine::Camera& camera) {
  // Starts from the unflipped projection, as multiplying the previous result would undo the flip.
  camera.resetProjection();
  camera.setProjection(camera.projection() * engine::Matrix4::placement({}, {}, flipAxis));
}

void FlipCameraProjection::onBeforeRender(engine::Camera&) { engine::Graphics::setInvertCulling(true); }

void FlipCameraProjection::onAfterRender(engine::Camera&) { engine::Graphics::setInvertCulling(false); }
