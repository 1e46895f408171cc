#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteData.hpp"

#include <string>
#include <vector>

// Promo codes, social networks, high scores and personal data.
namespace Network {

ENUM(SoMeNetworks, std::int8_t, None, Quennet, Facebook, GooglePlay)
ENUM(PacketHandledStatus, std::int8_t, None, Ok, RateLimited = 11)
ENUM(GDPRRequestTypes, std::int32_t, None, DeleteData, ViewData)

// Call this before a list is read. If the count that comes next in `data` needs more bytes than the frame has left, it
// logs an error and marks `data` as invalid. `countSize` and `recordSize` are in bytes.
void checkComingCount(ByteData& data, std::int32_t countSize, std::int32_t recordSize);

struct PacketClaimPromoCode {
  static constexpr PacketID id = PacketID::ClaimPromoCode;

  std::int32_t result = 0;
  std::int32_t waitSeconds = 0;  // before the next claim
  std::string code;
  std::string rewards;  // the text that PromoCode reads

  void format(auto& io) {
    io(result, waitSeconds);
    io.text16(code);
    io.text16(rewards);
  }
};

struct PacketSomeLogin {
  static constexpr PacketID id = PacketID::SomeLogin;

  SoMeNetworks someNetwork{};
  std::int8_t statusCode = 0;
  Bytes token;
  std::string newPass;  // for the account that the server may create
  std::int64_t newAccRowid = 0;

  void format(auto& io) {
    io(someNetwork, statusCode);
    io.bytes16(token);
    io.text16(newPass);
    io(newAccRowid);
  }
};

struct PacketResolveSomeId {
  static constexpr PacketID id = PacketID::ResolveSomeId;
  struct Account {
    std::int64_t userId = 0;
    std::int16_t offsetSomeId = 0;  // in `someIds`
    std::int8_t someIdLen = 0;

    void format(auto& io) { io(userId, offsetSomeId, someIdLen); }
  };

  SoMeNetworks someNetwork{};
  PacketHandledStatus status{};
  std::vector<Account> accounts;
  Bytes someIds;  // in UTF-8, without separators

  void format(auto& io) {
    io(someNetwork, status);
    io.list8(accounts);
    io.bytes16(someIds);
  }
};

struct PacketGetHighscores {
  static constexpr PacketID id = PacketID::GetHighscores;
  struct Highscore {
    static constexpr std::int32_t size = 21;
    std::int64_t userId = 0;
    std::int32_t score = 0;
    std::int32_t rank = 0;
    std::int32_t offsetNick = 0;  // in `nicks`
    std::int8_t nickLen = 0;

    void format(auto& io) { io(userId, score, rank, offsetNick, nickLen); }
  };

  std::int32_t offset = 0;
  std::int32_t count = 0;
  // One more player, at any rank.
  std::int64_t extraUserId = 0;
  std::int32_t extraRank = 0;
  std::int32_t extraScore = 0;
  std::string extraName;
  std::vector<Highscore> highscores;
  Bytes nicks;
  std::int8_t status = 0;
  bool friendsOnly = false;

  template <class Io> void format(Io& io) {
    io(offset, count, extraUserId, extraRank, extraScore);
    io.text8(extraName);
    if constexpr (Io::reading) checkComingCount(io.data, 4, Highscore::size);
    io.list32(highscores);
    io.bytes32(nicks);
    io(status, friendsOnly);
  }
};

struct PacketGDPR {
  static constexpr PacketID id = PacketID::GDPRRequest;
  static constexpr std::int32_t DeleteDataOk = 1, DeleteDataError = 2;  // values of `responseStatus`
  static constexpr std::int32_t unpackedSizeof_DataField = 8;           // bytes, without `rawData`
  struct DataField {
    std::int32_t fieldType = 0;
    Bytes rawData;

    void format(auto& io) {
      io(fieldType);
      io.bytes32(rawData);
    }
  };

  GDPRRequestTypes requestType{};
  std::int32_t responseStatus = 0;
  std::int64_t userId = 0;
  std::string text;
  std::vector<DataField> dataFields;

  template <class Io> void format(Io& io) {
    io(requestType, responseStatus, userId);
    io.text16(text);
    if constexpr (Io::reading) checkComingCount(io.data, 2, unpackedSizeof_DataField);
    io.list16(dataFields);
  }
};

}  // namespace Network
