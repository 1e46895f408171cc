#pragma once

#include "game/net/session/NetworkPacketHandler.hpp"

struct PacketSaveDataOlvex;
struct PacketSharedData;

// The game's session with its server.
class PacketHandler : public NetworkPacketHandler {
public:
  static inline engine::Ref<PacketHandler> instance;

  std::string firstSeenIsoCountryCode;  // where this user came from first
  bool registeredNow = false;           // the server made a new account in this connection
  bool configLoadedNow = false;         // client configurations came in this connection
  // Accounts that are linked; 0 for none.
  std::int64_t socialPlatformId = 0;
  std::int64_t platformAccountId = 0;
  // When connecting began, and when the save data came.
  std::int64_t ticksStartedConnecting = 0;
  std::int64_t ticksSaveDataReceived = 0;

  // False when packets cannot be sent; the packet is lost then.
  bool sendPacket_SaveData(PacketSaveDataOlvex& packet, bool flush);
  bool SendPacket_SharedData(PacketSharedData& packet, bool flush);

  void onCreate() override;
};
