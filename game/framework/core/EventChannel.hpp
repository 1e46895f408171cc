#pragma once

#include "engine/base/Enum.hpp"

#include <array>
#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

namespace Enums {

ENUM(GlobalEvent, std::int32_t, None, QualifierEnd, RoundStart, MultiplayerLoad, COUNT)

}  // namespace Enums

using Enums::GlobalEvent;

// Notifies listeners of the few events that concern the whole game. Main thread only.
class EventChannel {
public:
  struct EventAction {
    std::function<void()> action;
    std::int32_t index;
  };

  // The listener stays until it is removed with the returned index, even if the scene changes. `identifier` serves only
  // as documentation.
  static std::int32_t AddEvent(GlobalEvent event, std::function<void()> action, std::string_view identifier);
  static void RemoveEvent(GlobalEvent event, std::int32_t index);
  // Calls the listeners in the order of their registration. If one of them throws, the others are not called and the
  // exception reaches the caller.
  static void Invoke(GlobalEvent event);
  static std::vector<EventAction>& GetEvent(GlobalEvent event) { return globalEvents.at(engine::toInt(event)); }

  static inline std::array<std::vector<EventAction>, static_cast<std::size_t>(GlobalEvent::COUNT)> globalEvents;
  static inline std::int32_t lastIndex = 0;
};
