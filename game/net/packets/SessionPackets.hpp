#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <string>
#include <vector>

// The packets of every connection: clock, login and configurations. Ticks are 100 ns; the server counts them from 1970.
namespace Network {

struct PacketPing {
  static constexpr PacketID id = PacketID::Ping;
  // Lower values of `ticks` are signals, not times.
  static constexpr std::int64_t PacketPingValidTicksMin = 10'000'000;
  static constexpr std::int64_t PingTicks_sendMoreLargePacketData = 1;
  static constexpr std::int64_t PingTicks_closeConnection = 2;

  std::int64_t ticks = 0;  // the client's time; the pong repeats it
  std::int64_t ticksServer = 0;

  void format(auto& io) { io(ticks, ticksServer); }
};

struct PacketPong : PacketPing {
  static constexpr PacketID id = PacketID::Pong;
};

struct PacketVersion {
  static constexpr PacketID id = PacketID::Version;

  std::int16_t version = 0;
  std::int64_t ticksServer = 0;   // the client sends the project's identifier here
  std::int64_t sessionToken = 0;  // the client sends 1; the server answers 0 if it refuses the identifier

  void format(auto& io) { io(version, ticksServer, sessionToken); }
};

struct PacketLoginClient {
  static constexpr PacketID id = PacketID::LoginClient;
  enum class Action : std::int8_t {
    RequestPuzzle = 1,
    TryRegister,
    TryLogin,
    ChangeNick,
    RegisterFail = 9,
    RegisterSuccess,
    LoginSuccess,
    LoginFail,
    DisconnectMultipleLogins,
    MaintenanceMode
  };
  static constexpr std::int64_t wrongPassword = 8;  // a value of `puzzleId` in LoginFail

  Action action{};
  std::int64_t puzzleId = 0;  // depends on `action`: the puzzle, its solution, the session token, or why a login failed
  std::int64_t userId = 0;
  std::int64_t googleId = 0;  // linked accounts
  std::int64_t facebookId = 0;
  std::string pass;  // depends on `action`: the puzzle's challenge, the password, or the display name

  void format(auto& io) {
    io(action, puzzleId, userId, googleId, facebookId);
    io.text16(pass);
  }
};

enum class InfoType : std::int16_t { AddHighscore = 6, GeoIPLookup = 8, QueuedDataAdded = 12, QueuedDataDone };

struct PacketInfoValue {
  static constexpr PacketID id = PacketID::InfoValue;

  InfoType infoType{};
  std::int64_t values = 0;

  void format(auto& io) { io(infoType, values); }
};

// The database stores each configuration under the name of its type.
// clang-format off
ENUM(ClientConfigs, std::int16_t,
     None, Translations, BossValues, ServerSettingChanges, IntValues, DailyEvents, SpecialEvents, GeneralConfigs, MAX)
// clang-format on

// Goes back and forth: the server lists what it has, the client requests what it wants, the server sends the content.
struct PacketClientConfigs {
  static constexpr PacketID id = PacketID::ClientConfigs;
  struct ClientConfig {
    std::int16_t version = 0;
    std::int16_t _id = 0;
    ClientConfigs configType{};
    Bytes _data;

    void format(auto& io) {
      io(version, _id, configType);
      io.bytes32(_data);
    }
  };

  std::vector<ClientConfig> configs;

  void format(auto& io) { io.list8(configs); }
};

// One chunk of a large transfer. The chunks of a transfer, joined, are a sequence of ordinary frames.
struct PacketLarge {
  static constexpr PacketID id = PacketID::Large;

  std::int32_t dataRemaining = 0;  // bytes that follow after this chunk
  Bytes _data;

  void format(auto& io) {
    io(dataRemaining);
    io.bytes32(_data);
  }
};

}  // namespace Network
