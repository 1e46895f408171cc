/*
 * Publishes the camera as a shared instance and shifts it against a drag.
 */
#include "game/devtools/patterns/MissionCamera.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>

COMPONENT(MissionCamera, engine::Behaviour);

void MissionCamera::onCreate() {
  if (instance) Log::WriteError("multiple instances of MissionCamera");
  // The newest camera takes over, even after the error.
  instance = this;
  MissionCam = getComponent<engine::Camera>();
}

void MissionCamera::MoveCamera(const engine::Vector3& movement) {
  engine::Vector3 position = transform().position();
  const float x = position.x - movement.x;
  // Checks only the limit ahead: with RightLimit 5, x 4 and a drag of -3 give 7, cut to 5.
  position.x = movement.x < 0 ? std::min(x, RightLimit) : std::max(x, LeftLimit);
  transform().setPosition(position);
}
