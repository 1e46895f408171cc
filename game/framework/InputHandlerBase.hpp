#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace Quennet::Input {

// Follows the fingers on the screen.
class InputHandlerBase : public engine::Behaviour {
public:
  static inline engine::Ref<InputHandlerBase> instance;

  // The input lock: whoever uses a press or key raises it, and no new touch counts while it is above 0.
  std::int32_t inputUsedForFrame = 0;

  // What the fingers now down still do has no effect.
  virtual void IgnoreAllCurrentTouches() = 0;
};

}  // namespace Quennet::Input

using Quennet::Input::InputHandlerBase;
