#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class RectTransform;
}

// Lets screens grow out of the place that was tapped, by moving the point that they are scaled about.
class GUIPanelActions : public engine::Behaviour {
public:
  static inline engine::Ref<GUIPanelActions> instance;

  // The pivot of the canvas' first child.
  void effect_ChangePivotPointToCaller(
      engine::Ref<engine::Transform> linkedItem, engine::Ref<engine::RectTransform> canvas);
  // For a target that shows two thirds of its height.
  void effect_ChangePivotPointToCaller(
      float x, float y, engine::Ref<engine::RectTransform> canvas, engine::Ref<engine::RectTransform> target);

  void onCreate() override;
};
