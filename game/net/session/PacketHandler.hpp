#pragma once

#include "engine/base/Random.hpp"
#include "game/net/packets/PacketSharedData.hpp"
#include "game/net/session/GhostPack.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/net/session/PacketHandlerEvents.hpp"

#include <limits>

namespace Network {
struct PacketBossPassed;
struct PacketGetBossDifficulty;
struct PacketSaveChange;
struct PacketSaveDataItems;
}  // namespace Network

// The game's session with its server: account, save data, configurations and the recorded runs of other players.
class PacketHandler : public NetworkPacketHandler {
public:
  enum class LateInitBool : std::uint8_t { DonKnowYet, True, False };

  static constexpr std::int16_t NETWORK_VERSION = 25;
  static inline engine::Ref<PacketHandler> instance;

  // Returns false if packets cannot be sent; the packet is then lost.
  bool sendPacket_SaveData(const PacketSaveDataOlvex& packet, bool flush) { return send(packet, flush); }
  bool SendPacket_SharedData(const PacketSharedData& packet, bool flush);
  std::optional<PacketSharedData> lastPacketSharedData;  // the last one that was sent
  // Packets of other games on the same server; this game does not send them.
  bool sendPacket_SaveChanges(const Network::PacketSaveChange& packet, bool flush);
  bool sendPacket_GetBossDifficulty(const Network::PacketGetBossDifficulty& packet, bool flush);
  bool sendPacket_BossPassed(const Network::PacketBossPassed& packet, bool flush);
  bool sendPacket_SaveDataItems(const Network::PacketSaveDataItems& packet, bool flush);

  // Downloads recorded runs for `raceIdsToCheck`; an empty list stands for all races that have too few. Does nothing
  // while a download is running.
  void DownloadGhostDatasNow(std::vector<Network::LocationIdRaceId> raceIdsToCheck);
  bool ghostDataDownloadOngoing = false;
  std::int32_t ghostsDownloadedCount = 0;  // since the last download began

  LateInitBool IsUserFromCountry(std::string_view countryCode) const;
  LateInitBool IsUserFromChina() const { return IsUserFromCountry("CN"); }
  // Returns 1 (no address known yet) to 10 (configurations received).
  std::int32_t connectingToServerProgress() const;
  // Disconnects once the server has received all that was sent, then searches for the best server again. Returns false
  // if packets cannot be sent.
  bool closeConnectionAfterPing();
  void reset() override;

  std::int16_t networkVersion() const override { return NETWORK_VERSION; }
  std::int64_t getProjectUniqueId() const override;
  std::int64_t getMainAccountId() const override;
  std::string getMainAccountPass() const override;

  void onCreate() override;
  void onStart() override;
  void onFrame() override;

protected:
  bool isNetworkingEnabled() const override;
  void handleMessages(const std::vector<Network::Message>& messages) override;
  bool HandlePacket_threaded(Network::Connection& connection, const Network::Packet& packet) override;
  void registerOk(const std::string& password) override;
  void loginOk(const Network::PacketLoginClient&) override;
  void loginFailed_wrongPass(const Network::PacketLoginClient&) override;
  void serverInMaintenanceMode(const Network::PacketLoginClient&) override;
  std::string clientConfigTypeToString(Network::ClientConfigs type) const override;
  void _applyClientConfig(const Quennet::Database::ClientConfig& row) override;
  void ApplyAllClientConfigs() override;
  void ClientConfigsApplied() override;

private:
  void receiveSaveData(const PacketSaveDataOlvex& packet);
  void applySaveData();
  void noteCountry();
  void findAnotherServer();
  void handlePingFinished_closeConnection(std::int64_t ticks);
  bool HandlePacketThreaded_SharedData(const PacketSharedData& packet);
  void AddGhostsFromSharedDataToDatabase(const GhostPack& pack);

  PacketHandlerEvents events;
  Network::Inbox<GhostPack> ghostPacks;
  engine::MersenneTwister threadRandomGenerator;  // gives a run id to downloaded runs without one
  // When a server last announced maintenance, in seconds.
  double lastMaintenance = -std::numeric_limits<double>::infinity();
  bool ghostDatasChecked = false;
  bool waitingForPingCloseConnection = false;
  bool updateNoticeWaits = false;  // until the menu is open
  bool startupDebug_handshakeStarted = false;
  bool startupDebug_firstPacketReceived = false;
};
