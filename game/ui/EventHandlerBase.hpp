#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/InputId.hpp"

#include <string>

// The switchboard between the controls of the screens and the game.
class EventHandlerBase : public engine::Behaviour {
public:
  static inline engine::Ref<EventHandlerBase> instance;

  // 255 keeps all further events of this frame back.
  std::uint8_t eventHandledThisFrame = 0;

  // Late in the frame.
  virtual void EventReceivedTarget(Quennet::Input::ID id, std::string arg, engine::Ref<engine::Transform> target) = 0;
};
