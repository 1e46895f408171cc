#pragma once

#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Quennet::Collections {

// Pointers or references by index. Writing an element beyond the end makes it grow. Unwritten elements are null.
template <class T> class Array {
public:
  std::int32_t StartCapacity;
  std::vector<T> Values;

  explicit Array(std::int32_t capacity) : StartCapacity(capacity), Values(capacity) {}

  const T& Get(std::int32_t index) const {
    static const T none{};
    return index >= 0 && index < static_cast<std::int32_t>(Values.size()) ? Values[index] : none;
  }
  const T& operator[](std::int32_t index) const { return Get(index); }
  void Set(std::int32_t index, T value) {
    if (index < 0) return Log::WriteError("Negative index used in Array " + std::to_string(index));
    std::size_t size = std::max<std::size_t>(Values.size(), 1);
    while (size <= static_cast<std::size_t>(index)) size *= 2;
    Values.resize(size);
    Values[index] = std::move(value);
  }
};

}  // namespace Quennet::Collections

using Quennet::Collections::Array;
