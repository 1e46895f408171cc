#pragma once

#include <iterator>

namespace engine {

// Lets a range-based for loop go through `items` from the last to the first. Unlike std::views::reverse it compiles
// with clang 14.
template <class Items> class Reversed {
public:
  explicit Reversed(const Items& items) : items_(items) {}
  auto begin() const { return std::rbegin(items_); }
  auto end() const { return std::rend(items_); }

private:
  const Items& items_;
};

template <class Items> Reversed<Items> reversed(const Items& items) { return Reversed<Items>(items); }
template <class Items> void reversed(const Items&& items) = delete;  // the loop would outlive a temporary

}  // namespace engine
