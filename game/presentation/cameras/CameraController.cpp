/*
 * Switches between virtual cameras by priority, loads and fires shake signals, and moves the
 * active camera for a short time. MoveCameraToLane and the menu functions all go through
 * SetCameraActive, which keeps ActiveCamera and the priorities in step. LoadSignalSources has to
 * fill a slot before ShakeCamera can use it. Shakes also need the player, because they are fired
 * from the impulse source of his character.
 */
#include "game/presentation/cameras/CameraController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/graphics/ImpulseSource.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/util/gameplay/Gval.hpp"

using engine::Ref;
using engine::Vector3;

COMPONENT(MenuCameras, engine::Behaviour);
COMPONENT(CameraController, engine::Behaviour);
OPERATION(MenuCameras, ResetPriority);
OPERATION(CameraController, ActivateMainMenuCamera);
OPERATION(CameraController, ActivateMenuSkinCamera);

namespace {

// Covers a growing share of the way still left, so the camera starts slowly. With a duration of 1
// and frames of 0.25 s the shares are 0, 0.25, 0.5 and 0.75, which leaves about 9% of the way. A
// duration of 0 skips the loop and so the division. `camera` is tested after each wait because it
// may be gone by then.
engine::Routine glideTo(Ref<engine::Transform> camera, Vector3 place, float duration) {
  for (float elapsed = 0; camera && elapsed < duration; elapsed += engine::Time::frameTime()) {
    camera->setPosition(engine::lerp(camera->position(), place, elapsed / duration));
    co_await engine::nextFrame;
  }
}

// Takes `offset` by value, because the routine may outlive the reference that AddOffset received.
// The camera must exist at the start, when its home is read.
engine::Routine goThereAndBack(Ref<engine::Transform> camera, Vector3 offset, float legDuration) {
  const Vector3 home = camera->position();
  co_await glideTo(camera, home + offset, legDuration);
  co_await engine::seconds(legDuration);
  co_await glideTo(camera, home, legDuration);
  // The glide ends a little short of its goal, so the exact place is set here.
  if (camera) camera->setPosition(home);
}

}  // namespace

// Needs CameraController::instance, which holds the low priority. ActiveCamera stays as it is.
void MenuCameras::ResetPriority() {
  MainMenuCamera->setPriority(CameraController::instance->lowPrio);
  MenuSkinCamera->setPriority(CameraController::instance->lowPrio);
}

void CameraController::onCreate() {
  if (instance) Log::WriteError("Multiple instances of CameraController");
  instance = this;
  const Ref<engine::Transform> backdrop = runBackground ? runBackground->transform().child(0) : nullptr;
  if (const auto renderer = backdrop ? backdrop->getComponent<engine::MeshRenderer>() : nullptr)
    mainCamOriginalBgMat = renderer->sharedMaterial();
  // Lets the follower set its field of view on the running camera.
  if (RunningCamera) RunningCamera->myCamera = BasicRunner_Cam_1;
}

// --- choosing the active camera

void CameraController::SetCameraActive(VirtualCameraRef target, Ref<MainCharacterController> character) {
  // Without a character, as for the menus, no permission is checked.
  if ((character && !character->AllowCameraControl()) || target == ActiveCamera) return;
  if (ActiveCamera) ActiveCamera->setPriority(lowPrio);
  ActiveCamera = target;
  target->setPriority(highPrio);
}

// A missing character means no change here, whereas SetCameraActive would go ahead without one.
void CameraController::MoveCameraToLane(std::int32_t, Ref<MainCharacterController> character) {
  if (character) SetCameraActive(BasicRunner_Cam_1, character);
}

void CameraController::ActivateMainMenuCamera() { SetCameraActive(menuCameras->MainMenuCamera); }

void CameraController::ActivateMenuSkinCamera() { SetCameraActive(menuCameras->MenuSkinCamera); }

void CameraController::EnableMenuCameras() {
  StopZoom(true);
  menuCameras->object().setActive(true);
}

void CameraController::DisableMenuCameras() { menuCameras->object().setActive(false); }

bool CameraController::IsTransitioning() const { return cameraBrain->isBlending(); }

float CameraController::GetDefaultBlendDuration() const { return cameraBrain->defaultBlendTime(); }

// --- moving the camera

engine::Routine CameraController::LoadSignalSources() {
  const auto nameAt = [](std::size_t slot) { return engine::nameOf(static_cast<CameraShakeType>(slot)); };
  // The first loop starts the loads and the second waits for them, so they can run side by side.
  // Filled slots get no load, so a repeated call tries just the missing signals.
  std::vector<AsyncLoadPtr> loads(shakeSignalSources.size());
  for (std::size_t slot = 0; slot < loads.size(); ++slot)
    if (!shakeSignalSources[slot])
      loads[slot] = ResLoadBase::LoadBundleAssetAsync("XFiles/Cameras/" + nameAt(slot), ResLoadBase::AssetExtension);

  for (std::size_t slot = 0; slot < loads.size(); ++slot) {
    if (!loads[slot]) continue;
    co_await loaded(loads[slot]);
    shakeSignalSources[slot] = loads[slot]->get<engine::ImpulseSignal>();
    if (!shakeSignalSources[slot] && !ResLoadBase::ExpectResourceLoadFail())
      Log::WriteError("LoadSignalSources failed " + nameAt(slot));
  }
}

void CameraController::ShakeCamera(
    CameraShakeType type, float durationMultiplier, float shakeMultiplier, bool ignoreTimeScale) {
  constexpr float noiseSustainTime = 0.2f;
  const engine::Asset<engine::ImpulseSignal>& signal = shakeSignalSources.at(engine::toInt(type));
  if (!signal || !Gval::playerTransform) return;
  if (ignoreTimeScale) engine::Impulses::setIgnoreTimeScale(true);

  engine::ImpulseSource& source = *Gval::playerTransform->getComponent<MainCharacterController>()->cameraImpulseSource;
  source.rawSignal = signal;
  // Noise takes fixed times, and `durationMultiplier` has no effect on it.
  if (signal->isA<engine::NoiseSignal>()) {
    source.sustainTime = noiseSustainTime;
    source.decayTime = ResLoadBase::_instance->GeneralConfigs->CameraNoiseShakeDuration;
  } else {
    // With a sustainTime of 0.1, a signal of 0.4 s and a multiplier of 2, both times become 1 s.
    source.sustainTime = source.decayTime = (sustainTime + signal->duration()) * durationMultiplier;
  }
  source.gain = impulseGain * shakeMultiplier;
  source.generate();
}

void CameraController::AddOffset(const Vector3& offset, float duration) {
  startRoutine(goThereAndBack(ActiveCamera->transform(), offset, duration / 3));
}

// With false, the cameras and the list stay untouched.
void CameraController::StopZoom(bool resetCameraValues) {
  if (!resetCameraValues) return;
  for (const VirtualCameraRef& camera : zoomCams) {
    camera->setFieldOfView(defaultFOV);
    camera->transform().setEulerAngles({defaultXRotation, 0, 0});
  }
  zoomCams.clear();
}

void CameraController::DebugCam(VirtualCameraRef a, VirtualCameraRef b) {
  Log::WriteDebug((a ? a->name() : "") + ", " + (b ? b->name() : ""));
}
