#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

// Mirrors the picture of the camera on its object.
class FlipCameraProjection : public engine::Behaviour {
public:
  engine::Vector3 flipAxis{-1, 1, 1};
  FIELDS(flipAxis)

  void onBeforeCull(engine::Camera& camera) override;
  void onBeforeRender(engine::Camera&) override;
  void onAfterRender(engine::Camera&) override;
};
