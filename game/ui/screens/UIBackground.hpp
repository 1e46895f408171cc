#pragma once

#include "engine/scene/Behaviour.hpp"

// On the canvas of a menu background. It usually lies over the scene; drawn by a camera of its own it lies behind
// screens that show models.
class UIBackground : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> PanelCamera;  // stands alone while it draws

  void ChangeToScreenSpaceCamera();
  void ChangeToOverlayCamera();

  void onDestroy() override;

  FIELDS(PanelCamera)
};
