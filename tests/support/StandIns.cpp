#include "tests/support/StandIns.hpp"

#include "engine/base/Registration.hpp"
#include "game/runner/character/MainCharacterController.hpp"

COMPONENT(IdleLevel, LevelController);
COMPONENT(RecordingRunner, BasicRunnerController);

engine::Ref<RecordingRunner> RecordingRunner::createPlayer() {
  const auto character = engine::SceneObject::create("Character")->addComponent<MainCharacterController>();
  const auto runner = character->object().addComponent<RecordingRunner>();
  character->setEnabled(false);
  character->characterType = CharacterType::Player;
  character->ActiveController = character->BasicRunner = runner;
  runner->MainController = character;
  // Without a level the character is attached to none, so a test that needs the link creates its
  // level first.
  if (LevelController::instance) LevelController::instance->MainCharacterController_ = character;
  return runner;
}
