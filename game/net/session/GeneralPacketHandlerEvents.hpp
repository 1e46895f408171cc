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

// The login: compares the versions, lets a player without an account solve a puzzle and register, then logs in. There
// is no state variable: the current step follows from the last packet sent and the running timeout.
class GeneralPacketHandlerEvents {
public:
  explicit GeneralPacketHandlerEvents(NetworkPacketHandler& session);
  ~GeneralPacketHandlerEvents();

  void connected();
  void handlePacket_Version(const PacketVersion& packet);
  void handlePacket_LoginClient(const PacketLoginClient& packet);
  // Called each frame. Registers the player once the puzzle is solved.
  void checkPuzzle();
  void handlePacket_InfoValue(const PacketInfoValue& packet);
  // When the server has answered a request to delete the player's data, ends all networking until the next start.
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
  std::string userPassword;  // generated for the registration
  std::unique_ptr<DataUtils::AsyncPuzzleSolver> puzzleSolver;
};

}  // namespace Network
