#pragma once

#include "engine/scene/Behaviour.hpp"

// On the canvas of a menu background. Normally it is drawn above the scene. With a camera of its own, it is drawn
// behind screens that show 3D models.
class UIBackground : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> PanelCamera;  // has no parent while it is active

  void ChangeToScreenSpaceCamera();
  void ChangeToOverlayCamera();

  void onDestroy() override;

  FIELDS(PanelCamera)
};
