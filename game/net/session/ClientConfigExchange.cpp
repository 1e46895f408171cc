// The NetworkPacketHandler fetches the configurations that the database lacks: the server lists what it has, the client
// names what it wants, the server sends that.

#include "game/framework/core/Log.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/util/bytes/Base64.hpp"

namespace Network {

void NetworkPacketHandler::handlePacket_ClientConfigs(const PacketClientConfigs& packet) {
  if (userId < VALID_USERID || !saveReceived) return Log::WriteError("not logged in. Cannot receive ClientConfigs");
  if (clientConfigsRequested && !clientConfigsReceived) {
    clientConfigsReceived = needToApplyClientConfigs = true;
    customTimeoutList.clearCustomTimeout(CustomTimeout::Reason::RequestClientConfigs);
    return updateClientConfigs(packet);
  }

  PacketClientConfigs wanted = packet;
  std::erase_if(wanted.configs, [this](const PacketClientConfigs::ClientConfig& entry) {
    if (entry.configType <= ClientConfigs::None || entry.configType >= ClientConfigs::MAX) return true;
    const auto row = DatabaseBase::_instance.load()->findClientConfig(clientConfigTypeToString(entry.configType));
    return row ? row->version == entry.version && row->id == entry._id : entry.version == 0 || entry._id == 0;
  });
  clientConfigsRequested = true;
  clientConfigsReceived = wanted.configs.empty();
  if (!clientConfigsReceived) {
    send(wanted);
    customTimeoutList.setCustomTimeout(5, CustomTimeout::Reason::RequestClientConfigs);
    configLoadedNow = true;
  } else if (DataHandlerBase::_instance->sessionOpenOnce) {
    ClientConfigsApplied();
  }
}

void NetworkPacketHandler::updateClientConfigs(const PacketClientConfigs& packet) {
  DatabaseBase& database = *DatabaseBase::_instance.load();
  for (const PacketClientConfigs::ClientConfig& entry : packet.configs) {
    const std::string name = clientConfigTypeToString(entry.configType);
    std::string data = toBase64(*entry._data);
    const auto row = database.findClientConfig(name);
    if (!row) {
      database.createClientconfig(
          std::make_shared<ClientConfig>(0, entry.version, entry._id, name, std::move(data)), true);
      continue;
    }
    const std::scoped_lock lock(Quennet::Database::rowMutex);
    row->data = std::move(data);
    row->version = entry.version;
    row->id = entry._id;
    row->setApplied(false);
    database.updateClientconfig(row, true);
  }
}

void NetworkPacketHandler::ApplyAllClientConfigsNow() {
  needToApplyClientConfigs = false;
  ApplyAllClientConfigs();
  ClientConfigsApplied();
}

void NetworkPacketHandler::ApplyAllClientConfigs() {
  for (const auto& row : DatabaseBase::_instance.load()->listClientconfig) {
    if (row->applied()) continue;
    row->setApplied(true);
    _applyClientConfig(*row);
  }
}

}  // namespace Network
