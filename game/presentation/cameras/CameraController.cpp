#include "game/presentation/cameras/CameraController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/VirtualCamera.hpp"

COMPONENT(MenuCameras, engine::Behaviour);
COMPONENT(CameraController, engine::Behaviour);

void CameraController::EnableMenuCameras() { menuCameras->object().setActive(true); }

void CameraController::DisableMenuCameras() { menuCameras->object().setActive(false); }
