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

// What the player owns beside the save data, and the tables that rule it; on an object of its own. Whoever changes a
// record saves it: operations do so only where they say it.
class PlayerProgressModule : public engine::Behaviour {
public:
  // Made, and everything loaded, when it is first asked for.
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

  // The training begins now; saves.
  void StartTimeChest(std::int32_t slot);
  // Empties the slot.
  void Collect(std::int32_t slot) { timedChest->value.Collect(slot); }
  // Draws the chest, grants all that it holds, and saves currencies, gadgets and stats.
  std::vector<Reward> GetChestRewards(std::string_view groupID);

  // --- the victory road

  // Among the races that the road names, of the last one reached; -1 when none is.
  std::int32_t GetRaceIndexInVictoryRoad(bool isIncludeRunTime) const;
  // The id of that race by the saved trophies, or empty.
  std::string GetCurrentRaceID() const;
  // The index of the last row reached; the number of rows when none is.
  std::int32_t GetCurrentVictoryRoadRewardId() const;
  VictoryRoadTier GetCurrentVictoryRoadLeague() const;

  // The name under which the worn skin is shown.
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
