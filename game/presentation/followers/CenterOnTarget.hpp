#pragma once

#include "engine/scene/Behaviour.hpp"

// Turns its object towards the target, late in every frame.
class CenterOnTarget : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> Target;
  FIELDS(Target)

  void SetTarget(engine::Ref<engine::Transform> target) { Target = target; }
  void onLateFrame() override;
};
