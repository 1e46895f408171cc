#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

// Where things that are picked up may fly to on a canvas.
class UICanvas : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> CanvasPanel, FlyTarget_Currency, FlyTarget_Power, FlyTarget_Energy,
      FlyTarget_MissionItem;
  bool flippingImage = false;
  FIELDS(CanvasPanel, FlyTarget_Currency, FlyTarget_Power, FlyTarget_Energy, FlyTarget_MissionItem)
};
