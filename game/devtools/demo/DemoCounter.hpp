#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Label.hpp"

// Counts how often its object was clicked.
class DemoCounter : public engine::Behaviour {
public:
  void onPointerClick(engine::PointerEvent& event) override;

  FIELDS(label)

private:
  engine::Ref<engine::Label> label;
  int count = 0;
};
