#pragma once

#include "engine/base/Random.hpp"

#include <cstdint>
#include <iterator>
#include <utility>
#include <vector>

// These use the engine's shared random generator. Main thread only.
namespace ListExtensions {

// The list must not be empty.
template <class List> auto& GetRandom(List& list) {
  return list[engine::Random::range(0, static_cast<int>(std::size(list)))];
}

// Shuffles the list in place. Every order is equally likely.
template <class List> List& Shuffle(List& list) {
  const int count = static_cast<int>(std::size(list));
  for (int i = 0; i < count; ++i) std::swap(list[i], list[engine::Random::range(i, count)]);
  return list;
}

}  // namespace ListExtensions

namespace IndexSafeHelper {

// Returns an empty value for an index outside the list.
template <class T> T NullAndIndexSafeGet(const std::vector<T>& list, std::int32_t index) {
  return index >= 0 && index < static_cast<std::int32_t>(list.size()) ? list[index] : T{};
}

}  // namespace IndexSafeHelper
