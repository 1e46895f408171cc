/*
 * Shows or hides the menu character and makes the main camera of CameraController the active one,
 * on hiding as well as on showing.
 */
#include "game/ui/MainMenuCamera.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "game/framework/Log.hpp"
#include "game/framework/MainBase.hpp"
#include "game/presentation/CameraController.hpp"
#include "game/ui/MenuCharController.hpp"

COMPONENT(MainMenuCamera, engine::Behaviour);

void MainMenuCamera::onCreate() {
  // A second instance is only logged; it still replaces the first.
  if (instance) Log::WriteError("multiple instances of MainMenuCamera");
  instance = this;
}

void MainMenuCamera::ShowMenuCharacter(bool show, GAMESTATE) {
  if (CameraController::instance) MainBase::ActiveCamera = CameraController::instance->mainCamera;
  if (MenuCharacterController) MenuCharacterController->object().setActive(show);
}
