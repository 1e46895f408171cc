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

// Tells whether the blocks of a site follow the fixed order of a race.
ENUM(UsingPredefinedBlocks, std::uint8_t, No, Yes, StoppedUsing)

// The blocks and the look of one site. During a run it also chooses the next blocks. `randomIndex` is the index of one
// of the level's random streams.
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
  // At most 256 blocks each. If there are no transition blocks at all, the level blocks are not sorted by kind either.
  engine::Asset<BlockInfo> LevelBlockInfo;
  engine::Asset<BlockInfo> TransitionBlocks;
  // The authored lists, while an A/B-test group replaces them.
  engine::Asset<BlockInfo> LevelBlockInfoOriginal;
  engine::Asset<BlockInfo> TransitionBlocksOriginal;
  engine::Vector3 BlockOffsetAfterJunction;  // from a junction block to the start of its right branch
  float JunctionRotatorXOffset = 0;
  float JunctionRotatorZOffset = 0;
  std::vector<EffectForPooling> UsedEffects;  // the only effects that can be played from a pool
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
  float startingHeight = 0;  // in layers
  float cameraMaxHeight = 12;
  std::vector<std::int8_t> LanePartMirrorOverrideIndexes;
  bool loadExtraAssets = false;
  std::vector<LaneObjectType> excludedCollectables;

  // --- weights: how likely a change to this site is, and each kind of change away from it

  // From now on this site uses the weights in row `row` of the tuning asset.
  void ShareWeights(engine::Asset<GeneralConfigsAsset> tuning, std::size_t row);
  RandomWeight& WeightPickByRandom();
  RandomWeight& WeightOptionalTransition();
  RandomWeight& WeightForcedTransition();
  // Called once, after the sites have been loaded. The weights then carry over from run to run.
  void ResetRunValues();

  // --- the used blocks, sorted by kind

  // Must be called whenever one of the block lists has been replaced.
  void CategorizeBlocks();
  // Indexes of the level blocks.
  std::vector<std::uint8_t> AllLevelBlockIndexes, StartingBlockIndexes;
  // Indexes of the transition blocks.
  std::vector<std::uint8_t> AllTransitionBlockIndexes, ForcedSiteChangeIndexes, OptionalSiteChangeIndexes,
      StuntBlockIndexes;
  std::int8_t CheckpointBlockIndex = -1;
  std::int8_t StuntLanesOnly = -1;
  std::vector<std::int8_t> EndingBlockIndexes;  // of both lists, as in `BlockTemplate::MyIndex`
  std::vector<::Site> TransitionsToSites, TransitionsToSitesForced, TransitionsToSitesOptional;

  // --- the choice of blocks

  // The blocks that can still be chosen, as in `BlockTemplate::MyIndex`.
  std::vector<std::int16_t> BlocksAvailable;
  UsingPredefinedBlocks predefinedBlocksUsed{};
  BlockTemplate& blockAt(std::int16_t reference) const;
  std::int32_t BlocksAvailableCount() const { return static_cast<std::int32_t>(BlocksAvailable.size()); }
  void ResetBlocksAvailable() { BlocksAvailable.clear(); }
  void ResetBlocksAvailablePerDifficulty();
  // Refills `BlocksAvailable`: with the blocks of the race's round in their order, or with the site's own blocks,
  // shuffled.
  void LoadBlocksToBeUsed(std::uint8_t randomIndex, bool allowMovingObstacles, bool allowToLoadNone);
  static void shuffleAvailableBlocks(std::vector<std::int16_t>& blocks, std::uint8_t randomIndex);
  // Returns a block for this speed step. Returns null only if the site has no level blocks.
  BlockTemplate* GetNextBlock(std::uint8_t randomIndex, std::uint8_t speed);
  // Returns the starting block with this index, or the first one if the index is out of range. Returns null if the site
  // has none.
  BlockTemplate* GetSiteStartingBlock(std::int32_t index);
  // Returns one of the transition blocks in `indexes` that lead only to allowed sites, or null if there is none.
  // Without restrictions, all sites are allowed.
  BlockTemplate* GetSiteChangeTemplate(
      std::uint8_t randomIndex, std::span<const std::uint8_t> indexes, SiteFlags siteRestrictions);
  // Returns -1 if no block is used.
  static std::int32_t GetRandomUsedBlockIndex(const BlockInfo& blockInfo, std::uint8_t randomIndex);

  // --- other resources of the level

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
  // Used until `ShareWeights` is called.
  RandomWeight WeightPickByRandom_{.WeightAdd = 100};
  RandomWeight WeightOptionalTransition_{.WeightAdd = 100, .WeightMultOnChoose = 0.25f};
  RandomWeight WeightForcedTransition_{.WeightAdd = 100, .WeightMultOnChoose = 0.25f};
  engine::Asset<GeneralConfigsAsset> tuning;
  std::size_t tuningRow = 0;
};
