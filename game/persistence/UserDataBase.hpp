#pragma once

#include "game/framework/RuntimeStatisticsBase.hpp"
#include "game/persistence/SaveValues.hpp"

#include <array>
#include <cstdint>

// Everything about the player that lasts.
class UserDataBase {
public:
  virtual ~UserDataBase() = default;

  // Counts the changes: the values are saved when it differs from that of the last save.
  std::int32_t generationCount = 0;

  // A bad number gives 0, here and below.
  std::int32_t getInt(IntValues iv) const;
  // Of a lifetime.
  std::int64_t getStat(RUNTIMESTAT stat) const;
  // Adds a run's counters, times `multiplier`.
  void AddStats(const RuntimeStatisticsBase& runtimeStats, std::int32_t multiplier);

private:
  std::array<std::int32_t, static_cast<std::size_t>(IntValues::MAX)> _intValues{};
  std::array<std::int64_t, static_cast<std::size_t>(RUNTIMESTAT::MAX)> _statValues{};
};
