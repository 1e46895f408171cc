#include "game/level/track/SiteTemplate.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Texture.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"

#include <algorithm>

ASSET(SiteTemplate, engine::ConfigAsset);

static constexpr std::size_t maxBlocks = 256;  // an index is a byte

void SiteTemplate::CategorizeBlocks() {
  const auto categorize =
      [](const engine::Asset<BlockInfo>& list, std::vector<std::uint8_t>& indexes, bool transition) {
        indexes.clear();
        if (!list) return;
        const std::size_t count = std::min(list->Blocks.size(), maxBlocks);
        for (std::size_t i = 0; i < count; ++i) {
          BlockInfo::BlockTemplate& block = list->Blocks[i];
          const auto index = static_cast<std::int32_t>(i);
          block.MyIndex = transition ? ~index : index;
          if (block.UsedInGame) indexes.push_back(static_cast<std::uint8_t>(i));
        }
      };
  categorize(LevelBlockInfo, AllLevelBlockIndexes, false);
  categorize(TransitionBlocks, AllTransitionBlockIndexes, true);
}

SiteTemplate::SiteTemplate() = default;
SiteTemplate::~SiteTemplate() = default;

// --- weights

void SiteTemplate::ShareWeights(engine::Asset<GeneralConfigsAsset> tuningAsset, std::size_t row) {
  tuning = std::move(tuningAsset);
  tuningRow = row;
}

// The server may have replaced the rows since.
bool SiteTemplate::sharesWeights() const { return tuning && tuningRow < tuning->siteValues.sites.size(); }

RandomWeight& SiteTemplate::WeightPickByRandom() {
  return sharesWeights() ? tuning->siteValues.sites[tuningRow].WeightPickByRandom : WeightPickByRandom_;
}

RandomWeight& SiteTemplate::WeightOptionalTransition() {
  return sharesWeights() ? tuning->siteValues.sites[tuningRow].WeightOptionalTransition : WeightOptionalTransition_;
}

RandomWeight& SiteTemplate::WeightForcedTransition() {
  return sharesWeights() ? tuning->siteValues.sites[tuningRow].WeightForcedTransition : WeightForcedTransition_;
}

void SiteTemplate::ResetRunValues() { WeightPickByRandom().WeightAccumulated = 3 * WeightPickByRandom().WeightAdd; }
