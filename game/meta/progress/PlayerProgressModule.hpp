#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/rewards/Reward.hpp"
#include "game/meta/saves/PlayerCustomization.hpp"
#include "game/meta/saves/ResourcesPlayerProgress.hpp"
#include "game/meta/saves/RotoTutorialProgress.hpp"
#include "game/meta/saves/SkinsPlayerProgress.hpp"
#include "game/meta/saves/StatsPlayerProgress.hpp"
#include "game/meta/saves/TimedChestPlayerProgress.hpp"
#include "game/meta/saves/VictoryRoadPlayerProgress.hpp"
#include "game/meta/tables/VictoryRoadTier.hpp"

class GachaTableConfigAsset;
class LootTableGroupAsset;
class MetaAsset;
class SkinsAsset;
class StatsTokenConfigAsset;
class StatToSpeedConfigAsset;
class VictoryRoadAsset;
class VictoryRoadTierAsset;

// What the player owns, apart from the save data, and the tables with its rules. This component has an object of its
// own. After changing a record, call its `Save`: functions of this class save only where their comment says so.
class PlayerProgressModule : public engine::Behaviour {
public:
  // Creates the module, and loads all tables and records, on the first call.
  static engine::Ref<PlayerProgressModule> instance();

  engine::Asset<MetaAsset> metaAsset;
  engine::Asset<StatsTokenConfigAsset> statsTokenConfigAsset;
  engine::Asset<GachaTableConfigAsset> gachaTableConfigAsset;
  engine::Asset<LootTableGroupAsset> lootTableGroupAsset;
  engine::Asset<SkinsAsset> skinsAsset;
  engine::Asset<StatToSpeedConfigAsset> statToSpeedConfigAsset;
  const engine::Asset<::VictoryRoadAsset>& VictoryRoadAsset() const { return victoryRoadAsset; }
  const engine::Asset<::VictoryRoadTierAsset>& VictoryRoadTierAsset() const { return victoryRoadTierAsset; }

  engine::Asset<PlayerProgress::StatsPlayerProgress> stats;
  engine::Asset<PlayerProgress::TimedChestPlayerProgress> timedChest;
  engine::Asset<PlayerProgress::ResourcesPlayerProgress> resources;
  engine::Asset<PlayerProgress::SkinsPlayerProgress> skinsProgress;
  engine::Asset<PlayerProgress::PlayerCustomization> customization;
  engine::Asset<PlayerProgress::VictoryRoadPlayerProgress> victoryRoadPlayerProgress;
  engine::Asset<PlayerProgress::RotoTutorialProgress> rotoTutorialProgress;

  void AddStat(StatType type, std::int32_t points);

  // --- training bags and chests

  // Starts the training in this slot now, and saves.
  void StartTimeChest(std::int32_t slot);
  // Empties the slot.
  void Collect(std::int32_t slot) { timedChest->value.Collect(slot); }
  // Draws the contents of a chest, gives them to the player, and saves currencies, gadgets and stats.
  std::vector<Reward> GetChestRewards(std::string_view groupID);

  // --- the victory road

  // The index of the last race reached on the victory road, among the races that the road names; -1 if none is reached.
  // With `isIncludeRunTime` the trophies that are not saved yet count, too.
  std::int32_t GetRaceIndexInVictoryRoad(bool isIncludeRunTime) const;
  // The id of the last race reached with the saved trophies, or empty.
  std::string GetCurrentRaceID() const;
  // The index of the last row reached with the saved trophies; the number of rows if none is reached.
  std::int32_t GetCurrentVictoryRoadRewardId() const;
  VictoryRoadTier GetCurrentVictoryRoadLeague() const;

  // The display name of the skin that the hero wears.
  std::string GetEquippedSkinString() const;

  // --- for developers

  void UnlockAllSkins();
  void PrintTickets() const;

  void onCreate() override;

private:
  void grant(const Reward& reward);

  engine::Asset<::VictoryRoadAsset> victoryRoadAsset;
  engine::Asset<::VictoryRoadTierAsset> victoryRoadTierAsset;
};
