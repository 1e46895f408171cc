#include "game/devtools/skills/ItemAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <cmath>

ASSET(ItemAssetBase, engine::ConfigAsset);
ASSET(ItemAsset, ItemAssetBase);

namespace Quennet::Skills {

float LevelableFloat::GetValueAtLevel(std::int32_t level) const {
  const float base = value + runtimeValueFlat;
  const auto levels = static_cast<float>(std::min(level, std::int32_t{maxLevel}));
  switch (levelingType) {
    case LEVELINGTYPE::Percentage: return base + base * levelingValue / 100 * levels;
    case LEVELINGTYPE::Flat: return base + levelingValue * levels;
    case LEVELINGTYPE::Exponential: return base + base * std::pow(1 + levelingValue / 100, levels);
  }
  Log::WriteError("Unhandled LevelingType " + Tools::numberAndName(levelingType));
  return base;
}

}  // namespace Quennet::Skills
