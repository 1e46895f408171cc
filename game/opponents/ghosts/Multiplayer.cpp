#include "game/opponents/ghosts/Multiplayer.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/level/LevelController.hpp"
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

static std::span<const Multiplayer::Arena> arenasOf(const Multiplayer& asset, std::int32_t qualifierIndex) {
  if (qualifierIndex < 0 || qualifierIndex >= std::ssize(asset.Qualifiers)) return {};
  return asset.Qualifiers[qualifierIndex].arenas;
}

std::vector<BlockIdentifier> Multiplayer::GetMultiplayerArena(
    std::int32_t qualifierIndex, std::int32_t arenaIndex) const {
  const auto arenas = arenasOf(*this, qualifierIndex);
  if (arenaIndex >= 0 && arenaIndex < std::ssize(arenas)) return arenas[arenaIndex].blocks;
  Log::WriteError(
      "No arena with qualifierIndex: " + std::to_string(qualifierIndex) + " arenaIndex: " + std::to_string(arenaIndex));
  return {};
}

std::vector<BlockIdentifier> Multiplayer::GetRandomMultiplayerArena(std::int32_t qualifierIndex) const {
  const std::int32_t index = GetRandomMultiplayerArenaIndex(qualifierIndex);
  return index < 0 ? std::vector<BlockIdentifier>() : GetMultiplayerArena(qualifierIndex, index);
}

std::int32_t Multiplayer::GetRandomMultiplayerArenaIndex(std::int32_t qualifierIndex) const {
  const auto arenas = arenasOf(*this, qualifierIndex);
  std::vector<std::int32_t> used;
  for (std::int32_t index = 0; index < std::ssize(arenas); ++index)
    if (arenas[index].Used) used.push_back(index);
  if (!used.empty())
    return used[LevelController::RandomInt(
        0, static_cast<std::int32_t>(used.size()) - 1, LevelController::RANDOMGENS::Generic)];
  Log::WriteError("No available arenas with qualifier index: " + std::to_string(qualifierIndex));
  return -1;
}
