/*
 * Keeps one list of listeners per global event and calls them in turn.
 */
#include "game/framework/core/EventChannel.hpp"

#include <algorithm>

std::int32_t EventChannel::AddEvent(GlobalEvent event, std::function<void()> action, std::string_view) {
  // The counter is shared by all events and the first index is 1.
  GetEvent(event).push_back({std::move(action), ++lastIndex});
  return lastIndex;
}

void EventChannel::RemoveEvent(GlobalEvent event, std::int32_t index) {
  auto& actions = GetEvent(event);
  const auto found =
      std::find_if(actions.begin(), actions.end(), [index](auto& known) { return known.index == index; });
  // An unknown index is ignored.
  if (found != actions.end()) actions.erase(found);
}

void EventChannel::Invoke(GlobalEvent event) {
  const auto& actions = GetEvent(event);
  // The size is read anew each time, so listeners added meanwhile are called too.
  for (std::size_t i = 0; i < actions.size(); ++i) {
    const auto action = actions[i].action;  // a copy, because the action may add or remove some
    action();
  }
}
