#pragma once

#include "game/framework/RuntimeStatisticsBase.hpp"

#include <array>
#include <cstdint>

// Everything about the player that lasts.
class UserDataBase {
public:
  virtual ~UserDataBase() = default;

  // Counts the changes: the values are saved when it differs from that of the last save.
  std::int32_t generationCount = 0;

  // Of a lifetime; a bad number gives 0.
  std::int64_t getStat(RUNTIMESTAT stat) const;
  // Adds a run's counters, times `multiplier`.
  void AddStats(const RuntimeStatisticsBase& runtimeStats, std::int32_t multiplier);

private:
  std::array<std::int64_t, static_cast<std::size_t>(RUNTIMESTAT::MAX)> _statValues{};
};
