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

// The cameras of the menus; deactivated during a race.
class MenuCameras : public engine::Behaviour {
public:
  engine::Ref<engine::VirtualCamera> MainMenuCamera;
  engine::Ref<engine::VirtualCamera> MenuSkinCamera;
  FIELDS(MainMenuCamera, MenuSkinCamera)

  void ResetPriority();
};

// The cameras of the present scene. It chooses the active one, and shakes it.
class CameraController : public engine::Behaviour {
public:
  using VirtualCameraRef = engine::Ref<engine::VirtualCamera>;

  static inline engine::Ref<CameraController> instance;

  engine::Ref<engine::Camera> mainCamera;  // draws what the active virtual camera sees
  engine::Ref<SmartFollower> RunningCamera;
  engine::Ref<MenuCameras> menuCameras;
  VirtualCameraRef BasicRunner_Cam_1;
  engine::Asset<engine::CameraBlends> cutAllBlends, defaultCustomBlends;  // for `cameraBrain`
  VirtualCameraRef ActiveCamera;
  engine::Ref<engine::CameraBrain> cameraBrain;
  engine::Asset<engine::Material> mainCamOriginalBgMat;  // the original material of the first child of `runBackground`
  engine::Ref<engine::SceneObject> runBackground, spaceBackground;
  std::int32_t lowPrio = 0, highPrio = 12;
  float sustainTime = 0.1f, impulseGain = 1;  // for shakes
  float defaultFOV = 65, defaultXRotation = 25;
  std::vector<VirtualCameraRef> zoomCams;

  // --- choosing the active camera

  // Does nothing if `character` is given but may not control the camera, which only the player may.
  void SetCameraActive(VirtualCameraRef target, engine::Ref<MainCharacterController> character = {});
  // Activates the running camera, which serves all lanes.
  void MoveCameraToLane(std::int32_t lane, engine::Ref<MainCharacterController> character);
  void ActivateMainMenuCamera();
  void ActivateMenuSkinCamera();
  void EnableMenuCameras();
  void DisableMenuCameras();
  bool IsRunningCameraActive() const { return ActiveCamera == BasicRunner_Cam_1; }
  bool IsTransitioning() const;
  float GetDefaultBlendDuration() const;

  // --- moving the camera

  engine::Routine LoadSignalSources();
  // Does nothing until the signal for `type` is loaded.
  void ShakeCamera(
      CameraShakeType type, float durationMultiplier = 1, float shakeMultiplier = 1, bool ignoreTimeScale = false);
  // Moves the active camera by `offset`, keeps it there, and moves it back. Each of the three takes a third of
  // `duration` seconds.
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
