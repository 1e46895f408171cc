#pragma once

#include "engine/base/Math.hpp"
#include "game/ui/events/InputId.hpp"

#include <string>
#include <vector>

// What takes a tap at its middle, with nothing lying over it.
struct Control {
  std::string name;
  engine::Vector2 position;
  Quennet::Input::ID event{};
  std::string argument;

  // All that are on the screen now.
  static std::vector<Control> all();
};
