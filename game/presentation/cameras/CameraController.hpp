#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/presentation/cameras/CameraShakeType.hpp"

#include <array>
#include <vector>

class MainCharacterController;
class SmartFollower;
namespace engine {
class Camera;
class CameraBlends;
class CameraBrain;
class ImpulseSignal;
class Material;
class VirtualCamera;
}  // namespace engine

// What the menus look through; deactivated during a race.
class MenuCameras : public engine::Behaviour {
public:
  engine::Ref<engine::VirtualCamera> MainMenuCamera;
  engine::Ref<engine::VirtualCamera> MenuSkinCamera;
  FIELDS(MainMenuCamera, MenuSkinCamera)

  void ResetPriority();
};

// The cameras of the present scene: it chooses the one that is shown, and shakes it.
class CameraController : public engine::Behaviour {
public:
  using VirtualCameraRef = engine::Ref<engine::VirtualCamera>;

  static inline engine::Ref<CameraController> instance;

  engine::Ref<engine::Camera> mainCamera;  // the real one
  engine::Ref<SmartFollower> RunningCamera;
  engine::Ref<MenuCameras> menuCameras;
  VirtualCameraRef BasicRunner_Cam_1;
  engine::Asset<engine::CameraBlends> cutAllBlends, defaultCustomBlends;  // for the brain
  VirtualCameraRef ActiveCamera;
  engine::Ref<engine::CameraBrain> cameraBrain;
  engine::Asset<engine::Material> mainCamOriginalBgMat;  // what the first child of runBackground began with
  engine::Ref<engine::SceneObject> runBackground, spaceBackground;
  std::int32_t lowPrio = 0, highPrio = 12;
  float sustainTime = 0.1f, impulseGain = 1;  // of shakes
  float defaultFOV = 65, defaultXRotation = 25;
  std::vector<VirtualCameraRef> zoomCams;

  // --- which one is shown

  // With a character only for the player.
  void SetCameraActive(VirtualCameraRef target, engine::Ref<MainCharacterController> character = {});
  // One camera serves all lanes.
  void MoveCameraToLane(std::int32_t lane, engine::Ref<MainCharacterController> character);
  void ActivateMainMenuCamera();
  void ActivateMenuSkinCamera();
  void EnableMenuCameras();
  void DisableMenuCameras();
  bool IsRunningCameraActive() const { return ActiveCamera == BasicRunner_Cam_1; }
  bool IsTransitioning() const;
  float GetDefaultBlendDuration() const;

  // --- moving it

  engine::Routine LoadSignalSources();
  // Nothing before its signal is loaded.
  void ShakeCamera(
      CameraShakeType type, float durationMultiplier = 1, float shakeMultiplier = 1, bool ignoreTimeScale = false);
  // The active camera goes there, stays and comes back, a third of the time each.
  void AddOffset(const engine::Vector3& offset, float duration);
  void StopZoom(bool resetCameraValues);
  static void DebugCam(VirtualCameraRef a, VirtualCameraRef b);

  void onCreate() override;

  FIELDS(mainCamera,
      RunningCamera,
      menuCameras,
      BasicRunner_Cam_1,
      cutAllBlends,
      defaultCustomBlends,
      cameraBrain,
      runBackground,
      spaceBackground,
      lowPrio,
      highPrio,
      sustainTime,
      impulseGain,
      defaultFOV,
      defaultXRotation)

private:
  std::array<engine::Asset<engine::ImpulseSignal>, static_cast<std::size_t>(CameraShakeType::COUNT)> shakeSignalSources;
};
