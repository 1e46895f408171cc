#pragma once

#include "engine/scene/Behaviour.hpp"

// On the runner: the world bends around it.
class ViewPoint : public engine::Behaviour {
public:
  void onLateFrame() override;
};
