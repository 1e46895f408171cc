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

// How far the connection has come.
ENUM(InternetAccessFlags, std::uint8_t, None, DNS = 1, UDP = 2, TCP = 4, TLS = 8, Login = 16)

// The session with the server, as far as every game needs one: it has a gateway found and connected, logs in, keeps the
// server's clock and configurations, and once a frame hands each packet that has come to its handler. A reply that is
// overdue disconnects; the NetworkClient then tries again. Main thread only, where nothing else is said.
class NetworkPacketHandler : public engine::Behaviour, public ConnectionListener {
public:
  // With the ticks of the ping.
  using DPingFinished = std::function<void(std::int64_t ticks)>;
  using DHandlePacket = std::function<void(const Packet&)>;

  struct PacketInfo {
    bool disableReceive = false;  // dropped without a word
    std::int64_t countSent = 0;
    std::int64_t bytesSent = 0;
    std::int64_t countReceived = 0;
    std::int64_t bytesReceived = 0;
    DHandlePacket handlerBefore;  // in place of the session's own handling
    DHandlePacket handlerAfter;
  };

  static constexpr std::int64_t VALID_USERID = 10;  // the lowest id of a real account
  static inline engine::Ref<NetworkPacketHandler> instance;

  NetworkPacketHandler();
  ~NetworkPacketHandler() override;

  // --- the connection

  // Returns at once.
  void startConnecting();
  void startCheckingLoadBalancer();
  void applicationResumed();
  virtual void disconnect();
  // Forgets all that belongs to the connection.
  virtual void reset() = 0;
  // Gives the client its next gateway; false, with an error, when there is none.
  virtual bool setNewServer();

  // Logged in, with the save data of the server received.
  bool canSendPackets() const;
  bool isLoggedIn() const { return canSendPackets() && clientConfigsReceived; }
  // No gateway serves this version any more.
  bool needToUpdate() const { return server_versionLast != 0 && server_versionLast != networkVersion(); }
  void AddInternetAccessFlags(InternetAccessFlags flags);

  std::unique_ptr<GatewayList> gatewayList;  // from the first frame on
  CustomTimeoutList customTimeoutList;
  InternetAccessFlags internetAccessFlags{};
  std::string lastConnectedServerIp;
  std::string isoCountryCode;           // of this device's address, as the server sees it
  std::string firstSeenIsoCountryCode;  // where this user came from first
  std::string userNick;                 // as the server has it
  // When the last connection was begun, and when its save data came.
  std::int64_t ticksStartedConnecting = 0;
  std::int64_t ticksSaveDataReceived = 0;

  // --- of this connection; `reset` forgets it

  std::int16_t server_version = 0;
  std::int64_t userId = 0;      // as the server has confirmed it
  std::int64_t facebookId = 0;  // linked accounts; 0 for none
  std::int64_t googleId = 0;
  bool registeredNow = false;    // the account is new
  bool configLoadedNow = false;  // configurations were asked for
  std::int32_t queuedBytesOnServer = 0;
  std::int64_t pingTotalMillis = 0;
  std::int64_t pingTotalCount = 0;

  // --- sending

  // False when packets cannot be sent; the packet is lost then. Without `flush` it leaves with the next one.
  template <class Record> bool send(const Record& packet, bool flush = true) {
    if (!canSendPackets()) return false;
    packetSent(Record::id, writePacket(m_bdWrite, packet));
    return !flush || flushData();
  }
  // Whatever the login has come to.
  template <class Record> bool sendUnchecked(const Record& packet) {
    packetSent(Record::id, writePacket(m_bdWrite, packet));
    return flushData();
  }
  // False when packets cannot be sent; the callback then never comes. Ticks 0 stand for the present ones; with
  // `checkTicks` the values that are signals are refused.
  bool sendPing(std::int64_t ticks, DPingFinished finished, bool checkTicks);

  // Promo codes, social networks, highscores, personal data.
  SessionServices& services() const { return *services_; }
  PacketInfo& packetInfo(PacketID id) { return packetInfos.at(static_cast<std::size_t>(id)); }
  // For a table of these: the number stands for an id without a name, and blanks fill the line that began at
  // `countStartLine` up to a column.
  static std::string packetIdToName(PacketID id) { return engine::nameOf(id); }
  static void __alignTo(std::size_t numChars, std::string& builder, std::size_t countStartLine);

  // --- the server's clock

  // Since the year 1. Before the server has told its time, the device's.
  std::int64_t getTicksServer() const;
  static std::int32_t GetServerTimeInIntFormatMinusEpoch();
  float elapsedSinceServerTicks(std::int64_t ticks) const;

  // --- what the server has configured and the database keeps

  virtual void ApplyAllClientConfigsNow();
  std::atomic<std::int64_t> clientConfigsWaitingForData = 0;  // bytes

  // --- any thread

  void addMessage(MessageType type, std::int64_t data) override { listMessages.add({type, data}); }
  void addPacket(Connection& connection, Packet packet) override;

  // --- what the game adds

  virtual std::int16_t networkVersion() const = 0;
  virtual std::int64_t getProjectUniqueId() const = 0;
  virtual std::int64_t getMainAccountId() const = 0;
  virtual std::string getMainAccountPass() const = 0;

  void onCreate() override;
  void onDestroy() override;

protected:
  // The session's share of the game's onStart, onFrame and reset.
  void _start();
  void _update();
  void _reset();
  // On the receiving thread of this connection; false when packets cannot be sent.
  bool sendPingThreaded(Connection& connection, std::int64_t ticks, std::int64_t ticksServer);

  virtual bool isNetworkingEnabled() const = 0;
  // Before the session's own handling.
  virtual void handleMessages(const std::vector<Message>& messages) = 0;
  // On the receiving thread; true when that is all there is to do.
  virtual bool HandlePacket_threaded(Connection& connection, const Packet& packet);
  // With userId and userNick set.
  virtual void registerOk(const std::string& password) = 0;
  virtual void loginOk(const PacketLoginClient& packet) = 0;
  virtual void loginFailed_wrongPass(const PacketLoginClient& packet) = 0;
  virtual void serverInMaintenanceMode(const PacketLoginClient& packet) = 0;
  virtual std::string clientConfigTypeToString(ClientConfigs type) const = 0;
  virtual void _applyClientConfig(const Quennet::Database::ClientConfig& row) = 0;
  // Each row once, until the server changes it.
  virtual void ApplyAllClientConfigs();
  virtual void ClientConfigsApplied() {}

  // No packet is handled before the first, and the game sends none before the second.
  std::atomic<bool> encrypted = false;
  std::atomic<bool> saveReceived = false;
  bool clientConfigsRequested = false;
  bool clientConfigsReceived = false;
  bool needToApplyClientConfigs = false;
  // The next gateway that is found is not tried at once, but after the usual time between two tries.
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
  bool updateAnnounced = false;             // since the last list that served this version
  std::int64_t serverTime_ticksServer = 0;  // at the last sample; 0 before the first
  double serverTime_accumulator = 0;        // seconds since then
};

}  // namespace Network

using Network::InternetAccessFlags;
using Network::NetworkPacketHandler;
