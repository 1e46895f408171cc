#pragma once

#include "engine/scene/Behaviour.hpp"

// Makes the camera on its object the active one when it is created.
class MainCameraSetter : public engine::Behaviour {
public:
  void onCreate() override;
};
