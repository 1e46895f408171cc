#pragma once

#include "game/framework/config/SerializedConfigAsset.hpp"
#include "game/level/blocks/BlockType.hpp"
#include "game/persistence/database/Job.hpp"
#include "game/util/text/FixedString.hpp"

#include <cstdint>
#include <vector>

// Constants and data of races against others.
class Multiplayer : public SerializedConfigAsset {
public:
  // Each run starts from a spot with this index: cycle * `MULTIPLAYER_SPOTS_PER_CYCLE` + spot.
  static constexpr std::int32_t MULTIPLAYER_BLOCK_DATA_VERSION = 0;
  static constexpr std::int32_t MULTIPLAYER_LANE_COUNT = 11;
  static constexpr std::int32_t MULTIPLAYER_ROWS_PER_CYCLE = 20;
  static constexpr std::int32_t MULTIPLAYER_SPOTS_PER_CYCLE = MULTIPLAYER_LANE_COUNT * MULTIPLAYER_ROWS_PER_CYCLE;
  static constexpr float MULTIPLAYER_CYCLE_LENGTH = 200;          // metres
  static constexpr std::int32_t MULTIPLAYER_CYCLE_DURATION = 10;  // seconds
  static constexpr float MULTIPLAYER_BASE_MOVEMENT_SPEED = 20;
  static constexpr float MULTIPLAYER_LAP_SPEED_INCREASE_MULTIPLIER = 0;
  // Returns the time of the run clock at which a cycle begins, in microseconds.
  static constexpr std::int64_t cycleMicros(std::int64_t cycle) {
    return cycle * MULTIPLAYER_CYCLE_DURATION * 1'000'000;
  }

  // A recorded run that is delivered with the game. Its members are the columns of a stored run.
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

  // The blocks of races that have no entry in `RacesAsset`.
  struct Arena {
    bool Used = false;
    std::vector<BlockIdentifier> blocks;
    FIELDS(Used, blocks)
  };
  struct Qualifier {
    std::vector<Arena> arenas;
    FIELDS(arenas)
  };

  // Effect of speed triggers: the duration of a change in seconds, and the change of the speed factor.
  float SpeedChangerDuration = 0;
  float SpeedUpMultiplierAdd = 0.5f;
  float SpeedDownMultiplierAdd = -0.5f;
  std::vector<Qualifier> Qualifiers;
  std::int32_t seedGhostDataVersion = 0;  // version of `seedGhostDatas`
  std::vector<SeedGhostData> seedGhostDatas;
  std::vector<String_5_Array> nickParts;  // two of them form a nickname; must not be empty

  // Queues one transaction that replaces the stored seed runs by these and stores their version. The last job gives the
  // result of the transaction.
  Quennet::Database::JobArray SeedDataToDatabaseGhosts() const;

  // If the arena does not exist, or none is in use, these log an error and return no blocks or -1.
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
