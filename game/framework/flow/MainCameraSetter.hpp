#pragma once

#include "engine/scene/Behaviour.hpp"

// Its camera is the active one from its creation on.
class MainCameraSetter : public engine::Behaviour {
public:
  void onCreate() override;
};
