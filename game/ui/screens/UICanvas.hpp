#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

// The targets on a canvas to which collected items fly.
class UICanvas : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> CanvasPanel, FlyTarget_Currency, FlyTarget_Power, FlyTarget_Energy,
      FlyTarget_MissionItem;
  bool flippingImage = false;
  FIELDS(CanvasPanel, FlyTarget_Currency, FlyTarget_Power, FlyTarget_Energy, FlyTarget_MissionItem)
};
