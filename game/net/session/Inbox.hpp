#pragma once

#include <mutex>
#include <utility>
#include <vector>

namespace Network {

// A queue in which other threads leave items for the main thread, in the order of their arrival.
template <class Item> class Inbox {
public:
  void add(Item item) {
    const std::scoped_lock lock(mutex);
    items.push_back(std::move(item));
  }
  std::vector<Item> takeAll() {
    const std::scoped_lock lock(mutex);
    return std::exchange(items, {});
  }

private:
  std::mutex mutex;
  std::vector<Item> items;
};

}  // namespace Network
