#pragma once

#include "engine/scene/Ref.hpp"

#include <cstdint>

namespace engine {
class Camera;
class TimelinePlayer;
}  // namespace engine

// The scene's camera, while a screen shows a 3D scene of its own through it.
class CameraLoan {
public:
  void take(std::int32_t cullingMask, float depth);
  void giveBack();
  // Lets the timeline's camera outputs steer it.
  static void bindTo(engine::TimelinePlayer& director);

private:
  engine::Ref<engine::Camera> camera;
  std::int32_t defaultCullingMaskForCamera = -1;
  float defaultDepthForCamera = 0;
};
