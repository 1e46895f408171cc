#include "game/net/session/NetworkPacketHandler.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(NetworkPacketHandler, engine::Behaviour);

bool NetworkPacketHandler::sendPing(std::int64_t, DPingFinished, bool) { return false; }

void NetworkPacketHandler::reset() {
  encrypted = false;
  saveReceived = false;
  customTimeoutList = {};
}

std::string NetworkPacketHandler::UnpackIntCountryCode(std::int16_t code) {
  return {static_cast<char>(code & 0xff), static_cast<char>(code >> 8 & 0xff)};
}
