/*
 * Looks up a value by its key in a plain linear search, where the first of several equal keys
 * wins.
 */
#include "game/opponents/race/RaceResultAsset.hpp"

#include "engine/base/Registration.hpp"

#include <algorithm>

ASSET(RaceResultAsset, engine::ConfigAsset);

bool RaceResultAsset::TryGet(std::string_view key, std::int32_t& value) const {
  const auto found = std::ranges::find(values, key, &IndexedInteger::key);
  value = found != values.end() ? found->value : -1;
  return found != values.end();
}
