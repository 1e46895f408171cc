#pragma once

#include "engine/scene/Ref.hpp"

#include <cstdint>

namespace engine {
class Camera;
class TimelinePlayer;
}  // namespace engine

// Changes the settings of the scene's camera while a screen uses it for its own 3D scene, and restores them afterwards.
class CameraLoan {
public:
  void take(std::int32_t cullingMask, float depth);
  void giveBack();
  // Connects the camera outputs of the timeline with the scene's camera.
  static void bindTo(engine::TimelinePlayer& director);

private:
  engine::Ref<engine::Camera> camera;
  std::int32_t defaultCullingMaskForCamera = -1;
  float defaultDepthForCamera = 0;
};
