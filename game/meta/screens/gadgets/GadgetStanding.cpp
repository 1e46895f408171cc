/*
 * Combines a gadget's table row, its saved progress and the level costs of its rarity into one
 * snapshot, from which boosts are worked out on demand; later changes to the progress need a new
 * GetValues call.
 */
#include "game/meta/screens/gadgets/GadgetStanding.hpp"

#include "game/meta/progress/GadgetProgressModule.hpp"

#include <algorithm>

// Returns the shards that it takes to get from `startingLevel` to `level`.
static std::int32_t GetExpUsed(
    const GadgetLevelUpCostConfigAsset& costs, Rarity rarity, std::int32_t startingLevel, std::int32_t level) {
  std::int32_t expUsed = 0;
  for (std::int32_t below = startingLevel; below < level; ++below) expUsed += costs.Get(rarity, below).shardsToLevelUp;
  return expUsed;
}

GadgetStanding GadgetStanding::GetValues(std::string_view gadgetId) {
  const GadgetProgressModule& module = *GadgetProgressModule::instance();
  const GadgetLevelUpCostConfigAsset& costs = *module.gadgetLevelUpCostConfigAsset;
  GadgetStanding standing;
  standing.gadget = module.gadgetConfigAsset->Get(gadgetId);
  standing.progress = module.gadgetProgressions->value.Get(gadgetId);
  const Rarity rarity = standing.gadget.rarity;
  const std::int32_t level = std::min(standing.progress.level, GadgetLevelUpCostConfig::MAX_LEVEL);
  if (standing.IsOwned() && !standing.IsMaxed()) standing.toLevel = costs.Get(rarity, level);
  standing.startingLevel = costs.GetStartingLevel(rarity);
  // With costs of 10 and 20 shards for levels 1 and 2, starting level 1, present level 3 and 45
  // points, 15 are left.
  standing.expLeft = standing.progress.points - GetExpUsed(costs, rarity, standing.startingLevel, level);
  return standing;
}

GadgetStanding::Boost GadgetStanding::boost(float base, float growth, float scalar) const {
  // At starting level 1 and level 3, base 10, growth 2 and scalar 2 give 28 now and 24 before.
  const auto raised = static_cast<float>(ShownLevel() - startingLevel);
  return {base != 0, (base + growth * raised) * scalar, growth * scalar, (base + growth * (raised - 1)) * scalar};
}
