#pragma once

#include <unordered_map>

// A map of maps.
template <class K1, class K2, class V> class MultiKeyDictionary {
public:
  // Returns the inner map for `key1`. Creates an empty one if there is none.
  std::unordered_map<K2, V>& operator[](const K1& key1) { return maps_[key1]; }
  bool ContainsKey(const K1& key1, const K2& key2) const {
    const auto map = maps_.find(key1);
    return map != maps_.end() && map->second.contains(key2);
  }

private:
  std::unordered_map<K1, std::unordered_map<K2, V>> maps_;
};
