#pragma once

#include "engine/scene/Behaviour.hpp"

// The last step of every frame: tells the shaders how the active camera sees the bent world, and lets the resource
// loader start queued loads. Without this component nothing is loaded, so its object is kept when scenes change.
class ViewMatrixSetter : public engine::Behaviour {
public:
  void onLateFrame() override;
};
