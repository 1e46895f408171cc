/*
 * Takes a fresh connection through the version check, an optional registration and the login. The
 * server's answer to the version brings a token; after that the session either logs in with the
 * stored account, or requests a puzzle, solves it and registers first, and both ways meet in
 * sendTryLogin. Replies come in through the session's packet dispatch, while checkPuzzle polls the
 * solver from the session's update. The requests arm timeouts in the session's list, and an
 * overdue reply makes the session disconnect.
 */
#include "game/net/session/GeneralPacketHandlerEvents.hpp"

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/packets/ServicePackets.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/AsyncPuzzleSolver.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/bytes/StringToLongPacker.hpp"

namespace Network {

namespace {

using LoginAction = PacketLoginClient::Action;
using Awaited = CustomTimeout::Reason;

constexpr std::int32_t highestSolution = 60'000;

}  // namespace

GeneralPacketHandlerEvents::GeneralPacketHandlerEvents(NetworkPacketHandler& session) : ph(session) {}
GeneralPacketHandlerEvents::~GeneralPacketHandlerEvents() = default;

// Runs through the session's _reset. A solver left over from an old connection would make the next
// puzzle reply count as a second one and close the new connection.
void GeneralPacketHandlerEvents::reset() {
  sessionToken = 0;
  puzzleSolver = nullptr;
}

// Must follow the session's reset, which would clear the timeout set here. Uses sendUnchecked
// because send refuses packets until the save data has arrived.
void GeneralPacketHandlerEvents::connected() {
  ph.sendUnchecked(PacketVersion{ph.networkVersion(), ph.getProjectUniqueId(), 1});
  ph.customTimeoutList.setCustomTimeout(5, Awaited::WaitNetworkVersionReply);
  ph.lastConnectedServerIp = NetworkClient::instance->getConnectedServerIp();
}

void GeneralPacketHandlerEvents::handlePacket_Version(const PacketVersion& packet) {
  ph.customTimeoutList.clearCustomTimeout(Awaited::WaitNetworkVersionReply);
  ph.server_version = packet.version;
  ph.setServerTime(packet.ticksServer);
  if (packet.version != ph.networkVersion()) return;
  if (packet.sessionToken == 0) return Log::WriteError("ProjectUniqueId incorrect!");
  sessionToken = packet.sessionToken;
  versionCheckOk();
}

// An account id whose password was lost counts as no account, so that the player registers again.
bool GeneralPacketHandlerEvents::hasAccount() const {
  // Real ids start at 10: id 9 fails even with a password, id 10 passes if it has one.
  return ph.getMainAccountId() >= ph.VALID_USERID && !ph.getMainAccountPass().empty();
}

void GeneralPacketHandlerEvents::versionCheckOk() {
  if (hasAccount()) return sendTryLogin();
  ph.sendUnchecked(PacketLoginClient{.action = LoginAction::RequestPuzzle});
  ph.customTimeoutList.setCustomTimeout(5, Awaited::RequestPuzzle);
}

void GeneralPacketHandlerEvents::sendTryLogin() {
  // The meaning of puzzleId depends on the action: here it returns the session token, in
  // TryRegister it holds the solution, and in a failed login the error code.
  ph.sendUnchecked(PacketLoginClient{.action = LoginAction::TryLogin,
      .puzzleId = sessionToken,
      .userId = ph.getMainAccountId(),
      .pass = ph.getMainAccountPass()});
  ph.customTimeoutList.setCustomTimeout(10, Awaited::TryLogin);  // covers the time until the save data has arrived
}

void GeneralPacketHandlerEvents::handlePacket_LoginClient(const PacketLoginClient& packet) {
  switch (packet.action) {
    case LoginAction::RequestPuzzle: return handlePacket_LoginClient_RequestPuzzle(packet);
    case LoginAction::RegisterSuccess: return handlePacket_LoginClient_TryRegister(packet);
    case LoginAction::RegisterFail: return ph.disconnect();
    case LoginAction::LoginSuccess: return handlePacket_LoginClient_TryLogin(packet, true);
    case LoginAction::LoginFail: return handlePacket_LoginClient_TryLogin(packet, false);
    case LoginAction::MaintenanceMode: return ph.serverInMaintenanceMode(packet);
    case LoginAction::DisconnectMultipleLogins:
      Log::WriteError("show popup for user? Multiple logins to same account");
      return forgetAccount(packet);
    default: return;
  }
}

// --- a new account

void GeneralPacketHandlerEvents::handlePacket_LoginClient_RequestPuzzle(const PacketLoginClient& packet) {
  if (puzzleSolver) {
    Log::WriteError("puzzle solver already active");
    puzzleSolver = nullptr;
    return ph.disconnect();
  }
  // From here until TryRegister is sent, no timeout of this class is running, so solving may take
  // longer than the 5 seconds allowed for a reply.
  ph.customTimeoutList.clearCustomTimeout(Awaited::RequestPuzzle);
  const std::string& prefix = SettingsBase::_instance->generalAssetsSettings->network.puzzlePrefix;
  puzzleSolver = std::make_unique<DataUtils::AsyncPuzzleSolver>(
      prefix, std::to_string(packet.puzzleId) + "_", packet.pass, highestSolution);
  puzzleSolver->Start();
}

void GeneralPacketHandlerEvents::checkPuzzle() {
  if (!puzzleSolver || !puzzleSolver->Update()) return;
  ph.registeredNow = true;
  LoginClient_SolverFinished();
}

void GeneralPacketHandlerEvents::LoginClient_SolverFinished() {
  // Taking the solver out of the member destroys it once iters is read, so the next call of
  // checkPuzzle does nothing.
  const std::int32_t solution = std::exchange(puzzleSolver, nullptr)->iters;
  if (solution == 0) {
    Log::WriteError("solving puzzle failed");
    return ph.disconnect();
  }
  // Kept in a member because the server's reply does not bring it back: there, pass holds the
  // user's nick.
  userPassword = DataUtils::randomString(20);
  ph.sendUnchecked(PacketLoginClient{.action = LoginAction::TryRegister, .puzzleId = solution, .pass = userPassword});
  ph.customTimeoutList.setCustomTimeout(5, Awaited::TryRegister);
}

void GeneralPacketHandlerEvents::handlePacket_LoginClient_TryRegister(const PacketLoginClient& packet) {
  ph.customTimeoutList.clearCustomTimeout(Awaited::TryRegister);
  ph.userId = packet.userId;
  ph.userNick = packet.pass;
  // An account that is already stored keeps its id and password, and the login below uses it.
  // Otherwise registerOk must have stored the new one when it returns, since sendTryLogin reads it
  // back through the session's getters.
  if (hasAccount())
    Log::WriteError("why did we register when account existed?");
  else
    ph.registerOk(userPassword);
  sendTryLogin();
}

// --- the answer to the login

void GeneralPacketHandlerEvents::handlePacket_LoginClient_TryLogin(const PacketLoginClient& packet, bool success) {
  if (success) {
    ph.userId = packet.userId;
    ph.facebookId = packet.facebookId;
    ph.googleId = packet.googleId;
    ph.userNick = packet.pass;
    return ph.loginOk(packet);
  }
  const std::string user = std::to_string(packet.userId);
  // Only this error code discards the account. After another code it is kept, and the next
  // connection can log in with it.
  if (packet.puzzleId == PacketLoginClient::wrongPassword) {
    Log::WriteError("login failed. Clearing client login info. UserId " + user);
    return forgetAccount(packet);
  }
  Log::WriteError("login failed. Can try again. Error code " + std::to_string(packet.puzzleId) + " userId " + user);
  ph.disconnect();
}

// The game's handler runs before the reset, which sets userId and other session fields to zero.
// Clearing encrypted also drops the packets that are still waiting in the current batch.
void GeneralPacketHandlerEvents::forgetAccount(const PacketLoginClient& packet) {
  userPassword.clear();
  ph.loginFailed_wrongPass(packet);
  ph.reset();
  ph.disconnect();
}

// --- notices

void GeneralPacketHandlerEvents::handlePacket_InfoValue(const PacketInfoValue& packet) {
  // The values of QueuedDataAdded are signed and add up until QueuedDataDone: 500 and then 200
  // give 700, and a negative value lowers the sum.
  if (packet.infoType == InfoType::QueuedDataDone)
    ph.queuedBytesOnServer = 0;
  else if (packet.infoType == InfoType::QueuedDataAdded)  // the sum may wrap around
    ph.queuedBytesOnServer =
        static_cast<std::int32_t>(std::int64_t{ph.queuedBytesOnServer} + static_cast<std::int32_t>(packet.values));
  else if (packet.infoType == InfoType::GeoIPLookup)
    ph.isoCountryCode = StringToLongPacker::unpack(packet.values);
}

void GeneralPacketHandlerEvents::handlePacket_GDPR(const PacketGDPR& packet) {
  if (packet.requestType == GDPRRequestTypes::ViewData) return;
  if (packet.requestType != GDPRRequestTypes::DeleteData)
    return Log::WriteError("Unknown GDPRRequestTypes " + Tools::numberAndName(packet.requestType));
  if (packet.responseStatus != PacketGDPR::DeleteDataOk && packet.responseStatus != PacketGDPR::DeleteDataError) return;
  // Applies to a failed deletion as well as to a successful one. While onHold is set,
  // checkGatewayList puts off connecting to a gateway that answers.
  NetworkClient::instance->onHold = true;
  ph.disconnect();
  ph.transform().setParent({});
  ph.object().setActive(false);
}

}  // namespace Network
