#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class Camera;
class VirtualCamera;
}  // namespace engine

// What the menus look through; deactivated during a race.
class MenuCameras : public engine::Behaviour {
public:
  engine::Ref<engine::VirtualCamera> MainMenuCamera;
  engine::Ref<engine::VirtualCamera> MenuSkinCamera;
  FIELDS(MainMenuCamera, MenuSkinCamera)
};

// The cameras of the present scene.
class CameraController : public engine::Behaviour {
public:
  static inline engine::Ref<CameraController> instance;

  engine::Ref<engine::Camera> mainCamera;  // the real one
  engine::Ref<MenuCameras> menuCameras;

  void EnableMenuCameras();
  void DisableMenuCameras();

  void onCreate() override { instance = this; }

  FIELDS(mainCamera, menuCameras)
};
