#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace Quennet::Collections {

// A few pointers or references by key, found with a linear search. Keys may repeat; the first one is found.
template <class Key, class T> class SmallDictionary {
public:
  std::int32_t StartCapacity;
  // The number of entries, including removed ones, whose value is null.
  std::int32_t Count = 0;
  std::vector<Key> Keys;
  std::vector<T> Values;

  explicit SmallDictionary(std::int32_t capacity) : StartCapacity(capacity), Keys(capacity), Values(capacity) {}

  std::int32_t Capacity() const { return static_cast<std::int32_t>(Keys.size()); }
  // Does not check whether the key exists already.
  void Add(Key key, T value) {
    if (Count == Capacity()) {
      const std::size_t size = std::max<std::size_t>(2 * Keys.size(), 1);
      Keys.resize(size);
      Values.resize(size);
    }
    put(Count++, key, std::move(value));
  }
  // Reuses the place of a removed entry if there is one.
  void AddOverride(Key key, T value) {
    const auto end = Values.begin() + Count;
    const auto free = std::find_if(Values.begin(), end, [](const T& one) { return !one; });
    free == end ? Add(key, std::move(value))
                : put(static_cast<std::int32_t>(free - Values.begin()), key, std::move(value));
  }
  const T& Get(Key key) const { return GetFromIndex(find(key)); }
  bool Contains(Key key) const { return find(key) >= 0; }
  const T& GetFromIndex(std::int32_t index) const {
    static const T none{};
    return index >= 0 && index < Count ? Values[index] : none;
  }
  Key GetKeyFromIndex(std::int32_t index) const { return index >= 0 && index < Count ? Keys[index] : Key(0); }
  // Sets the value to null and the key to `nullKey`. Returns the index of the entry, or -1 if there is no such key.
  std::int32_t Remove(Key key, Key nullKey) {
    const std::int32_t index = find(key);
    if (index >= 0) put(index, nullKey, T{});
    return index;
  }

private:
  std::int32_t find(Key key) const {
    const auto end = Keys.begin() + Count;
    const auto found = std::find(Keys.begin(), end, key);
    return found == end ? -1 : static_cast<std::int32_t>(found - Keys.begin());
  }
  void put(std::int32_t index, Key key, T value) {
    Keys[index] = key;
    Values[index] = std::move(value);
  }
};

template <class T> using Int16SmallDictionary = SmallDictionary<std::int16_t, T>;
template <class T> using Int32SmallDictionary = SmallDictionary<std::int32_t, T>;

}  // namespace Quennet::Collections

using Quennet::Collections::Int16SmallDictionary;
using Quennet::Collections::Int32SmallDictionary;
