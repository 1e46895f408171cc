#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

struct IndexedInteger {
  std::string key;
  std::int32_t value = 0;
  FIELDS(key, value)
};

// Values for the race results. "RACE_REWARD_1" is the bonus for the first place.
class RaceResultAsset : public engine::ConfigAsset {
public:
  // Returns false and sets `value` to -1 if `key` is unknown.
  bool TryGet(std::string_view key, std::int32_t& value) const;

  std::vector<IndexedInteger> values;
  FIELDS(values)
};
