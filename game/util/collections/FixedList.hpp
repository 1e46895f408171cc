/*
 * Keeps the used entries in places 0 to count - 1 without gaps, and puts vacated places back to 0.
 * Adding and removing move the later entries to keep that order. The checks run before the first
 * write, so a call that throws leaves the list as it was.
 */
#pragma once

#include "engine/base/Fields.hpp"

#include <algorithm>
#include <array>
#include <cstdint>
#include <stdexcept>
#include <string>

namespace Quennet::Collections {

// Up to N numbers, stored in place, for configuration records. A bad index or a full list throws std::out_of_range.
template <std::uint32_t N> struct FixedList {
  static constexpr std::uint32_t MaxCount = N;
  std::uint32_t count = 0;
  std::array<std::int32_t, N> v{};
  FIELDS(count, v)

  std::int32_t& operator[](std::int32_t index) { return v[checked(index)]; }
  std::int32_t operator[](std::int32_t index) const { return v[checked(index)]; }
  std::uint32_t Count() const { return count; }

  void Add(std::int32_t value) {
    failWhenFull();
    v[count++] = value;
  }
  void Insert(std::int32_t index, std::int32_t value) {
    failWhenFull();
    // An index equal to count is allowed and appends.
    if (index < 0 || static_cast<std::uint32_t>(index) > count) failAt(index);
    // The ranges overlap, so the copy runs from the back. With 5, 7, 9 and index 1, the places
    // hold 5, 7, 7, 9 before the new value overwrites the first 7.
    std::copy_backward(v.begin() + index, v.begin() + count, v.begin() + count + 1);
    v[index] = value;
    ++count;
  }
  void RemoveAt(std::int32_t index) {
    checked(index);
    std::copy(v.begin() + index + 1, v.begin() + count, v.begin() + index);
    v[--count] = 0;
  }
  void Clear() {
    v.fill(0);
    count = 0;
  }

private:
  std::int32_t checked(std::int32_t index) const {
    // count is public and may be set beyond N, so a test against count alone could let an index
    // past the end of v.
    if (index < 0 || static_cast<std::uint32_t>(index) >= count || count > N) failAt(index);
    return index;
  }
  void failWhenFull() const {
    if (count >= N) throw std::out_of_range("List full " + std::to_string(count));
  }
  [[noreturn]] void failAt(std::int32_t index) const {
    throw std::out_of_range("Index out of range " + std::to_string(index) + " count " + std::to_string(count));
  }
};

using List_int_4 = FixedList<4>;
using List_int_16 = FixedList<16>;

}  // namespace Quennet::Collections

using Quennet::Collections::List_int_16;
using Quennet::Collections::List_int_4;
