#include "game/ui/menus/MainMenuCamera.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/AsyncLoad.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/ui/menus/MenuCharController.hpp"

COMPONENT(MainMenuCamera, engine::Behaviour);

static constexpr std::string_view usualLocation = "Downtown";

void MainMenuCamera::onCreate() {
  if (instance) Log::WriteError("multiple instances of MainMenuCamera");
  instance = this;
  LoadingBackground = true;
  SetLocation(RaceModule::Instance()->Race().location);
}

void MainMenuCamera::SetLocation(std::string location) {
  if (location == shownLocation) return;
  shownLocation = location;
  startRoutine(loadBackground(std::move(location)));
}

engine::Routine MainMenuCamera::loadBackground(std::string location) {
  engine::Ref<engine::Transform> scenery;
  for (const std::string_view name : {std::string_view(location), usualLocation}) {
    const AsyncLoadPtr load = ResLoadBase::LoadBundleAssetAsync<engine::Transform>(
        "Templates/Menu/Theme_Backgrounds/" + std::string(name), ResLoadBase::TemplateExtension);
    co_await loaded(load);
    scenery = load->transform();
    if (scenery) break;
  }
  if (scenery) {
    engine::destroy(LoadedBackground);
    LoadedBackground = engine::instantiate(&scenery->object(), Theme_Background);
  }
  LoadingBackground = false;
}

void MainMenuCamera::ShowMenuCharacter(bool show, GAMESTATE) {
  if (CameraController::instance) MainBase::ActiveCamera = CameraController::instance->mainCamera;
  if (!MenuCharacterController) return;
  MenuCharacterController->LoadMenuCharacter();
  MenuCharacterController->playerInstance->object().setActive(show);
}
