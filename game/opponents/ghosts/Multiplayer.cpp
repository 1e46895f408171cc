#include "game/opponents/ghosts/Multiplayer.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/tables/GhostData.hpp"

ASSET(Multiplayer, SerializedConfigAsset);

using namespace Quennet::Database;

static std::shared_ptr<const GhostData> toStored(const Multiplayer::SeedGhostData& seed) {
  return std::make_shared<GhostData>(GhostData{.multiplayerVersion = seed.multiplayerVersion,
      .arenaId = seed.arenaId,
      .qualifierId = seed.qualifierId,
      .spot = seed.spot,
      .timestamp = seed.timestamp,
      .score = seed.score,
      .distance = seed.distance,
      .characterId = seed.characterId,
      .runId = seed.runId,
      .rawData = copyBytes(seed.rawData)});
}

JobArray Multiplayer::SeedDataToDatabaseGhosts() const {
  JobArray jobs = {DatabaseBase::begin(), DeleteGhostData::DeleteSeeds()};
  for (const SeedGhostData& seed : seedGhostDatas) jobs.push_back(makeJob<CreateGhostData>(toStored(seed)));
  jobs.push_back(DatabaseBase::commit());
  DatabaseBase::_instance.load()->executeAsync(jobs);
  SettingsBase::_instance->SetSettingDevice(
      KeyValueDevice::GhostDataSeedVersion, std::to_string(seedGhostDataVersion), true);
  return jobs;
}
