#pragma once

#include "engine/content/Asset.hpp"
#include "game/net/packets/ServicePackets.hpp"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Texture;
}

namespace Network {

class NetworkPacketHandler;

// A friend in a social network.
struct SomeFriend {
  std::string someAccountId;
  std::string name;
  std::string imageUrl;
  engine::Asset<engine::Texture> icon;  // loaded by whoever shows it

  std::string ToString() const { return someAccountId + " " + name; }
  // The path of the icon in the data folder. Empty if the id contains anything but letters, digits, "-" and "_".
  std::string getIconSavePath() const;
};

// Services of the server beside the game's own traffic. The sending functions return false if nothing was sent. One
// claim, one social login and one resolution of ids may be pending at a time, until the reply or the end of the
// connection.
class SessionServices {
public:
  using DHandleSomeLogin = std::function<void(const PacketSomeLogin&)>;

  explicit SessionServices(NetworkPacketHandler& session_) : session(session_) {}

  // The reply goes to the session's `handlerAfter` of ClaimPromoCode; PromoCode reads the rewards in it.
  bool canTryToClaimPromoCode() const;
  bool tryClaimPromoCode(const std::string& code);

  bool sendSomeLogin(SoMeNetworks network, const std::string& idToken, DHandleSomeLogin handler);
  // Requests the accounts that belong to the first 127 of `listIds`, and repeats that while the server is busy.
  void resolveSomeIds(SoMeNetworks network, const std::vector<std::string>& listIds);
  // Returns 0 until the id is resolved. Only one of the networks is supported.
  std::int64_t getDatabaseIdOfSomeAccout(SoMeNetworks network, const std::string& someId) const;
  bool isSomeAccountResolved(SoMeNetworks network, const std::string& someId) const;
  // Finds a friend by the id of the account; null if there is none.
  const SomeFriend* getFriend(std::int64_t accountId, SoMeNetworks network) const;
  std::optional<std::vector<SomeFriend>> listFacebookFriends;  // the game must fill this

  // With `allowSomeIdResolve`, first resolves the friends whose accounts are unknown.
  bool sendGetHighscores(bool friendsOnly, bool allowSomeIdResolve);
  bool sendAddHighscore(std::int64_t score);
  bool sendChangeNick(const std::string& newNick);
  bool sendGDPRRequest(const PacketGDPR& packet);

  // --- for the session

  void checkSomeIdResolve(float elapsed);
  void handlePacket_ClaimPromoCode();
  void handlePacket_SomeLogin(const PacketSomeLogin& packet);
  void handlePacket_ResolveSomeId(const PacketResolveSomeId& packet);
  void handlePacketAfter_ResolveSomeIds();
  void reset();

private:
  void takeResolvedIds(const PacketResolveSomeId& packet);
  void endResolution();

  NetworkPacketHandler& session;
  bool _waitingForClaimPromoCode = false;
  std::optional<SoMeNetworks> currentSomeLogin;
  DHandleSomeLogin currentSomeLoginHandler;

  std::optional<PacketResolveSomeId> waitSomeIdResolve;
  float someIdResolveCooldown = 0;  // seconds until the request is sent
  float countSomeIdResolveRateLimits = 0;
  bool wantToGetFriendHighscores = false;
  std::map<std::string, std::int64_t> dictFacebookIdToDatabaseId;
  std::map<std::int64_t, std::string> dictDatabaseIdToFacebookId;
};

}  // namespace Network
