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

// Numbers of the list of arrivals: "RACE_REWARD_1" is the bonus of the first place.
class RaceResultAsset : public engine::ConfigAsset {
public:
  // False, and -1, for an unknown key.
  bool TryGet(std::string_view key, std::int32_t& value) const;

  std::vector<IndexedInteger> values;
  FIELDS(values)
};
