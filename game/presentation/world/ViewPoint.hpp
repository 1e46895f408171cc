#pragma once

#include "engine/scene/Behaviour.hpp"

// On the runner: tells the shaders the point around which the world bends.
class ViewPoint : public engine::Behaviour {
public:
  void onLateFrame() override;
};
