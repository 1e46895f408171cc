#pragma once

#include "engine/scene/Behaviour.hpp"

// Hops once when it appears.
class DemoBall : public engine::Behaviour {
public:
  void onStart() override;

  FIELDS(height, seconds)

private:
  float height = 1;
  float seconds = 0.5f;
};
