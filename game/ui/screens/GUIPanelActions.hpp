#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class RectTransform;
}

// Lets screens grow from the place that was tapped, by moving the pivot around which they are scaled.
class GUIPanelActions : public engine::Behaviour {
public:
  static inline engine::Ref<GUIPanelActions> instance;

  // Sets the pivot of the first child of the canvas.
  void effect_ChangePivotPointToCaller(
      engine::Ref<engine::Transform> linkedItem, engine::Ref<engine::RectTransform> canvas);
  // For a target of which two thirds of the height are visible.
  void effect_ChangePivotPointToCaller(
      float x, float y, engine::Ref<engine::RectTransform> canvas, engine::Ref<engine::RectTransform> target);

  void onCreate() override;
};
