#include "game/net/session/SessionServices.hpp"

#include "game/framework/core/Log.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/text/Joined.hpp"
#include "game/util/text/Utf16.hpp"

#include <algorithm>

namespace Network {

std::string SomeFriend::getIconSavePath() const {
  const bool isPlain = someAccountId.find_first_not_of(joined(DataUtils::chars, "-_")) == someAccountId.npos;
  return isPlain && !someAccountId.empty() ? Tools::getPersistentDataPath() + "/" + someAccountId + ".png" : "";
}

void SessionServices::reset() {
  _waitingForClaimPromoCode = false;
  currentSomeLogin.reset();
  currentSomeLoginHandler = {};
  endResolution();
}

// --- promo codes

bool SessionServices::canTryToClaimPromoCode() const { return session.canSendPackets() && !_waitingForClaimPromoCode; }

bool SessionServices::tryClaimPromoCode(const std::string& code) {
  if (!canTryToClaimPromoCode() || !session.send(PacketClaimPromoCode{.code = code})) return false;
  _waitingForClaimPromoCode = true;
  session.customTimeoutList.setCustomTimeout(10, CustomTimeout::Reason::PromoCode);
  return true;
}

void SessionServices::handlePacket_ClaimPromoCode() {
  _waitingForClaimPromoCode = false;
  session.customTimeoutList.clearCustomTimeout(CustomTimeout::Reason::PromoCode);
}

// --- social networks

bool SessionServices::sendSomeLogin(SoMeNetworks network, const std::string& idToken, DHandleSomeLogin handler) {
  if (!session.canSendPackets()) return false;
  if (currentSomeLogin) {
    Log::WriteError("already waiting for some login " + std::to_string(engine::toInt(*currentSomeLogin)));
    return false;
  }
  const std::string ascii = toAscii(idToken);
  const Bytes token = makeBytes();
  token->assign(ascii.begin(), ascii.end());
  if (!session.send(PacketSomeLogin{.someNetwork = network, .token = token, .newPass = DataUtils::randomString(20)}))
    return false;
  currentSomeLogin = network;
  currentSomeLoginHandler = std::move(handler);
  return true;
}

void SessionServices::handlePacket_SomeLogin(const PacketSomeLogin& packet) {
  currentSomeLogin.reset();
  if (const DHandleSomeLogin handler = std::exchange(currentSomeLoginHandler, {})) handler(packet);
}

void SessionServices::resolveSomeIds(SoMeNetworks network, const std::vector<std::string>& listIds) {
  constexpr std::size_t mostIds = 127, maxElemnLen = 127;  // both are an int8 on the wire
  if (waitSomeIdResolve) return Log::WriteError("already waiting for SoMe id resolve ");
  PacketResolveSomeId& packet = waitSomeIdResolve.emplace(PacketResolveSomeId{network, {}, {}, makeBytes()});
  for (const std::string& whole : std::span(listIds).first(std::min(listIds.size(), mostIds))) {
    const std::string id = whole.substr(0, maxElemnLen);
    packet.accounts.push_back(
        {0, static_cast<std::int16_t>(packet.someIds->size()), static_cast<std::int8_t>(id.size())});
    packet.someIds->insert(packet.someIds->end(), id.begin(), id.end());
  }
  someIdResolveCooldown = 1;
  checkSomeIdResolve(someIdResolveCooldown);
}

void SessionServices::checkSomeIdResolve(float elapsed) {
  if (someIdResolveCooldown <= 0 || (someIdResolveCooldown -= elapsed) > 0) return;
  if (!waitSomeIdResolve) return Log::WriteError("waitSomeIdResolve is null");
  if (!session.sendUnchecked(*waitSomeIdResolve)) someIdResolveCooldown = 1;
}

void SessionServices::handlePacket_ResolveSomeId(const PacketResolveSomeId& packet) {
  if (!waitSomeIdResolve)
    Log::WriteError("not waiting for ResolveSomeId packet");
  else if (waitSomeIdResolve->someNetwork != packet.someNetwork)
    Log::WriteError("wrong network on ResolveSomeId " + engine::nameOf(packet.someNetwork) + " wanted " +
                    engine::nameOf(waitSomeIdResolve->someNetwork));

  if (packet.status == PacketHandledStatus::RateLimited) {
    someIdResolveCooldown = ++countSomeIdResolveRateLimits * 0.5f + 0.1f;
    return;
  }
  endResolution();
  if (packet.status != PacketHandledStatus::Ok)
    Log::WriteError("resolve SoMe id failed " + engine::nameOf(packet.status));
  else if (packet.someNetwork != SoMeNetworks::Facebook)
    Log::WriteError("unhandled " + engine::nameOf(packet.someNetwork));
  else
    takeResolvedIds(packet);
}

void SessionServices::takeResolvedIds(const PacketResolveSomeId& packet) {
  using std::to_string;
  for (std::size_t i = 0; i < packet.accounts.size(); ++i) {
    const auto [userId, offset, length] = packet.accounts[i];
    if (offset < 0 || length < 0 || offset + length > std::ssize(*packet.someIds))
      return Log::WriteError("Some id string oob " + to_string(offset + length) + " index " + to_string(i) +
                             " startOffset " + to_string(offset) + " len " + to_string(length));
    const std::string someId(packet.someIds->begin() + offset, packet.someIds->begin() + offset + length);
    dictFacebookIdToDatabaseId[someId] = userId;
    dictDatabaseIdToFacebookId[userId] = someId;
  }
}

void SessionServices::endResolution() {
  waitSomeIdResolve.reset();
  someIdResolveCooldown = countSomeIdResolveRateLimits = 0;
}

void SessionServices::handlePacketAfter_ResolveSomeIds() {
  if (!waitSomeIdResolve && std::exchange(wantToGetFriendHighscores, false)) sendGetHighscores(true, false);
}

std::int64_t SessionServices::getDatabaseIdOfSomeAccout(SoMeNetworks network, const std::string& someId) const {
  return isSomeAccountResolved(network, someId) ? dictFacebookIdToDatabaseId.at(someId) : 0;
}

bool SessionServices::isSomeAccountResolved(SoMeNetworks network, const std::string& someId) const {
  return network == SoMeNetworks::Facebook && dictFacebookIdToDatabaseId.contains(someId);
}

const SomeFriend* SessionServices::getFriend(std::int64_t accountId, SoMeNetworks network) const {
  const auto known = dictDatabaseIdToFacebookId.find(accountId);
  if (network != SoMeNetworks::Facebook || known == dictDatabaseIdToFacebookId.end() || !listFacebookFriends)
    return nullptr;
  const auto found = std::ranges::find(*listFacebookFriends, known->second, &SomeFriend::someAccountId);
  return found != listFacebookFriends->end() ? &*found : nullptr;
}

// --- highscores and the account

bool SessionServices::sendGetHighscores(bool friendsOnly, bool allowSomeIdResolve) {
  constexpr SoMeNetworks network = SoMeNetworks::Facebook;
  if (friendsOnly && allowSomeIdResolve && !listFacebookFriends)
    Log::WriteError("facebook friends not loaded. Cannot get highscores");

  PacketGetHighscores packet{.count = 10, .extraUserId = friendsOnly ? 0 : session.userId, .friendsOnly = friendsOnly};
  std::vector<std::string> unresolved;
  if (friendsOnly && listFacebookFriends)
    for (const SomeFriend& one : *listFacebookFriends) {
      packet.highscores.push_back({.userId = getDatabaseIdOfSomeAccout(network, one.someAccountId)});
      if (!isSomeAccountResolved(network, one.someAccountId)) unresolved.push_back(one.someAccountId);
    }
  if (unresolved.empty() || !allowSomeIdResolve) return session.sendUnchecked(packet);
  resolveSomeIds(network, unresolved);
  wantToGetFriendHighscores = true;
  return true;
}

bool SessionServices::sendAddHighscore(std::int64_t score) {
  return session.sendUnchecked(PacketInfoValue{InfoType::AddHighscore, score});
}

bool SessionServices::sendChangeNick(const std::string& newNick) {
  return session.sendUnchecked(PacketLoginClient{.action = PacketLoginClient::Action::ChangeNick, .pass = newNick});
}

bool SessionServices::sendGDPRRequest(const PacketGDPR& packet) { return session.sendUnchecked(packet); }

}  // namespace Network
