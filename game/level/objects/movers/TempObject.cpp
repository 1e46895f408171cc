/*
 * Compares z positions each frame and destroys the object once the player's is greater; x and y
 * play no part. Nothing happens while there is no level, player or active controller.
 */
#include "game/level/objects/movers/TempObject.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"

COMPONENT(TempObject, engine::Behaviour);

void TempObject::onFrame() {
  const auto player = LevelController::instance ? LevelController::instance->MainCharacterController_ : nullptr;
  if (destroyAfterPlayerPasses && player && player->ActiveController &&
      player->ActiveController->transform().position().z > transform().position().z)
    engine::destroy(object());
}
