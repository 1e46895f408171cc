/*
 * Sets up the menu scene and swaps its scenery. `onCreate` requests the location of the current
 * race, and `SetLocation` starts a routine that loads the template, replaces the old scenery and
 * applies the fog. `shownLocation` holds the newest request, so that a slower, older load can
 * recognise that it is out of date.
 */
#include "game/ui/menus/MainMenuCamera.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/graphics/VirtualCamera.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/AsyncLoad.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/world/LightValueLerpBase.hpp"
#include "game/ui/menus/LoadMainMenuSkip.hpp"
#include "game/ui/menus/MenuCharController.hpp"

COMPONENT(MainMenuCamera, engine::Behaviour);

static constexpr std::string_view FALLBACK_LOCATION = "Downtown";

void MainMenuCamera::onCreate() {
  if (instance) Log::WriteError("multiple instances of MainMenuCamera");
  instance = this;
  BrinmoBaseWorldPosFarZ = BrinmoBaseZDepth;
  // Set before `SetLocation`, because the routine started there clears it.
  LoadingBackground = true;
  SetLocation(RaceModule::Instance()->Race().location);
}

void MainMenuCamera::onStart() {
  for (int i = 0; i < 2 && MainBase::instance; ++i)
    if (const auto child = MainBase::instance->transform().child(i)) child->setPosition({});
  if (LightValueLerpBase::instance) LightValueLerpBase::instance->SetLerpDone();
  LoadMainMenuSkip::FinishedState(LoadMainMenuSkip::LoadState::camera);
}

void MainMenuCamera::SetLocation(std::string location) {
  // The optional is empty at first and equals no string, so the first request always loads.
  if (shownLocation == location) return;
  shownLocation = location;
  startRoutine(loadBackground(std::move(location)));
}

engine::Routine MainMenuCamera::loadBackground(std::string location) {
  engine::Ref<engine::Transform> scenery;
  // The fallback is tried only if the first load gives no transform. The views stay valid across
  // the waits because the routine owns its copy of `location`.
  for (const std::string_view name : {std::string_view(location), FALLBACK_LOCATION}) {
    const AsyncLoadPtr load = ResLoadBase::LoadBundleAssetAsync<engine::Transform>(
        "Templates/Menu/Theme_Backgrounds/" + std::string(name), ResLoadBase::TemplateExtension);
    co_await loaded(load);
    scenery = load->transform();
    if (scenery) break;
  }
  // Another location was requested meanwhile.
  if (location != shownLocation) co_return;
  // If both loads fail, the previous scenery stays, yet `LoadingBackground` is still cleared so
  // that nothing waits on it forever.
  if (scenery) {
    engine::destroy(LoadedBackground);
    LoadedBackground = engine::instantiate(&scenery->object(), Theme_Background);
  }
  LoadingBackground = false;
  applyFog();
}

void MainMenuCamera::applyFog() const {
  using engine::Graphics;
  if (useImageBasedFog) {
    Graphics::setGlobalTexture(Graphics::propertyId("_FogTex"), fogTexture);
    Graphics::setGlobalVector(Graphics::propertyId("_FogParams"), fogParameters);
  }
  // Also set when false, as the keyword is global and could still be on from elsewhere.
  Graphics::setGlobalKeyword("IMAGE_BASED_FOG_ON", useImageBasedFog);
}

void MainMenuCamera::ShowMenuCharacter(bool show, GAMESTATE) {
  if (const engine::Ref<CameraController> cameras = CameraController::instance) {
    cameras->ActivateMainMenuCamera();
    // Among cameras of the same priority, the one that was enabled last is active.
    for (const bool enabled : {false, true}) cameras->menuCameras->MainMenuCamera->setEnabled(enabled);
    MainBase::ActiveCamera = cameras->mainCamera;
  }
  // Without a character the cameras have still been switched.
  if (!MenuCharacterController) return;
  // Needed even for hiding, since it sets the `playerInstance` used next.
  MenuCharacterController->LoadMenuCharacter();
  MenuCharacterController->playerInstance->object().setActive(show);
}
