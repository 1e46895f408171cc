#include "game/level/LevelController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/TransformExtensions.hpp"

COMPONENT(LevelController, engine::Behaviour);

void LevelController::onCreate() { instance = this; }

void LevelController::onStart() { InitializeRoutine = startRoutine(initialize()); }

engine::Routine LevelController::initialize() {
  co_await engine::nextFrame;
  if (!MainCharacterController_) bringPlayer();
  const auto loadingScreen = LoadingScreenBase::_instance;
  if (loadingScreen && loadingScreen->LoadingScreenVisible())
    loadingScreen->LerpScreenDarkenBlackToTransparent(
        ResLoadBase::_instance->GeneralConfigs->uiSettings.MenuLoadingScreenFadeDuration, true);
  MainBase::instance->SetGameState(GAMESTATE::Game);
  InitializeState = 10000;
}

// --- the runner

engine::Ref<engine::Transform> LevelController::InstantiatePlayer(
    Character character, bool isSelected, CharacterType characterType) {
  engine::Ref<engine::Transform> player = isSelected ? Gval::playerTransform : nullptr;
  if (!player) {
    const auto model =
        ResLoadBase::LoadBundleAsset<engine::Transform>("Templates/MainCharacter", ResLoadBase::TemplateExtension);
    player = &engine::instantiate(&model->object())->transform();
    if (isSelected) {
      Gval::SetPlayerTransform(player);
      engine::keepAcrossScenes(&player->object());
    }
  }
  MainCharacterController& brain = *player->getComponent<MainCharacterController>();
  brain.characterType = characterType;
  brain.currentCharacter = character;
  return player;
}

void LevelController::bringPlayer() {
  const engine::Ref<engine::Transform> player =
      InstantiatePlayer(DataHandler::instance->SelectedCharacter(), true, CharacterType::Player);
  player->setParent({}, false);
  TransformExtensions::ResetTransform(player);
  player->object().setActive(true);
  MainCharacterController_ = player->getComponent<MainCharacterController>();
  MainCharacterController_->MyAnimator->setTrigger("Run");
  runningSpeed = ResLoadBase::_instance->GeneralConfigs->BasicRunnerSettings.MovementSpeed;
  if (MainBase::ActiveCamera) cameraOffset = MainBase::ActiveCamera->transform().position();
}

void LevelController::onFrame() {
  if (runningSpeed > 0 && !runEndedCalled) run(runningSpeed * engine::Time::frameTime());
}

void LevelController::run(float metres) {
  engine::Transform& runner = MainCharacterController_->transform();
  runner.setPosition(runner.position() + engine::Vector3(0, 0, metres));
  if (MainBase::ActiveCamera) MainBase::ActiveCamera->transform().setPosition(runner.position() + cameraOffset);
  if (!Street) return;
  engine::Transform& last = *Street->child(0);
  if (last.position().z + 2 * pieceLength > runner.position().z) return;
  last.setLocalPosition(last.localPosition() + engine::Vector3(0, 0, pieceLength * Street->childCount()));
  last.setAsLastSibling();
}

void LevelController::RunEnded(Analytics::GAME_RESULT result) {
  if (runEndedCalled) {
    Log::WriteError("RunEnded already called with result " + engine::nameOf(runEndedResult) + " current result " +
                    engine::nameOf(result));
    return;
  }
  runEndedResult = result;
  runEndedCalled = true;
  if (UIController::instance) UIController::instance->SetGameplayItemsVisibility(false);
  DataHandler::instance->savePlayerData(false, false, false, false, false, false);
}

// --- the track

float LevelController::GetLaneXPos(std::int32_t lane, std::uint8_t objectWidth) {
  const float middle = LaneWidth * static_cast<float>(lane);
  switch (objectWidth) {
    case 0:
    case 1: return middle;
    case 2: return (lane == 0 ? LaneWidth : middle) / 2;
    case 3:
    case 5: return 0;
    default: Log::WriteError("Invalid objectWidth: " + std::to_string(objectWidth)); return 0;
  }
}

std::string LevelController::GetCurrentBlockString() { return {}; }
