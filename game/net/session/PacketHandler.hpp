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

// The game's session with its server: its account, its save data, its configurations and the runs of other players.
class PacketHandler : public NetworkPacketHandler {
public:
  enum class LateInitBool : std::uint8_t { DonKnowYet, True, False };

  static constexpr std::int16_t NETWORK_VERSION = 25;
  static inline engine::Ref<PacketHandler> instance;

  // False when packets cannot be sent; the packet is lost then.
  bool sendPacket_SaveData(const PacketSaveDataOlvex& packet, bool flush) { return send(packet, flush); }
  bool SendPacket_SharedData(const PacketSharedData& packet, bool flush);
  std::optional<PacketSharedData> lastPacketSharedData;  // that was sent
  // The server takes these from other games.
  bool sendPacket_SaveChanges(const Network::PacketSaveChange& packet, bool flush);
  bool sendPacket_GetBossDifficulty(const Network::PacketGetBossDifficulty& packet, bool flush);
  bool sendPacket_BossPassed(const Network::PacketBossPassed& packet, bool flush);
  bool sendPacket_SaveDataItems(const Network::PacketSaveDataItems& packet, bool flush);

  // Fills up the pool of runs for these races, without any for all that are short. Nothing while it does so already.
  void DownloadGhostDatasNow(std::vector<Network::LocationIdRaceId> raceIdsToCheck);
  bool ghostDataDownloadOngoing = false;
  std::int32_t ghostsDownloadedCount = 0;  // since the last check began

  LateInitBool IsUserFromCountry(std::string_view countryCode) const;
  LateInitBool IsUserFromChina() const { return IsUserFromCountry("CN"); }
  // From 1, no address, to 10, configured.
  std::int32_t connectingToServerProgress() const;
  // Leaves this server once it has taken all that was sent, and looks for the best one anew.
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
  engine::MersenneTwister threadRandomGenerator;                      // for runs that come without one
  double lastMaintenance = -std::numeric_limits<double>::infinity();  // when a server announced it; seconds
  bool ghostDatasChecked = false;
  bool waitingForPingCloseConnection = false;
  bool updateNoticeWaits = false;  // for the menu
  bool startupDebug_handshakeStarted = false;
  bool startupDebug_firstPacketReceived = false;
};
