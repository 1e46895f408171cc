#pragma once

#include "engine/scene/Behaviour.hpp"

// The last step of every frame: tells the shaders how the active camera sees the bent world, and lets the resource
// loader start what is queued. Without it nothing loads, so it stands on an object that outlives the scenes.
class ViewMatrixSetter : public engine::Behaviour {
public:
  void onLateFrame() override;
};
