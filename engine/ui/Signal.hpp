#pragma once

#include "engine/base/Log.hpp"
#include "engine/scene/Ref.hpp"

#include <algorithm>
#include <functional>
#include <vector>

namespace engine {

// Tells its listeners, in their order; each ends with its owner. A listener may add and remove others while it is
// called: new ones hear the next call.
// An exception is logged, and the others are told.
template <class... Arguments> class Signal {
public:
  using Action = std::function<void(Arguments...)>;

  void listen(Ref<Object> owner, Action action) {
    // A signal that is seldom sent must not collect all who have ever listened.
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
      const Action action = listeners_[i].action;  // the list may move while it runs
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
