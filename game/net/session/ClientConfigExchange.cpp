// The part of NetworkPacketHandler that fetches the configurations missing in the database: the server lists what it
// has, the client requests what it lacks, and the server sends that.

#include "game/framework/core/Log.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/util/bytes/Base64.hpp"

namespace Network {

namespace {

// `configType` comes from the frame and can hold any 16-bit value, so both ends of the enum are
// excluded.
bool isKnown(const PacketClientConfigs::ClientConfig& entry) {
  return entry.configType > ClientConfigs::None && entry.configType < ClientConfigs::MAX;
}

}  // namespace

// The list and the content arrive as the same packet type, and the two flags tell them apart:
// after a request that is still open, the packet is content; otherwise it is a list. Once the
// content has arrived, the next packet counts as a new list.
void NetworkPacketHandler::handlePacket_ClientConfigs(const PacketClientConfigs& packet) {
  if (userId < VALID_USERID || !saveReceived) return Log::WriteError("not logged in. Cannot receive ClientConfigs");
  if (clientConfigsRequested && !clientConfigsReceived) {
    // The content is only stored here; ApplyAllClientConfigsNow applies it and clears the flag.
    clientConfigsReceived = needToApplyClientConfigs = true;
    customTimeoutList.clearCustomTimeout(CustomTimeout::Reason::RequestClientConfigs);
    return updateClientConfigs(packet);
  }

  PacketClientConfigs wanted = packet;
  std::erase_if(wanted.configs, [this](const PacketClientConfigs::ClientConfig& entry) {
    if (!isKnown(entry)) return true;
    const auto row = DatabaseBase::_instance.load()->findClientConfig(clientConfigTypeToString(entry.configType));
    // Drops what need not be requested. With a row, version and id must both match: if 3 and 7 are
    // stored, an offer of 3 and 7 is dropped, but 3 and 8 is requested. Without a row, an offer
    // with a zero version or id is dropped.
    return row ? row->version == entry.version && row->id == entry._id : entry.version == 0 || entry._id == 0;
  });
  clientConfigsRequested = true;
  // If nothing is wanted, no content will follow, so the exchange is complete at once.
  clientConfigsReceived = wanted.configs.empty();
  if (!clientConfigsReceived) {
    send(wanted);
    customTimeoutList.setCustomTimeout(5, CustomTimeout::Reason::RequestClientConfigs);
    configLoadedNow = true;
  } else if (DataHandlerBase::_instance->_sessionOpenOnce) {
    ClientConfigsApplied();
  }
}

// Stores only known types: each type gets a database row of its own, which stays for good.
void NetworkPacketHandler::updateClientConfigs(const PacketClientConfigs& packet) {
  for (const PacketClientConfigs::ClientConfig& entry : packet.configs)
    if (isKnown(entry))
      updateClientConfigToDatabase(
          clientConfigTypeToString(entry.configType), toBase64(*entry._data), entry.version, entry._id);
}

void NetworkPacketHandler::updateClientConfigToDatabase(
    const std::string& configName, std::string data, std::int16_t version, std::int16_t id) {
  DatabaseBase& database = *DatabaseBase::_instance.load();
  const auto row = database.findClientConfig(configName);
  if (!row) {
    database.createClientconfig(std::make_shared<ClientConfig>(0, version, id, configName, std::move(data)), true);
    return;
  }
  // The lock is held until the method returns, so `updateClientconfig` runs under it too.
  const std::scoped_lock lock(Quennet::Database::rowMutex);
  row->data = std::move(data);
  row->version = version;
  row->id = id;
  // Without this, applyClientConfig would skip the row and the new data would have no effect.
  row->setApplied(false);
  database.updateClientconfig(row, true);
}

void NetworkPacketHandler::ApplyAllClientConfigsNow() {
  needToApplyClientConfigs = false;
  ApplyAllClientConfigs();
  ClientConfigsApplied();
}

void NetworkPacketHandler::ApplyAllClientConfigs() {
  for (const auto& row : DatabaseBase::_instance.load()->listClientconfig) applyClientConfig(*row);
}

void NetworkPacketHandler::applyClientConfig(ClientConfig& row) {
  if (row.applied()) return;
  // Marked first, so the row counts as applied whatever the next call does with it, until new
  // content resets the mark.
  row.setApplied(true);
  _applyClientConfig(row);
}

}  // namespace Network
