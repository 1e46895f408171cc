#pragma once

#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/track/RandomWeight.hpp"

#include <cstdint>
#include <vector>

// What the level of one site is made of.
class SiteTemplate : public engine::ConfigAsset {
public:
  using RandomWeight = ::RandomWeight;

  ::Site site{};
  engine::Asset<BlockInfo> LevelBlockInfo;
  engine::Asset<BlockInfo> LevelBlockInfoOriginal;  // while an A/B-test group replaces the list
  engine::Asset<BlockInfo> TransitionBlocks;        // between sites
  engine::Asset<BlockInfo> TransitionBlocksOriginal;
  // Copies of those in the tuning asset.
  RandomWeight WeightPickByRandom{.WeightAdd = 100};
  RandomWeight WeightOptionalTransition{.WeightAdd = 100, .WeightMultOnChoose = 0.25f};
  RandomWeight WeightForcedTransition{.WeightAdd = 100, .WeightMultOnChoose = 0.25f};

  // The blocks that take part in the choice; made by CategorizeBlocks.
  std::vector<std::uint8_t> AllLevelBlockIndexes;
  std::vector<std::uint8_t> AllTransitionBlockIndexes;

  // To be called whenever one of the lists has been exchanged.
  void CategorizeBlocks();
  // Once, after the sites have been loaded: the weights then go on from run to run.
  void ResetRunValues();

  FIELDS(site,
      LevelBlockInfo,
      LevelBlockInfoOriginal,
      TransitionBlocks,
      TransitionBlocksOriginal,
      WeightPickByRandom,
      WeightOptionalTransition,
      WeightForcedTransition)
};
