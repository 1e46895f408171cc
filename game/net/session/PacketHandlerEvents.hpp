#pragma once

#include "game/net/packets/PacketSaveDataOlvex.hpp"

#include <cstdint>
#include <optional>
#include <string>

class UserDataBase;

// Applies what the server sends to the player's save data and account.
class PacketHandlerEvents {
public:
  std::optional<PacketSaveDataOlvex> unhandledSaveData;

  // Keeps `packet` until `applyPacketSaveData` is called. It replaces an earlier one.
  void handlePacket_SaveData(const PacketSaveDataOlvex& packet) { unhandledSaveData = packet; }
  // Takes the waiting save data. If it is newer and undamaged, loads and stores it, and returns true. Refuses it while
  // the stored save data are unread.
  bool applyPacketSaveData(UserDataBase& userData);
  static PacketSaveDataOlvex generateFullSaveDataDump(UserDataBase& userData);

  // Stores the account, the selected account and the save data in one transaction.
  static void changeAccount(std::int64_t accountId, std::string name, std::string password);
};
