#include "game/net/session/PacketHandler.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(PacketHandler, NetworkPacketHandler);

void PacketHandler::onCreate() {
  NetworkPacketHandler::onCreate();
  instance = this;
}

bool PacketHandler::sendPacket_SaveData(PacketSaveDataOlvex&, bool) { return false; }

bool PacketHandler::SendPacket_SharedData(PacketSharedData&, bool) { return false; }
