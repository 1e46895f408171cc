#pragma once

#include "game/net/packets/PacketSaveDataOlvex.hpp"

#include <cstdint>
#include <optional>
#include <string>

class UserDataBase;

// What the server's word does to the player's save data and account.
class PacketHandlerEvents {
public:
  std::optional<PacketSaveDataOlvex> unhandledSaveData;

  // The copy waits, in place of an earlier one.
  void handlePacket_SaveData(const PacketSaveDataOlvex& packet) { unhandledSaveData = packet; }
  // Takes the waiting copy, and loads and stores it when it is newer and whole. True when it did.
  bool applyPacketSaveData(UserDataBase& userData);
  static PacketSaveDataOlvex generateFullSaveDataDump(UserDataBase& userData);

  // The progress goes along: account, selection and save data are stored as one.
  static void changeAccount(std::int64_t accountId, std::string name, std::string password);
};
