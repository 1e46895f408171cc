/*
 * Runs the session's work for each frame and holds its connection state. Other threads leave
 * messages and packets in two inboxes; _update empties them on the main thread, messages first, so
 * that an Encrypted message has set up the session before its packets are dispatched. Gateway
 * events lead to a connection, and the version and login packets go on to
 * GeneralPacketHandlerEvents. The encrypted flag gates the dispatch: once disconnect or a reset
 * clears it, the remaining packets are dropped.
 */
#include "game/net/session/NetworkPacketHandler.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/discovery/GatewayList.hpp"
#include "game/net/packets/ServicePackets.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/net/session/GeneralPacketHandlerEvents.hpp"
#include "game/net/session/SessionServices.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

COMPONENT(NetworkPacketHandler, engine::Behaviour);

namespace Network {

NetworkPacketHandler::NetworkPacketHandler()
    : generalEvents(std::make_unique<GeneralPacketHandlerEvents>(*this)),
      services_(std::make_unique<SessionServices>(*this)) {}

NetworkPacketHandler::~NetworkPacketHandler() = default;

void NetworkPacketHandler::onCreate() {
  instance = this;
  packetInfo(PacketID::ResolveSomeId).handlerAfter = [this](const Packet&) {
    services_->handlePacketAfter_ResolveSomeIds();
  };
}

void NetworkPacketHandler::_start() {
  const FeatureOnOffAssetBase& features = *SettingsBase::_instance->featuresAssetBase;
  const GeneralAssetsSettings& settings = *SettingsBase::_instance->generalAssetsSettings;
  const NetworkSettings& network = settings.network;
  NetworkClient& client = *NetworkClient::instance;
  // An empty host or a zero port keeps the client's own value. Both must be settled before the
  // setup below copies them.
  if (!network.host.empty()) client.hostDNS = network.host;
  if (network.port != 0) client.hostGamePort = network.port;
  client.pinnedCertificates = engine::Certificate::fromPem(network.certificates);

  const GatewayList::Setup setup{.networkVersion = networkVersion(),
      .originalDns = features.officeServerTest ? settings.officeTestServerDns : client.hostDNS,
      .port = client.hostGamePort,
      .replyKey = network.replyKey,
      .gatewaySuffix = network.gatewaySuffix,
      .applicationVersion = engine::Application::instance().settings().version};
  gatewayList = std::make_unique<GatewayList>(setup, client, *this);
  if (features.officeServerTest) {
    Log::WriteWarning(classInfo().name, "local office server test");
    gatewayList->listAlternateUdpPorts = {123};
  }
  if (features.lanNetworking) Log::WriteWarning(classInfo().name, "lan networking");
}

void NetworkPacketHandler::_update() {
  const float elapsed = engine::Time::unscaledFrameTime();
  serverTime_accumulator += elapsed;
  checkGatewayList();
  checkMessages();
  // Comes after checkMessages, so that news of more data in this frame can restart the
  // configuration timeout before the elapsed time is taken off.
  if (customTimeoutList.checkForTimeouts(elapsed)) disconnect();
  generalEvents->checkPuzzle();
  services_->checkSomeIdResolve(elapsed);
  checkPackets();
}

void NetworkPacketHandler::onDestroy() {
  if (NetworkClient::instance) NetworkClient::instance->endThreads();
  gatewayList = nullptr;
}

// --- the connection

void NetworkPacketHandler::startConnecting() { gatewayList->startDnsLookup(gatewayList->getHostDns(), false); }

// Setting server_versionLast to 0 makes needToUpdate return false until the new check reports that
// an update is required.
void NetworkPacketHandler::startCheckingLoadBalancer() {
  gatewayList->startCheckingLoadBalancer();
  server_versionLast = 0;
}

void NetworkPacketHandler::applicationResumed() {
  gatewayList->applicationResumed();
  startCheckingLoadBalancer();
}

void NetworkPacketHandler::checkGatewayList() {
  using enum GatewayList::Events;
  const bool onHold = NetworkClient::instance->onHold;
  gatewayList->Update(MainBase::unscaledDeltaTimeMillis, onHold);
  // Takes the events out before the loop, since a branch below adds to the list. The iteration
  // stays valid, and the added event is seen in the next frame.
  for (const GatewayList::Events event : std::exchange(gatewayList->listEvents, {})) {
    if (event == DnsAnswered) {
      AddInternetAccessFlags(InternetAccessFlags::DNS);
    } else if (event == FirstPingReceived) {
      // While on hold, the event goes back to the list in each frame, so connecting starts by
      // itself when the hold ends.
      onHold ? gatewayList->listEvents.push_back(event) : startCheckingNetwork();
    } else if (event == LoadBalancerDone) {
      updateAnnounced = false;
    } else if (event == UpdateRequired) {
      // One above the own version is enough to make needToUpdate return true: version 7 stores 8.
      server_versionLast = static_cast<std::int16_t>(networkVersion() + 1);
      // Reports this only once: a client that has lost its server asks for the list again every few seconds.
      if (!std::exchange(updateAnnounced, true)) addMessage(MessageType::UpdateRequired, server_versionLast);
    }
  }
}

void NetworkPacketHandler::startCheckingNetwork() {
  NetworkClient& client = *NetworkClient::instance;
  if (std::exchange(client.checkingNetworkStatus, true)) return;
  // With pausesBeforeConnecting set, the waiting time starts from zero and no try is made here.
  // The flag is used up by this one call.
  client.timeSinceLastConnectTry = 0;
  if (!std::exchange(pausesBeforeConnecting, false)) client.tryConnecting();
}

bool NetworkPacketHandler::setNewServer() {
  GatewayPtr gateway = gatewayList->getNextGateway(networkVersion());
  if (!gateway) {
    NetworkClient::instance->forgetTries();
    if (!gatewayList->connection()) startCheckingLoadBalancer();
    gateway = gatewayList->getNextGateway(networkVersion());
  }
  if (!gateway) {
    Log::WriteError("no gateway found");
    return false;
  }
  NetworkClient::instance->setNewServer(gateway->ip4, gateway->port4, gateway->ip6, gateway->port6);
  return true;
}

void NetworkPacketHandler::disconnect() {
  // Stops dispatch and sending at once, while the other state stays until reset. Packets still
  // queued are then ignored when the Disconnected message is handled. If the server closes the
  // connection, the flag is still true and its last packets are handled.
  encrypted = false;
  if (NetworkClient::instance) NetworkClient::instance->shutdownSocket();
}

// The server's clock is left alone, so getTicksServer keeps running across a reconnect.
void NetworkPacketHandler::_reset() {
  encrypted = saveReceived = false;
  registeredNow = configLoadedNow = clientConfigsRequested = clientConfigsReceived = false;
  server_version = 0;
  userId = facebookId = googleId = 0;
  pingTotalMillis = pingTotalCount = 0;
  queuedBytesOnServer = 0;
  // Packets written without a flush must not go out on the next connection.
  m_bdWrite.m_data->Clear();
  customTimeoutList.Clear();
  listPingWaits.clear();
  unhandledPackets.takeAll();
  generalEvents->reset();
  services_->reset();
  if (NetworkClient::instance) NetworkClient::instance->forgetTries();
  if (gatewayList) gatewayList->forgetTriedGateways();
}

bool NetworkPacketHandler::canSendPackets() const {
  return saveReceived && encrypted && NetworkClient::instance && NetworkClient::instance->connected;
}

void NetworkPacketHandler::AddInternetAccessFlags(InternetAccessFlags flags) {
  internetAccessFlags = Tools::flagSet(internetAccessFlags, flags);
  SettingsBase::_instance->GotInternetAccess(engine::toInt(flags), engine::toInt(internetAccessFlags));
}

// --- messages

void NetworkPacketHandler::checkMessages() {
  const std::vector<Message> messages = listMessages.takeAll();
  if (messages.empty()) return;
  // The game sees the whole batch before the session handles its first message, so at Disconnected
  // it can still read the state that reset clears.
  handleMessages(messages);
  _handleMessages(messages);
}

void NetworkPacketHandler::_handleMessages(const std::vector<Message>& messages) {
  for (const Message& message : messages) handleMessage(message);
}

void NetworkPacketHandler::handleMessage(const Message& message) {
  switch (message.myType) {
    case MessageType::Encrypted:
      gatewayList->stopCheckingLoadBalancer();
      // The reset must come first: it clears encrypted and the timeouts, whereas connected sends
      // the version and sets the first timeout.
      reset();
      encrypted = true;
      generalEvents->connected();
      ticksStartedConnecting = message.data;
      return AddInternetAccessFlags(InternetAccessFlags::TLS);
    case MessageType::Disconnected:
      checkPackets();  // the server's last packets may tell why it has closed
      return reset();
    case MessageType::Ping:
      ++pingTotalCount;
      // Ticks are 100 nanoseconds long, so 250,000 of them count as 25 milliseconds. A negative
      // value counts as 0.
      pingTotalMillis += std::clamp<std::int64_t>(message.data / 10'000, 0, INT32_MAX);
      [[fallthrough]];
    case MessageType::ConnectOkStartHandshake:
    case MessageType::TcpReply: return AddInternetAccessFlags(InternetAccessFlags::TCP);
    case MessageType::UdpReply: return AddInternetAccessFlags(InternetAccessFlags::UDP);
    case MessageType::WaitingForMoreData:
      if (customTimeoutList.restart(CustomTimeout::Reason::RequestClientConfigs))
        clientConfigsWaitingForData = message.data;
      return;
    default: return;
  }
}

// --- packets

void NetworkPacketHandler::addPacket(Connection& connection, Packet packet) {
  if (!HandlePacket_threaded(connection, packet)) unhandledPackets.add(std::move(packet));
}

bool NetworkPacketHandler::HandlePacket_threaded(Connection& connection, const Packet& packet) {
  // An override must pass Large packets on to this method, otherwise they would be queued for the
  // main thread and end as unhandled in handlePacket.
  if (packet.m_id != PacketID::Large) return false;
  handleLargeChunk(connection, packet.as<PacketLarge>());
  return true;
}

// The server sends the next chunk when this one is acknowledged. Each time that the configurations have timed out adds
// a pause after what the connection sends, which gives a slow line more time between the chunks.
void NetworkPacketHandler::handleLargeChunk(Connection& connection, const PacketLarge& chunk) {
  const bool isLast = chunk.dataRemaining <= 0;
  if (isLast) {
    // A complete transfer clears both the pause and the count of timeouts, so the next one starts
    // without a pause.
    connection.sleepAfterSend = customTimeoutList.requestClientConfigsDisconnections = 0;
  } else {
    // Set only while no chunks are being joined yet: 3 timeouts give 300, and 10 or more give
    // 1000.
    if (!connection.isJoining())
      connection.sleepAfterSend = 100 * std::min(customTimeoutList.requestClientConfigsDisconnections.load(), 10);
    sendPingThreaded(connection, PacketPing::PingTicks_sendMoreLargePacketData, 10'240);
    // Each further chunk restarts the timeout, so it limits the gap between chunks and not the
    // whole transfer.
    if (customTimeoutList.restart(CustomTimeout::Reason::RequestClientConfigs))
      clientConfigsWaitingForData = chunk.dataRemaining;
  }
  connection.joinChunk(*chunk._data, isLast);
}

void NetworkPacketHandler::checkPackets() { handlePackets(unhandledPackets.takeAll()); }

void NetworkPacketHandler::handlePackets(const std::vector<Packet>& packets) {
  // The flag is tested for each packet, because a handler may disconnect or reset; the rest of the
  // batch is then dropped.
  for (const Packet& packet : packets)
    if (encrypted) dispatch(packet);
}

void NetworkPacketHandler::dispatch(const Packet& packet) {
  if (packet.m_id <= PacketID::None || packet.m_id >= PacketID::MAX)
    return Log::WriteError("unknown packet " + Tools::numberAndName(packet.m_id));
  PacketInfo& info = packetInfo(packet.m_id);
  if (info.disableReceive) return;
  ++info.countReceived;
  info.bytesReceived += packet.m_len;

  if (info.handlerBefore) info.handlerBefore(packet);
  // A handlerBefore skips handlePacket entirely, while a handlerAfter runs in either case. The
  // error is logged only if neither is set and handlePacket returns false.
  const bool handled = info.handlerBefore || handlePacket(packet);
  if (info.handlerAfter)
    info.handlerAfter(packet);
  else if (!handled)
    Log::WriteError("packet not handled " + Tools::numberAndName(packet.m_id));
}

// Returns false if the game's `handlerAfter` must handle the packet.
bool NetworkPacketHandler::handlePacket(const Packet& packet) {
  using enum PacketID;
  switch (packet.m_id) {
    case Pong: handlePacket_Pong(packet.as<PacketPong>()); return true;
    case Version: generalEvents->handlePacket_Version(packet.as<PacketVersion>()); return true;
    case LoginClient: generalEvents->handlePacket_LoginClient(packet.as<PacketLoginClient>()); return true;
    case InfoValue: generalEvents->handlePacket_InfoValue(packet.as<PacketInfoValue>()); return true;
    case ClientConfigs: handlePacket_ClientConfigs(packet.as<PacketClientConfigs>()); return true;
    case SomeLogin: services_->handlePacket_SomeLogin(packet.as<PacketSomeLogin>()); return true;
    case ClaimPromoCode: services_->handlePacket_ClaimPromoCode(); return false;
    case ResolveSomeId: services_->handlePacket_ResolveSomeId(packet.as<PacketResolveSomeId>()); return false;
    case GDPRRequest: generalEvents->handlePacket_GDPR(packet.as<PacketGDPR>()); return false;
    // These are listed so that they do not reach the default branch with its error; the game has
    // to handle them.
    case Ping:
    case SaveData:
    case GetBossDifficultyReply:
    case SaveDataTarsk:
    case GetHighscores:
    case SharedData: return false;
    default: Log::WriteError("unhandled packet " + std::to_string(engine::toInt(packet.m_id))); return false;
  }
}

void NetworkPacketHandler::packetSent(PacketID id, std::int32_t len) {
  PacketInfo& info = packetInfo(id);
  ++info.countSent;
  info.bytesSent += len;
}

void NetworkPacketHandler::__alignTo(std::size_t numChars, std::string& builder, std::size_t countStartLine) {
  builder.resize(std::max(builder.size(), countStartLine + numChars), ' ');
}

bool NetworkPacketHandler::flushData() {
  // Sends all packets gathered so far. The buffer is emptied even after a failure, so lost packets
  // are not repeated.
  const bool sent = NetworkClient::instance->sendData(m_bdWrite.m_data->written());
  m_bdWrite.m_data->Clear();
  return sent;
}

// --- pings and the clock

bool NetworkPacketHandler::sendPing(std::int64_t ticks, DPingFinished finished, bool checkTicks) {
  if (!canSendPackets()) return false;
  if (ticks == 0) ticks = Tools::getTicks();
  if (checkTicks && ticks < PacketPing::PacketPingValidTicksMin) {
    Log::WriteError("reserved ticks value used " + std::to_string(ticks));
    ticks = PacketPing::PacketPingValidTicksMin;
  }
  if (finished) listPingWaits.push_back({ticks, std::move(finished)});
  send(PacketPing{ticks});
  return true;
}

bool NetworkPacketHandler::sendPingThreaded(Connection& connection, std::int64_t ticks, std::int64_t ticksServer) {
  if (!encrypted || !saveReceived) return false;
  // Uses a buffer of its own, since m_bdWrite belongs to the main thread. These pings do not
  // appear in the packet counts.
  ByteData frame = ByteData::writer(32);
  writePacket(frame, PacketPing{ticks, ticksServer});
  return connection.sendData(frame.m_data->written());
}

void NetworkPacketHandler::handlePacket_Pong(const PacketPong& pong) {
  setServerTime(pong.ticksServer);
  // Removes the callbacks from the list before calling them: a callback may send another ping or call `reset`.
  std::vector<DPingFinished> newestFirst;
  // One answer settles all waits with the same ticks. Inserting at the front reverses them: waits
  // added as A, B, C are called as C, B, A.
  std::erase_if(listPingWaits, [&](const PingWait& wait) {
    if (wait.ticks == pong.ticks) newestFirst.insert(newestFirst.begin(), wait.finished);
    return wait.ticks == pong.ticks;
  });
  for (const DPingFinished& finished : newestFirst) finished(pong.ticks);
}

void NetworkPacketHandler::setServerTime(std::int64_t ticksSince1970) {
  // The limit is about 4.6e18. Together with the ticks from the year 1 to 1970, about 6.2e17, the
  // sum stays below the 64-bit maximum of 9.2e18 even for a nonsensical time.
  constexpr std::int64_t farBeyondAnyDate = std::int64_t{1} << 62;
  serverTime_ticksServer = Tools::TicksEpoch + std::clamp(ticksSince1970, -farBeyondAnyDate, farBeyondAnyDate);
  serverTime_accumulator = 0;
}

std::int64_t NetworkPacketHandler::getTicksServer() const {
  if (serverTime_ticksServer != 0)
    return serverTime_ticksServer + static_cast<std::int64_t>(serverTime_accumulator * DateTime::ticksPerSecond);
  if (isNetworkingEnabled()) Log::WriteError("getTicksServer() called too early");
  return Tools::getTicks();
}

std::int32_t NetworkPacketHandler::GetServerTimeInIntFormatMinusEpoch() {
  return Tools::secondsSinceEpoch({instance->getTicksServer()});
}

float NetworkPacketHandler::elapsedSinceServerTicks(std::int64_t ticks) const {
  // Divides as an integer first, because a float cannot hold large tick values exactly: 25,004,000
  // ticks become 2500 milliseconds and then 2.5 seconds. A time in the future gives a negative
  // result.
  return static_cast<float>((getTicksServer() - ticks) / 10'000) / 1000;
}

}  // namespace Network
