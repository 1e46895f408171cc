/*
 * Hands the view of the active camera to the shaders late in the frame, widens its culling, and
 * then advances the background and the resource loader.
 */
#include "game/presentation/world/ViewMatrixSetter.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"

using engine::Matrix4;

COMPONENT(ViewMatrixSetter, engine::Behaviour);

namespace {

void publishView(engine::Camera& camera) {
  constexpr std::int32_t property = engine::Graphics::propertyId("_ViewMatrixNoTranslate");
  const Matrix4 worldToCamera = camera.worldToCamera();
  const engine::Vector3 depth{0, 0, camera.transform().position().z};
  // Adds the camera's z before the view transform, so the matrix expects z relative to the camera:
  // at camera z = 100, an input of 5 means 105.
  engine::Graphics::setGlobalMatrix(property, worldToCamera * Matrix4::placement(depth, {}, engine::Vector3::one));

  // The bend brings objects into view that lie beside the straight view. These must be drawn, too.
  constexpr engine::Vector3 widened{0.75f, 0.75f, 1};
  // Shrinking x and y to 0.75 lets points up to 1 / 0.75 = 1.33 times the half width pass.
  camera.setCullingMatrix(camera.projection() * Matrix4::placement({}, {}, widened) * worldToCamera);
}

}  // namespace

void ViewMatrixSetter::onLateFrame() {
  if (MainBase::ActiveCamera) {
    publishView(*MainBase::ActiveCamera);
    if (LevelController::instance && LevelController::instance->InitializeDone())
      LevelController::instance->BackgroundFollow();
  } else {
    Log::WriteError("ActiveCamera null");
  }
  // Stands outside the camera check, so loading goes on without a camera.
  if (ResLoadBase::_instance) ResLoadBase::_instance->EndOfFrameStep();
}
