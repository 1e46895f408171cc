/*
 * Reads the player's lasting values with a range check, and adds the counters of a run to the
 * lifetime statistics.
 */
#include "game/persistence/UserDataBase.hpp"

std::int32_t UserDataBase::getInt(IntValues iv) const {
  return iv > IntValues::None && iv < IntValues::MAX ? _intValues[static_cast<std::size_t>(iv)] : 0;
}

std::int64_t UserDataBase::getStat(RUNTIMESTAT stat) const {
  return stat > RUNTIMESTAT::None && stat < RUNTIMESTAT::MAX ? _statValues[static_cast<std::size_t>(stat)] : 0;
}

void UserDataBase::AddStats(const RuntimeStatisticsBase& runtimeStats, std::int32_t multiplier) {
  // Each counter is widened to 64 bits before the multiplication, so the product cannot overflow
  // 32 bits.
  for (std::size_t stat = 1; stat < _statValues.size(); ++stat)
    _statValues[stat] += std::int64_t{runtimeStats.GetValue(static_cast<RUNTIMESTAT>(stat))} * multiplier;
  // Raised even if all counters were 0.
  ++generationCount;
}
