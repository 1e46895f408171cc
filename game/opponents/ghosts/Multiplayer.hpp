#pragma once

#include "game/framework/config/SerializedConfigAsset.hpp"
#include "game/level/blocks/BlockType.hpp"
#include "game/persistence/database/Job.hpp"
#include "game/util/text/FixedString.hpp"

#include <cstdint>
#include <vector>

// Races against others.
class Multiplayer : public SerializedConfigAsset {
public:
  // Runs start from spots: index = cycle * MULTIPLAYER_SPOTS_PER_CYCLE + spot.
  static constexpr std::int32_t MULTIPLAYER_BLOCK_DATA_VERSION = 0;
  static constexpr std::int32_t MULTIPLAYER_LANE_COUNT = 11;
  static constexpr std::int32_t MULTIPLAYER_ROWS_PER_CYCLE = 20;
  static constexpr std::int32_t MULTIPLAYER_SPOTS_PER_CYCLE = MULTIPLAYER_LANE_COUNT * MULTIPLAYER_ROWS_PER_CYCLE;
  static constexpr float MULTIPLAYER_CYCLE_LENGTH = 200;          // metres
  static constexpr std::int32_t MULTIPLAYER_CYCLE_DURATION = 10;  // seconds
  static constexpr float MULTIPLAYER_BASE_MOVEMENT_SPEED = 20;
  static constexpr float MULTIPLAYER_LAP_SPEED_INCREASE_MULTIPLIER = 0;
  // When a cycle begins on the run clock.
  static constexpr std::int64_t cycleMicros(std::int64_t cycle) {
    return cycle * MULTIPLAYER_CYCLE_DURATION * 1'000'000;
  }

  // A recorded run that the game brings along; the columns of a stored one.
  struct SeedGhostData {
    std::int32_t multiplayerVersion = 0;
    std::int32_t arenaId = 0;
    std::int32_t qualifierId = 0;
    std::int32_t spot = 0;
    std::int32_t timestamp = 0;
    std::int32_t score = 0;
    std::int32_t distance = 0;
    std::int32_t characterId = 0;
    std::int64_t runId = 0;
    std::vector<std::uint8_t> rawData;
    FIELDS(multiplayerVersion, arenaId, qualifierId, spot, timestamp, score, distance, characterId, runId, rawData)
  };

  // The stages of races that have no table of their own.
  struct Arena {
    bool Used = false;
    std::vector<BlockIdentifier> blocks;
    FIELDS(Used, blocks)
  };
  struct Qualifier {
    std::vector<Arena> arenas;
    FIELDS(arenas)
  };

  // At speed triggers: how long a change takes, and by how much.
  float SpeedChangerDuration = 0;
  float SpeedUpMultiplierAdd = 0.5f;
  float SpeedDownMultiplierAdd = -0.5f;
  std::vector<Qualifier> Qualifiers;
  std::int32_t seedGhostDataVersion = 0;  // of the next ones
  std::vector<SeedGhostData> seedGhostDatas;
  std::vector<String_5_Array> nickParts;  // two of them make a nickname; at least one

  // Queues one transaction that exchanges the stored seeds for these, and stores their version. The last job tells how
  // the transaction went.
  Quennet::Database::JobArray SeedDataToDatabaseGhosts() const;

  // Where there is no such arena, or none in use, these log an error and give no blocks or -1.
  std::vector<BlockIdentifier> GetMultiplayerArena(std::int32_t qualifierIndex, std::int32_t arenaIndex) const;
  std::vector<BlockIdentifier> GetRandomMultiplayerArena(std::int32_t qualifierIndex) const;
  std::int32_t GetRandomMultiplayerArenaIndex(std::int32_t qualifierIndex) const;

  FIELDS(SpeedChangerDuration,
      SpeedUpMultiplierAdd,
      SpeedDownMultiplierAdd,
      Qualifiers,
      seedGhostDataVersion,
      seedGhostDatas,
      nickParts)
};
