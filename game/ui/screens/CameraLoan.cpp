/*
 * Lends the scene's camera to a screen: take stores the culling mask and depth while replacing
 * them, and giveBack restores them.
 */
#include "game/ui/screens/CameraLoan.hpp"

#include "engine/animation/Timeline.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "game/presentation/cameras/CameraController.hpp"

#include <utility>

// Calling this twice without giveBack in between would store the borrowed settings as the
// defaults.
void CameraLoan::take(std::int32_t cullingMask, float depth) {
  camera = CameraController::instance->cameraBrain->outputCamera();
  defaultCullingMaskForCamera = std::exchange(camera->cullingMask, cullingMask);
  defaultDepthForCamera = std::exchange(camera->depth, depth);
}

void CameraLoan::giveBack() {
  // Without a loan this does nothing, so a second call is harmless.
  if (!camera) return;
  camera->cullingMask = defaultCullingMaskForCamera;
  camera->depth = defaultDepthForCamera;
  camera = nullptr;
}

void CameraLoan::bindTo(engine::TimelinePlayer& director) {
  for (int i = 0; i < director.outputCount(); ++i)
    if (director.output(i).type == engine::TimelineOutputType::CameraBrain)
      director.bind(i, &CameraController::instance->cameraBrain->object());
}
