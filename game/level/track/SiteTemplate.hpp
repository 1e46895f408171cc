#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/track/RandomWeight.hpp"
#include "game/level/track/Site.hpp"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

class GeneralConfigsAsset;
class SiteExtraAssets;
namespace engine {
class Routine;
class Texture;
}  // namespace engine

// Whether a site's blocks come in the order of a race.
ENUM(UsingPredefinedBlocks, std::uint8_t, No, Yes, StoppedUsing)

// What one site is made of and how it looks; at run time also which of its blocks come next. `randomIndex` names one of
// the level's random streams.
class SiteTemplate : public engine::ConfigAsset {
public:
  using RandomWeight = ::RandomWeight;
  struct EffectForPooling {
    ResourceNames::EffectTemplates Effect{};
    std::int32_t NeededPoolSize = 0;
    FIELDS(Effect, NeededPoolSize)
  };

  SiteTemplate();
  ~SiteTemplate() override;

  // --- authored

  ::Site site{};
  // At most 256 of each. Without transition blocks, even unused ones, the level blocks are not sorted either.
  engine::Asset<BlockInfo> LevelBlockInfo;
  engine::Asset<BlockInfo> TransitionBlocks;
  // The authored ones, while an A/B-test group replaces them.
  engine::Asset<BlockInfo> LevelBlockInfoOriginal;
  engine::Asset<BlockInfo> TransitionBlocksOriginal;
  engine::Vector3 BlockOffsetAfterJunction;  // from a junction block to where its right branch begins
  float JunctionRotatorXOffset = 0;
  float JunctionRotatorZOffset = 0;
  std::vector<EffectForPooling> UsedEffects;  // no other can be played from a pool
  bool FogColorIsBackgroundColor = false;
  engine::Color FogColor;
  float FogDistance = 70;
  float FogDensity = 0.07f;
  engine::Color PortalColor;
  engine::Color TopLightColor;
  engine::Color BottomLightColor;
  bool useImageBasedFog = false;
  engine::Vector4 fogParameters;
  engine::Asset<engine::Texture> fogTexture;
  float startingHeight = 0;  // layers
  float cameraMaxHeight = 12;
  std::vector<std::int8_t> LanePartMirrorOverrideIndexes;
  bool loadExtraAssets = false;
  std::vector<LaneObjectType> excludedCollectables;

  // --- how likely a change to this site is, and each kind of change away from it

  // From now on they are those of the site's row in the tuning asset.
  void ShareWeights(engine::Asset<GeneralConfigsAsset> tuning, std::size_t row);
  RandomWeight& WeightPickByRandom();
  RandomWeight& WeightOptionalTransition();
  RandomWeight& WeightForcedTransition();
  // Once, after the sites have been loaded: the weights then go on from run to run.
  void ResetRunValues();

  // --- the used blocks by their kind

  // To be called whenever one of the lists has been exchanged.
  void CategorizeBlocks();
  // Of the level blocks.
  std::vector<std::uint8_t> AllLevelBlockIndexes, StartingBlockIndexes;
  // Of the transition blocks.
  std::vector<std::uint8_t> AllTransitionBlockIndexes, ForcedSiteChangeIndexes, OptionalSiteChangeIndexes,
      StuntBlockIndexes;
  std::int8_t CheckpointBlockIndex = -1;
  std::int8_t StuntLanesOnly = -1;
  std::vector<std::int8_t> EndingBlockIndexes;  // of both, as MyIndex counts
  std::vector<::Site> TransitionsToSites, TransitionsToSitesForced, TransitionsToSitesOptional;

  // --- the choice of blocks

  // What is left to choose from, as MyIndex counts.
  std::vector<std::int16_t> BlocksAvailable;
  UsingPredefinedBlocks predefinedBlocksUsed{};
  BlockTemplate& blockAt(std::int16_t reference) const;
  std::int32_t BlocksAvailableCount() const { return static_cast<std::int32_t>(BlocksAvailable.size()); }
  void ResetBlocksAvailable() { BlocksAvailable.clear(); }
  void ResetBlocksAvailablePerDifficulty();
  // Fills the list anew: with the blocks of the round in their order, or with the site's own, shuffled.
  void LoadBlocksToBeUsed(std::uint8_t randomIndex, bool allowMovingObstacles, bool allowToLoadNone);
  static void shuffleAvailableBlocks(std::vector<std::int16_t>& blocks, std::uint8_t randomIndex);
  // One for this speed step; none only from a site without level blocks.
  BlockTemplate* GetNextBlock(std::uint8_t randomIndex, std::uint8_t speed);
  // The first one where there are not so many; none where there is none.
  BlockTemplate* GetSiteStartingBlock(std::int32_t index);
  // One of these transition blocks that leads only to allowed sites; no restrictions allow all.
  BlockTemplate* GetSiteChangeTemplate(
      std::uint8_t randomIndex, std::span<const std::uint8_t> indexes, SiteFlags siteRestrictions);
  // -1 when none is used.
  static std::int32_t GetRandomUsedBlockIndex(const BlockInfo& blockInfo, std::uint8_t randomIndex);

  // --- what a level needs besides

  void CheckEffectPools(std::uint8_t randomIndex);
  engine::Asset<SiteExtraAssets> siteExtraAssets;
  engine::Routine LoadExtraAssets();

  FIELDS(site,
      LevelBlockInfo,
      LevelBlockInfoOriginal,
      BlockOffsetAfterJunction,
      JunctionRotatorXOffset,
      JunctionRotatorZOffset,
      UsedEffects,
      TransitionBlocks,
      TransitionBlocksOriginal,
      FogColorIsBackgroundColor,
      FogColor,
      FogDistance,
      FogDensity,
      PortalColor,
      TopLightColor,
      BottomLightColor,
      useImageBasedFog,
      fogParameters,
      fogTexture,
      startingHeight,
      cameraMaxHeight,
      LanePartMirrorOverrideIndexes,
      loadExtraAssets,
      excludedCollectables,
      WeightPickByRandom_,
      WeightOptionalTransition_,
      WeightForcedTransition_)

private:
  void categorizeTransitionBlock(std::uint8_t index);
  void categorizeLevelBlock(std::uint8_t index);
  bool loadRaceBlocks();
  void loadOwnBlocks(std::uint8_t randomIndex, bool allowMovingObstacles);
  BlockTemplate* takeBlock(std::size_t position);
  bool sharesWeights() const;

  std::array<std::uint8_t, 6> BlocksAllowedPerDifficulty{};
  // Until it shares those of the tuning asset.
  RandomWeight WeightPickByRandom_{.WeightAdd = 100};
  RandomWeight WeightOptionalTransition_{.WeightAdd = 100, .WeightMultOnChoose = 0.25f};
  RandomWeight WeightForcedTransition_{.WeightAdd = 100, .WeightMultOnChoose = 0.25f};
  engine::Asset<GeneralConfigsAsset> tuning;
  std::size_t tuningRow = 0;
};
