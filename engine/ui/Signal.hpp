#pragma once

#include "engine/base/Log.hpp"
#include "engine/scene/Ref.hpp"

#include <algorithm>
#include <functional>
#include <vector>

namespace engine {

// Calls its listeners in the order in which they were added. A listener ends with its owner. It may add and remove
// listeners while it is called; new ones are called from the next time on. An exception is logged, and the other
// listeners are still called.
template <class... Arguments> class Signal {
public:
  using Action = std::function<void(Arguments...)>;

  void listen(Ref<Object> owner, Action action) {
    // Otherwise a signal that is seldom sent would keep the listeners of all owners that are gone.
    if (listeners_.size() == listeners_.capacity()) forgetTheGone();
    listeners_.push_back({owner, std::move(action)});
  }
  void remove(Ref<Object> owner) {
    for (Listener& listener : listeners_)
      if (listener.owner == owner) listener.owner = nullptr;
  }
  void send(Arguments... arguments) {
    forgetTheGone();
    ++depth_;
    const Depth guard{depth_};
    const std::size_t count = listeners_.size();
    for (std::size_t i = 0; i < count; ++i) {
      if (!listeners_[i].owner) continue;
      const Action action = listeners_[i].action;  // a copy, because the list may be reallocated meanwhile
      try {
        action(arguments...);
      } catch (...) {
        logCurrentException("the listener of a signal");
      }
    }
  }

private:
  struct Listener {
    Ref<Object> owner;
    Action action;
  };
  struct Depth {
    int& depth;
    ~Depth() { --depth; }
  };
  void forgetTheGone() {
    if (depth_ == 0) std::erase_if(listeners_, [](const Listener& listener) { return !listener.owner; });
  }

  std::vector<Listener> listeners_;
  int depth_ = 0;
};

}  // namespace engine
