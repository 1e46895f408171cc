#pragma once

#include "engine/graphics/VirtualCamera.hpp"

// Fixes the x coordinate of the virtual camera on its object.
class CCamXFreeze : public engine::VirtualCameraExtension {
public:
  float m_XPosition = 0;
  FIELDS(m_XPosition)

  void afterBody(engine::CameraState& state) override;
};
