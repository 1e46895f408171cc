/*
 * Describes packets as plain records: a constant `id` and a `format` that names the fields in the
 * order they have in the frame. The same `format` serves reading and writing, so changing the
 * order or type of a field changes both directions at once. `buildPacket` reads PacketSaveData,
 * PacketGetBossDifficultyReply and PacketSaveDataTarsk; for the ids of the other packets here it
 * returns nullopt.
 */
#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <array>
#include <vector>

// Other games use the same protocol. This game can read and write their packets, but does not use them.
namespace Network {

struct SavedItem {
  double amount = 0;
  std::int64_t cost = 0;
  std::int8_t vendorType = 0;
  std::int16_t globalType = 0;
  std::int8_t flag = 0;
  std::int8_t isAvailable = 0;
  std::int16_t menuImage = 0;
  std::int32_t goldSeconds = 0;

  // The fields take 27 bytes in the frame: 8 + 8 + 1 + 2 + 1 + 1 + 2 + 4.
  void format(auto& io) { io(amount, cost, vendorType, globalType, flag, isAvailable, menuImage, goldSeconds); }
};

struct PacketSaveData {
  static constexpr PacketID id = PacketID::SaveData;
  struct Mission {
    std::int32_t progress = 0;
    std::int8_t completed = 0;
    std::int8_t claimed = 0;

    void format(auto& io) { io(progress, completed, claimed); }
  };

  Bytes ints, longs, floats, doubles;
  std::vector<Mission> missions;
  std::vector<SavedItem> items;

  void format(auto& io) {
    // The loop goes over pointers because reading must fill the members themselves, not copies.
    for (Bytes* const values : {&ints, &longs, &floats, &doubles}) io.bytes16(*values);
    io.list16(missions);
    io.list16(items);
  }
};

struct PacketSaveChange {
  static constexpr PacketID id = PacketID::SaveChange;
  static constexpr std::size_t maxChanges = 5;
  struct Change {
    std::int64_t value = 0;
    std::int16_t settingIndex = 0;
    std::int8_t settingType = 0;

    void format(auto& io) { io(value, settingIndex, settingType); }
  };

  // The size is part of the type, so a sender with fewer changes leaves the remaining entries at
  // their zero defaults.
  std::array<Change, maxChanges> changes;

  void format(auto& io) { io(changes); }
};

// One number for each way to damage a boss.
template <class Number> struct BossNumbers {
  // Eleven single numbers and the four in `damage` make fifteen values: 60 bytes as floats, 120 as
  // doubles.
  Number block{}, combo{}, blocker{}, extra{}, special{}, striped{}, bomb{}, bee{}, star{}, specialCombination{},
      match{};
  std::array<Number, 4> damage{};

  void format(auto& io) {
    io(block, combo, blocker, extra, special, striped, bomb, bee, star, specialCombination, match, damage);
  }
};

struct PacketBossPassed {
  static constexpr PacketID id = PacketID::BossPassed;

  std::int32_t stageNumber = 0;
  std::int16_t passed = 0;
  BossNumbers<float> weights;
  BossNumbers<double> values;

  void format(auto& io) { io(stageNumber, passed, weights, values); }
};

struct PacketGetBossDifficulty {
  static constexpr PacketID id = PacketID::GetBossDifficulty;

  std::int32_t stageNumber = 0;
  BossNumbers<double> values;

  void format(auto& io) { io(stageNumber, values); }
};

struct PacketGetBossDifficultyReply {
  static constexpr PacketID id = PacketID::GetBossDifficultyReply;

  std::int32_t stageNumber = 0;
  std::int8_t handleStatus = 0;
  std::int16_t lowCountPassed = 0, lowCountTotal = 0;
  double lowAvgPower = 0;
  std::int16_t highCountPassed = 0, highCountTotal = 0;
  double highAvgPower = 0;
  double currentPower = 0;

  void format(auto& io) {
    io(stageNumber, handleStatus, lowCountPassed, lowCountTotal, lowAvgPower);
    io(highCountPassed, highCountTotal, highAvgPower, currentPower);
  }
};

struct PacketSaveDataItems {
  static constexpr PacketID id = PacketID::SaveDataItems;

  std::vector<SavedItem> items;  // at most 127

  // PacketSaveData writes the same items with `list16`, so the two lists differ in the frame
  // although their elements are alike.
  void format(auto& io) { io.list8(items); }
};

struct PacketSaveDataTarsk {
  static constexpr PacketID id = PacketID::SaveDataTarsk;

  std::int16_t version = 0;
  Bytes ints, longs, characters, vehicles, mysteryBoxes, extra;

  void format(auto& io) {
    io(version);
    // `extra` stays out of the loop because it goes through `bytes32`, not `bytes16`.
    for (Bytes* const values : {&ints, &longs, &characters, &vehicles, &mysteryBoxes}) io.bytes16(*values);
    io.bytes32(extra);
  }
};

}  // namespace Network
