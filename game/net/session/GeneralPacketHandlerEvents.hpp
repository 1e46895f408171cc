#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace DataUtils {
class AsyncPuzzleSolver;
}

namespace Network {

class NetworkPacketHandler;
struct PacketGDPR;
struct PacketInfoValue;
struct PacketLoginClient;
struct PacketVersion;

// The login: versions are compared; a player without an account solves a puzzle and gets one; then he logs in. Where it
// stands is told by what was sent last and the time-out that runs.
class GeneralPacketHandlerEvents {
public:
  explicit GeneralPacketHandlerEvents(NetworkPacketHandler& session);
  ~GeneralPacketHandlerEvents();

  void connected();
  void handlePacket_Version(const PacketVersion& packet);
  void handlePacket_LoginClient(const PacketLoginClient& packet);
  // Every frame: registers once it is solved.
  void checkPuzzle();
  void handlePacket_InfoValue(const PacketInfoValue& packet);
  // When the server has deleted the player's data, the game stays away from it until its next start.
  void handlePacket_GDPR(const PacketGDPR& packet);
  void reset();

private:
  bool hasAccount() const;
  void versionCheckOk();
  void sendTryLogin();
  void LoginClient_SolverFinished();
  void handlePacket_LoginClient_RequestPuzzle(const PacketLoginClient& packet);
  void handlePacket_LoginClient_TryRegister(const PacketLoginClient& packet);
  void handlePacket_LoginClient_TryLogin(const PacketLoginClient& packet, bool success);
  void forgetAccount(const PacketLoginClient& packet);

  NetworkPacketHandler& ph;
  std::int64_t sessionToken = 0;
  std::string userPassword;  // made up for the registration
  std::unique_ptr<DataUtils::AsyncPuzzleSolver> puzzleSolver;
};

}  // namespace Network
