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
  engine::Asset<engine::Texture> icon;  // for its user to load

  std::string ToString() const { return someAccountId + " " + name; }
  // In the data folder; empty for an id with more than letters, digits, "-" and "_".
  std::string getIconSavePath() const;
};

// What the server offers besides the game's own traffic. Senders give false when nothing was sent. Of claims, social
// logins and resolutions one each may be pending, until its reply or the end of the connection.
class SessionServices {
public:
  using DHandleSomeLogin = std::function<void(const PacketSomeLogin&)>;

  explicit SessionServices(NetworkPacketHandler& session_) : session(session_) {}

  // The reply goes to the session's handlerAfter of ClaimPromoCode; PromoCode reads its rewards.
  bool canTryToClaimPromoCode() const;
  bool tryClaimPromoCode(const std::string& code);

  bool sendSomeLogin(SoMeNetworks network, const std::string& idToken, DHandleSomeLogin handler);
  // Asks for the accounts behind these ids, again and again while the server is busy. One packet holds 127 of them.
  void resolveSomeIds(SoMeNetworks network, const std::vector<std::string>& listIds);
  // 0 until it is resolved. Only one network has such ids.
  std::int64_t getDatabaseIdOfSomeAccout(SoMeNetworks network, const std::string& someId) const;
  bool isSomeAccountResolved(SoMeNetworks network, const std::string& someId) const;
  // By the id of the account; none for a stranger.
  const SomeFriend* getFriend(std::int64_t accountId, SoMeNetworks network) const;
  std::optional<std::vector<SomeFriend>> listFacebookFriends;  // for the game to load

  // Friends whose accounts are not known are resolved first, where that is allowed.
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
  float someIdResolveCooldown = 0;  // seconds until it is sent
  float countSomeIdResolveRateLimits = 0;
  bool wantToGetFriendHighscores = false;
  std::map<std::string, std::int64_t> dictFacebookIdToDatabaseId;
  std::map<std::int64_t, std::string> dictDatabaseIdToFacebookId;
};

}  // namespace Network
