/*
 * Stores numbers by index and tests flags packed into one of them. `ensureCapacity` must come
 * before `setInt`, which does not grow the list.
 */
#include "game/net/session/ClientConfigIntValues.hpp"

#include "game/framework/core/Log.hpp"

#include <algorithm>

void ClientConfigIntValues::ensureCapacity(std::size_t count) {
  if (values.size() < count) values.assign(count, 0);
}

void ClientConfigIntValues::reset() { std::fill(values.begin(), values.end(), 0); }

std::int32_t ClientConfigIntValues::getInt(std::int32_t index) const {
  // Index 0 is `None` and cannot be read, although `setInt` accepts it.
  if (index >= 1 && static_cast<std::size_t>(index) < values.size()) return values[static_cast<std::size_t>(index)];
  Log::WriteError("cc int value oob " + std::to_string(index));
  return 0;
}

void ClientConfigIntValues::setInt(std::int32_t index, std::int32_t value) {
  if (index >= 0 && static_cast<std::size_t>(index) < values.size())
    values[static_cast<std::size_t>(index)] = value;
  else
    Log::WriteError("cc setInt oob " + std::to_string(index) + " value " + std::to_string(value));
}

bool ClientConfigIntValues::getIntFlag(BitValues1 flag) const {
  const std::int32_t bits = engine::toInt(flag);
  // All bits of `flag` must be set: a value of 36 (32 + 4) turns on adsDisabled and
  // promoCodesDisabled.
  return (getInt(engine::toInt(IntValues::BitValues1)) & bits) == bits;
}
