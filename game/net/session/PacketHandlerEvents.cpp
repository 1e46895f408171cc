#include "game/net/session/PacketHandlerEvents.hpp"

#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/persistence/tables/AccountData.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "game/util/Tools.hpp"

bool PacketHandlerEvents::applyPacketSaveData(UserDataBase& userData) {
  // The hash does not cover the generation count. If it were near its maximum, no later save could be newer.
  constexpr std::int32_t highestGeneration = 1 << 30;
  const auto copy = std::exchange(unhandledSaveData, std::nullopt);
  if (!copy) {
    Log::WriteError("no save data waiting");
    return false;
  }
  if (copy->generationCount > highestGeneration) {
    Log::WriteError("save data generation too high " + std::to_string(copy->generationCount));
    return false;
  }
  // Any copy would seem newer than stored save data that could not be read. The next start compares them.
  const bool taken = !userData.storedDataUnread && copy->generationCount > userData.generationCountLoaded &&
                     Quennet::Database::ReadSaveData::CheckHash(copy->version, copy->saveData, copy->hash) &&
                     userData.LoadSave(copy->version, copy->timestamp, copy->generationCount, copy->saveData);
  if (taken) DataHandlerBase::_instance->storeAccount();
  return taken;
}

PacketSaveDataOlvex PacketHandlerEvents::generateFullSaveDataDump(UserDataBase& userData) {
  PacketSaveDataOlvex packet{.timestamp = Tools::getSecondsSinceEpoch(), .generationCount = userData.generationCount};
  packet.saveData = userData.GenerateSaveData(packet.version);
  packet.hash = Quennet::Database::UpdateSaveData::GenerateHash(packet.saveData, packet.version);
  return packet;
}

void PacketHandlerEvents::changeAccount(std::int64_t accountId, std::string name, std::string password) {
  {
    const std::scoped_lock lock(Quennet::Database::rowMutex);
    MainBase::account->accountId = accountId;
    MainBase::account->name = std::move(name);
    MainBase::account->password = std::move(password);
  }
  DataHandlerBase::_instance->storeAccount();
}
