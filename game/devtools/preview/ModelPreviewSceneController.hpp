#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class Camera;
struct Vector3;
}  // namespace engine

// Shows models one beside the other; none outside the scene for that.
class ModelPreviewSceneController : public engine::Behaviour {
public:
  static inline engine::Ref<ModelPreviewSceneController> Instance;

  // Along the view, unless the camera would leave the room.
  void Zoom(float value);
  // Pans against a displacement in the world.
  void MoveCamera(const engine::Vector3& movedWorld);

  void onCreate() override { Instance = this; }

  FIELDS(previewCamera, zoomSensitivity)

private:
  engine::Ref<engine::Camera> previewCamera;
  float zoomSensitivity = 1;
  // Of the row of models.
  float firstModelX = 0;
  float lastModelX = 0;
};
