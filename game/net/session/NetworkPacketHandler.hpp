#pragma once

#include "engine/base/Enum.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/net/connection/ConnectionListener.hpp"
#include "game/net/packets/Packet.hpp"
#include "game/net/packets/WritePacket.hpp"
#include "game/net/session/CustomTimeoutList.hpp"
#include "game/net/session/Inbox.hpp"

#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Quennet::Database {
class ClientConfig;
}

namespace Network {

class GatewayList;
class GeneralPacketHandlerEvents;
class SessionServices;
enum class ClientConfigs : std::int16_t;
struct PacketClientConfigs;
struct PacketLarge;
struct PacketLoginClient;
struct PacketPong;

// The steps towards a login that have succeeded.
ENUM(InternetAccessFlags, std::uint8_t, None, DNS = 1, UDP = 2, TCP = 4, TLS = 8, Login = 16)

// The part of the server session that every game needs: gets a gateway found and connected, logs in, keeps the server's
// clock and configurations, and once per frame passes each received packet to its handler. Disconnects if a reply is
// overdue; NetworkClient then tries again. Main thread only, except where stated.
class NetworkPacketHandler : public engine::Behaviour, public ConnectionListener {
public:
  // Receives the `ticks` of the ping that was answered.
  using DPingFinished = std::function<void(std::int64_t ticks)>;
  using DHandlePacket = std::function<void(const Packet&)>;

  struct PacketInfo {
    bool disableReceive = false;  // received packets are dropped without a log entry
    std::int64_t countSent = 0;
    std::int64_t bytesSent = 0;
    std::int64_t countReceived = 0;
    std::int64_t bytesReceived = 0;
    DHandlePacket handlerBefore;  // if set, replaces the session's own handling
    DHandlePacket handlerAfter;
  };

  static constexpr std::int64_t VALID_USERID = 10;  // the lowest id of a real account
  static inline engine::Ref<NetworkPacketHandler> instance;

  NetworkPacketHandler();
  ~NetworkPacketHandler() override;

  // --- the connection

  // Starts the DNS lookup and returns at once.
  void startConnecting();
  void startCheckingLoadBalancer();
  void applicationResumed();
  virtual void disconnect();
  // Clears all state that belongs to the connection.
  virtual void reset() = 0;
  // Passes the next gateway to the NetworkClient. Returns false and logs an error if there is none.
  virtual bool setNewServer();

  // Returns true after the login, once the server's save data has arrived.
  bool canSendPackets() const;
  bool isLoggedIn() const { return canSendPackets() && clientConfigsReceived; }
  // Returns true if no gateway accepts this version of the game any more.
  bool needToUpdate() const { return server_versionLast != 0 && server_versionLast != networkVersion(); }
  void AddInternetAccessFlags(InternetAccessFlags flags);

  std::unique_ptr<GatewayList> gatewayList;  // created by `_start`
  CustomTimeoutList customTimeoutList;
  InternetAccessFlags internetAccessFlags{};
  std::string lastConnectedServerIp;
  std::string isoCountryCode;           // the country of this device's address, as the server sees it
  std::string firstSeenIsoCountryCode;  // the country in which this user was first seen
  std::string userNick;                 // the name that the server has stored
  // Ticks: when the last connection was started, and when its save data arrived.
  std::int64_t ticksStartedConnecting = 0;
  std::int64_t ticksSaveDataReceived = 0;

  // --- state of this connection, cleared by `reset`

  std::int16_t server_version = 0;
  std::int64_t userId = 0;      // confirmed by the server
  std::int64_t facebookId = 0;  // linked accounts; 0 for none
  std::int64_t googleId = 0;
  bool registeredNow = false;    // the account was created in this connection
  bool configLoadedNow = false;  // configurations were requested in this connection
  std::int32_t queuedBytesOnServer = 0;
  std::int64_t pingTotalMillis = 0;
  std::int64_t pingTotalCount = 0;

  // --- sending

  // Returns false if packets cannot be sent; the packet is then lost. Without `flush` it is sent with the next packet.
  template <class Record> bool send(const Record& packet, bool flush = true) {
    if (!canSendPackets()) return false;
    packetSent(Record::id, writePacket(m_bdWrite, packet));
    return !flush || flushData();
  }
  // Sends the packet even before the login is complete.
  template <class Record> bool sendUnchecked(const Record& packet) {
    packetSent(Record::id, writePacket(m_bdWrite, packet));
    return flushData();
  }
  // Returns false if packets cannot be sent; `finished` is then never called. `ticks` 0 stands for the current time.
  // With `checkTicks`, a value reserved for signals is logged and replaced.
  bool sendPing(std::int64_t ticks, DPingFinished finished, bool checkTicks);

  // Promo codes, social networks, high scores and personal data.
  SessionServices& services() const { return *services_; }
  PacketInfo& packetInfo(PacketID id) { return packetInfos.at(static_cast<std::size_t>(id)); }
  // For a text table of packets. `packetIdToName` returns the number of an id without a name. `__alignTo` appends
  // blanks to the line that began at `countStartLine`, until it has `numChars` characters.
  static std::string packetIdToName(PacketID id) { return engine::nameOf(id); }
  static void __alignTo(std::size_t numChars, std::string& builder, std::size_t countStartLine);

  // --- the server's clock

  // Ticks since the year 1. Until the server has sent its time, this is the device's time.
  std::int64_t getTicksServer() const;
  static std::int32_t GetServerTimeInIntFormatMinusEpoch();
  float elapsedSinceServerTicks(std::int64_t ticks) const;

  // --- configurations from the server, stored in the database

  virtual void ApplyAllClientConfigsNow();
  std::atomic<std::int64_t> clientConfigsWaitingForData = 0;  // bytes still to come

  // --- callable from any thread

  void addMessage(MessageType type, std::int64_t data) override { listMessages.add({type, data}); }
  void addPacket(Connection& connection, Packet packet) override;

  // --- implemented by the game

  virtual std::int16_t networkVersion() const = 0;
  virtual std::int64_t getProjectUniqueId() const = 0;
  virtual std::int64_t getMainAccountId() const = 0;
  virtual std::string getMainAccountPass() const = 0;

  void onCreate() override;
  void onDestroy() override;

protected:
  // The derived class calls these in its `onStart`, `onFrame` and `reset`.
  void _start();
  void _update();
  void _reset();
  // Called on the receiving thread of `connection`. Returns false if packets cannot be sent.
  bool sendPingThreaded(Connection& connection, std::int64_t ticks, std::int64_t ticksServer);

  virtual bool isNetworkingEnabled() const = 0;
  // Called before the session's own handling of the messages.
  virtual void handleMessages(const std::vector<Message>& messages) = 0;
  // Called on the receiving thread. Returns true if the packet needs no further handling.
  virtual bool HandlePacket_threaded(Connection& connection, const Packet& packet);
  // Called after `userId` and `userNick` were set.
  virtual void registerOk(const std::string& password) = 0;
  virtual void loginOk(const PacketLoginClient& packet) = 0;
  virtual void loginFailed_wrongPass(const PacketLoginClient& packet) = 0;
  virtual void serverInMaintenanceMode(const PacketLoginClient& packet) = 0;
  virtual std::string clientConfigTypeToString(ClientConfigs type) const = 0;
  virtual void _applyClientConfig(const Quennet::Database::ClientConfig& row) = 0;
  // Applies each database row once, until the server changes it.
  virtual void ApplyAllClientConfigs();
  virtual void ClientConfigsApplied() {}

  // Packets are handled only while `encrypted` is true; the game can send only once `saveReceived` is true, too.
  std::atomic<bool> encrypted = false;
  std::atomic<bool> saveReceived = false;
  bool clientConfigsRequested = false;
  bool clientConfigsReceived = false;
  bool needToApplyClientConfigs = false;
  // If true, the next gateway found is not tried at once, but after the usual time between two tries.
  bool pausesBeforeConnecting = false;

private:
  friend class GeneralPacketHandlerEvents;
  struct PingWait {
    std::int64_t ticks;
    DPingFinished finished;
  };

  void checkGatewayList();
  void startCheckingNetwork();
  void checkMessages();
  void _handleMessages(const std::vector<Message>& messages);
  void handleMessage(const Message& message);
  void checkPackets();
  void handlePackets(const std::vector<Packet>& packets);
  void dispatch(const Packet& packet);
  bool handlePacket(const Packet& packet);
  void handlePacket_Pong(const PacketPong& pong);
  void handleLargeChunk(Connection& connection, const PacketLarge& chunk);
  void handlePacket_ClientConfigs(const PacketClientConfigs& packet);
  void updateClientConfigs(const PacketClientConfigs& packet);
  void updateClientConfigToDatabase(
      const std::string& configName, std::string data, std::int16_t version, std::int16_t id);
  void applyClientConfig(Quennet::Database::ClientConfig& row);
  void setServerTime(std::int64_t ticksSince1970);
  void packetSent(PacketID id, std::int32_t len);
  bool flushData();

  const std::unique_ptr<GeneralPacketHandlerEvents> generalEvents;
  const std::unique_ptr<SessionServices> services_;
  Inbox<Message> listMessages;
  Inbox<Packet> unhandledPackets;
  std::array<PacketInfo, static_cast<std::size_t>(PacketID::MAX)> packetInfos;
  ByteData m_bdWrite = ByteData::writer(102'400);
  std::vector<PingWait> listPingWaits;
  std::int16_t server_versionLast = 0;
  bool updateAnnounced = false;             // reported since the last list with a gateway for this version
  std::int64_t serverTime_ticksServer = 0;  // the server's ticks when it last sent its time; 0 before that
  double serverTime_accumulator = 0;        // seconds since the server last sent its time
};

}  // namespace Network

using Network::InternetAccessFlags;
using Network::NetworkPacketHandler;
