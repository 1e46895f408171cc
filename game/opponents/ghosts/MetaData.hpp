#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace Network {
class ByteData;
}

namespace Quennet::GhostData {

// Whose run it is and where it belongs. Stored in the order of its members.
struct MetaData {
  static constexpr std::int32_t CustomizationSlotCount = 10;
  static constexpr std::int64_t RandomGeneratedPlayerId = 1;
  static constexpr std::int64_t BotPlayerId = 2;
  static constexpr std::int32_t DataLengthV1 = 31;
  static constexpr std::int32_t DataLengthV2 = 63;
  static constexpr std::int32_t DataLengthLatest = DataLengthV2;

  std::int16_t multiplayerVersion = 0;
  std::int16_t multiplayerRaceId = 0;  // within its location, from 1 on
  std::uint8_t locationId = 0;         // from 1 on
  std::int16_t spot = 0;               // on the start grid
  std::uint8_t characterId = 0;        // any byte, when the run comes from outside
  std::int32_t runDurationMillis = 0;
  std::int32_t runLength = 0;  // metres
  std::int32_t score = 0;
  std::int64_t playerId = 0;
  // Version 1 ends here.
  std::int32_t timestamp = 0;  // epoch seconds
  std::int64_t runId = 0;      // above 0 for the runs of players
  std::array<std::int8_t, CustomizationSlotCount> customizationSlotChoices{};
  std::array<std::int8_t, CustomizationSlotCount> customizationSlotColors{};

  // False, with an error, for an unknown version.
  bool Deserialize(Network::ByteData& data, std::int8_t version);
  void ReadV1(Network::ByteData& data);
  void ReadV2(Network::ByteData& data);
  // Over the bytes that ReserveBytes has appended at `offset`.
  void Serialize(Network::ByteData& data, std::int32_t offset) const;
  static void ReserveBytes(Network::ByteData& data);
  std::string ToString() const;

  bool operator==(const MetaData&) const = default;
};

}  // namespace Quennet::GhostData
