#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace Network {
class ByteData;
}

namespace Quennet::GhostData {

// Describes the runner and the race of a recorded run. Stored in the order of its members.
struct MetaData {
  static constexpr std::int32_t CustomizationSlotCount = 10;
  static constexpr std::int64_t RandomGeneratedPlayerId = 1;
  static constexpr std::int64_t BotPlayerId = 2;
  static constexpr std::int32_t DataLengthV1 = 31;
  static constexpr std::int32_t DataLengthV2 = 63;
  static constexpr std::int32_t DataLengthLatest = DataLengthV2;

  std::int16_t multiplayerVersion = 0;
  std::int16_t multiplayerRaceId = 0;  // number within its location, starting at 1
  std::uint8_t locationId = 0;         // starting at 1
  std::int16_t spot = 0;               // index on the start grid
  std::uint8_t characterId = 0;        // may have any value if the run comes from another source
  std::int32_t runDurationMillis = 0;
  std::int32_t runLength = 0;  // metres
  std::int32_t score = 0;
  std::int64_t playerId = 0;
  // The data of version 1 ends here.
  std::int32_t timestamp = 0;  // seconds since 1970
  std::int64_t runId = 0;      // positive for the runs of players
  std::array<std::int8_t, CustomizationSlotCount> customizationSlotChoices{};
  std::array<std::int8_t, CustomizationSlotCount> customizationSlotColors{};

  // Logs an error and returns false for an unknown version.
  bool Deserialize(Network::ByteData& data, std::int8_t version);
  void ReadV1(Network::ByteData& data);
  void ReadV2(Network::ByteData& data);
  // Writes over the bytes that `ReserveBytes` has appended at `offset`.
  void Serialize(Network::ByteData& data, std::int32_t offset) const;
  static void ReserveBytes(Network::ByteData& data);
  std::string ToString() const;

  bool operator==(const MetaData&) const = default;
};

}  // namespace Quennet::GhostData
