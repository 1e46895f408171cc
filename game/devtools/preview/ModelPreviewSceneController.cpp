#include "game/devtools/preview/ModelPreviewSceneController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/flow/MainBase.hpp"

#include <algorithm>

COMPONENT(ModelPreviewSceneController, engine::Behaviour);

void ModelPreviewSceneController::Zoom(float value) {
  engine::Transform& camera = previewCamera->transform();
  const engine::Vector3 position = camera.position() + camera.forward() * (value * zoomSensitivity);
  if (position.z >= -70 && position.z <= 5) camera.setPosition(position);
}

void ModelPreviewSceneController::MoveCamera(const engine::Vector3& movedWorld) {
  constexpr float speed = 100;
  constexpr float margin = 5;
  const float step = speed * MainBase::deltaTime;
  engine::Transform& camera = previewCamera->transform();
  engine::Vector3 position = camera.position();
  position.x =
      std::clamp(position.x - std::clamp(movedWorld.x, -step, step), firstModelX - margin, lastModelX + margin);
  position.z = std::clamp(position.z - std::clamp(movedWorld.z, -step, step), -100.0f, 10.0f);
  camera.setPosition(position);
}
