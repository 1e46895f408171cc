#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
struct Vector3;
}

// A camera that is dragged sideways between two limits.
class MissionCamera : public engine::Behaviour {
public:
  static inline engine::Ref<MissionCamera> instance;

  float LeftLimit = 0;
  float RightLimit = 0;
  float DragThreshold = 0;
  FIELDS(LeftLimit, RightLimit, DragThreshold)

  engine::Ref<engine::Camera> MissionCam;

  // Moves the camera against the x of the drag, within the limits.
  void MoveCamera(const engine::Vector3& movement);

  void onCreate() override;
};
