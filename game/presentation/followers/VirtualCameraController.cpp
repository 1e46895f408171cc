/*
 * Caches the effect renderer's material on creation, if there is such a renderer, and deactivates
 * the whole object as soon as it starts.
 */
#include "game/presentation/followers/VirtualCameraController.hpp"

#include "engine/animation/Timeline.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/graphics/VirtualCamera.hpp"

COMPONENT(VirtualCameraController, engine::Behaviour);

void VirtualCameraController::onCreate() {
  if (BGEffectRenderer) BGEffectMat = BGEffectRenderer->material();
}

void VirtualCameraController::onStart() { object().setActive(false); }
